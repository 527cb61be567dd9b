/*
 * Opens FunctionDialog with mocked requests and checks what the form proposes, what it asks for
 * and what it sends on saving. openForm supplies the record and the form data, waits for the
 * dialog and returns its form; sent then reads the body of the first save. Because openForm resets
 * both mocks, a test has to set answers of its own after it.
 */
import { expect, test, vi } from 'vitest';
import { importAt } from '../../testing/setup';
import type { JobDetails } from '../records';
import type { ResourceFormData, ResourceFunctionAllocation } from './records';

const { getDataWait, saveData } = vi.hoisted(() => ({ getDataWait: vi.fn(), saveData: vi.fn() }));
vi.mock('../../core/server/requests', async (load) => ({ ...(await load<object>()), getDataWait, saveData }));

const job = { IdJob: 7, DayTimeOut: '2026-03-28T09:00:30' } as JobDetails;
const rate = (id: number) => ({ IdResourceRate: id, Caption: '', DayPayment: id * 100 });
const offering = (...rates: number[]): ResourceFormData => ({
  ResourceFunctionSelection: [{ IdResourceFunction: 4, Caption: '' }],
  ResourceRateSelection: rates.map(rate),
  AllowPriceEdit: true,
});
const stored: ResourceFunctionAllocation = {
  ...{
    IdResourceFunctionAllocation: 3,
    IdResourceType: 1,
    IdResourceFunction: 8,
    IdResourceRate: 2,
    Factor: 2,
  },
  ...{ DaysInAction: 3, HoursInAction: 7.5, DayPayment: 55, AllowEdit: true, AllowPriceEdit: true },
};

async function openForm(formData: ResourceFormData, record?: ResourceFunctionAllocation, version = '6.7') {
  const { FunctionDialog } = await importAt(version, () => import('./functionForm.svelte'));
  getDataWait.mockReset().mockImplementation(async (path) => (/Details/.test(path) ? record : formData));
  saveData.mockReset().mockResolvedValue({ Success: true });
  const id = record?.IdResourceFunctionAllocation;
  const dialog = new FunctionDialog({ job, id, onsaved: vi.fn(), onchanged: vi.fn() });
  await dialog.loaded;
  if (!dialog.content) throw new Error(String(dialog.errorHandling));
  return dialog.content;
}

const sent = () => saveData.mock.calls[0]?.[1];

test('without a whole proposal the period is one day from the start of the job', async () => {
  // A start without an end is no whole proposal, so both dates come from DayTimeOut. Where clocks
  // go forward on the 29th, as in much of Europe, adding 24 hours would give 10:00:30.
  const { input } = await openForm({ DefaultStartDate: '2026-01-01T08:00:00' });
  expect([input.DateStart, input.DateEnd]).toEqual([28, 29].map((day) => new Date(2026, 2, day, 9, 0, 30)));
});

test('a function and a rate that are no longer offered, and a fraction, go back as they are', async () => {
  // The lists offer only function 4 and rate 1, while the record has 8 and 2; opening must not
  // swap these for the first offer.
  await (await openForm(offering(1), stored)).saveResourceAllocation();
  expect(sent()).toMatchObject({
    ...{ IdResourceFunction: '8', IdResourceRate: '2', Factor: '2', IdResourceType: 1 },
    ...{
      IdResourceFunctionAllocation: 3,
      DaysInAction: 3,
      HoursInAction: 7.5,
      DayPayment: 55,
      SetPrices: true,
    },
  });
});

// The stored rate 2 stays if the new list has it, else the first rate is taken, and without any
// the start values give 0. DaysInAction falls from the stored 3 to 1.
test.each([
  [[1, 2], '2', 200],
  [[1], '1', 100],
  [[], null, 0],
])(
  'after a change to a function with the rates %o, rate %s goes with its own prices',
  async (rates, id, price) => {
    const form = await openForm(offering(2), stored);
    getDataWait.mockResolvedValue(offering(...rates));
    form.input.IdResourceFunction = 5;
    await form.resourceFunctionChanged();
    await form.saveResourceAllocation();
    const query = { idjob: 7, resourcetype: 1, idresourcefunction: 5 };
    expect(getDataWait).toHaveBeenLastCalledWith('Resources/GetFormData/', query, expect.anything());
    expect(sent()).toMatchObject({
      IdResourceFunction: '5',
      IdResourceRate: id,
      DayPayment: price,
      DaysInAction: 1,
    });
  },
);

test('a price that is entered before the rates of the chosen function are there stays, and they bring the rest', async () => {
  const form = await openForm(offering(1));
  const answered = form.resourceFunctionChanged();
  // The change empties prices before it first waits, so 45 lands in the new object and wins over
  // the rate's 100.
  form.prices.DayPayment = 45;
  await answered;
  await form.saveResourceAllocation();
  expect(sent()).toMatchObject({ IdResourceRate: '1', DayPayment: 45, HourPayment: 0, DaysInAction: 1 });
});

// The first case keeps the stored AllowPriceEdit, so only rules.hasPrices can hold the prices
// back. In the second, priceBlock is 'totals', and only 'form' adds prices to the request.
test.each([
  ['6.6', {}],
  ['6.7', { AllowPriceEdit: false, AllowPriceView: true }],
])('at %s with %o no price is sent', async (version, rights) => {
  await (await openForm(offering(2), { ...stored, ...rights }, version)).saveResourceAllocation();
  expect(Object.keys(sent()).filter((name) => /Price|Payment|InAction/.test(name))).toEqual([]);
});

test('a function that can only be read asks for no form data', async () => {
  await openForm(offering(2), { ...stored, AllowEdit: false });
  // Without AllowEdit, loadForm returns before it asks for the lists.
  expect(getDataWait.mock.calls.map(([path]) => path)).toEqual(['Resources/Details/3']);
});
