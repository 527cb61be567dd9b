import type { CRMExtension, OptionalText } from '../addresses';

/** One entry of `…/TimeLine/`, which has the latest first. */
export interface AddressTimelineEntry {
  Id: number;
  IdT: number;
  /** The caption. */
  cap?: OptionalText;
  /** The date, of which only the day counts. */
  dat?: OptionalText;
  /** The colour. */
  col?: OptionalText;
  /** The name of a file in `img/timeline/`. */
  icon?: OptionalText;
}

/** One row of `…/ActivityList/`. Not every one is an activity. */
export interface AddressActivityEntry {
  Id: number;
  IdT: number;
  Caption?: OptionalText;
  // For a table, the style "List":
  Type?: OptionalText;
  StartDate?: OptionalText;
  EndDate?: OptionalText;
  // For a list, the style "Compact":
  PreCaption?: OptionalText;
  PostCaption?: OptionalText;
  Color?: OptionalText;
}

/** The answer of `…/CRMDetails/`. From 6.5 the record itself has these fields, as its `CRMExtension`. */
export type CRMDetails = Omit<CRMExtension, 'IdCRMExtension' | 'ID'>;
