/*
 * Calculates the cost plans of jobs and projects, changes the terms they rest on, and keeps the
 * fixed costs booked on jobs. `amountsOf` works out the figures of one job from its bill, planned
 * functions, fixed costs and terms; `planOf` adds them up for the jobs it is given. Setting a
 * discount, price or tax type stores new terms and no totals, so the next plan is calculated
 * afresh. Fixed costs flow into the plan through their `CustomerShare`.
 */
import type {
  CostPlan,
  FixedCost,
  FixedCostFormData,
  FixedCostListEntry,
  FixedCostSaveRequest,
} from '../../../src/projects/costs/records';
import { cents } from '../../amounts';
import type { Data } from '../../data';
import { totalOf } from '../../data/bills';
import { fixedCostTypes, type BookedCost, type Terms } from '../../data/costs';
import { vatTypes, type Job } from '../../data/projects';
import { resourceTypes, type ResourceType } from '../../data/staff/resourceFunctions';
import { totalsOf } from '../../data/staff/resources';
import { chosen, found, saved, type Call, type Feature } from '../../feature';
import { missingName } from '../../refusals';
import { say } from '../../texts';
import type { User } from '../../users';
import { jobsOf, rightsOfJob, rightsOfProject, visibleJob, visibleProject } from './projectRights';

/**
 * The total goes through `cents` once, after adding, so that the rows don't each bring a rounding
 * difference.
 */
const sum = <Row>(rows: Row[], amountOf: (row: Row) => number): number =>
  cents(rows.reduce((total, row) => total + amountOf(row), 0));

const cannotChange = say(
  'Das kann in diesem Job nicht mehr geändert werden.',
  'This can no longer be changed in this job.',
  'Cela ne peut plus être modifié dans ce job.',
);

/** The figures that add up over a project's jobs. The discount is one on the items alone. */
function amountsOf(data: Data, job: Job) {
  const { factor, IdVatType, manufacturing, rooms } = data.costs.termsOf(job);
  const fixedCosts = data.costs.fixedCostsOf(job);
  // Functions are matched by the job object itself, not by its id, so `job` must be the stored one
  // and not a copy.
  const planned = [...data.plannedFunctions.values()].filter(({ Job }) => Job === job);
  // Without a type this adds up all planned functions, with one just those of that type.
  const total = (name: 'TotalPrice' | 'TotalCosts', type?: ResourceType): number =>
    sum(planned, (one) => (!type || one.Function.Type === type ? totalsOf(one)[name] : 0));

  const rent = sum(data.bills.linesOf(job), totalOf);
  const ItemIncome = rent + manufacturing;
  // The factor is what remains to be paid. With items for 1000, a factor of 0.9 and 500 for
  // everything else, the discount is 100, `undiscounted` is 1500 and `RentalPriceSum` is 1400. A
  // tax of 20 percent would then add 280.
  const DiscountValue = cents(ItemIncome * (1 - factor));
  const undiscounted =
    ItemIncome + total('TotalPrice') + rooms + sum(fixedCosts, (cost) => cost.CustomerShare);
  const RentalPriceSum = cents(undiscounted - DiscountValue);
  const Tax = cents(
    (RentalPriceSum * found(vatTypes.find((type) => type.IdVatType === IdVatType)).percent) / 100,
  );
  // The planned expense for items is 35 percent of the rent; manufacturing is left out of it. Each
  // field must be a number that may be summed over jobs, because `planOf` adds up whatever it
  // finds here. Percentages therefore don't belong in this object.
  return {
    ItemIncome,
    ItemExpensePlan: rent * 0.35,
    ItemTotalManufacturingPrice: manufacturing,
    StaffIncome: total('TotalPrice', resourceTypes.staff),
    StaffExpensePlan: total('TotalCosts', resourceTypes.staff),
    VehicleIncome: total('TotalPrice', resourceTypes.vehicle),
    VehicleExpensePlan: total('TotalCosts', resourceTypes.vehicle),
    GenResIncome: total('TotalPrice', resourceTypes.generic),
    GenResExpensePlan: total('TotalCosts', resourceTypes.generic),
    ResourceIncome: total('TotalPrice'),
    ResourceExpensePlan: total('TotalCosts'),
    RoomIncome: rooms,
    DiscountValue,
    RentalPriceSum,
    undiscounted,
    Tax,
    RentalPriceSumInc: RentalPriceSum + Tax,
  };
}

type Amounts = ReturnType<typeof amountsOf>;

