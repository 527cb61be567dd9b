import { NewestAnswer } from '../common/newestAnswer.svelte';
import type { Opening } from '../common/opening.svelte';
import { e_Table } from '../core/enumerations';
import { getDataWait, saveData } from '../core/requests';
import { texts } from '../core/texts';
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
  /** The activity is saved, and its files are through. */
  onsaved: (hadFiles: boolean) => void;
}

/** `IdStockTypeServiceType` narrows the causes to those of that type. */
export async function loadServiceChoices(
  signal: AbortSignal,
  IdStockTypeServiceType?: number | null,
): Promise<ServiceFormData> {
  const query = { IdStockTypeServiceType };
  return (await getDataWait<ServiceFormData | null>('Services/GetFormData/', query, signal)) ?? {};
}

const firstCauseOf = ({ StockTypeDamagedCauseSelection }: ServiceFormData) =>
  StockTypeDamagedCauseSelection?.[0]?.IdStockTypeDamagedCause ?? null;

/** A new workshop activity: what is to be done to an item or a device, and why. */
export class WorkshopForm extends FormState {
  readonly input;
  readonly choices: NewestAnswer<ServiceFormData>;
  readonly uploads: MultiUploadController;
  /** Those of the type that was chosen last. */
  #causes: Promise<void> | undefined;

  constructor(
    opening: Opening,
    choices: ServiceFormData,
    readonly options: WorkshopOptions,
  ) {
    super(opening);
    this.input = $state({
      IdStockTypeServiceType: choices.StockTypeServiceTypeSelection?.[0]?.IdStockTypeServiceType ?? null,
      IdStockTypeDamagedCause: firstCauseOf(choices),
      Caption: '',
      Description: '',
      Quantity: 1 as number | null,
    });
    this.choices = new NewestAnswer(async (signal) => {
      const answer = await loadServiceChoices(signal, this.input.IdStockTypeServiceType);
      this.input.IdStockTypeDamagedCause = firstCauseOf(answer);
      return answer;
    }, opening.signal);
    this.choices.answer = choices;
    this.uploads = new MultiUploadController({
      table: e_Table.TableService,
      onFinished: () => options.onsaved(this.uploads.files.length > 0),
    });
  }

  get isForDevice(): boolean {
    return this.options.IdStockItem !== undefined;
  }

  servicetypeFunctionChanged(): void {
    if (rules.causesFollowType) this.#causes = this.choices.load();
  }

  async saveCreateService(): Promise<void> {
    let id = 0;
    const isSaved = await this.send(async () => {
      this.errors.message = { kind: 'plain', lines: [labels.saving] };
      await this.#causes;
      id = (await saveData('Services/Save', this.#request())).ID ?? 0;
    });
    if (isSaved) await this.uploads.startUploadFiles(id);
  }

  #request(): ServiceData {
    const { IdStockType, IdStockItem } = this.options;
    const { Quantity, ...input } = this.input;
    return this.isForDevice ? { ...input, IdStockType, IdStockItem } : { ...input, Quantity, IdStockType };
  }
}
