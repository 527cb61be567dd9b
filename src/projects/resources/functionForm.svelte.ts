import { addDay } from '../../common/time/dates';
import { Dialog } from '../../common/dialog.svelte';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import type { Opening } from '../../common/opening.svelte';
import { e_Table } from '../../core/enumerations';
import type { SaveResponse } from '../../core/records';
import { getDataWait, saveData } from '../../core/server/requests';
import { json2date } from '../../core/server/wireDates';
import { FormState } from '../../ui';
import type { JobDetails } from '../records';
import { Allocations, loadFunction } from './allocations.svelte';
import { storedValues, valuesOfRate } from './rates';
import type {
  Given,
  RateValues,
  ResourceFormData,
  ResourceFunctionAllocation,
  ResourceSaveRequest,
} from './records';
import { rules } from './rules';

interface Options {
  job: JobDetails;
  /** The function to show. Without it the user plans a new one. */
  id: number | undefined;
  /** Called after the pane has closed. */
  onsaved: (id: number | null | undefined) => unknown;
  /** Loads again what shows the functions. */
  onchanged: () => unknown;
}

export class FunctionDialog extends Dialog<FunctionForm> {
  constructor(options: Options) {
    super((opening) => loadForm(opening, options));
  }
}

async function loadForm(opening: Opening, options: Options): Promise<FunctionForm> {
  const { job, id } = options;
  const record = id === undefined ? undefined : await loadFunction(id, opening.signal);
  if (record && !record.AllowEdit) return new FunctionForm(opening, options, {}, record);
  const query = {
    idjob: job.IdJob,
    resourcetype: record?.IdResourceType ?? 'Staff',
    idresourcefunction: record?.IdResourceFunction,
  };
  const formData = await getDataWait<ResourceFormData | null>(
    `Resources/GetFormData/${id ?? ''}`,
    query,
    opening.signal,
  );
  return new FunctionForm(opening, options, formData ?? {}, record);
}

/** The server's proposal, or else one day from the start of the job. */
function proposedPeriod(formData: ResourceFormData, job: JobDetails): [Date | null, Date | null] {
  const [start, end] = [json2date(formData.DefaultStartDate), json2date(formData.DefaultEndDate)];
  if (start && end) return [start, end];
  const jobStart = json2date(job.DayTimeOut);
  return [jobStart, jobStart && addDay(jobStart, 1)];
}

/** In a read-only form a quantity of 0 is shown as empty. */
const storedQuantity = ({ Factor, AllowEdit }: ResourceFunctionAllocation): number | null =>
  Factor === 0 && !AllowEdit ? null : (Factor ?? null);

const asText = (id: number | null): string | null => (id === null ? null : String(id));

