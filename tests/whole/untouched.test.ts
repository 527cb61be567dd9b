/*
 * Opens forms, saves them without a change and compares what goes out with what came in. `formsOf`
 * describes each form for a version: the way to it, its two requests and awkward values for its
 * record. `findChanges` puts these values into the server's answer, catches the save before it
 * reaches the server and lets `changesIn` list the differences. One walk serves all forms of a
 * version, so each form has to remove its routes before the next one starts.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { DashboardCalendarEntry } from '../../src/calendar/records';
import { e_Table } from '../../src/core/enumerations';
import { newestVersion, type LaterVersion, type Version } from '../../src/core/packagedVersions';
import { day } from '../../demo/dates';
import { folderOf } from '../support/page';
import { functionRow, itemLine, row, type Step } from '../support/walk/screens';
import { patience, Walk } from '../support/walk/walk';

type Fields = Record<string, unknown>;

/**
 * `read` and `save` are matched against the addresses of requests. `steps` lead only as far as the
 * open form; `findChanges` adds the click on 'Save'.
 */
interface Form {
  hash: string;
  steps?: Step[];
  /**
   * The form is skipped in versions before this one; without it, the form is tried in all of them.
   */
  since?: LaterVersion;
  /** The answer with the record, and the name of the list in which it lies there. */
  read: RegExp;
  /**
   * Without a list, the whole answer is the record.
   */
  list?: string;
  save: RegExp;
  /** What the server has in the record, beside the demonstration data. */
  record: Fields;
  /** What has to go out, where that has other names. */
  sent?: Fields;
}

/**
 * Compares the numbers within the text, so '6.10' comes after '6.5', which a plain comparison of
 * texts would turn round.
 */
const isSince = (version: Version, first: Version) =>
  version.localeCompare(first, 'en', { numeric: true }) >= 0;

const job = '/project/1/job/1';
const gone = { Caption: 'Confirmed' };

