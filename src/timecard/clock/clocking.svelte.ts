import { Dialog } from '../../common/dialog.svelte';
import { e_Table } from '../../core/enumerations';
import type { SaveResponse } from '../../core/records';
import { LoggedOut, RequestFailure } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { sessionSignal } from '../../core/session/loginData';
import { noteStep, reloadAfterSteps, stepsUnderWay } from '../../core/session/steps';
import { toWireDate } from '../../core/server/wireDates';
import type { Position } from '../../platform/position';
import type {
  Booking,
  CloseWorkTimeResponse,
  TimeCardResourceAllocation,
  TimeCardWorkTrace,
  TimeClock,
} from '../records';
import { rules } from '../rules';
import { EndCorrection } from './endCorrection.svelte';
import { clockFaceOf } from './face';
import { clockingPath, coordinatesOf, locate, postClocking } from './position';

export type ClockingStep = 'arrival' | 'departure' | 'correction' | 'traceStart' | 'traceEnd';

export interface Clocked {
  step: ClockingStep;
  /** Of the work time or the recording. */
  ID: number | null | undefined;
  /** Why the step went without a position. */
  warning: string | undefined;
}

export type CorrectionDialog = Dialog<EndCorrection>;

interface ClockingOptions {
  /** The screen's controller holds the open correction, among its drafts. */
  screen: { correction: CorrectionDialog | undefined };
  details: () => TimeClock | null | undefined;
  /** Called when a step begins, so that the message of the last one can be cleared. */
  onstart?: () => void;
  /** Called after a clocking, to load the record again. The buttons stay locked until it has finished. */
  onclocked: (clocked: Clocked) => unknown;
  /** Not called for the correction of an end, whose failures show in its own form. */
  onfailure: (failure: RequestFailure) => void;
  /** Loads the record again. A step is often refused because the user was clocked elsewhere, such as at a terminal. */
  reload: () => Promise<unknown>;
}

type Send = (position: Position | undefined) => Promise<SaveResponse | null>;

/** In which people see that "Arrival" has become "Departure": who presses again before that still means "Arrival". */
const readingTime = 1000;

const timeOfPress = () => (rules.sendsClockingTime ? [`d=${toWireDate(new Date())}`] : []);

/** Buttons of one kind, which a step holds together: who presses one of them again still means the first press. */
class Buttons {
  /** How many steps run, or have only just shown what they have brought. */
  #steps = $state(0);
  /** The record from before the last step. Until another one shows, the buttons would clock once more. */
  #outdated = $state.raw<TimeClock | null>();
  readonly #details: ClockingOptions['details'];

  constructor(details: ClockingOptions['details']) {
    this.#details = details;
  }

  /** They take no press. */
  get isWaiting(): boolean {
    const record = this.#details();
    return this.#steps > 0 || (record != null && record === this.#outdated);
  }

  async holdDuring(step?: Promise<unknown>): Promise<void> {
    this.#steps++;
    await Promise.allSettled([step]);
    await new Promise((resolve) => setTimeout(resolve, readingTime));
    this.#steps--;
  }

  holdUntilReloaded(): void {
    this.#outdated = this.#details();
  }
}

/** A user's clockings, sent one after the other. Its owner keeps it, and shows `ClockBlock` and `EndCorrectionPane`. */
export class Clocking {
  readonly face;
  /** Arrival and departure. */
  readonly workTime: Buttons;
  readonly starts: Buttons;
  readonly ends: Buttons;
  readonly #options: ClockingOptions;
  /** The record in which the user has unticked the next allocation. With each new record the box is ticked again. */
  #untickedIn = $state.raw<TimeClock | null>();

  constructor(options: ClockingOptions) {
    this.#options = options;
    this.workTime = new Buttons(options.details);
    this.starts = new Buttons(options.details);
    this.ends = new Buttons(options.details);
    this.face = $derived.by(() => {
      const details = options.details();
      return details ? clockFaceOf(details, new Date()) : undefined;
    });
  }

  get correction(): CorrectionDialog | undefined {
    return this.#options.screen.correction;
  }

  get usesNextAllocation(): boolean {
    return this.#untickedIn !== this.#options.details();
  }

  set usesNextAllocation(isTicked: boolean) {
    this.#untickedIn = isTicked ? undefined : this.#options.details();
  }

