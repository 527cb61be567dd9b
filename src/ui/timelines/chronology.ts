import { daysBetween, isSameDate, startOfDay } from '../../common/time/dates';

/** The entries that show, by their positions in the list; both ends belong to it. */
export interface Window {
  startIndex: number;
  endIndex: number;
}

type Dated = { readonly date: Date | null };

const size = 10;
const aheadOfThePast = 4;

/** Ten entries around today, of a list that has the newest first. */
export function firstWindow(entries: readonly Dated[], now = new Date()): Window {
  const today = startOfDay(now);
  const firstPast = entries.findIndex(({ date }) => date !== null && date < today);
  const wanted = (firstPast < 0 ? entries.length : firstPast) - aheadOfThePast;
  const startIndex = Math.max(0, Math.min(wanted, entries.length - size));
  return { startIndex, endIndex: Math.min(startIndex + size, entries.length) - 1 };
}

/**
 * Moves the window, at most to the end of the list; a negative step leads to newer entries. With `widens` it grows
 * instead.
 */
export function pagedWindow(window: Window, length: number, step: number, widens = false): Window {
  const { startIndex, endIndex } = window;
  const move = Math.max(-startIndex, Math.min(step, length - 1 - endIndex));
  return {
    startIndex: startIndex + (widens ? Math.min(move, 0) : move),
    endIndex: endIndex + (widens ? Math.max(move, 0) : move),
  };
}

/** What stands above an entry: the caption of its day, and a mark wherever days or entries are left out. */
export function marksAbove(
  entries: readonly Dated[],
  index: number,
  { startIndex }: Window,
): ('day' | 'skip')[] {
  const [newer, own] = [entries[index - 1]?.date, entries[index]?.date];
  if (!own) return [];
  if (index === startIndex) return isSameDate(newer, own) ? ['day', 'skip'] : ['day'];
  if (isSameDate(newer, own)) return [];
  return newer && daysBetween(own, newer) === 1 ? ['day'] : ['skip', 'day'];
}
