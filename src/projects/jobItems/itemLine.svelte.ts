import { NewestAnswer, type Key } from '../../common/answers/newestAnswer.svelte';
import type { Opening } from '../../common/opening.svelte';
import { RequestFailure, saveData } from '../../core/server/requests';
import type { ItemAttachments, ItemAvailability } from '../../items';
import { FormState } from '../../ui';
import type { JobDetails } from '../records';
import {
  bookingOf,
  deletionOf,
  discountOf,
  groupNameOf,
  markOf,
  priceOf,
  updateOf,
  type LineInput,
} from './booking';
import type { OpenedLine } from './openLine';
import type { GroupChoice, LineItemDetails } from './records';
import { loadLine, saveAndAskScript, type AfterSave } from './requests';
import { rules } from './rules';

interface ItemLineOptions {
  job: JobDetails;
  isNew: boolean;
  afterSave: AfterSave;
  /** The job's bill has changed, perhaps by a line that was saved. */
  onchanged: (savedLine?: Key) => unknown;
  /** The line is saved with all its steps, or deleted. */
  ondone: () => unknown;
}

/** So many of one item on a job: a new line, or one that is booked. */
export class ItemLineForm extends FormState {
  readonly job: JobDetails;
  readonly groups: GroupChoice[];
  readonly attachments: ItemAttachments;
  readonly availability: ItemAvailability;
  /** As the server has it, with what this form has booked since. */
  line: LineItemDetails;
  /** True until the server has accepted a booking. */
  isNew: boolean;
  /** The answer to a booking was lost: the server may have it all the same. */
  #mayBeBooked = false;
  readonly input: LineInput;
  /** Follows the price, and is never sent. */
  discount = $state<number | null>(0);
  /** The days and the price that the user has entered. Another group brings only the rest of its terms. */
  readonly #entered: Partial<LineInput> = {};
  /** A new line's details for the group that was chosen last. */
  readonly ofGroup: NewestAnswer<void>;
  /** Days and price are still those of another group. */
  waitsForGroup = $state(false);
  readonly #options: ItemLineOptions;

  constructor(
    opening: Opening,
    { line, groups, attachments, availability }: OpenedLine,
    options: ItemLineOptions,
  ) {
    super(opening);
    const { job, isNew } = options;
    this.#options = options;
    this.job = job;
    this.groups = groups;
    this.attachments = attachments;
    this.availability = availability;
    this.line = $state.raw(line);
    this.isNew = $state(isNew);
    this.errors.marksInputs = false;
    const proposal = rules.lineBelongsToGroup ? Math.max(line.Quantity ?? 1, 1) : 1;
    this.input = $state({
      IdStockType2JobGroup: (isNew ? groups[0]?.Id : line.IdStockType2JobGroup) ?? null,
      Quantity: isNew ? proposal : (line.Quantity ?? 0),
      TimeFactor: null,
      Price: null,
    });
    this.#take(line);
    this.ofGroup = new NewestAnswer((signal) => this.#loadForGroup(signal), opening.signal);
  }

  get isLocked(): boolean {
    return !this.line.AllowEdit && (!this.isNew || rules.lineBelongsToGroup);
  }

  get groupName(): string {
    return this.line.Group ?? groupNameOf(this.line, this.groups);
  }

  get mark(): ReturnType<typeof markOf> {
    return rules.marksQuantity ? markOf(this.input.Quantity, this.line, this.availability.rows) : undefined;
  }

  async groupSelectionChanged(): Promise<void> {
    if (!rules.lineBelongsToGroup) return;
    this.waitsForGroup = true;
    await this.ofGroup.load();
  }

  enter(terms: Partial<LineInput>): void {
    Object.assign(this.input, terms);
    Object.assign(this.#entered, terms);
  }

  priceChanged(): void {
    this.discount = discountOf(this.input.Price, this.line.BasePrice);
  }

  discountChanged(): void {
    if (this.line.BasePrice) this.enter({ Price: priceOf(this.discount, this.line.BasePrice) });
  }

  async saveItem(): Promise<void> {
    await this.send(() => this.#save(), { staysOpen: true });
  }

  async deleteItem(): Promise<void> {
    if (await this.sendDelete(() => saveData('Items/Book', deletionOf(this.line)))) this.#finish();
  }

  protected override reload(): unknown {
    return this.#options.onchanged();
  }

  #take(line: LineItemDetails): void {
    this.line = line;
    const { TimeFactor = line.TimeFactor ?? null } = line.AllowTimeFactorEdit ? this.#entered : {};
    const { Price = line.Price ?? 0 } = line.AllowPriceEdit ? this.#entered : {};
    Object.assign(this.input, { TimeFactor, Price });
    this.priceChanged();
  }

  async #loadForGroup(signal: AbortSignal): Promise<void> {
    const idst2jg = this.input.IdStockType2JobGroup ?? 0;
    this.#take(await loadLine({ idst: this.line.IdStockType, idjob: this.job.IdJob, idst2jg }, signal));
    this.waitsForGroup = false;
  }

  async #save(): Promise<void> {
    const { input } = this;
    let booked: LineItemDetails | undefined;
    if (this.#mayBeBooked && this.line.IdStockType2Job) await this.#readQuantity(this.line.IdStockType2Job);
    try {
      const goesOn = await saveAndAskScript(
        'Items/Book',
        bookingOf(this, input),
        this.#options.afterSave,
        (answer) => (booked = this.#booked(input, answer?.ID)),
      );
      if (!goesOn) return this.#countAsBooked(booked);
      const update = updateOf(this.job, booked ?? this.line, input);
      if (update) await saveData('Items/SaveLine', update);
    } catch (failure) {
      this.#mayBeBooked = !booked && failure instanceof RequestFailure && failure.mayBeSaved;
      if (booked) {
        this.#countAsBooked(booked);
        this.#options.onchanged();
        if (this.availability.rows.length > 0) void this.availability.days.load();
      }
      throw failure;
    }
    this.close();
    this.#finish((booked ?? this.line).IdStockType2Job);
  }

  /** A booking sends the difference to what is there. */
  async #readQuantity(id: number): Promise<void> {
    const { Quantity } = await loadLine(id, this.opening.signal);
    this.line = { ...this.line, Quantity };
    this.#mayBeBooked = false;
  }

  #booked({ Quantity, IdStockType2JobGroup }: LineInput, id: number | null | undefined): LineItemDetails {
    const own = this.isNew && { IdStockType2Job: id, IdStockType2JobGroup, Group: null };
    return { ...this.line, ...own, Quantity: Quantity ?? 1 };
  }

  /**
   * Whatever fails after the booking, another Save must not book this quantity again. Only a form that stays open
   * takes this over: it gets other fields and buttons by it, which would move everything while it still saves.
   */
  #countAsBooked(booked: LineItemDetails | undefined): void {
    if (!booked) return;
    this.line = booked;
    this.isNew = false;
  }

  #finish(savedLine?: Key): void {
    this.#options.ondone();
    this.#options.onchanged(savedLine);
  }
}
