import { expect, test } from 'vitest';
import { fillForm, findMisplacedFailure, readFields } from '../support/walk/inPage';
import type { Line, Sent } from '../support/walk/line';
import type { ScreenState, Step } from '../support/walk/screens';
import { layoutsFor, patience, Walk } from '../support/walk/walk';

const typedText = 'Typed by hand';
const moments = /\d{4}-\d\d-\d\dT[^&"]*/g;

/** The screens are of use without these, and say nothing. */
const dispensable = /^(UserFilter\/List|Items\/Location)/;
/** Their panes stay closed, and the page's own message says why. */
const failOnPage = /^(Activities|ResourceStates|WorkflowMessages|Quindara)\/(Details|GetFormdata)/i;

function sentTwice(requests: Sent[]): string[] {
  const saves = requests
    .filter(({ method }) => method !== 'GET')
    .map(({ path, body }) => `${path} ${body}`.replace(moments, ''));
  return saves.filter((save, index) => saves.indexOf(save) < index).map((save) => `Sent twice: ${save}`);
}

/** Opens the state with an impatient last step, whose requests wait. */
async function openSlowly(walk: Walk, state: ScreenState): Promise<void> {
  if (state.steps.some((step) => typeof step === 'object' && 'scan' in step)) walk.resetData();
  const last = state.steps.at(-1);
  if (!last) return walk.enter(state, { holds: true });
  await walk.open({ ...state, steps: state.steps.slice(0, -1) });
  await walk.takeRequests();
  await walk.hold();
  expect.soft(await walk.take(last, { twice: true }), `${state.name} is reached`).toBe(true);
}

/** Answers round by round until nothing waits, and gives what the step has asked for. */
async function answerAll(walk: Walk, fails: Line['fails']): Promise<Sent[]> {
  while ((await walk.answerHeld(fails)) > 0);
  // What a timer asks for later would wait for good.
  await walk.stopHolding(fails);
  // The line neither holds the question for messages nor lets it fail.
  return (await walk.takeRequests()).filter(({ path }) => !path.startsWith('WorkflowMessages/GetNext'));
}

/** A clocking holds its button for a second, and a scan loads its list a moment later. */
const goesAway = ({ page }: Walk, css: string): Promise<boolean> =>
  page
    .locator(css)
    .first()
    .waitFor({ state: 'detached' })
    .then(
      () => true,
      () => false,
    );
const waitingSigns = '[role=progressbar]:visible, [aria-busy=true]';

/** Nothing where no request was there to fail. */
async function fail(walk: Walk, fails: Line['fails']): Promise<string[] | undefined> {
  const requests = await answerAll(walk, fails);
  const failed = requests.filter(({ status }) => status === 0);
  if (failed.length === 0) return undefined;
  // One part of a long page may fail where the user has not scrolled to yet.
  const wanted = { inView: fails === true, onPage: failed.some(({ path }) => failOnPage.test(path)) };
  return [
    ...sentTwice(requests),
    ...(await walk.page.evaluate(findMisplacedFailure, wanted)),
    ...((await goesAway(walk, waitingSigns)) ? [] : ['Still waits.']),
    ...(await walk.takeFaults()),
  ];
}

/** The failure shows, and "Try again" leads on, or where there is no such button the same step once more. */
async function failToLoad(walk: Walk, state: ScreenState, fails: Line['fails']): Promise<string[]> {
  await openSlowly(walk, state);
  const faults = await fail(walk, fails);
  // A login can be tried all the same, and the public page is loaded anew.
  if (!faults || state.user === null) return faults ?? [];

  await walk.stopHolding();
  const again = walk.page.locator('button:has-text("Try again"):visible');
  let tries = 0;
  while (tries < 12 && (await again.count()) > 0 && (await walk.take('Try again'))) tries++;
  const last = state.steps.at(-1);
  const message = '[role=alert]:has-text("The line is down."):visible';
  // That of a clocking stays until the next one.
  if (last && (tries === 0 || (await walk.page.locator(message).count()) > 0)) await walk.take(last);
  const helps = await goesAway(walk, message);
  return helps ? faults : [...faults, 'Another try does not help.'];
}

/** Types into whatever shows between the answers. */
async function loadSlowly(walk: Walk, state: ScreenState): Promise<{ requests: Sent[]; faults: string[] }> {
  const countTyped = async () =>
    (await walk.page.evaluate(readFields)).filter((text) => text === typedText).length;
  const faults: string[] = [];
  await openSlowly(walk, state);
  for (let isWaiting = true; isWaiting;) {
    await walk.page.evaluate(fillForm, typedText);
    const typed = await countTyped();
    isWaiting = (await walk.answerHeld()) > 0;
    if ((await countTyped()) < typed) faults.push('An answer overwrites what is typed.');
  }
  const requests = await answerAll(walk, false);
  return { requests, faults: [...faults, ...sentTwice(requests), ...(await walk.takeFaults())] };
}

/** Runs in the page: the buttons that send something. */
function findSendingButtons(): Step[] {
  const pane = [...document.querySelectorAll('[role=dialog]')].at(-1);
  if (pane) {
    return ['.footer button.primary', '.footer button.danger']
      .filter((css) => pane.querySelector(css))
      .map((css) => ({ css }));
  }
  const names = [...document.querySelectorAll('button')].map((button) => button.innerText.trim());
  return ['Save', 'Confirm', 'Apply', 'Yes', 'Finalize', 'Arrival'].filter((name) => names.includes(name));
}

async function failToSend(walk: Walk, button: Step): Promise<string[]> {
  await goesAway(walk, waitingSigns);
  const typed = await walk.page.evaluate(readFields);
  await walk.hold();
  await walk.take(button, { twice: true });
  const faults = await fail(walk, true);
  if (!faults) return [];
  // The other buttons end their dialog, or send a single value.
  const isOfForm = typeof button === 'object' || button === 'Save';
  const kept = await walk.page.evaluate(readFields);
  const isKept = !isOfForm || kept.join() === typed.join();
  return isKept ? faults : [...faults, `Typed ${typed.join()}, kept ${kept.join()}`];
}

test.for(layoutsFor('small'))('every screen bears a slow line that fails (%s)', patience, async (size) => {
  const failedAlone = new Set<string>();
  await Walk.overStates({ size }, async (walk, state) => {
    expect.soft(await failToLoad(walk, state, true), `${state.name}, all failing`).toEqual([]);

    const { requests, faults } = await loadSlowly(walk, state);
    expect.soft(faults, `${state.name}, slow`).toEqual([]);
    for (const button of await walk.page.evaluate(findSendingButtons)) {
      expect.soft(await failToSend(walk, button), `${state.name}, ${JSON.stringify(button)}`).toEqual([]);
    }

    // The failure of one request must not hide behind that of another. Each kind is tried once for each screen.
    for (const { path } of requests.length > 1 ? requests : []) {
      const kind = path.replace(/[\d?].*/, '');
      const key = `${state.name.split(':')[0]} ${kind}`;
      if (failedAlone.has(key) || dispensable.test(path)) continue;
      failedAlone.add(key);
      expect.soft(await failToLoad(walk, state, kind), `${state.name}, ${kind} failing`).toEqual([]);
    }
  });
});
