import { texts } from '../core/language/texts';

/** What is known of somebody as a customer, in the lead's form and below an address. */
export const crmLabels = texts({
  LabelDepartment: ['Abteilung', 'Department', 'Département'],
  LabelPosition: ['Position', 'Position', 'Position'],
  LabelIndustry: ['Branche', 'Industry', 'Secteur'],
  LabelNextBigThing: ['The next big thing', 'The next big thing', 'La prochaine grande chose'],
  LabelSource: ['Quelle', 'Source', 'Source'],
  LabelRecommendation: ['Empfehlung durch', 'Recommended by', 'Recommandation par'],
  LabelProjectsPerYear: [
    'Anzahl Projekte pro Jahr',
    'Number of Projects per year',
    'Nombre de projets par an',
  ],
  LabelBudgetPerYear: ['Projektbudget pro Jahr', 'Project budget per year', 'Budget du projet par an'],
  LabelEmployees: ['Anzahl Mitarbeiter', 'No. of employees', 'Nombre Employés'],
});