function planOf(data: Data, jobs: Job[], { since }: Call): CostPlan[] {
  const all = jobs.map((job) => amountsOf(data, job));
  // A project without jobs has no plan, and there would be no first entry to take the names from.
  if (!all[0]) return [];
  const names = Object.keys(all[0]) as (keyof Amounts)[];
  // `undiscounted` is taken out here because the answer carries it under a name that depends on
  // the version.
  const { undiscounted, ...amounts } = Object.fromEntries(
    names.map((name) => [name, sum(all, (one) => one[name])]),
  ) as Amounts;
  // The percentage comes from the sums, not from averaging the jobs: discounts of 100 on 1000 and
  // 0 on 500 give 6.67 percent. Without item income it is 0, which avoids dividing by zero.
  const DiscountPercent = amounts.ItemIncome && (100 * amounts.DiscountValue) / amounts.ItemIncome;
  const proposed = since('6.4') ? 'CalcRentalPriceSum' : 'RentalPriceSumNoDiscount';
  return [{ ...amounts, DiscountPercent, [proposed]: undiscounted }];
}

/** The cost plans of projects and jobs. */
export const costPlans: Feature = ({ get, post, data }) => {
  get(
    'Projects/Costplan/:id',
    (call) => {
      const { id, user } = call;
      const project = found(
        visibleProject(data, id, user),
        (it) => rightsOfProject(it, user).AllowCostplanView,
      );
      return planOf(data, jobsOf(data, project), call);
    },
    'AllowProjectView',
  );

  get(
    'Jobs/Costplan/:id',
    (call): CostPlan[] => {
      const { id, user } = call;
      const job = found(visibleJob(data, id, user), (it) => rightsOfJob(data, it, user).AllowCostplanView);
      const { factor, isFixed, IdVatType } = data.costs.termsOf(job);
      // The factor gives the exact percentage, while the plan derives its own from an amount in
      // cents and shows 0 for a job without items. `toFixed` removes the noise of binary
      // fractions: a factor of 0.9 would otherwise give 9.999999999999998 instead of 10.
      const DiscountPercent = Number((100 * (1 - factor)).toFixed(10));
      return planOf(data, [job], call).map((plan) => ({
        ...plan,
        DiscountPercent,
        FixRealAllowanceFactor: isFixed,
        IdVatType,
      }));
    },
    'AllowProjectView',
  );

  /** `change` gives the new terms, or the text that refuses them. */
  function onChange(
    path: string,
    change: (query: URLSearchParams, job: Job) => Partial<Terms> | string,
  ): void {
    post(
      `Jobs/${path}/:id`,
      ({ id, user, query, refuse }) => {
        const job = visibleJob(data, id, user);
        // `change` runs only for users who may edit the plan. A string as its result is a refusal,
        // anything else is taken as terms.
        const terms = rightsOfJob(data, job, user).AllowCostplanEdit ? change(query, job) : cannotChange;
        if (typeof terms === 'string') return refuse(terms);
        // The terms are changed in place, and those that `change` leaves out keep their values.
        // Setting a price, for instance, doesn't touch the tax type.
        Object.assign(data.costs.termsOf(job), terms);
        return saved(id);
      },
      'AllowProjectView',
    );
  }

  const tooLow = say(
    'Der Rabatt kann nicht höher sein als der Preis des Materials.',
    'The discount cannot exceed the price of the items.',
    'La remise ne peut pas dépasser le prix du matériel.',
  );

  onChange('SetDiscount', (query) => {
    // `value` is the factor, not the percentage: 0.9 means 10 percent off. A negative factor would
    // take off more than the items cost, and text that is no number fails the comparison as well.
    const factor = Number(query.get('value'));
    return factor >= 0 ? { factor, isFixed: query.get('fix') === '1' } : tooLow;
  });

  // Turns a wanted price before tax into a factor. Since the discount lies on the items alone,
  // they bear the whole difference: with items for 1000 and 1500 in all, a price of 1400 gives
  // 0.9. A price of 400 would need -0.1 and is refused.
  onChange('SetRentalPrice', (query, job) => {
    if (data.costs.termsOf(job).isFixed) {
      return say('Der Rabatt ist fixiert.', 'The discount is fixed.', 'La remise est fixée.');
    }
    const { ItemIncome, undiscounted } = amountsOf(data, job);
    const discount = cents(undiscounted - Number(query.get('value')));
    // An unchanged price is handled apart, because 0 / 0 would be NaN for a job without items. Any
    // other price for such a job divides by zero and is refused, by the sign or by `isFinite`.
    const factor = discount === 0 ? 1 : 1 - discount / ItemIncome;
    return factor >= 0 && Number.isFinite(factor) ? { factor } : tooLow;
  });

  // The id is taken from the tax type that was found, so an unknown number never gets into the
  // terms.
  onChange('SetVatType', (query) => ({
    IdVatType: found(vatTypes.find(({ IdVatType }) => IdVatType === Number(query.get('idvattype'))))
      .IdVatType,
  }));
};

