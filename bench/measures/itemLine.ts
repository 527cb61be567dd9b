import { timeAfterClick, type Measure } from '../measure';

export default {
  title: "A job's items",
  client: '/#/project/1/job/1/items',
  byHand: 'itemLine.html',
  server: { scale: 50 },
  async run(page) {
    const line = page.getByRole('button', { name: 'Aurel 12 loudspeaker', exact: true });
    await line.waitFor();
    const value = await timeAfterClick(line, '[data-serialize="Quantity"]');
    return [{ name: 'open a line of a bill of 1,000 (ms)', value, aim: { ratio: 3.3 } }];
  },
} satisfies Measure;
