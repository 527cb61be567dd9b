import { texts, type Text } from '../../core/language/texts';
import { byVersion } from '../../core/versions';

/** The labels whose wording differs between versions. */
const wordings = byVersion({
  '6.0': {
    LabelProjectVersal: ['PROJEKT', 'Project'] as Text,
    LabelHeaddatesVersal: ['KOPFDATEN', 'Main Data'] as Text,
    LabelTimetracking: ['Zeiterfassung', 'Time Card'] as Text,
    LabelDocuments: ['Dokumente', 'Attachments'] as Text,
    LabelCostplan: ['Kostenplaner', 'Cost Planner'] as Text,
    LabelResources: ['Personal / Fahrzeuge', 'Staff / Vehicles'] as Text,
    LabelUserNumber: ['Benutzernummer', 'Custom Number'] as Text,
    LabelWorktype: ['Tätigkeitsart', 'Work Type'] as Text,
  },
  '6.2': { LabelCostplan: ['Kostenplan', 'Cost Planner', 'Plan des coûts'] },
  '6.3': {
    LabelProjectVersal: ['PROJEKT', 'PROJECT', 'PROJET'],
    LabelHeaddatesVersal: ['Kopfdaten', 'Main Data', 'Données principales'],
    LabelTimetracking: ['Zeiterfassung', 'Time Recording', 'Saisie des temps'],
    LabelDocuments: ['Anhänge', 'Attachments', 'Pièces jointes'],
    LabelResources: ['Personal/Fahrzeuge', 'Staff/Vehicles', 'Personnel/Véhicules'],
    LabelUserNumber: ['Eigene Nummer', 'Own Number', 'Numéro propre'],
    LabelWorktype: ['Tätigkeitsart', 'Assignment Type', "Type d'activité"],
  },
});

/** What more than one part of the screen says. */
export const labels = texts({
  ...wordings,
  LabelHeaddates: ['Kopfdaten', 'Main Data', 'Données principales'],
  LabelArticle: ['Artikel', 'Items', 'Articles'],
  LabelAppointments: ['Termine', 'Appointments', 'Rendez-vous'],
  LabelFixedCost: ['Jobkosten', 'Job Costs', 'Coûts du job'],
  LabelJobs: ['Jobs', 'Jobs', 'Jobs'],
  LabelJobCreate: ['Job erstellen', 'Create Job', 'Créer un job'],
  LabelPrint: ['Drucken', 'Print', 'Imprimer'],
});
