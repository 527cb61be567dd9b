import { expect, test } from 'vitest';
import { fillForm, readAlerts } from '../support/walk/inPage';
import type { ScreenState } from '../support/walk/screens';
import { layoutsFor, patience, Walk } from '../support/walk/walk';

async function sentTwice(walk: Walk): Promise<string[]> {
  const saves = (await walk.takeRequests()).filter(({ method }) => method !== 'GET').map(({ path }) => path);
  return saves.filter((path, index) => saves.indexOf(path) < index).map((path) => `Sent twice: ${path}`);
}

/**
 * Opens the state with an impatient last step, whose requests are slow. After so many rounds of answers they fail.
 * Nothing where none was left to fail.
 */
async function failAfter(walk: Walk, state: ScreenState, rounds: number): Promise<string[] | undefined> {
  const last = state.steps.at(-1);
  if (last) {
    await walk.open({ ...state, steps: state.steps.slice(0, -1) });
    await walk.takeRequests();
    await walk.hold();
    if (!(await walk.take(last, { twice: true }))) return ['The last step has found no control.'];
  } else await walk.enter(state, { holds: true });

  const faults = await sentTwice(walk);
  for (let round = 0; round < rounds; round++) await walk.answerHeld('answered');
  faults.push(...(await walk.takeFaults()));
  const failed = await walk.page.evaluate(() => window.line.held?.length);
  if (!failed) return faults.length > 0 ? faults : undefined;

  while ((await walk.answerHeld('failed')) > 0);
  if ((await walk.page.evaluate(readAlerts)).length === 0) faults.push('No failure shows.');
  // A clocking holds its button for half a second.
  const waiting = walk.page.locator('[role=progressbar]:visible, [aria-busy=true]').first();
  await waiting.waitFor({ state: 'detached' }).catch(() => faults.push('Still waits.'));
  faults.push(...(await walk.takeFaults()));

  await walk.mendLine();
  let tries = 0;
  while (tries < 12 && (await walk.take('Try again'))) tries++;
  if (tries === 12) faults.push('Another try does not help.');
  return faults;
}

async function failSave(walk: Walk): Promise<string[]> {
  const typed = await walk.page.evaluate(fillForm, 'Typed by hand');
  await walk.takeRequests();
  await walk.hold();
  if (!(await walk.take('Save', { twice: true }))) return [];
  const faults = await sentTwice(walk);
  if ((await walk.answerHeld('failed')) === 0) return faults;
  while ((await walk.answerHeld('failed')) > 0);
  if ((await walk.page.evaluate(readAlerts)).length === 0) faults.push('No failure of the save shows.');
  const kept = await walk.page.evaluate(fillForm, undefined);
  if (kept.join() !== typed.join()) faults.push(`Typed ${typed.join()}, kept ${kept.join()}`);
  return [...faults, ...(await walk.takeFaults())];
}

test.for(layoutsFor('small'))('every screen bears a slow line that fails (%s)', patience, async (size) => {
  await Walk.overStates({ size }, async (walk, state) => {
    const scans = state.steps.some((step) => typeof step === 'object' && 'scan' in step);
    for (let rounds = 0; rounds < 5; rounds++) {
      const faults = await failAfter(walk, state, rounds);
      if (scans) walk.resetData();
      if (!faults) break;
      expect.soft(faults, `${state.name}, failing after ${rounds} rounds`).toEqual([]);
      if (faults.length > 0) break;
    }
    await walk.mendLine();
    expect.soft(await failSave(walk), `${state.name}, saving`).toEqual([]);
  });
});
