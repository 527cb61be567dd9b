/** Any member may be missing or null. */
type Published<Members> = { [Name in keyof Members]?: Members[Name] | null };

/** The answer of `barcodeinfo/details/`: what the server publishes about an item or a device. */
export type BarcodeInfoDetails = Published<{
  LNG: number;
  GlobalizeCulture: string;
  /** Above 0 where something was found. */
  IdObject: number;
  Barcode: string;
  WeightUnit: string;
  LengthUnit: string;
  CurrencySymbol: string;
  StockType: BarcodeInfoStockType;
  StockItem: Published<{ Serialnumber: string; Sequence: number | string }>;
  TestResult: BarcodeInfoTestResult;
  Contact: string;
  /** The address of a picture. */
  Logo: string;
  /** HTML. */
  Footer: string;
  Documents: BarcodeInfoDocument[];
}>;

type BarcodeInfoStockType = Published<{
  Caption: string;
  Comment: string;
  Weight: number;
  /** In cubic metres. */
  Volume: number;
  Width: number;
  Height: number;
  Depth: number;
  RentalPrice: number;
  SalesPrice: number;
  ApparentPower: number;
  RealPower: number;
}>;

export type Measure =
  | 'GroundWireResistance'
  | 'InsulationResistance'
  | 'VoltageInsulationResistance'
  | 'FrameLeakageCurrentCurrent'
  | 'SubLeakage'
  | 'GroundWireResidualCurrent';

/** A device's electrical safety test. */
type BarcodeInfoTestResult = Published<
  Record<Measure | `${Measure}Limit`, number> & {
    /** Above 0 where there is a test. */
    ID: number;
    TestDay: string;
    ProtectionClass: string;
    TestType: string;
    TestPass: boolean;
    TestResult: string;
    Description: string;
    OpticalTest: string;
    ApparentPower: number;
    RealPower: number;
  }
>;

export type BarcodeInfoDocument = { Id: number } & Published<{
  IsImage: boolean;
  Caption: string;
  Filename: string;
  Description: string;
}>;
