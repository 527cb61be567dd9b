import { scriptsUntil, timeUntil, type Measure } from '../measure';

export default {
  title: 'Dashboard after a start',
  client: '/#/dashboard',
  server: { scale: 50 },
  async run(page) {
    // A long list, which comes last with a script of its own. Not its rows: below so full a week none is drawn.
    const lists = await timeUntil(page, '.lists > :not(.waits) .list[role=list]');
    const scripts = await scriptsUntil(page, lists);
    return [
      { name: 'dashboard until its lists show (ms)', value: lists },
      { name: 'scripts until then, compressed (KB)', value: scripts, aim: { atMost: 75 } },
    ];
  },
} satisfies Measure;
