/*
 * Opens, fills and saves the form for one recording or qualification. `EntryDialog` fetches the
 * choices and the templates, then builds an `EntryForm`, which keeps the edits in `input` and
 * `times` and the offered choices in `formData`. After a change of work type `formData.load` has
 * to run: it asks for the new choices and replaces a table that is not among them, which also
 * clears the object. Saving waits for that answer first, so the request is built from values that
 * fit together.
 */
import type { FoundObject } from '../../common/answers/autoComplete';
import { choicesOf } from '../../common/choices';
import { atTime, isSameDate } from '../../common/time/dates';
import { Dialog } from '../../common/dialog.svelte';
import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { takenOut } from '../../common/answers/takenOut';
import type { Opening } from '../../common/opening.svelte';
import { getDataWait } from '../../core/server/requests';
import { texts } from '../../core/language/texts';
import type {
  Booking,
  TimeCardFormData,
  WorkQualificationSaveRequest,
  WorkTraceSaveRequest,
} from '../records';
import { rules } from '../rules';
import { dayOfTrace, fromMidnight, periodOfTrace, timeOf, traceDaysToEnd, type Period } from '../times';
import type { Preset, Template } from './entrySource';
import { EntryTimes } from './entryTimes.svelte';
import { TimeCardForm, type OnChanged } from './timeCardForm';

const labels = texts({
  endNotAfterStart: [
    'Das Enddatum muss größer als das Startdatum sein.',
    'The end date must exceed the start date.',
  ],
});

interface EntryOptions {
  preset: Preset;
  /** The day that shows. */
  day: Date;
  /** The form has neither date nor times: its button starts the recording. */
  isStartFromTemplate: boolean;
  onchanged: OnChanged;
}

async function askFormData(
  worktype: number | null | undefined,
  signal: AbortSignal,
): Promise<TimeCardFormData> {
  // Null, 0 and negative work types are left out of the query. An answer of null becomes an empty
  // object, so its lists read as undefined and need no check of the whole.
  const query = worktype && worktype > 0 ? { worktype } : {};
  return (await getDataWait<TimeCardFormData | null>('TimeCard/GetFormData', query, signal)) ?? {};
}

export class EntryDialog extends Dialog<EntryForm> {
  constructor(readonly options: EntryOptions) {
    super((opening) => loadForm(opening, options));
  }
}

async function loadForm(opening: Opening, options: EntryOptions): Promise<EntryForm> {
  const { isTrace, IdTimeCardWorkType } = options.preset;
  const formData = await askFormData(rules.opensWithWorkType ? IdTimeCardWorkType : null, opening.signal);
  const path = isTrace ? 'TimeCard/GetWorkTraceTemplates' : 'TimeCard/GetWorkQualificationTemplates';
  const templates = await getDataWait<Template[] | null>(path, {}, opening.signal);
  return new EntryForm(opening, options, formData, templates ?? []);
}

/** A recording or a qualification. Its work type decides which tables there are, its table which objects. */
export class EntryForm extends TimeCardForm {
  readonly preset: Preset;
  readonly input;
  readonly times: EntryTimes<Date | null>;
  /** The choices under the chosen work type. */
  readonly formData: NewestAnswer<TimeCardFormData>;
  /** The start and the end of a stored recording, or of the allocation or activity that a new one is made from. */
  readonly #given: Period | undefined;

