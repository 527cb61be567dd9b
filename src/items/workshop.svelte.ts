/*
 * Holds a new workshop activity from its first choices to the end of its uploads. `open` loads the
 * choices before it hands out the form, and later loads check that the chosen cause is still
 * offered. Saving comes first and yields the id under which the files are then uploaded. `onsaved`
 * is called only once the uploads report that all have arrived.
 */
import { NewestAnswer } from '../common/answers/newestAnswer.svelte';
import { takenOut } from '../common/answers/takenOut';
import type { Opening } from '../common/opening.svelte';
import { e_Table } from '../core/enumerations';
import { getDataWait, saveData } from '../core/server/requests';
import { texts } from '../core/language/texts';
import { FormState } from '../ui';
import { MultiUploadController } from '../uploads';
import type { ServiceData, ServiceFormData } from './records';
import { rules } from './rules';

const labels = texts({
  saving: [
    'Werkstattvorgang wird gespeichert...',
    'Saving Workshop Activity...',
    "Le activité d'atelier est enregistré...",
  ],
});

interface WorkshopOptions {
  IdStockType: number;
  /** For one device, in place of a quantity. */
  IdStockItem: number | undefined;
  /** The activity is saved, and all its files have arrived. */
  onsaved: (hadFiles: boolean) => void;
}

/** A new workshop activity: what is to be done to an item or a device, and why. */
export class WorkshopForm extends FormState {
  /**
   * A cause of null means that the user has not chosen one; `cause` then supplies the first on
   * offer. The quantity is left out of the request for a device.
   */
  readonly input = $state({
    IdStockTypeServiceType: null as number | null,
    IdStockTypeDamagedCause: null as number | null,
    Caption: '',
    Description: '',
    Quantity: 1 as number | null,
  });
  /**
   * Field initializers run after `super(opening)` has returned, which is why `this.opening` can be
   * read here.
   */
  readonly choices = new NewestAnswer((signal) => this.#loadChoices(signal), this.opening.signal);
  readonly uploads = new MultiUploadController({
    table: e_Table.TableService,
    onFinished: (haveAllArrived) => this.#finish(haveAllArrived),
  });

  /** The form opens even if its choices could not be loaded. */
  static async open(opening: Opening, options: WorkshopOptions): Promise<WorkshopForm> {
    const form = new WorkshopForm(opening, options);
    await form.choices.load();
    return form;
  }

  private constructor(
    opening: Opening,
    readonly options: WorkshopOptions,
  ) {
    super(opening);
  }

  get isForDevice(): boolean {
    return this.options.IdStockItem !== undefined;
  }

  /** The first that is offered, unless the user has chosen another one. */
  get cause(): number | null {
    // With causes 4 and 7 on offer, no choice gives 4 and a choice of 7 gives 7. An empty or
    // missing list gives null.
    const [first] = this.choices.answer?.StockTypeDamagedCauseSelection ?? [];
    return (this.#chosenCause() ?? first)?.IdStockTypeDamagedCause ?? null;
  }

  set cause(id: number | null) {
    this.input.IdStockTypeDamagedCause = id;
  }

  /**
   * Where causes do not depend on the type, the choices already loaded stay valid and nothing is
   * requested.
   */
  async servicetypeFunctionChanged(): Promise<void> {
    if (rules.causesFollowType) await this.choices.load();
  }

  async saveCreateService(): Promise<void> {
    // Set inside the callback, because `send` itself only tells whether saving worked. It stays 0
    // if the answer has no `ID`.
    let id = 0;
    const isSaved = await this.send(async () => {
      this.errors.message = { kind: 'plain', lines: [labels.saving] };
      // Remembered before the wait, since a load still under way can remove the chosen cause. If
      // it is gone afterwards, the throw comes before `saveData`, so the activity isn't saved with
      // a different cause than the user picked.
      const chosen = this.#chosenCause();
      await this.choices.whenAnswered();
      if (chosen && !this.#chosenCause()) throw takenOut(chosen.Caption);
      id = (await saveData('Services/Save', this.#request())).ID ?? 0;
    });
    if (isSaved) await this.uploads.startUploadFiles(id);
  }

  /** A chosen type narrows the causes to its own. */
  async #loadChoices(signal: AbortSignal): Promise<ServiceFormData | null> {
    const { input } = this;
    const query = { IdStockTypeServiceType: input.IdStockTypeServiceType ?? undefined };
    const choices = await getDataWait<ServiceFormData | null>('Services/GetFormData/', query, signal);
    const [type] = choices?.StockTypeServiceTypeSelection ?? [];
    // Preselects the first type only while none is set, so a reload keeps the user's type.
    input.IdStockTypeServiceType ??= type?.IdStockTypeServiceType ?? null;
    // Looks in the earlier answer, as the new one is only returned below. A cause found there but
    // not in the new choices is reset and reported; on the first load there is no earlier answer,
    // so nothing is reported.
    const chosen = this.#chosenCause();
    if (chosen && !this.#chosenCause(choices)) {
      input.IdStockTypeDamagedCause = null;
      this.errors.show(takenOut(chosen.Caption));
    }
    return choices;
  }

  /** Missing until the user has chosen one that is among these. */
  #chosenCause(choices = this.choices.answer) {
    // An id of null matches no cause, so the result is undefined rather than the first one.
    const { IdStockTypeDamagedCause: id } = this.input;
    return choices?.StockTypeDamagedCauseSelection?.find((cause) => cause.IdStockTypeDamagedCause === id);
  }

  #finish(haveAllArrived: boolean): void {
    if (haveAllArrived) this.options.onsaved(this.uploads.files.length > 0);
  }

  #request(): ServiceData {
    const { IdStockType, IdStockItem } = this.options;
    // The cause shown replaces the raw input, so a preselected cause is sent too. `Quantity` is
    // split off here and put back only where the activity is not for a device.
    const { Quantity, ...input } = { ...this.input, IdStockTypeDamagedCause: this.cause };
    return this.isForDevice ? { ...input, IdStockType, IdStockItem } : { ...input, Quantity, IdStockType };
  }
}
