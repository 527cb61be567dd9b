/*
 * Checks that a record is not lost to the user when the server's answer to its save never arrives.
 * Each row opens one kind of form, fills one field and saves; the form must then admit the doubt,
 * and closing it must bring the record onto the page.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { block, field, press, tab } from './support/find';
import { openPage } from './support/page';
import { loseAnswers } from './support/requests';

const job = '/#/project/1/job/1';
/**
 * Takes two steps, as the costs have a tab of their own; the other rows manage with one button or
 * a single press.
 */
const addCost = async (page: Page) => {
  await tab(page, 'Job Costs').click();
  await press(page, 'Add');
};

test.each([
  ['an activity', '/#/activity', 'Add', 'Caption'],
  ['a project', '/#/projects', 'Create Project', 'Caption'],
  ['a job', '/#/project/1', 'Create Job', 'Caption'],
  ['a cost', job, addCost, 'Caption'],
  ['a free line', `${job}/items`, 'Free line', 'Caption'],
  ['a group of items', `${job}/items`, 'Group', 'Caption'],
  ['a resource function', `${job}/resource`, 'Add', 'Factor'],
  ['an expense', '/#/timetracking', (page: Page) => press(block(page, 'Travel Expenses'), 'Add'), 'Comment'],
  ['a resource state', '/#/calendar', 'Add Resource Status', 'Description'],
])('%s is there for whoever closes its form after a lost answer', async (_record, place, open, name) => {
  const page = await openPage(place, { mayFail: ['Save', 'AddGroup'] });
  await (typeof open === 'string' ? press(page, open) : open(page));
  const form = page.getByRole('dialog');
  // A number, so that it also fits the Factor field.
  await field(form, name).fill('317');
  await loseAnswers(page, /Save|AddGroup/);
  await press(form, 'Save');
  await form.getByText('It may have been saved all the same.').waitFor();
  expect(await page.getByRole('main').innerText()).not.toContain('317');
  // The record was not on the page before, so cancelling must load the page's data anew.
  await press(form, 'Cancel');
  await expect.poll(() => page.getByRole('main').innerText()).toContain('317');
});
