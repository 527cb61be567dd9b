/*
 * Builds the rows of the occupancy calendar as one flat list. Event calendars come first, then a
 * heading for each job category that has jobs, directly followed by the rows of those jobs. The
 * `IdT` of a row tells its kind, and all rows of a job share the job's id. The range asked for
 * limits everything, and a chosen calendar narrows the jobs further.
 */
import { obuKinds, type ObuCalendarEntry } from '../../src/roomplan/records';
import { categories, type Job } from '../data/projects';
import { overlap, periodOf, phasesOf } from '../data/rooms';
import { day } from '../dates';
import type { Feature } from '../feature';
import { numbered, say } from '../texts';
import { projectOf } from './projects/projectRights';
import { rangeOf } from './rooms';

/**
 * The first day is an offset for `day`, and the length is added to it: -2 and 5 run from `day(-2)`
 * to `day(3)`.
 */
const events: [caption: string, color: string, firstDay: number, days: number][] = [
  ['Rebstetten Wine Days', '#7b2d5b', -2, 5],
  ['Valbrune Trade Week', '#d9822b', 4, 6],
  ['Three Countries Music Festival', '#2a7f79', 8, 12],
];

/** The event calendars, then the jobs by their category. With a calendar chosen, the jobs of its days. */
export const obu: Feature = ({ get, data }) => {
  const appointmentOf = (job: Job): ObuCalendarEntry => {
    const { Caption, ProjectState } = projectOf(data, job);
    return {
      Id: job.IdJob,
      IdT: obuKinds.appointment,
      IdJob: job.IdJob,
      Caption: `${numbered(job)}\n${Caption}`,
      Color: ProjectState.Color,
      ...periodOf(job),
    };
  };

  // These rows repeat the job's id, so `Id` alone doesn't identify a row; it takes `IdT` as well,
  // and phases of one job differ just in caption and period.
  const entriesOf = (job: Job): ObuCalendarEntry[] => [
    { Id: job.IdJob, IdT: obuKinds.job, Caption: job.Caption, ...periodOf(job) },
    ...phasesOf(job).map(({ type: { Caption, Color }, ...period }) => ({
      Id: job.IdJob,
      IdT: obuKinds.jobEntry,
      Caption,
      Color,
      ...period,
    })),
  ];

  get(
    'Obus/Calendar',
    ({ query }): ObuCalendarEntry[] => {
      const range = rangeOf(query);
      // Ids start at 1 because a missing `ideventcalendar` turns into 0 below, which must match no
      // calendar.
      const calendars = events.map(([Caption, Color, firstDay, days], index) => ({
        Id: index + 1,
        IdT: obuKinds.calendar,
        Caption,
        Color,
        StartDate: day(firstDay),
        EndDate: day(firstDay + days),
      }));
      const chosen = calendars.find(({ Id }) => Id === Number(query.get('ideventcalendar')));
      const showsJobs = query.get('showjobappointments') === 'true';
      // A job has to touch the visible range and the chosen calendar. Without a choice the second
      // test repeats the first.
      const jobs = [...data.jobs.values()].filter(
        (job) => overlap(periodOf(job), range) && overlap(periodOf(job), chosen ?? range),
      );
      // The extra group with id 0 takes the jobs that have no category; the filter below reads a
      // missing category as 0 too.
      const groups = [...categories, { IdCategory: 0, Caption: say('Sonstige', 'Other', 'Autres') }];
      return [
        ...(chosen ? [chosen] : calendars).filter((calendar) => overlap(calendar, range)),
        ...groups.flatMap(({ IdCategory, Caption }) => {
          const own = jobs.filter(({ Category }) => (Category?.IdCategory ?? 0) === IdCategory);
          const entries = own.flatMap((job) => [appointmentOf(job), ...(showsJobs ? entriesOf(job) : [])]);
          // The heading has to stand right before its entries, since nothing in a job's row names
          // its group. Groups without jobs leave no heading.
          return own.length > 0 ? [{ Id: IdCategory, IdT: obuKinds.group, Caption }, ...entries] : [];
        }),
      ];
    },
    'AllowOBUView',
    '6.7',
  );
};
