/*
 * Fills in and saves a service record for the stock item or device of a scan's answer, then
 * uploads the attachments that belong to it. Opening the dialog presets the input from the answer
 * and asks the server for the selectable types and causes. Saving sends that input with the ids of
 * the answer, and the ID that comes back starts the uploads. Only the `onFinished` callback of the
 * uploads ends the prompt, with true; closing it earlier rejects the awaited result.
 */
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { e_Table } from '../../core/enumerations';
import { getDataWait, saveData } from '../../core/server/requests';
import { texts } from '../../core/language/texts';
import { byVersion } from '../../core/versions';
import type { ServiceData, ServiceFormData } from '../../items';
import { MultiUploadController } from '../../uploads';
import { Prompt } from '../prompt';
import type { LoadTransactionResponse } from '../records';
import type { LoadSession } from '../session/session.svelte';
import { isRefusal } from '../transactions';
import ServiceBlock from './ServiceBlock.svelte';

const wordings = byVersion({
  '6.0': { fromLoading: '' },
  '6.3': { fromLoading: 'Service from Loading Process' },
});

const labels = texts({
  fromLoading: ['Service\u00a0aus\u00a0Ladevorgang', wordings.fromLoading, 'Service à partir du chargement'],
  fromUnloading: [
    'Service\u00a0aus\u00a0Entladevorgang',
    'Unloading Service Charge',
    'Service à partir du déchargement',
  ],
});

const presets = { type: 2, cause: 11 };

/**
 * With preset 2, the ids [5, 2] give 2 and [5, 7] give 5. An empty or missing list gives
 * undefined, which leaves the field without a choice.
 */
const presetOrFirst = (preset: number, ids: number[] = []) => (ids.includes(preset) ? preset : ids[0]);

/** Records a workshop activity for what was just scanned; gives whether one was saved. */
export class ServiceDialog extends Prompt<boolean> {
  readonly view = ServiceBlock;
  readonly formData = new NewestAnswer((signal) => this.#askForChoices(signal), this.opening.signal);
  readonly uploads = new MultiUploadController({
    table: e_Table.TableService,
    onFinished: () => this.end(true),
  });
  readonly input: Partial<ServiceData>;
  /** Only the attachments are left to do. */
  isSaved = $state(false);

  constructor(
    readonly session: LoadSession,
    readonly answer: LoadTransactionResponse,
  ) {
    super();
    // A device is a single piece, so it counts as 1 whatever quantity the answer has. Otherwise
    // the answer's quantity is taken, and 1 only where it is null or missing: a 0 stays 0.
    this.input = $state({
      Caption: session.isUnload ? labels.fromUnloading : labels.fromLoading,
      Quantity: this.isDevice ? 1 : (answer.Quantity ?? 1),
    });
    if (answer.Message?.Message && isRefusal(answer)) {
      this.errors.message = { kind: 'error', lines: [answer.Message.Message] };
    }
    void this.formData.load();
  }

  get isDevice(): boolean {
    return Boolean(this.answer.IdStockItem);
  }

  async save(): Promise<void> {
    if (this.isSaved) return;
    const saveService = async (): Promise<void> => {
      // The ids stand after the spread, so those of the answer win over the input. Of several
      // jobs, only the first becomes the source.
      const { ID } = await saveData('Services/Save', {
        ...this.input,
        IdStockType: this.answer.IdStockType ?? 0,
        IdStockItem: this.answer.IdStockItem ?? 0,
        IdJobSource: Number(this.session.IdJobs[0]),
      } satisfies Partial<ServiceData>);
      // Set before the uploads start: from here on `save` does nothing, so trying again cannot
      // create a second record, and `resume` is allowed to act.
      this.isSaved = true;
      void this.uploads.startUploadFiles(ID ?? 0);
    };
    await this.send(saveService, { staysOpen: true });
  }

  /** The log-out has broken the uploads off, and taken their dialog away. */
  resume(): void {
    if (!this.isSaved) return;
    this.uploads.open();
    void this.uploads.restartUploadFiles();
  }

  async #askForChoices(signal: AbortSignal): Promise<Partial<ServiceFormData>> {
    const choices =
      (await getDataWait<Partial<ServiceFormData> | null>('Services/GetFormData/', {}, signal)) ?? {};
    const types = choices.StockTypeServiceTypeSelection?.map((type) => type.IdStockTypeServiceType);
    const causes = choices.StockTypeDamagedCauseSelection?.map((cause) => cause.IdStockTypeDamagedCause);
    // Runs with every load of the choices, so loading them again replaces what the user has
    // picked.
    this.input.IdStockTypeServiceType = presetOrFirst(presets.type, types);
    this.input.IdStockTypeDamagedCause = presetOrFirst(presets.cause, causes);
    return choices;
  }
}
