import { framesWhileScrolling, timeAfterClick, timeUntil, type Measure } from '../measure';

const row = '#timetracking [data-row]';

export default {
  title: 'Project',
  // The tour of 40 jobs.
  client: '/#/project/102',
  async run(page) {
    const head = await timeUntil(page, '#headDataProject');
    const times = await timeAfterClick(page.getByRole('tab', { name: 'Time Recording' }), row);
    const { framesPerSecond } = await framesWhileScrolling(page, row);
    return [
      { name: 'project of 40 jobs (ms)', value: head },
      { name: 'its 5,000 recorded times (ms)', value: times },
      { name: 'scrolling them: frames a second', value: framesPerSecond, aim: { atLeast: 55 } },
    ];
  },
} satisfies Measure;
