/*
 * Builds the list of routes for the kind of page that is running. Screens are given as functions
 * around a dynamic import, so the code of a screen is fetched when its function is first called
 * and not with this module. From `pages` the table of `App.pageKind` is taken, the entries that
 * the server's version does not have are dropped, and each remaining route gets the loaders of the
 * screens that likely follow it. This runs once, when the module is evaluated, so page kind and
 * server version have to be known by then.
 */
import { App } from './core/app.svelte';
import type { Route } from './core/routing/router.svelte';
import { hasReached, type LaterVersion } from './core/versions';

/** `since` and `before` name the server versions that have the route; without them all have it. */
type Entry = Route & { since?: LaterVersion; before?: LaterVersion };

/**
 * A loader that several routes need is one constant, so the tables and `likelyNext` refer to the
 * same function. Calling it again costs no second fetch once the module is loaded, since a dynamic
 * import gives the module that is already there.
 */
const error = () => import('./shell/errorScreen.svelte');
const userLogin = () => import('./login/login.svelte');
const timeCardLogin = () => import('./login/terminalLogin.svelte');
const dashboard = () => import('./dashboard/screen.svelte');
const addressBook = () => import('./addresses/addressBook.svelte');
const addressDetail = () => import('./addressDetail/screen.svelte');
const leadCreate = () => import('./addresses/leadCreate.svelte');
const activities = () => import('./activities/screen.svelte');
const items = () => import('./items/screen.svelte');
const layoutView = () => import('./views/layout/page.svelte');
const objectDetails = () => import('./workflow/screen.svelte');
const roomplan = () => import('./roomplan/roomplan.svelte');
const projects = () => import('./projects/list/screen.svelte');
const project = () => import('./projects/project/screen.svelte');
const jobItems = () => import('./projects/jobItems/screen.svelte');
const timeCard = () => import('./timecard/screen.svelte');
const loadStart = () => import('./scanning/start/screen.svelte');
const loadPickList = () => import('./scanning/pickList/screen.svelte');
const loadSession = () => import('./scanning/session/screen.svelte');

/**
 * Spread into the table of each page kind. The `as const` here is needed although `pages` has its
 * own: that one does not reach into a spread variable, whose names would widen to `string` and
 * make `RouteName` useless.
 */
const errors = [
  { name: 'error', path: '/*error', open: true, screen: error },
  { name: 'error', path: '/error/:errortype', open: true, screen: error },
] as const;

/**
 * A server before 6.7 gets the plain path alone. That path stands last, so a link by the name
 * `login` needs no `auth_code`.
 */
const login = [
  { name: 'login', path: '/login/:auth_code', open: true, since: '6.7', screen: userLogin },
  { name: 'login', path: '/login', open: true, screen: userLogin },
] as const;

/**
 * Here the path with the parameter stands last, unlike in `login`, so it is the one to which the
 * name `tcalogin` leads. Swapping the two entries would change the target of such links.
 */
const terminalLogin = [
  { name: 'tcalogin', path: '/tcalogin', open: true, screen: timeCardLogin },
  { name: 'tcalogin', path: '/tcalogin/:access_token', open: true, screen: timeCardLogin },
] as const;

/**
 * Every screen of every page. Names and parameters are those by which screens and customizing scripts
 * know them. Of several paths with one name the last is where a link by that name leads.
 */
