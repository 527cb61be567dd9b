/** For work that may wait: runs once the page has been painted and has nothing else to do. */
export function whenIdle(work: () => unknown): void {
  requestAnimationFrame(() => {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(() => work());
    // Safari does not say when it is idle.
    else setTimeout(work, 300);
  });
}

/**
 * Runs `work` once nothing has scrolled for `restTime` milliseconds. One slow frame can take that long while somebody is
 * still scrolling, so `whenDue` then waits for the next frame or for an idle page, and a scroll until then begins it all
 * anew. Returns the function that calls it off.
 */
export function afterScrolling(
  work: () => unknown,
  restTime: number,
  whenDue: (callback: () => void) => unknown = requestAnimationFrame,
): () => void {
  let timer: number | undefined;
  addEventListener('scroll', wait, true);
  wait();
  return stop;

  function wait(): void {
    clearTimeout(timer);
    const own = (timer = window.setTimeout(() => whenDue(() => own === timer && run()), restTime));
  }

  function run(): void {
    stop();
    work();
  }

  function stop(): void {
    removeEventListener('scroll', wait, true);
    clearTimeout(timer);
    timer = undefined;
  }
}

/** For work that takes several frames: it would make a list stutter that the user has just begun to scroll. */
export function whenAtRest(work: () => unknown): void {
  afterScrolling(work, 300, whenIdle);
}
