import { scriptsUntil, timeUntil, type Measure } from '../measure';

export default {
  client: '/#/dashboard',
  server: { scale: 50 },
  async run(page) {
    const lists = await timeUntil(page, '.lists:not(.isAwaited) [role=list]');
    const scripts = await scriptsUntil(page, lists);
    return [
      { name: 'dashboard until its lists show (ms)', value: lists },
      { name: 'scripts until then, compressed (KB)', value: scripts, aim: { atMost: 70 } },
    ];
  },
} satisfies Measure;
