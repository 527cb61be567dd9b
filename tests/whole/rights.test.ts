/*
 * Checks for a table of rights that the client hides what a user may not see or do. The test opens
 * a row's location, takes its steps and waits for what the right should show. Then `withdraw`
 * starts to falsify one answer of the server, the page is reloaded, and the same steps lead to the
 * same place, where the thing must now be gone. The helpers before the table build locators and
 * steps, and objects such as `ofJob` hold what several rows have in common. Rows spread these
 * objects first, so that their own fields win.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { bars, gatherBars } from '../support/calendar';
import { openPage, type PageOptions } from '../support/page';
import { functionRow } from '../support/resources';

/**
 * A function and not a locator, since the table is built before there is a page.
 */
type Find = (page: Page) => Locator;

/**
 * One right at one place. `without` may be there with the right as well, but it has to appear at
 * the same stage as `shows` would, because the test looks for `shows` as soon as it has found
 * `without`.
 */
interface Row {
  /** The field that is true or false. The demonstration server must grant it at this location. */
  right: string;
  /** The request in whose answer it lies, at any depth; the user's settings unless named. */
  answer?: RegExp;
  location: string;
  /**
   * Needed where a thing exists in one layout only or has another role there, such as a button in
   * place of a tab.
   */
  options?: PageOptions;
  /** The way from the location to the place, such as opening a tab. */
  steps?: (page: Page) => Promise<unknown>;
  /** There with the right, gone without it. */
  shows: Find;
  /** What is there without the right: a screen that has not arrived yet would hide everything. */
  without: Find;
}

/**
 * The exact name matters: a loose 'Add' would also match 'Add Lead' or 'Add Resource Status', and
 * the final count would not be zero.
 */
const button = (name: string) => (page: Page) => page.getByRole('button', { name, exact: true });
const listRow: Find = (page) => page.locator('[data-row]');
const activityDialog: Find = (page) => page.locator('#modalActivityDetail');
/**
 * Playwright refuses to click when a locator matches several elements, so one row has to be
 * picked.
 */
const openActivity = (page: Page) => listRow(page).last().getByRole('button').click();

const dashboardRow: Find = (page) => page.getByRole('list', { name: 'Important' });
/**
 * Several bars can carry the same text, and a click needs exactly one, hence `first`.
 */
const openBar = (text: string) => async (page: Page) => {
  await gatherBars(page);
  await bars(page, text).first().click();
};
/**
 * Two rows use this place, and each takes the other's button as its `without`. So they also prove
 * that losing 'AllowEdit' leaves 'Delete' alone, and losing 'AllowDelete' leaves 'Save' alone.
 */
const ownState = { answer: /ResourceStates\/Details/, location: '/#/calendar', steps: openBar('Holiday') };
/**
 * Works as a pair in the same way: 'Decline' and 'Open Job' vouch for each other.
 */
const allocation = { answer: /AllocationDetails/, location: '/#/calendar', steps: openBar('Requested') };

const tabNamed = (name: string) => (page: Page) => page.getByRole('tab', { name, exact: true });
/**
 * Returns the promise of the click, so that a row's steps can be awaited or continued with `then`.
 */
const openTab = (name: string) => (page: Page) => tabNamed(name)(page).click();
/**
 * The `without` here is a tab that none of the rights in these rows removes. A row that looks
 * inside a tab or uses the small layout needs another one.
 */
const ofProject = { answer: /projects\/details/, location: '/#/project/1', without: tabNamed('Main Data') };
const ofJob = { answer: /Jobs\/Details/, location: '/#/project/1/job/1', without: tabNamed('Appointments') };
/**
 * The second `without` replaces the one spread from `ofJob`: the tabs are there before the rows of
 * the list, so they would vouch too early for what lies in the list.
 */
const ofJobItems = { ...ofJob, steps: openTab('Items'), without: listRow };
const ofJobResources = { ...ofJob, steps: openTab('Staff/Vehicles') };
/**
 * Keeps the `without` of `ofJob`, which only shows that the tabs are there; the rows replace it
 * with something from the opened tab.
 */
const inJobTab = (name: string) => ({ ...ofJob, steps: openTab(name) });

