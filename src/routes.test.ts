/*
 * Resolves locations against the route table as it is for one version and one page flag, and
 * compares the screens found. Each test first gets a resolver from resolverAt, which sets the flag
 * and then loads the routes under that version. Results are plain strings, so a table of locations
 * is also the expected value. The tables cover the main page in its newest tested state, the
 * changes between versions, and the pages that a flag turns into something else.
 */
import { expect, test } from 'vitest';
import { importAt } from './testing/setup';

/** Where locations lead: the route's name, then the values of its parameters. */
async function resolverAt(version: string, flags = '') {
  // Set before the routes are imported, so that code which reads the flags while it loads finds
  // them. The document is shared by the tests, and the empty default clears what an earlier one
  // left.
  document.documentElement.dataset['flags'] = flags;
  return importAt(version, async () => {
    const [{ matchRoute }, { routes }] = [
      await import('./core/routing/matchRoute'),
      await import('./routes'),
    ];
    return (location: string) => {
      const visit = matchRoute(routes, location);
      // Values come in the order in which params holds them: '/address/3/4' gives 'index.address 3
      // 4'. An empty value still leaves its space, hence 'error ' further down.
      return visit && [visit.route.name, ...Object.values(visit.params)].join(' ');
    };
  });
}

/**
 * Several entries guard an edge. A query and a closing slash do not change the screen, and an
 * escaped slash stays inside one parameter and arrives decoded. '/lead/create' must not be taken
 * for a lead with the id "create". What no route knows goes to the error screen with its path, and
 * '/100%', which cannot be decoded, must get there without throwing.
 */
const mainPage = {
  '/': 'index.dashboard',
  '/dashboard/': 'index.dashboard',
  '/dashboard/workflowtrigger/9': 'index.dashboard 9',
  '/login?reason=NoAccessToken': 'login',
  '/login/a%2Fb': 'login a/b',
  '/tcalogin/': 'tcalogin',
  '/tcalogin/token': 'tcalogin token',
  '/connectionsetting': 'connectionSetting',
  '/versioncontrol/updateApp': 'versionControl updateApp',
  '/calendar': 'index.calendar',
  '/projects': 'index.projects',
  '/project/5': 'index.project 5',
  '/project/5/job/7': 'index.project 5 7',
  '/project/5/job/7/items': 'index.jobItemEdit 5 7',
  '/project/5/job/7/resource': 'index.jobResourcesEdit 5 7',
  '/project/5/job/7/timecard': 'index.projectTimecardDashboard 5 7',
  '/activity': 'index.activity',
  '/activity/12': 'index.activity 12',
  '/items': 'index.items',
  '/items/3': 'index.items 3',
  '/items/3/device/4': 'index.items 3 4',
  '/addressbook': 'index.addressbook',
  '/address/3': 'index.address 3',
  '/address/3/4': 'index.address 3 4',
  '/lead/create': 'index.leadcreate',
  '/lead/edit/8': 'index.leadcreate 8',
  '/lead/8': 'index.address 8',
  '/timetracking': 'index.timetracking',
  '/timetracking/1700000000000': 'index.timetracking 1700000000000',
  '/roomplan': 'index.roomplan',
  '/roomplan/room/2': 'index.roomplan 2',
  '/obu': 'index.obu',
  '/barcodescan': 'index.barcodescandashboard',
  '/load/job': 'index.loadjob',
  '/load/job/6': 'index.loadidjob 6',
  '/unload/job': 'index.unloadjob',
  '/unload/project': 'index.unloadproject',
  '/unload/job/6': 'index.unloadidjob 6',
  '/unload/project/6': 'index.unloadidproject 6',
  '/pushnotification/3/17/open': 'index.pushnotification 3 17 open',
  '/error': 'error error',
  '/error/notallowed': 'error notallowed',
  '/projekt/5': 'error projekt/5',
  '/100%': 'error 100%',
};

