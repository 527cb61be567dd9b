import { commonLabels } from '../../common/labels';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import { e_Table } from '../../core/enumerations';
import { textOrRethrow } from '../../core/server/failures';
import { getData } from '../../core/server/requests';
import { router, type Screen, type Visit } from '../../core/routing/router.svelte';
import { texts } from '../../core/language/texts';
import { checkRightToLoad, kinds, pathOfSession, type Kind } from '../kinds';
import { labels as shared } from '../labels';
import { lookUp, lookupLabels } from '../lookup';
import { Question } from '../question';
import { Queue } from '../queue.svelte';
import type { LoadDashboardEntry } from '../records';

export { default as view } from './Start.svelte';

const labels = texts({
  title: ['Laden/Entladen', 'Load/Unload', 'Allouer/Décharger'],
  question: ['Wie möchten Sie vorgehen?', 'How do you wish to proceed?', 'Comment souhaitez-vous procéder?'],
});

const choices = { load: 1, unload: 2, cancel: 3 };

/** The codes of one visit: a project's opens its unload, a job's asks what to do with it. */
class StartScans extends Opening {
  readonly queue = new Queue<{ name: string }>(({ name }) => this.#lookUp(name));
  errorMessage = $state('');
  question = $state.raw<Question>();

  override close(): void {
    super.close();
    this.queue.close();
    this.question?.close();
  }

  async #lookUp(code: string): Promise<void> {
    this.errorMessage = '';
    try {
      const lookup = await lookUp(code, this.signal);
      if (lookup.outcome !== 'found') this.errorMessage = lookup.text;
      else if (lookup.object.eTable === e_Table.TableProject)
        this.#open(kinds.unloadProject, lookup.object.Id);
      else if (lookup.object.eTable === e_Table.TableJob) await this.#askAboutJob(lookup.object.Id);
      else this.errorMessage = lookupLabels.notAllowed;
    } catch (failure) {
      this.errorMessage = textOrRethrow(failure);
    }
  }

  async #askAboutJob(id: number): Promise<void> {
    this.question = new Question({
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
    const choice = await this.question.result;
    if (choice === choices.cancel) this.question = undefined;
    else this.#open(choice === choices.load ? kinds.loadJob : kinds.unloadJob, id);
  }

  #open(kind: Kind, id: number): void {
    router.go(pathOfSession(kind, id));
    this.close();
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
    this.list.endWith(signal);
    await this.list.load();
  }

  enter(): void {
    this.scans = new StartScans();
  }

  leave(): void {
    this.scans.close();
  }

  openLoad({ Action, IdJob }: LoadDashboardEntry): void {
    if (Action === 'Out') router.go(pathOfSession(kinds.loadJob, IdJob));
    if (Action === 'In') router.go(pathOfSession(kinds.unloadJob, IdJob));
  }
}