/**
 * Matches part of a text and ignores case, unlike `text` below, which wants the whole text as
 * written.
 */
const withText = (text: string) => (page: Page) => page.getByText(text);
/**
 * Has neither `answer` nor `without`, so whoever spreads it has to add a `without`, and an
 * `answer` too unless the right lies in the user's settings.
 */
const planning = { location: `${ofJob.location}/resource` };
/**
 * Opens an existing function by its name. Rows whose right lies in another answer, such as that of
 * the job, replace `answer` after the spread.
 */
const inFunction = (name: string) => ({
  ...planning,
  answer: /Resources\/Details/,
  options: { size: 'small' } as const,
  steps: (page: Page) => functionRow(page, name).click(),
  without: withText('Assignments'),
});
/**
 * The form of a function that doesn't exist yet gets its rights from another request than an
 * existing one, hence the separate `answer`.
 */
const inNewFunction = {
  ...planning,
  answer: /Resources\/GetFormData/,
  steps: (page: Page) => button('Add')(page).click(),
  without: button('Save'),
};
const timeCard = {
  answer: /TimeCard\/Details/,
  location: '/#/timetracking',
  without: (page: Page) => page.getByRole('heading', { name: 'Recordings' }),
};
/**
 * Several sections of the time card have a button 'Add'. Without the region, the buttons of the
 * other sections would still be counted after one right is gone.
 */
const addTo = (name: string) => (page: Page) =>
  page.getByRole('region', { name, exact: true }).getByRole('button', { name: 'Add', exact: true });

const text = (words: string) => (page: Page) => page.getByText(words, { exact: true });
const item = { location: '/#/items/2', without: text('Main Data') };
const itemFlag = { ...item, answer: /Items\/Details/ };
const jobItems = { location: '/#/project/1/job/1/items', answer: /Jobs\/Details/, without: listRow };
/**
 * A field that stays but is disabled counts as gone. Where a row gives several selectors it wraps
 * them in `:is()`, since in `#a, #b` the added `:enabled` would apply to `#b` alone.
 */
const enabled = (selector: string) => (page: Page) => page.locator(`${selector}:enabled`);
/**
 * The inner spread replaces the `answer` and `without` of `jobItems`: the rights of a single line
 * come with the line's own request, and 'Delete' proves that its form has opened.
 */
const itemLine = {
  ...{ ...jobItems, answer: /LineItemDetails/, without: button('Delete') },
  // Looks inside the table, so that a button of the same name elsewhere on the screen can't be
  // clicked.
  steps: (page: Page) => page.getByRole('table').getByRole('button', { name: 'Aurel 12' }).click(),
};

const ofAddress = {
  answer: /addresses\/details/,
  location: '/#/address/1001',
  without: withText('Olivia Sommer'),
};

/**
 * Gives no `answer`, so the right is withdrawn from the user's settings. 'OK' is there whether or
 * not the message may lead on to its project or address.
 */
const inMessage = (id: number) => ({ location: `/#/dashboard/workflowtrigger/${id}`, without: button('OK') });

