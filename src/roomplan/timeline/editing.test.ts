/*
 * Takes one bar through select, drag, move and drop without a component, and compares the dates
 * that the drop reports, as hours from the start.
 */
import { expect, test, vi } from 'vitest';
import { addHour } from '../../common/time/dates';
import { Editing, type Grip } from './editing.svelte';
import { pack } from './packing';

const start = new Date(2026, 4, 4);
/** An hour is four pixels, and the step. */
const dayWidth = 96;

function edit(from: number, to: number) {
  const entry = {
    IdObject: 1,
    IdTable: 1,
    Level: 1,
    Color: 0,
    StartDate: addHour(start, from),
    EndDate: addHour(start, to),
  };
  // Packed once, since Editing keeps a moved extent under the bar object itself.
  const packed = pack([entry], { limitStartDate: start, limitEndDate: addHour(start, 72) });
  const ondatechange = vi.fn();
  const editing = new Editing(() => packed, { ondatechange });
  editing.select(packed.bars[0]);
  return { editing, ondatechange };
}

// With 40 pixels the start moves ten hours to 18, past the end at 12, so the end is put 2 / 96 of
// a day behind it, at 18.5.
test.each<[string, [number, number], Grip, number, number[] | undefined]>([
  ['1.4 steps are one', [8, 12], 'bar', 5.6, [9, 13]],
  ['1.5 steps are two', [8, 12], 'bar', 6, [10, 14]],
  ['an end moves alone', [8, 12], 'end', 8, [8, 14]],
  ['a start beyond the end leaves two pixels', [8, 12], 'start', 40, [18, 18.5]],
  ['a bar that is cut stays', [-5, 12], 'bar', 8, undefined],
  ['its other end moves, and the cut one keeps its date', [-5, 12], 'end', 8, [-5, 14]],
])('%s', (_name, [from, to], grip, dx, hours) => {
  const { editing, ondatechange } = edit(from, to);
  const drag = editing.drag(grip, dayWidth);
  const point = { x: 0, y: 0, dx, dy: 0 };
  drag?.move(point);
  drag?.drop?.(point);
  // A refused drag reports nothing, which leaves undefined. The slice drops the entry.
  const dates = ondatechange.mock.lastCall?.slice(1) as Date[] | undefined;
  expect(dates?.map((date) => (date.getTime() - start.getTime()) / 3_600_000)).toEqual(hours);
});
