/** Every screen with its tabs, sections and panes, for the tests that try them all. `Walk` opens them. */
import type { PageOptions } from '../page';
import { jobs } from '../scanning';

/**
 * A text presses the tab, section, button or link whose English name begins so, in any language; `under` names the
 * heading of its block. What has the server's words for a name is found by a selector, since some tests take those
 * words away. A scan types a code.
 */
export type Step =
  | string
  | { name: string; under: string }
  | { css: string; under?: string; index?: number }
  | { scan: string };

/**
 * `Walk.enter` compares the start page, `user`, `desktopHost` and `phone` with those of the state
 * before. While all four are equal it only visits the new hash, and any difference costs a full
 * load. A state without `user` is opened as 'anna', whereas null opens it without a session.
 */
export interface ScreenState extends Pick<PageOptions, 'user' | 'desktopHost' | 'phone'> {
  /**
   * The name of the screen alone, or with its part, such as `project: print`. It is what tells one
   * state from another in a failed test.
   */
  name: string;
  /** With the start page, such as `/#/project/1`. */
  location: string;
  /**
   * `Walk.open` takes these in order and stops at the first whose control it can't find, which it
   * then returns. An empty list leaves the screen as it opens.
   */
  steps: Step[];
  /** The other layout has no such state, or shows it without a step. */
  only?: 'large' | 'small';
}

/**
 * What may be given once for a whole screen or for a single part. Name, location and steps are
 * left out because `screen` supplies them.
 */
type Details = Omit<ScreenState, 'name' | 'location' | 'steps'>;
/**
 * The key becomes the second half of the state's name. A bare array is short for steps without
 * details; the object form is for a part that needs `only` or another detail of its own.
 */
type Parts = Record<string, Step[] | ({ steps: Step[] } & Details)>;

/** The screen as it opens, and each of its parts. */
function screen(name: string, location: string, parts: Parts = {}, details: Details = {}): ScreenState[] {
  // The state without steps comes first, so `.slice(1)` on the result leaves just the parts. Each
  // part starts from `location` again and not from the part before it, so its steps must give the
  // whole way. `way` is spread after `details`, so what a part sets for itself wins over what the
  // screen sets.
  return [
    { name, location, steps: [], ...details },
    ...Object.entries(parts).map(([part, way]) => ({
      name: `${name}: ${part}`,
      location,
      ...details,
      ...(Array.isArray(way) ? { steps: way } : way),
    })),
  ];
}

/**
 * `as const` keeps the type at 'large'; as a plain string it would not fit `only`. `large('Time
 * Recording')` gives `{ steps: ['Time Recording'], only: 'large' }`, which `statesOf` drops from a
 * small walk. A state without `only` stays in both.
 */
const large = (...steps: Step[]) => ({ steps, only: 'large' as const });
const small = (...steps: Step[]) => ({ steps, only: 'small' as const });

/**
 * No index is given, so `controlOf` passes 0 along with the selector.
 */
export const row = { css: 'button.open, [role=listitem] button.row' };
/**
 * An attribute selector does not see the role that a plain `li` has by nature, so the tag is named
 * beside it. `row` would miss a `button.row` in such an `li`.
 */
export const functionRow = { css: ':is(li, [role=listitem]) button.row' };
/**
 * Narrower than `row`: a `button.open` counts only inside an element with `data-row`.
 */
export const itemLine = { css: '[data-row] button.open, button.divItemsListMini' };
const category = { css: 'button.liCategory' };
/**
 * Matches by the beginning of the id, so whatever follows it may differ between the screens that
 * share this step.
 */
const userFilter = { css: '[id^=toggleUserFilter]' };
/**
 * The time card has an Add for several blocks, and the heading tells them apart. `controlOf` looks
 * up both texts in every language.
 */
const addTo = (block: string) => ({ name: 'Add', under: block });
/**
 * Two steps: first to the day before, then to a row below that heading. The heading is needed
 * since the selector alone fits the rows of every block.
 */
const entryOf = (block: string) => ['Previous day', { css: 'button.row', under: block }];
/** Of the rows that wait for the user, the last two are the messages of workflows. */
export const message = (fromEnd: number) => ({
  css: `[data-row]:nth-last-child(${fromEnd}) [role=listitem] button.row`,
});
/**
 * The fifth row, counted from 1, either by its place among its siblings or by the position it
 * states itself. It depends on the order of the rows, so a function put in before it makes the
 * step press another one.
 */
