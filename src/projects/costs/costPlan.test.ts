/*
 * Checks which requests the changes to a cost plan send, with the two server functions replaced by
 * mocks. Each test opens a view through `openPlan`, makes its changes, and looks at the posted
 * paths, the message or `isFixed`. The mocks are shared, so each opening resets their calls and
 * answers.
 */
import { expect, test, vi } from 'vitest';
import { RequestFailure } from '../../core/server/requests';
import { CostplanView } from './costPlan.svelte';
import type { CostPlan } from './records';

/**
 * Vitest moves `vi.mock` above the imports, so the mocks that it hands out have to exist that
 * early too.
 */
const { getDataWait, saveData } = vi.hoisted(() => ({ getDataWait: vi.fn(), saveData: vi.fn() }));
// The rest of the module stays real: `Changes` tells a refusal by `instanceof RequestFailure`.
vi.mock('../../core/server/requests', async (load) => ({ ...(await load<object>()), getDataWait, saveData }));

const plan: CostPlan = {
  ...{ DiscountPercent: 100 / 3, DiscountValue: 100.1, RentalPriceSum: 1000.3 },
  ...{ CalcRentalPriceSum: 1200 },
};

async function openPlan(own: CostPlan = {}) {
  getDataWait.mockReset().mockResolvedValue([{ ...plan, ...own }]);
  saveData.mockReset().mockResolvedValue({ Success: true });
  const view = new CostplanView('Jobs/Costplan/7', '€', { IdJob: 7, vatTypes: [] });
  await view.load();
  return view;
}

const posted = () => saveData.mock.calls.map(([path]) => path);
const fixed = { FixRealAllowanceFactor: true };

// An undefined path means that nothing may be posted. 950.2 is 1000.3 - (150.2 - 100.1), and a
// factor of 1e-7 has to go out without exponent. The proposed total passes despite the fixed
// discount, because only `#changeAmount` refuses.
test.each<[path: string | undefined, change: (view: CostplanView) => Promise<void>, CostPlan?]>([
  ['SetDiscount/7?value=0.93&fix=1', (view) => view.setDiscountPercent(7)],
  ['SetDiscount/7?value=0.0000001&fix=1', (view) => view.setDiscountPercent(99.99999)],
  ['SetDiscount/7?value=0.66666666666667&fix=0', (view) => view.fixDiscount(false)],
  [undefined, (view) => view.fixDiscount(true), { DiscountPercent: null }],
  ['SetRentalPrice/7?value=950.2', (view) => view.setDiscountValue(150.2)],
  ['SetRentalPrice/7?value=1200', (view) => view.applyProposedTotal(), fixed],
])('a change posts %s', async (path, change, own = {}) => {
  await change(await openPlan(own));
  expect(posted()).toEqual(path ? [`Jobs/${path}`] : []);
});

test('an amount is refused where the discount is fixed, and the box shows what the changes will make of it', async () => {
  const view = await openPlan(fixed);
  // Without a watcher the refusal would reject the promise instead of becoming the message.
  view.changes.watch();
  await view.setDiscountValue(150);
  expect([posted(), view.changes.message?.lines]).toEqual([[], [expect.stringContaining('fixiert')]]);

  saveData.mockRejectedValueOnce(new RequestFailure(0, 'error'));
  const changes = [view.fixDiscount(true), view.fixDiscount(false)];
  // The last change called decides while both are queued. Afterwards the reloaded plan does, and
  // the mock still has it fixed.
  expect(view.isFixed).toBe(false);
  await Promise.all(changes);
  expect(view.isFixed).toBe(true);
});

test('a change is reckoned from the plan that the one before has brought', async () => {
  const view = await openPlan();
  getDataWait.mockResolvedValue([{ RentalPriceSum: 500, DiscountValue: 20 }]);
  await Promise.all([view.setTotal(500), view.setDiscountValue(50)]);
  // 470 is 500 - (50 - 20). Reckoned from the first plan it would be 1050.4.
  expect(posted()).toEqual(['Jobs/SetRentalPrice/7?value=500', 'Jobs/SetRentalPrice/7?value=470']);
});

test('a change waits for the plan that is on its way', async () => {
  const view = await openPlan();
  const later = (answer: CostPlan[]) => new Promise((resolve) => setTimeout(resolve, 0, answer));
  getDataWait.mockReturnValue(later([{ RentalPriceSum: 500, DiscountValue: 20 }]));
  await Promise.all([view.load(), view.setDiscountValue(50)]);
  expect(posted()).toEqual(['Jobs/SetRentalPrice/7?value=470']);
});

test('a refusal outlasts the changes behind it, and goes to the page once the plan is out of sight', async () => {
  const view = await openPlan();
  const refusal = new RequestFailure(200, 'OK', { Success: false, Message: 'Closed.' });
  const hide = view.changes.watch();
  saveData.mockRejectedValueOnce(refusal);
  await Promise.all([view.setTotal(500), view.setVatType(2)]);
  expect(view.changes.message?.lines).toEqual(['Closed.']);
  // Once for the opening and once after each change, the refused one included.
  expect(getDataWait).toHaveBeenCalledTimes(3);

  hide();
  saveData.mockRejectedValueOnce(refusal);
  // With no watcher left `show` throws, which also skips the reload. The queue must still take the
  // next change.
  await expect(view.setTotal(500)).rejects.toBe(refusal);
  await view.setVatType(3);
  expect(posted().at(-1)).toBe('Jobs/SetVatType/7?idvattype=3');
});
