import { expect, test, vi } from 'vitest';
import { dropSecondTaps } from './secondTaps';

test('who goes on tapping presses nothing of what has come there meanwhile', () => {
  document.body.innerHTML = '<button id="more"></button><button id="ok"></button>';
  let onTop: Element | null = null;
  document.elementFromPoint = () => onTop;
  dropSecondTaps();
  const pressed = vi.fn();
  document.body.addEventListener('click', ({ target }) => pressed((target as Element).id));

  const tap = (id: string, time: number) => {
    onTop = document.querySelector(`#${id}`);
    onTop?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerType: 'touch' }));
    const click = new MouseEvent('click', { bubbles: true, cancelable: true });
    Object.defineProperty(click, 'timeStamp', { value: time });
    onTop?.dispatchEvent(click);
  };
  for (const time of [0, 230]) tap('more', time);
  for (const time of [460, 690, 920, 1400]) tap('ok', time);
  expect(pressed.mock.calls.flat()).toEqual(['more', 'more', 'ok']);
});
