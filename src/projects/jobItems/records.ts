import type { ItemDetails } from '../../items';

/** The answer of `Items/LineItemDetails/`: a line of a job, or what a new one would start with. */
export interface LineItemDetails {
  /** Missing in a free line. */
  StockType?: ItemDetails | null;
  IdStockType: number | null;
  IdJob: number;
  /** The line's id; above 0 once it is booked. */
  IdStockType2Job?: number | null;
  IdStockType2JobType: number;
  IdStockType2JobGroup: number | null;
  Group?: string | null;
  /** Of a free line. */
  Caption?: string | null;
  /** For a new line, a proposal. */
  Quantity: number | null;
  /** The days that are charged. */
  TimeFactor?: number | null;
  Price?: number | null;
  BasePrice?: number | null;
  /** Group and quantity, and a free line's name. */
  AllowEdit?: boolean;
  AllowTimeFactorEdit?: boolean;
  /** Where it is missing, the line has no price to show. */
  AllowPriceEdit?: boolean | null;
}

export interface GroupChoice {
  Id: number | null;
  Caption: string | null;
}

/** The answer of `Items/GetLineItemFormData/`. */
export interface LineItemFormData {
  GroupSelection?: GroupChoice[] | null;
}

/** The body of `Items/Book`. What comes from an input travels as its text. */
export interface ItemBooking {
  IdStockType2JobGroup: string | number | null;
  /** What is added to the line of this item and group; below 0 it is taken away. */
  Quantity: string | number;
  TimeFactor?: string;
  Price?: string;
  IdJob: number;
  IdStockType: number | null;
  IdStockType2JobType: number;
  /** Only where the line is deleted. */
  IdStockType2Job?: number | null;
}

/** The body of `Items/SaveLine`. */
export interface ItemLineUpdate {
  IdStockType2Job: number | null | undefined;
  TimeFactor?: number;
  Price?: number;
}

/** The body of `Items/SaveFreeLine`. Quantity and price are the new values, no difference. */
export interface FreeLineData {
  /** Only for a new line. */
  IdStockType2JobGroup?: string | null;
  Quantity: string | null;
  Caption: string | null | undefined;
  TimeFactor?: number | null | undefined;
  Price: number | null | undefined;
  IdStockType2Job?: number | null;
  IdJob: number;
  IdStockType2JobType: number;
}
