import { addDay, startOfDay } from '../common/time/dates';
import { existing } from '../common/answers/existing';
import { Opening } from '../common/opening.svelte';
import { App } from '../core/app.svelte';
import { textOrRethrow, type Reason } from '../core/server/failures';
import { getData, RequestFailure } from '../core/server/requests';
import type { Query } from '../core/server/transport';
import { loadAttachments, loadDocuments, type ItemAttachments } from './card/attachments';
import { ItemAvailability, mayAskAvailability } from './card/availability.svelte';
import type { DeviceDetails, ItemDetails, ItemLocation } from './records';
import { rules } from './rules';

/** One item, or one of its devices, for as long as it shows. Each pick makes a new one. */
export class OpenedItem extends Opening {
  /** Set as soon as it arrives, before the rest, since customizing scripts are told about it then. */
  details = $state.raw<ItemDetails>();
  device = $state.raw<DeviceDetails>();
  /** Missing until everything has arrived. */
  attachments = $state.raw<ItemAttachments>();
  locations = $state.raw<ItemLocation[]>([]);
  readonly availability: ItemAvailability;
  startDay = $state.raw<Date | null>(startOfDay(new Date()));
  showServiceSaved = $state(false);
  #failure = $state.raw<Reason>('');

  /** The ids go into the requests' paths unchanged, so those from the location must have passed `pathSegment`. */
  constructor(
    readonly id: number | string,
    readonly deviceId?: string,
  ) {
    super();
    this.availability = new ItemAvailability(id, () => this.#span(), this.signal);
  }

  /** Shows in the item's place. */
  get errorOpeningItem(): Reason {
    return this.#failure || this.availability.days.errorHandling;
  }

  /** Loads the item with all that belongs to it, and throws if a necessary part fails. */
  async load(ondetails?: () => void): Promise<void> {
    const { id, deviceId, signal } = this;
    const details = getData<ItemDetails | null>(`Items/Details/${id}`, {}, signal).then((answer) => {
      const item = (this.details = existing(answer));
      ondetails?.();
      return item;
    });
    const [attachments, device, locations] = await Promise.all([
      loadAttachments(id, signal),
      deviceId === undefined
        ? null
        : getData<DeviceDetails | null>(`Devices/Details/${deviceId}`, {}, signal),
      this.#loadLocations(),
      this.#loadAvailability(details),
      details,
    ]);
    this.device = device ?? undefined;
    this.locations = locations ?? [];
    this.attachments = attachments;
    this.#failure = '';
  }

  /** As `load`, once the screen shows: a failure takes the item's place. */
  show(ondetails?: () => void): Promise<void> {
    return this.#inPlace(() => this.load(ondetails));
  }

  reloadDocuments(): Promise<void> {
    return this.#inPlace(async () => {
      const documents = await loadDocuments(this.id, this.signal);
      if (!this.attachments) return;
      const known = new Set(this.attachments.documents.map(({ Id }) => Id));
      const uploaded = documents.filter(({ Id }) => !known.has(Id));
      this.attachments = { ...this.attachments, documents, uploaded };
    });
  }

  /** An emptied field means today. */
  chooseStartDay(day: Date | null): Promise<void> {
    this.startDay = startOfDay(day ?? new Date());
    return this.availability.days.load();
  }

  async #inPlace(step: () => Promise<void>): Promise<void> {
    try {
      await step();
    } catch (failure) {
      this.#failure = textOrRethrow(failure);
    }
  }

  #span(): Query {
    const startdate = rules.choosesStartDay ? startOfDay(this.startDay ?? new Date()) : new Date();
    const enddate = addDay(startdate, rules.availabilityDays);
    return { startdate, enddate, allstocks: rules.choosesStartDay || undefined };
  }

  async #loadAvailability(details: Promise<ItemDetails>): Promise<void> {
    if (!(await mayAskAvailability(details))) return;
    // Where the availability is asked for after the item, its failure shows in the item's place instead of being
    // thrown.
    await (rules.itemDecidesAvailability ? this.availability.days.load() : this.availability.loadOrThrow());
  }

  async #loadLocations(): Promise<ItemLocation[] | null> {
    const hasSites = App.GlobalWebSettings?.IszvUser && App.GlobalServerWebSettings?.MultisiteEnabled;
    if (!rules.hasLocations || !hasSites) return null;
    try {
      return await getData(`Items/Location/${this.id}`, {}, this.signal);
    } catch (failure) {
      // The item can be shown without its locations.
      if (failure instanceof RequestFailure) return null;
      throw failure;
    }
  }
}
