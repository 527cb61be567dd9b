import { isSameDate } from '../common/time/dates';
import { followToday } from '../common/time/followToday';
import { Dialog } from '../common/dialog.svelte';
import { NewestAnswer, type Key } from '../common/answers/newestAnswer.svelte';
import { screenTitles } from '../common/screenTitles';
import { App } from '../core/app.svelte';
import { years } from '../core/language/typedTexts';
import { getAjaxErrorText, textOrRethrow, type Reason } from '../core/server/failures';
import { layout } from '../core/layout.svelte';
import { getData, getDataWait, RequestFailure, saveData } from '../core/server/requests';
import type { Screen, Visit } from '../core/routing/router.svelte';
import { keptOverLogin } from '../core/session/interruption.svelte';
import { stepsUnderWay } from '../core/session/steps';
import { toWireDate } from '../core/server/wireDates';
import DateBar from '../shell/DateBar.svelte';
import type { Message } from '../ui';
import { Clocking, type Clocked, type ClockingStep, type CorrectionDialog } from './clock/clocking.svelte';
import { timeCardDetailComplete } from './day/day';
import { EntryDialog } from './forms/entryForm.svelte';
import { hostCallOf, presetOf, type EntrySource } from './forms/entrySource';
import type { OnChanged } from './forms/timeCardForm';
import { ExpenseDialog } from './forms/expenseForm.svelte';
import { WorkTimeForm } from './forms/workTimeForm.svelte';
import {
  CallTCADashboardButtonClick,
  CallTCADashboardPostAction,
  isTCADashboard,
  type HostCall,
  type PostKey,
} from './host';
import type { TimeCardDetails, TimeCardExpense, TimeCardWorkTime } from './records';
import { rules } from './rules';

export { default as view } from './TimeCard.svelte';

/** The day and its record are kept as one value, so that the rows of one day never show under another's date. */
interface ShownDay {
  moment: Date;
  details: TimeCardDetails | null;
}

interface Loaded {
  moment: Date;
  shown?: ShownDay;
  failure?: Reason;
  steps: Promise<unknown> | undefined;
}

interface AfterClocking {
  key: PostKey;
  leadsToToday: boolean;
  /** The clock shows arrival and departure. A recording has only its row, which may be out of sight. */
  isRecording: boolean;
}

const afterClocking: Record<ClockingStep, AfterClocking> = {
  arrival: { key: 'WorkTimeStart', leadsToToday: true, isRecording: false },
  departure: { key: 'WorkTimeEnd', leadsToToday: true, isRecording: false },
  correction: { key: 'WorkTimeEnd', leadsToToday: false, isRecording: false },
  traceStart: { key: 'WorkTraceStart', leadsToToday: true, isRecording: true },
  traceEnd: { key: 'WorkTraceEnd', leadsToToday: false, isRecording: true },
};

type RowKind = 'WorkTime' | 'WorkTrace' | 'WorkQualification' | 'Expense';

/** Each kind counts its own ids. */
const rowKey = (kind: RowKind, id: Key) => `${kind} ${id}`;

const keysOf = ({ details }: ShownDay): string[] => [
  ...(details?.WorkTimes ?? []).map((entry) => rowKey('WorkTime', entry.IdTimeCardWorkTime)),
  ...(details?.WorkTraces ?? []).map((entry) => rowKey('WorkTrace', entry.IdTimeCardWorkTrace)),
  ...(details?.WorkQualifications ?? []).map((entry) =>
    rowKey('WorkQualification', entry.IdTimeCardWorkQualification),
  ),
  ...(details?.Expenses ?? []).map((entry) => rowKey('Expense', entry.IdTimeCardExpense)),
];

/** The moment in the location, or the present. */
function momentOf({ params }: Visit): Date {
  const named = new Date(parseInt(params['date_millis'] ?? '', 10));
  return named.getTime() > 0 && named.getFullYear() <= years.last ? named : new Date();
}

