/** For work that may wait: runs once the page has been painted and has nothing else to do. */
export function whenIdle(work: () => unknown): void {
  requestAnimationFrame(() => {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(() => work());
    // Safari does not say when it is idle.
    else setTimeout(work, 300);
  });
}
