// @vitest-environment node
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';
import { Demo } from './server';
import type { Settings } from './settings';

/**
 * What `/token` answers, with the HTTP status added by `grant`. A refusal is cast to this type
 * too, so its tokens may be missing at run time.
 */
interface Grant {
  status: number;
  access_token: string;
  refresh_token: string;
}

/**
 * Starts a server with data and sessions of its own, so nothing that one test saves reaches
 * another. `demo` is handed out as well, to look into the data or change settings between
 * requests.
 */
async function start(settings?: Partial<Settings>) {
  const demo = new Demo(settings);
  const server = createServer(demo.handle);
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, resolve));
  onTestFinished(() => {
    // `close` takes no new connections but waits for busy ones, which the next call ends.
    server.close();
    server.closeAllConnections();
  });
  const address = `http://localhost:${(server.address() as AddressInfo).port}`;

  async function grant(fields: Record<string, string>): Promise<Grant> {
    const answer = await fetch(`${address}/token`, { method: 'POST', body: new URLSearchParams(fields) });
    return { status: answer.status, ...((await answer.json()) as Omit<Grant, 'status'>) };
  }
  return {
    demo,
    grant,
    // A test names a password only where it differs from the usual one; `undefined` keeps that and
    // leaves room for `more`.
    signIn: (username: string, password = `${username}-2468`, more = {}) =>
      grant({ grant_type: 'password', username, password, ...more }),
    // `init` is spread last, so headers in it would replace the `Authorization` made from `token`.
    request: (path: string, token = '', init: RequestInit = {}) =>
      fetch(address + path, { headers: token ? { Authorization: `Bearer ${token}` } : {}, ...init }),
  };
}

test('a session ends with its log-out, and a refresh token is good for one grant', async () => {
  const { signIn, grant, request } = await start();
  const post = async (path: string, token: string) =>
    (await request(`/api.json/${path}`, token, { method: 'POST', body: '{}' })).status;

  const first = await signIn('anna');
  const refresh = { grant_type: 'refresh_token', refresh_token: first.refresh_token };
  const second = await grant(refresh);
  expect(second.status).toBe(200);
  // The first grant has used this token up, so the same request now fails.
  expect(await grant(refresh)).toMatchObject({ status: 400, error: 'invalid_grant' });

  expect(await post('common/keepalive', second.access_token)).toBe(200);
  expect(await post('Common/Logout', second.access_token)).toBe(200);
  expect(await post('common/keepalive', second.access_token)).toBe(401);
  // The log-out also ends the refresh token of its session, although that was never used.
  expect(await grant({ ...refresh, refresh_token: second.refresh_token })).toMatchObject({ status: 400 });
});

test('a token holds as long as the setting says, and without an end for 0', async () => {
  const { signIn, request, demo } = await start({ expires: 0.05 });
  const short = await signIn('anna');
  // The end of a token is fixed when it is issued: the first one still runs out after 0.05
  // seconds, within the wait of 60 ms, while the second gets no end.
  demo.settings.expires = 0;
  const endless = await signIn('anna');
  await new Promise((resolve) => setTimeout(resolve, 60));
  expect((await request('/api.json/common/getwebsettings', short.access_token)).status).toBe(401);
  expect((await request('/api.json/common/getwebsettings', endless.access_token)).status).toBe(200);
});

// Each row has a user, a password, further fields and a part of the expected answer. Where the
// password is `undefined` the right one is sent, so the refusal has the named cause alone.
test.each([
  ['a wrong password', 'anna', 'wrong', {}, { error: 'invalid_grant' }],
  ['a missing code', 'clara', undefined, {}, { error: 'missing_totp' }],
  ['a wrong code', 'clara', undefined, { totp: '1' }, { error_description: expect.stringContaining('code') }],
  ['a locked account', 'peter', undefined, {}, { error_description: expect.stringContaining('locked') }],
])('%s is refused', async (_case, username, password, more, answer) => {
  const { signIn } = await start();
  expect(await signIn(username, password, more)).toMatchObject({ status: 400, ...answer });
});

test('the right code signs in, and a server before 6.7 asks for none and gives no refresh token', async () => {
  const { signIn, demo } = await start();
  expect(await signIn('clara', undefined, { totp: '135790' })).toMatchObject({ status: 200 });
  // The version is compared anew for each request, so the running server turns older at once.
  demo.settings.api = '6.6';
  expect(await signIn('clara')).toMatchObject({ status: 200 });
  expect(await signIn('clara')).not.toHaveProperty('refresh_token');
});

test('an uploaded picture is listed and shown, and a program is refused', async () => {
  const { signIn, request, demo } = await start();
  const { access_token } = await signIn('anna');
  // No `Content-Type` is given: `fetch` makes it from the `FormData`, with the boundary that the
  // server needs to take the body apart.
  const upload = (name: string, type: string) => {
    const body = new FormData();
    body.append('file', new File(['content'], name, { type }));
    return request('/api.json/ShortCuts/Upload/7?table=3&caption=Hall%20plan', access_token, {
      method: 'POST',
      body,
    });
  };
  expect((await upload('setup.exe', 'application/octet-stream')).status).toBe(415);
  const { ID } = (await (await upload('plan.png', 'image/png')).json()) as { ID: number };

  const list = await request('/api.json/shortcuts/list2object/7/?Table=project&style=List', access_token);
  expect(await list.json()).toContainEqual(
    expect.objectContaining({ Id: ID, Caption: 'Hall plan', Filename: 'plan.png', IsImage: true }),
  );
  // A link cannot carry headers, so token and key travel in the query. With an empty key the token
  // is ignored, which gives 401; the same link with the key appended shows the picture.
  const link = `/ShortCuts/image/${ID}?access_token=${access_token}&access_key=`;
  expect((await request(link)).status).toBe(401);
  expect(await (await request(link + demo.sessions.accessKey)).text()).toBe('content');
});

