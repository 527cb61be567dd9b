import { SvelteMap, SvelteSet } from 'svelte/reactivity';
import { AddressPicker, findAddress, type AddressDetails } from '../../addresses';
import { existing } from '../../common/answers/existing';
import { Dialog } from '../../common/dialog.svelte';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { App } from '../../core/app.svelte';
import { getDataWait, saveData, type RequestFailure } from '../../core/server/requests';
import type { Message } from '../../ui';
import { Changes } from '../changes.svelte';
import {
  e_ResourceType,
  type AssignedResource,
  type ResourceAllocation,
  type ResourceAllocationSaveRequest,
  type ResourceFunctionAllocation,
} from './records';
import { ResourcePicker } from './resourcePicker.svelte';
import { rules } from './rules';

export const loadFunction = (id: number, signal: AbortSignal): Promise<ResourceFunctionAllocation> =>
  getDataWait(`Resources/Details/${id}`, {}, signal);

const save = (request: ResourceAllocationSaveRequest): Promise<unknown> =>
  saveData('Resources/SaveAllocation/', request);

export const hasAddressCard = ({ IdAddress }: ResourceAllocation): boolean =>
  rules.hasAddressCard && App.GlobalWebSettings?.AllowMDAddressView === true && (IdAddress ?? 0) > 0;

/** A row of the table. Whoever is not in the server's list has no buttons there. */
export interface AllocationRow extends ResourceAllocation {
  absence?: 'takenOff' | 'notAssigned';
}

type Name = ResourceAllocation['Caption'];

const isSameAs =
  ({ IdResourceAllocation: id }: AllocationRow) =>
  (other: AllocationRow): boolean =>
    other.IdResourceAllocation === id;

interface ShownFunction extends ResourceFunctionAllocation {
  AllocationList?: AllocationRow[] | null;
}

/**
 * Who and what is assigned to one function, for one opening of its row or pane. Until that ends every row keeps its
 * place, or the next press would hit somebody else.
 */
export class Allocations {
  readonly details = new NewestAnswer<ShownFunction>(async (signal) =>
    this.#inPlace(await loadFunction(this.id, signal)),
  );
  readonly changes = new Changes(this.details);
  staffPicker = $state.raw<AddressPicker>();
  resourcePicker = $state.raw<ResourcePicker>();
  card = $state.raw<Dialog<AddressDetails>>();
  /** The rows of those who are on their way into the list or out of it. */
  readonly underway = new SvelteSet<number>();
  /** Why the last change to a row has failed. */
  readonly failures = new SvelteMap<number, Message>();
  /** The row that waits for whom the server was last told to assign. */
  #awaited: number | undefined;

  /** If no `record` is given, the caller has to load `details`. */
  constructor(
    readonly id: number,
    end: AbortSignal,
    record?: ResourceFunctionAllocation,
  ) {
    this.details.endWith(end);
    this.details.answer = record;
  }

  get rows(): readonly AllocationRow[] {
    return this.details.answer?.AllocationList ?? [];
  }

  /** Whether this server can assign the function's kind at all. */
  get hasPicker(): boolean {
    const kind = this.details.answer?.IdResourceType;
    if (kind === e_ResourceType.Generic) return rules.assignsGeneric;
    return kind === e_ResourceType.Staff || kind === e_ResourceType.Vehicle;
  }

  assignNewAllocation(): void {
    const kind = this.details.answer?.IdResourceType;
    if (kind === e_ResourceType.Staff) {
      const picker: AddressPicker = new AddressPicker({
        showcontacts: false,
        onpick: ({ Address }) =>
          Address && this.#assign({ IdAddress: Address.IdAddress }, picker.picked?.Caption),
        onfail: (failure) => this.changes.show(failure, this.#tellIn(this.#addRow(picker.picked?.Caption))),
      });
      this.staffPicker = picker;
    } else if (kind !== undefined) {
      this.resourcePicker = new ResourcePicker(kind, ({ Id, Caption }) =>
        this.#assign(
          kind === e_ResourceType.Vehicle ? { IdVehicle: Id } : { IdGenericResource: Id },
          Caption,
        ),
      );
    }
  }

  setState({ IdResourceAllocation: id }: ResourceAllocation, state: number): Promise<void> {
    return this.#change(id, () => saveData(`Resources/SetAllocationState/${id}/?newstate=${state}`, {}));
  }

  setQuantity({ IdResourceAllocation, IdAddress = null }: ResourceAllocation, Factor: number): Promise<void> {
    return this.#change(IdResourceAllocation, () => save({ IdResourceAllocation, Factor, IdAddress }));
  }

  async deleteResourceAllocation({ IdResourceAllocation: id }: ResourceAllocation): Promise<void> {
    if (this.underway.has(id)) return;
    this.underway.add(id);
    try {
      await this.#change(id, () => saveData(`Resources/DeleteAllocation/${id}`, {}));
    } finally {
      this.underway.delete(id);
    }
  }

  showAddress({ IdResourceAllocation: id, IdAddress }: ResourceAllocation): void {
    this.failures.delete(id);
    this.card = new Dialog(async ({ signal }) => existing(await findAddress(IdAddress, signal)), {
      onfail: (failure) => this.changes.show(failure, this.#tellIn(id)),
    });
  }

  async #assign(resource: AssignedResource, name: Name): Promise<void> {
    const ResourceFunctionAllocation = { IdResourceFunctionAllocation: this.id };
    const id = this.#addRow(name);
    this.underway.add(id);
    try {
      await this.#change(id, () => {
        this.#awaited = id;
        return save({ ...resource, Factor: 1, ResourceFunctionAllocation });
      });
    } finally {
      this.underway.delete(id);
    }
  }

  #change(id: number, post: () => Promise<unknown>): Promise<void> {
    this.failures.delete(id);
    return this.changes.add(post, this.#tellIn(id));
  }

  #tellIn(id: number) {
    return (message: Message, { mayBeSaved }: RequestFailure): void => {
      this.failures.set(id, message);
      if (id === this.#awaited && !mayBeSaved) this.#awaited = undefined;
    };
  }

  /** For somebody whom the server does not list, or not yet. */
  #addRow(Caption: Name): number {
    // Rows never get fewer, so nobody else has this one.
    const IdResourceAllocation = -1 - this.rows.length;
    const row: AllocationRow = { IdResourceAllocation, Caption, absence: 'notAssigned' };
    const { answer } = this.details;
    if (answer) this.details.answer = { ...answer, AllocationList: [...this.rows, row] };
    return IdResourceAllocation;
  }

  /** The rows as they stand, with what the server says of them now, and the new ones below them. */
  #inPlace(record: ResourceFunctionAllocation): ShownFunction {
    const { rows } = this;
    const listed = record.AllocationList ?? [];
    const added = listed.filter((row) => !rows.some(isSameAs(row)));
    const kept = rows.map((row): AllocationRow => {
      const isAwaited = row.IdResourceAllocation === this.#awaited;
      const now = listed.find(isSameAs(row)) ?? (isAwaited ? added.shift() : undefined);
      return now ?? { ...row, absence: row.absence ?? 'takenOff' };
    });
    return { ...record, AllocationList: [...kept, ...added] };
  }
}