/** Every screen that looks at a right has a row here. The menu's entries are in `shell.test.ts`. */
const rights: Row[] = [
  {
    right: 'AllowActivityView',
    location: '/#/activity',
    shows: listRow,
    // Without the right there are no rows to wait for; the note of an empty list takes their
    // place.
    without: (page) => page.locator('main .empty'),
  },
  { right: 'AllowActivityEdit', location: '/#/activity', shows: button('Add'), without: listRow },
  {
    right: 'AllowEdit',
    answer: /Activities\/Details/,
    location: '/#/activity',
    steps: openActivity,
    shows: button('Save'),
    without: activityDialog,
  },
  {
    right: 'AllowRoomplanView',
    location: '/#/roomplan',
    shows: (page) => page.locator('#inputDateFrom'),
    without: (page) => page.getByText('Roomplan module is not activated.'),
  },
  {
    right: 'AllowOBUView',
    location: '/#/obu',
    shows: (page) => page.locator('#inputDateFrom'),
    without: (page) => page.getByText('OBU module is not activated.'),
  },
  {
    right: 'AllowProjectView',
    location: '/#/obu',
    // Without the right the entry is still a button, but no name may begin with two digits and a
    // hyphen any more: '26-100 Gala' would match, 'Gala' would not.
    shows: (page) => page.getByRole('button', { name: /^\d\d-/ }),
    without: (page) => page.getByRole('button', { name: 'Wine Days' }),
  },
  { right: 'AllowProjectView', ...inMessage(1), shows: button('Open Project') },
  { right: 'AllowMDAddressView', ...inMessage(2), shows: button('Open address') },
  { right: 'AllowProjectAdd', location: '/#/projects', shows: button('Create Project'), without: listRow },
  {
    right: 'AllowEditOwnResourceStates',
    location: '/#/calendar',
    shows: button('Add Resource Status'),
    without: button('Next month'),
  },
  { right: 'AllowEdit', ...ownState, shows: button('Save'), without: button('Delete') },
  { right: 'AllowDelete', ...ownState, shows: button('Delete'), without: button('Save') },
  { right: 'AllowStateChange', ...allocation, shows: button('Decline'), without: button('Open Job') },
  { right: 'AllowJobView', ...allocation, shows: button('Open Job'), without: button('Decline') },
  {
    right: 'AllowHeadEdit',
    ...ofProject,
    // Either label will do with the right, but neither may be left without it, as the count covers
    // both.
    shows: (page) => page.getByRole('button', { name: /^(Save|Edit)/ }),
  },
  { right: 'AllowJobAdd', ...ofProject, shows: button('Create Job') },
  { right: 'AllowDashboardView', ...ofProject, shows: tabNamed('Dashboard') },
  { right: 'AllowTimeCardView', ...ofProject, shows: tabNamed('Time Recording') },
  {
    right: 'AllowDocumentView',
    ...ofProject,
    options: { size: 'small' },
    shows: button('Attachments'),
    without: button('Main Data'),
  },
  { right: 'AllowActivityView', ...ofProject, shows: tabNamed('Activities') },
  { right: 'AllowCostplanView', ...ofProject, shows: tabNamed('Cost Planner') },
  {
    right: 'AllowActivityEdit',
    location: '/#/project/1',
    steps: openTab('Activities'),
    shows: button('Add'),
    without: listRow,
  },
  { right: 'AllowHeadEdit', ...ofJob, shows: (page) => page.getByRole('button', { name: /^(Save|Edit)/ }) },
  { right: 'AllowItemView', ...ofJob, shows: tabNamed('Items') },
  { right: 'AllowResourceView', ...ofJob, shows: tabNamed('Staff/Vehicles') },
  { right: 'AllowActivityView', ...ofJob, shows: tabNamed('Activities') },
  { right: 'AllowFixedCostView', ...ofJob, shows: tabNamed('Job Costs') },
  { right: 'AllowCostplanView', ...ofJob, shows: tabNamed('Cost Planner') },
  { right: 'AllowItemEdit', ...ofJobItems, shows: button('Edit') },
  {
    right: 'AllowPriceView',
    ...ofJobItems,
    shows: (page) => page.getByRole('columnheader', { name: 'Total' }),
  },
  { right: 'AllowResourceEdit', ...ofJobResources, shows: button('Edit'), without: button('Time Recording') },
  {
    right: 'AllowStaffTimeRecoring',
    ...ofJobResources,
    shows: button('Time Recording'),
    without: button('Edit'),
  },
  { right: 'IsTimeCardUser', location: '/#/', shows: button('Time Recording'), without: dashboardRow },
  {
    right: 'AllowStartEndWorkTime',
    answer: /TimeCard\/Details/,
    location: '/#/',
    shows: button('Time Recording'),
    // A list item alone could be found while the clock is still there. This matches only once the
    // dashboard holds no `.clock`.
    without: (page) => page.locator('.dashboard:not(:has(.clock)) [role=listitem]'),
  },
  { right: 'AllowFixedCostEdit', ...inJobTab('Job Costs'), shows: button('Add'), without: listRow },
  {
    right: 'AllowEdit',
    answer: /FixedCosts\/Details/,
    location: ofJob.location,
    // The cost can be clicked only after its tab has opened, so the second click waits for the
    // first.
    steps: (page) => openTab('Job Costs')(page).then(() => button('Rooms for the crew')(page).click()),
    shows: button('Save'),
    without: button('Cancel'),
  },
  {
    right: 'AllowCostplanEdit',
    ...inJobTab('Cost Planner'),
    // `or` joins both locators into one, so the inputs, the selects and the button must all be
    // gone for the count to be zero.
    shows: (page) => page.locator('#jobCostplanTab :is(input, select)').or(button('Apply')(page)),
    without: withText('Total incl. Tax'),
  },
  {
    right: 'AllowPriceView',
    ...ofJobResources,
    shows: withText('Total invoiced'),
    without: withText('Rigger'),
  },
  {
    right: 'AllowResourceAllocationView',
    ...ofJobResources,
    // The name of the function stays as plain text without the right; what must go is its row. So
    // both can look for the same word.
    shows: (page) => functionRow(page, 'Rigger'),
    without: withText('Rigger'),
  },
  {
    right: 'AllowResourceView',
    answer: /Jobs\/Details/,
    ...planning,
    shows: withText('Rigger'),
    without: withText('Resources may not be edited in this Job.'),
  },
  {
    right: 'AllowResourceEdit',
    answer: /Jobs\/Details/,
    ...planning,
    shows: button('Add'),
    without: withText('Rigger'),
  },
  {
    right: 'AllowGenericResource',
    ...inNewFunction,
    // The select itself may stay. It is counted only if its text contains 'Generic', so losing
    // that choice is enough.
    shows: (page) => page.locator('#selectResourceTyp', { hasText: 'Generic' }),
  },
  { right: 'AllowPriceEdit', ...inNewFunction, shows: withText('Daily Flat Rate') },
  { right: 'AllowEdit', ...inFunction('Stagehand'), shows: button('Save') },
  { right: 'AllowAllocationEdit', ...inFunction('Stagehand'), shows: (page) => page.getByLabel('Status: ') },
  { right: 'AllowPriceEdit', ...inFunction('Stagehand'), shows: withText('Daily Flat Rate') },
  { right: 'AllowPriceView', ...inFunction('Forklift'), shows: withText('Total invoiced') },
  {
    right: 'AllowResourceAllocationView',
    ...inFunction('Stagehand'),
    answer: /Jobs\/Details/,
    shows: withText('Assignments'),
    without: button('Save'),
  },
  {
    right: 'AllowMDAddressView',
    ...inFunction('Stagehand'),
    answer: /getwebsettings/i,
    shows: button('Address: Tom Berger'),
  },
  { right: 'AllowMDOwnerView', ...item, shows: text('Owner') },
  { right: 'AllowMDDocumentView', ...item, shows: text('Attachments') },
  { right: 'AllowItemNetValuesView', ...item, shows: text('Width/Height/Depth (net)') },
  {
    right: 'AllowAvailabiltyView',
    ...item,
    // The anchors keep out longer texts that merely contain one of these words. Both headings
    // depend on the right, so neither may remain.
    shows: (page) => page.getByText(/^(Rental Inventory|Availability)$/),
  },
  { right: 'IszvUser', ...item, shows: (page) => page.getByText(/^(Include Proposals|Stock Locations)$/) },
  { right: 'AllowServiceAdd', ...item, shows: button('Create workshop Activity') },
  { right: 'AllowDocumentUpload', ...itemFlag, shows: button('Add') },
  {
    right: 'AllowPriceView',
    ...itemLine,
    answer: /Jobs\/Details/,
    shows: (page) => page.getByText(/^Discount/),
  },
  {
    right: 'AllowEditFreeLines',
    ...jobItems,
    // Covers the button for adding a free line and the one that opens an existing free line; both
    // have to go.
    shows: (page) => page.getByRole('button', { name: /Free line|Gaffer/ }),
  },
  { right: 'AllowEdit', ...itemLine, shows: enabled(':is(#inputJobItemQty, [role=dialog] .primary)') },
  { right: 'AllowTimeFactorEdit', ...itemLine, shows: enabled('#inputJobItemDays') },
  { right: 'AllowPriceEdit', ...itemLine, shows: enabled(':is(#inputJobItemPrice, #inputJobItemDiscount)') },
  { right: 'AllowLeadEdit', location: '/#/addressbook', shows: button('Add Lead'), without: listRow },
  { right: 'AllowLeadEdit', location: '/#/lead/1', shows: button('Edit'), without: tabNamed('Timeline') },
  { right: 'AllowCRMDashboard', ...ofAddress, shows: tabNamed('Dashboard') },
  { right: 'AllowTimelineView', ...ofAddress, shows: tabNamed('Timeline') },
  { right: 'AllowActivitiesView', ...ofAddress, shows: tabNamed('Activities') },
  { right: 'AllowCRMView', ...ofAddress, shows: tabNamed('Advanced') },
  {
    right: 'AllowActivityEdit',
    location: ofAddress.location,
    steps: openTab('Activities'),
    shows: button('Add'),
    without: listRow,
  },
  {
    right: 'AllowStartEndWorkTime',
    ...timeCard,
    shows: (page) => page.getByRole('button', { name: /^(Arrival|Start)$/ }),
  },
  { right: 'AllowWorkTraceStartEnd', ...timeCard, shows: (page) => page.getByRole('checkbox') },
  { right: 'AllowWorkTraceEdit', ...timeCard, shows: addTo('Recordings') },
  {
    right: 'AllowWorkQualificationEdit',
    ...timeCard,
    // Whichever of the two buttons is offered satisfies the first wait, and after the withdrawal
    // both have to be absent.
    shows: (page) => addTo('Qualifications')(page).or(button('Qualify Day')(page)),
  },
  { right: 'AllowWorkTimeEdit', ...timeCard, shows: addTo('Work time') },
  { right: 'AllowExpensesEdit', ...timeCard, shows: addTo('Travel Expenses') },
  { right: 'AllowViewSummary', ...timeCard, shows: (page) => page.getByText('Vacation carried over') },
  {
    right: 'AllowProjectDashboardConfig',
    location: '/#/project/2',
    steps: (page) => page.getByRole('tab', { name: 'Dashboard' }).click(),
    shows: (page) => page.getByRole('button', { name: /^(Edit layout|Columns)$/ }),
    without: listRow,
  },
  {
    right: 'AllowProjectDashboardConfig',
    location: '/layoutview.html#/address/1001',
    // The same right as in the row above, but on a page with its own HTML file, which has to heed
    // it too.
    shows: (page) => page.getByRole('button', { name: /^(Edit layout|Columns)$/ }),
    without: listRow,
  },
  {
    right: 'AllowLoadUnload',
    location: '/#/barcodescan',
    shows: button('Load Job'),
    without: (page) => page.getByText('You do not have the right to load and unload.'),
  },
];