  constructor(
    opening: Opening,
    readonly options: EntryOptions,
    formData: TimeCardFormData,
    readonly templates: Template[],
  ) {
    super(opening, options.onchanged);
    const preset = (this.preset = options.preset);
    const { start, end } = preset;
    // Only a stored entry takes its day from its own start. A new one asks `dayOfTrace`: an
    // allocation from 5 March 8:00 to 6 March 18:00, opened on 6 March, is recorded on the 6th.
    const storedStart = this.isStored ? start : null;
    const times = preset.isBlank
      ? fromMidnight(rules.newTraceMinutes)
      : { start: start ? timeOf(start) : null, end: end ? timeOf(end) : null };
    // Needs both ends. An activity without an end gives no period here, though its start still
    // fills the time field.
    this.#given = start && end ? { start, end } : undefined;
    this.times = new EntryTimes(times, {
      isNew: preset.isBlank === true,
      stored: this.isStored ? this.#given : undefined,
      tell: traceDaysToEnd,
    });
    // Has to exist before the checks further down, which write to it. `template` is a place in the
    // list, found by caption, and -1 when no template matches.
    this.input = $state({
      template: templates.findIndex(({ Caption }) => preset.template && Caption === preset.template.Caption),
      IdTimeCardWorkType: preset.IdTimeCardWorkType || null,
      IdTable: preset.IdTable ?? null,
      IdObject: preset.IdObject ?? null,
      objectCaption: preset.objectCaption ?? '',
      WorkingDate: (storedStart ?? dayOfTrace(options.day, preset)) as Date | null,
      WorkingMinutes: preset.WorkingMinutes ?? null,
      Comment: preset.Comment ?? '',
    });
    this.formData = new NewestAnswer((signal) => this.#askForWorkType(signal), opening.signal);
    // The choices that came with the opening are put in directly, so the form starts with its
    // tables and without a second request.
    this.formData.answer = formData;
    this.#keepOfferedWorkType(formData);
    // What an entry of the day is booked on stays, offered or not.
    if (preset.isBlank || this.input.IdTable === null) this.#keepOfferedTable(formData);
  }

  get isStored(): boolean {
    return this.preset.id !== undefined;
  }

  get tables() {
    return this.#tablesOf(this.formData.answer);
  }

  get showsTemplates(): boolean {
    return this.preset.isBlank === true && (this.templates.length > 0 || rules.showsEmptyTemplates);
  }

  /**
   * An id of null or 0 counts as no object, whatever caption is stored. The setter writes id and
   * caption together, so neither outlives the other.
   */
  get object(): FoundObject | null {
    const { IdObject, objectCaption } = this.input;
    return IdObject ? { id: IdObject, caption: objectCaption } : null;
  }

  set object(object: FoundObject | null | undefined) {
    this.input.IdObject = object?.id ?? null;
    this.input.objectCaption = object?.caption ?? '';
  }

  /** Without a table there is nothing to search in. */
  get isObjectLocked(): boolean {
    // Locked for null, 0 (the empty table), negative ids and the tables that the rules name.
    const { IdTable } = this.input;
    return !IdTable || IdTable < 0 || rules.lockedTables.includes(IdTable);
  }

  searchObject(text: string, signal: AbortSignal): Promise<FoundObject[] | undefined> {
    return this.search(this.input.IdTable ?? 0, text, signal);
  }

  /** An object's id means another object under another table. */
  setTableType(IdTable: number | null): void {
    // Choosing the same table again must not clear the object.
    if (IdTable === this.input.IdTable) return;
    this.input.IdTable = IdTable;
    this.object = null;
  }

  /**
   * Takes over what the template names and keeps the rest. The table goes first, because
   * `setTableType` clears the object. A template without a work type leaves the table alone, and
   * its object is taken only if its table is the chosen one already: with table 4 chosen, an
   * object of table 3 is ignored.
   */
  async chooseTemplate(index: number): Promise<void> {
    const { input } = this;
    const template = this.templates[index];
    if (!template) return;
    const { IdTimeCardWorkType, IdTable, IdObject, ObjectCaption, WorkingMinutes, Comment } = template;
    input.template = index;
    if (IdTimeCardWorkType && IdTable) this.setTableType(IdTable);
    if (IdObject && IdTable === input.IdTable) this.object = { id: IdObject, caption: ObjectCaption ?? '' };
    if (WorkingMinutes) input.WorkingMinutes = WorkingMinutes;
    // A missing comment keeps what was typed, null empties it. Minutes of 0 or null change
    // nothing.
    if (Comment !== undefined) input.Comment = Comment ?? '';
    if (!IdTimeCardWorkType) return;
    input.IdTimeCardWorkType = IdTimeCardWorkType;
    // Reads the work type from `input`, so that is set first. The answer can still replace the
    // table just taken over, if the work type does not offer it.
    await this.formData.load();
  }

  async saveTimetrackingItem(): Promise<void> {
    const steps = async () => {
      // Remembered before the wait, to notice when the answer takes the object away.
      const { object } = this;
      // The work type that was chosen last may not allow the table.
      await this.formData.whenAnswered();
      // Stops this save, so that the entry is not stored without its object unnoticed. On the next
      // attempt there is no object to lose, and the save goes through.
      if (object && !this.object) throw takenOut(object.caption);
      // The form may have been closed during the wait; then nothing is sent.
      const request = this.isOpen && !this.formData.errorHandling && this.#request();
      if (!request) return;
      await this.postEntry(...request, this.input.WorkingDate, this.preset.id);
      this.close();
    };
    // The steps close the form themselves, and only after the entry was posted. When they return
    // early it has to remain, with its message.
    await this.send(steps, { staysOpen: true });
  }

  /**
   * Only for a stored entry, since its id becomes part of the path.
   */
  async deleteTimetrackingItem(): Promise<void> {
    const path = this.preset.isTrace ? 'TimeCard/DeleteWorkTrace/' : 'TimeCard/DeleteWorkQualification/';
    await this.sendDelete(() => this.post(path + this.preset.id, {}));
  }

  /** The request that saves the entry. For times that can't be saved it shows a message and returns undefined. */
  #request(): [path: string, body: Booking] | undefined {
    const { IdTimeCardWorkType, IdTable, IdObject, Comment, WorkingDate, WorkingMinutes } = this.input;
    const booking = { IdTimeCardWorkType, IdTable, IdObject: IdObject ?? undefined, Comment };
    const { day, isStartFromTemplate } = this.options;
    // Comes before the check of the date, because a start from a template has neither date nor
    // times.
    if (isStartFromTemplate) return ['TimeCard/StartWorkTrace', booking];
    if (!WorkingDate) return undefined;
    if (!this.preset.isTrace) {
      // The shown day is sent with the time it carries. Another date gets the hour of the rules: 9
      // March goes out as 12:00 under 6.4 and as 0:00 under 6.5.
      const WorkingDay = isSameDate(WorkingDate, day) ? day : atTime(WorkingDate, rules.hourOfChosenDay, 0);
      const body: WorkQualificationSaveRequest = {
        ...booking,
        ID: this.preset.id,
        WorkingMinutes,
        WorkingDay,
      };
      return ['TimeCard/SaveWorkQualification', body];
    }
    const { start, end, daysToEnd } = this.times;
    // A missing time ends in the same message as an end that is not after the start. For a night
    // that starts on 5 March, 22:00 and 2:00 give an end on 6 March.
    const period = start && end && periodOfTrace(WorkingDate, { start, end }, this.#given, daysToEnd);
    if (!period) {
      this.errors.message = { kind: 'error', lines: [labels.endNotAfterStart] };
      return undefined;
    }
    // The name of the id field depends on the rules; for a new recording its value is undefined.
    const id = { [rules.traceIdField]: this.preset.id };
    const body: WorkTraceSaveRequest = { ...booking, ...id, TraceStart: period.start, TraceEnd: period.end };
    return ['TimeCard/SaveWorkTrace', body];
  }

  /**
   * Runs behind `formData.load`. The new choices are handed to the checks as an argument, because
   * `formData.answer` cannot hold them before this method has returned.
   */
  async #askForWorkType(signal: AbortSignal): Promise<TimeCardFormData> {
    const formData = await askFormData(this.input.IdTimeCardWorkType, signal);
    // Read after the request, so an object chosen in the meantime counts too.
    const { object } = this;
    this.#keepOfferedWorkType(formData);
    this.#keepOfferedTable(formData);
    if (object && !this.object) this.errors.show(takenOut(object.caption));
    return formData;
  }

