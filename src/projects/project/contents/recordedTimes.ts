/*
 * Creates the list of a project's recorded times. The request goes by the record's `ID`, and the
 * project's signal ends the list.
 */
import { NewestAnswer } from '../../../common/answers/newestAnswer.svelte';
import { getDataWait } from '../../../core/server/requests';
import type { ProjectTimeRecordEntry } from '../../records';
import type { OpenProject } from '../openProject.svelte';

export { default as view } from './RecordedTimes.svelte';

export const create = ({ record, signal: end }: OpenProject) =>
  new NewestAnswer<ProjectTimeRecordEntry[] | null>(
    (signal) => getDataWait(`TimeCard/List2Object/${record.ID}`, { table: 'project' }, signal),
    end,
  );
