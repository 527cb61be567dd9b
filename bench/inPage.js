// Runs in the measured page before its own scripts, so that no way between browser and benchmark is measured along.
const painted = (selector) =>
  new Promise((resolve) => {
    const look = () => {
      if (document.querySelector(selector)) setTimeout(() => resolve(performance.now()));
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });

window.probes = {
  painted,

  frameTimes() {
    const times = [];
    const note = (time) => {
      times.push(time);
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
    return times;
  },

  async paintedAfterClick(button, selector) {
    const start = performance.now();
    button.click();
    return (await painted(selector)) - start;
  },

  async scroll(selector, direction) {
    const [overflow, content, room] =
      direction === 'top'
        ? ['overflowY', 'scrollHeight', 'clientHeight']
        : ['overflowX', 'scrollWidth', 'clientWidth'];
    const scrolls = (box) => /auto|scroll/.test(getComputedStyle(box)[overflow]) && box[content] > box[room];
    let box = document.querySelector(selector);
    while (box && !scrolls(box)) box = box.parentElement;
    box ??= document.scrollingElement;
    const frames = [];
    let last = performance.now();
    for (const end = last + 2000; last < end;) {
      box.scrollBy({ [direction]: 240 });
      const now = await new Promise(requestAnimationFrame);
      frames.push(now - last);
      last = now;
    }
    return { framesPerSecond: frames.length / 2, longestFrame: Math.max(...frames) };
  },
};
