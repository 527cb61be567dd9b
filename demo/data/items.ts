/*
 * Turns a fixed catalogue into two linked tables, one of items and one of the single devices
 * behind them. makeItems walks the catalogue once for each series, makes an item from each row
 * and, where the stock is small enough, one device for each piece. A device points back to its
 * item through StockType.IdStockType, so the item has to be added first to get its id. Random
 * details come from the generator that is passed in, which makes the order of the rows and draws
 * part of the result.
 */
import type { DeviceDetails, ItemDetails } from '../../src/items/records';
import type { Random } from './random';
import { Table, type Stored } from './table';

/**
 * Both levels of an item's place in the catalogue: the outer key as parent and the inner key, with
 * its full path, as category.
 */
interface ItemCategory {
  /**
   * Position of the outer key in the catalogue, counted from 1, so moving a group there changes
   * it.
   */
  IdStockTypeCategoryParent: number;
  CategoryParent: string;
  IdStockTypeCategory: number;
  /** Its levels are separated by a backslash. */
  Category: string;
}

/**
 * The nested category keeps the full path, while the item's own Category text holds only the last
 * level of it.
 */
export type Item = Stored<ItemDetails> & { category: ItemCategory };
export type Device = Stored<DeviceDetails>;

/**
 * The labels are for reading only and the positions count: width, height and depth could change
 * places without a type error. Leaving out watts means that the item draws no power.
 */
type Measures = [
  caption: string,
  inventory: number,
  weight: number,
  width: number,
  height: number,
  depth: number,
  watts?: number,
];

