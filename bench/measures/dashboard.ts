import { scriptsUntil, timeUntil, type Measure } from '../measure';

export default {
  title: 'Dashboard after a start',
  client: '/#/dashboard',
  server: { scale: 50 },
  async run(page) {
    // A row of a long list: these come last, and bring a script of their own.
    const lists = await timeUntil(page, '.lists:not(.isAwaited) [aria-posinset]');
    const scripts = await scriptsUntil(page, lists);
    return [
      { name: 'dashboard until its lists show (ms)', value: lists },
      { name: 'scripts until then, compressed (KB)', value: scripts, aim: { atMost: 70 } },
    ];
  },
} satisfies Measure;
