/*
 * Fills the inputs from a stored line or from defaults, and sends them to the server to save or
 * delete the line. A save builds its body in #request and goes through saveAndAskScript; only if
 * that succeeds does the form close and report the change. The id of a newly saved line is
 * remembered, so that a second save from the same form names that line.
 */
import type { Key } from '../../common/answers/newestAnswer.svelte';
import type { Opening } from '../../common/opening.svelte';
import type { SaveResponse } from '../../core/records';
import { saveData } from '../../core/server/requests';
import { FormState } from '../../ui';
import { groupTextOf, lineTypes } from './booking';
import type { FreeLineData, GroupChoice, LineItemDetails } from './records';
import { saveAndAskScript, type AfterSave } from './requests';
import { rules } from './rules';

interface FreeLineOptions {
  IdJob: number;
  afterSave: AfterSave;
  /** The job's bill has changed, perhaps by a line that was saved. */
  onchanged: (savedLine?: Key) => unknown;
}

/** A line with a name and a price of its own, and without an item. */
export class FreeLineForm extends FormState {
  readonly input;
  /** The id that a new line got, in case a customizing script keeps the form open and it is saved again. */
  #savedId: number | null | undefined;

  /** Without `line` it is a new one. */
  constructor(
    opening: Opening,
    readonly groups: GroupChoice[],
    readonly line: LineItemDetails | undefined,
    readonly options: FreeLineOptions,
  ) {
    super(opening);
    // The first group is preset even for a stored line, which does no harm because #request sends
    // a group only while there is no id.
    this.input = $state({
      IdStockType2JobGroup: groups[0]?.Id ?? null,
      Quantity: line ? line.Quantity : 1,
      Caption: line ? line.Caption : '',
      TimeFactor: line ? line.TimeFactor : 1,
      Price: line ? line.Price : 0,
    });
  }

  /**
   * A stored line without AllowEdit counts as locked; a new one never is.
   */
  get isLocked(): boolean {
    return this.line !== undefined && !this.line.AllowEdit;
  }

  /**
   * A new line shows no days, and #request then leaves out its TimeFactor of 1.
   */
  get hasDays(): boolean {
    return rules.hasTerms && this.line !== undefined;
  }

  /**
   * Where days are shown, the line's own right to the price decides, and isLocked is not asked.
   */
  get mayEditPrice(): boolean {
    return this.hasDays ? this.line?.AllowPriceEdit === true : !this.isLocked;
  }

  async saveFreeLine(): Promise<void> {
    const { afterSave, onchanged } = this.options;
    const save = async () => {
      // `??=` keeps the first id, whatever later answers bring.
      const keepId = (answer: SaveResponse | null) => (this.#savedId ??= answer?.ID);
      // Ends here with the form still open; an id that has arrived by then is kept for the next
      // try.
      if (!(await saveAndAskScript('Items/SaveFreeLine', this.#request(), afterSave, keepId))) return;
      this.close();
      onchanged(this.line?.IdStockType2Job ?? this.#savedId);
    };
    // `save` closes the form itself once it has succeeded, hence staysOpen.
    await this.send(save, { staysOpen: true });
  }

  async deleteFreeLine(): Promise<void> {
    const id = this.line?.IdStockType2Job;
    // Without an id nothing is sent. After a delete onchanged gets no id, as there is no saved
    // line to point to.
    if (id && (await this.sendDelete(() => saveData(`Items/DeleteFreeLine/${id}`, {}))))
      this.options.onchanged();
  }

  protected override reload(): unknown {
    return this.options.onchanged();
  }

  #request(): FreeLineData {
    const { IdStockType2JobGroup, Quantity, Caption, TimeFactor, Price } = this.input;
    // Missing or 0 means a new line: the body then carries the group instead of an id.
    const IdStockType2Job = this.line?.IdStockType2Job ?? this.#savedId;
    return {
      ...(!IdStockType2Job && { IdStockType2JobGroup: groupTextOf(IdStockType2JobGroup, this.groups) }),
      Quantity: Quantity?.toString() ?? null,
      Caption,
      ...(this.hasDays && { TimeFactor }),
      Price,
      ...(IdStockType2Job && { IdStockType2Job }),
      IdJob: this.options.IdJob,
      IdStockType2JobType: lineTypes.free,
    };
  }
}
