/*
 * Opens the screens one after another in both layouts and gathers what blocks users of assistive
 * tools or the keyboard; soft expectations let the walk go on after a fault.
 */
import { expect, test } from 'vitest';
import { findBarriers } from '../support/walk/accessibility';
import { leaveByEscape, tabBackwards } from '../support/walk/keyboard';
import { screenStates } from '../support/walk/screens';
import { layoutsFor, patience, Walk } from '../support/walk/walk';

// Most markup is the same in both layouts, so they take the states in turns.
test.for([
  { size: 'large', turn: 0 },
  { size: 'small', turn: 1 },
] as const)('no screen fails WCAG 2.2 AA or needs a mouse ($size)', patience, async ({ size, turn }) => {
  const walk = await Walk.start({ size });
  const takesAll = layoutsFor(size).length > 1;
  // A state made for one layout runs only there; of the others, large takes the even places in the
  // list and small the odd.
  for (const state of screenStates.filter(({ only }, index) =>
    only ? only === size : takesAll || index % 2 === turn,
  )) {
    await walk.open(state);
    expect.soft(await findBarriers(walk.page), state.name).toEqual([]);
    expect.soft(await tabBackwards(walk.page, 8), state.name).toEqual([]);
    expect.soft(await leaveByEscape(walk), state.name).toEqual([]);
  }
});
