import type { Bills, ItemLine } from './bills';
import type { Device, Item } from './items';
import { jobStates, type Job } from './projects';
import { Table } from './table';

/** One device that is loaded for a line, or so many pieces that were only counted. */
export interface Loading {
  IdStockItem2Job: number;
  line: ItemLine;
  device: Device | null;
  /** The loading of the container that it travels in, 0 for none. */
  container: number;
  loaded: number;
  unloaded: number;
}

export interface Packed {
  item: Item;
  device: Device | null;
  quantity: number;
}

export const stillOut = ({ loaded, unloaded }: Loading): number => loaded - unloaded;

export const isContainer = ({ Caption }: Item): boolean => Caption.startsWith('Transport case');

export const countsHours = ({ Caption }: Item): boolean => /^(Generator|Projector)/.test(Caption);

/** What has been loaded and unloaded, and what the server has to ask about. */
export class Warehouse {
  readonly loadings = new Table<Loading, 'IdStockItem2Job'>('IdStockItem2Job');
  /** Check-outs and check-ins, the latest first. */
  readonly recent: { at: string; Action: 'Out' | 'In'; job: Job }[] = [];
  /** What containers hold while they stand in the warehouse. */
  readonly contents = new Map<Device, Packed[]>();
  /** The lines that are loaded and unloaded with another. */
  readonly linked = new Map<ItemLine, ItemLine[]>();
  readonly subhired = new Set<ItemLine>();
  readonly dueForService = new Set<Device>();
  readonly inOtherStock = new Set<Device>();
  readonly #byLine = new Map<ItemLine, Loading[]>();
  readonly #known = new Set<Job>();

  constructor(readonly bills: Bills) {}

  /** Those with an item. A job that was out before anybody looked has been loaded in full. */
  linesOf(jobs: Job[]): ItemLine[] {
    return jobs.flatMap((job) => {
      const lines = this.bills.linesOf(job).filter(({ item }) => item);
      if (job.JobState === jobStates.out && !this.#known.has(job)) this.loadRest(lines);
      this.#known.add(job);
      return lines;
    });
  }

  loadingsOf(line: ItemLine): Loading[] {
    return (this.#byLine.get(line) ?? []).filter(({ loaded }) => loaded > 0);
  }

  count(line: ItemLine | undefined, what: 'loaded' | 'unloaded'): number {
    return line ? this.loadingsOf(line).reduce((sum, loading) => sum + loading[what], 0) : 0;
  }

  /** How many there are to do, and how many are done. */
  progressOf(line: ItemLine, isUnload: boolean): { Quantity: number; Processed: number } {
    const loaded = this.count(line, 'loaded');
    return isUnload
      ? { Quantity: loaded, Processed: this.count(line, 'unloaded') }
      : { Quantity: line.Quantity, Processed: loaded };
  }

  missingOf(line: ItemLine, isUnload: boolean): number {
    const { Quantity, Processed } = this.progressOf(line, isUnload);
    return Math.max(0, Quantity - Processed);
  }

  whereIs(device: Device): Loading | undefined {
    return [...this.loadings.values()].find((loading) => loading.device === device && stillOut(loading) > 0);
  }

  inside(container: number): Loading[] {
    return [...this.loadings.values()].filter(
      (loading) => container > 0 && loading.container === container && stillOut(loading) > 0,
    );
  }

  load(line: ItemLine, device: Device | null, loaded: number, container = 0): Loading {
    const loading = this.loadings.add({ line, device, container, loaded, unloaded: 0 });
    this.#byLine.set(line, [...this.loadingsOf(line), loading]);
    return loading;
  }

  loadRest(lines: ItemLine[]): void {
    for (const line of lines) {
      const missing = this.missingOf(line, false);
      if (missing > 0) this.load(line, null, missing);
    }
  }
}
