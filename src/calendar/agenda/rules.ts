import { e_Table } from '../../core/enumerations';
import { byVersion } from '../../core/versions';

const { TableActivity, TableResourceAllocation, TableResourceState } = e_Table;

export const rules = byVersion({
  '6.0': {
    /** The path of a request that names no first day. */
    firstWeekPath: 'dashboard/calendar/',
    beginsOnMonday: false,
    /** The week that the user has paged to stays after a change, and for a minute after the page is loaded again. */
    keepsWeek: false,
    barsOpen: [TableActivity] as number[],
    workflowMessagesOpen: 'nowhere' as 'nowhere' | 'inImportant' | 'everywhere',
    /** Which rows have a colour bar depends on the list and the layout, and not on their kind alone. */
    colorsByList: true,
    allocationsExpand: false,
  },
  '6.2': { barsOpen: [TableActivity, TableResourceAllocation] },
  '6.3': { firstWeekPath: 'dashboard/calendar', workflowMessagesOpen: 'inImportant' },
  '6.4': { beginsOnMonday: true },
  '6.5': {
    firstWeekPath: 'dashboard/calendar/',
    barsOpen: [TableActivity, TableResourceAllocation, TableResourceState],
    workflowMessagesOpen: 'everywhere',
    colorsByList: false,
  },
  '6.6': { allocationsExpand: true },
  '6.7': { keepsWeek: true },
});