/** Values that inputs don't show as they are, and choices that are no longer offered. */
function formsOf(version: Version): Record<string, Form> {
  // An hour that the clocks skip here, and the second of October's two equal ones.
  const [start, end] = isSince(version, '6.5')
    ? ['2026-03-29T02:30:59.987', '2026-10-25T02:30:59.1234567']
    : ['2026-03-29T01:30:59.987Z', '2026-10-25T01:30:59.1234567Z'];
  // Forms for something new get their times under these names and send them under others, so they
  // need `sent` as well.
  const proposal = { DefaultStartDate: start, DefaultEndDate: end };
  // The spaces round the caption would reveal a form that trims its texts, and the unusual id one
  // that falls back to a choice it knows.
  const head = { Caption: ' Gala ', Stock: { IdStock: 77, ...gone } };
  // An empty input must go out as null again and not as 0, and 12.34567 must not be rounded to
  // what the input displays.
  const prices = { DaysInAction: null, HoursInAction: null, DistanceInAction: 1.5, DayPayment: 12.34567 };
  const crm = { NextBigThing: null, ProjectsPerYear: null, Employees: 1.5, Income: null };
  // Used in `record` and in `sent` alike, since these names are the same in both directions; only
  // the id of the entry differs.
  const booking = { IdTimeCardWorkType: 99, IdTable: 99, IdObject: 99, Comment: ' Rain ' };
  return {
    activity: {
      hash: '/activity',
      steps: [row],
      read: /Activities\/Details/,
      save: /Activities\/Save/,
      record: {
        ...{ IdActivityType: 4, IdTaskType: 99, IdUser: 99, IdRefType: 99, IdRefObject: 99 },
        ...{ StartDate: start, EndDate: end, Caption: ' Call ' },
      },
    },
    project: {
      hash: '/project/1',
      read: /projects\/details/,
      save: /Projects\/Save/,
      record: { ...head, ProjectState: { IdProjectState: 88, ...gone } },
    },
    job: {
      hash: job,
      read: /Jobs\/Details/,
      save: /Jobs\/Save/,
      record: { ...head, JobState: { IdJobState: 88, ...gone }, DayTimeOut: start, DayTimeIn: end },
    },
    'new job': {
      hash: '/project/1',
      steps: ['Create Job'],
      // Before, it needs a name.
      since: '6.5',
      read: /jobs\/getformdata/,
      save: /Jobs\/Save/,
      record: proposal,
      sent: { DayTimeOut: start, DayTimeIn: end },
    },
    'fixed cost': {
      hash: job,
      steps: ['Job Costs', row],
      read: /FixedCosts\/Details/,
      save: /FixedCosts\/Save/,
      record: { IdFixedCostType: 99, Caption: null, Cost: 12.34567, CustomerShare: null },
    },
    function: {
      hash: `${job}/resource`,
      steps: [functionRow, 'Edit'],
      read: /Resources\/Details/,
      save: /Resources\/Save/,
      record: {
        ...{ IdResourceFunction: 99, IdResourceRate: 99, Factor: 2.5, DateStart: start, DateEnd: end },
        ...(isSince(version, '6.7') && prices),
      },
    },
    'new function': {
      hash: `${job}/resource`,
      steps: ['Add'],
      read: /Resources\/GetFormData/,
      save: /Resources\/Save/,
      record: proposal,
      sent: { DateStart: start, DateEnd: end },
    },
    'item line': {
      hash: `${job}/items`,
      steps: [itemLine],
      read: /Items\/LineItemDetails/,
      save: /Items\/(Book|SaveLine)/,
      record: { Quantity: 2.5, ...(isSince(version, '6.7') && { TimeFactor: 1.23456, Price: 12.34567 }) },
      // The difference.
      sent: { Quantity: 0 },
    },
    'free line': {
      hash: `${job}/items`,
      steps: ['Gaffer tape'],
      since: '6.5',
      read: /Items\/LineItemDetails/,
      save: /Items\/SaveFreeLine/,
      record: {
        Quantity: 2.5,
        Caption: ' Tape ',
        Price: null,
        ...(isSince(version, '6.7') && { TimeFactor: null }),
      },
    },
    lead: {
      hash: '/lead/edit/1',
      since: '6.5',
      read: /Leads\/details/,
      save: /Leads\/Save/,
      record: {
        ...{ Company: ' Lido ', Fax: null, Country: { IdCountry: 99 }, Industry: { IdIndustry: 99 } },
        CRMExtension: { IdCRMExtension: 7, ID: 7, ...crm, BudgetPerYear: 12.34567 },
      },
    },
    'resource state': {
      hash: '/calendar',
      // The office has entered the first one.
      steps: [{ css: '.bar button', index: 1 }],
      since: '6.2',
      read: /ResourceStates\/Details/,
      save: /ResourceStates\/Save/,
      record: { StartDate: start, EndDate: end, IdResourceStateType: 99, Description: null },
    },
    'new resource state': {
      hash: '/calendar',
      steps: ['Add Resource Status'],
      since: '6.2',
      read: /ResourceStates\/GetFormData/,
      save: /ResourceStates\/Save/,
      record: proposal,
      sent: { StartDate: start, EndDate: end },
    },
    'work time': {
      hash: '/timetracking',
      steps: [{ css: 'button.row', under: 'Work time' }],
      since: '6.3',
      read: /TimeCard\/Details/,
      list: 'WorkTimes',
      save: /Timecard\/SaveWorkTime/,
      record: { IdTimeCardWorkTime: 99, WorkStart: start, WorkEnd: end },
    },
    recording: {
      hash: '/timetracking',
      steps: [{ css: 'button.row', under: 'Recordings' }],
      read: /TimeCard\/Details/,
      list: 'WorkTraces',
      save: /TimeCard\/SaveWorkTrace/,
      record: { IdTimeCardWorkTrace: 99, ...booking, TraceStart: start, TraceEnd: end },
      sent: { ...booking, TraceStart: start, TraceEnd: end },
    },
    qualification: {
      hash: '/timetracking',
      steps: [{ css: 'button.row', under: 'Qualifications' }],
      read: /TimeCard\/Details/,
      list: 'WorkQualifications',
      save: /TimeCard\/SaveWorkQualification/,
      record: { IdTimeCardWorkQualification: 99, ...booking, WorkingMinutes: 7.5 },
      sent: { ID: 99, ...booking, WorkingMinutes: 7.5 },
    },
    expense: {
      hash: '/timetracking',
      steps: [{ css: 'button.row', under: 'Travel Expenses' }],
      since: '6.5',
      read: /TimeCard\/Details/,
      list: 'Expenses',
      save: /TimeCard\/SaveExpense/,
      record: { IdTimeCardExpense: 99, IdTimeCardExpenseType: 99, Costs: 12.34567, Comment: ' Rain ' },
    },
  };
}

/** Otherwise the time card's first row would be a new recording. */
const nothingPlanned = { ResourceAllocations: [], Activities: [] };

/** Requests write a moment to the millisecond, and some numbers as texts. */
const plain = (value: unknown) => String(value).replace(/(:\d\d)\.000/, '$1');

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

