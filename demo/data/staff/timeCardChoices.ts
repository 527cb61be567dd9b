/*
 * Holds the fixed choices of the time cards: what work can be booked on, the types of work and
 * expense, and ready-made templates. The later tables are built from the earlier ones, so the
 * templates take their ids from `workTypes` and `bookingTables` instead of repeating them. The
 * time cards read the same objects when they make up bookings and expenses.
 */
import type {
  TimeCardChoice,
  TimeCardExpenseType,
  TimeCardWorkQualificationTemplate,
  TimeCardWorkTraceTemplate,
} from '../../../src/timecard/records';
import { say } from '../../texts';

export const bookingTables = {
  project: { Id: 3, Caption: say('Projekt', 'Project', 'Projet') },
  job: { Id: 4, Caption: say('Job', 'Job', 'Job') },
  item: { Id: 2, Caption: say('Artikel', 'Item', 'Article') },
  address: { Id: 1, Caption: say('Adresse', 'Address', 'Adresse') },
  allocation: { Id: 20, Caption: say('Ressourcenbuchung', 'Resource booking', 'Réservation de ressource') },
  activity: { Id: 34, Caption: say('Aktivität', 'Activity', 'Activité') },
} satisfies Record<string, TimeCardChoice>;

export interface WorkType extends TimeCardChoice {
  /** What it can be booked on. */
  tables: TimeCardChoice[];
  /** Old entries still have it, but no form offers it. */
  isRetired?: boolean;
}

/**
 * Unpacked so that `tables` below holds the very objects of `bookingTables`; this has to come
 * before `workTypes`.
 */
const { project, job, item, address, allocation, activity } = bookingTables;

/**
 * The ids are stored in the bookings, so a type that is no longer offered stays here with
 * isRetired: the history still books yesterday's second trace on `standby`.
 */
export const workTypes = {
  setUp: { Id: 1, Caption: say('Auf- und Abbau', 'Set-up', 'Montage'), tables: [job, project, allocation] },
  warehouse: { Id: 2, Caption: say('Lager', 'Warehouse', 'Entrepôt'), tables: [job, item] },
  workshop: { Id: 3, Caption: say('Werkstatt', 'Workshop', 'Atelier'), tables: [item] },
  driving: { Id: 4, Caption: say('Fahrt', 'Driving', 'Trajet'), tables: [job, project, address, allocation] },
  office: { Id: 5, Caption: say('Büro', 'Office', 'Bureau'), tables: [project, address, activity] },
  standby: { Id: 9, Caption: say('Bereitschaft', 'Standby', 'Astreinte'), tables: [job], isRetired: true },
  // The type with which a leader clocks a crew.
  onSite: { Id: 11, Caption: say('Einsatz', 'On site', 'Sur place'), tables: [allocation, job, project] },
} satisfies Record<string, WorkType>;

/**
 * DefaultCost is a flat amount for meals, but for the car it is multiplied by the distance: 40 at
 * 0.3 cost 12. `other` has none, so readers must allow for undefined.
 */
export const expenseTypes = {
  meals: { Id: 1, Caption: say('Verpflegung', 'Meals', 'Repas'), DefaultCost: 14 },
  hotel: { Id: 2, Caption: say('Übernachtung', 'Hotel', 'Hôtel'), DefaultCost: 85 },
  car: {
    Id: 3,
    Caption: say('Eigenes Auto', 'Own car', 'Voiture personnelle'),
    DefaultCost: 0.3,
    IsTravelExpense: true,
  },
  other: { Id: 4, Caption: say('Sonstiges', 'Other', 'Autres') },
} satisfies Record<string, TimeCardExpenseType>;

/**
 * An IdObject of 0 leaves the job open, while the second template names project 1. Color is a
 * number here, not a text as in the allocation states.
 */
export const traceTemplates: TimeCardWorkTraceTemplate[] = [
  {
    Caption: say('Lagerarbeit', 'Warehouse work', 'Travail en entrepôt'),
    IdTimeCardWorkType: workTypes.warehouse.Id,
    IdTable: job.Id,
    IdObject: 0,
    Comment: '',
    Color: 0xffd9822b,
  },
  {
    Caption: say('Fahrt zum Kunden', 'Drive to the customer', 'Trajet chez le client'),
    IdTimeCardWorkType: workTypes.driving.Id,
    IdTable: project.Id,
    IdObject: 1,
    Comment: 'With the small van',
    Color: 0xff2b68b8,
  },
];

/**
 * Carries a length in WorkingMinutes, since a qualification records minutes on a day and has no
 * start or end.
 */
export const qualificationTemplates: TimeCardWorkQualificationTemplate[] = [
  {
    Caption: say('Geräteprüfung', 'Equipment check', 'Contrôle du matériel'),
    IdTimeCardWorkType: workTypes.workshop.Id,
    IdTable: item.Id,
    IdObject: 1,
    Comment: 'Yearly safety test',
    Color: 0xff7cc496,
    WorkingMinutes: 45,
  },
];
