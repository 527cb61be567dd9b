/*
 * Turns the inputs of a job form into the part of the save request that does not depend on the
 * project. Days and times are joined into moments, address and contact are reduced to ids, and the
 * caller has to add `Project`.
 */
import { idOfAddress, idOfContact, type AddressDetails, type ContactDetails } from '../../addresses';

import type { JobSaveRequest } from '../records';
import { endOf, startOf, type Period } from './period';

interface JobInput extends Period {
  Caption: string;
  JobState: number | null;
  Address_Delivery: AddressDetails | null;
  Contact_Delivery: ContactDetails | null;
}

/** What every save of a job says, be it new or not. */
export const jobRequestOf = (input: JobInput): Omit<JobSaveRequest, 'Project'> => ({
  Caption: input.Caption,
  JobState: { IdJobState: input.JobState, ID: input.JobState },
  DayTimeOut: startOf(input),
  DayTimeIn: endOf(input),
  Address_Delivery: idOfAddress(input.Address_Delivery),
  Contact_Delivery: idOfContact(input.Contact_Delivery),
});
