import { phone, type PhonePlatform } from '../../platform/phone';
import { App } from '../app.svelte';
import type { SaveResponse } from '../records';
import { noteActivity } from '../session/idleTime';
import { byVersion } from '../versions';
import { toWireDate } from './wireDates';

/** The session is gone: nothing was sent. The page's own handler leads to the login. */
export class AccTErr extends Error {
  override readonly name = 'AccTErr';
}

/** The user has logged out before the answer came. Nobody has to act on it: the log-out leads on by itself. */
export class LoggedOut extends Error {
  override readonly name = 'LoggedOut';
}

/** A read was given up by its signal. Nobody has to act on it: whoever gave it up has gone on. */
export class Aborted extends Error {
  override readonly name = 'Aborted';
}

/** A request that was sent and failed, or a save that the server refused. */
export class RequestFailure extends Error {
  override readonly name = 'RequestFailure';
  /** Of a save that was sent: the server itself has not refused it, so it may have been carried out. */
  mayBeSaved = false;

  constructor(
    /** 0 when no answer came. */
    readonly status: number,
    readonly statusText: string,
    readonly responseJSON?: unknown,
    readonly headers = new Headers(),
  ) {
    super(`${status} ${statusText}`);
  }

  /** The refused save's answer, with the marks of its inputs. */
  get answer(): SaveResponse | undefined {
    const body = this.responseJSON as SaveResponse | null | undefined;
    return body?.Success === false ? body : undefined;
  }
}

/** A file of the client that never comes: a new version has replaced it, or it is broken. Only a new page helps. */
export class FileGone extends RequestFailure {}

/** For a save that has left and failed: only the server itself can say that it has not been carried out. */
export function noteSave(failure: unknown): never {
  if (failure instanceof RequestFailure) {
    const { status, statusText, responseJSON } = failure;
    // Nobody has taken it on.
    const isTurnedAway = statusText === 'proxy' || (status >= 400 && status < 500);
    // The server answers with a record. A gateway, which may do so too, doesn't know what has become of the save.
    const hasFailedThere = status >= 500 && responseJSON !== undefined && ![502, 504].includes(status);
    failure.mayBeSaved = !isTurnedAway && !hasFailedThere;
  }
  throw failure;
}

/** Whether the session has ended. Any other failure, such as a line that is down, is no reason to end it. */
export function isSessionOver(failure: unknown): boolean {
  return (
    failure instanceof AccTErr || (failure instanceof RequestFailure && [401, 403].includes(failure.status))
  );
}

/** Members that are lists or records become several parameters. Missing ones are left out. */
export type Query = Record<string, unknown>;

export interface Exchange {
  method?: 'GET' | 'POST' | 'PUT';
  headers?: Record<string, string>;
  query?: Query | undefined;
  body?: BodyInit | undefined;
  /** Milliseconds; without it `longestWait`. */
  timeOut?: number | undefined;
  /** Gives a read up. A save has none: its user has to learn what became of it. */
  signal?: AbortSignal | undefined;
  /** Sent by the page on its own account: no sign of a user at work, and no progress to show. */
  isBackground?: boolean;
  /** Stores something: a failure then says whether that may have happened all the same. */
  isSave?: boolean;
}

/** A browser has six connections to a server, and a line that has gone silent would keep them for good. */
export const longestWait = 180_000;

export const requestRules = byVersion({
  '6.0': {
    timeOut: 10_000,
    uploadTimeOut: 10_000,
    tellsClient: false,
    tellsTime: false,
    reloadsOn428: false,
    knowsProxies: false,
  },
  '6.3': { timeOut: 15_000, uploadTimeOut: 120_000, tellsClient: true },
  '6.5': { reloadsOn428: true },
  '6.6': { knowsProxies: true },
  '6.7': { tellsTime: true },
});

/** The name by which the server knows this kind of page; nothing while a desktop host has not told it. */
export function getWebApiClientObject(): string | undefined {
  if (phone) {
    const names = { iOS: 'IPhoneApp', Android: 'AndroidApp', Windows: 'WindowsMobileApp' };
    return names[phone.device.system] ?? 'Unknown';
  }
  if (App.isTCAMode) return App.TCAModeClientType;
  if (App.isMSTeamsApp) return 'TeamsApp';
  return App.IszvObjectView ? App.ObjectViewClientType : 'Browser';
}

/** A request to the server's Web API; `token` may be empty. */
export async function sendToApi<Answer>(path: string, token: string, exchange?: Exchange): Promise<Answer> {
  const headers: Record<string, string> = {};
  // For `FormData` the browser sets the type itself, together with the boundary between its fields.
  if (!(exchange?.body instanceof FormData)) headers['Content-Type'] = 'application/json; charset=utf-8';
  if (token) headers['Authorization'] = `Bearer ${token}`;
  const answer = send<Answer>(serverAddress(`/api.json/${path}`), { ...exchange, headers });
  return exchange?.isSave ? answer.catch(noteSave) : answer;
}

/** A phone app or a hosted page that has not been told its server cannot send anything. */
export function serverAddress(path: string): string {
  if (!App.AccessServer) throw new RequestFailure(0, 'error');
  return App.AccessServer + path;
}

