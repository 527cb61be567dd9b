import { beforeAll, expect, test, vi } from 'vitest';
import { dropSecondTaps } from './secondTaps';

beforeAll(dropSecondTaps);

interface Second {
  pause: number;
  distance: number;
  /** What the browser counts. */
  detail: number;
}

function pressTwice(pointerType: string, { pause, distance, detail }: Second, isReplaced: boolean): number {
  document.body.innerHTML = '<button><span>Open</span></button><button>Save</button>';
  const [opener, save] = document.querySelectorAll('button');
  const onsave = vi.fn();
  save?.addEventListener('click', onsave);
  let shown = opener?.querySelector('span');
  document.elementFromPoint = () => shown ?? null;

  dispatchEvent(new PointerEvent('pointerdown', { pointerType }));
  const click = (target: Element | null | undefined, timeStamp: number, clientX: number, detail: number) => {
    const event = new MouseEvent('click', { bubbles: true, clientX, detail });
    Object.defineProperty(event, 'timeStamp', { value: timeStamp });
    target?.dispatchEvent(event);
  };
  click(shown, 10_000, 100, 1);
  if (isReplaced) shown = save;
  click(save, 10_000 + pause, 100 + distance, detail);
  return onsave.mock.calls.length;
}

test.each<{ what: string; pointer?: string; isReplaced?: boolean; pressed: number } & Partial<Second>>([
  { what: 'a double tap on what the first has brought', pressed: 0 },
  { what: 'two taps at one place, one after the other', pause: 500, pressed: 1 },
  { what: 'two quick taps at two places', distance: 60, pressed: 1 },
  { what: 'two keys of a keypad, hit at their edges', isReplaced: false, distance: 10, pressed: 1 },
  { what: 'a double click on what the first has brought', pointer: 'mouse', detail: 2, pressed: 0 },
  { what: 'two clicks of a mouse', pointer: 'mouse', pressed: 1 },
  { what: 'a tap, then Enter on what it has brought', detail: 0, pressed: 1 },
])('$what', ({ pointer = 'touch', isReplaced = true, pressed, pause = 200, distance = 5, detail = 1 }) => {
  expect(pressTwice(pointer, { pause, distance, detail }, isReplaced)).toBe(pressed);
});
