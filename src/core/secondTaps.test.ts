/*
 * Plays two presses on a page whose content changes between them, and counts how many clicks reach
 * the button that came up last. Time, hit testing and animation frames are all replaced, so each
 * case is exact to the millisecond. The listeners are registered once and keep their state from
 * case to case.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { dropSecondTaps } from './secondTaps';

beforeAll(() => {
  // Drawing at once makes the look at the page part of the observer's own callback, so waiting for
  // that callback is enough.
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => draw());
  dropSecondTaps();
});

interface Second {
  /**
   * From one `mousedown` to the next, in milliseconds; each `click` follows `hold` later.
   */
  pause: number;
  distance: number;
  /** How long the button of the mouse is down. */
  hold: number;
  /** What the browser counts. */
  detail: number;
  /** How long after the first something else takes the place of what it has hit, if ever. */
  change: number | undefined;
  /** How long after the first another thing takes the place of that, if at all. */
  nextChange?: number;
}

/** When the last test has begun. */
let start = 0;

async function pressTwice(
  pointerType: string,
  { pause, distance, hold, detail, change, nextChange }: Second,
  between?: string,
) {
  document.body.innerHTML = '<button><span>Open</span></button><button>List</button><button>Save</button>';
  const [opener, list, save] = document.querySelectorAll('button');
  const onsave = vi.fn();
  save?.addEventListener('click', onsave);
  let shown = opener?.querySelector('span');
  document.elementFromPoint = () => shown ?? null;

  dispatchEvent(new PointerEvent('pointerdown', { pointerType }));
  // Further on than any pause in the table, so the press remembered from the last case cannot turn
  // this first one into a second.
  start += 10_000;
  const click = (target: Element | null | undefined, begin: number, clientX: number, detail: number) => {
    for (const [type, value] of Object.entries({ mousedown: begin, click: begin + hold })) {
      const event = new MouseEvent(type, { bubbles: true, clientX, detail });
      Object.defineProperty(event, 'timeStamp', { value });
      target?.dispatchEvent(event);
    }
  };
  click(shown, start, 100, 1);
  if (between) dispatchEvent(new PointerEvent(between));
  const changes = [change, nextChange].filter((time) => time !== undefined);
  for (const [index, time] of changes.entries()) {
    // The code under test takes the moment of a change from this clock, but that of a press from
    // the event. Both must count from `start`.
    const now = vi.spyOn(performance, 'now').mockReturnValue(start + time);
    shown = index < changes.length - 1 ? list : save;
    // An empty text node is change enough for the observer. Its callback runs during the `await`,
    // while the clock is still replaced.
    document.body.append('');
    await Promise.resolve();
    now.mockRestore();
  }
  click(save, start + pause, 100 + distance, detail);
  return onsave.mock.calls.length;
}

// The pauses lie right at the limits. A mouse click at 1100 on what came at 800 counts, as 300 is
// no longer below the reaction time. Pressed at 1050 it is dropped, and its `click` at 1150 with
// it, although 350 have passed by then: the verdict on `mousedown` holds for the whole press.
test.each<{ what: string; pointer?: string; between?: string; pressed: number } & Partial<Second>>([
  { what: 'a double tap on what the first has brought', pressed: 0 },
  { what: 'a slow double tap on what the first has brought', pause: 490, pressed: 0 },
  { what: 'two taps at one place, one after the other', pause: 500, pressed: 1 },
  { what: 'an impatient tap on what an answer has just brought', change: 2000, pause: 2300, pressed: 0 },
  { what: 'a tap on what an answer has brought before', change: 2000, pause: 2500, pressed: 1 },
  {
    what: 'an impatient tap on what has come behind a list',
    change: 100,
    nextChange: 700,
    pause: 950,
    pressed: 0,
  },
  {
    what: 'a quick answer to what has come behind a list',
    change: 100,
    nextChange: 700,
    pause: 1050,
    pressed: 1,
  },
  {
    what: 'a click on what has come behind a list',
    pointer: 'mouse',
    nextChange: 700,
    pause: 1000,
    pressed: 1,
  },
  { what: 'a tap at the same place after scrolling', between: 'pointercancel', pressed: 1 },
  { what: 'two quick taps at two places', distance: 60, pressed: 1 },
  { what: 'two keys of a keypad, hit at their edges', change: undefined, distance: 10, pressed: 1 },
  { what: 'a double click on what the first has brought', pointer: 'mouse', detail: 2, pressed: 0 },
  { what: 'two clicks of a mouse that has moved', pointer: 'mouse', distance: 10, pressed: 1 },
  {
    what: 'an impatient click on what an answer has just brought',
    pointer: 'mouse',
    change: 800,
    pause: 1050,
    hold: 100,
    pressed: 0,
  },
  {
    what: 'a click on what an answer has brought before',
    pointer: 'mouse',
    change: 800,
    pause: 1100,
    pressed: 1,
  },
  { what: 'a tap, then Enter on what it has brought', detail: 0, pressed: 1 },
])('$what', async ({ pointer = 'touch', between, pressed, ...own }) => {
  // A case that names `change: undefined` overrides the 0 given here, so nothing changes between
  // its presses; leaving `change` out means a change at once.
  const second = { pause: 200, distance: 5, hold: 0, detail: 1, change: 0, ...own };
  expect(await pressTwice(pointer, second, between)).toBe(pressed);
});
