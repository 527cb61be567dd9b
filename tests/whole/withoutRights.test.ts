import { expect, test } from 'vitest';
import { crawl } from '../support/walk/crawl';
import { patience, Walk } from '../support/walk/walk';

// The phone app's menu has entries that a browser's lacks.
test.for([{ size: 'large' }, { size: 'small', phone: {} }] as const)(
  'a user without any right is offered nothing that the server refuses ($size)',
  patience,
  async ({ size, ...device }) => {
    const walk = await Walk.start({ size });
    const pressed = await crawl(
      walk,
      { location: '/#/dashboard', user: 'tom', ...device },
      async (control) => {
        expect.soft(await walk.takeFaults(), control).toEqual([]);
      },
    );
    // It has got as far as he can go.
    for (const place of ['#/calendar', '#/timetracking', 'modalWorkflowInstanceTriggerMessagebox']) {
      expect(pressed.join()).toContain(`${place} > `);
    }
  },
);
