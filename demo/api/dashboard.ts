/*
 * Fills the lists of the start screen from the same agenda data as the calendar, plus open
 * workflow messages. The type in the query picks what needs attention, what is on today or what
 * comes in the following week. The chosen entries are cut to their period by between and then
 * given a readable date in toRows. A separate path gives the details of a tracked job.
 */
import type { DashboardListEntry } from '../../src/calendar/records';
import { e_Table } from '../../src/core/enumerations';
import type { Data } from '../data';
import {
  activitiesOf,
  activityEntry,
  allocationEntry,
  allocationsOf,
  between,
  noticesFor,
  projectEntry,
  projectsOf,
  type Entry,
} from '../data/agenda';
import { allocationStates } from '../data/staff/resources';
import { trackedJobsOf } from '../data/views/trackedJobs';
import { day } from '../dates';
import { found, type Call, type Feature } from '../feature';
import { translate } from '../texts';
import type { User } from '../users';
import { isFor } from './workflow';

const openActivitiesOf = (data: Data, user: User): Entry[] =>
  activitiesOf(data, user)
    .filter(({ Finalized }) => !Finalized)
    .map(activityEntry);

const messagesFor = (data: Data, user: User): DashboardListEntry[] =>
  [...data.messages.values()]
    .filter((message) => !message.isAnswered && isFor(message, user))
    .map(({ IdWorkflowInstanceTrigger: Id, content }) => {
      // The first line of the question becomes the caption and the second the text after it;
      // further lines are dropped. A question of one line has no second text.
      const [Caption, PostCaption] = translate(content.Question ?? '', user).split('\n');
      return { Id, IdT: e_Table.TableWorkflowTrigger, Caption, PostCaption };
    });

/** What waits for the user: allocations to answer, and activities that are overdue. */
function important(data: Data, user: User): Entry[] {
  const requested = allocationsOf(data, user).filter(({ State }) => State === allocationStates.requested);
  // Requests are looked for up to a year ahead, open activities up to a year back, and today
  // separates the two.
  return [
    ...between(requested.map(allocationEntry), day(0), day(365)),
    ...between(openActivitiesOf(data, user), day(-365), day(0)),
  ];
}

const planned = (data: Data, user: User): Entry[] => [
  ...projectsOf(data, user).map(projectEntry),
  ...allocationsOf(data, user).map(allocationEntry),
  ...openActivitiesOf(data, user),
  ...noticesFor(user),
];

/** A row says when it is. From 6.6 the client does that for an allocation. */
function toRows(entries: Entry[], { user, since }: Call): DashboardListEntry[] {
  const culture = user.GlobalizeCulture ?? 'en';
  const days = new Intl.DateTimeFormat(culture, { dateStyle: 'medium' });
  const times = new Intl.DateTimeFormat(culture, { dateStyle: 'medium', timeStyle: 'short' });
  return entries.map((entry) => {
    if (entry.IdT === e_Table.TableResourceAllocation && since('6.6')) return entry;
    // An empty end date falls back to the start as well, because formatting an invalid date throws
    // a RangeError.
    const [start, end] = [new Date(entry.StartDate), new Date(entry.EndDate || entry.StartDate)];
    // Projects show a range of days, everything else its start with the time.
    const when = entry.IdT === e_Table.TableProject ? days.formatRange(start, end) : times.format(start);
    return { ...entry, PostCaption: [when, entry.PostCaption].filter(Boolean).join(', ') };
  });
}

/** The three lists of the start screen, and the deliveries that are followed there. */
export const dashboard: Feature = ({ get, data }) => {
  get('dashboard/list', (call): DashboardListEntry[] => {
    const { query, user, since } = call;
    if (query.get('type') === '1') {
      // Messages are added after toRows, since they have no start date that could be formatted.
      return [
        ...toRows(important(data, user), call),
        ...(since('6.3') && user.IszvUser ? messagesFor(data, user) : []),
      ];
    }
    if (query.get('type') === '2') return toRows(between(planned(data, user), day(0), day(1)), call);
    // What began today or earlier is removed first, so a project already running is not listed
    // again among the coming ones. The seven days from tomorrow up to day(8) remain.
    const coming = planned(data, user).filter(({ StartDate }) => StartDate >= day(1));
    return toRows(between(coming, day(1), day(8)), call);
  });

  get(
    'Quindara/Details/:id',
    ({ id }) => found(trackedJobsOf(data).find(({ Id }) => Id === id)),
    'AllowProjectView',
    '6.7',
  );
};
