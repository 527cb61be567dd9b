import { e_Table } from '../core/enumerations';
import type { Text } from '../core/language/texts';
import { byVersion } from '../core/versions';

const { TableActivity, TableResourceAllocation, TableResourceState, TableTrackedJob } = e_Table;
const olderPanes = [TableResourceAllocation, TableActivity, TableResourceState];

export const rules = byVersion({
  '6.0': {
    /** What opens over the dashboard, beside workflow messages. Other kinds have screens of their own. */
    panes: olderPanes as number[],
    showsEmptySections: false,
    hasClock: false,
    /** The way to the time card stands beside the clock in a small window too. */
    smallClockHasLink: false,
    hasLayout: false,
    asksForMessages: false,
    deliveryAddress: ['Adresse', 'Address'] as Text,
  },
  '6.5': { showsEmptySections: true, hasClock: true, hasLayout: true },
  '6.7': {
    panes: [...olderPanes, TableTrackedJob],
    smallClockHasLink: true,
    asksForMessages: true,
    deliveryAddress: ['Lieferadresse', 'Delivery Address', 'Adresse de livraison'],
  },
});
