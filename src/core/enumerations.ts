/** The numbers that client and server exchange, and the names that they have here. */

/** The server's tables: by their ids records and requests say what kind of object they mean. */
export const e_Table = {
  TableAddress: 1,
  TableItem: 2,
  TableProject: 3,
  TableJob: 4,
  TableDevice: 10,
  TableContact: 12,
  TableService: 16,
  TableResourceAllocation: 20,
  TableResourceState: 21,
  TableActivity: 34,
  TableWorkflowTrigger: 102,
  TableLead: 103,
  /** A delivery or pick-up that the Quindara app follows. */
  TableTrackedJob: 155,
} as const;

/** Kinds of transactions when a job is loaded or unloaded. */
export const e_TransactionType = {
  Barcode: 0,
  Load: 1,
  Unload: 2,
  CheckOut: 3,
  Checkin: 4,
  CreateWorkshop: 5,
  EditStockType2Job: 6,
  Print: 7,
  SetOperationHours: 8,
  AssignSerial2StockItem: 9,
  ReportError: 10,
  AdjustStockTypeInventory: 11,
  StockItemStockTransfer: 12,
  GetConflictInfo: 13,
  ProcessConflict: 14,
  AssignCaseContent: 15,
} as const;

export const e_TransactionStatus = {
  Ok: 0,
  ServerError: 1,
  Stop: 2,
  SelectGroup: 3,
  SubhireSourceExists: 4,
  StockItemBusy: 5,
  StockItemStockConflict: 6,
  NeedServiceLoad: 7,
  Overloaded: 8,
  ChildsMustBeScanned: 9,
  OperationHours: 10,
  NeedServiceUnload: 11,
  Finished: 12,
  Flightcase: 13,
  FlightcaseContent: 14,
  ConflictCreated: 15,
} as const;

export const e_GuiMessageType = {
  Information: 0,
  Warning: 1,
  Error: 2,
  Stop: 3,
  Question: 4,
  Conflict: 5,
} as const;

/** What the button of such a message does. */
export const e_GuiMessageOptionAction = {
  None: 0,
  Ok: 1,
  Cancel: 2,
  Yes: 3,
  No: 4,
  Ignore: 5,
  Accept: 6,
  Reverse: 7,
  LoadType: 8,
  Transfer: 9,
  Retry: 10,
} as const;

/** Options of finishing a load or unload, added together. */
export const e_ActivityFlagInfo = {
  None: 0,
  FastLoad: 1,
  /** The planned quantities become the loaded ones. */
  SetFactor2Loaded: 2,
  JobForMissingItems: 4,
  JobPartForMissingItems: 8,
  JobTransfer: 16,
  SellMissingItems: 32,
  EarlyReturnJob: 64,
  EarlyReturnJobPart: 128,
  MissingItemsStockTransfer: 256,
  /** A return job for items that lie in another stock. */
  JobForMissingItemsInStock: 512,
  /** Consumables too. */
  IncludeDrainStockType: 1024,
  /** The job's date becomes today. */
  SetDate: 2048,
} as const;

export const e_LoadTyp = {
  LoadJob: 1,
  UnloadJob: 2,
  UnloadProject: 3,
} as const;

/** What a scan does on the load screen. */
export const e_LoadGeneralModeState = {
  Default: 0,
  RecingEnabled: 1,
  RecingDisabled: 2,
  InfoEnabled: 3,
  InfoDisabled: 4,
  ServiceEnabled: 5,
  ServiceDisabled: 6,
} as const;

/** How a view that the server defines is drawn. */
export const e_ViewType = {
  Navigator: 0,
  NavigatorCustom: 1,
  StatisticTable: 2,
  StatisticDiagram: 3,
  HTML: 4,
  LLReport: 5,
  StatisticPivotTable: 6,
  TimeLine: 7,
  WebApp: 8,
  StatusItem: 9,
} as const;

export const e_RoomplanViewType = {
  Job: 1,
  Room: 2,
} as const;

/** Commands in the server's menus that the client carries out itself. */
export const supportedContextMenuCommands = ['ActivityEdit', 'JobEdit', 'MatEdit', 'ProjectEdit', 'open'];

/** Commands that only the desktop program carries out. */
export const zvOnlysupportedContextMenuCommands = ['PurchaseOrderEdit'];
