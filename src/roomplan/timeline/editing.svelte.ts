/** Moving and resizing a bar, which a timeline does only when asked to. */
import { SvelteMap } from 'svelte/reactivity';
import type { Drag } from '../../ui';
import type { MultiTimelineEntry } from './entry';
import type { Bar, Packed } from './packing';
import { dateAt, snapStep } from './scale';

export interface EditReports {
  /** The entry is not changed: its bar stays where it was let go until the entries are handed over anew. */
  ondatechange?: ((entry: MultiTimelineEntry, start: Date, end: Date) => unknown) | undefined;
  /** A bar gets its handles, or loses them. */
  oninteraction?: ((entry: MultiTimelineEntry, isActive: boolean) => unknown) | undefined;
}

export type Grip = 'bar' | 'start' | 'end';

/** In days, as those of a bar. */
export type Extent = Pick<Bar, 'from' | 'to'>;

/** The edit mode of a timeline. */
export class Editing {
  isDragging = $state(false);
  /** By its place in the list, so that a bar keeps its handles when the host hands over the changed entries. */
  #index = $state(-1);
  readonly #moved = new SvelteMap<Bar, Extent>();

  constructor(
    readonly packed: () => Packed,
    readonly reports: EditReports,
  ) {}

  /** The one that has the handles. */
  get bar(): Bar | undefined {
    return this.packed().bars[this.#index];
  }

  extentOf(bar: Bar): Extent {
    return this.#moved.get(bar) ?? bar;
  }

  /** An end that is cut off keeps its date, which lies outside the range. */
  datesOf(bar: Bar): [start: Date, end: Date] {
    const { from, to } = this.extentOf(bar);
    const { start } = this.packed();
    return [bar.isCutLeft ? bar.start : dateAt(start, from), bar.isCutRight ? bar.end : dateAt(start, to)];
  }

  /** Without a bar none has the handles. */
  select(bar?: Bar): void {
    if (bar === this.bar) return;
    if (this.bar) this.reports.oninteraction?.(this.bar.entry, false);
    this.#index = bar?.index ?? -1;
    if (bar) this.reports.oninteraction?.(bar.entry, true);
  }

  /** Returns undefined if the drag would move an end that lies outside the range. */
  drag(grip: Grip, dayWidth: number): Drag | undefined {
    const { bar } = this;
    if (!bar || (grip !== 'end' && bar.isCutLeft) || (grip !== 'start' && bar.isCutRight)) return undefined;
    const before = this.extentOf(bar);
    const step = snapStep(dayWidth);
    const put = (extent: Extent) => this.#moved.set(bar, extent);
    return {
      move: ({ dx }) => {
        const shift = Math.round(dx / dayWidth / step) * step;
        const from = before.from + (grip === 'end' ? 0 : shift);
        const to = before.to + (grip === 'start' ? 0 : shift);
        put({ from, to: to > from ? to : from + 2 / dayWidth });
        this.isDragging = true;
      },
      drop: () => {
        this.isDragging = false;
        return this.reports.ondatechange?.(bar.entry, ...this.datesOf(bar));
      },
      cancel: () => {
        this.isDragging = false;
        put(before);
      },
    };
  }

  /** The arrow keys move the bar by a step, with Shift its end and with Alt its start. */
  nudge(event: KeyboardEvent, dayWidth: number): void {
    if (event.key === 'Escape') this.select();
    const direction = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    const drag = direction && this.drag(event.shiftKey ? 'end' : event.altKey ? 'start' : 'bar', dayWidth);
    if (!drag) return;
    event.preventDefault();
    const point = { x: 0, y: 0, dx: direction * snapStep(dayWidth) * dayWidth, dy: 0 };
    drag.move(point);
    drag.drop?.(point);
  }
}
