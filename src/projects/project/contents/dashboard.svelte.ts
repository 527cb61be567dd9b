import type { Key } from '../../../common/answers/newestAnswer.svelte';
import { entryKey } from '../../../common/entryKey';
import { openObjectByTableId } from '../../../common/links/links';
import { App } from '../../../core/app.svelte';
import { e_Table } from '../../../core/enumerations';
import { showOnPage } from '../../../core/pageErrors';
import { ViewsLayout, type ViewObject } from '../../../views';
import type { OpenProject } from '../openProject.svelte';
import type { Activities } from './activities.svelte';

export { default as view } from './DashboardTab.svelte';

/** The project's views, and where what is chosen in them leads. */
export class Dashboard {
  layout = $state.raw<ViewsLayout>();

  constructor(readonly project: OpenProject) {}

  /** The layout stays as it was left until another tab has been shown. */
  load(): void {
    const { record, signal, tabs } = this.project;
    if (this.layout?.shown && tabs.previous === tabs.open) return;
    this.layout = new ViewsLayout({
      type: 'project',
      context: { idp: record.IdProject },
      allowEdit: App.GlobalWebSettings?.AllowProjectDashboardConfig === true,
      signal,
      onopen: (table, id) => this.openTableObjects(table, id),
      oncommand: (command, object) => this.onContextMenuClicked(command, object),
    });
  }

  /** An activity opens here, as one of the project. Everything else has a screen of its own, or none. */
  async openTableObjects(table: number, id: number): Promise<void> {
    if (table !== e_Table.TableActivity) return openObjectByTableId(table, id);
    const activities = (await this.project.tabs.find('activities')?.prepare()) as Activities;
    const onsaved = async (Id: Key) => {
      const reload = this.layout?.reload(entryKey({ IdT: table, Id }));
      const [isMissing] = await Promise.all([reload, activities.load()]);
      return isMissing;
    };
    if (this.project.isOpen) await activities.activityDetails(id, { onfail: showOnPage, onsaved });
  }

  /** `object` is what the menu was opened on: a grid's row, or an entry of a timeline. */
  async onContextMenuClicked(command: string, { IdT, Id }: ViewObject): Promise<void> {
    if (command === 'MatEdit') await openObjectByTableId(e_Table.TableJob, Id, '/items');
    else if (['open', 'ActivityEdit', 'JobEdit', 'ProjectEdit'].includes(command)) {
      await this.openTableObjects(IdT, Id);
    }
  }
}

export const create = (project: OpenProject) => new Dashboard(project);
