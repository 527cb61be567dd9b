import { scriptsUntil, timeAfterClick, timeUntil, type Measure } from '../measure';

export default {
  title: 'Address book and its form',
  client: '/#/addressbook',
  byHand: 'addressBook.html',
  async run(page) {
    const list = await timeUntil(page, 'a[href^="#/address/"]');
    const scripts = await scriptsUntil(page, list);
    const add = page.locator('button', { hasText: 'Add Lead' });
    const form = await timeAfterClick(add, '[data-serialize="Comment"]');
    return [
      { name: 'first list, 2,500 addresses (ms)', value: list, aim: { ratio: 1.8 } },
      { name: 'scripts until then, compressed (KB)', value: scripts, aim: { atMost: 75 } },
      { name: 'open form (ms)', value: form, aim: { ratio: 3.3 } },
    ];
  },
} satisfies Measure;
