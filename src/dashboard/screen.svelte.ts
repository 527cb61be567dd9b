import { EntryList, forgetWeeks, keepWeeks, listTypes, Week, type ListType } from '../calendar';
import { openObjectByTableId } from '../common/links/links';
import { isSameDate } from '../common/time/dates';
import { followToday } from '../common/time/followToday';
import { NewestAnswer, type Key } from '../common/answers/newestAnswer.svelte';
import { screenTitles } from '../common/screenTitles';
import { App } from '../core/app.svelte';
import { e_Table, supportedContextMenuCommands } from '../core/enumerations';
import { Aborted, getDataWait } from '../core/server/requests';
import { router, type Screen, type Visit } from '../core/routing/router.svelte';
import { keptOverLogin } from '../core/session/interruption.svelte';
import { stepsUnderWay } from '../core/session/steps';
import type { CorrectionDialog, TimeCardDetails } from '../timecard';
import type { ViewObject, ViewsLayout } from '../views';
import type { WorkflowDialog } from '../workflow';
import type { Panes } from './panes/panes.svelte';
import { rules } from './rules';

export { default as view } from './Dashboard.svelte';

/** In milliseconds. The pauses let the user see the dashboard before a message covers it. */
const pauses = { linkedMessage: 700, openMessages: 1000 };

export interface Classic {
  week: Week;
  lists: EntryList[];
}

type Parts = Pick<Controller, 'classic' | 'timeCard' | 'steps'>;

/** The frame shows at once, and each part loads and fails by itself. */
export class Controller implements Screen<Parts> {
  /** Missing where the user has a layout of views in its place. */
  classic = $state.raw<Classic>();
  /** The light record of today, for those who have a time card. */
  timeCard = $state.raw<NewestAnswer<TimeCardDetails | null>>();
  /** What was under way as that was asked for. */
  steps: Promise<unknown> | undefined;
  correction = $state.raw<CorrectionDialog>();
  /** Undefined until the user opens the first pane, which loads their code. */
  panes = $state.raw<Panes>();
  /** Kept apart from `panes`: a message that arrives by itself must not close an open form. */
  workflow = $state.raw<WorkflowDialog>();
  readonly drafts = keptOverLogin(this, 'panes', 'correction', 'workflow');
  #layout: ViewsLayout | undefined;
  #visit: Visit | undefined;
  #messageTimer: ReturnType<typeof setTimeout> | undefined;
  /** The code that the newest look, or press on a message, waits for. */
  #messageFiles: Promise<unknown> | undefined;

  get title(): string {
    return screenTitles.dashboard;
  }

  /** Waits for no answer. The requests leave here so that the server works while the frame is being drawn. */
  load({ signal }: Visit): Promise<Parts> {
    const { IsTimeCardUser, UseAdvancedDashboard } = App.GlobalWebSettings ?? {};
    const listOf = (type: ListType) => new EntryList(type, signal, (changed) => this.reload(changed));
    const classic =
      rules.hasLayout && UseAdvancedDashboard
        ? undefined
        : { week: new Week(signal), lists: Object.values(listTypes).map(listOf) };
    const timeCard: Parts['timeCard'] =
      rules.hasClock && IsTimeCardUser
        ? new NewestAnswer((signal) => getDataWait('TimeCard/Details', { light: true }, signal), signal)
        : undefined;
    const steps = stepsUnderWay('clocking');
    void timeCard?.load();
    return Promise.resolve({ classic, timeCard, steps });
  }

  enter(visit: Visit, { classic, timeCard, steps }: Parts): void {
    this.#visit = visit;
    this.#layout = undefined;
    this.classic = classic;
    this.timeCard = timeCard;
    this.steps = steps;

    const id = parseInt(visit.params['workflowtrigger_id'] ?? '', 10);
    if (id > 0) this.#showMessageAfter(pauses.linkedMessage, id);
    else this.#askForMessages();

    followToday(visit.signal, (lastToday) => {
      // The clock offers a job of its day.
      if (timeCard && !isSameDate(lastToday, new Date())) timeCard.answer = undefined;
      void this.reload();
    });
  }

