import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import { getDataWait } from '../../core/server/requests';
import type { DeviceListEntry, ItemListEntry } from '../records';
import type { LoadSession } from '../session/session.svelte';
import ManualPickBlock from './ManualPickBlock.svelte';

/** The devices of one item. */
class Devices {
  searchText = $state('');
  readonly list;

  constructor(
    readonly item: ItemListEntry,
    end: AbortSignal,
  ) {
    const path = `Items/DeviceList/${item.IdStockType}`;
    this.list = new NewestAnswer<DeviceListEntry[] | null>(
      (signal) => getDataWait(path, { searchtext: this.searchText }, signal),
      end,
    );
  }
}

/** Books an item or a device that has no code to scan. */
export class ManualPickDialog extends Opening {
  readonly view = ManualPickBlock;
  searchText = $state('');
  readonly items = new NewestAnswer<ItemListEntry[] | null>(
    (signal) =>
      getDataWait('Items/List', { searchtext: this.searchText, type: 'View', style: 'List' }, signal),
    this.signal,
  );
  /** They show in place of the items. */
  devices = $state.raw<Devices>();
  /** While the devices of a tapped item are asked for; ends when they show or the item is booked. */
  choosing: Promise<void> | undefined;

  constructor(readonly session: LoadSession) {
    super();
    session.signal.addEventListener('abort', () => this.close(), { signal: this.signal });
  }

  chooseItem(item: ItemListEntry): Promise<void> {
    return (this.choosing ??= this.#showDevicesOrBook(item)
      .catch((failure) => reportError(failure))
      .finally(() => (this.choosing = undefined)));
  }

  async #showDevicesOrBook(item: ItemListEntry): Promise<void> {
    const devices = new Devices(item, this.signal);
    await devices.list.load();
    if (!this.isOpen) return;
    this.session.errorMessage = devices.list.errorHandling;
    if (devices.list.answer?.length) this.devices = devices;
    else if (!devices.list.errorHandling) this.book(item);
  }

  book({ IdStockType, Caption }: ItemListEntry, device?: DeviceListEntry): void {
    if (!this.isOpen) return;
    this.session.pick(device?.Caption ?? Caption, { IdStockType, IdStockItem: device?.IdStockItem ?? 0 });
  }
}
