/** The answer of `Rooms/GetCalendarFormData/`. */
export interface RoomCalendarFormData {
  /** The site to show while none is chosen. */
  IdStockDefault?: number | null;
  StockSelection?: { IdStock: number; Caption: string }[] | null;
  RoomGroupSelection?: { IdRoomGroup: number; Caption: string }[] | null;
  RoomSelection?: { IdRoom: number; Caption: string }[] | null;
  RoomUseTypeSelection?: { IdRoomUseType: number; Caption: string }[] | null;
}

/** One element of `Rooms/Calendar/`. It belongs to the last one of a higher kind before it. */
export interface RoomCalendarEntry {
  Id: number;
  IdT: number;
  /** May have several lines. That of an availability is the count left free. */
  Caption?: string | null;
  Color?: string | null;
  StartDate?: string | null;
  EndDate?: string | null;
}

/** One element of `Obus/Calendar/`. */
export interface ObuCalendarEntry extends RoomCalendarEntry {
  /** Of an appointment. */
  IdJob?: number | null;
}

export const roomKinds = { room: 73, availability: 74, booking: 76, use: 77 } as const;

export const obuKinds = { group: 14, calendar: 27, appointment: 9, job: 4, jobEntry: 8 } as const;
