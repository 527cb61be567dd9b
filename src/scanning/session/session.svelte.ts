import type { Component } from 'svelte';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import { e_LoadGeneralModeState as Mode, e_TransactionType } from '../../core/enumerations';
import type { Reason } from '../../core/server/failures';
import { Aborted, getDataWait } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { noteStep, reloadAfterSteps } from '../../core/session/steps';
import { ManualPickDialog } from '../dialogs/manualPick.svelte';
import { kinds, type Kind } from '../kinds';
import { Prompt } from '../prompt';
import { Queue } from '../queue.svelte';
import type { JobId, LoadListRow, LoadTransaction, LoadTransactionResponse } from '../records';
import { postTransaction } from '../transactions';
import type { Outcome } from './booking';
import { Counter } from './counter.svelte';
import { compareSessions, readSavedSession, saveSession, type LastLoadSession } from './savedSession';
import HaltPanel from './HaltPanel.svelte';
import { workOn, type Step } from './steps';

/** Bookings that are answered closer together than this lead to one reload of the list. */
const reloadDelay = 700;

/** A question or a dialog that a booking has led to. */
export interface Asked {
  readonly view: Component<{ dialog: never }>;
  close(): void;
  /** Where codes that are scanned meanwhile take their count from, if not from the list. */
  readonly counter?: Counter;
  /** The user is back from the login. */
  resume?(): void;
}

/** The queue stands still at a request that has failed. */
export class Halt extends Prompt<'retry' | 'drop'> {
  readonly view = HaltPanel;

  constructor(readonly lines: Reason[]) {
    super();
  }
}

