/*
 * Creates the cost plan of a job or a project, told apart by `IdJob`. Only a job's plan receives
 * the form data.
 */
import { CostplanView } from '../../costs/costPlan.svelte';
import type { JobDetails, JobFormData, ProjectDetails } from '../../records';

export { default as view } from '../../costs/CostPlan.svelte';

interface Owner {
  record: ProjectDetails | JobDetails;
  formData?: JobFormData | undefined;
}

export const create = ({ record, formData }: Owner) =>
  'IdJob' in record ? CostplanView.ofJob(record, formData) : CostplanView.ofProject(record);
