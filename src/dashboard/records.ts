import type { AddressDetails } from '../addresses';

/** The answer of `Quindara/Details/`: a delivery or pick-up that the Quindara app follows. */
export interface QDRDetails {
  Number?: number | string | null;
  Caption?: string | null;
  /** 1 is a delivery, anything else a pick-up. */
  Type?: number | null;
  DateTime?: string | null;
  DateTimeLatest?: string | null;
  Comment?: string | null;
  PickupAddress?: AddressDetails | null;
  DeliveryAddress?: AddressDetails | null;
  Contact?: AddressDetails | null;
  // When each of the four stages was reached:
  ShareTime?: string | null;
  ReleaseTime?: string | null;
  RequestTime?: string | null;
  SendBackTime?: string | null;
  /** 0 or missing without a job. */
  IdJob?: number | null;
  /** The link that the app takes over. */
  Url?: string | null;
}
