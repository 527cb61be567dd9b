import { framesWhileScrolling, timeUntil, type Measure } from '../measure';

const row = 'a[href^="#/address/"]';

export default {
  title: 'Address book of 10,000',
  client: '/#/addressbook',
  byHand: 'addressBook.html',
  server: { scale: 4 },
  async run(page) {
    const shown = await timeUntil(page, row);
    const { framesPerSecond, longestFrame } = await framesWhileScrolling(page, row);
    return [
      { name: 'table of 10,000 rows (ms)', value: shown, aim: { ratio: 1.4 } },
      { name: 'scrolling it: frames a second', value: framesPerSecond, aim: { atLeast: 55 } },
      { name: 'scrolling it: longest frame (ms)', value: longestFrame },
    ];
  },
} satisfies Measure;
