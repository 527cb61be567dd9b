import { expect, test } from 'vitest';
import { layoutsFor, patience, Walk } from '../support/walk/walk';

const sweeps = [
  ...layoutsFor('large').map((size) => ({ change: 'nullTexts' as const, size })),
  ...layoutsFor('small').map((size) => ({ change: 'emptyLists' as const, size })),
  // Only a phone shows what long texts do to the width, and only a large window has the tables.
  ...(['large', 'small'] as const).map((size) => ({ change: 'markup' as const, size })),
];

test.for(sweeps)('every screen bears $change ($size)', patience, async (options) => {
  await Walk.overStates(options, async (walk, state) => {
    const missed = await walk.open(state);
    const faults = await walk.takeFaults();
    // Where texts and rows are gone, so are some of the controls.
    if (options.change === 'markup') expect.soft(missed, state.name).toBeUndefined();
    // Markup makes an icon's name that of a missing file.
    const counts = (fault: string) =>
      options.change !== 'markup' || !/404 .*\/img\/timeline\/[^/]+$/.test(fault);
    expect.soft(faults.filter(counts), state.name).toEqual([]);
  });
});
