/*
 * Serves what the tabs of an address or a lead show: activities, a timeline and CRM data. One loop
 * registers the same three paths for both families, so a change there reaches both. A request
 * first goes through ownerOf, which looks up the record and checks the right to the tab. The
 * collecting functions then work on that very object, and the activity list and the timeline both
 * draw on activitiesOf.
 */
import type { AddressActivityEntry, AddressTimelineEntry } from '../../src/addressDetail/records';
import { e_Table } from '../../src/core/enumerations';
import type { LaterVersion } from '../../src/core/packagedVersions';
import type { Data } from '../data';
import type { Activity } from '../data/activities';
import type { Address, Lead } from '../data/addresses';
import { Failure, forbidden, found, type Call, type Feature } from '../feature';
import { say } from '../texts';
import type { User } from '../users';
import { when } from './activities';
import { mayView, readers, tabsOf } from './addresses';
import { jobsOf, mayViewProject } from './projects/projectRights';

type Owner = Address | Lead;

const goesOut = say('Ausgabe', 'out', 'sortie');
const comesBack = say('Rücknahme', 'back', 'retour');

const colorOf = ({ Finalized }: Activity) => (Finalized ? '#d3d8de' : '#f6c48a');

/**
 * Compares the dates as texts, with the arguments swapped to get descending order. A missing date
 * counts as an empty text and so ends up last.
 */
const latestFirst = (one: string | null | undefined, other: string | null | undefined) =>
  (other ?? '').localeCompare(one ?? '');

/**
 * Owners are compared by identity, so the owner has to be the object held in the data, not a copy.
 * Spreading into a new array lets the sort leave the stored order alone.
 */
const activitiesOf = (data: Data, owner: Owner): Activity[] =>
  [...data.activities.values()]
    .filter(({ Address, Lead }) => Address === owner || Lead === owner)
    .sort((one, other) => latestFirst(one.StartDate, other.StartDate));

function toRow(activity: Activity, { query, user }: Call): AddressActivityEntry {
  const { IdActivity: Id, Caption, ActivityType, StartDate, EndDate } = activity;
  const fields =
    query.get('style')?.toLowerCase() === 'compact'
      ? { PreCaption: ActivityType, PostCaption: when(activity, user), Color: colorOf(activity) }
      : { Type: ActivityType, StartDate, EndDate };
  return { Id, IdT: e_Table.TableActivity, Caption, ...fields };
}

/** Projects with their jobs, and activities, as far as the user may see them. */
function timelineOf(data: Data, owner: Owner, user: User): AddressTimelineEntry[] {
  // The jobs further down are taken from this filtered list, so a job of a project the user may
  // not view stays out as well.
  const projects = [...data.projects.values()].filter(
    (project) => project.Address_Customer === owner && user.AllowProjectView && mayViewProject(project, user),
  );
  const activities = user.AllowActivityView ? activitiesOf(data, owner) : [];
  return [
    ...projects.map(({ IdProject: Id, Number, Caption, StartDate: dat, ProjectState }) => ({
      Id,
      IdT: e_Table.TableProject,
      icon: 'project.svg',
      cap: `${Number} ${Caption}`,
      dat,
      col: ProjectState.Color,
    })),
    ...projects
      .flatMap((project) => jobsOf(data, project))
      .flatMap(({ IdJob: Id, Number, Caption, DayTimeOut, DayTimeIn }) => [
        {
          Id,
          IdT: e_Table.TableJob,
          icon: 'job.svg',
          cap: `${Number} ${Caption}: ${goesOut}`,
          dat: DayTimeOut,
        },
        {
          Id,
          IdT: e_Table.TableJob,
          icon: 'job.svg',
          cap: `${Number} ${Caption}: ${comesBack}`,
          dat: DayTimeIn,
        },
      ]),
    ...activities.map((activity) => ({
      Id: activity.IdActivity,
      IdT: e_Table.TableActivity,
      icon: 'activity.svg',
      cap: activity.Caption,
      dat: activity.StartDate,
      col: colorOf(activity),
    })),
  ].sort((one, other) => latestFirst(one.dat, other.dat));
}

/** What the tabs of an address or a lead show. */
export const addressDetail: Feature = ({ get, data }) => {
  // The third entry is the version from which the activity list exists for the family. Addresses
  // have none, so undefined is passed on for them.
  const families: [name: string, owners: Map<number, Owner>, since?: LaterVersion][] = [
    ['Addresses', data.addresses],
    ['Leads', data.leads, '6.2'],
  ];

  for (const [family, owners, since] of families) {
    // The record is looked up with mayView before the tab is tested, so somebody who may not see
    // the record does not get as far as the question of the tab.
    function ownerOf(call: Call, right: keyof ReturnType<typeof tabsOf>): Owner {
      const owner = found(owners.get(call.id), (one) => mayView(one, call.user));
      if (!tabsOf(call)[right]) throw forbidden();
      return owner;
    }

    get(
      `${family}/ActivityList/:id`,
      (call) => activitiesOf(data, ownerOf(call, 'AllowActivitiesView')).map((one) => toRow(one, call)),
      readers,
      since,
    );

    get(
      `${family}/TimeLine/:id`,
      (call) => timelineOf(data, ownerOf(call, 'AllowTimelineView'), call.user),
      readers,
      '6.2',
    );

    get(
      `${family}/CRMDetails/:id`,
      (call) => {
        // From 6.5 the CRM data travel with the details of the record, see detailsOf in the
        // address module, and this path answers 404.
        if (call.since('6.5')) throw new Failure(404, `There is no GET ${family}/CRMDetails.`);
        return ownerOf(call, 'AllowCRMView').CRMExtension ?? {};
      },
      readers,
      '6.2',
    );
  }
};