test('a German reads types and messages in German, and the task that he answers with is one of its own', async () => {
  const { signIn, request } = await start();
  const { access_token } = await signIn('jonas');
  const ask = async <Answer>(path: string, body?: object): Promise<Answer> => {
    // Without a body `init` is undefined, and `request` sends a plain GET.
    const init = body && { method: 'POST', body: JSON.stringify(body) };
    return (await (await request(`/api.json/${path}`, access_token, init)).json()) as Answer;
  };
  const call = {
    IdActivityType: 2,
    IdUser: 2,
    IdRefType: 3,
    IdRefObject: 1,
    Caption: 'Anrufen',
    Finalized: true,
  };
  expect(await ask('Activities/Save', { ...call, Caption: '' })).toMatchObject({
    ErrorMessages: { Caption: 'Bezeichnung fehlt.' },
  });
  const { ID } = await ask<{ ID: number }>('Activities/Save', call);
  expect(await ask(`Activities/Details/${ID}`)).toMatchObject({
    ActivityType: 'Telefonat',
    ActivityObject: expect.stringContaining('-0001 '),
  });

  const first = await ask<{ IdWorkflowInstanceTrigger: number }>('WorkflowMessages/GetNext');
  // The answer names the next message of the chain, to which the task's values are then sent.
  const { IdWorkflowInstanceTriggerNext: next } = await ask<{ IdWorkflowInstanceTriggerNext: number }>(
    'WorkflowMessages/Process',
    { ...first, Result: true, Parameters: [] },
  );
  const Parameters = [
    { Name: 'Aufgabe', Value: 'Halle ausmessen' },
    { Name: 'Aufgabentyp', Value: '2' },
    { Name: 'Fällig', Value: '2026-07-01T09:00:00.000' },
  ];
  await ask('WorkflowMessages/Process', { IdWorkflowInstanceTrigger: next, Result: true, Parameters });
  const list = await ask<{ IdActivity: number; Caption: string }[]>('Activities/List?style=list');
  const task = list.find(({ Caption }) => Caption === 'Halle ausmessen');
  expect(await ask(`Activities/Details/${task?.IdActivity}`)).toMatchObject({
    Caption: 'Halle ausmessen',
    TaskType: 'Ortstermin',
  });
});

// A missing right gives 403. A record hidden from the user gives 404 just like one that does not
// exist, and so does a path that is newer than the server's version.
test.each([
  ['a list that is not for time cards', 'tom', '6.7', 'Addresses/List', 403],
  ['a job of another customer', 'olivia', '6.7', 'Jobs/Details/5', 404],
  ['the address of another customer', 'olivia', '6.7', 'Addresses/Details/1002', 404],
  ['what came with a newer version', 'anna', '6.4', 'Leads/GetFormData', 404],
  ['a chain of messages before its version', 'anna', '6.6', 'WorkflowMessages/GetNext', 404],
])('%s is kept back', async (_case, userName, api, path, status) => {
  const { signIn, request } = await start({ api });
  const { access_token } = await signIn(userName);
  expect((await request(`/api.json/${path}`, access_token)).status).toBe(status);
});

test('an activity with somebody whom the data do not have is not saved', async () => {
  const { signIn, request, demo } = await start();
  const { access_token } = await signIn('anna');
  // Counted before the request, so that the comparison also shows that the refused save has left
  // nothing behind.
  const count = demo.data.activities.size;
  const body = JSON.stringify({ Caption: 'Call', IdActivityType: 2, Address: { IdAddress: 999_999 } });
  const answer = await request('/api.json/Activities/Save', access_token, { method: 'POST', body });
  expect([answer.status, demo.data.activities.size]).toEqual([404, count]);
});

test('faults are played where the settings want them, and can be changed on the way', async () => {
  // Each entry is a part of a path and its fault, so `GetGlobal` strikes `GetGlobalWebSettings`.
  const { request } = await start({ fail: 'GetGlobal:428,thumb2:html' });
  expect((await request('/api.json/Common/GetGlobalWebSettings')).status).toBe(428);
  expect((await request('/ShortCuts/thumb2/1')).headers.get('Content-Type')).toBe('text/html');

  expect((await request('/demo/?fail=GetGlobal:offline')).status).toBe(200);
  // `offline` cuts the connection, so `fetch` itself rejects and there is no status to look at.
  await expect(request('/api.json/Common/GetGlobalWebSettings')).rejects.toThrow();
  // An empty `fail` ends the faults, and the other two settings show in the very next answer.
  await request('/demo/?fail=&api=6.3&WebAppEnabled=false');
  expect(await (await request('/api.json/Common/GetGlobalWebSettings')).json()).toMatchObject({
    WebApiVersion: '6.3',
    WebAppEnabled: false,
  });
  expect((await request('/demo/?dealy=3')).status).toBe(400);
});

test('fresh data forget what was saved, and are the same as at the start', () => {
  const demo = new Demo();
  const before = JSON.stringify([...demo.data.projects.values()]);
  for (const address of demo.data.addresses.values()) address.Company = 'Renamed';
  // Shows that the projects' text depends on the addresses; otherwise the last comparison would
  // prove nothing about the reset.
  expect(JSON.stringify([...demo.data.projects.values()])).not.toBe(before);
  demo.reset();
  expect(JSON.stringify([...demo.data.projects.values()])).toBe(before);
});
