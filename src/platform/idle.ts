/** For work that may wait: runs once the page has been painted and has nothing else to do. */
export function whenIdle(work: () => unknown): void {
  requestAnimationFrame(() => {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(() => work());
    // Safari does not say when it is idle.
    else setTimeout(work, 300);
  });
}

/** Milliseconds without scrolling after which the user is taken to be reading. */
const restTime = 300;

/** For work that takes several frames: it would make a list stutter that the user has just begun to scroll. */
export function whenAtRest(work: () => unknown): void {
  let timer = setTimeout(start, restTime);
  addEventListener('scroll', postpone, true);

  function postpone(): void {
    clearTimeout(timer);
    timer = setTimeout(start, restTime);
  }

  function start(): void {
    removeEventListener('scroll', postpone, true);
    whenIdle(work);
  }
}
