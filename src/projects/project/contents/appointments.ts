/*
 * Creates the list of a job's appointments, which ends with the job's signal. The layout is read
 * inside the callback, so the style fits the screen at the time of the request.
 */
import { NewestAnswer } from '../../../common/answers/newestAnswer.svelte';
import { layout } from '../../../core/layout.svelte';
import { getDataWait } from '../../../core/server/requests';
import type { JobAppointmentEntry } from '../../records';
import type { OpenJob } from '../openJob';

export { default as view } from './Appointments.svelte';

export const create = ({ record, signal: end }: OpenJob) =>
  new NewestAnswer<JobAppointmentEntry[] | null>(
    (signal) =>
      getDataWait(
        `Appointments/List/${record.IdJob}`,
        { style: layout.isSmall ? 'compact' : 'list' },
        signal,
      ),
    end,
  );
