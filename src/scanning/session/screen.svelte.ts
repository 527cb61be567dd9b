/*
 * Opens the screen of a job or project in two steps. `load` builds an entrance and asks the server
 * for the admission or the project's jobs, while scanned codes already gather in that entrance.
 * `enter` then puts it in place and either takes over a running session that was kept or begins
 * with the answer.
 */
import { pathSegment } from '../../common/links/pathSegment';
import { getData } from '../../core/server/requests';
import { router, type Screen, type Visit } from '../../core/routing/router.svelte';
import { keptOverLogin } from '../../core/session/interruption.svelte';
import { readTypedCodes } from '../../ui';
import { Choice } from '../choice';
import { checkRightToLoad, kindOf, kinds, titleOfRoute } from '../kinds';
import type { Admission, LoadSelectEntry } from '../records';
import { Entrance, type Opened } from './entrance.svelte';

export { default as view } from './SessionScreen.svelte';

interface Loaded {
  entrance: Entrance;
  opened: Opened;
}

export class Controller implements Screen<Loaded> {
  entrance = $state.raw<Entrance>();
  /** With the codes that wait and the dialog that is open. */
  readonly drafts = keptOverLogin(this, 'entrance');
  readonly whenFailed = titleOfRoute;

  get title(): string {
    return titleOfRoute.title;
  }

  get documentTitle(): string {
    return [this.entrance?.caption, this.title].filter(Boolean).join(' ');
  }

  async load({ route, params, signal }: Visit): Promise<Loaded> {
    checkRightToLoad();
    const { job_id: idJob = '', project_id: idProject = '' } = params;
    const entrance = new Entrance(kindOf(route), idJob || idProject);
    const choice = Choice.current;
    entrance.caption = choice.captionOf(router.location) ?? undefined;
    entrance.earlyCodes = choice.takeCodes();
    // Listening starts before the request, so a code scanned during it waits in the entrance for
    // the list.
    signal.addEventListener('abort', readTypedCodes({ onscan: (code) => entrance.scan(code) }));
    try {
      return { entrance, opened: await this.#ask(entrance, signal) };
    } catch (failure) {
      // No session is running yet, so closing reports the codes gathered so far as lost.
      entrance.close();
      throw failure;
    }
  }

  async #ask({ kind, id }: Entrance, signal: AbortSignal): Promise<Opened> {
    if (kind === kinds.unloadProject) {
      const path = `Load/SelectJob/${pathSegment(id)}/`;
      return { jobs: (await getData<LoadSelectEntry[] | null>(path, { unload: 1 }, signal)) ?? [] };
    }
    const query = { idjobs: id, unload: kind.unload || undefined };
    return { admission: await getData<Admission | null>('Load/Allow/', query, signal) };
  }

  enter(_visit: Visit, { entrance, opened }: Loaded): void {
    const kept = this.entrance;
    this.entrance = entrance;
    // A kept session that has its list moves to the new entrance, and the fresh answer goes
    // unused. The old entrance must stay unclosed here, since closing it would close the session
    // too.
    if (kept?.running) return void entrance.resume(kept.running, kept.caption);
    kept?.close();
    void entrance.begin(opened);
  }
}
