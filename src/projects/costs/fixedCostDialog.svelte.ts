/*
 * Loads, edits and saves one fixed cost of a job. The dialog calls `loadForm`, which fetches the
 * cost and then the form's choices, and builds the form from both. The form keeps its own copy of
 * the values in `input`, turns it into a request on saving, and reports the id through `onsaved`.
 */
import { AddressPicker, idOfAddress } from '../../addresses';
import type { Key } from '../../common/answers/newestAnswer.svelte';
import { Dialog } from '../../common/dialog.svelte';
import type { Opening } from '../../common/opening.svelte';
import type { SaveResponse } from '../../core/records';
import { getDataWait, saveData, type RequestFailure } from '../../core/server/requests';
import { byVersion } from '../../core/versions';
import { FormState } from '../../ui';
import type { FixedCost, FixedCostFormData, FixedCostSaveRequest } from './records';

const rules = byVersion({
  '6.0': { marksInputs: false },
  '6.5': { marksInputs: true },
});

interface Options {
  /** Missing for a new one. */
  IdFixedCost: number | undefined;
  /** The job of a new one. */
  IdJob: number;
  onsaved: (IdFixedCost: Key) => unknown;
  /** Called when the cost could not be loaded; the dialog stays closed. */
  onfail: (failure: RequestFailure) => unknown;
}

export class FixedCostDialog extends Dialog<FixedCostForm> {
  constructor(readonly options: Options) {
    // The loader uses the parameter, since `this` may not be touched before `super` has returned.
    super((opening) => loadForm(opening, options), options);
  }
}

async function loadForm(opening: Opening, options: Options): Promise<FixedCostForm> {
  const { IdFixedCost } = options;
  const { signal } = opening;
  // The cost comes first because its `AllowEdit` decides about the second request. A cost that is
  // only shown needs no choices, and a new one asks for them with an empty id.
  const cost =
    IdFixedCost === undefined
      ? undefined
      : await getDataWait<FixedCost>(`FixedCosts/Details/${IdFixedCost}`, {}, signal);
  const formData =
    cost && !cost.AllowEdit
      ? {}
      : await getDataWait<FixedCostFormData>(`FixedCosts/GetFormData/${IdFixedCost ?? ''}`, {}, signal);
  return new FixedCostForm(opening, options, formData, cost);
}

export class FixedCostForm extends FormState {
  picker = $state.raw<AddressPicker>();
  readonly input;
  readonly allowEdit: boolean;

  constructor(
    opening: Opening,
    readonly options: Options,
    readonly formData: FixedCostFormData,
    /** As the server has it; missing for a new one. */
    readonly cost?: FixedCost,
  ) {
    super(opening);
    this.errors.marksInputs = rules.marksInputs;
    this.allowEdit = !cost || cost.AllowEdit === true;
    // A new cost starts with the first type on offer. An existing one keeps its type even when
    // that is null, so that opening it does not quietly choose one.
    this.input = $state({
      IdFixedCostType: cost ? cost.IdFixedCostType : (formData.FixedCostTypes?.[0]?.IdFixedCostType ?? null),
      Caption: cost ? cost.Caption : '',
      Cost: cost ? cost.Cost : 0,
      CustomerShare: cost ? cost.CustomerShare : 0,
      Supplier: cost?.Supplier ?? null,
    });
  }

  chooseSupplier(): void {
    this.picker = new AddressPicker({
      showleads: false,
      showcontacts: false,
      onpick: ({ Address }) => (this.input.Supplier = Address),
      errors: this.errors,
    });
  }

  async saveFixedCost(): Promise<void> {
    let answer: SaveResponse | undefined;
    // `send` only tells whether it worked, so the answer is caught on the way. A new cost gets its
    // id from there, an existing one keeps its own.
    const isSaved = await this.send(
      async () => (answer = await saveData('FixedCosts/Save', this.#request())),
    );
    if (isSaved) await this.options.onsaved(this.cost?.IdFixedCost ?? answer?.ID);
  }

  /**
   * Leads to the same callback as a save, with an undefined id for a new cost.
   */
  protected override reload(): unknown {
    return this.options.onsaved(this.cost?.IdFixedCost);
  }

  #request(): FixedCostSaveRequest {
    // The supplier is held as a whole address for display, but goes out as its id. An existing
    // cost stays with its own job, whatever the options say.
    const { Supplier, ...input } = this.input;
    return {
      ...input,
      IdFixedCost: this.cost?.IdFixedCost,
      IdJob: this.cost?.IdJob ?? this.options.IdJob,
      Supplier: idOfAddress(Supplier),
    };
  }
}
