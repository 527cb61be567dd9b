import type { Text } from '../core/language/texts';
import { byVersion } from '../core/versions';

export const rules = byVersion({
  '6.0': {
    /** Without tabs, the activities stand below the cards and can only be read. */
    hasTabs: false,
    /** The title names the party and leads to the address book. */
    titleNamesParty: false,
    hasDashboard: false,
    asksForCRM: true,
    addsActivities: false,
    addsLeadActivities: false,
    editsLeads: false,
    /** After a save, only the list from which the activity was opened is loaded again. */
    reloadsByOrigin: true,
    /** An activity chosen on the dashboard opens in a dialog here, since activities have no location of their own. */
    opensActivityHere: true,
    LabelCaption: ['Beschreibung', 'Description', 'Description'] as Text,
    LabelActivities: ['Aktivität', 'Activity', 'Activité'] as Text,
    LabelCRM: ['CRM', 'CRM', 'CRM'] as Text,
    LabelIncome: ['Umsatz', 'Income', "Chiffre d'affaires"] as Text,
  },
  '6.2': {
    hasTabs: true,
    titleNamesParty: true,
    LabelCaption: ['Bezeichnung', 'Name', 'Désignation'],
    LabelActivities: ['Aktivitäten', 'Activities', 'Activités'],
  },
  '6.3': { LabelIncome: ['Umsatz', 'Sales', "Chiffre d'affaires"] },
  '6.4': { addsActivities: true, reloadsByOrigin: false },
  '6.5': {
    hasDashboard: true,
    asksForCRM: false,
    addsLeadActivities: true,
    editsLeads: true,
    LabelCRM: ['Erweitert', 'Advanced', 'Avancé'],
  },
  '6.7': { opensActivityHere: false },
});