  leave(): void {
    clearTimeout(this.#messageTimer);
    // One that shows is a draft.
    if (!this.workflow?.isOpen) this.workflow?.end();
    forgetWeeks();
  }

  /** The layout of this visit with its component, once their files are there. */
  async loadLayout() {
    const signal = this.#visit?.signal;
    const { ViewsLayout, ViewsLayoutView } = await import('./layout');
    const layout = new ViewsLayout({
      type: 'default',
      signal,
      onopen: (kind, id) => this.open(kind, id),
      oncommand: (command, object) => this.onContextMenuClicked(command, object),
      onchanged: (changed) => this.reload(changed),
    });
    if (!signal?.aborted) this.#layout = layout;
    return { layout, ViewsLayoutView };
  }

  /** The row's kind decides what opens, and not the command's name. */
  async onContextMenuClicked(command: string, { IdT, Id }: ViewObject): Promise<void> {
    if (!supportedContextMenuCommands.includes(command)) return;
    if (command !== 'MatEdit') await this.open(IdT, Id);
    else if (IdT === e_Table.TableJob) await openObjectByTableId(IdT, Id, '/items');
  }

  /** For rows, bars and the views of a layout alike. */
  async open(kind: number, id: number): Promise<void> {
    if (kind === e_Table.TableWorkflowTrigger) return this.#showMessage(id);
    if (!rules.panes.includes(kind)) return openObjectByTableId(kind, id);
    const { Panes } = await this.#files(import('./panes/panes.svelte'));
    await (this.panes ??= new Panes((changed) => this.reload(changed))).open(kind, id);
  }

  /** Loads all parts again after a change. Whatever else is open or typed stays. Gives true if none shows `changed`. */
  async reload(changed?: Key): Promise<boolean> {
    if (this.#visit?.signal.aborted) return false;
    if (router.location.includes('workflowtrigger')) router.writeLocation('/');
    // The change may have raised a workflow message.
    this.#askForMessages();
    keepWeeks();
    const parts = this.classic ? [this.classic.week, ...this.classic.lists] : [this.#layout];
    const reloads = parts.map((part) => part?.reload(changed));
    const [, ...isMissing] = await Promise.all([this.timeCard?.load(), ...reloads]);
    return isMissing.every(Boolean);
  }

  #askForMessages(): void {
    const { IszvUser, WorkflowEnabled } = App.GlobalWebSettings ?? {};
    if (rules.asksForMessages && IszvUser && WorkflowEnabled) this.#showMessageAfter(pauses.openMessages);
  }

  #showMessageAfter(pause: number, id?: number): void {
    clearTimeout(this.#messageTimer);
    this.#messageTimer = setTimeout(() => void this.#showMessage(id), pause);
  }

  /** Shows the message with this id, or else the next one that waits for the user. An open message is not replaced. */
  async #showMessage(id?: number): Promise<void> {
    clearTimeout(this.#messageTimer);
    const files = (this.#messageFiles = import('./panes/messages'));
    const { WorkflowDialog } = await this.#files(files).catch((failure: unknown) => {
      // Nobody has asked for a mere look for messages, so nobody is told that it has failed.
      throw id === undefined ? new Aborted() : failure;
    });
    // Browsers finish two imports of a file in any order: a look must not end the message that was pressed after it.
    if (files !== this.#messageFiles || this.workflow?.isOpen) return;
    this.workflow?.end();
    this.workflow = new WorkflowDialog({ id, onanswered: () => this.reload() });
  }

  /**
   * Loads code. If the screen is left meanwhile it throws `Aborted`, so that neither the result nor a failure shows.
   */
  #files<Module>(loading: Promise<Module>): Promise<Module> {
    const visit = this.#visit;
    return loading.finally(() => {
      if (visit?.signal.aborted) throw new Aborted();
    });
  }
}