/** One function of a job: a new one, one that can be changed, or one that can only be read. */
export class FunctionForm extends FormState {
  readonly input;
  /** The amounts and prices of the rate form. Like the lists, they are missing while others are on their way. */
  prices: Given<RateValues>;
  /** What the selects offer. They are empty while the lists for another choice are on their way. */
  functions;
  rates;
  /** Asks for the lists that fit the kind and function that the user has chosen. */
  readonly lists = new NewestAnswer((signal) => this.#loadLists(signal), this.opening.signal);
  listsFit = $state(true);
  readonly allowEdit: boolean;
  readonly allowGenericTyp: boolean;
  readonly priceBlock: 'form' | 'totals' | undefined;
  readonly allocations: Allocations | undefined;

  constructor(
    opening: Opening,
    readonly options: Options,
    formData: ResourceFormData,
    /** As the server had it at the opening; missing for a new one. */
    readonly record?: ResourceFunctionAllocation,
  ) {
    super(opening);
    this.allowEdit = !record || record.AllowEdit === true;
    this.allowGenericTyp = formData.AllowGenericResource === true;
    if (rules.hasPrices && (record ?? formData).AllowPriceEdit) this.priceBlock = 'form';
    else if (rules.hasPrices && record?.AllowPriceView) this.priceBlock = 'totals';
    this.allocations = record && new Allocations(record.IdResourceFunctionAllocation, opening.signal, record);

    this.functions = $state.raw(formData.ResourceFunctionSelection ?? []);
    this.rates = $state.raw(formData.ResourceRateSelection ?? []);
    const [start, end] = record
      ? [json2date(record.DateStart), json2date(record.DateEnd)]
      : proposedPeriod(formData, options.job);
    this.input = $state({
      /** The kind of a new one, by the name that the request for its lists takes. */
      IdResourceType: 'staff',
      IdResourceFunction: (record ?? this.functions[0])?.IdResourceFunction ?? null,
      Factor: record ? storedQuantity(record) : 1,
      DateStart: start,
      DateEnd: end,
      IdResourceRate: (record ?? this.rates[0])?.IdResourceRate ?? null,
    });
    this.prices = $state(record ? storedValues(record) : valuesOfRate(this.rates[0]));
  }

  resourceTypChanged(): Promise<void> {
    this.functions = [];
    this.input.IdResourceFunction = null;
    return this.resourceFunctionChanged();
  }

  async resourceFunctionChanged(): Promise<void> {
    this.listsFit = false;
    this.rates = [];
    this.input.IdResourceRate = null;
    this.prices = {};
    return this.loadLists();
  }

  async loadLists(): Promise<void> {
    if (this.record && !this.record.IdResourceType) this.lists.errorHandling = 'ResourceTyp not selected.';
    else await this.lists.load();
  }

  resourceRateChanged(): void {
    const { IdResourceRate: id } = this.input;
    this.prices = valuesOfRate(this.rates.find(({ IdResourceRate }) => IdResourceRate === id));
  }

  async #loadLists(signal: AbortSignal): Promise<void> {
    const { input, record } = this;
    const query = {
      idjob: this.options.job.IdJob,
      resourcetype: record?.IdResourceType ?? input.IdResourceType,
      idresourcefunction: input.IdResourceFunction ?? undefined,
    };
    const formData = await getDataWait<ResourceFormData | null>('Resources/GetFormData/', query, signal);
    this.functions = formData?.ResourceFunctionSelection ?? [];
    this.rates = formData?.ResourceRateSelection ?? [];
    input.IdResourceFunction ??= this.functions[0]?.IdResourceFunction ?? null;
    const stored = this.rates.find(({ IdResourceRate }) => IdResourceRate === record?.IdResourceRate);
    const rate = stored ?? this.rates[0];
    input.IdResourceRate = rate?.IdResourceRate ?? null;
    // What the user has entered meanwhile stays.
    this.prices = { ...valuesOfRate(rate), ...this.prices };
    this.listsFit = true;
  }

  async saveResourceAllocation(): Promise<void> {
    let answer: SaveResponse | null | undefined;
    const isSaved = await this.send(
      async () => (answer = await saveData('Resources/Save/', this.#request())),
    );
    if (isSaved) await this.options.onsaved(answer?.ID);
  }

  async deleteResourceAllocation(): Promise<void> {
    const path = `Resources/Delete/${this.record?.IdResourceFunctionAllocation}`;
    if (await this.sendDelete(() => saveData(path, {}))) await this.options.onchanged();
  }

  protected override reload(): unknown {
    return this.options.onchanged();
  }

  #request(): ResourceSaveRequest<Date | null> {
    const { input, record } = this;
    return {
      IdResourceFunction: asText(input.IdResourceFunction),
      Factor: String(input.Factor),
      DateStart: input.DateStart,
      DateEnd: input.DateEnd,
      IdResourceRate: asText(input.IdResourceRate),
      IdObject: this.options.job.IdJob,
      IdTable: e_Table.TableJob,
      // The kind of a new one follows from its function.
      ...(record && {
        IdResourceType: record.IdResourceType,
        IdResourceFunctionAllocation: record.IdResourceFunctionAllocation,
      }),
      ...(this.priceBlock === 'form' && { ...this.prices, SetPrices: true }),
    };
  }
}
