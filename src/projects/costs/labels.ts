import { texts } from '../../core/language/texts';

/** What the list of fixed costs and their form both say. */
export const labels = texts({
  LabelFixedCost: ['Jobkosten', 'Job Costs', 'Coûts du job'],
  LabelFixedCostType: ['Jobkosten Typ', 'Job Costs Type', 'Type de coûts'],
  LabelCustomerShare: ['Weiterbelasten', 'Billing Rate', 'Refacturation'],
  LabelSupplier: ['Lieferant', 'Supplier', 'Fournisseur'],
});