  #tablesOf(formData: TimeCardFormData | undefined) {
    const tables = choicesOf(formData?.Tables, 'Id') ?? [];
    // The empty table stands first, so a recording whose table is not offered falls back to 0 and
    // not to the first real table.
    return this.preset.isTrace && rules.hasEmptyTable ? [{ id: 0, caption: '' }, ...tables] : tables;
  }

  /** A stored entry keeps its own, also when that is offered no longer. */
  #keepOfferedWorkType({ WorkTypes }: TimeCardFormData): void {
    const chosen = this.input.IdTimeCardWorkType;
    // A stored entry of type 9 keeps it where only 1 and 2 are offered. A new entry, or a stored
    // one without a type, moves to the first offered, or to null if there is none.
    const stays = (this.isStored && chosen) || WorkTypes?.some(({ Id }) => Id === chosen);
    if (!stays) this.input.IdTimeCardWorkType = WorkTypes?.[0]?.Id ?? null;
  }

  #keepOfferedTable(formData: TimeCardFormData): void {
    const tables = this.#tablesOf(formData);
    // Goes through `setTableType`, so that the object of the old table goes with it. With no
    // tables at all the table becomes null.
    if (!tables.some(({ id }) => id === this.input.IdTable)) this.setTableType(tables[0]?.id ?? null);
  }
}