/** The time card of the signed-in user, one day at a time. */
export class Controller implements Screen<Loaded> {
  /** The day that the user has chosen last. It may still be on its way. */
  selectedDate = $state.raw(new Date());
  readonly shown = new NewestAnswer<ShownDay>(async (signal) => {
    const moment = this.selectedDate;
    return { moment, details: await getDataWait('TimeCard/Details', { d: toWireDate(moment) }, signal) };
  });
  readonly day = $derived(
    this.shown.answer && timeCardDetailComplete(this.shown.answer.details ?? {}, new Date(), isTCADashboard),
  );
  message = $state.raw<Message>();
  #idClocked = $state.raw<number | null>();
  /** The recording that the last step has started or ended. */
  readonly clocked = $derived(
    this.day?.WorkTraces.find(({ IdTimeCardWorkTrace }) => IdTimeCardWorkTrace === this.#idClocked),
  );
  isQualifying = $state(false);

  readonly clocking: Clocking = new Clocking({
    screen: this,
    details: () => this.shown.answer?.details,
    onstart: () => this.#begin(),
    onclocked: (clocked) => this.#showClocked(clocked),
    onfailure: (failure) => this.#showFailure(failure),
    reload: () => this.#load(),
  });
  correction = $state.raw<CorrectionDialog>();
  entryDialog = $state.raw<EntryDialog>();
  workTimeDialog = $state.raw<Dialog<WorkTimeForm>>();
  expenseDialog = $state.raw<ExpenseDialog>();
  readonly drafts = keptOverLogin(this, 'entryDialog', 'workTimeDialog', 'expenseDialog', 'correction');

  /** When the user last did something: the title bar of the older layout tells that, not the day. */
  #lastStep = $state.raw(new Date());
  #visit: AbortSignal | undefined;

  get title(): string {
    return screenTitles.timeRecording;
  }

  readonly dateBar = DateBar;

  get currentSelectedDate(): Date | undefined {
    if (rules.hasDayPanel) return this.selectedDate;
    return layout.isSmall ? undefined : this.#lastStep;
  }

  /** Whether the row is that of the entry with this id, and was just saved. */
  isSaved(kind: RowKind, id: number): boolean {
    return this.shown.saved === rowKey(kind, id);
  }

  get isTimeCardUser(): boolean {
    return App.GlobalWebSettings?.IsTimeCardUser === true;
  }

  /** The rows are still those of the day before the user's last choice. */
  get isOutdated(): boolean {
    return this.shown.answer !== undefined && !isSameDate(this.shown.answer.moment, this.selectedDate);
  }

  async load(visit: Visit): Promise<Loaded> {
    const [moment, steps] = [momentOf(visit), stepsUnderWay('clocking')];
    if (!this.isTimeCardUser) return { moment, steps };
    try {
      const path = `TimeCard/Details/?d=${toWireDate(moment)}`;
      const details = await getData<TimeCardDetails | null>(path, undefined, visit.signal);
      return { moment, steps, shown: { moment, details } };
    } catch (failure) {
      // The screen opens all the same, since the user can still choose another day.
      return { moment, steps, failure: textOrRethrow(failure) };
    }
  }

  enter({ signal }: Visit, { moment, steps, shown, failure = '' }: Loaded): void {
    this.#visit = signal;
    this.#begin();
    this.selectedDate = moment;
    this.shown.endWith(signal);
    this.shown.answer = shown;
    this.shown.errorHandling = failure;
    void this.clocking.joinSteps(() => this.refreshContent(), steps);
    followToday(signal, (lastToday) => this.#followToday(lastToday));
  }

  /** `saved` is the key of a row that was saved. Gives true if the day does not have it. */
  selectDate(moment: Date, saved?: Key): Promise<boolean> {
    this.#begin();
    return this.#showDay(moment, saved);
  }

  currentDateChanged(day: Date): void {
    void this.selectDate(day);
  }

  refreshContent(): Promise<unknown> {
    return this.#showDay(this.selectedDate);
  }

  async showTimeTrackingSaveItem(source: EntrySource): Promise<void> {
    const { moment: day, user } = this.#card;
    if (isTCADashboard) {
      const call = hostCallOf(source, user, day);
      if (call) CallTCADashboardButtonClick(...call);
      return;
    }
    const isStartFromTemplate = source.kind === 'liveTemplate';
    this.#closeDialogs();
    const preset = presetOf(source);
    const onchanged = this.#reloadAfter(preset.isTrace ? 'WorkTrace' : 'WorkQualification');
    this.entryDialog = new EntryDialog({ preset, day, isStartFromTemplate, onchanged });
    await this.entryDialog.loaded;
  }

  showTimeTrackingSaveWorkTime(workTime?: TimeCardWorkTime): void {
    const { moment: day, user } = this.#card;
    const call: HostCall = workTime
      ? ['WorkTimeEdit', workTime.IdTimeCardWorkTime]
      : ['WorkTimeNew', user, day];
    if (CallTCADashboardButtonClick(...call)) return;
    this.#closeDialogs();
    this.workTimeDialog = new Dialog(
      (opening) => new WorkTimeForm(opening, day, workTime, this.#reloadAfter('WorkTime')),
    );
  }

  async showExpenseSaveItem(expense?: TimeCardExpense): Promise<void> {
    const { moment: day, user } = this.#card;
    const call: HostCall = expense ? ['ExpenseEdit', expense.IdTimeCardExpense] : ['ExpenseNew', user, day];
    if (CallTCADashboardButtonClick(...call)) return;
    this.#closeDialogs();
    this.expenseDialog = new ExpenseDialog({ expense, day, onchanged: this.#reloadAfter('Expense') });
    await this.expenseDialog.loaded;
  }

  /** Only the desktop program deletes from a row; the page does in the entry's form. */
  deleteInHost(kind: 'WorkTime' | 'Trace' | 'Quali' | 'Expense', id: number): void {
    CallTCADashboardButtonClick(`${kind}Delete`, id);
  }

  callTemplatesEdit(): void {
    CallTCADashboardButtonClick('TemplatesEdit');
  }

  async qualifyDay(): Promise<void> {
    const { moment, user } = this.#card;
    if (this.isQualifying || CallTCADashboardButtonClick('QualiDay', user, moment)) return;
    const visit = this.#visit;
    this.#begin();
    this.isQualifying = true;
    try {
      await saveData(`Timecard/QualifyDay?d=${toWireDate(moment)}`, {});
      await this.refreshContent();
    } catch (failure) {
      if (!(failure instanceof RequestFailure) || visit?.aborted) throw failure;
      this.#showFailure(failure);
    } finally {
      this.isQualifying = false;
    }
  }

  /** Whose rows show, and of which day. */
  get #card() {
    const { moment = this.selectedDate, details } = this.shown.answer ?? {};
    return { moment, user: details?.IdTimeCardUser };
  }

  /** A day that the user has chosen stays. */
  #followToday(lastToday: Date): void {
    if (!isSameDate(this.selectedDate, lastToday)) return;
    const today = new Date();
    if (isSameDate(lastToday, today)) return void this.refreshContent();
    // Until the new day is there, nothing of yesterday can be booked.
    this.shown.answer = undefined;
    this.#lastStep = today;
    void this.#showDay(today);
  }

  #reloadAfter(kind: RowKind): OnChanged {
    return (id, day = this.selectedDate) => this.selectDate(day, rowKey(kind, id));
  }

  /** The message stays until the next press: nobody may believe to be clocked when they are not. */
  async #showDay(moment: Date, saved?: Key): Promise<boolean> {
    if (this.#visit?.aborted) return false;
    this.#idClocked = undefined;
    this.selectedDate = moment;
    return this.#load(saved);
  }

  async #load(saved?: Key): Promise<boolean> {
    if (!this.isTimeCardUser) return false;
    const isMissing = await this.shown.loadAfterSave(saved, keysOf);
    await this.shown.whenAnswered();
    if (this.shown.errorHandling && this.isOutdated) this.shown.answer = undefined;
    return isMissing;
  }

  #begin(): void {
    this.message = undefined;
    this.#idClocked = undefined;
    this.#lastStep = new Date();
  }

  /** A dialog that is still loading would otherwise open over the next one. */
  #closeDialogs(): void {
    for (const dialog of [this.entryDialog, this.workTimeDialog, this.expenseDialog]) dialog?.close();
  }

  async #showClocked({ step, ID, warning }: Clocked): Promise<void> {
    const { key, leadsToToday, isRecording } = afterClocking[step];
    CallTCADashboardPostAction(key, this.#card.user, ID);
    const day = leadsToToday && rules.hasDayPanel ? new Date() : this.selectedDate;
    await this.#showDay(day, isRecording ? rowKey('WorkTrace', ID) : undefined);
    if (isRecording) this.#idClocked = ID;
    // The next step may have failed meanwhile.
    if (warning) this.message ??= { kind: 'warning', lines: [warning] };
  }

  #showFailure(failure: RequestFailure): void {
    this.message = { kind: 'error', lines: [getAjaxErrorText(failure)] };
  }
}
