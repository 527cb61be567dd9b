/*
 * Turns a scanned code into the record it stands for and answers the routes that need this. A code
 * is tried first as an inventory or item number; a signed-in search then falls back to a letter
 * with an id, while the public details page knows goods alone. The lookup and the naming of goods
 * are exported, so that loading and unloading read and write codes in the same way.
 */
import type { BarcodeInfoDetails } from '../../../src/barcodeinfo/records';
import { e_Table } from '../../../src/core/enumerations';
import type { BarcodeSearchResult } from '../../../src/scanning/records';
import type { Data } from '../../data';
import { basePriceOf } from '../../data/bills';
import { isPublished, tableIds } from '../../data/documents';
import type { Device, Item } from '../../data/items';
import { day } from '../../dates';
import { Failure, found, type Call, type Feature } from '../../feature';

/**
 * Without a device this means the item in general, counted by the piece; with one, `item` is the
 * device's own stock type.
 */
export interface Goods {
  item: Item;
  device: Device | null;
}

/** An item by its number, or a device by its inventory number. */
export function goodsOf(data: Data, code: string): Goods | undefined {
  // Devices come first, so an inventory number that equals some item's number gives the device.
  const device = [...data.devices.values()].find(({ Inventorynumber }) => Inventorynumber === code);
  if (device) return { item: found(data.items.get(device.StockType.IdStockType)), device };
  const item = [...data.items.values()].find(({ Number }) => Number === code);
  return item && { item, device: null };
}

export const captionOf = ({ item, device }: Goods): string =>
  device ? `${item.Caption} #${device.Sequence}` : item.Caption;

/**
 * The counterpart of `goodsOf`: a device is written as its inventory number, and the item's number
 * stands in where there is none.
 */
export const codeOf = ({ item, device }: Goods): string => device?.Inventorynumber ?? item.Number;

/** Whatever is no item or device has a letter and its id as its code. */
export function objectOf(data: Data, code: string): BarcodeSearchResult | undefined {
  const goods = goodsOf(data, code);
  if (goods) {
    const { IdStockType } = goods.item;
    // A device is named by its own table and id, but the id of its item still travels along in
    // `Additional`.
    const [eTable, Id] = goods.device
      ? [tableIds.stockitem, goods.device.IdStockItem]
      : [tableIds.stocktype, IdStockType];
    return { eTable, Id, Caption: captionOf(goods), Additional: { IdStockType } };
  }
  // `J12` gives the letter `J` and the id 12. Any other form, such as `j12` or `J12a`, leaves the
  // letter empty, and then no candidate matches below.
  const [, letter = '', digits] = /^([A-Z])(\d+)$/.exec(code) ?? [];
  const Id = Number(digits);
  // The id is looked up for all letters at once and one entry is picked afterwards. The lookups
  // use `?.`, so a record that doesn't exist leaves its caption undefined.
  const candidates: Partial<Record<string, [eTable: number, caption: string | null | undefined]>> = {
    A: [tableIds.address, data.addresses.get(Id)?.Company],
    J: [tableIds.job, data.jobs.get(Id)?.Caption],
    L: [e_Table.TableLead, data.leads.get(Id)?.Company],
    P: [tableIds.project, data.projects.get(Id)?.Caption],
    T: [e_Table.TableActivity, data.activities.get(Id)?.Caption],
    W: [e_Table.TableWorkflowTrigger, data.messages.has(Id) ? `Workflow ${Id}` : undefined],
  };
  const [eTable, Caption] = candidates[letter] ?? [];
  // A caption of null passes, since that record exists and merely has no name; undefined means an
  // unknown letter or id.
  if (eTable === undefined || Caption === undefined) return undefined;
  return { eTable, Id, Caption, Additional: letter === 'J' ? data.jobs.get(Id)?.Project : null };
}

/**
 * The text starts at 56 and is fitted to 238 units, so it ends at 294, within the width of 300
 * whatever font the browser takes.
 */
const logo = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 48" width="300" height="48">
  <path d="M4 42L24 6l20 36z" fill="#0b5cad"/>
  <text x="56" y="33" textLength="238" lengthAdjust="spacingAndGlyphs" font-family="sans-serif" font-size="21" font-weight="700" fill="#1c2c40">Dreiland Event Rental</text>
