/*
 * Checks how workflow messages are shown and answered, on a page that holds little more than the
 * buttons raising them. Each test opens that page for one server version, chosen by its path, acts
 * as a user would, and compares either the buttons on offer or the list that `watchMessages`
 * keeps. That list grows in the order of the requests, so the watching has to begin before the
 * first press. Comparing it as a whole also proves what was not sent.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newestVersion } from '../src/core/packagedVersions';
import { componentPage } from './support/componentPage';
import { press } from './support/find';
import { watchRequests } from './support/page';

const openWorkflow = componentPage('tests/support/pages/workflowPage.ts');

/** What has been asked of the server's workflows, such as `GetFormData/4`; answers with their body. */
const watchMessages = (page: Page) =>
  watchRequests(page, (request) => {
    // Keeps what follows the folder and drops the `_` parameter, whose value would differ from run
    // to run: `GetNext/?clientsideonly=1&_=17` becomes `GetNext/?clientsideonly=1`, and
    // `GetFormData/4?_=17` becomes `GetFormData/4`.
    const path = request
      .url()
      .split('/WorkflowMessages/')[1]
      ?.replace(/[?&]_=.*/, '');
    // A request to another address has no such path and leaves no entry. One without a body is
    // listed by its path alone.
    return path && [path, request.postData()].filter(Boolean).join(' ');
  });

test('one message follows the other after a save, and a refused answer keeps what was typed', async () => {
  const page = await openWorkflow('/', { size: 'small' });
  const requests = watchMessages(page);
  await press(page, 'Save what raises two');
  await page.getByText('Is there a next step?').waitFor();
  await press(page, 'Yes');
  await page.getByText('What is to be done next?').waitFor();
  await page.getByLabel('Task type').selectOption('Site visit');
  // Sent with the task still empty, so that the server refuses it.
  await press(page, 'OK');
  await page.getByRole('alert').getByText('Enter the task.').waitFor();
  // Exact, since "Task" would also match the label "Task type".
  await page.getByLabel('Task', { exact: true }).fill('Measure the ramp');
  // Changes from the small layout to the large one while the message is open. The task and the
  // chosen type have to survive that as well as the refusal.
  await page.setViewportSize({ width: 1280, height: 800 });
  await press(page, 'OK');
  await page.getByText('Answered: 1').waitFor();

  expect(await page.getByRole('dialog').count()).toBe(0);
  const answer = expect.stringMatching(
    /^Process .*"Value":"Measure the ramp"},{"Name":"Task type","Value":"2"}/,
  );
  // In order: the save asks for a message, "Yes" answers it, the form of the next one is loaded,
  // its first answer is refused, the second is accepted, and the server is asked once more. The
  // type goes as the value of its option, "2", not as "Site visit".
  expect(requests).toEqual([
    'GetNext/?clientsideonly=1',
    'Process {"IdWorkflowInstanceTrigger":3,"Result":true,"Parameters":[]}',
    'GetFormData/4',
    expect.stringMatching(/^Process /),
    answer,
    'GetNext/?clientsideonly=1',
  ]);
});

