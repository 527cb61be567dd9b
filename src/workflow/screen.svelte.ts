import { e_Table } from '../core/enumerations';
import type { Screen } from '../core/routing/router.svelte';
import { keptOverLogin } from '../core/session/interruption.svelte';
import { WorkflowDialog } from './dialog.svelte';
import { loadObjectDetails, type ObjectDetails } from './objectDetails';

export { default as view } from './ObjectDetailsPage.svelte';

const keys = new Map<string, 'IdTable' | 'IdObject'>([
  ['idtable', 'IdTable'],
  ['idt', 'IdTable'],
  ['idobject', 'IdObject'],
  ['id', 'IdObject'],
]);

/** The object that the desktop program names in the page's address, such as `?idt=3&id=12`. */
function readObject(query: string): { IdTable: number; IdObject: number } {
  const object = { IdTable: 0, IdObject: 0 };
  for (const pair of query.slice(1).split('&')) {
    const [, name = '', value = ''] = /^([^=]*)=([^=]*)$/.exec(pair) ?? [];
    const key = keys.get(name.toLowerCase());
    if (key) object[key] = parseInt(value, 10) || 0;
  }
  return object;
}

/** Shows one object: a message of a workflow, to be answered here, or the summary of anything else. */
export class Controller implements Screen {
  workflow = $state.raw<WorkflowDialog>();
  details = $state.raw<ObjectDetails>();
  readonly drafts = keptOverLogin(this, 'workflow');

  enter(): void {
    const { IdTable, IdObject } = readObject(location.search);
    if (IdTable === e_Table.TableWorkflowTrigger)
      this.workflow ??= new WorkflowDialog({ id: IdObject, inPage: true });
    else if (IdTable || IdObject) this.details = loadObjectDetails(IdTable, IdObject);
  }

  async refreshContent(): Promise<void> {
    await this.details?.load();
  }
}
