/*
 * Runs one real router, started once for the whole module, through visits to made-up screens and
 * checks the order in which their controllers are called. Each controller notes its loads, entries
 * and leaves in one shared list, while a test decides through `screens` when a load answers, fails
 * or hangs. The router and the browser's history live on from test to test, so before each one the
 * router goes home and only then is the list emptied.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { App } from '../app.svelte';
import { pageMessage } from '../pageMessage.svelte';
import { AccTErr, RequestFailure } from '../server/requests';
import { onCloseRequest } from './closeRequests';
import { router, type Route, type Screen, type Visit } from './router.svelte';

const view = () => ({});

/** What a test lets its screens do, beside noting that they were called. */
let screens: Record<string, Screen> = {};
let hasSession = true;
const steps: string[] = [];

/**
 * The answers are looked up in `screens` when `load` runs, not when the route is made, so a test
 * can change them long after the router has started. Without an entry there the load succeeds with
 * `undefined`.
 */
function screen(name: string): Route {
  class Controller implements Screen {
    load(visit: Visit) {
      steps.push(`load ${name}`);
      return screens[name]?.load?.(visit) ?? Promise.resolve();
    }
    enter({ params }: Visit, loaded: unknown) {
      // Missing parts are filtered out, so `/project/5` without an answer gives `enter project 5`,
      // with job 9 it gives `enter project 5 9`, and with the answer `second` to project 2 `enter
      // project 2 second`.
      steps.push([`enter ${name}`, ...Object.values(params), loaded].filter(Boolean).join(' '));
    }
    leave() {
      steps.push(`leave ${name}`);
    }
  }
  return { name, path: `/${name}`, screen: () => Promise.resolve({ view, Controller }) };
}

/**
 * Read only when the file of `broken` is asked for, so a test has to set it before it goes there.
 */
let fileFailure: Error;

// Both `project` routes note their steps under one name and share one entry in `screens`. The
// session check reads `hasSession` anew at each call, which lets a test end the session by setting
// the variable.
router.start(
  [
    screen('home'),
    screen('projects'),
    { ...screen('project'), path: '/project/:project_id/job/:job_id' },
    { ...screen('project'), path: '/project/:project_id' },
    { name: 'link', path: '/link', forward: () => '/project/7' },
    { name: 'broken', path: '/broken', screen: () => Promise.reject(fileFailure) },
    { ...screen('login'), open: true },
  ],
  () => Promise.resolve(hasSession),
);

const showing = () => router.current?.route.name;

/**
 * Waits for the name alone. If a screen of that name shows already, the wait ends at once, and a
 * visit may still be loading afterwards; tests that need it finished wait for `isLoading` too.
 */
async function open(path: string, name: string): Promise<void> {
  router.go(path);
  await vi.waitFor(() => expect(showing()).toBe(name));
}

beforeEach(async () => {
  screens = {};
  hasSession = true;
  await open('/home', 'home');
  // Has to come after the way home, which notes the leaving of the last test's screen. Emptied in
  // place, since the controllers write to this very array.
  steps.length = 0;
});

test('a screen shows until the next one has its answers, and is then left', async () => {
  let answer: (value?: unknown) => void = () => undefined;
  screens = { project: { load: () => new Promise((done) => (answer = done)) } };
  router.go('/project/5');
  // Once this step is noted, `answer` is the real resolver: the step and the promise are made in
  // the same synchronous call of `load`.
  await vi.waitFor(() => expect(steps).toEqual(['load project']));
  expect([showing(), router.isLoading]).toEqual(['home', true]);
  answer();
  await vi.waitFor(() => expect(showing()).toBe('project'));
  expect(steps).toEqual(['load project', 'leave home', 'enter project 5']);
});

test("the first screen's requests leave before the frame is drawn, also when its files are late", async () => {
  let arrive: () => void = () => undefined;
  const files = new Promise<void>((resolve) => (arrive = resolve));
  const late = screen('late');
  if ('screen' in late) router.add({ ...late, screen: () => files.then(late.screen) });
  // Never settles. That the screen shows all the same proves that the first screen does not wait
  // for its answer, unlike a later one.
  const answer = new Promise<void>(() => undefined);
  const showingAtLoad: unknown[] = [];
  screens = { late: { load: () => (showingAtLoad.push(showing()), answer) } };
  // Leaves no current screen, so the visit that follows counts as a first one. The single
  // `undefined` expected below says that `load` ran once, while nothing was showing yet.
  router.forgetScreens();
  router.go('/late');
  await new Promise((done) => setTimeout(done, 10));
  arrive();
  await vi.waitFor(() => expect(showing()).toBe('late'));
  expect(showingAtLoad).toEqual([undefined]);
});