// The newest server gets local times without a zone, the older one UTC. Two hours ahead of it,
// midnight on 4 May becomes 22:00 on 3 May, and 16:00 becomes 14:00. "Doors open" has a time but
// no fixed date, so its day is left out of the comparison, and for UTC its hour too, which shifts
// with summer time.
test.each([
  {
    path: '/',
    okay: 'OK',
    item: 2,
    dates: ['2026-05-04T00:00:00.000', 'T07:45:00.000', '2026-07-01T16:00:00.000'],
  },
  {
    path: '/V6.3/',
    okay: 'Ok',
    item: 'Aurel',
    dates: ['2026-05-03T22:00:00.000Z', ':45:00.000Z', '2026-07-01T14:00:00.000Z'],
  },
])('every kind of input reaches the server of $path in its own form', async ({ path, okay, item, dates }) => {
  const page = await openWorkflow(path, { server: { api: path === '/' ? newestVersion : '6.3' } });
  const requests = watchMessages(page);
  await press(page, 'Every kind of input');
  const fill = (name: string, text: string) => page.getByRole('textbox', { name, exact: true }).fill(text);
  await page.getByLabel('Keys received').uncheck();
  await page.getByLabel('Generator').check();
  await page.getByLabel('Access').selectOption('Yard');
  await page.getByLabel('Spare item', { exact: true }).fill('Aurel');
  // On the newest server a suggestion is picked and its number sent. The older one gets the text
  // as it was typed.
  if (typeof item === 'number') await page.getByRole('option', { name: 'Aurel 12' }).click();
  // Two points make no number, so the page itself has to object. The corrected text, with a comma
  // for the thousands, arrives as 1300.5.
  await fill('Deposit', '1.300.5');
  await press(page, okay);
  await page.getByText('You must enter the value Deposit in a numeric format.').waitFor();
  await fill('Deposit', '1,300.5');
  await fill('Handover on', '4 May 2026');
  await fill('Doors open', '07:45');
  await fill('Return', '1 Jul 2026');
  await fill('Time', '16:00');
  await press(page, okay);
  await page.getByText('Answered: 1').waitFor();

  // The answer has to be the second request, right after the one for the form. Had the wrong
  // deposit been sent, it would stand here instead.
  const [, answer = ''] = requests;
  expect(JSON.parse(answer.replace('Process ', ''))).toEqual({
    IdWorkflowInstanceTrigger: 1,
    Result: true,
    Parameters: [
      { Name: 'Caretaker', Value: 'Otto Lindner' },
      { Name: 'Keys received', Value: 'False' },
      { Name: 'Power supply', Value: '3' },
      { Name: 'Access', Value: '2' },
      { Name: 'Spare item', Value: item },
      { Name: 'Deposit', Value: 1300.5 },
      { Name: 'Handover on', Value: dates[0] },
      { Name: 'Doors open', Value: expect.stringContaining(dates[1] ?? '') },
      { Name: 'Return', Value: dates[2] },
    ],
  });
  // Only the newest servers have a chain.
  expect(requests.slice(2)).toEqual(path === '/' ? ['GetNext/?clientsideonly=1'] : []);
});

test('a message that is turned away stays open, and the next one does not come to another opening', async () => {
  const page = await openWorkflow('/');
  const requests = watchMessages(page);
  await press(page, 'Information');
  await press(page, 'Cancel');
  expect(await page.getByRole('dialog').count()).toBe(0);
  await press(page, 'Save what raises two');
  await page.getByText('Is there a next step?').waitFor();
  // The next message is less than a second away: only the page itself is always faster.
  const opened = page.evaluate(async () => {
    // Started before "Yes" is pressed, while the question is still open. It looks once per frame
    // and opens the other message in the first one without a dialog, ahead of the next message.
    while (document.querySelector('[role=dialog]')) await new Promise(requestAnimationFrame);
    [...document.querySelectorAll('button')].find(({ innerText }) => innerText === 'Information')?.click();
  });
  await press(page, 'Yes');
  await opened;
  await page.getByText('has a new billing address').waitFor();
  // Gives the next message the time to arrive, since only then does its absence from the list mean
  // anything.
  await page.waitForTimeout(1000);
  // Without the bodies, which do not matter here. "Cancel" has sent no `Process`, and no
  // `GetFormData/4` follows the last opening.
  expect(requests.map((request) => request.split(' ')[0])).toEqual([
    'GetFormData/2',
    'GetNext/?clientsideonly=1',
    'Process',
    'GetFormData/2',
  ]);
});

test.each([
  ['/V6.3/', 'large', ['Ok', 'Cancel']],
  ['/V6.3/', 'small', ['Ok']],
  ['/V6.6/', 'small', ['Open address', 'Ok']],
  ['/', 'small', ['Open address', 'OK', 'Cancel']],
] as const)('%s offers these buttons in the %s layout: %j', async (path, size, buttons) => {
  const page = await openWorkflow(path, { size });
  await press(page, 'Information');
  const dialog = page.getByRole('dialog');
  await dialog.waitFor();
  const names = await dialog.getByRole('button').allInnerTexts();
  // Buttons that show no text, such as one with only an icon, are left out.
  expect(names.filter(Boolean)).toEqual(buttons);
});
