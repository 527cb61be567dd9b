/*
 * Answers requests about activities from the shared `data`, through handlers registered with `get`
 * and `post`. A save checks the body, looks up what its ids point to and writes into the same
 * records that the list and the details read. It also stores the caption of the activity's object,
 * taken from the table that feeds the search, and the list shows that stored copy. `since` fits
 * the fields of an answer to the server version.
 */
import type {
  ActivityDetails,
  ActivityFormData,
  ActivityListEntry,
  ActivitySaveRequest,
} from '../src/activities/records';
import { found, saved, type Feature } from './api';
import type { Data } from './data';
import { activityTypes, taskTypes, type Activity } from './data/activities';
import { day } from './dates';
import type { User } from './users';
import { askForNextStep } from './workflow';

/** The body as it arrives: its dates are texts like those in the data. */
type Received = Omit<ActivitySaveRequest, 'StartDate' | 'EndDate' | 'AllowBodyEdit'> &
  Pick<Activity, 'StartDate' | 'EndDate'>;

const numbered = ({ Number, Caption }: { Number: string; Caption: string }) => `${Number} ${Caption}`;

/** What can be searched for, by its table id: each object's id with its caption. */
const objects: Record<number, (data: Data) => [id: number, caption: string][]> = {
  1: ({ addresses }) =>
    [...addresses.values()].map(({ IdAddress, Company, PrimaryContact, City }) => [
      IdAddress,
      `${Company || `${PrimaryContact?.FirstName} ${PrimaryContact?.Surname}`}, ${City}`,
    ]),
  2: ({ items }) => [...items.values()].map(({ IdStockType, Caption }) => [IdStockType, Caption]),
  3: ({ projects }) => [...projects.values()].map((project) => [project.IdProject, numbered(project)]),
  4: ({ jobs }) => [...jobs.values()].map((job) => [job.IdJob, numbered(job)]),
};

/** An activity that was done before today is closed. */
const isOpen = ({ Finalized, EndDate }: Activity) => !Finalized || !EndDate || EndDate >= day(0);

/** Mails and notes that came in as plain text stay as they are. */
const isRichText = ({ Body }: Activity) => !Body || /<\w+/.test(Body);

const partyOf = ({ Address, Lead }: Activity) => Address?.Company ?? Lead?.Company ?? '';

/**
 * Without a start the text is empty, and the compact list then drops it together with its comma.
 */
function when({ StartDate }: Activity, { GlobalizeCulture }: User): string {
  const format = { dateStyle: 'short', timeStyle: 'short' } as const;
  return StartDate ? new Date(StartDate).toLocaleString(GlobalizeCulture ?? 'en', format) : '';
}

/** The signed-in user's activities, their form, and the search for what they are about. */
export const activities: Feature = ({ get, post, data }) => {
  // A missing table or id counts as 0. No table has that number, so the caption is empty, as it is
  // for an id that the table lacks.
  const captionOf = (table = 0, id = 0) => objects[table]?.(data).find(([own]) => own === id)?.[1] ?? '';

  get('Common/AutoComplete', ({ query }) => {
    // All words must occur in the caption, in whatever order: `red chair` finds `Chair, red`. An
    // empty text splits into one empty word, which every caption contains, so the first twenty
    // come back.
    const words = (query.get('searchtext') ?? '').toLowerCase().split(/\s+/);
    return (objects[Number(query.get('table'))]?.(data) ?? [])
      .filter(([, caption]) => words.every((word) => caption.toLowerCase().includes(word)))
      .slice(0, 20)
      .map(([Id, Caption]) => ({ Id, Caption }));
  });

  get(
    'Activities/List',
    ({ query, user, since }) => {
      const isCompact = query.get('style')?.trim().toLowerCase() === 'compact';
      // The sort works on a new array and leaves the data in its order. Activities without a start
      // compare as empty texts and come first.
      return [...data.activities.values()]
        .filter(({ IdUser }) => IdUser === user.IdUser)
        .sort((one, other) => (one.StartDate ?? '').localeCompare(other.StartDate ?? ''))
        .map((activity): ActivityListEntry & { Regarding?: string } => {
          const { IdActivity, Caption, ActivityType, StartDate, EndDate, ActivityObject } = activity;
          if (isCompact) {
            const PostCaption = [when(activity, user), partyOf(activity)].filter(Boolean).join(', ');
            return { IdActivity, Caption, PreCaption: ActivityType, PostCaption };
          }
          return {
            ...{ IdActivity, Caption, ActivityType, StartDate, EndDate, Object: ActivityObject ?? '' },
            [since('6.5') ? 'Address' : 'Regarding']: partyOf(activity),
          };
        });
    },
    'AllowActivityView',
  );

  get(
    'Activities/Details/:id',
    ({ id, user, since }): ActivityDetails => {
      const activity = found(data.activities.get(id));
      // `AllowEdit` needs both the user's right and an open activity. For servers before 6.4 the
      // last spread adds nothing, so `AllowBodyEdit` is absent there, not false.
      return {
        ...activity,
        AllowEdit: user.AllowActivityEdit === true && isOpen(activity),
        ...(since('6.4') && { AllowBodyEdit: isRichText(activity) }),
      };
    },
    'AllowActivityView',
  );

  get(
    'Activities/GetFormdata/:id?',
    ({ since, say }): ActivityFormData => ({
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
    ({ body, user, say, refuse }) => {
      // `head` is copied onto the record as it came. Address, contact and lead stay out of it,
      // because the stored ones with the same ids take their place.
      const { IdActivity, Address, Contact, Lead, ...head } = body;
      const errors: Record<string, string> = {};
      if (!head.Caption)
        errors['Caption'] = say('Bezeichnung fehlt.', 'Enter a name.', 'Désignation manquante.');
      if (head.StartDate && head.EndDate && head.EndDate < head.StartDate) {
        errors['EndDate'] = say(
          'Das Ende liegt vor dem Anfang.',
          'The end is before the start.',
          'La fin précède le début.',
        );
      }
      if (Object.keys(errors).length > 0) return refuse(errors);

      const before = IdActivity === undefined ? undefined : found(data.activities.get(IdActivity));
      const address = data.addresses.get(Address?.IdAddress ?? 0) ?? null;
      // Later lines win: first an empty body, then what is stored, then what was sent, and last
      // what is looked up by the sent ids. A plain field that the body leaves out keeps its stored
      // value, but the looked-up ones are made anew from the body alone.
      const activity = {
        Body: '',
        ...before,
        ...head,
        ActivityType:
          activityTypes.find((type) => type.IdActivityType === head.IdActivityType)?.Caption ?? '',
        IdActivityType: head.IdActivityType ?? 0,
        TaskType: taskTypes.find((type) => type.IdTaskType === head.IdTaskType)?.Caption,
        User: data.accounts.find(({ user }) => user.IdUser === head.IdUser)?.user.UserDisplayName ?? '',
        ActivityObject: captionOf(head.IdRefType, head.IdRefObject),
        Address: address,
        Contact: address?.Contacts.find(({ IdContact }) => IdContact === Contact?.IdContact) ?? null,
        Lead: data.leads.get(Lead?.IdLead ?? 0) ?? null,
      };
      // This must come before `Object.assign`, which writes into `before` itself: afterwards both
      // sides would agree, and no change of an existing activity would count as finishing it.
      // Saving one that was already finished gives false.
      const isDone = activity.Finalized && !before?.Finalized;
      const stored = before ? Object.assign(before, activity) : data.activities.add(activity);
      if (isDone) askForNextStep(data, stored, user);
      return saved(stored.IdActivity);
    },
    'AllowActivityEdit',
  );
};
