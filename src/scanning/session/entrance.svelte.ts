import { Opening } from '../../common/opening.svelte';
import { e_GuiMessageOptionAction as Action, e_GuiMessageType } from '../../core/enumerations';
import { getAjaxErrorText, textOrRethrow, type Reason } from '../../core/server/failures';
import { getDataWait } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { texts } from '../../core/language/texts';
import { kinds, type Kind } from '../kinds';
import { Question, yesOrNo } from '../question';
import { tellLost } from '../queue.svelte';
import type { Admission, JobId, LoadSelectEntry } from '../records';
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

/** What the server has said about the job, or the jobs of the project. */
export type Opened = { admission: Admission | null } | { jobs: LoadSelectEntry[] };

/**
 * The way into a session: past the saved one, a project's choice of jobs and the server's admission. It begins when the
 * user has chosen the job or project, and from then on codes wait for the session.
 */
export class Entrance extends Opening {
  question = $state.raw<Question>();
  /** The jobs to choose from, while that is to be done. */
  loadProjectJobsList = $state.raw<readonly LoadSelectEntry[]>();
  /** By their ids. */
  readonly ticks = $state<Record<number, boolean>>({});
  errorMessage = $state.raw<Reason>('');
  /** Of the job or project, unless only its id is known. */
  caption = $state.raw<string>();
  session = $state.raw<LoadSession>();
  /** The session is loading, or waits for the answer to a question. */
  isOnItsWay = $state(true);
  /** The codes that were scanned before the list was there. */
  earlyCodes = $state.raw<readonly string[]>([]);

  constructor(
    readonly kind: Kind,
    /** Of the job or project. */
    readonly id: string,
  ) {
    super();
  }

  get chosenJobs(): number[] {
    return idsOf(this.loadProjectJobsList ?? []).filter((id) => this.ticks[id]);
  }

  /** The user is ticking a project's jobs. */
  get isChoosing(): boolean {
    return this.loadProjectJobsList !== undefined && !this.session;
  }

  /** The session, once it has its list. */
  get running(): LoadSession | undefined {
    return this.session?.list.answer && this.session;
  }

  scan(code: string): void {
    if (this.running) this.running.scan(code);
    else if (this.isOpen && (this.isOnItsWay || this.isChoosing))
      this.earlyCodes = [...this.earlyCodes, code];
    else tellLost([code]);
  }

  async begin(opened: Opened): Promise<void> {
    const ids = 'jobs' in opened ? idsOf(opened.jobs) : [this.id];
    const saved = readSavedSession();
    const relation = saved && compareSessions(saved, this.#newSession(ids));
    if (saved && relation === 'another' && !(await this.#mayGiveUp()))
      return router.replace(pathOfSaved(saved));
    if (relation !== 'another') this.caption ??= saved?.Caption;
    const fresh = this.#newSession(ids);
    const resumed = relation === 'same' && saved ? { ...saved, Caption: this.caption } : undefined;
    if (!resumed) saveSession('jobs' in opened ? { ...fresh, AwaitsChoice: true } : fresh);

    if ('admission' in opened) {
      return this.#headForList(() => this.#enter(opened.admission, resumed ?? fresh));
    }
    if (resumed) await this.#headForList(() => this.#askForAdmission(resumed));
    this.isOnItsWay = false;
    // The choice also shows if the server has refused the saved jobs, since it may admit others.
    if (!this.session) this.loadProjectJobsList = opened.jobs;
  }

  /** The user is back from the login, and goes on with the session from before it. */
  resume(session: LoadSession, caption: string | undefined): Promise<void> {
    this.session = session;
    this.caption = caption;
    return this.#headForList(() => session.resume());
  }

  selectJobFromProject(): Promise<void> {
    return this.#headForList(() => this.#askForAdmission(this.#newSession(this.chosenJobs)));
  }

  loadFirstList(session: LoadSession): Promise<void> {
    return this.#headForList(() => session.loadFirstList());
  }

  override close(): void {
    super.close();
    this.question?.close();
    this.session?.close();
    this.#passCodesOn();
  }

  async #headForList(steps: () => void | Promise<void>): Promise<void> {
    this.isOnItsWay = true;
    try {
      await steps();
    } finally {
      this.isOnItsWay = false;
      this.#passCodesOn();
    }
  }

  /** The early codes are booked if there is a list now; otherwise the page names them. */
  #passCodesOn(): void {
    const { earlyCodes, running } = this;
    this.earlyCodes = [];
    if (running) for (const code of earlyCodes) running.scan(code);
    else tellLost(earlyCodes);
  }

  #newSession(IdJobs: readonly JobId[]): LastLoadSession {
    const idProject = this.kind === kinds.unloadProject ? this.id : 0;
    return { ...newSession(this.kind, IdJobs, idProject), Caption: this.caption };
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
      this.session = new LoadSession(this.kind, record);
      await this.session.loadFirstList();
    } else this.errorMessage = admission?.Message || getAjaxErrorText(undefined);
  }
}

const idsOf = (jobs: readonly LoadSelectEntry[]) => jobs.map(({ Id }) => Id);
