/*
 * Turns the CRM data of a party into pairs of label and value. `rowsOfDetails` gives a fixed set
 * of rows, and `rowsOfRecord` puts the filled fields of the record itself before them.
 */
import { crmLabels } from '../addresses';
import { commonLabels } from '../common/labels';
import { isNullString } from '../common/values';
import { convertToCurrencyString } from '../core/language/culture';
import { texts } from '../core/language/texts';
import type { CRMDetails } from './records';
import { rules } from './rules';
import type { Subject } from './subject';

const labels = texts({
  LabelContactMethod: ['Kontaktmethode', 'Contact Method', 'Méthode de contact'],
  LabelIncome: rules.LabelIncome,
});

export type CrmRow = [label: string, value: string | number | null | undefined];

/** These always show, filled or not. */
export function rowsOfDetails(crm: CRMDetails | null | undefined): CrmRow[] {
  // Without details the labels and their order stay the same. Only the budget is converted here;
  // the other numbers go out as they are, so an income of 1234.5 stays a number.
  return [
    [commonLabels.LabelStatus, crm?.CRMState],
    [labels.LabelContactMethod, crm?.ContactMethod],
    [crmLabels.LabelNextBigThing, crm?.NextBigThing],
    [crmLabels.LabelSource, crm?.Source],
    [crmLabels.LabelRecommendation, crm?.Recommendation],
    [crmLabels.LabelProjectsPerYear, crm?.ProjectsPerYear],
    [crmLabels.LabelBudgetPerYear, convertToCurrencyString(crm?.BudgetPerYear)],
    [crmLabels.LabelEmployees, crm?.Employees],
    [labels.LabelIncome, crm?.Income],
  ];
}

export function rowsOfRecord(record: Subject['record']): CrmRow[] {
  const whenFilled: CrmRow[] = [
    [crmLabels.LabelDepartment, record.Department],
    [crmLabels.LabelPosition, record.Position],
    [commonLabels.LabelNotes, record.Comment],
    [crmLabels.LabelIndustry, record.Industry?.Caption],
    [commonLabels.LabelCategory, record.CRMCategory?.Caption],
  ];
  // The filter leaves the detail rows alone: a record with just a position gives 1 + 9 = 10 rows.
  return [...whenFilled.filter(([, value]) => !isNullString(value)), ...rowsOfDetails(record.CRMExtension)];
}
