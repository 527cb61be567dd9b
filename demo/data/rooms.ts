/** The halls that the company lets, booked by its jobs. */
import { day } from '../dates';
import { say } from '../texts';
import type { Data } from '.';
import { projectStates, type Job, type Project } from './projects';

export const roomGroups = [
  { IdRoomGroup: 1, IdStock: 1, Caption: say('Säle', 'Halls', 'Salles') },
  { IdRoomGroup: 2, IdStock: 1, Caption: say('Tagungsräume', 'Meeting rooms', 'Salles de réunion') },
];

export interface Room {
  IdRoom: number;
  IdStock: number;
  /** The second site has no groups. */
  IdRoomGroup: number;
  Caption: string;
  /** How many jobs it holds at a time. */
  parts: number;
}

/**
 * Group 0 marks the rooms of the second site, which match no entry of roomGroups.
 */
const roomTable: [caption: string, stock: number, group: number, parts: number][] = [
  ['Great Hall\n1,200 seats, stage 18 × 9 m', 1, 1, 1],
  ['Vineyard Hall\n450 seats', 1, 1, 1],
  ['Foyer', 1, 1, 3],
  ['Old Press House', 1, 1, 2],
  ['Riesling Room', 1, 2, 2],
  ['Silvaner Room', 1, 2, 1],
  ['Burgundy Room', 1, 2, 2],
  ['Roof Studio with terrace and winter garden', 1, 2, 2],
  ['Salle des Fêtes\n600 seats', 2, 0, 2],
  ['Orangerie', 2, 0, 1],
  ['Galerie', 2, 0, 2],
  ['Petit Salon', 2, 0, 1],
];

/**
 * Ids follow the order of the table, so a room inserted in the middle renumbers those after it.
 * bookingsOf relies on ids 1 and 2.
 */
export const rooms = roomTable.map(([Caption, IdStock, IdRoomGroup, parts], index): Room => ({
  IdRoom: index + 1,
  IdStock,
  IdRoomGroup,
  Caption,
  parts,
}));

export const useTypes = [
  { IdRoomUseType: 1, Caption: say('Aufbau', 'Set-up', 'Montage'), Color: '#f6dfa4' },
  { IdRoomUseType: 2, Caption: say('Veranstaltung', 'Event', 'Événement'), Color: '#1f4e79' },
  { IdRoomUseType: 3, Caption: say('Abbau', 'Dismantling', 'Démontage'), Color: '#c9d8c5' },
] as const;

export interface Period {
  StartDate: string;
  EndDate: string;
}

/**
 * Periods that only touch don't overlap: one may end at the moment the other begins. The moments
 * are compared as text, which works only while all have the same format with the year first.
 */
export const overlap = (one: Period, other: Period): boolean =>
  one.StartDate < other.EndDate && other.StartDate < one.EndDate;

export const periodOf = ({ DayTimeOut, DayTimeIn }: Job): Period => ({
  StartDate: DayTimeOut,
  EndDate: DayTimeIn,
});

/** A job's first and last hours are for building; `type` is one of `useTypes`. */
export function phasesOf(job: Job): (Period & { type: (typeof useTypes)[number] })[] {
  const { StartDate, EndDate } = periodOf(job);
  // The first eleven characters are the date and its separator, so set-up ends at 13:00 on the
  // first day and dismantling starts at 17:00 on the last. A job from 8:00 to 18:30 on one day is
  // split at these two times.
  const opens = `${StartDate.slice(0, 11)}13:00:00`;
  const closes = `${EndDate.slice(0, 11)}17:00:00`;
  const [setUp, event, dismantling] = useTypes;
  // When a phase would be empty or run backwards, as for a job that is back by 16:00, the whole
  // time counts as the event.
  if (opens <= StartDate || closes >= EndDate || closes <= opens)
    return [{ StartDate, EndDate, type: event }];
  return [
    { StartDate, EndDate: opens, type: setUp },
    { StartDate: opens, EndDate: closes, type: event },
    { StartDate: closes, EndDate, type: dismantling },
  ];
}

export interface Booking extends Period {
  room: Room;
  job: Job;
  project: Project;
  /** 1 confirmed, 2 proposed, 3 cancelled. */
  state: number;
}

/**
 * Compares with the shared state objects by identity; any state other than quotation and cancelled
 * counts as confirmed.
 */
function stateOf({ ProjectState }: Project): number {
  if (ProjectState === projectStates.quotation) return 2;
  return ProjectState === projectStates.cancelled ? 3 : 1;
}

/** Each job gets a room of its site while one is free. Today the first room is taken and the second overbooked. */
export function bookingsOf({ jobs, projects }: Data): Booking[] {
  const today = { StartDate: day(0, '12:00'), EndDate: day(0, '13:00') };
  // The first three jobs that cover noon today take these in turn, so the second room gets two at
  // once although it has one part.
  const promised = [1, 2, 2].flatMap((id) => rooms.filter(({ IdRoom }) => IdRoom === id));
  const byRoom = new Map(rooms.map((room) => [room, [] as Booking[]]));
  for (const job of jobs.values()) {
    const project = projects.get(job.Project.IdProject);
    const period = periodOf(job);
    const ofSite = rooms.filter(({ IdStock }) => IdStock === job.Stock.IdStock);
    // Starts the search at a different room for each job to spread them out. At the first site
    // with its eight rooms, job 10 begins with the third one and wraps round after the last.
    const inTurn = ofSite.map((_, step) => ofSite[(job.IdJob + step) % ofSite.length] as Room);
    // A single overlapping booking makes a room taken, whatever its parts or the state of that
    // booking.
    const isFree = (room: Room) => !byRoom.get(room)?.some((booking) => overlap(booking, period));
    // A promised room is given without looking at the site or at other bookings. shift runs only
    // for jobs of today, so other jobs don't use up the promises.
    const room = (overlap(period, today) ? promised.shift() : undefined) ?? inTurn.find(isFree);
    // A job that finds no free room gets no booking, so there can be fewer bookings than jobs.
    if (room && project) byRoom.get(room)?.push({ ...period, room, job, project, state: stateOf(project) });
  }
  return [...byRoom.values()].flat().sort((one, other) => one.StartDate.localeCompare(other.StartDate));
}

/** The range in periods, each with the number of parts that the room has left in it. */
export function availabilityOf(
  room: Room,
  bookings: Booking[],
  range: Period,
): (Period & { free: number })[] {
  // Cancelled bookings hold nothing. Rooms are compared by identity, so the caller has to pass an
  // object from rooms.
  const holding = bookings.filter((booking) => booking.room === room && booking.state !== 3);
  const changes = holding.flatMap(({ StartDate, EndDate }) => [StartDate, EndDate]);
  const inside = changes.filter((moment) => moment > range.StartDate && moment < range.EndDate);
  // The number of free parts can change only at these moments. The set drops repeated ones, which
  // would give periods without length.
  const moments = [...new Set([range.StartDate, ...inside, range.EndDate])].sort();
  // For the Foyer with three parts, a range from 8:00 to 20:00 and a booking from 10:00 to 12:00
  // give three periods with 3, 2 and 3 free. An overbooked room goes below zero: one part and two
  // bookings give -1.
  return moments.slice(1).map((EndDate, index) => {
    const period = { StartDate: moments[index] as string, EndDate };
    return { ...period, free: room.parts - holding.filter((booking) => overlap(booking, period)).length };
  });
}
