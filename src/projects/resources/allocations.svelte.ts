import { SvelteSet } from 'svelte/reactivity';
import { AddressPicker, findAddress, type AddressDetails } from '../../addresses';
import { existing } from '../../common/answers/existing';
import { Dialog } from '../../common/dialog.svelte';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { App } from '../../core/app.svelte';
import { getDataWait, saveData } from '../../core/server/requests';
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

export const hasAddressCard = ({ IdAddress }: ResourceAllocation): boolean =>
  rules.hasAddressCard && App.GlobalWebSettings?.AllowMDAddressView === true && (IdAddress ?? 0) > 0;

/** Who and what is assigned to one function, for one opening of its row or pane. */
export class Allocations {
  readonly details = new NewestAnswer((signal) => loadFunction(this.id, signal));
  readonly changes = new Changes(this.details);
  staffPicker = $state.raw<AddressPicker>();
  resourcePicker = $state.raw<ResourcePicker>();
  card = $state.raw<Dialog<AddressDetails>>();
  /** How many new ones are on their way to the list. */
  assigning = $state(0);
  /** Those that are on their way out of it. */
  readonly deleting = new SvelteSet<number>();

  /** If no `record` is given, the caller has to load `details`. */
  constructor(
    readonly id: number,
    end: AbortSignal,
    record?: ResourceFunctionAllocation,
  ) {
    this.details.endWith(end);
    this.details.answer = record;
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
      this.staffPicker = new AddressPicker({
        showcontacts: false,
        onpick: ({ Address }) => Address && this.#assign({ IdAddress: Address.IdAddress }),
        onfail: (failure) => this.changes.show(failure),
      });
    } else if (kind !== undefined) {
      this.resourcePicker = new ResourcePicker(kind, ({ Id }) =>
        this.#assign(kind === e_ResourceType.Vehicle ? { IdVehicle: Id } : { IdGenericResource: Id }),
      );
    }
  }

  setState({ IdResourceAllocation }: ResourceAllocation, state: number): Promise<void> {
    const path = `Resources/SetAllocationState/${IdResourceAllocation}/?newstate=${state}`;
    return this.changes.add(() => saveData(path, {}));
  }

  setQuantity({ IdResourceAllocation, IdAddress = null }: ResourceAllocation, Factor: number): Promise<void> {
    return this.#save({ IdResourceAllocation, Factor, IdAddress });
  }

  async deleteResourceAllocation({ IdResourceAllocation: id }: ResourceAllocation): Promise<void> {
    if (this.deleting.has(id)) return;
    this.deleting.add(id);
    try {
      await this.changes.add(() => saveData(`Resources/DeleteAllocation/${id}`, {}));
    } finally {
      this.deleting.delete(id);
    }
  }

  showAddress({ IdAddress }: ResourceAllocation): void {
    this.changes.message = null;
    this.card = new Dialog(async ({ signal }) => existing(await findAddress(IdAddress, signal)), {
      onfail: (failure) => this.changes.show(failure),
    });
  }

  async #assign(resource: AssignedResource): Promise<void> {
    const ResourceFunctionAllocation = { IdResourceFunctionAllocation: this.id };
    this.assigning++;
    try {
      await this.#save({ ...resource, Factor: 1, ResourceFunctionAllocation });
    } finally {
      this.assigning--;
    }
  }

  #save(request: ResourceAllocationSaveRequest): Promise<void> {
    return this.changes.add(() => saveData('Resources/SaveAllocation/', request));
  }
}