const forkliftRow = { css: ':is(li:nth-child(5), [aria-posinset="5"]) button.row' };

/**
 * Also the stem of the job's resources, items and time card, which append their own path.
 */
const job = '/#/project/1/job/1';
const loading = `/#/load/job/${jobs.toLoad.IdJob}`;
/**
 * Taken by position: if the order in `jobs.toUnload` changes, the codes scanned below meet the
 * wrong job.
 */
const [pierStage, raceOffice] = jobs.toUnload;
/**
 * Null and not undefined, since `Walk.enter` replaces undefined with 'anna'.
 */
const signedOut = { user: null };

/**
 * The order saves time: walks take the states from the front, and neighbours with the same start
 * page and user share one load. `/#/project/1` and `/#/address/1001` both have the start page `/`,
 * so going from one to the other only changes the hash. A location without a hash, as that of the
 * item page, is loaded anew each time. Where `.slice(1)` follows, the screen as it opens is
 * already in the list under another entry.
 */
export const screenStates: ScreenState[] = [
  ...screen('dashboard', '/#/dashboard', {
    menu: ['Menu'],
    barcode: ['Menu', 'Barcode'],
    actions: ['Show actions'],
    allocation: [{ css: '[role=listitem] button.row' }],
    'next week': ['Next week'],
    'resource state': ['Next week', 'Training'],
    'workflow question': [message(2)],
    'workflow information': [message(1)],
  }),
  ...screen('calendar', '/#/calendar', {
    months: [{ css: 'main button[aria-expanded]' }],
    entry: [{ css: '.bar button' }],
    'new state': ['Add Resource Status'],
  }),
  ...screen('projects', '/#/projects', {
    filters: [userFilter],
    'new project': ['Create Project'],
    'address picker': ['Create Project', 'Select: Customer Address'],
  }),
  ...screen('project', '/#/project/1', {
    address: small('Customer Address'),
    'address picker': large('Edit: Customer Address'),
    print: ['Print'],
    'new job': ['Create Job'],
    dashboard: ['Dashboard'],
    statistics: ['Dashboard', 'Statistics'],
    'layout editor': ['Dashboard', 'Edit layout'],
    'view catalogue': ['Dashboard', 'Edit layout', 'Add'],
    'view filter': ['Dashboard', 'Edit layout', 'Filter'],
    renaming: ['Dashboard', 'Statistics', 'Edit layout', 'Rename'],
    'status items': ['Dashboard', { css: 'button.several' }],
    'column editor': ['Dashboard', 'Columns'],
    'row menu': ['Dashboard', 'Action'],
    times: large('Time Recording'),
    attachments: ['Attachments'],
    upload: ['Attachments', 'Add'],
    activities: ['Activities'],
    activity: ['Activities', row],
    'new activity': ['Activities', 'Add'],
    'cost plan': ['Cost Planner'],
  }),
  ...screen('tour', '/#/project/102'),
  ...screen('job', job, {
    address: small('Delivery Address'),
    print: ['Print'],
    items: ['Items'],
    resources: ['Staff/Vehicles'],
    function: [
      'Staff/Vehicles',
      { css: '#bodyDiv :is([role=tabpanel], section) :is(li, [role=listitem]) button.row' },
    ],
    appointments: ['Appointments'],
    activities: ['Activities'],
    costs: ['Job Costs'],
    cost: ['Job Costs', row],
    'new cost': ['Job Costs', 'Add'],
    'cost plan': ['Cost Planner'],
  }),
  ...screen('job resources', `${job}/resource`, {
    function: [functionRow],
    'function form': large(functionRow, 'Edit'),
    assign: [functionRow, 'Assign'],
    address: [functionRow, 'Address:'],
    'assign a resource': [forkliftRow, 'Assign'],
    'new function': ['Add'],
  }),
  ...screen('job items', `${job}/items`, {
    line: [itemLine],
    'free line': ['Free line'],
    group: ['Group'],
    catalogue: small('Item'),
  }),
  ...screen('crew', `${job}/timecard`, { selected: ['Select all'] }),
  ...screen('activities', '/#/activity', { activity: [row], 'new activity': ['Add'] }),
  ...screen('items', '/#/items', { category: [category] }),
  ...screen('item', '/#/items/2', {
    picture: [{ css: '[role=tabpanel] button.open' }],
    attachments: ['Attachments'],
    associated: ['Associated Item'],
  }),
  ...screen('device', '/#/items/1/device/3', { workshop: ['Images', 'Create workshop Activity'] }),
  ...screen('address book', '/#/addressbook', { filters: [userFilter] }),
  ...screen('address', '/#/address/1001', {
    timeline: ['Timeline'],
    activities: ['Activities'],
    'new activity': ['Activities', 'Add'],
    advanced: ['Advanced'],
  }),
  ...screen('contact', '/#/address/1002/1003'),
  ...screen('lead', '/#/lead/1', { timeline: ['Timeline'], advanced: ['Advanced'] }),
  ...screen('new lead', '/#/lead/create'),
  ...screen('lead form', '/#/lead/edit/1', { advanced: ['Advanced'] }),
  ...screen('time card', '/#/timetracking', {
    days: [{ css: '#divTimecardSelectDate' }],
    'day before': ['Previous day'],
    'work time': entryOf('Work time'),
    recording: entryOf('Recordings'),
    qualification: entryOf('Qualifications'),
    expense: entryOf('Travel Expenses'),
    'new work time': [addTo('Work time')],
    'new recording': [addTo('Recordings')],
    'new qualification': [addTo('Qualifications')],
    'new expense': [addTo('Travel Expenses')],
    'qualify day': ['Qualify Day'],
  }),
  ...screen('room plan', '/#/roomplan', { filters: small('Filters') }),
  ...screen('OBU', '/#/obu'),
  ...screen('scanning', '/#/barcodescan'),
  ...screen('jobs to load', '/#/load/job'),
  ...screen('projects to unload', '/#/unload/project'),
  ...screen('loading', loading, {
    settings: ['Settings'],
    'manual pick': ['Manual'],
    'manual pick of a device': ['Manual', row],
    booked: [{ scan: '107-022' }],
    refused: [{ scan: 'unknown' }],
    question: [{ scan: 'D000103' }],
    'busy device': [{ scan: 'D000105' }],
    groups: [{ scan: '116-052' }],
    'linked items': [{ scan: 'D001501' }],
    container: [{ scan: 'C000002' }],
    finish: ['Settings', 'Finalize'],
  }),
  ...screen('unloading a project', `/#/unload/project/${pierStage.Project.IdProject}`, {
    list: [{ css: '#divShowLoadProjectList input' }, 'Select'],
  }),
  ...screen('unloading', `/#/unload/job/${pierStage.IdJob}`, {
    'service question': [{ scan: 'D000702' }],
    service: [{ scan: 'D000702' }, 'Yes'],
    container: [{ scan: 'C000003' }],
    finish: ['Settings', 'Finalize'],
  }),
  ...screen('unloading', `/#/unload/job/${raceOffice.IdJob}`, { hours: [{ scan: 'D005001' }] }).slice(1),
  ...screen('no such page', '/#/nowhere'),

  // Each of the following loads a page of its own.
  ...screen(
    'dashboard of views',
    '/#/dashboard',
    { 'tracked job': [{ css: 'button[data-opens]', under: 'Transports' }] },
    { user: 'clara' },
  ),
  ...screen('end correction', '/#/timetracking', { form: ['Departure'] }, { user: 'tom' }).slice(1),
  ...screen('login', '/#/login', {}, signedOut),
  ...screen('terminal login', '/terminal.html#/tcalogin', {}, signedOut),
  ...screen('connection', '/#/connectionsetting', {}, { phone: {} }),
  ...screen('terminal', '/terminal.html#/timetracking'),
  ...screen('hosted time card', '/terminal.html#/', {}, { desktopHost: { webapiclient: 'TCADashboard' } }),
  ...screen('room plan page', '/roomplan.html#/roomplan', {}, signedOut),
  ...screen('layout page', '/layoutview.html#/project/2', { statistics: ['Statistics'] }),
  ...screen(
    'object page',
    '/objectdetails.html?idt=3&id=12#/',
    {},
    { desktopHost: { webapiclient: 'ZvDesktop' } },
  ),
  ...screen('item page', '/barcodeinfo.html?barcode=D000101', {}, signedOut),
];