/** Whether the server has sent this page: `https://rental.example` has not sent `https://rental.example.org`. */
export function isAtServer(url: string): boolean {
  const server = (App.AccessServer ?? '').toLowerCase().replace(/\/$/, '');
  return url.toLowerCase().startsWith(server) && /^([/?#]|$)/.test(url.slice(server.length));
}

/** Every request takes this road, those to other services too. */
export async function send<Answer>(address: string, exchange: Exchange = {}): Promise<Answer> {
  if (exchange.isBackground) return transfer<Answer>(address, exchange);
  noteActivity();
  App.currentOpenConnections++;
  try {
    return await transfer<Answer>(address, exchange);
  } finally {
    App.currentOpenConnections--;
  }
}

/** When the browser last began to leave the page. It may stay all the same: a download starts with the same events. */
let leftAt = 0;
for (const event of ['beforeunload', 'pagehide']) addEventListener(event, () => (leftAt = Date.now()));
const timeToLeave = 3000;
const untilLeft = () => new Promise((resolve) => setTimeout(resolve, timeToLeave));

async function transfer<Answer>(address: string, exchange: Exchange): Promise<Answer> {
  const { method = 'GET', query, body, timeOut = longestWait, signal } = exchange;
  if (signal?.aborted) throw new Aborted();
  const client = getWebApiClientObject();
  const headers = new Headers(exchange.headers);
  if (requestRules.tellsClient && client) headers.set('zv-webapi-client', client);
  if (requestRules.tellsTime) headers.set('zv-client-time', toWireDate(new Date()));

  // By hand: older handhelds have neither `AbortSignal.timeout` nor `AbortSignal.any`.
  const line = new AbortController();
  const hangUp = () => line.abort();
  const timer = setTimeout(hangUp, timeOut);
  signal?.addEventListener('abort', hangUp);

  let answer: Response;
  let text: string;
  try {
    answer = await fetch(method === 'GET' ? withQuery(address, query) : address, {
      method,
      headers,
      body: body ?? null,
      cache: 'no-store',
      signal: line.signal,
    });
    text = await answer.text();
  } catch {
    if (line.signal.aborted) throw signal?.aborted ? new Aborted() : new RequestFailure(0, 'timeout');
    // A page that is being left has its requests cut off: that must not show as a failure.
    if (Date.now() - leftAt < timeToLeave) await untilLeft();
    throw new RequestFailure(0, 'error');
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', hangUp);
  }
  if (signal?.aborted) throw new Aborted();

  const type = answer.headers.get('Content-Type') ?? '';
  const { status, headers: received } = answer;
  // HTML in place of JSON comes from a proxy or portal between the client and the server.
  let isBroken = isAtServer(address) && /^text\/html\b/i.test(type) && text !== '';
  if (status === 428 && requestRules.reloadsOn428) {
    isReloadDue = true;
    if (!exchange.isBackground) await reloadIfDue();
  } else if (isBroken && type === 'text/html' && status < 500 && !exchange.isBackground) {
    if (phone && requestRules.knowsProxies) {
      // The login there may leave a cookie, which the app's requests go without.
      if (hasJustReloaded()) throw new RequestFailure(status, 'proxy');
      await signInAtProxy(phone);
    }
  }

  let record: unknown;
  if (/\bjson\b/i.test(type) && text) {
    try {
      record = JSON.parse(text);
    } catch {
      isBroken = true;
    }
  }
  if (!answer.ok) throw new RequestFailure(status, answer.statusText || 'error', record, received);
  if (isBroken) throw new RequestFailure(status, 'parsererror', undefined, received);
  // Some servers send no body where there is nothing to tell.
  return (record === undefined ? text || null : record) as Answer;
}

function withQuery(address: string, query: Query = {}): string {
  const pairs = Object.entries(query).flatMap(([name, value]) => parametersOf(name, value));
  pairs.push(['_', String(nextStamp())]);
  const text = pairs.map((pair) => pair.map(encodeURIComponent).join('=')).join('&');
  return `${address}${address.includes('?') ? '&' : '?'}${text}`;
}

function parametersOf(name: string, value: unknown): [string, string][] {
  if (value === undefined) return [];
  if (Array.isArray(value)) return value.flatMap((item) => parametersOf(`${name}[]`, item));
  if (value instanceof Date) return [[name, toWireDate(value)]];
  if (value !== null && typeof value === 'object') {
    return Object.entries(value).flatMap(([inner, item]) => parametersOf(`${name}[${inner}]`, item));
  }
  return [[name, value === null ? '' : String(value)]];
}

let lastStamp = Date.now();

/** A different number for each request: caches on the way then have nothing to answer with. */
function nextStamp(): number {
  return ++lastStamp;
}

let proxyLogin: Promise<void> | undefined;

/**
 * In front of some servers stands a proxy that answers with its own login page until the user has signed in
 * there. Ends when the user gives up; otherwise the app starts anew.
 */
function signInAtProxy(platform: PhonePlatform): Promise<void> {
  const server = App.AccessServer ?? '';
  proxyLogin ??= new Promise<void>((giveUp) => {
    let check: number | undefined;
    let isThrough = false;
    const browser = platform.openBrowser(server, {
      target: '_self',
      onLoad(url) {
        clearTimeout(check);
        // The login may pass over several pages; the last one counts.
        check = window.setTimeout(() => {
          if (!isAtServer(url)) return;
          isThrough = true;
          browser.close();
          location.reload();
        }, 2000);
      },
      onClose() {
        clearTimeout(check);
        if (!isThrough) giveUp();
      },
    });
  }).finally(() => (proxyLogin = undefined));
  return proxyLogin;
}

/** Another new start would not help either, and might go on for ever. */
function hasJustReloaded(): boolean {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return start?.type === 'reload' && performance.now() < 30_000;
}

/** The server has asked the page to start anew. */
let isReloadDue = false;

/**
 * What a request in the background has learned waits for the next screen, since a form may be open. When the server
 * still asks right after the new start, the user gets to read why.
 */
export async function reloadIfDue(): Promise<void> {
  if (!isReloadDue) return;
  isReloadDue = false;
  if (hasJustReloaded()) return;
  location.reload();
  // The page is on its way out, so nothing acts on the failure, unless its user stays for what is unsaved.
  await untilLeft();
}
