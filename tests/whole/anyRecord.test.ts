import { expect, test } from 'vitest';
import { day } from '../../demo/dates';
import { visit } from '../support/find';
import { jobs } from '../support/scanning';
import { readLines } from '../support/walk/inPage';
import { functionRow, itemLine, message, row, type Step } from '../support/walk/screens';
import { layoutsFor, patience, Walk, type Place } from '../support/walk/walk';

/** A hash is a change of the location straight from the screen that shows, unlike `Walk.enter`. */
type Move = Step | { hash: string };

/** The ways to two records of one kind, which lead there from the place and from each other. */
interface Pair extends Place {
  first: Move[];
  second: Move[];
  /** They show in a pane, over a list that names them both. */
  inPane?: true;
  only?: 'large' | 'small';
}

const screen = (first: string, second: string, ...steps: Step[]): Pair => ({
  location: '/#/nowhere',
  first: [{ hash: first }, ...steps],
  second: [{ hash: second }, ...steps],
});

/** As it opens, and with each of these tabs. */
const withTabs = (first: string, second: string, ...tabs: string[]): Pair[] => [
  screen(first, second),
  ...tabs.map((tab) => screen(first, second, tab)),
];

/** Those of the first two rows. */
const pane = (hash: string, rows: { css: string; under?: string }, ...before: Step[]): Pair => ({
  location: `/#${hash}`,
  first: [...before, rows],
  second: [...before, { ...rows, index: 1 }],
  inPane: true,
});

const [job, otherJob] = ['/project/1/job/1', '/project/2/job/2'];

const pairs: Pair[] = [
  ...withTabs('/project/1', '/project/2', 'Dashboard', 'Attachments', 'Activities', 'Cost Planner'),
  { ...screen('/project/1', '/project/2', 'Time Recording'), only: 'large' },
  ...withTabs(job, otherJob, 'Staff/Vehicles', 'Appointments', 'Activities', 'Job Costs', 'Cost Planner'),
  screen('/project/3/job/3', '/project/3/job/4', 'Items'),
  screen(`${job}/items`, `${otherJob}/items`),
  screen(`${job}/resource`, `${otherJob}/resource`),
  screen(`${job}/timecard`, '/project/6/job/8/timecard'),
  screen('/items/2', '/items/15', 'Associated Item'),
  screen('/items/2', '/items/15'),
  screen('/items/1/device/3', '/items/1/device/5'),
  ...withTabs('/address/1001', '/address/1002', 'Timeline', 'Activities'),
  screen('/address/1002/1002', '/address/1002/1003'),
  screen('/lead/1', '/lead/2'),
  screen('/lead/edit/1', '/lead/edit/2'),
  screen('/roomplan/room/1', '/roomplan/room/2'),
  screen(`/load/job/${jobs.toLoad.IdJob}`, '/load/job/1'),
  screen(`/timetracking/${new Date(day(-1, '12:00')).getTime()}`, '/timetracking'),
  {
    location: '/#/timetracking',
    first: ['Previous day'],
    second: [{ css: '#divTimecardSelectDate' }, 'Today'],
  },
  pane('/activity', row),
  pane('/dashboard', { css: '[role=listitem] button.row' }),
  { location: '/#/dashboard', first: [message(2)], second: [message(1)], inPane: true },
  { location: '/#/calendar', first: [{ css: '.bar button' }], second: ['Add Resource Status'], inPane: true },
  pane(job, row, 'Job Costs'),
  pane(`${job}/items`, itemLine),
  { ...pane(`${job}/resource`, functionRow), only: 'small' },
  { ...pane('/dashboard', { css: 'button[data-opens]', under: 'Transports' }), user: 'clara' },
  { ...screen('/project/1', '/project/2'), location: '/layoutview.html#/nowhere' },
];

async function make(walk: Walk, moves: Move[]): Promise<void> {
  for (const move of moves) {
    if (typeof move === 'object' && 'hash' in move) {
      // Or a scan session would only ask whether to give up the last one.
      await walk.page.evaluate(() => localStorage.removeItem('LastLoadSession'));
      await visit(walk.page, move.hash);
      await walk.settle();
    } else expect.soft(await walk.take(move), JSON.stringify(move)).toBe(true);
  }
}

async function findMixUps(walk: Walk, pair: Pair): Promise<string[]> {
  const { first, second, inPane = false } = pair;
  const read = () => walk.page.evaluate(readLines, inPane);
  /** With `slowly`, the requests of the last move wait. */
  const goTo = async (moves: Move[], { slowly = false } = {}) => {
    if (inPane) await walk.page.keyboard.press('Escape');
    await make(walk, moves.slice(0, -1));
    if (slowly) await walk.hold();
    await make(walk, moves.slice(-1));
  };

  await walk.enter(pair);
  await goTo(second);
  const ofSecond = await read();
  await walk.enter(pair);
  await goTo(first, { slowly: true });
  let rounds = 0;
  while ((await walk.answerHeld()) > 0) rounds++;
  await walk.stopHolding();
  const ofFirst = await read();
  const onlyFirst = ofFirst.filter((line) => !ofSecond.some((other) => other.includes(line)));
  const onlySecond = ofSecond.filter((line) => !ofFirst.some((other) => other.includes(line)));
  const faults = onlyFirst.length > 0 ? [] : ['The first record shows nothing of its own.'];
  const showing = async (lines: string[]) => (await read()).filter((line) => lines.includes(line));
  const forbid = async (lines: string[], when: string) =>
    faults.push(...(await showing(lines)).map((line) => `${when}: "${line}"`));

  // The record before may stay until the next one has its answers: alone, or dimmed as the time card's day is.
  await goTo(second, { slowly: true });
  do {
    const isDimmed = (await walk.page.locator('div[aria-busy=true]').count()) > 0;
    if (!isDimmed && (await showing(onlySecond)).length > 0)
      await forbid(onlyFirst, 'While the answers come');
  } while ((await walk.answerHeld()) > 0);
  await forbid(onlyFirst, 'After slow answers');
  await walk.stopHolding();

  await goTo(first, { slowly: true });
  while ((await walk.answerHeld(true)) > 0);
  await forbid(onlySecond, 'After a failure');

  // Each round of the first record's answers comes late once.
  for (let late = 0; late < rounds; late++) {
    await walk.enter(pair);
    await goTo(first, { slowly: true });
    for (let round = 0; round < late; round++) await walk.answerHeld();
    const letThemCome = await walk.overtakeHeld();
    await goTo(second);
    await letThemCome();
    await forbid(onlyFirst, 'After late answers');
    // A time may be the present one, which moves on.
    const lasting = onlySecond.filter((line) => !/\d:\d\d/.test(line));
    if ((await showing(lasting)).length < lasting.length) faults.push('Late answers take the record away.');
  }
  return faults;
}

test.for(layoutsFor('large'))('nothing of one record shows under another (%s)', patience, async (size) => {
  const walk = await Walk.start({ size });
  for (const pair of pairs.filter(({ only = size }) => only === size)) {
    expect.soft(await findMixUps(walk, pair), `${pair.location} ${JSON.stringify(pair.second)}`).toEqual([]);
  }
});