  /**
   * An arrival or departure from before this visit, perhaps of a whole crew, holds its button here too, until `reload`
   * has shown it. `earlier` is what was under way as the record was asked for.
   */
  async joinSteps(reload: () => Promise<unknown>, earlier: Promise<unknown> | undefined): Promise<void> {
    // What was begun here reloads by itself.
    const shown = this.ends.isWaiting ? undefined : reloadAfterSteps('clocking', reload, earlier);
    if (shown) for (const buttons of this.#changedBy(this.workTime)) void buttons.holdDuring(shown);
    await shown;
  }

  /** An arrival may be starting this one already. */
  isArrivingFor({ IdResourceAllocation }: TimeCardResourceAllocation): boolean {
    const next = this.face?.MyFirstResourceAllocation;
    const isNext = next?.IdResourceAllocation === IdResourceAllocation;
    return isNext && this.usesNextAllocation && this.workTime.isWaiting;
  }

  /** Arrival or departure, whichever is next. */
  toggleWorkTime(): Promise<void> {
    return this.face?.isAtWork ? this.closeWorkTime() : this.startWorkTime();
  }

  async startWorkTime(): Promise<void> {
    if (!this.face || this.face.isAtWork) return;
    const next = this.face.MyFirstResourceAllocation;
    // The server opens the work time with the recording.
    if (next && this.usesNextAllocation) return this.startWorkTrace(next, this.workTime);
    const time = timeOfPress();
    await this.#clock(this.workTime, 'arrival', (position) =>
      postClocking(clockingPath('TimeCard/StartWorkTime', time, position), {}),
    );
  }

  async closeWorkTime(): Promise<void> {
    if (!this.face?.isAtWork) return;
    const time = timeOfPress();
    await this.#clock(this.workTime, 'departure', (position) =>
      postClocking(clockingPath('TimeCard/CloseWorkTime', time, position), {}),
    );
  }

  async saveProposeTime(form: EndCorrection): Promise<void> {
    await form.send(async () => {
      if (!form.end) return;
      const query = [`d=${toWireDate(form.end)}`, 'force=1'];
      const send: Send = (position) =>
        postClocking(clockingPath('TimeCard/CloseWorkTime/', query, position), {});
      await this.#send(this.workTime, 'correction', send);
    });
  }

  startWorkTrace(
    { IdResourceAllocation, IdTimeCardWorkType }: TimeCardResourceAllocation,
    pressed = this.starts,
  ): Promise<void> {
    const IdTable = e_Table.TableResourceAllocation;
    return this.startWorkTraceByItem(
      { IdObject: IdResourceAllocation, IdTable, IdTimeCardWorkType },
      pressed,
    );
  }

  startWorkTraceByItem(item: Booking, pressed = this.starts): Promise<void> {
    return this.#clock(pressed, 'traceStart', (position) =>
      postClocking('TimeCard/StartWorkTrace', { ...item, ...coordinatesOf(position) }),
    );
  }

  closeWorkTrace({ IdTimeCardWorkTrace }: TimeCardWorkTrace): Promise<void> {
    return this.#clock(this.ends, 'traceEnd', (position) =>
      postClocking(clockingPath('TimeCard/CloseWorkTrace', [`id=${IdTimeCardWorkTrace}`], position), {}),
    );
  }

  async #clock(pressed: Buttons, step: ClockingStep, send: Send): Promise<void> {
    if (pressed.isWaiting) return;
    const visit = router.current?.signal;
    try {
      await this.#send(pressed, step, send);
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      const hasLeft = visit?.aborted;
      const answer: CloseWorkTimeResponse | undefined = failure.answer;
      const asksForEnd = step === 'departure' && answer?.DoEndDateCorrection;
      if (asksForEnd && !hasLeft) return this.#openCorrection(answer);
      // The next try does not wait for it, since the line may have gone silent.
      void this.#reloadAfterFailure();
      // The page shows it then: nobody may believe to be clocked when they are not.
      if (hasLeft) throw failure;
      this.#options.onfailure(failure);
    }
  }

  async #reloadAfterFailure(): Promise<void> {
    const record = this.#options.details();
    const wasAtWork = this.face?.isAtWork;
    await this.#options.reload();
    // The user was clocked elsewhere.
    if (this.face?.isAtWork !== wasAtWork) void this.workTime.holdDuring();
    // For the next try, also if it was unticked just now.
    if (record && this.#untickedIn === record) this.#untickedIn = this.#options.details();
  }

  #openCorrection(answer: CloseWorkTimeResponse): void {
    this.#options.screen.correction = new Dialog(
      (opening) => new EndCorrection(opening, answer, () => this.#reloadAfterFailure()),
    );
  }

  /**
   * Which buttons mean something else after the step: another recording runs then, or none, and whoever was off the clock
   * is at work.
   */
  #changedBy(pressed: Buttons): Set<Buttons> {
    return new Set([pressed, this.ends, this.face?.isAtWork ? pressed : this.workTime]);
  }

  async #send(pressed: Buttons, step: ClockingStep, send: Send): Promise<void> {
    this.#options.onstart?.();
    const changed = this.#changedBy(pressed);
    const session = sessionSignal();
    const earlier = Promise.allSettled([stepsUnderWay('clocking')]);
    const sending = Promise.all([locate(), earlier]).then(async ([{ position, warning }]) => {
      // It would carry the next person's token.
      if (session.aborted) throw new LoggedOut();
      return { warning, answer: await send(position) };
    });
    const clocked = noteStep('clocking', sending).then(({ answer, warning }) => {
      for (const buttons of changed) buttons.holdUntilReloaded();
      return this.#options.onclocked({ step, ID: answer?.ID, warning });
    });
    for (const buttons of changed) void buttons.holdDuring(clocked);
    await clocked;
  }
}
