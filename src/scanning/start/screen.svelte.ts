/*
 * Shows the dashboard of loads and turns scanned codes into sessions. Codes pass one by one
 * through a queue that looks each up: a project leads straight to its unload, a job asks for the
 * direction, and anything else is refused with a notice. Each visit has its own `StartScans`,
 * which is closed on leaving or as soon as a session is opened. Codes that were scanned too early
 * for the session are handed to the shared `Choice`.
 */
import { commonLabels } from '../../common/labels';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import { e_Table } from '../../core/enumerations';
import { textOrRethrow } from '../../core/server/failures';
import { getData } from '../../core/server/requests';
import { router, type Screen, type Visit } from '../../core/routing/router.svelte';
import { texts } from '../../core/language/texts';
import { Choice } from '../choice';
import { checkRightToLoad, kinds, pathOfSession, type Kind } from '../kinds';
import { labels as shared } from '../labels';
import { lookUp, lookupLabels } from '../lookup';
import { errorNotice, Question } from '../question';
import { namesOf, Queue } from '../queue.svelte';
import type { GuiMessage, LoadDashboardEntry } from '../records';

export { default as view } from './Start.svelte';

const labels = texts({
  title: ['Laden/Entladen', 'Load/Unload', 'Allouer/Décharger'],
  question: ['Wie möchten Sie vorgehen?', 'How do you wish to proceed?', 'Comment souhaitez-vous procéder?'],
});

/**
 * Numbers of this screen's own question, compared only with its result. They are not the actions
 * of the server's messages.
 */
const choices = { load: 1, unload: 2, cancel: 3 };

/** The codes of one visit: a project's opens its unload, a job's asks what to do with it. */
class StartScans extends Opening {
  readonly choice = Choice.current;
  readonly queue = new Queue<{ name: string }>(({ name }) => this.#lookUp(name));
  question = $state.raw<Question>();

  scan(name: string): void {
    // Once a session has been opened, the queue is closed and later codes go to the choice.
    if (this.isOpen) this.queue.add({ name });
    else this.choice.scan(name);
  }

  open(kind: Kind, id: number): void {
    router.go(pathOfSession(kind, id));
    this.close();
  }

  override close(): void {
    super.close();
    this.queue.close();
    this.question?.close();
  }

  /**
   * Handles one code to its end. Since it awaits the answer to its question, the code is not done
   * before the user has reacted.
   */
  async #lookUp(code: string): Promise<void> {
    try {
      const lookup = await lookUp(code, this.signal);
      if (lookup.outcome !== 'found') await this.#refuse(code, lookup.text);
      else if (lookup.object.eTable === e_Table.TableProject)
        this.#openScanned(kinds.unloadProject, lookup.object.Id);
      else if (lookup.object.eTable === e_Table.TableJob) await this.#askAboutJob(lookup.object.Id);
      else await this.#refuse(code, lookupLabels.notAllowed);
    } catch (failure) {
      // A failure with a text is shown like a refusal, while `textOrRethrow` throws the others on.
      await this.#refuse(code, String(textOrRethrow(failure)));
    }
    // After closing, the last question is left in place rather than cleared.
    if (this.isOpen) this.question = undefined;
  }

  #refuse(code: string, text: string): Promise<number> {
    return this.#ask(errorNotice(text), code);
  }

  #ask(message: GuiMessage, subject?: string): Promise<number> {
    this.question = new Question(message);
    this.question.subject = subject;
    return this.question.result;
  }

  async #askAboutJob(id: number): Promise<void> {
    const choice = await this.#ask({
      Message: `Job: ${id} \n ${labels.question}`,
      Options: [
        { Caption: shared.LabelJobLoad, Action: choices.load },
        { Caption: shared.LabelJobUnload, Action: choices.unload },
        {
          Caption: commonLabels.LabelCancel,
          Action: choices.cancel,
          ButtonIconClass: 'divButtonGeneralStyleCancelIcon',
        },
      ],
    });
    // Every result but "cancel" opens a session, and what is not "load" opens the unload.
    if (choice !== choices.cancel) {
      this.#openScanned(choice === choices.load ? kinds.loadJob : kinds.unloadJob, id);
    }
  }

  /** What was scanned behind its code is meant for the session. */
  #openScanned(kind: Kind, id: number): void {
    // Must come before `open`, which closes the queue. With B and C waiting behind a job's code,
    // both names go to the choice and are not looked up here.
    this.choice.scan(...namesOf(this.queue.takeAll()));
    this.open(kind, id);
  }
}

export class Controller implements Screen {
  readonly list = new NewestAnswer((signal) =>
    getData<LoadDashboardEntry[] | null>('Load/Dashboard', {}, signal),
  );
  scans = $state.raw(new StartScans());

  get whenFailed(): { title: string } {
    return { title: this.title };
  }

  get title(): string {
    return labels.title;
  }

  async load({ signal }: Visit): Promise<void> {
    checkRightToLoad();
    // Tied to the visit before loading starts, so that the request ends with the visit's signal.
    this.list.endWith(signal);
    await this.list.load();
  }

  enter(): void {
    // A closed `StartScans` takes no more codes into its queue, so every visit needs a new one.
    this.scans = new StartScans();
    this.scans.choice.captionOf = (location) => {
      // An entry fits if either its load or its unload has this location. While the list has no
      // answer, there is no caption.
      const leadsThere = (IdJob: number) =>
        [kinds.loadJob, kinds.unloadJob].some((kind) => pathOfSession(kind, IdJob) === location);
      return this.list.answer?.find(({ IdJob }) => leadsThere(IdJob))?.Caption;
    };
  }

  leave(): void {
    this.scans.close();
    this.scans.choice.end();
  }

  openLoad({ Action, IdJob }: LoadDashboardEntry): void {
    // An entry with any other action opens nothing.
    if (Action === 'Out') this.scans.open(kinds.loadJob, IdJob);
    if (Action === 'In') this.scans.open(kinds.unloadJob, IdJob);
  }
}