/** The loading or unloading of some jobs, for one visit. */
export class LoadSession extends Opening {
  readonly IdJobs: readonly JobId[];
  readonly list = new NewestAnswer((signal) => this.#askForList({}, signal), this.signal);
  readonly counter = new Counter();
  readonly queue = new Queue<Step>(
    (step) => workOn(this, step),
    () => this.#isFinishDue && this.showFinishedDialog(),
  );
  loadGeneralMode = $state<number>(Mode.Default);
  lastProcessedObject = $state('');
  /** What the last scan has named, if that counts. A new object each time, though it may read the same. */
  lastCounted = $state.raw<Pick<LoadTransactionResponse, 'StockTypeCaption' | 'StockItemCaption'>>();
  /** What has failed beside the queue, such as the camera. */
  errorMessage = $state.raw<Reason>('');
  halt = $state.raw<Halt>();
  #record: LastLoadSession;
  /** The part of the screen that the user has chosen. */
  #place = $state.raw<'list' | 'settings' | ManualPickDialog>('list');
  /** The open questions and dialogs, the topmost last. Only that one shows, in place of everything below it. */
  #asked = $state.raw<readonly Asked[]>([]);
  #reload: ReturnType<typeof setTimeout> | undefined;
  #hasOfferedFinish = false;
  #isFinishDue = false;

  constructor(
    readonly kind: Kind,
    record: LastLoadSession,
  ) {
    super();
    this.#record = $state.raw(record);
    this.IdJobs = record.IdJobs;
  }

  get block(): 'list' | 'settings' | Asked {
    return this.#asked.at(-1) ?? this.#place;
  }

  get isUnload(): boolean {
    return this.kind.unload === 1;
  }

  get eTransactionType(): number {
    return this.isUnload ? e_TransactionType.Unload : e_TransactionType.Load;
  }

  /** What the list shows. */
  get display(): Pick<LastLoadSession, 'DisplayMode' | 'ShowItems'> {
    return this.#record;
  }

  /** The open transport container, 0 for none. */
  get idStockItemFlighcase(): number {
    return this.#record.IdFlighCase;
  }

  // ---- What the user does

  scan(code: string): void {
    const choosing = this.#place instanceof ManualPickDialog && this.#place.choosing;
    // A pick comes first, though the server is still being asked whether it needs a device.
    if (choosing) return void choosing.then(() => this.#enqueueScan(code));
    this.goTo('list');
    this.#enqueueScan(code);
  }

  #enqueueScan(code: string): void {
    const counter = this.#asked.findLast((asked) => asked.counter)?.counter ?? this.counter;
    this.queue.add({ kind: 'scan', name: code, mode: this.loadGeneralMode, count: counter.take() });
  }

  pick(name: string | null, item: { IdStockType: number; IdStockItem: number }): void {
    this.setGeneralScanMode(Mode.Default);
    this.queue.add({
      kind: 'pick',
      name: name || String(item.IdStockType),
      item,
      count: this.counter.take(),
    });
  }

  goTo(place: 'list' | 'settings' | ManualPickDialog): void {
    if (this.#place instanceof ManualPickDialog) this.#place.close();
    this.#place = place;
    this.errorMessage = '';
  }

  async showLoadManuallyDialog(): Promise<void> {
    const before = this.#place;
    const pick = new ManualPickDialog(this);
    await pick.items.load();
    if (pick.items.errorHandling) this.errorMessage = pick.items.errorHandling;
    else if (this.#place === before) this.goTo(pick);
  }

  setGeneralScanMode(mode: number): void {
    this.loadGeneralMode = mode;
    this.goTo('list');
  }

  changeDisplay(display: Partial<LoadSession['display']>): void {
    this.#save(display);
    void this.list.load();
  }

  /** Closing is queued, because the codes that are still waiting were meant for the container. */
  leaveFlightCaseModeMenu(): void {
    this.queue.add({ kind: 'closeContainer' });
  }

  showFinishedDialog(place: 'last' | 'first' = 'last'): void {
    this.#isFinishDue = false;
    if (!this.queue.steps.some(({ kind }) => kind === 'finish')) this.queue.add({ kind: 'finish' }, place);
  }

  leaveCurrentLoadSession(): void {
    this.forget();
    this.leaveFor('/barcodescan');
  }

  /** After the login. Nothing is booked before the user has answered what the queue stands at. */
  resume(): void {
    void this.list.load();
    for (const asked of this.#asked) asked.resume?.();
  }

  // ---- The list

  /**
   * The first request differs from later ones: a single job is sent as a plain id, and an unload names no container.
   */
  loadFirstList(): Promise<void> {
    const first = {
      ...(this.kind !== kinds.unloadProject && { idjobs: this.IdJobs[0] }),
      ...(this.isUnload && { idcase: undefined }),
    };
    void reloadAfterSteps('loading', async () => {
      await this.list.whenAnswered();
      await this.list.load();
    });
    return this.list.load((signal) => this.#askForList(first, signal));
  }

  async #askForList(differences: object, signal: AbortSignal): Promise<readonly LoadListRow[]> {
    const { DisplayMode: displaymode, ShowItems: showitems, IdFlighCase: idcase } = this.#record;
    const query = { idjobs: this.IdJobs, unload: this.kind.unload, displaymode, showitems, idcase };
    return (await getDataWait<LoadListRow[] | null>('Load/List', { ...query, ...differences }, signal)) || [];
  }

  reloadSoon(): void {
    clearTimeout(this.#reload);
    this.#reload = setTimeout(() => void this.list.load(), reloadDelay);
  }

  // ---- For bookings

  /** With the container that is open now, and not when the code was scanned. */
  toLoadOrUnload(transaction: LoadTransaction): LoadTransaction {
    const { eTransactionType, IdJobs } = this;
    return { ...transaction, eTransactionType, IdJobs, IdStockItem2JobCase: this.idStockItemFlighcase };
  }

  async sendTransaction(transaction: LoadTransaction): Promise<LoadTransactionResponse> {
    if (!this.isOpen) throw new Aborted();
    try {
      return await noteStep('loading', postTransaction(transaction));
    } catch (failure) {
      // Only the list can tell whether it was booked.
      void this.list.load();
      throw failure;
    }
  }

  booked(answer: LoadTransactionResponse): Outcome {
    const { ResProcessed, ResQuantity, StockTypeCaption } = answer;
    const counts = `${ResProcessed ?? 0} / ${ResQuantity ?? 0}`;
    this.lastProcessedObject = StockTypeCaption == null ? '' : `${counts} ${StockTypeCaption}`;
    this.lastCounted = StockTypeCaption == null ? undefined : answer;
    this.reloadSoon();
    return 'booked';
  }

  /** `saved` names what was stored in place of a booking: the list has no row for it. */
  refused(saved = ''): Outcome {
    this.lastProcessedObject = saved;
    this.lastCounted = undefined;
    this.reloadSoon();
    return 'refused';
  }

  /** The last item is booked. Once in a session, the finish dialog opens when nothing waits any more. */
  offerFinish(): void {
    this.#isFinishDue ||= !this.#hasOfferedFinish;
    this.#hasOfferedFinish = true;
  }

  enterFlightcaseMode(id: number): void {
    this.#save({ IdFlighCase: id });
  }

  leaveFlightcaseMode(): void {
    this.#save({ IdFlighCase: 0, DisplayMode: 0 });
    void this.list.load();
  }

  /** Shows a dialog for as long as its steps take. */
  async show<Result>(asked: Asked, steps: () => Promise<Result>): Promise<Result> {
    if (this.isOpen) this.#asked = [...this.#asked, asked];
    else asked.close();
    try {
      return await steps();
    } finally {
      asked.close();
      // The last one stays until the next screen is there.
      if (this.isOpen) this.#asked = this.#asked.filter((other) => other !== asked);
    }
  }

  async haltAt(name: string, reason: Reason): Promise<'retry' | 'drop'> {
    if (!this.isOpen) throw new Aborted();
    this.lastCounted = undefined;
    this.halt = new Halt([name, reason]);
    const choice = await this.halt.result;
    this.halt = undefined;
    return choice;
  }

  // ---- The end

  /** Removes the saved session, unless the user has begun another one while a check-out was on its way. */
  forget(): void {
    const saved = readSavedSession();
    if (saved && compareSessions(saved, this.#record) === 'same') saveSession(null);
  }

  /** Nothing more is sent, though the screen stays until the next one is there. */
  leaveFor(path: string, how: 'go' | 'replace' = 'go'): void {
    // The route changes first. Closing may report lost scans, and that message has to belong to the new location.
    router[how](path);
    this.close();
  }

  override close(): void {
    super.close();
    clearTimeout(this.#reload);
    this.queue.close();
    this.halt?.close();
    for (const asked of this.#asked) asked.close();
  }

  #save(change: Partial<LastLoadSession>): void {
    this.#record = { ...this.#record, ...change };
    if (this.isOpen) saveSession(this.#record);
  }
}
