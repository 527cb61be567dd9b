import { Opening } from '../../common/opening.svelte';
import { e_GuiMessageOptionAction as Action, e_GuiMessageType } from '../../core/enumerations';
import { getAjaxErrorText, textOrRethrow } from '../../core/server/failures';
import { getDataWait } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { texts } from '../../core/language/texts';
import type { Kind } from '../kinds';
import { Question, yesOrNo } from '../question';
import { tellLost } from '../queue.svelte';
import type { Admission, LoadSelectEntry } from '../records';
import {
  compareSessions,
  newSession,
  pathOfSaved,
  readSavedSession,
  saveSession,
  type LastLoadSession,
} from './savedSession';
import { LoadSession } from './session.svelte';

const labels = texts({
  anotherJob: [
    'Es wird gerade ein anderer Job geladen. Soll der Ladevorgang abgebrochen werden?',
    'You are currently loading another Job. Do you want to stop loading it?',
    'Une autre Job est en cours de chargement. Le chargement doit-il être interrompu?',
  ],
});

/** What the location names, with what the server has said about it. */
export type Opened =
  | { kind: Kind; idJob: string; admission: Admission | null }
  | { kind: Kind; idProject: string; jobs: LoadSelectEntry[] };

/** The way into a session: past the saved one, a project's choice of jobs and the server's admission. */
export class Entrance extends Opening {
  question = $state.raw<Question>();
  /** The jobs to choose from, while that is to be done. */
  loadProjectJobsList = $state.raw<readonly LoadSelectEntry[]>();
  /** By their ids. */
  readonly ticks = $state<Record<number, boolean>>({});
  errorMessage = $state('');
  session = $state.raw<LoadSession>();
  /** The list is loading and no question is left, so the user may already be scanning. */
  isOnItsWay = $state(false);
  /** The codes that were scanned before the list was there. */
  earlyCodes = $state.raw<readonly string[]>([]);
  readonly #fresh: LastLoadSession;

  constructor(readonly opened: Opened) {
    super();
    const { kind } = opened;
    this.#fresh =
      'jobs' in opened
        ? newSession(kind, idsOf(opened.jobs), opened.idProject)
        : newSession(kind, [opened.idJob]);
  }

  get chosenJobs(): number[] {
    return idsOf(this.loadProjectJobsList ?? []).filter((id) => this.ticks[id]);
  }

  /** The session, once it has its list. */
  get running(): LoadSession | undefined {
    return this.session?.list.answer && this.session;
  }

  scan(code: string): void {
    if (this.running) this.running.scan(code);
    else this.earlyCodes = [...this.earlyCodes, code];
  }

  async begin(): Promise<void> {
    const { opened } = this;
    const saved = readSavedSession();
    const relation = saved && compareSessions(saved, this.#fresh);
    if (saved && relation === 'another' && !(await this.#mayGiveUp()))
      return router.replace(pathOfSaved(saved));
    const resumed = relation === 'same' ? saved : undefined;
    if (!resumed) saveSession('jobs' in opened ? { ...this.#fresh, AwaitsChoice: true } : this.#fresh);

    if ('admission' in opened) {
      return this.#headForList(() => this.#enter(opened.admission, resumed ?? this.#fresh));
    }
    if (resumed) await this.#headForList(() => this.#askForAdmission(resumed));
    // The choice also shows if the server has refused the saved jobs, since it may admit others.
    if (!this.session) this.loadProjectJobsList = opened.jobs;
  }

  selectJobFromProject(): Promise<void> {
    return this.#headForList(() => this.#askForAdmission({ ...this.#fresh, IdJobs: this.chosenJobs }));
  }

  loadFirstList(session: LoadSession): Promise<void> {
    return this.#headForList(() => session.loadFirstList());
  }

  override close(): void {
    super.close();
    this.question?.close();
    this.session?.close();
  }

  /** The early codes are booked if these steps end at the list; otherwise the page names them. */
  async #headForList(steps: () => Promise<void>): Promise<void> {
    this.isOnItsWay = true;
    try {
      await steps();
    } finally {
      const { earlyCodes, running } = this;
      this.isOnItsWay = false;
      this.earlyCodes = [];
      if (running) for (const code of earlyCodes) running.scan(code);
      else tellLost(earlyCodes);
    }
  }

  async #mayGiveUp(): Promise<boolean> {
    const eMessageType = e_GuiMessageType.Warning;
    this.question = new Question({ Message: labels.anotherJob, eMessageType, Options: yesOrNo() });
    if ((await this.question.result) !== Action.Yes) return false;
    this.question = undefined;
    return true;
  }

  async #askForAdmission(record: LastLoadSession): Promise<void> {
    this.errorMessage = '';
    try {
      const query = { idjobs: record.IdJobs, unload: 1 };
      const admission = await getDataWait<Admission | null>('Load/Allow', query, this.signal);
      if (admission?.Success) saveSession(record);
      await this.#enter(admission, record);
    } catch (failure) {
      this.errorMessage = textOrRethrow(failure);
    }
  }

  async #enter(admission: Admission | null, record: LastLoadSession): Promise<void> {
    if (admission?.Success) {
      this.session = new LoadSession(this.opened.kind, record);
      await this.session.loadFirstList();
    } else this.errorMessage = admission?.Message || getAjaxErrorText(undefined);
  }
}

const idsOf = (jobs: readonly LoadSelectEntry[]) => jobs.map(({ Id }) => Id);
