import { pathSegment } from '../../common/links/pathSegment';
import { getData } from '../../core/server/requests';
import type { Screen, Visit } from '../../core/routing/router.svelte';
import { keptOverLogin } from '../../core/session/interruption.svelte';
import { checkRightToLoad, kindOf, kinds, titleOfRoute } from '../kinds';
import type { Admission, LoadSelectEntry } from '../records';
import { Entrance, type Opened } from './entrance.svelte';

export { default as view } from './SessionScreen.svelte';

export class Controller implements Screen<Opened> {
  entrance = $state.raw<Entrance>();
  /** With the codes that wait and the dialog that is open. */
  readonly drafts = keptOverLogin(this, 'entrance');
  readonly whenFailed = titleOfRoute;

  get title(): string {
    return titleOfRoute.title;
  }

  async load({ route, params, signal }: Visit): Promise<Opened> {
    checkRightToLoad();
    const kind = kindOf(route);
    const { job_id: idJob = '', project_id: idProject = '' } = params;
    if (kind === kinds.unloadProject) {
      const path = `Load/SelectJob/${pathSegment(idProject)}/`;
      const jobs = await getData<LoadSelectEntry[] | null>(path, { unload: 1 }, signal);
      return { kind, idProject, jobs: jobs ?? [] };
    }
    const query = { idjobs: idJob, unload: kind.unload || undefined };
    return { kind, idJob, admission: await getData<Admission | null>('Load/Allow/', query, signal) };
  }

  enter(_visit: Visit, opened: Opened): void {
    if (this.entrance?.running) return this.entrance.running.resume();
    this.entrance?.close();
    this.entrance = new Entrance(opened);
    void this.entrance.begin();
  }
}
