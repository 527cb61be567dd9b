/*
 * Plays pointer, key and click events on two nested draggable elements and compares the log of
 * callbacks and of events that got through to the timeline.
 */
import { expect, test } from 'vitest';
import { draggable } from './drag';

/** Plays steps such as "down 0", "move 20" and "Escape" on a bar inside a timeline, and tells what they led to. */
function play(steps: string): string {
  const log: string[] = [];
  const timeline = document.body.appendChild(document.createElement('div'));
  const bar = timeline.appendChild(document.createElement('div'));
  // The pointer events are made by script, so there is no active pointer that could be captured.
  bar.setPointerCapture = () => {};
  timeline.onclick = () => log.push('click');
  timeline.onkeydown = () => log.push('key');
  // The timeline is draggable too, but no expected log has its entry: the bar takes the press
  // first.
  draggable(() => ({ move: () => log.push('timeline') }))(timeline);
  const detach = draggable(() => ({
    move: ({ dx }) => log.push(`move ${dx}`),
    drop: ({ dx }) => log.push(`drop ${dx}`),
    cancel: () => log.push('cancel'),
  }))(bar);

  for (const step of steps.split(', ')) {
    // A step without a number is at 0, where the press was.
    const [type, x = 0, how] = step.split(' ');
    const isPrimary = how !== 'second';
    const pointer = { clientX: 100 + Number(x), clientY: 0, pointerId: isPrimary ? 1 : 2, isPrimary };
    const init = { ...pointer, bubbles: true, pointerType: 'mouse', button: how === 'right' ? 2 : 0 };
    if (type === 'remove') detach?.();
    else if (type === 'Escape') bar.dispatchEvent(new KeyboardEvent('keydown', { key: type, bubbles: true }));
    else if (type === 'click') bar.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
    else bar.dispatchEvent(new PointerEvent(`pointer${type}`, init));
  }
  timeline.remove();
  return log.join(', ');
}

// A mouse has to move 4 pixels, so 3 remain a click. Once begun, a drag goes on even when it comes
// back to 1, and its click is swallowed. The first Escape ends the drag unseen by the timeline;
// the second arrives as a key.
test.each([
  ['down, move 3, up 3, click', 'click'],
  ['down, move 20, move 1, up 1, click, move 30', 'move 20, move 1, drop 1'],
  ['down, move 20, up 20, down, up, click', 'move 20, drop 20, click'],
  ['down, move 20, Escape, move 30, up 30, click, Escape', 'move 20, cancel, key'],
  ['down, move 20, cancel, remove', 'move 20, cancel'],
  ['down, move 20, remove, up 20', 'move 20, cancel'],
  ['down 0 right, move 20, up 20', ''],
  ['down, move 20, down 50 second, move 60 second, up 60 second, up 25', 'move 20, drop 25'],
])('%s leads to "%s"', (steps, expected) => {
  expect(play(steps)).toBe(expected);
});