/** Only the client is told, so it is not the server's refusal that hides something. */
async function withdraw(page: Page, { right, answer = /common\/getwebsettings/i }: Row): Promise<void> {
  // The route outlasts a reload, which is why the test can set it up first and then load the page
  // anew. Answers that don't match keep their rights, even one of the same name.
  await page.route(answer, async (route) => {
    const response = await route.fetch();
    // The reviver sees every property at any depth: for 'AllowEdit', `{ Job: { AllowEdit: true }
    // }` becomes `{ Job: { AllowEdit: false } }`. If the answer lacks the name, nothing changes
    // and the test fails because `shows` stays.
    const json: unknown = JSON.parse(await response.text(), (name, value) =>
      name === right ? false : value,
    );
    // Status and headers stay those of the real answer; only the body is replaced.
    await route.fulfill({ response, json });
  });
}

test.for(rights)('$right decides what $location shows', async (row) => {
  const page = await openPage(row.location, row.options);
  await row.steps?.(page);
  // Proves that the locator finds something while the right is there. Otherwise a misspelt name
  // would pass the count of zero below.
  await row.shows(page).first().waitFor();

  // Has to come before the reload, or the page would fetch the unchanged answer again.
  await withdraw(page, row);
  await page.reload();
  // The reload closes dialogs and tabs that the steps had opened, so the way has to be gone again.
  await row.steps?.(page);
  await row.without(page).first().waitFor();
  // `count` doesn't wait, so it means something only after `without` has shown that the screen is
  // there.
  expect(await row.shows(page).count()).toBe(0);
});
