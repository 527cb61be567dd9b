/** One bar of a timeline. Its children follow it in the list. */
export interface MultiTimelineEntry {
  IdObject: number;
  IdTable: number;
  IdJob?: number | null | undefined;
  /** Counts downwards: an entry belongs to the last one of a higher level before it. */
  Level: number;
  /** A date, the server's text for one, or milliseconds. */
  StartDate: Date | string | number;
  /** The first moment after the entry. */
  EndDate: Date | string | number;
  /** As CSS reads it, or a number of the server. */
  Color: string | number;
  Caption?: string;
  Tooltip?: string | null | undefined;
  BoldStyle?: boolean;

  /** Shares its row with its children only, and has a band in the side column. */
  EntireRow?: boolean;
  /** The text of that band. */
  EntireRowCaption?: string;
  SidebarColor?: string;
  /** Has a band without being `EntireRow`. */
  ShowInSidebar?: boolean;
  /** False: its children stand in its own row. */
  RowNeedSpace?: boolean;

  /** Goes on after the range, although `EndDate` does not say so. */
  RightDateOverflow?: boolean;
  /** No mark where it is cut. */
  HideOverflowIcon?: boolean;
  /** A frame reaches from its bar around its children. */
  EmbraceChilds?: boolean;
  HideEmbraceBackground?: boolean;
  /** Drawn a little smaller, inside its parent. */
  HasEmbracingParent?: boolean;
  /** Pixels that stay free at its right end. */
  AdditionalGapRight?: number;
  /** So many rows from its own on lie on this colour. */
  AdditionalMultiLine?: { LineCount: number; Color: string };
}
