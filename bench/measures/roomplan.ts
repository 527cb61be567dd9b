import type { Page } from 'playwright-core';
import { day } from '../../demo/dates';
import { roomKinds, type RoomCalendarEntry } from '../../src/roomplan/records';
import { framesWhileScrolling, timeUntil, type Figure, type Measure } from '../measure';

/** 100 rooms with 20 bookings each, their uses and the availability between them: 10,100 entries. */
function yearOf(name: string): RoomCalendarEntry[] {
  return Array.from({ length: 100 }, (_, Id): RoomCalendarEntry[] => {
    const entry = (IdT: number, Caption: string, from: number, to: number) => ({
      ...{ Id, IdT, Caption, Color: '#3b7dd8' },
      ...{ StartDate: day(from, '8:00'), EndDate: day(to, '8:00') },
    });
    const starts = Array.from({ length: 20 }, (_, booking) => 18 * booking + (Id % 9));
    return [
      entry(roomKinds.room, `${name} ${Id}`, 0, 365),
      ...starts.flatMap((start) => [
        entry(roomKinds.availability, '0', start, start + 6),
        entry(roomKinds.availability, '1', start + 6, start + 18),
      ]),
      ...starts.flatMap((start) => [
        entry(roomKinds.booking, `Congress ${start}\nPlenary hall`, start, start + 6),
        entry(roomKinds.use, 'Set-up', start, start + 2),
        entry(roomKinds.use, 'Event', start + 2, start + 6),
      ]),
    ];
  }).flat();
}

async function measureView(page: Page, view: string): Promise<Figure[]> {
  await page.route(/Rooms\/Calendar/, (route) => route.fulfill({ json: yearOf(view) }), { times: 1 });
  await page.getByRole('region').evaluate((timeline) => timeline.scrollTo(0, 0));
  const painted = timeUntil(page, `[data-band][title="${view} 0"]`);
  await page.getByLabel('View', { exact: true }).selectOption(view);
  const shown = await painted;
  const answered = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    return requests.findLast(({ name }) => name.includes('Rooms/Calendar'))?.responseEnd ?? NaN;
  });
  const figures: Figure[] = [
    { name: `${view} view, a year of 100 rooms (ms)`, value: shown - answered, aim: { atMost: 500 } },
  ];
  for (const [direction, way] of [
    ['top', 'down'],
    ['left', 'sideways'],
  ] as const) {
    const { framesPerSecond } = await framesWhileScrolling(page, '[data-bar]', direction);
    figures.push({
      name: `${view} view scrolled ${way}: a frame (ms)`,
      value: 1000 / framesPerSecond,
      aim: { atMost: 33 },
    });
  }
  return figures;
}

export default {
  title: 'Room plan',
  client: '/#/roomplan',
  async run(page) {
    await page.locator('#inputDateTo').fill(day(365).slice(0, 10));
    await Promise.all([page.waitForResponse(/Rooms\/Calendar/), page.locator('#inputDateTo').blur()]);
    return [...(await measureView(page, 'Room')), ...(await measureView(page, 'Job'))];
  },
} satisfies Measure;