/** What goes out unlike it came. */
function changesIn(sent: Fields, came: Fields): string[] {
  // Goes through what was sent, not what came. Top-level fields that should have been sent but
  // weren't are found by `findChanges`.
  return Object.entries(sent).flatMap(([name, value]) => {
    const old = came[name];
    // A field that the server never had can't have changed. Null is not skipped: if an empty text
    // goes out for it, that is a change.
    if (old === undefined) return [];
    // Objects are compared field by field, so a change inside one gets a path such as
    // `Stock.IdStock`. Arrays go the same way, by index.
    if (isRecord(value) && isRecord(old)) return changesIn(value, old).map((change) => `${name}.${change}`);
    // As texts, 12.34567 and '12.34567' are equal, and so are `10:00:00.000Z` and `10:00:00Z`. A
    // rounded price gives 'Price: 12.34567 became 12.35'.
    return plain(value) === plain(old) ? [] : [`${name}: ${plain(old)} became ${plain(value)}`];
  });
}

/** Shows the user's resource states in the calendar today, and nothing else. */
const showStates = (page: Page) =>
  page.route(/dashboard\/calendar/, async (route) => {
    const url = new URL(route.request().url());
    // Replaces the whole query, so the states are found whatever period the calendar has asked
    // for; their times are moved to today below.
    url.search = `days=30&startdate=${day(-10)}`;
    const response = await route.fetch({ url: url.href });
    const entries = (await response.json()) as DashboardCalendarEntry[];
    const states = entries.filter(({ IdT }) => IdT === e_Table.TableResourceState);
    await route.fulfill({
      response,
      json: states.map((state) => ({ ...state, StartDate: day(0, '10:00'), EndDate: day(0, '11:00') })),
    });
  });

async function findChanges(walk: Walk, version: Version, form: Form): Promise<string[]> {
  const { page } = walk;
  // Filled by the route while the form opens, and read only after `walk.open` has returned.
  let came: Fields = {};
  const sent: Fields = {};
  await page.route(form.read, async (route) => {
    const response = await route.fetch();
    const answer = (await response.json()) as Fields;
    // Only the first entry of a list is used. If the list is absent or empty, `first` is undefined
    // and the record consists of the form's own fields.
    const [first] = form.list ? ((answer[form.list] ?? []) as Fields[]) : [answer];
    // The form's fields win over the server's. The merge is shallow, so an object such as `Stock`
    // is replaced as a whole.
    came = { ...first, ...form.record };
    await route.fulfill({
      response,
      json: form.list ? { ...answer, ...nothingPlanned, [form.list]: [came] } : came,
    });
  });
  // The save is answered here and never reaches the server, so the demonstration data stays the
  // same for the forms that follow.
  await page.route(form.save, async (route) => {
    Object.assign(sent, route.request().postDataJSON());
    await route.fulfill({ json: { Success: true, ID: 1 } });
  });
  const location = `${folderOf(version)}#${form.hash}`;
  const missed = await walk.open({ location, steps: [...(form.steps ?? []), 'Save'] });
  // Several forms share a request, such as that of the time card. A route left behind would still
  // be there for later forms.
  await page.unroute(form.read);
  await page.unroute(form.save);
  // If a step could not be taken, nothing useful was sent, and the comparison would only hide the
  // real reason.
  if (missed) return [`No ${JSON.stringify(missed)}`];
  // Where `sent` is given it alone says which fields must go out, so an id that came under another
  // name is not missed.
  const wanted = form.sent ?? form.record;
  const missing = Object.keys(wanted).filter((name) => !(name in sent));
  // `form.sent` overrides what came: the quantity of an item line came as 2.5, but an unchanged
  // line has to send the difference, 0.
  return [...missing.map((name) => `${name} is missing`), ...changesIn(sent, { ...came, ...form.sent })];
}

test.each<Version>(['6.0', '6.4', newestVersion])(
  'a form of %s that is saved unchanged sends what the server has',
  patience,
  async (version) => {
    const walk = await Walk.start({ size: 'large' });
    // Stays in place for the whole walk, as forms of the calendar are opened by clicking a bar.
    await showStates(walk.page);
    for (const [name, form] of Object.entries(formsOf(version))) {
      if (form.since && !isSince(version, form.since)) continue;
      // A soft expectation lets the remaining forms run after one has failed, and the name tells
      // which one it was.
      expect.soft(await findChanges(walk, version, form), name).toEqual([]);
    }
  },
);
