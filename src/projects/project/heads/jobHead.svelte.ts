/*
 * Edits the head of a job: what the base class shares with projects, and the job's period on top.
 * The constructor hands the job's state and delivery address to the base under the common names. A
 * save joins input and period into one request, and `onsaved` hears of it only if it was accepted.
 */
import type { Opening } from '../../../common/opening.svelte';
import { json2date } from '../../../core/server/wireDates';
import { periodOf, type Period } from '../../jobForm/period';
import { jobRequestOf } from '../../jobForm/request';
import { labels } from '../../labels';
import type { JobDetails, JobFormData, JobSaveRequest } from '../../records';
import { rules } from '../rules';
import { Head } from './head.svelte';

export class JobHead extends Head<JobDetails> {
  period: Period;

  constructor(
    opening: Opening,
    record: JobDetails,
    formData: JobFormData | undefined,
    /** Gets the name that was saved. */
    readonly onsaved: (caption: string) => void,
  ) {
    super(opening, record, formData, {
      stateName: 'JobState',
      states: formData?.JobStateSelection,
      stateCaption: record.JobState?.Caption,
      stateId: record.JobState?.IdJobState,
      Address: record.Address_Delivery,
      Contact: record.Contact_Delivery,
    });
    this.period = $state(periodOf(json2date(record.DayTimeOut), json2date(record.DayTimeIn)));
  }

  get addressCaption(): string {
    return labels.LabelDeliveryAdress;
  }

  override get addressNote(): string | null | undefined {
    return rules.hasDeliveryNote ? this.record.DeliveryAddressNote : undefined;
  }

  override get isComplete(): boolean {
    // A period with any value missing blocks completeness, as a missing state does in the base.
    return super.isComplete && Object.values(this.period).every(Boolean);
  }

  protected get printed(): ['job', number] {
    return ['job', this.record.IdJob];
  }

  async save(): Promise<void> {
    // The base calls this function again later to compare the input with what was saved, so
    // building the request must change nothing.
    const saved = await this.post('Jobs/Save/', () => this.#request());
    if (!saved) return;
    // What the user enters next changes what is stored now.
    this.period = { ...this.period };
    // This is the caption that was sent, even if the input has changed since.
    this.onsaved(saved.Caption);
  }

  #request(): JobSaveRequest {
    const { Caption, State: JobState, Address: Address_Delivery, Contact: Contact_Delivery } = this.input;
    const { IdProject } = this.record.Project;
    // The order matters: where both parts set a field, such as `Caption`, the one from
    // `sharedRequest` wins.
    return {
      ...jobRequestOf({ ...this.period, Caption, JobState, Address_Delivery, Contact_Delivery }),
      ...this.sharedRequest,
      IdJob: this.record.IdJob,
      Project: { IdProject, ID: IdProject },
    };
  }
}