function entryOf(cost: BookedCost, { query, user }: Call): FixedCostListEntry {
  const { IdFixedCost, Caption, Type, Cost, CustomerShare, Job } = cost;
  // `||` also skips an empty company name, so that a supplier without one appears under the
  // surname of its contact.
  const Supplier = cost.Supplier?.Company || cost.Supplier?.PrimaryContact?.Surname || null;
  if (query.get('style') !== 'compact') {
    return { IdFixedCost, Caption, FixedCostType: Type.Caption, Cost, CustomerShare, Supplier };
  }
  // In English 1234.5 becomes "1,234.50". The filter below drops a missing supplier, which would
  // otherwise leave a comma at the end.
  const amount = Cost.toLocaleString(user.GlobalizeCulture ?? 'en', { minimumFractionDigits: 2 });
  const PostCaption = [`${amount} ${Job.CurrencySymbol}`, Supplier].filter(Boolean).join(', ');
  return { IdFixedCost, IdT: 93, Caption, PreCaption: Type.Caption, PostCaption };
}

/** What is booked on jobs beside items and resources. */
export const fixedCosts: Feature = ({ get, post, data }) => {
  // The routes that touch a job's costs get the job through here, which ties them to the right to
  // view fixed costs.
  const jobOf = (id: number, user: User): Job =>
    found(visibleJob(data, id, user), (job) => rightsOfJob(data, job, user).AllowFixedCostView);
  // A locked cost can't be edited whatever the rights are. For a new cost, the rights on the job
  // decide alone.
  const mayEdit = (job: Job, user: User, cost?: BookedCost | null): boolean =>
    rightsOfJob(data, job, user).AllowFixedCostEdit && !cost?.isLocked;

  get(
    'FixedCosts/List2Job/:id',
    (call) => data.costs.fixedCostsOf(jobOf(call.id, call.user)).map((cost) => entryOf(cost, call)),
    'AllowProjectView',
  );

  get(
    'FixedCosts/Details/:id',
    ({ id, user }): FixedCost => {
      // The cost is fetched by its id alone; the call of `jobOf` under `AllowEdit` is what ties
      // the answer to the user's rights, so it has to stay even if that field goes.
      const cost = found(data.costs.fixedCosts.get(id));
      const { Job, Type, Caption, Cost, CustomerShare, Supplier } = cost;
      return {
        IdFixedCost: id,
        IdJob: Job.IdJob,
        Caption,
        Cost,
        CustomerShare,
        Supplier,
        IdFixedCostType: Type.IdFixedCostType,
        FixedCostType: Type.Caption,
        AllowEdit: mayEdit(jobOf(Job.IdJob, user), user, cost),
      };
    },
    'AllowProjectView',
  );

  get(
    'FixedCosts/GetFormData/:id?',
    (): FixedCostFormData => ({ FixedCostTypes: Object.values(fixedCostTypes) }),
    'AllowProjectView',
  );

  post<FixedCostSaveRequest>(
    'FixedCosts/Save',
    ({ body, user, refuse }) => {
      const before = chosen(data.costs.fixedCosts, body.IdFixedCost);
      // For a stored cost its own job counts, whatever `IdJob` the body names. Rights are thus
      // checked on the job that really holds the cost, and saving can't move it to another.
      const Job = jobOf(before?.Job.IdJob ?? body.IdJob, user);
      if (!mayEdit(Job, user, before)) return refuse(cannotChange);
      if (!body.Caption?.trim()) {
        return refuse({ Caption: missingName });
      }
      // The present type of the cost is added to the choices, so that a cost can keep a type that
      // is not among the regular ones.
      const types = [...Object.values(fixedCostTypes), before?.Type];
      const values = {
        Type: found(types.find((type) => type?.IdFixedCostType === body.IdFixedCostType)),
        Caption: body.Caption,
        Cost: body.Cost ?? 0,
        CustomerShare: body.CustomerShare ?? 0,
        Supplier: chosen(data.addresses, body.Supplier?.IdAddress),
      };
      // `values` has no job, so a stored cost is updated in place and stays where it is.
      const cost = before ? Object.assign(before, values) : data.costs.fixedCosts.add({ Job, ...values });
      return saved(cost.IdFixedCost);
    },
    'AllowProjectView',
  );
};
