/*
 * Lists the staff, vehicles and equipment that a job can ask for, together with their rates.
 * offered builds each function from a price per day and per kilometre and derives the other
 * prices, while rate adds the matching costs. Types are shared objects, and the test for staff
 * compares them by identity. makeGenericResources separately fills a table with the single
 * machines.
 */
import { e_ResourceType, type RatePrices } from '../../../src/projects/resources/records';
import { say } from '../../texts';
import { Table } from '../table';

export interface ResourceType {
  IdResourceType: number;
  Caption: string;
}

export interface ResourceRate {
  IdResourceRate: number;
  Caption: string;
  prices: RatePrices;
}

/** What a job can ask for. */
export interface ResourceFunction {
  IdResourceFunction: number;
  Caption: string;
  Type: ResourceType;
  Rates: [ResourceRate, ...ResourceRate[]];
}

export interface GenericResource {
  IdGenericResource: number;
  Caption: string;
  Number: string;
}

export const resourceTypes = {
  staff: { IdResourceType: e_ResourceType.Staff, Caption: say('Personal', 'Staff', 'Personnel') },
  vehicle: { IdResourceType: e_ResourceType.Vehicle, Caption: say('Fahrzeug', 'Vehicle', 'Véhicule') },
  generic: {
    IdResourceType: e_ResourceType.Generic,
    Caption: say('Arbeitsmittel', 'Generic resource', 'Outil de travail'),
  },
} satisfies Record<string, ResourceType>;

/** The company keeps 40 % of what it bills. */
function rate(IdResourceRate: number, Caption: string, day: number, hour: number, km: number): ResourceRate {
  // Takes 60 % of the price and rounds to two decimals in one step: 0.45 becomes 27 / 100, that is
  // 0.27.
  const cost = (price: number): number => Math.round(price * 60) / 100;
  const prices = {
    DayPayment: day,
    FixedCostDayPayment: cost(day),
    HourPayment: hour,
    FixedCostHourPayment: cost(hour),
    DistancePayment: km,
    FixedCostDistancePayment: cost(km),
  };
  return { IdResourceRate, Caption, prices };
}

const standard = say('Standard', 'Standard', 'Standard');
const weekend = say('Wochenende', 'Weekend', 'Week-end');
const byTheHour = say('Nach Stunden', 'By the hour', 'À l’heure');

/**
 * The id also forms the ids of the rates: function 2 has 21, 22 and 23. Functions 9 and 10 use 91,
 * 92, 101 and 102, which leaves 99 free for the retired rate. Without a price per kilometre,
 * distance costs nothing.
 */
function offered(id: number, Type: ResourceType, Caption: string, day: number, km = 0): ResourceFunction {
  // A day counts as ten hours, so 240 a day gives 24 an hour. The weekend rate is then 300 and 30,
  // and the rate by the hour 36 with no payment for the day.
  const hour = day / 10;
  // The standard rate stays in first place, and the type demands at least one rate.
  const Rates: ResourceFunction['Rates'] = [
    rate(id * 10 + 1, standard, day, hour, km),
    rate(id * 10 + 2, weekend, day * 1.25, hour * 1.25, km),
  ];
  // Vehicles and generic resources are left with two rates.
  if (Type === resourceTypes.staff) Rates.push(rate(id * 10 + 3, byTheHour, 0, hour * 1.5, km));
  return { IdResourceFunction: id, Caption, Type, Rates };
}

const { staff, vehicle, generic } = resourceTypes;

export const resourceFunctions = {
  stagehand: offered(1, staff, say('Helfer', 'Stagehand', 'Manutentionnaire'), 240, 0.3),
  sound: offered(2, staff, say('Tontechniker', 'Sound engineer', 'Ingénieur du son'), 420, 0.3),
  light: offered(3, staff, say('Lichttechniker', 'Light technician', 'Éclairagiste'), 380, 0.3),
  rigger: offered(4, staff, say('Rigger', 'Rigger', 'Accrocheur'), 400, 0.5),
  driver: offered(5, staff, say('Fahrer', 'Driver', 'Chauffeur'), 280, 0.3),
  manager: offered(6, staff, say('Projektleitung', 'Project manager', 'Chef de projet'), 560, 0.3),
  van: offered(7, vehicle, say('Transporter', 'Van', 'Fourgon'), 80, 0.45),
  lorry: offered(8, vehicle, say('Lkw', 'Lorry', 'Camion'), 200, 0.9),
  forklift: offered(9, generic, say('Gabelstapler', 'Forklift', 'Chariot élévateur'), 160),
  lift: offered(10, generic, say('Hubarbeitsbühne', 'Scissor lift', 'Nacelle'), 120),
} satisfies Record<string, ResourceFunction>;

/** No list offers it any more, but functions that were planned with it keep it. */
export const retiredRate = rate(99, say('Vorjahrestarif', 'Last year’s rate', 'Ancien tarif'), 350, 35, 0.25);

export function makeGenericResources(): Table<GenericResource, 'IdGenericResource'> {
  const resources = new Table<GenericResource, 'IdGenericResource'>('IdGenericResource');
  for (const Caption of ['Forklift 2.5 t', 'Scissor lift 8 m']) {
    // The size is read before each row is added, so the numbers run on from one kind to the next:
    // the forklifts get GR-101 to GR-104, the lifts GR-105 to GR-108.
    for (let count = 0; count < 4; count++) resources.add({ Caption, Number: `GR-${101 + resources.size}` });
  }
  return resources;
}
