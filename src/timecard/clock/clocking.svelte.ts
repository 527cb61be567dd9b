import { Dialog } from '../../common/dialog.svelte';
import { e_Table } from '../../core/enumerations';
import type { SaveResponse } from '../../core/records';
import { LoggedOut, RequestFailure } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { sessionSignal } from '../../core/session/loginData';
import { noteStep, reloadAfterSteps } from '../../core/session/steps';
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

const timeOfSending = () => (rules.sendsClockingTime ? [`d=${toWireDate(new Date())}`] : []);

/** A user's clockings, one at a time. Its owner keeps it, and shows `ClockBlock` and `EndCorrectionPane`. */
export class Clocking {
  readonly face;
  /** A step runs, whichever button has started it, or what it has brought has only just come. */
  #isHeld = $state(false);
  /** The record from before the last clocking. Until another one shows, its buttons would clock once more. */
  #outdated = $state.raw<TimeClock | null>();
  readonly #options: ClockingOptions;
  /** The record in which the user has unticked the next allocation. With each new record the box is ticked again. */
  #untickedIn = $state.raw<TimeClock | null>();
  #done: Promise<unknown> = Promise.resolve();

  constructor(options: ClockingOptions) {
    this.#options = options;
    this.face = $derived.by(() => {
      const details = options.details();
      return details ? clockFaceOf(details, new Date()) : undefined;
    });
  }

  get correction(): CorrectionDialog | undefined {
    return this.#options.screen.correction;
  }

  /** The buttons take no press. */
  get isWaiting(): boolean {
    const record = this.#options.details();
    return this.#isHeld || (record != null && record === this.#outdated);
  }

  get usesNextAllocation(): boolean {
    return this.#untickedIn !== this.#options.details();
  }

  set usesNextAllocation(isTicked: boolean) {
    this.#untickedIn = isTicked ? undefined : this.#options.details();
  }

  /**
   * What was begun before this visit, perhaps for a whole crew, holds these buttons too, until `reload` has shown it.
   * `earlier` is what was under way as the record was asked for.
   */
  async joinSteps(reload: () => Promise<unknown>, earlier: Promise<unknown> | undefined): Promise<void> {
    const shown = this.isWaiting ? undefined : reloadAfterSteps('clocking', reload, earlier);
    if (shown) this.#waitFor(shown);
    await shown;
  }

  /** Arrival or departure, whichever is next. */
  toggleWorkTime(): Promise<void> {
    return this.face?.isAtWork ? this.closeWorkTime() : this.startWorkTime();
  }

  async startWorkTime(): Promise<void> {
    if (!this.face || this.face.isAtWork) return;
    const next = this.face.MyFirstResourceAllocation;
    // The server opens the work time with the recording.
    if (next && this.usesNextAllocation) return this.startWorkTrace(next);
    await this.#clock('arrival', (position) =>
      postClocking(clockingPath('TimeCard/StartWorkTime', timeOfSending(), position), {}),
    );
  }

  async closeWorkTime(): Promise<void> {
    if (!this.face?.isAtWork) return;
    await this.#clock('departure', (position) =>
      postClocking(clockingPath('TimeCard/CloseWorkTime', timeOfSending(), position), {}),
    );
  }

  async saveProposeTime(form: EndCorrection): Promise<void> {
    await form.send(async () => {
      const { end } = form;
      const session = sessionSignal();
      // The departure that has asked for it may still hold the buttons.
      await this.#done;
      if (session.aborted) throw new LoggedOut();
      if (!end) return;
      const query = [`d=${toWireDate(end)}`, 'force=1'];
      const send: Send = (position) =>
        postClocking(clockingPath('TimeCard/CloseWorkTime/', query, position), {});
      await this.#run(() => this.#send('correction', send));
    });
  }

  startWorkTrace({ IdResourceAllocation, IdTimeCardWorkType }: TimeCardResourceAllocation): Promise<void> {
    const IdTable = e_Table.TableResourceAllocation;
    return this.startWorkTraceByItem({ IdObject: IdResourceAllocation, IdTable, IdTimeCardWorkType });
  }

  startWorkTraceByItem(item: Booking): Promise<void> {
    return this.#clock('traceStart', (position) =>
      postClocking('TimeCard/StartWorkTrace', { ...item, ...coordinatesOf(position) }),
    );
  }

  closeWorkTrace({ IdTimeCardWorkTrace }: TimeCardWorkTrace): Promise<void> {
    return this.#clock('traceEnd', (position) =>
      postClocking(clockingPath('TimeCard/CloseWorkTrace', [`id=${IdTimeCardWorkTrace}`], position), {}),
    );
  }

  async #clock(step: ClockingStep, send: Send): Promise<void> {
    if (this.isWaiting) return;
    const visit = router.current?.signal;
    await this.#run(async () => {
      try {
        await this.#send(step, send);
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
    });
  }

  async #reloadAfterFailure(): Promise<void> {
    const record = this.#options.details();
    const wasAtWork = this.face?.isAtWork;
    await this.#options.reload();
    // The user was clocked elsewhere.
    if (this.face?.isAtWork !== wasAtWork) this.#waitFor(this.#done);
    // For the next try, also if it was unticked just now.
    if (record && this.#untickedIn === record) this.#untickedIn = this.#options.details();
  }

  #openCorrection(answer: CloseWorkTimeResponse): void {
    this.#options.screen.correction = new Dialog(
      (opening) => new EndCorrection(opening, answer, () => this.#reloadAfterFailure()),
    );
  }

  #run(steps: () => Promise<void>): Promise<void> {
    const running = steps();
    this.#waitFor(running);
    return running;
  }

  #waitFor(step: Promise<unknown>): void {
    this.#isHeld = true;
    const read = () => new Promise((resolve) => setTimeout(resolve, readingTime));
    const done = (this.#done = step.then(read, read));
    void done.then(() => {
      if (done === this.#done) this.#isHeld = false;
    });
  }

  async #send(step: ClockingStep, send: Send): Promise<void> {
    this.#options.onstart?.();
    const record = this.#options.details();
    const sending = locate().then(async ({ position, warning }) => ({
      warning,
      answer: await send(position),
    }));
    const { answer, warning } = await noteStep('clocking', sending);
    this.#outdated = record;
    await this.#options.onclocked({ step, ID: answer?.ID, warning });
  }
}
