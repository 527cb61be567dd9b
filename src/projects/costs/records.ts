import type { AddressDetails } from '../../addresses';

/** One row of `FixedCosts/List2Job/`. */
export interface FixedCostListEntry {
  IdFixedCost: number;
  Caption?: string | null;
  // For a table, style "list":
  FixedCostType?: string | null;
  CustomerShare?: number | null;
  Cost?: number | null;
  Supplier?: string | null;
  // For a list, style "compact":
  PreCaption?: string | null;
  PostCaption?: string | null;
  IdT?: number;
}

/** The answer of `FixedCosts/Details/`. */
export interface FixedCost {
  IdFixedCost: number;
  IdJob: number;
  IdFixedCostType: number | null;
  FixedCostType: string | null;
  Caption: string | null;
  Cost: number | null;
  /** What is charged on to the customer. */
  CustomerShare: number | null;
  Supplier: AddressDetails | null;
  AllowEdit?: boolean;
}

export interface FixedCostType {
  IdFixedCostType: number;
  Caption: string;
}

/** The answer of `FixedCosts/GetFormData/`. */
export interface FixedCostFormData {
  FixedCostTypes?: FixedCostType[] | null;
}

/** The body of `FixedCosts/Save`. */
export interface FixedCostSaveRequest {
  IdFixedCostType: number | null;
  Caption: string | null;
  Cost: number | null;
  CustomerShare: number | null;
  /** Left out for a new one. */
  IdFixedCost?: number | undefined;
  IdJob: number;
  Supplier: { IdAddress: number } | null;
}

export type Amount = number | null | undefined;

/** The first entry of `Projects/Costplan/` and `Jobs/Costplan/`. */
export interface CostPlan {
  ItemIncome?: Amount;
  ItemExpensePlan?: Amount;
  ItemTotalManufacturingPrice?: Amount;
  StaffIncome?: Amount;
  StaffExpensePlan?: Amount;
  VehicleIncome?: Amount;
  VehicleExpensePlan?: Amount;
  GenResIncome?: Amount;
  GenResExpensePlan?: Amount;
  /** Of staff, vehicles and generic resources together. */
  ResourceIncome?: Amount;
  ResourceExpensePlan?: Amount;
  RoomIncome?: Amount;
  /** 10 stands for 10 %. */
  DiscountPercent?: number | null;
  DiscountValue?: Amount;
  /** The total after the discount, without tax. */
  RentalPriceSum?: Amount;
  /** Up to 6.3. */
  RentalPriceSumNoDiscount?: Amount;
  /** From 6.4. */
  CalcRentalPriceSum?: Amount;
  Tax?: Amount;
  IdVatType?: number | null;
  RentalPriceSumInc?: Amount;
  /** The percentage is fixed, so the discount's amount and the total follow from it. */
  FixRealAllowanceFactor?: boolean;
}
