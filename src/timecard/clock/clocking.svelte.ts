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
  reload: () => Promise<void>;
}

type Send = (position: Position | undefined) => Promise<SaveResponse | null>;

/** The buttons stay locked at least this long, or the second Enter would end the recording that the first has started. */
const shortestWait = 500;
/** In which people see that "Arrival" has become "Departure": who taps again before that still means "Arrival". */
const readingTime = 1000;

const timeOfSending = () => (rules.sendsClockingTime ? [`d=${toWireDate(new Date())}`] : []);

/** A user's clockings, one at a time. Its owner keeps it, and shows `ClockBlock` and `EndCorrectionPane`. */
export class Clocking {
  /** A step runs, whichever button has started it. */
  isWaiting = $state(false);
  /** The clock's own button has just become the other one. */
  #isUnread = $state(false);
  readonly face;
  readonly #options: ClockingOptions;
  /** The record in which the user has unticked the next allocation. With each new record the box is ticked again. */
  #untickedIn = $state.raw<TimeClock | null>();
  #done = Promise.resolve();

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

  /** Whether the clock's own button takes no press. */
  get isHeld(): boolean {
    return this.isWaiting || this.#isUnread;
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
  async joinSteps(reload: () => Promise<void>, earlier: Promise<unknown> | undefined): Promise<void> {
    const show = () => this.#show(reload);
    const shown = this.isWaiting ? undefined : reloadAfterSteps('clocking', show, earlier);
    if (shown) this.#waitFor(shown);
    await shown;
  }

  /** Arrival or departure, whichever is next. */
  async toggleWorkTime(): Promise<void> {
    if (this.isHeld) return;
    await (this.face?.isAtWork ? this.closeWorkTime() : this.startWorkTime());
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
    await this.#show(this.#options.reload);
    // For the next try, also if it was unticked just now.
    if (record && this.#untickedIn === record) this.#untickedIn = this.#options.details();
  }

  #openCorrection(answer: CloseWorkTimeResponse): void {
    this.#options.screen.correction = new Dialog((opening) => new EndCorrection(opening, answer));
  }

  #run(steps: () => Promise<void>): Promise<void> {
    const running = steps();
    this.#waitFor(running, new Promise((resolve) => setTimeout(resolve, shortestWait)));
    return running;
  }

  #waitFor(...parts: Promise<unknown>[]): void {
    this.isWaiting = true;
    this.#done = Promise.allSettled(parts).then(() => void (this.isWaiting = false));
  }

  async #send(step: ClockingStep, send: Send): Promise<void> {
    this.#options.onstart?.();
    const sending = locate().then(async ({ position, warning }) => ({
      warning,
      answer: await send(position),
    }));
    const { answer, warning } = await noteStep('clocking', sending);
    await this.#show(() => this.#options.onclocked({ step, ID: answer?.ID, warning }));
  }

  /** Whatever has changed the record, the clock's button may be the other one now. */
  async #show(load: () => unknown): Promise<void> {
    const wasAtWork = this.face?.isAtWork;
    await load();
    if (this.face?.isAtWork === wasAtWork) return;
    this.#isUnread = true;
    setTimeout(() => (this.#isUnread = false), readingTime);
  }
}
