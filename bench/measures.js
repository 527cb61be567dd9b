// Runs in the measured page before its own scripts. Each measure resolves once the page has painted what it waits for.
const row = 'a[href^="#/address/"], a[href^="#/lead/"]:not([href$="create"])';

const painted = (selector) =>
  new Promise((resolve) => {
    const look = () => {
      if (document.querySelector(selector)) setTimeout(() => resolve(performance.now()));
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });

window.measures = {
  /** Milliseconds since the page was asked for. */
  list: () => painted(row),

  async form() {
    const start = performance.now();
    [...document.querySelectorAll('button')]
      .find((button) => button.textContent.includes('Add Lead'))
      .click();
    return (await painted('[data-serialize="Comment"]')) - start;
  },

  async scroll() {
    let box = document.querySelector(row).parentElement;
    while (box && (box.scrollHeight <= box.clientHeight || getComputedStyle(box).overflowY === 'visible')) {
      box = box.parentElement;
    }
    box ??= document.scrollingElement;
    const frames = [];
    let last = performance.now();
    for (const end = last + 2000; last < end;) {
      box.scrollBy(0, 240);
      const now = await new Promise(requestAnimationFrame);
      frames.push(now - last);
      last = now;
    }
    return { framesPerSecond: frames.length / 2, longestFrame: Math.max(...frames) };
  },
};
