/** The answer of `Items/Details/`: an item of the catalogue. Lengths and weight are in the user's units. */
export interface ItemDetails {
  IdStockType: number;
  Caption: string;
  Number: string;
  Category: string;
  Owner?: string;
  StorageLocation?: string;
  RentalInventory: number;
  Comment?: string;
  Weight: number;
  Width: number;
  Height: number;
  Depth: number;
  WidthNet?: number;
  HeightNet?: number;
  DepthNet?: number;
  /** In volt-amperes. */
  ApparentPower: number;
  /** In watts. */
  RealPower: number;
  Condition?: number;
  /** Takes the place of the user's right for this item. */
  AllowAvailabilityView?: boolean;
  AllowDocumentUpload?: boolean;
}

/** The answer of `Devices/Details/`: one physical unit of an item. */
export interface DeviceDetails {
  IdStockItem: number;
  Serialnumber: string;
  Inventorynumber: string;
  /** Its running number within the item. */
  Sequence: number;
  ActualUsageDays: number;
  /** Spelled so by the server. */
  ActualOperatingHouers: number;
  StockType: { IdStockType: number };
}

/** One row of `Items/List/` in the style "Tree": an item in its category, or without an id a category alone. */
export interface ItemTreeRow {
  IdStockTypeCategoryParent: number;
  CategoryParent?: string | null;
  IdStockTypeCategory: number;
  /** Its levels are separated by a backslash. */
  Category: string | null;
  IdStockType?: number | null;
  Caption?: string | null;
}

/** One row of `Items/ReferenceList/`: what goes with an item. */
export interface ReferenceItem {
  Caption: string | null;
  Quantity: number;
}

/** One day of `Items/Avail/`. Asked for all sites it has one more field for each, named after the site. */
export interface ItemAvailabilityRow {
  CalcDay: string | null;
  /** How many are free. */
  Inventory: number;
  [site: string]: string | number | null;
}

/** One row of `Items/Location/`. */
export interface ItemLocation {
  Stock: string | null;
  StorageLocation: string | null;
}

/** One row of `Items/BillOfItems/`: a line of a job, or without `IdST2J` a group that has none. */
export interface BillOfItemsRow {
  Group: string | null;
  /** The group's id. */
  IdST2JG?: number | null;
  Category?: string | null;
  /** The line's id. */
  IdST2J?: number | null;
  /** The line's type: 1 and 12 book an item, 3 is a free line. */
  IdST2JT?: number;
  Qty?: number;
  Caption?: string | null;
  Days?: number;
  BasePrice?: number | null;
  /** In percent. */
  Discount?: number;
  Price?: number;
  Total?: number;
}

/** The answer of `Services/GetFormData/`: the choices of a workshop activity. */
export interface ServiceFormData {
  StockTypeServiceTypeSelection?: { IdStockTypeServiceType: number; Caption: string }[] | null;
  StockTypeDamagedCauseSelection?: { IdStockTypeDamagedCause: number; Caption: string }[] | null;
}

/** The body of `Services/Save`: a workshop activity for so many of an item, or for one device. */
export interface ServiceData {
  IdStockTypeServiceType: number | null;
  IdStockTypeDamagedCause: number | null;
  Caption: string;
  Description: string;
  /** Not for a device. */
  Quantity?: number | null;
  IdStockType: number;
  IdStockItem?: number;
  /** The job that is being loaded or unloaded. */
  IdJobSource?: number;
}