</svg>`;

/** Every fifth device has failed its last test. */
function testOf({ IdStockItem, Sequence }: Device, item: Item): BarcodeInfoDetails['TestResult'] {
  // Sequence 5 or 10 leaves no remainder and fails. The other fields follow from this: a failed
  // test shows a ground wire resistance of 0.87 against a limit of 0.3.
  const TestPass = Sequence % 5 !== 0;
  return {
    ID: IdStockItem,
    TestDay: day(-20 - Sequence, '10:15'),
    ProtectionClass: 'I',
    TestType: 'Repeat test',
    TestPass,
    TestResult: TestPass ? 'Passed' : 'Failed',
    OpticalTest: 'No visible damage',
    Description: TestPass ? null : 'The protective conductor is loose in the plug.',
    ApparentPower: item.ApparentPower,
    RealPower: item.RealPower,
    GroundWireResistance: TestPass ? 0.12 : 0.87,
    GroundWireResistanceLimit: 0.3,
    InsulationResistance: 19.99,
    InsulationResistanceLimit: 1,
    VoltageInsulationResistance: 512,
    VoltageInsulationResistanceLimit: 500,
    FrameLeakageCurrentCurrent: 0,
    FrameLeakageCurrentCurrentLimit: 0.5,
    SubLeakage: 0.215,
    SubLeakageLimit: 3.5,
    GroundWireResidualCurrent: 0.18,
  };
}

function infoOf(data: Data, { item, device }: Goods): BarcodeInfoDetails {
  const { IdStockType, Caption, Comment, Weight, Width, Height, Depth, ApparentPower, RealPower } = item;
  // Lengths are in centimetres, so 100 × 50 × 40 divided by 1e6 gives a volume of 0.2 cubic
  // metres. A test result needs a device whose item has real power. Documents hang on the item,
  // also when a device was scanned, and must be published, as the route that sends them is open to
  // anybody.
  return {
    IdObject: device?.IdStockItem ?? IdStockType,
    Barcode: codeOf({ item, device }),
    WeightUnit: 'kg',
    LengthUnit: 'cm',
    CurrencySymbol: '€',
    Logo: '/barcodeinfo/logo.svg',
    StockType: {
      Caption,
      Comment,
      Weight,
      Width,
      Height,
      Depth,
      ApparentPower,
      RealPower,
      Volume: (Width * Height * Depth) / 1e6,
      RentalPrice: basePriceOf(item),
      SalesPrice: 0,
    },
    StockItem: device && { Serialnumber: device.Serialnumber, Sequence: device.Sequence },
    TestResult: device && RealPower > 0 ? testOf(device, item) : null,
    Contact: 'Dreiland Event Rental\r\nAm Güterbahnhof 4\r\nRebstetten',
    Footer: '<p>Found this? Please <a href="mailto:lager@dreiland.example">write to us</a>.</p>',
    Documents: [...data.documents.values()]
      .filter((document) => isPublished(document) && document.object === IdStockType)
      .map(({ Id, IsImage, Caption, Filename, Description }) => ({
        Id,
        IsImage,
        Caption,
        Filename,
        Description,
      })),
  };
}

/** What a code names, for those who are signed in and for anybody. */
export const barcodes: Feature = ({ get, post, data }) => {
  // A code that names nothing is handed back as its own caption under table 0 from 6.2 on; before
  // that, and for an empty code, the answer is null.
  const search = (code: string, { since }: Call): BarcodeSearchResult | null =>
    objectOf(data, code) ?? (code && since('6.2') ? { eTable: 0, Id: 0, Caption: code } : null);

  get(
    'Common/BarcodeSearch/:code?',
    (call) => {
      // The server's routing has decoded everything but the characters that have a meaning in an address.
      const inPath = call.path['code']?.replace(/%(2[346BCF]|3[ABDF]|40)/gi, decodeURIComponent);
      // From 6.6 on the code comes as `id` in the query, before that in the path, where leftovers
      // such as `%2F` still have to become `/`.
      return search((call.since('6.6') ? call.query.get('id') : inPath) ?? '', call);
    },
    ['AllowBarcodeScan', 'AllowLoadUnload'],
  );

  // In place of the picture it reads the file's name, such as `J1.png`.
  post<FormData>(
    'Common/BarcodeScan',
    ({ body }) => {
      const file = body.get('file');
      // A text field of the same name is refused as well, not just a missing one.
      if (!(file instanceof File)) throw new Failure(400, 'The file is missing.');
      return objectOf(data, file.name.replace(/\.\w+$/, '')) ?? null;
    },
    'AllowBarcodeScan',
  );

  get(
    'barcodeinfo/details',
    ({ query }): BarcodeInfoDetails => {
      // Without `lng` this is 1, which picks `en-GB` from the list below; 0 is German and 2 is
      // French.
      const LNG = Number(query.get('lng') ?? 1);
      const goods = goodsOf(data, query.get('barcode') ?? '');
      // An unknown barcode is no error: the page gets its language and an `IdObject` of 0.
      return {
        LNG,
        GlobalizeCulture: ['de', 'en-GB', 'fr'][LNG],
        ...(goods ? infoOf(data, goods) : { IdObject: 0 }),
      };
    },
    'anybody',
    '6.6',
  );

  get(
    '/barcodeinfo/logo.svg',
    () => new Response(logo, { headers: { 'Content-Type': 'image/svg+xml' } }),
    'anybody',
    '6.6',
  );
};
