/*
 * Answers the two routes behind the room calendar: one fills the selection lists of its form, the
 * other gives the entries to draw. Both take the site and the group from the query and narrow the
 * rooms through the same helpers, so form and calendar agree on which rooms are meant. The entries
 * are worked out for each request from the bookings, the availability and the phases that touch
 * the asked range.
 */
import { roomKinds, type RoomCalendarEntry, type RoomCalendarFormData } from '../../src/roomplan/records';
import { stocks, type Job } from '../data/projects';
import {
  availabilityOf,
  bookingsOf,
  overlap,
  periodOf,
  phasesOf,
  roomGroups,
  rooms,
  useTypes,
  type Period,
} from '../data/rooms';
import { received } from '../dates';
import type { Feature } from '../feature';
import { numbered } from '../texts';

export const rangeOf = (query: URLSearchParams): Period => ({
  StartDate: String(received(query.get('startdate'))),
  EndDate: String(received(query.get('enddate'))),
});

/** The site that is asked for, else that of the room, else the first. */
function siteOf(query: URLSearchParams): number {
  const room = rooms.find(({ IdRoom }) => IdRoom === Number(query.get('idroom')));
  // A missing or unreadable number becomes 0 or NaN, and `||` lets both fall through to the room's
  // site.
  return Number(query.get('idstock')) || (room?.IdStock ?? 1);
}

const groupsOf = (site: number) => roomGroups.filter(({ IdStock }) => IdStock === site);

/** A group of another site narrows nothing. */
function roomsOf(query: URLSearchParams) {
  const site = siteOf(query);
  const group = groupsOf(site).find(({ IdRoomGroup }) => IdRoomGroup === Number(query.get('idroomgroup')));
  return rooms.filter((room) => room.IdStock === site && (!group || room.IdRoomGroup === group.IdRoomGroup));
}

export const roomplan: Feature = ({ get, data }) => {
  // A room's caption loses its second line here, so `Hall\nGround floor` is offered as `Hall`,
  // while the calendar below keeps both lines.
  get(
    'Rooms/GetCalendarFormData',
    ({ query, since }): RoomCalendarFormData => ({
      IdStockDefault: siteOf(query),
      StockSelection: stocks,
      RoomGroupSelection: groupsOf(siteOf(query)),
      RoomSelection: roomsOf(query).map(({ IdRoom, Caption }) => ({
        IdRoom,
        Caption: Caption.replace(/\n.*/, ''),
      })),
      ...(since('6.7') && { RoomUseTypeSelection: [...useTypes] }),
    }),
    'AllowRoomplanView',
    '6.5',
  );

  get(
    'Rooms/Calendar',
    ({ query }): RoomCalendarEntry[] => {
      const range = rangeOf(query);
      const idRoom = Number(query.get('idroom'));
      const states = query.getAll('idjobstates[]').map(Number);
      // An empty list of use types means all of them, whereas an empty list of job states above
      // lets no booking through, and so no room use either.
      const types = query.getAll('idroomusetypes[]').map(Number);
      // Filtered by range alone: the availability below counts bookings of every state, also those
      // whose state isn't asked for.
      const bookings = bookingsOf(data).filter((booking) => overlap(booking, range));
      const usesOf = (job: Job) =>
        phasesOf(job)
          .filter(
            ({ type }) =>
              query.get('showroomuse') === 'true' && (!types.length || types.includes(type.IdRoomUseType)),
          )
          .map(({ type: { Caption, Color }, ...period }) => ({
            Id: job.IdJob,
            IdT: roomKinds.use,
            Caption,
            Color,
            ...period,
          }));
      // The order matters to whoever draws it: the room across the whole range, its availability,
      // then each booking followed directly by its uses.
      return roomsOf(query)
        .filter(({ IdRoom }) => !idRoom || IdRoom === idRoom)
        .flatMap((room) => [
          { Id: room.IdRoom, IdT: roomKinds.room, Caption: room.Caption, ...range },
          ...availabilityOf(room, bookings, range).map(({ free, ...period }) => ({
            Id: room.IdRoom,
            IdT: roomKinds.availability,
            Caption: String(free),
            ...period,
          })),
          ...bookings
            .filter((booking) => booking.room === room && states.includes(booking.state))
            .flatMap(({ job, project }) => [
              {
                Id: job.IdJob,
                IdT: roomKinds.booking,
                Caption: `${project.Caption}\n${numbered(job)}`,
                Color: job.Category ? project.ProjectState.Color : null,
                ...periodOf(job),
              },
              ...usesOf(job),
            ]),
        ]);
    },
    'AllowRoomplanView',
    '6.5',
  );
};
