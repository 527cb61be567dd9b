/** The answer of `Common/BarcodeSearch` and `Common/BarcodeScan`; null where no code was recognised. */
export interface BarcodeSearchResult {
  eTable: number;
  /** From 6.2: 0 where no object carries the code, which is then the caption. */
  Id: number;
  Caption: string | null;
  Additional?: { IdProject?: number | null; IdStockType?: number | null } | null;
}

/** A row of `Load/Dashboard`. */
export interface LoadDashboardEntry {
  Time: string | null;
  /** "Out" for a load, "In" for an unload. */
  Action: string | null;
  Caption: string | null;
  IdJob: number;
}

/** A row of `Load/SelectJob` and `Load/SelectProject`. */
export interface LoadSelectEntry {
  Id: number;
  Caption: string | null;
}

/** The answer of `Load/Allow`. */
export interface Admission {
  Success: boolean;
  Message?: string | null;
}

/** A row of `Load/List`. */
export interface LoadListRow {
  /** 0 for a heading. */
  Type: number;
  Quantity: number | null;
  Processed: number | null;
  Caption: string | null;
}

export interface GuiMessageOption {
  Caption: string | null;
  /** An `e_GuiMessageOptionAction`. */
  Action: number;
  ButtonIconClass?: string | null;
}

export interface GuiMessage {
  Message: string | null;
  eMessageType?: number | null;
  Options: GuiMessageOption[] | null;
}

/** One job travels as the text of the location, the jobs of a project as numbers. */
export type JobId = string | number;

/** The body of `Load/Process`. The server has defaults of its own for what is left out. */
export interface LoadTransaction {
  eTransactionType?: number;
  /** Missing at first; later the status that the request answers. */
  eTransactionStatus?: number;
  Barcode?: string | null;
  Quantity?: number;
  IdJobs?: readonly JobId[];
  /** The open transport container. */
  IdStockItem2JobCase?: number;
  IdStockType?: number;
  IdStockItem?: number | null;
  IdStockType2Job?: number;
  IdStockItem2Job?: number;
  IdStockType2JobParent?: number;
  IdStockItem2JobParent?: number;
  /** Spelled so by the server. */
  IdStocktype2JobGroup?: number;
  eActivityFlag?: number;
  Additional?: number | string | null;
  TimeStamp?: Date | string;
  IsRealTime?: boolean;
}

/** The answer of `Load/Process`, which goes back whole when its question is answered. */
export interface LoadTransactionResponse extends LoadTransaction {
  eTransactionStatus: number;
  Message?: GuiMessage | null;
  /** What a code names that is not booked, such as a job. */
  IdObject?: number;
  IdTable?: number;
  ResProcessed?: number | null;
  ResQuantity?: number | null;
  StockTypeCaption?: string | null;
  StockItemCaption?: string | null;
}

/** The answer of `Load/GetFinishDialogFormData`. */
export interface FinishDialogFormData {
  Caption: string | null;
  CheckBoxCaption: string | null;
  /** Each value is an `e_ActivityFlagInfo`. */
  Options: { Value: number; Caption: string | null }[] | null;
  OptionsEnabled: boolean;
  SetCheckInDateVisible: boolean;
  SetCheckInDateEnabled: boolean;
  IncludeDrainsVisible: boolean;
  IncludeDrainsEnabled: boolean;
  MinDate: string | null;
}

/** How the other three `Load/Get…FormData` answer. */
export interface RowsFormData<Row> {
  List: Row[] | null;
}

export interface ContainerContentRow {
  Quantity: number;
  Barcode: string | null;
  Caption: string | null;
  IdStockType: number;
  IdStockItem: number | null;
}

export interface SelectGroupRow {
  IdStockType2JobGroup: number;
  Caption: string | null;
}

/** A linked item, or a device that was counted for one. */
export interface ScanChildRow {
  IdStockType2Job: number;
  IdStockType: number;
  /** 0 in the row of an item. */
  IdStockItem: number;
  MainOrder: number;
  /** How many are needed; a counted device has none. */
  Quantity: number | null;
  Processed: number;
  Caption: string | null;
  /** How many of the processed ones are devices. */
  CountItems: number;
}

/** What the manual pick reads of `Items/List`. */
export interface ItemListEntry {
  IdStockType: number;
  Caption: string | null;
}

/** A row of `Items/DeviceList`. */
export interface DeviceListEntry {
  IdStockItem: number;
  Caption: string | null;
}
