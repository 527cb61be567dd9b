import { openObjectByTableId } from '../common/links/links';
import { e_Table } from '../core/enumerations';
import { ViewsLayout } from '../views';
import { rules } from './rules';
import { layoutContextOf, type Subject } from './subject';

export { ViewsLayoutView } from '../views';

/** The party's views, and where what is chosen in them leads. */
export function createDashboard(
  subject: Subject,
  signal: AbortSignal,
  openActivity: (IdActivity: number) => void,
): ViewsLayout {
  function openTableObjects(table: number, id: number): void {
    if (table === e_Table.TableActivity && rules.opensActivityHere) return openActivity(id);
    // A failed look-up is the page's to show: the top of the layout may be far from the row.
    void openObjectByTableId(table, id);
  }

  return new ViewsLayout({
    type: subject.kind === 'lead' ? 'lead' : 'address',
    context: layoutContextOf(subject),
    signal,
    onopen: openTableObjects,
    oncommand: (_command, { IdT, Id }) => openTableObjects(IdT, Id),
  });
}
