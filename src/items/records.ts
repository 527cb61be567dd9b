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
