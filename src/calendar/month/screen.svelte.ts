/*
 * Runs the month calendar: it holds the month on display, the entries for its weeks and the dialog
 * that is open. Paging, the first visit and a saved change all pass through prepareCalendar, which
 * sets the month and then loads. Dialogs report a change with the entry's key, which travels along
 * to that load.
 */
import { addMonth } from '../../common/time/dates';
import { NewestAnswer, type Key } from '../../common/answers/newestAnswer.svelte';
import { entryKey, keysOf } from '../../common/entryKey';
import { screenTitles } from '../../common/screenTitles';
import { App } from '../../core/app.svelte';
import { e_Table } from '../../core/enumerations';
import { getDataWait } from '../../core/server/requests';
import type { Screen, Visit } from '../../core/routing/router.svelte';
import { keptOverLogin } from '../../core/session/interruption.svelte';
import { getLngText } from '../../core/language/texts';
import { byVersion } from '../../core/versions';
import { openEntryDialog, type EntryDialog } from '../entryDialog';
import type { DashboardCalendarEntry } from '../records';
import { ResourceStateDialog } from '../resourceState/dialog.svelte';
import { monthOf, queryOf } from './month';

export { default as view } from './Calendar.svelte';

const { TableActivity, TableResourceAllocation, TableResourceState } = e_Table;

/**
 * A version keeps what earlier ones set, so 6.4 still has the label of 6.3, until 6.5 takes it
 * away.
 */
const rules = byVersion({
  '6.0': { opens: [TableActivity] as number[], hasOwnObjectLabel: false, changeKeepsMonth: false },
  '6.2': { opens: [TableActivity, TableResourceAllocation, TableResourceState] },
  '6.3': { hasOwnObjectLabel: true },
  '6.5': { hasOwnObjectLabel: false },
  '6.7': { changeKeepsMonth: true },
});

export class Controller implements Screen {
  month = $state.raw(monthOf(new Date()));
  /**
   * The month is read when a request starts, not when this is built. March 2026 asks for 42 days
   * from 2026-2-23, as its 1st is a Sunday and it touches six weeks.
   */
  readonly entries = new NewestAnswer((signal) =>
    getDataWait<DashboardCalendarEntry[] | null>('dashboard/calendar/', queryOf(this.month), signal),
  );
  dialog = $state.raw<EntryDialog>();
  readonly drafts = keptOverLogin(this, 'dialog');
  /** The kinds of bars that have a detail. */
  readonly opens = rules.opens;

  get title(): string {
    return screenTitles.calendar;
  }

  get allowEditResourceStates(): boolean {
    return (
      this.opens.includes(TableResourceState) && App.GlobalWebSettings?.AllowEditOwnResourceStates === true
    );
  }

  get LabelResourceObject(): string | undefined {
    return rules.hasOwnObjectLabel ? getLngText('Ressourcenobjekt', 'Resource Object') : undefined;
  }

  async load({ signal }: Visit): Promise<void> {
    // Must come before the first load, so that its request ends with the visit.
    this.entries.endWith(signal);
    await this.prepareCalendar(new Date());
  }

  /** The days show at once, so that the arrows can be pressed again before the bars have come. */
  prepareCalendar(date: Date, changed?: Key): Promise<boolean> {
    // Set before loading, because the request takes its days from it.
    this.month = monthOf(date);
    return this.entries.loadAfterSave(changed, keysOf);
  }

  stepMonth(step: number): Promise<unknown> {
    // Two quick steps from March reach May, since the first has already changed the month.
    return this.prepareCalendar(addMonth(this.month, step));
  }

  async open(kind: number, id: number): Promise<void> {
    // A kind without a dialog leaves this undefined, and there is nothing to wait for.
    this.dialog = openEntryDialog(kind, id, (changed) => this.#reload(changed));
    await this.dialog?.loaded;
  }

  addResourceState(): Promise<void> {
    const dialog = (this.dialog = new ResourceStateDialog({
      onchanged: (id) => this.#reload(entryKey({ IdT: TableResourceState, Id: id ?? 0 })),
    }));
    return dialog.loaded;
  }

  /**
   * Before 6.7 a change made while May is on display leads back to the month of today.
   */
  #reload(changed: Key): Promise<boolean> {
    return this.prepareCalendar(rules.changeKeepsMonth ? this.month : new Date(), changed);
  }
}
