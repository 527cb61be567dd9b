/** What the page says of an answer, as rows of label and value. A row without a value is left out. */
import type { Labels } from './labels';
import type { BarcodeInfoDetails, Measure } from './records';

export interface Row {
  label: string;
  value: string;
  /** The server's verdict, where the row has one. */
  isPassed?: boolean | undefined;
}

/**
 * False, null and undefined leave the row out. An empty string is a value and keeps it.
 */
type Candidate = [label: string, value: string | false | null | undefined];

const absent = '–';

/**
 * Tests for a string rather than for truth, so a row with an empty value stays. Callers write `||
 * null` where an empty text should drop the row, and `?? ''` where the row should stay.
 */
const rowsOf = (...candidates: Candidate[]): Row[] =>
  candidates.flatMap(([label, value]) => (typeof value === 'string' ? { label, value } : []));

function localeOf({ GlobalizeCulture }: BarcodeInfoDetails): string {
  try {
    // A missing or empty name counts as `en`. For a well-formed name that the browser doesn't
    // support the list is empty, and `en` applies again. A malformed name throws a RangeError.
    return Intl.NumberFormat.supportedLocalesOf(GlobalizeCulture || 'en')[0] ?? 'en';
  } catch {
    return 'en'; // not a well-formed name
  }
}

/**
 * Three ways to write a number in the culture of the answer. For a missing one, `number` gives a
 * dash and `present` gives false, which drops the row. `positive` also drops 0: in German,
 * `present(0, 'kg')` is `0,00 kg`, while `positive(0, 'W')` is false.
 */
function writersOf(details: BarcodeInfoDetails) {
  // At least two decimals, and by the default of `Intl` at most three.
  const format = new Intl.NumberFormat(localeOf(details), { minimumFractionDigits: 2 });
  const number = (value: number | null | undefined) => (value == null ? absent : format.format(value));
  const present = (value: number | null | undefined, unit: string | null | undefined) =>
    value != null && `${number(value)} ${unit ?? ''}`.trim();
  const positive: typeof present = (value, unit) => (value ?? 0) > 0 && present(value, unit);
  return { number, present, positive };
}

/**
 * The first row is the barcode. If the record has three members or fewer, the server has published only the name, and
 * there are no rows.
 */
export function stockTypeRows(details: BarcodeInfoDetails, labels: Labels): Row[] {
  const { StockType: item, WeightUnit, LengthUnit, CurrencySymbol } = details;
  // Counts the names of the members, so one that is null counts too.
  if (!item || Object.keys(item).length <= 3) return [];
  const { number, present, positive } = writersOf(details);
  // A size needs the width and at least one of the other two. The one that is missing is written
  // as a dash, as in `1.200,50 / – / 3,00`.
  const hasSize = item.Width != null && (item.Height ?? item.Depth) != null;
  const size = [item.Width, item.Height, item.Depth].map(number).join(' / ');
  // A weight or volume of 0 is shown as a measure, whereas a price or power of 0 is left out like
  // a missing one.
  return rowsOf(
    [labels.labelBarcode, details.Barcode ?? ''],
    [labels.labelComment, item.Comment || null],
    [labels.labelWeight, present(item.Weight, WeightUnit)],
    [labels.labelVolume, present(item.Volume, 'm³')],
    [labels.labelWidthHeightDepth, hasSize && `${size} ${LengthUnit ?? ''}`.trim()],
    [labels.labelRentalPrice, positive(item.RentalPrice, CurrencySymbol)],
    [labels.labelSalesPrice, positive(item.SalesPrice, CurrencySymbol)],
    [labels.labelApparentPower, positive(item.ApparentPower, 'VA')],
    [labels.labelRealPower, positive(item.RealPower, 'W')],
  );
}

export function stockItemRows({ StockItem: device }: BarcodeInfoDetails, labels: Labels): Row[] {
  if (!device) return [];
  // Both rows stay when their value is missing, with an empty text instead of `undefined`.
  return rowsOf(
    [labels.labelSerialnumber, device.Serialnumber ?? ''],
    [labels.labelSequence, String(device.Sequence ?? '')],
  );
}

/** Shows the time as it is written, even if the text ends in a time zone. */
function writeDay(text: string | null | undefined, locale: string): string {
  // Cuts off whatever follows the seconds. Without a zone the text is read as local time, so
  // `2026-03-02T09:05:00Z` shows as 09:05 and is not shifted. A text of another form goes to
  // `Date` whole, and an empty one gives an invalid date and thus the dash.
  const day = new Date(/\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d/.exec(text ?? '')?.[0] ?? text ?? '');
  if (isNaN(day.getTime())) return absent;
  const date = day.toLocaleDateString(locale, { dateStyle: 'short' });
  return `${date} ${day.toLocaleTimeString(locale, { timeStyle: 'short' })}`;
}

export function testRows(details: BarcodeInfoDetails, labels: Labels): Row[] {
  const test = details.TestResult;
  // An `ID` that is missing or 0 means there is no test to show.
  if (!test || (test.ID ?? 0) <= 0) return [];
  const { present, positive } = writersOf(details);
  // Writes a measure with its limit, which is found under the same name plus `Limit`: 20 and 1
  // with `>` give `20.00 MOhm ( > 1.00 MOhm)`. A limit of 0 is dropped and the value stands alone.
  // Without a value the result is false, whatever the limit, and `rowsOf` omits the row.
  const measured = (measure: Measure, sign: '<' | '>', unit: string) => {
    const [value, limit] = [present(test[measure], unit), positive(test[`${measure}Limit`], unit)];
    return value && limit ? `${value} ( ${sign} ${limit})` : value;
  };
  // Stays undefined without a verdict, so that a missing one is not taken for a failed test.
  const isPassed = test.TestPass == null ? undefined : test.TestPass === true;
  // The first four rows bypass `rowsOf` and so are there even when empty. The verdict goes with
  // the result's row alone.
  return [
    { label: labels.labelTPDate, value: writeDay(test.TestDay, localeOf(details)) },
    { label: labels.labelTPProtectionCategory, value: test.ProtectionClass ?? '' },
    { label: labels.labelTPTestType, value: test.TestType ?? '' },
    { label: labels.labelTestProcess, value: test.TestResult ?? '', isPassed },
    ...rowsOf(
      [labels.labelTPComment, test.Description || null],
      [labels.labelTPOpticalResult, test.OpticalTest || null],
      [`${labels.labelApparentPower} (S)`, present(test.ApparentPower, 'VA')],
      [`${labels.labelRealPower} (P)`, present(test.RealPower, 'W')],
      [`${labels.labelTPProtectiveConductorRes} (RSL)`, measured('GroundWireResistance', '<', 'Ohm')],
      [`${labels.labelTPInsulationRes} (RISO)`, measured('InsulationResistance', '>', 'MOhm')],
      [`${labels.labelTPFlash} (UISO)`, measured('VoltageInsulationResistance', '>', 'V')],
      [`${labels.labelTPHousingLeak} (IB)`, measured('FrameLeakageCurrentCurrent', '<', 'mA')],
      [`${labels.labelTPEquivalentLeak} (IEA)`, measured('SubLeakage', '<', 'mA')],
      [`${labels.labelTPLeakage} (delta I)`, measured('GroundWireResidualCurrent', '<', 'mA')],
    ),
  ];
}
