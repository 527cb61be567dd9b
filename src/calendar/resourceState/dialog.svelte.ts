/*
 * Loads one resource state and the data of its form, lets the user edit it, and saves or deletes
 * it on the server. Each opening of the dialog runs `loadForm`, which makes its requests under the
 * opening's signal and builds the form from their answers. The form copies the values into
 * `input`, and a save builds the request body from there. After a successful save or delete the
 * form turns to `onchanged`, so that the opener loads again what it shows.
 */
import { Dialog } from '../../common/dialog.svelte';
import type { Key } from '../../common/answers/newestAnswer.svelte';
import type { Opening } from '../../common/opening.svelte';
import { App } from '../../core/app.svelte';
import type { SaveResponse } from '../../core/records';
import { showOnPage } from '../../core/pageErrors';
import { getDataWait, saveData } from '../../core/server/requests';
import { json2date } from '../../core/server/wireDates';
import { FormState } from '../../ui';
import type { ResourceState, ResourceStateFormData, ResourceStateSaveRequest } from '../records';

interface ResourceStateDialogOptions {
  /** The state to show. Without it the user enters a new one. */
  IdResourceState?: number;
  /** The state is saved or deleted and the dialog closed: load again what shows it. True if nothing does. */
  onchanged: (id?: Key) => unknown;
}

/** One opening of one of the user's own resource states, shown by `<ResourceStateDialogPane {dialog} />`. */
export class ResourceStateDialog extends Dialog<ResourceStateForm> {
  constructor(options: ResourceStateDialogOptions) {
    super((opening) => loadForm(opening, options), { onfail: showOnPage });
  }
}

async function loadForm(
  opening: Opening,
  { IdResourceState: id, onchanged }: ResourceStateDialogOptions,
): Promise<ResourceStateForm> {
  const { signal } = opening;
  const askForFormData = (path: string) =>
    getDataWait<ResourceStateFormData | null>(path, { idaddress: App.GlobalWebSettings?.IdAddress }, signal);
  // The two paths differ in one capital letter. That is intended.
  if (id === undefined) {
    return new ResourceStateForm(opening, onchanged, await askForFormData('ResourceStates/GetFormData/'));
  }
  const state = await getDataWait<ResourceState>(`ResourceStates/Details/${id}`, {}, signal);
  // The details have to come first, since `AllowEdit` decides whether form data is needed at all.
  // A state that can only be read gets null, and so no types to choose from.
  const formData = state.AllowEdit ? await askForFormData(`ResourceStates/GetFormdata/${id}`) : null;
  return new ResourceStateForm(opening, onchanged, formData, state);
}

class ResourceStateForm extends FormState {
  readonly input;
  readonly allowEdit: boolean;
  readonly allowDelete: boolean;

  constructor(
    opening: Opening,
    readonly onchanged: ResourceStateDialogOptions['onchanged'],
    readonly formData: ResourceStateFormData | null,
    /** As the server has it; missing for a new one. */
    readonly state?: ResourceState,
  ) {
    super(opening);
    this.errors.marksInputs = false;
    // A new state can be edited in any case, an existing one only if the server sends exactly
    // true: a missing flag counts as a refusal.
    this.allowEdit = !state || state.AllowEdit === true;
    this.allowDelete = state?.AllowDelete === true && state.IdResourceState > 0;
    // The default dates are for a new state only: an existing one keeps its own, even where they
    // are null. The type is different: an existing state without one also starts with the first
    // type offered, if there is form data.
    this.input = $state({
      StartDate: json2date(state ? state.StartDate : formData?.DefaultStartDate),
      EndDate: json2date(state ? state.EndDate : formData?.DefaultEndDate),
      IdResourceStateType:
        state?.IdResourceStateType ?? formData?.ResourceStateTypeSelection?.[0]?.IdResourceStateType ?? null,
      Description: state ? state.Description : '',
    });
  }

  async saveResourceState(): Promise<void> {
    let answer: SaveResponse | undefined;
    const isSaved = await this.send(
      async () => (answer = await saveData('ResourceStates/Save', this.#request())),
    );
    // A state that existed keeps its id. Only for a new one is the id taken from the server's
    // answer.
    const id = this.state?.IdResourceState ?? answer?.ID;
    if (isSaved) await this.handOn(id, this.onchanged, this.input.StartDate);
  }

  async deleteResourceState(): Promise<void> {
    const path = `ResourceStates/Delete/${this.state?.IdResourceState}`;
    // No key is passed, since the deleted record has no row left to mark.
    if (await this.sendDelete(() => saveData(path, {}))) await this.onchanged();
  }

  protected override reload(): unknown {
    return this.onchanged();
  }

  /**
   * The order matters: `input` is spread first, so that the type's id as a text replaces the
   * number, 4 becoming "4". Null stays null.
   */
  #request(): ResourceStateSaveRequest {
    return {
      ...this.input,
      IdResourceStateType: this.input.IdResourceStateType?.toString() ?? null,
      IdResourceState: this.state?.IdResourceState,
      Address: { IdAddress: App.GlobalWebSettings?.IdAddress },
    };
  }
}
