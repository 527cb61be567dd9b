/*
 * Opens the form of one expense, new or stored, and saves or deletes it. The dialog's loader
 * fetches the expense types first, since the form derives its opening values from them. From then
 * on the chosen type decides whether an amount or a distance counts, and the request is built from
 * the inputs only when it is sent.
 */
import type { FoundObject } from '../../common/answers/autoComplete';
import { startOfDay } from '../../common/time/dates';
import { Dialog } from '../../common/dialog.svelte';
import type { Opening } from '../../common/opening.svelte';
import { e_Table } from '../../core/enumerations';
import { getDataWait } from '../../core/server/requests';
import type {
  TimeCardExpense,
  TimeCardExpenseSaveRequest,
  TimeCardExpenseType,
  TimeCardFormData,
} from '../records';
import { rules } from '../rules';
import { TimeCardForm, type OnChanged } from './timeCardForm';

interface ExpenseOptions {
  /** Missing for a new one. */
  expense: TimeCardExpense | undefined;
  day: Date;
  onchanged: OnChanged;
}

export class ExpenseDialog extends Dialog<ExpenseForm> {
  constructor(readonly options: ExpenseOptions) {
    super((opening) => loadForm(opening, options));
  }
}

async function loadForm(opening: Opening, options: ExpenseOptions): Promise<ExpenseForm> {
  // From 6.6 the request names the type of the stored expense; for a new one, and in older
  // versions, it names none.
  const expensetype = rules.hasTravelExpenses
    ? (options.expense?.IdTimeCardExpenseType ?? undefined)
    : undefined;
  const query = { expensemode: 1, expensetype };
  const formData = await getDataWait<TimeCardFormData | null>('TimeCard/GetFormData', query, opening.signal);
  return new ExpenseForm(opening, options, formData?.ExpenseTypes ?? []);
}

/** An amount, or for travel the kilometres: the server works out what they cost. */
class ExpenseForm extends TimeCardForm {
  readonly expense: TimeCardExpense | undefined;
  readonly input;
  /**
   * Once set, it stays so for as long as the form is open, and no later choice of a type touches
   * the costs.
   */
  #hasOwnCosts = false;

  constructor(
    opening: Opening,
    { expense, day, onchanged }: ExpenseOptions,
    readonly types: TimeCardExpenseType[],
  ) {
    super(opening, onchanged);
    this.expense = expense;
    // A new expense takes the first type and its default cost, or null and 0 if there are no
    // types. A stored one without costs shows 0 and not the default of its type, and a missing
    // distance stays null.
    this.input = $state({
      IdTimeCardExpenseType: expense?.IdTimeCardExpenseType || (types[0]?.Id ?? null),
      IdProject: expense ? (expense.IdObject ?? undefined) : 0,
      projectCaption: expense?.Caption ?? '',
      Costs: ((expense ? expense.Costs : types[0]?.DefaultCost) ?? 0) as number | null,
      Distance: expense ? (expense.Distance ?? null) : 1,
      WorkingDay: day,
      Comment: expense?.Comment ?? '',
    });
  }

  /**
   * Looked up anew at each read, so it follows the input. With no match the expense is no travel
   * and the rate is 0.
   */
  get #type(): TimeCardExpenseType | undefined {
    return this.types.find(({ Id }) => Id === this.input.IdTimeCardExpenseType);
  }

  get isTravelExpense(): boolean {
    return rules.hasTravelExpenses && this.#type?.IsTravelExpense === true;
  }

  /** Of one kilometre. */
  get rate(): number {
    return this.#type?.DefaultCost ?? 0;
  }

  /**
   * A caption without an id still gives a project, with the id 0; null needs both to be missing.
   */
  get project(): FoundObject | null {
    const { IdProject, projectCaption } = this.input;
    return IdProject || projectCaption ? { id: IdProject ?? 0, caption: projectCaption } : null;
  }

  set project(project: FoundObject | null | undefined) {
    this.input.IdProject = project?.id ?? 0;
    this.input.projectCaption = project?.caption ?? '';
  }

  searchProject(text: string, signal: AbortSignal): Promise<FoundObject[] | undefined> {
    return this.search(e_Table.TableProject, text, signal);
  }

  /** An amount that the user has entered, as from a receipt, holds for any type. */
  enterCosts(Costs: number | null): void {
    this.input.Costs = Costs;
    this.#hasOwnCosts = true;
  }

  /**
   * The distance goes back to 1 even where the user's own costs stay. If a type with a default of
   * 25 is followed by one without any, the costs become 0 from 6.6, while before that the 25
   * stays.
   */
  takeDefaultsOfType(): void {
    this.input.Distance = 1;
    if (this.#hasOwnCosts) return;
    this.input.Costs = this.#type?.DefaultCost ?? (rules.hasTravelExpenses ? 0 : this.input.Costs);
  }

  async saveTimetrackingExpenseItem(): Promise<void> {
    const { expense, input } = this;
    // The working day can be changed in the form, hence `postEntry`, which leaves the shown day in
    // place. A new expense has no id to pass, so that of the answer is used.
    await this.send(() =>
      this.postEntry('TimeCard/SaveExpense', this.#request(), input.WorkingDay, expense?.IdTimeCardExpense),
    );
  }

  async deleteTimetrackingExpenseItem(): Promise<void> {
    // Needs a stored expense, whose id is part of the path. Without a day, the one that shows is
    // loaded again.
    await this.sendDelete(() => this.post(`TimeCard/DeleteExpense/${this.expense?.IdTimeCardExpense}`, {}));
  }

  #request(): TimeCardExpenseSaveRequest {
    const { IdTimeCardExpenseType, IdProject, Costs, Distance, WorkingDay, Comment } = this.input;
    return {
      IdTimeCardExpense: this.expense?.IdTimeCardExpense ?? 0,
      IdTimeCardExpenseType,
      ...(this.isTravelExpense ? { Distance } : { Costs }),
      Comment,
      WorkingDay: startOfDay(WorkingDay),
      IdProject,
    };
  }
}