/** The catalogue: kilograms, centimetres and watts. What has no serial numbers is counted only. */
const catalogue: Record<string, Record<string, Measures[]>> = {
  Sound: {
    'Loudspeakers\\Point source': [
      ['Aurel 8 loudspeaker', 32, 9.5, 26, 42, 26, 250],
      ['Aurel 12 loudspeaker', 48, 21, 36, 58, 35, 500],
      ['Aurel 15 loudspeaker', 24, 29, 44, 71, 41, 700],
    ],
    'Loudspeakers\\Line array': [
      ['Kolon 6 array element', 24, 14.5, 52, 18, 32, 400],
      ['Kolon 10 array element', 48, 38, 94, 29, 46, 900],
      ['Kolon flying frame', 8, 31, 94, 12, 60],
    ],
    'Loudspeakers\\Subwoofer': [
      ['Aurel sub 15', 24, 36, 46, 57, 60, 800],
      ['Kolon sub 2x18', 16, 88, 110, 56, 80, 2000],
    ],
    Microphones: [
      ['Handheld microphone S7', 60, 0.3, 5, 18, 5],
      ['Instrument microphone I5', 40, 0.3, 4, 16, 4],
      ['Headset microphone, beige', 24, 0.1, 12, 4, 14],
      ['Wireless receiver, 2 channels', 16, 2.4, 48, 4.4, 28, 20],
      ['Wireless handheld transmitter', 32, 0.4, 5, 26, 5],
      ['Wireless bodypack transmitter', 28, 0.2, 7, 10, 3],
    ],
    'Mixing desks': [
      ['Digital desk Vela 16', 8, 12, 48, 20, 56, 120],
      ['Digital desk Vela 32', 6, 26, 82, 24, 62, 180],
      ['Stage box 32 in 16 out', 8, 9, 48, 18, 30, 90],
    ],
  },
  Light: {
    'Moving lights\\Spot': [
      ['Lumo Spot 250', 36, 17.5, 33, 56, 30, 380],
      ['Lumo Spot 700 profile', 24, 34, 42, 76, 32, 1050],
    ],
    'Moving lights\\Wash': [
      ['Lumo Wash 19', 48, 12.8, 34, 42, 24, 420],
      ['Lumo Bar 10 tilt', 24, 16.2, 100, 26, 18, 480],
    ],
    'Conventional lights': [
      ['LED PAR 18, warm white', 96, 4.2, 26, 34, 24, 150],
      ['Battery uplight, set of 6', 20, 24, 58, 40, 42, 90],
      ['Profile spot 25-50 degrees', 32, 8.4, 32, 60, 30, 750],
    ],
    Control: [
      ['Light desk Arcus 4', 4, 18, 74, 18, 55, 160],
      ['DMX splitter, 8 outputs', 12, 2.1, 48, 4.4, 18, 15],
      ['Haze machine', 10, 11, 30, 32, 48, 1500],
    ],
  },
  Video: {
    Projectors: [
      ['Projector 8,000 lumens', 10, 18, 50, 22, 52, 720],
      ['Projector 20,000 lumens', 4, 48, 60, 32, 72, 1900],
    ],
    Screens: [
      ['Display 55 inches', 16, 19, 124, 72, 6, 180],
      ['Display 86 inches', 8, 52, 193, 111, 8, 420],
      ['Truss screen 400 x 225', 6, 38, 410, 235, 12],
      ['LED wall tile 50 x 50', 120, 7.6, 50, 50, 8, 160],
    ],
    Cameras: [
      ['Camera with remote head', 8, 2.6, 16, 18, 17, 30],
      ['Video switcher, 8 inputs', 4, 6.2, 44, 13, 38, 90],
    ],
  },
  'Stage and rigging': {
    Stage: [
      ['Stage deck 2 x 1 m', 140, 33, 200, 9, 100],
      ['Stage leg 40 cm', 600, 1.2, 5, 40, 5],
      ['Stage leg 80 cm', 400, 2.2, 5, 80, 5],
      ['Stage stairs, adjustable', 12, 24, 90, 30, 80],
      ['Lectern, acrylic', 6, 17, 55, 118, 45],
    ],
    Truss: [
      ['Truss 29 cm, 2 m', 120, 12, 200, 29, 29],
      ['Truss 29 cm, 3 m', 90, 18, 300, 29, 29],
      ['Truss corner, 3-way', 40, 9, 50, 50, 50],
      ['Base plate 80 x 80', 36, 28, 80, 1, 80],
    ],
    'Truss\\Hoists': [
      ['Chain hoist 250 kg', 20, 24, 26, 40, 22, 400],
      ['Chain hoist 1,000 kg', 24, 58, 34, 56, 30, 1500],
      ['Hoist controller, 8 channels', 4, 22, 48, 27, 40, 50],
    ],
  },
  'Power and cables': {
    Distribution: [
      ['Power distributor 63 A', 12, 28, 50, 40, 38],
      ['Power distributor 32 A', 24, 14, 40, 30, 30],
      ['Generator 40 kVA', 3, 980, 230, 135, 95],
    ],
    Cables: [
      ['Power cable 32 A, 25 m', 60, 16, 40, 20, 40],
      ['Extension 16 A, 10 m', 220, 1.6, 25, 8, 25],
      ['XLR cable 10 m', 400, 0.6, 20, 4, 20],
      ['Network cable on drum, 50 m', 40, 5.4, 30, 32, 20],
      ['Cable ramp, 5 channels', 150, 16, 90, 5, 50],
    ],
  },
  Furniture: {
    Tables: [
      ['Bar table, white cover', 80, 9, 80, 110, 80],
      ['Banquet table, round 180', 60, 24, 180, 74, 180],
    ],
    Seats: [
      ['Conference chair, grey', 600, 5.4, 54, 83, 56],
      ['Lounge armchair', 40, 19, 78, 74, 76],
    ],
  },
};

/** What goes out with each piece, by the names of the items that need it. */
export const associatedItems: [names: RegExp, quantities: Record<string, number>][] = [
  [/^Aurel/, { 'XLR cable 10 m': 1, 'Extension 16 A, 10 m': 1 }],
  [/^Digital desk/, { 'Stage box 32 in 16 out': 1, 'Network cable on drum, 50 m': 2 }],
  [/^Stage deck/, { 'Stage leg 40 cm': 4 }],
  [/^Projector/, { 'Extension 16 A, 10 m': 1 }],
];

