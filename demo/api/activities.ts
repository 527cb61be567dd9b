/*
 * Answers requests about activities from the shared `data`, for the signed-in user's list, the
 * list of one object, the details, the form and the save. Both lists come from `rowsOf` and differ
 * in which activities belong and in how the party is named. Activities refer to their object by
 * table and id, and `objectOf` makes the caption whenever a full row or the details are read. A
 * save passes all its checks and lookups before it touches a record, and then hands a newly
 * finished activity to `askForNextStep`.
 */
import type {
  ActivityDetails,
  ActivityFormData,
  ActivityListEntry,
  ActivitySaveRequest,
} from '../../src/activities/records';
import { e_Table } from '../../src/core/enumerations';
import { chosen, found, saved, type Call, type Feature } from '../feature';
import type { Data } from '../data';
import { activityTypes, taskTypes, type Activity } from '../data/activities';
import { tableIds } from '../data/documents';
import { day } from '../dates';
import { endsBeforeStart, missingName } from '../refusals';
import { searchOf } from '../search';
import { numbered, say } from '../texts';
import type { User } from '../users';
import { askForNextStep } from './workflow';

/** The body as it arrives: its dates are texts like those in the data. */
type Received = Omit<ActivitySaveRequest, 'StartDate' | 'EndDate' | 'AllowBodyEdit'> &
  Pick<Activity, 'StartDate' | 'EndDate'>;

/**
 * Ties a table to the way its rows are named. Both functions read the map when they are called, so
 * `objects`, built once, also knows the rows that are added later.
 */
const named = <Row>(rows: Map<number, Row>, nameOf: (row: Row) => string) => ({
  captionOf: (id: number) => nameOf(found(rows.get(id))),
  entries: () => [...rows].map(([Id, row]) => ({ Id, Caption: nameOf(row) })),
});

/** What an activity can be about and what can be searched for, by its table id. */
const objectsOf = ({ addresses, items, projects, jobs }: Data): Record<number, ReturnType<typeof named>> => ({
  1: named(
    addresses,
    ({ Company, PrimaryContact, City }) =>
      `${Company || `${PrimaryContact?.FirstName} ${PrimaryContact?.Surname}`}, ${City}`,
  ),
  2: named(items, ({ Caption }) => Caption),
  3: named(projects, numbered),
  4: named(jobs, numbered),
});

/** An activity that was done before today is closed. */
const isOpen = ({ Finalized, EndDate }: Activity) => !Finalized || !EndDate || EndDate >= day(0);

/** Mails and notes that came in as plain text stay as they are. */
const isRichText = ({ Body }: Activity) => !Body || /<\w+/.test(Body);

const partyOf = ({ Address, Lead }: Activity) => Address?.Company ?? Lead?.Company ?? '';

export function when({ StartDate }: Activity, { GlobalizeCulture }: User): string {
  const format = { dateStyle: 'short', timeStyle: 'short' } as const;
  return StartDate ? new Date(StartDate).toLocaleString(GlobalizeCulture ?? 'en', format) : '';
}