test('who has gone on is not taken back by a late answer', async () => {
  let answer: (value?: unknown) => void = () => undefined;
  screens = { project: { load: () => new Promise((done) => (answer = done)) } };
  router.go('/project/5');
  await vi.waitFor(() => expect(steps).toEqual(['load project']));
  router.go('/projects');
  await vi.waitFor(() => expect(showing()).toBe('projects'));
  answer();
  // Lets the callbacks of the late answer run first. Checked at once, the absence of an entry
  // would prove nothing.
  await new Promise((done) => setTimeout(done));
  expect(showing()).toBe('projects');
  expect(steps).not.toContain('enter project 5');
});

test('of two visits to one screen the last is entered, with its own answer, and the other given up', async () => {
  const visits: { signal: AbortSignal; answer: (record: string) => void }[] = [];
  screens = { project: { load: ({ signal }) => new Promise((answer) => visits.push({ signal, answer })) } };
  for (const id of [1, 2]) {
    router.go(`/project/${id}`);
    // The first load must have begun before the second visit starts, or there would be no signal
    // to see aborted.
    await vi.waitFor(() => expect(visits).toHaveLength(id));
  }
  const givenUp = () => visits.map(({ signal }) => signal.aborted);
  expect(givenUp()).toEqual([true, false]);
  // Answered in reverse order, so that a router which simply entered whatever came last would show
  // project 1. The two loads at the head of `steps` are skipped below.
  visits[1]?.answer('second');
  visits[0]?.answer('first');
  await vi.waitFor(() => expect(router.isLoading).toBe(false));
  expect(steps.slice(2)).toEqual(['leave home', 'enter project 2 second']);
  await open('/home', 'home');
  // The signal outlives the loading: that of the visit which was entered is aborted only when its
  // screen is left.
  expect(givenUp()).toEqual([true, true]);
});

test('the next user gets new controllers, also for a visit that is on its way; the login stays', async () => {
  await open('/login', 'login');
  await open('/home', 'home');
  // A copy keeps hold of the old controllers for the comparison by identity at the end, whatever
  // becomes of the entries in `App.controllers`.
  const before = { ...App.controllers };
  const answers: ((record: string) => void)[] = [];
  screens = { projects: { load: () => new Promise((answer) => answers.push(answer)) } };
  router.go('/projects');
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  // Called while `projects` still loads: home is left at once, and of the controllers only that of
  // the `open` route stays. The visit itself goes on by loading a second time, and what the first
  // load brings is not entered.
  router.forgetScreens();
  expect([steps.at(-1), router.current, Object.keys(App.controllers)]).toEqual([
    'leave home',
    undefined,
    ['login'],
  ]);
  answers[0]?.('of anna');
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]?.('of jonas');
  await vi.waitFor(() => expect(steps.at(-1)).toBe('enter projects of jonas'));
  expect(steps).not.toContain('enter projects of anna');
  await open('/home', 'home');
  await open('/login', 'login');
  expect(App.controllers['home']).not.toBe(before['home']);
  expect(App.controllers['login']).toBe(before['login']);
});

test('a written location is no visit, but back and forward are; a screen that is left writes none', async () => {
  await open('/project/5', 'project');
  await vi.waitFor(() => expect(router.isLoading).toBe(false));
  steps.length = 0;
  router.writeLocation('/project/5/job/9');
  // The same path again adds no entry to the history. If it did, going back once would stay at job
  // 9 and not enter plain project 5.
  router.writeLocation('/project/5/job/9');
  expect(location.hash).toBe('#/project/5/job/9');
  history.back();
  await vi.waitFor(() => expect(steps).toEqual(['load project', 'leave project', 'enter project 5']));
  history.forward();
  await vi.waitFor(() => expect(steps.at(-1)).toBe('enter project 5 9'));
  router.go('/projects');
  // Written while the visit to `projects` is under way, and once more after it has ended. Neither
  // may touch the address, which by then belongs to the next screen.
  router.writeLocation('/project/5/job/10');
  await vi.waitFor(() => expect([showing(), router.isLoading]).toEqual(['projects', false]));
  router.writeLocation('/project/5/job/10');
  expect(location.hash).toBe('#/projects');
});

