/*
 * Holds the kinds of activities and tasks and fills a table with invented activities. Each one
 * draws a subject, a user and a time around today, and is then tied either to a project with its
 * customer or to a lead. The captions of types and tasks are copied into each record beside their
 * ids, so a record can be shown without a lookup.
 */
import type { ActivityDetails } from '../../src/activities/records';
import { e_Table } from '../../src/core/enumerations';
import { day } from '../dates';
import { say } from '../texts';
import type { User } from '../users';
import type { Lead } from './addresses';
import type { Project } from './projects';
import type { Random } from './random';
import { Table, type Stored } from './table';

export type Activity = Omit<Stored<ActivityDetails>, 'ActivityObject'>;

/**
 * The ids must count up from 1 without gaps, because captions are found at the index id - 1, here
 * and in the workflow that creates a next step.
 */
export const activityTypes = [
  { IdActivityType: 1, Caption: say('Notiz', 'Note', 'Note') },
  { IdActivityType: 2, Caption: say('Telefonat', 'Phone call', 'Appel') },
  { IdActivityType: 3, Caption: say('Besprechung', 'Meeting', 'Réunion') },
  { IdActivityType: 4, Caption: say('Aufgabe', 'Task', 'Tâche') },
];

/**
 * The same rule holds for these ids: the workflow reads the caption at IdTaskType - 1.
 */
export const taskTypes = [
  { IdTaskType: 1, Caption: say('Angebot erstellen', 'Prepare quotation', 'Préparer le devis') },
  { IdTaskType: 2, Caption: say('Ortstermin', 'Site visit', 'Visite sur place') },
  { IdTaskType: 3, Caption: say('Material prüfen', 'Check equipment', 'Vérifier le matériel') },
];

/**
 * Just the subjects of type 4 name a task type; for the others it stays undefined. Bodies may be
 * HTML, plain text with line breaks, or empty.
 */
const subjects: [IdActivityType: number, Caption: string, Body: string, IdTaskType?: number][] = [
  [1, 'Wishes for the stage', '<p>The customer wants the stage <b>80 cm</b> high, with a ramp.</p>'],
  [1, 'Parking for the lorry', 'Two spaces behind the hall, from seven.\nThe key is at the gate.'],
  [2, 'Ask for the final guest list', '<p>Needed for the number of chairs.</p>'],
  [2, 'Call back about the light plot', ''],
  [
    3,
    'Walk through the hall',
    '<ul><li>Power connections</li><li>Rigging points</li><li>Emergency exits</li></ul>',
  ],
  [3, 'Run-through with the speakers', '<p>One hour for each room.</p>'],
  [4, 'Quotation for the LED wall', '<p>Two sizes: 4 x 2 m and 6 x 3 m.</p>', 1],
  [4, 'Measure the balcony', '', 2],
  [4, 'Test the wireless microphones', '<p>Frequencies as last year.</p>', 3],
];

/** Two for each project, most of them open and due around today, and one for each lead. */
export function makeActivities(
  projects: Table<Project, 'IdProject'>,
  leads: Table<Lead, 'IdLead'>,
  users: User[],
  random: Random,
): Table<Activity, 'IdActivity'> {
  const activities = new Table<Activity, 'IdActivity'>('IdActivity');

  // Takes the references from the caller and draws everything else. They are spread last into the
  // record.
  function add(about: Pick<Activity, 'IdRefObject' | 'IdRefType' | 'Address' | 'Contact' | 'Lead'>): void {
    const [IdActivityType, Caption, Body, IdTaskType] = random.pick(subjects);
    const { IdUser, UserDisplayName } = random.pick(users);
    // Days from today, negative for the past. With -3 and hour 9, the activity runs three days ago
    // from 9:00 to 10:30. Only one with a negative offset can be finished, and then only if the
    // draw falls below 0.7, so some past ones remain open.
    const offset = random.between(-10, 20);
    const hour = random.between(8, 16);
    activities.add({
      IdActivityType,
      ActivityType: activityTypes[IdActivityType - 1]?.Caption ?? '',
      IdTaskType,
      TaskType: taskTypes.find((type) => type.IdTaskType === IdTaskType)?.Caption,
      Caption,
      StartDate: day(offset, `${hour}:00`),
      EndDate: day(offset, `${hour + 1}:30`),
      IdUser,
      User: UserDisplayName,
      Body,
      Finalized: offset < 0 && random.next() < 0.7,
      ...about,
    });
  }

  // Address and contact are those of the project's customer, so a filter by any of the three finds
  // the activity.
  for (const { IdProject, Address_Customer, Contact_Customer } of projects.values()) {
    for (let count = 0; count < 2; count++) {
      add({
        IdRefObject: IdProject,
        IdRefType: e_Table.TableProject,
        Address: Address_Customer,
        Contact: Contact_Customer,
        Lead: null,
      });
    }
  }
  // A lead has no reference of the general kind, so id and type are 0 and the link is the Lead
  // field alone.
  for (const Lead of leads.values())
    add({ IdRefObject: 0, IdRefType: 0, Address: null, Contact: null, Lead });
  return activities;
}
