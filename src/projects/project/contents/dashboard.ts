import { openObjectByTableId } from '../../../common/links';
import { e_Table } from '../../../core/enumerations';
import NotBuilt from '../../../shell/NotBuilt.svelte';
import type { OpenProject } from '../openProject.svelte';
import type { Activities } from './activities.svelte';

export const view = NotBuilt as never;

type Id = number | null | undefined;

/** The project's views, and where what is chosen in them leads. */
export class Dashboard {
  constructor(readonly project: OpenProject) {}

  /** An activity opens here, as one of the project. Everything else has a screen of its own, or none. */
  async openTableObjects(table: Id, id: Id): Promise<void> {
    if (table !== e_Table.TableActivity) return openObjectByTableId(table, id);
    const activities = (await this.project.tabs.find('activities')?.prepare()) as Activities;
    if (id != null && this.project.isOpen) activities.activityDetails(id);
  }

  /** `object` is what the menu was opened on: a grid's row, or an entry of a timeline. */
  async onContextMenuClicked(command: string, { IdT, Id }: { IdT?: Id; Id?: Id }): Promise<void> {
    if (command === 'MatEdit') await openObjectByTableId(e_Table.TableJob, Id, '/items');
    else if (['open', 'ActivityEdit', 'JobEdit', 'ProjectEdit'].includes(command)) {
      await this.openTableObjects(IdT, Id);
    }
  }
}

export const create = (project: OpenProject) => new Dashboard(project);