/**
 * Each draw moves the generator on, so a new row, another draw or a different order changes the
 * random values of all that follows, including what the caller makes later with the same
 * generator. A scale below 1 leaves both tables empty.
 */
export function makeItems(
  scale: number,
  random: Random,
): { items: Table<Item, 'IdStockType'>; devices: Table<Device, 'IdStockItem'> } {
  const items = new Table<Item, 'IdStockType'>('IdStockType');
  const devices = new Table<Device, 'IdStockItem'>('IdStockItem');
  // The first series keeps the plain captions, which are the exact names used as keys in
  // associatedItems. Later ones get a suffix, such as "XLR cable 10 m, series 2"; the patterns
  // there are tied to the start of a name only and match these too.
  for (let series = 1; series <= scale; series++) {
    // Restarts with each series, so a category has the same id in all of them. Within a series it
    // runs on across the parents: Sound takes 100 to 104 and Light begins at 105.
    let IdStockTypeCategory = 100;
    // The outer entries() adds the position, from 0, to each pair of name and categories.
    for (const [parent, [CategoryParent, categories]] of Object.entries(catalogue).entries()) {
      for (const [Category, rows] of Object.entries(categories)) {
        const category = {
          IdStockTypeCategoryParent: parent + 1,
          CategoryParent,
          IdStockTypeCategory: IdStockTypeCategory++,
          Category,
        };
        // Without watts both power figures and the operating hours below become 0.
        for (const [caption, inventory, Weight, Width, Height, Depth, watts = 0] of rows) {
          // The size is read before the item is added, so the last part of Number counts through
          // the whole table and not within the category: the first item is 100-001, the fourth, in
          // the next category, 101-004. Category takes the text after the last backslash, "Point
          // source" for the first rows. Hall numbers repeat after three parents. A loudspeaker of
          // 250 watts gets an ApparentPower of 275.
          const { IdStockType } = items.add({
            Caption: series > 1 ? `${caption}, series ${series}` : caption,
            Number: `${category.IdStockTypeCategory}-${String(items.size + 1).padStart(3, '0')}`,
            Category: Category.split('\\').at(-1) ?? '',
            category,
            Owner: random.next() < 0.9 ? 'Dreiland Event Rental' : 'Ganter Bühnentechnik GmbH',
            StorageLocation: `Hall ${(parent % 3) + 1}, shelf ${random.pick(['A', 'B', 'C', 'D'])}${random.between(1, 24)}`,
            RentalInventory: inventory,
            Comment: watts > 1000 ? 'Needs a power connection of its own.\nTwo people to lift.' : '',
            Weight,
            Width,
            Height,
            Depth,
            WidthNet: Width,
            HeightNet: Height,
            DepthNet: Depth,
            ApparentPower: Math.round(watts * 1.1),
            RealPower: watts,
            Condition: random.pick([0, 1, 1, 2, 3, 4]),
          });
          // Items with more than 48 pieces get no devices: the Aurel 12 with 48 gets 48 of them,
          // the handheld microphone with 60 none.
          for (let Sequence = 1; inventory <= 48 && Sequence <= inventory; Sequence++) {
            // Two digits are kept for the sequence, which is enough because it ends at 48, so
            // inventory numbers don't collide: piece 3 of item 7 is D000703. Serial numbers are
            // drawn at random and nothing here keeps them apart.
            devices.add({
              Serialnumber: `${random.between(100000, 999999)}`,
              Inventorynumber: `D${String(IdStockType * 100 + Sequence).padStart(6, '0')}`,
              Sequence,
              ActualUsageDays: random.between(5, 420),
              ActualOperatingHouers: watts ? random.between(20, 4000) : 0,
              StockType: { IdStockType },
            });
          }
        }
      }
    }
  }
  return { items, devices };
}
