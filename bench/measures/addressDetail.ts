import { framesWhileScrolling, timeAfterClick, timeUntil, type Measure } from '../measure';

const row = '#activitiesTab [data-row]';

export default {
  title: 'Address',
  client: '/#/address/1001',
  async run(page) {
    const cards = await timeUntil(page, 'main a[href^="tel:"]');
    // No customer of the demonstration has been one for that many years.
    const json = Array.from({ length: 2000 }, (_, index) => ({
      ...{ Id: index + 1, IdT: 34, Type: 'Phone call', Caption: `Call ${index + 1}` },
      ...{ StartDate: '2024-03-02T09:00:00', EndDate: '2024-03-02T09:30:00' },
    }));
    await page.route(/ActivityList/, (route) => route.fulfill({ json }));
    const list = await timeAfterClick(page.getByRole('tab', { name: 'Activities' }), row);
    const { framesPerSecond } = await framesWhileScrolling(page, row);
    const add = page.locator('#activitiesTab button', { hasText: 'Add' });
    const form = await timeAfterClick(add, '#activityDetailsForm');
    return [
      { name: 'cards of an address (ms)', value: cards },
      { name: 'its 2,000 activities (ms)', value: list },
      { name: 'scrolling them: frames a second', value: framesPerSecond, aim: { atLeast: 55 } },
      { name: 'form of a new activity (ms)', value: form },
    ];
  },
} satisfies Measure;