const pages = {
  main: [
    ...login,
    ...terminalLogin,
    {
      name: 'connectionSetting',
      path: '/connectionsetting',
      open: true,
      screen: () => import('./login/connectionSetting.svelte'),
    },
    {
      name: 'versionControl',
      path: '/versioncontrol/:version',
      open: true,
      screen: () => import('./login/versionControl.svelte'),
    },

    { name: 'index.dashboard', path: '/', screen: dashboard },
    {
      name: 'index.dashboard',
      path: '/dashboard/workflowtrigger/:workflowtrigger_id',
      since: '6.6',
      screen: dashboard,
    },
    { name: 'index.dashboard', path: '/dashboard', screen: dashboard },
    { name: 'index.calendar', path: '/calendar', screen: () => import('./calendar/month/screen.svelte') },

    { name: 'index.projects', path: '/projects', screen: projects },
    { name: 'index.project', path: '/project/:project_id/job/:job_id', screen: project },
    { name: 'index.project', path: '/project/:project_id', screen: project },
    {
      name: 'index.jobResourcesEdit',
      path: '/project/:project_id/job/:job_id/resource',
      screen: () => import('./projects/resources/screen.svelte'),
    },
    {
      name: 'index.jobItemEdit',
      path: '/project/:project_id/job/:job_id/items',
      screen: jobItems,
    },
    {
      name: 'index.projectTimecardDashboard',
      path: '/project/:project_id/job/:job_id/timecard',
      since: '6.3',
      // On a server before 6.3 `isOffered` drops this entry, while the job's resource and item
      // screens above have no `since` and stay.
      screen: () => import('./timecard/crew/screen.svelte'),
    },

    { name: 'index.activity', path: '/activity/:activity_id', since: '6.7', screen: activities },
    { name: 'index.activity', path: '/activity', screen: activities },

    { name: 'index.items', path: '/items/:stockitem_id', screen: items },
    { name: 'index.items', path: '/items/:stockitem_id/device/:device_id', screen: items },
    { name: 'index.items', path: '/items', screen: items },

    { name: 'index.adressbook', path: '/adressbook', before: '6.2', screen: addressBook },
    { name: 'index.adress', path: '/adress/:adress_id/:contact_id', before: '6.2', screen: addressDetail },
    { name: 'index.adress', path: '/adress/:adress_id', before: '6.2', screen: addressDetail },
    { name: 'index.addressbook', path: '/addressbook', since: '6.2', screen: addressBook },
    { name: 'index.address', path: '/address/:adress_id/:contact_id', since: '6.2', screen: addressDetail },
    { name: 'index.address', path: '/address/:adress_id', since: '6.2', screen: addressDetail },
    { name: 'index.leadcreate', path: '/lead/create', since: '6.5', screen: leadCreate },
    { name: 'index.leadcreate', path: '/lead/edit/:lead_id', since: '6.5', screen: leadCreate },
    { name: 'index.address', path: '/lead/:lead_id', since: '6.2', screen: addressDetail },

    { name: 'index.timetracking', path: '/timetracking/:date_millis', since: '6.6', screen: timeCard },
    { name: 'index.timetracking', path: '/timetracking', screen: timeCard },

    { name: 'index.roomplan', path: '/roomplan/room/:room_id', since: '6.5', screen: roomplan },
    { name: 'index.roomplan', path: '/roomplan', since: '6.5', screen: roomplan },
    { name: 'index.obu', path: '/obu', since: '6.7', screen: () => import('./roomplan/obu.svelte') },

    { name: 'index.barcodescandashboard', path: '/barcodescan', screen: loadStart },
    { name: 'index.loadjob', path: '/load/job', screen: loadPickList },
    { name: 'index.loadidjob', path: '/load/job/:job_id', screen: loadSession },
    { name: 'index.unloadjob', path: '/unload/job', screen: loadPickList },
    { name: 'index.unloadproject', path: '/unload/project', screen: loadPickList },
    { name: 'index.unloadidjob', path: '/unload/job/:job_id', screen: loadSession },
    { name: 'index.unloadidproject', path: '/unload/project/:project_id', screen: loadSession },
    {
      name: 'index.pushnotification',
      path: '/pushnotification/:table_id/:object_id/:action_type',
      since: '6.6',
      // This route has no screen of its own: the visit is handed to `pathOfLink`, which works out
      // where it leads. The module with that function is loaded when such a link is opened.
      forward: async (visit) => (await import('./shell/push')).pathOfLink(visit),
    },
    ...errors,
  ],
  terminal: [
    { name: 'index.timetracking', path: '/', screen: timeCard },
    { name: 'index.timetracking', path: '/timetracking/:date_millis', since: '6.6', screen: timeCard },
    { name: 'index.timetracking', path: '/timetracking', screen: timeCard },
    ...terminalLogin,
    ...errors,
  ],
  roomplan: [
    { name: 'index.roomplan', path: '/', screen: roomplan },
    { name: 'index.roomplan', path: '/room/:room_id', screen: roomplan },
    { name: 'index.roomplan', path: '/roomplan/room/:room_id', screen: roomplan },
    { name: 'index.roomplan', path: '/roomplan', screen: roomplan },
    ...errors,
  ],
  layoutview: [
    ...login,
    { name: 'index.layoutview', path: '/project/:project_id', screen: layoutView },
    { name: 'index.layoutview', path: '/address/:address_id', screen: layoutView },
    ...errors,
  ],
  objectdetails: [
    ...login,
    { name: 'index.objectdetails', path: '/', screen: objectDetails },
    { name: 'index.objectdetails', path: '/objectdetails', screen: objectDetails },
    ...errors,
  ],
} as const satisfies Record<typeof App.pageKind, readonly Entry[]>;

/**
 * The union of the names in all the tables, whichever page is running. It depends on the literal
 * types that `as const` keeps; with it the compiler rejects a key of `likelyNext` that names no
 * route.
 */
type RouteName = (typeof pages)[typeof App.pageKind][number]['name'];

/**
 * `since` is inclusive and `before` exclusive, so a pair with the same version replaces one path
 * by another without gap or overlap. With '6.2', a server at 6.1 gets '/adressbook', and a server
 * at 6.2 gets '/addressbook' instead. An entry with neither passes.
 */
const isOffered = ({ since, before }: Entry) =>
  (!since || hasReached(since)) && !(before && hasReached(before));

/** Where users mostly go from a screen. */
const likelyNext: Partial<Record<RouteName, readonly (() => Promise<unknown>)[]>> = {
  login: [dashboard],
  tcalogin: [timeCard],
  'index.dashboard': [() => import('./dashboard/panes/panes.svelte')],
  'index.projects': [project],
  'index.project': [jobItems],
  'index.adressbook': [addressDetail],
  'index.addressbook': [addressDetail, leadCreate],
  'index.barcodescandashboard': [loadPickList],
  'index.loadjob': [loadSession],
  'index.unloadjob': [loadSession],
  'index.unloadproject': [loadSession],
};

/**
 * The annotation widens the differing literal tuples to one array type that can be filtered and
 * mapped for whatever page is running. The name stays a `RouteName`, because it is used below to
 * index `likelyNext`.
 */
const entries: readonly (Entry & { name: RouteName })[] = pages[App.pageKind];

/**
 * Filtering and mapping keep the order of the table, which matters because the last path of a name
 * is the target of its links. Each entry is copied, so the tables stay as written. The lookup goes
 * by name: both paths of 'index.project' get the loader of the job items, and a name without an
 * entry, such as 'index.calendar', gets an empty list.
 */
export const routes: Route[] = entries
  .filter(isOffered)
  .map((route) => ({ ...route, next: likelyNext[route.name] ?? [] }));