test('the main page finds the screen of every location', async () => {
  const resolve = await resolverAt('6.7');
  const found = Object.keys(mainPage).map((location) => [location, resolve(location)]);
  // Compared as one object, so a failure shows each wrong location at once.
  expect(Object.fromEntries(found)).toEqual(mainPage);
});

/** The locations that the version before did not know, or took for something else. */
test.each([
  [
    '6.0',
    {
      '/adressbook': 'index.adressbook',
      '/adress/3/4': 'index.adress 3 4',
      '/addressbook': 'error addressbook',
    },
  ],
  ['6.1', { '/adress/3': 'index.adress 3', '/lead/8': 'error lead/8' }],
  [
    '6.2',
    { '/addressbook': 'index.addressbook', '/adressbook': 'error adressbook', '/lead/8': 'index.address 8' },
  ],
  ['6.2', { '/project/5/job/7/timecard': 'error project/5/job/7/timecard' }],
  ['6.3', { '/project/5/job/7/timecard': 'index.projectTimecardDashboard 5 7' }],
  ['6.4', { '/lead/create': 'index.address create', '/roomplan': 'error roomplan' }],
  [
    '6.5',
    {
      '/lead/create': 'index.leadcreate',
      '/roomplan': 'index.roomplan',
      '/timetracking/1': 'error timetracking/1',
    },
  ],
  ['6.5', { '/dashboard/workflowtrigger/9': 'error dashboard/workflowtrigger/9' }],
  ['6.6', { '/timetracking/1': 'index.timetracking 1', '/dashboard/workflowtrigger/9': 'index.dashboard 9' }],
  [
    '6.6',
    { '/pushnotification/3/1/open': 'index.pushnotification 3 1 open', '/login/code': 'error login/code' },
  ],
  ['6.6', { '/activity/12': 'error activity/12', '/obu': 'error obu' }],
])('the main page of %s has the routes of its version', async (version, expected) => {
  // Only the listed locations are checked. Many stand on both sides of a change: in 6.4
  // '/lead/create' is an address with "create" as its parameter, from 6.5 a screen of its own.
  const resolve = await resolverAt(version);
  const found = Object.keys(expected).map((location) => [location, resolve(location)]);
  expect(Object.fromEntries(found)).toEqual(expected);
});

// A flag replaces the main page's table instead of adding to it: '/projects' is an error with
// IszvObjectView, and '/project/5' leads to the layout view with isLayoutView. The version counts
// here too, as '/timetracking/1' with isTCAHtml is found in 6.7 but not in 6.5.
test.each([
  [
    'isTCAHtml',
    '6.7',
    { '/': 'index.timetracking', '/timetracking/1': 'index.timetracking 1', '/tcalogin/t': 'tcalogin t' },
  ],
  ['isTCAHtml', '6.5', { '/timetracking': 'index.timetracking', '/timetracking/1': 'error timetracking/1' }],
  [
    'isRoomplanMode',
    '6.5',
    { '/': 'index.roomplan', '/room/2': 'index.roomplan 2', '/roomplan/room/2': 'index.roomplan 2' },
  ],
  [
    'isLayoutView',
    '6.7',
    { '/project/5': 'index.layoutview 5', '/address/3': 'index.layoutview 3', '/': 'error ' },
  ],
  [
    'IszvObjectView',
    '6.7',
    { '/': 'index.objectdetails', '/objectdetails': 'index.objectdetails', '/login/c': 'login c' },
  ],
  [
    'IszvObjectView',
    '6.7',
    { '/projects': 'error projects', '/error/anonymouserror': 'error anonymouserror' },
  ],
])('the page with %s of %s has its own screens only', async (flag, version, expected) => {
  const resolve = await resolverAt(version, flag);
  const found = Object.keys(expected).map((location) => [location, resolve(location)]);
  expect(Object.fromEntries(found)).toEqual(expected);
});
