import { commonLabels } from '../common/labels';
import { isNullString } from '../common/values';
import { convertToCurrencyString } from '../core/culture';
import { texts } from '../core/texts';
import type { CRMDetails } from './records';
import { rules } from './rules';
import type { Subject } from './subject';

const labels = texts({
  LabelDepartment: ['Abteilung', 'Department', 'Département'],
  LabelPosition: ['Position', 'Position', 'Position'],
  LabelIndustry: ['Branche', 'Industry', 'Secteur'],
  LabelContactMethod: ['Kontaktmethode', 'Contact Method', 'Méthode de contact'],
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
  LabelIncome: rules.LabelIncome,
});

export type CrmRow = [label: string, value: string | number | null | undefined];

/** These always show, filled or not. */
export function rowsOfDetails(crm: CRMDetails | null | undefined): CrmRow[] {
  return [
    [commonLabels.LabelStatus, crm?.CRMState],
    [labels.LabelContactMethod, crm?.ContactMethod],
    [labels.LabelNextBigThing, crm?.NextBigThing],
    [labels.LabelSource, crm?.Source],
    [labels.LabelRecommendation, crm?.Recommendation],
    [labels.LabelProjectsPerYear, crm?.ProjectsPerYear],
    [labels.LabelBudgetPerYear, convertToCurrencyString(crm?.BudgetPerYear)],
    [labels.LabelEmployees, crm?.Employees],
    [labels.LabelIncome, crm?.Income],
  ];
}

export function rowsOfRecord(record: Subject['record']): CrmRow[] {
  const whenFilled: CrmRow[] = [
    [labels.LabelDepartment, record.Department],
    [labels.LabelPosition, record.Position],
    [commonLabels.LabelNotes, record.Comment],
    [labels.LabelIndustry, record.Industry?.Caption],
    [commonLabels.LabelCategory, record.CRMCategory?.Caption],
  ];
  return [...whenFilled.filter(([, value]) => !isNullString(value)), ...rowsOfDetails(record.CRMExtension)];
}