/** The signed-in user's activities, their form, and the search for what they are about. */
export const activities: Feature = ({ get, post, data }) => {
  const objects = objectsOf(data);
  // Without an object id the caption is empty and the table is not looked at. With one, both the
  // table and the row have to exist, as `found` is asked for each.
  const objectOf = ({ IdRefType = 0, IdRefObject }: Pick<Activity, 'IdRefType' | 'IdRefObject'>) =>
    IdRefObject ? found(objects[IdRefType]).captionOf(IdRefObject) : '';

  // Activities search with it from 6.6 on, the time card and workflows on older servers too.
  get('Common/AutoComplete', ({ query }) => {
    const isFound = searchOf(query);
    // The limit comes after the filter, so it counts matches and not the rows looked through.
    return found(objects[Number(query.get('table'))])
      .entries()
      .filter(({ Caption }) => isFound(Caption))
      .slice(0, 20);
  });

  // `belongs` chooses the activities, the query's `style` the shape of the rows. Compact rows
  // carry the start and the party as one text in `PostCaption` and have no `Address`.
  function rowsOf({ query, user }: Call, belongs: (activity: Activity) => boolean): ActivityListEntry[] {
    const isCompact = query.get('style')?.trim().toLowerCase() === 'compact';
    return [...data.activities.values()]
      .filter(belongs)
      .sort((one, other) => (one.StartDate ?? '').localeCompare(other.StartDate ?? ''))
      .map((activity): ActivityListEntry => {
        const { IdActivity, Caption, ActivityType, StartDate, EndDate } = activity;
        if (isCompact) {
          const PostCaption = [when(activity, user), partyOf(activity)].filter(Boolean).join(', ');
          return { IdActivity, IdT: e_Table.TableActivity, Caption, PreCaption: ActivityType, PostCaption };
        }
        return {
          IdActivity,
          Caption,
          ActivityType,
          StartDate,
          EndDate,
          Object: objectOf(activity),
          Address: partyOf(activity),
        };
      });
  }

  // `rowsOf` names the party `Address`, which servers know from 6.5 on. For older ones the same
  // value goes out as `Regarding`.
  get(
    'Activities/List',
    (call) =>
      rowsOf(call, ({ IdUser }) => IdUser === call.user.IdUser).map(({ Address, ...row }) => ({
        ...row,
        [call.since('6.5') ? 'Address' : 'Regarding']: Address,
      })),
    'AllowActivityView',
  );

  get(
    'Activities/List2Object/:id',
    (call) => {
      // The query gives the table by name, while activities hold its number. Whose activity it is
      // plays no part in this list.
      const table = tableIds[call.query.get('table') as keyof typeof tableIds];
      return rowsOf(call, ({ IdRefType, IdRefObject }) => IdRefType === table && IdRefObject === call.id);
    },
    'AllowActivityView',
  );

  get(
    'Activities/Details/:id',
    ({ id, user, since }): ActivityDetails => {
      const activity = found(data.activities.get(id));
      // The caption follows the spread, so it replaces one that the record may hold and shows the
      // object's present name.
      return {
        ...activity,
        ActivityObject: objectOf(activity),
        AllowEdit: user.AllowActivityEdit === true && isOpen(activity),
        ...(since('6.4') && { AllowBodyEdit: isRichText(activity) }),
      };
    },
    'AllowActivityView',
  );

  get(
    'Activities/GetFormdata/:id?',
    ({ since }): ActivityFormData => ({
      ActivityTypes: activityTypes,
      TaskTypes: taskTypes,
      Users: data.accounts
        .filter(({ user }) => user.AllowActivityEdit)
        .map(({ user: { IdUser = 0, UserDisplayName = '' } }) => ({ IdUser, Caption: UserDisplayName })),
      ...(since('6.6') && {
        Tables: [
          { Id: 3, Caption: say('Projekt', 'Project', 'Projet') },
          { Id: 4, Caption: say('Job', 'Job', 'Job') },
          { Id: 2, Caption: say('Artikel', 'Item', 'Article') },
          { Id: 1, Caption: say('Adresse', 'Address', 'Adresse') },
        ],
      }),
    }),
    'AllowActivityEdit',
  );

  post<Received>(
    'Activities/Save',
    ({ body, user, refuse }) => {
      const { IdActivity, Address, Contact, Lead, ...head } = body;
      const errors: Record<string, string> = {};
      if (!head.Caption) errors['Caption'] = missingName;
      if (head.StartDate && head.EndDate && head.EndDate < head.StartDate) {
        errors['EndDate'] = endsBeforeStart;
      }
      if (Object.keys(errors).length > 0) return refuse(errors);

      const before = IdActivity === undefined ? undefined : found(data.activities.get(IdActivity));
      // The stored activity decides, not the sent one, so a body with a later end cannot reopen
      // it. One finished with an end before today is refused; one that ends today can still be
      // saved. `AllowEdit` in the details rests on the same test.
      if (before && !isOpen(before)) {
        return refuse(
          say('Die Aktivität ist abgeschlossen.', 'The activity is closed.', 'L’activité est clôturée.'),
        );
      }
      // Called only for its lookups, and the caption is dropped. An object that does not exist has
      // to come to light here, before anything is stored, or the lists and details would meet it
      // at each reading.
      objectOf(head);
      const address = chosen(data.addresses, Address?.IdAddress);
      // The order matters: what was sent overrides what is stored, and the looked-up fields
      // override both. A contact is sought among those of the chosen address only, so the two
      // belong together.
      const activity = {
        Body: '',
        ...before,
        ...head,
        ActivityType:
          activityTypes.find((type) => type.IdActivityType === head.IdActivityType)?.Caption ?? '',
        IdActivityType: head.IdActivityType ?? 0,
        TaskType: taskTypes.find((type) => type.IdTaskType === head.IdTaskType)?.Caption,
        User: data.accounts.find(({ user }) => user.IdUser === head.IdUser)?.user.UserDisplayName ?? '',
        Address: address,
        Contact: Contact && found(address?.Contacts.find(({ IdContact }) => IdContact === Contact.IdContact)),
        Lead: chosen(data.leads, Lead?.IdLead),
      };
      // Compared while `before` still holds the old state, since the next line overwrites that
      // very object. Only the step from unfinished to finished asks for a next step, and a new
      // activity that arrives finished counts too.
      const isDone = activity.Finalized && !before?.Finalized;
      const stored = before ? Object.assign(before, activity) : data.activities.add(activity);
      if (isDone) askForNextStep(data, stored, user);
      return saved(stored.IdActivity);
    },
    'AllowActivityEdit',
  );
};
