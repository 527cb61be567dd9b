import { texts } from '../../core/language/texts';

/** What the list of functions, their form and their allocations say alike. */
export const labels = texts({
  LabelResources: ['Ressourcen', 'Resources', 'Ressources'],
  LabelRate: ['Tarif', 'Rate', 'Taux'],
  LabelTotalPrice: ['Gesamt Weiterbelastet', 'Total invoiced', 'Total Recharges'],
  LabelTotalCosts: ['Gesamt Eigenkosten', 'Total Own Costs', 'Total Charges'],
  LabelAllocations: ['Zuordnungen', 'Assignments', 'Affectations'],
});
