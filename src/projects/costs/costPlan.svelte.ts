import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { roundTo } from '../../common/numbers';
import { texts } from '../../core/language/texts';
import { getDataWait, RequestFailure, saveData } from '../../core/server/requests';
import { Changes } from '../changes.svelte';
import type { JobDetails, JobFormData, ProjectDetails } from '../records';
import { proposedTotalOf } from './planRows';
import type { CostPlan } from './records';

/** A number for a query: with a decimal point, and without grouping or exponent. */
const plain = (number: number): string =>
  (number + 0).toLocaleString('en', { useGrouping: false, maximumFractionDigits: 20 });

const labels = texts({
  isFixed: [
    'Der Rabatt ist fixiert. Der Betrag wurde nicht übernommen.',
    'The discount is fixed. The amount was not applied.',
    "La remise est fixée. Le montant n'a pas été repris.",
  ],
});

/** The cost plan of a project or job as it shows. */
export class CostplanView {
  /** The server answers with a list, whose first entry is the plan. */
  readonly list: NewestAnswer<CostPlan[] | null>;
  readonly changes: Changes;
  readonly isOpen = $state({ items: true, resources: true, total: true });
  /** What the user's last change makes of `isFixed`, until the plan has been loaded again. */
  #fixing = $state.raw<{ isFixed: boolean }>();

  constructor(
    path: string,
    readonly currencySymbol: string | null | undefined,
    /** The job whose plan may be changed, with the VAT types on offer. */
    readonly editable?: { IdJob: number; vatTypes: JobFormData['VatTypeSelection'] },
  ) {
    // The requests go on after the job is closed, because a queued change needs the plan that the one before returns.
    this.list = new NewestAnswer((signal) => getDataWait(path, {}, signal));
    this.changes = new Changes(this.list);
  }

  /** Read-only whatever the project's rights: every change needs a job. */
  static ofProject({ IdProject, CurrencySymbol }: ProjectDetails): CostplanView {
    return new CostplanView(`Projects/Costplan/${IdProject}`, CurrencySymbol);
  }

  static ofJob(
    { IdJob, CurrencySymbol, AllowCostplanEdit }: JobDetails,
    formData?: JobFormData,
  ): CostplanView {
    const editable = AllowCostplanEdit ? { IdJob, vatTypes: formData?.VatTypeSelection } : undefined;
    return new CostplanView(`Jobs/Costplan/${IdJob}`, CurrencySymbol, editable);
  }

  load(): Promise<void> {
    return this.list.load();
  }

  /** Whether the percentage is fixed, so that the discount's amount and the total can't be entered. */
  get isFixed(): boolean {
    return this.#fixing?.isFixed ?? this.list.answer?.[0]?.FixRealAllowanceFactor === true;
  }

  /** A percentage that the user names is meant to stay, so it is fixed too. */
  setDiscountPercent(percent: number): Promise<void> {
    return this.#fix(
      true,
      this.changes.add(() => this.#postDiscount(percent, true)),
    );
  }

  fixDiscount(isFixed: boolean): Promise<void> {
    const post = ({ DiscountPercent }: CostPlan) =>
      DiscountPercent == null ? undefined : this.#postDiscount(DiscountPercent, isFixed);
    return this.#fix(isFixed, this.#changePlan(post));
  }

  /** The server takes no amount, only the total that follows from it. */
  setDiscountValue(amount: number): Promise<void> {
    return this.#changeAmount(({ RentalPriceSum, DiscountValue }) =>
      RentalPriceSum == null ? undefined : roundTo(RentalPriceSum - (amount - (DiscountValue ?? 0)), 6),
    );
  }

  setTotal(total: number): Promise<void> {
    return this.#changeAmount(() => total);
  }

  applyProposedTotal(): Promise<void> {
    return this.#changePlan((plan) => {
      const total = proposedTotalOf(plan);
      return total == null ? undefined : this.#postTotal(total);
    });
  }

  setVatType(id: number): Promise<void> {
    return this.changes.add(() => this.#post('SetVatType', `idvattype=${id}`));
  }

  /** Queues a change that depends on the plan's figures. After a failed load they are unknown, so nothing is sent. */
  #changePlan(post: (plan: CostPlan) => Promise<unknown> | undefined): Promise<void> {
    return this.changes.add(() => {
      const plan = this.list.errorHandling ? undefined : this.list.answer?.[0];
      return plan && post(plan);
    });
  }

  #changeAmount(totalOf: (plan: CostPlan) => number | undefined): Promise<void> {
    return this.#changePlan((plan) => {
      if (plan.FixRealAllowanceFactor) {
        return Promise.reject(new RequestFailure(200, 'OK', { Success: false, Message: labels.isFixed }));
      }
      const total = totalOf(plan);
      return total === undefined ? undefined : this.#postTotal(total);
    });
  }

  async #fix(isFixed: boolean, change: Promise<void>): Promise<void> {
    const fixing = (this.#fixing = { isFixed });
    try {
      await change;
    } finally {
      if (this.#fixing === fixing) this.#fixing = undefined;
    }
  }

  #postDiscount(percent: number, isFixed: boolean): Promise<unknown> {
    return this.#post('SetDiscount', `value=${plain(roundTo(1 - percent / 100, 14))}&fix=${Number(isFixed)}`);
  }

  #postTotal(total: number): Promise<unknown> {
    return this.#post('SetRentalPrice', `value=${plain(total)}`);
  }

  #post(action: string, query: string): Promise<unknown> {
    return saveData(`Jobs/${action}/${this.editable?.IdJob}?${query}`, {});
  }
}