test('what the user chooses on the way back overtakes the visit that loads', async () => {
  await open('/project/5', 'project');
  await vi.waitFor(() => expect(router.isLoading).toBe(false));
  // Nothing loads at this moment, so there is nothing to overtake and the call only says so.
  // Further down, with the way back to project 5 still loading, the same call gives `true` and
  // starts the visit to project 7.
  expect(router.overtake('/project/6')).toBe(false);
  router.writeLocation('/project/6');
  const answers: (() => void)[] = [];
  screens = { project: { load: () => new Promise<void>((answer) => answers.push(answer)) } };
  steps.length = 0;
  history.back();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  expect(router.overtake('/project/7')).toBe(true);
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // Both loads are answered, the overtaken one first, yet the steps hold just one entry, that of
  // project 7.
  for (const answer of answers) answer();
  await vi.waitFor(() =>
    expect(steps).toEqual(['load project', 'load project', 'leave project', 'enter project 7']),
  );
});

test.each<[string, (path: string) => void]>([
  ['', (path) => router.go(path)],
  [', also while the history goes back below an open pane', (path) => router.replace(path)],
])("the page's message goes with its screen, unless it came up on the way to the next%s", async (_, go) => {
  pageMessage.show('Old');
  await open('/projects', 'projects');
  expect(pageMessage.text).toBe('');
  onCloseRequest(() => undefined)();
  go('/home');
  // Shown after the visit has begun but before home has taken over, so it must survive the change
  // of screens that cleared `Old`.
  pageMessage.show('Not saved');
  await vi.waitFor(() => expect(showing()).toBe('home'));
  expect(pageMessage.text).toBe('Not saved');
  history.replaceState(null, ''); // in happy-dom, unlike in browsers, the next entry would take the state over
});

test('a failed request takes the place of its screen, an ended session leaves all as it is', async () => {
  const failure = new RequestFailure(500, 'error');
  screens = {
    projects: { load: () => Promise.reject(failure) },
    project: { load: () => Promise.reject(new AccTErr()) },
  };
  router.go('/projects');
  await vi.waitFor(() => expect(router.current).toMatchObject({ failure }));
  // The failed screen gets no view and its controller is not entered, but the screen before it is
  // left all the same.
  expect([router.current?.view, steps]).toEqual([undefined, ['load projects', 'leave home']]);
  const unhandled = vi.fn();
  // The router passes the error of the ended session on instead of showing it. With no change on
  // the page to wait for, the unhandled rejection is the sign that the visit is over.
  process.once('unhandledRejection', unhandled);
  router.go('/project/5');
  await vi.waitFor(() => expect(unhandled).toHaveBeenCalled());
  expect([showing(), router.isLoading]).toEqual(['projects', false]);
});

// The last column counts the calls of `reportError`: a request that got no answer is not reported,
// a fault in the file is, once.
test.each([
  ['out of reach', new RequestFailure(0, 'error'), 0],
  ['broken', new TypeError('no module'), 1],
])('a screen whose file is %s leaves its place to the failure', async (_name, failure, reports) => {
  const reportError = vi.fn();
  vi.stubGlobal('reportError', reportError);
  fileFailure = failure;
  router.go('/broken');
  await vi.waitFor(() => expect(showing()).toBe('broken'));
  expect(router.current).toMatchObject({ failure });
  expect(router.current?.view).toBeUndefined();
  expect(reportError).toHaveBeenCalledTimes(reports);
});

test('without a session only the open screens are entered', async () => {
  hasSession = false;
  router.go('/projects');
  // A fixed pause, since success means that nothing happens. The empty `steps` shows that without
  // a session not even `load` is called.
  await new Promise((done) => setTimeout(done, 10));
  expect([showing(), router.isLoading, steps]).toEqual(['home', false, []]);
  router.go('/login');
  await vi.waitFor(() => expect(showing()).toBe('login'));
});

test('a name stands for its last path, and a forwarding route for where it leads', async () => {
  // Two routes are named `project`. The one listed later, without a job, gives the path.
  expect(router.pathOf('project', 5)).toBe('/project/5');
  router.go('/link');
  await vi.waitFor(() => expect(router.current?.params).toEqual({ project_id: '7' }));
  expect(location.hash).toBe('#/project/7');
});
