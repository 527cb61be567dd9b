import { buildRedirectLinkByTableId } from '../common/links/links';
import { isStringEmpty } from '../common/values';
import { App } from '../core/app.svelte';
import { isSessionOver, saveData } from '../core/server/requests';
import { router, type Visit } from '../core/routing/router.svelte';
import { getAccessToken, userNow } from '../core/session/loginData';
import { LogMeOutAndReferToLogin } from '../core/session/session';
import { byVersion } from '../core/versions';
import { phone } from '../platform/phone';
import { loadPushService, type PushService } from '../platform/push';
import { hasUnsavedForm, whenFree } from '../ui/busy';

const rules = byVersion({ '6.0': { hasPush: false }, '6.6': { hasPush: true } });

/** What a message or a link from outside asks for. The ids may be texts. */
interface PushPayload {
  IdTable?: unknown;
  IdObject?: unknown;
  Action?: unknown;
}

/** The location of the object that is to be opened; nothing when there is nothing to open. */
function pathOfPayload({ IdTable, IdObject, Action }: PushPayload): string | undefined {
  const table = parseInt(String(IdTable), 10);
  const id = parseInt(String(IdObject), 10);
  if (String(Action).toLowerCase() !== 'open' || isNaN(id)) return undefined;
  return buildRedirectLinkByTableId(table, id)?.slice(1);
}

/** Where a link of the same kind leads that somebody has opened outside the client. */
export function pathOfLink({ params }: Visit): string {
  const id = parseInt(params['object_id'] ?? '', 10) || 0;
  const payload = { IdTable: params['table_id'], IdObject: id, Action: params['action_type'] };
  return pathOfPayload(payload) ?? '/dashboard';
}

/** A login leads back to what was being entered, and only then may the message lead on. */
const isEntering = () => hasUnsavedForm() || !getAccessToken() || router.current?.route.open === true;

async function openMessage(data: unknown): Promise<void> {
  const path = pathOfPayload((data ?? {}) as PushPayload);
  if (!path) return;
  const user = userNow();
  await whenFree(isEntering);
  if (userNow() === user) router.go(path);
}

/** The events are connected once for the page, whoever signs in on it. */
let connection: Promise<PushService | undefined> | undefined;

async function connect(): Promise<PushService | undefined> {
  try {
    const service = await loadPushService();
    service?.onMessage(openMessage);
    return service;
  } catch (error) {
    connection = undefined; // the line was down; the next sign-in tries again
    throw error;
  }
}

/** Registers this device for the user who has just signed in and may have messages. */
export async function startPush(): Promise<void> {
  if (!rules.hasPush) return;
  if (!phone && (App.isTCAMode || App.IszvObjectView)) return; // the desktop program has messages of its own
  let token = '';
  try {
    connection ??= connect();
    token = (await (await connection)?.getToken()) ?? '';
  } catch (error) {
    // A user who has forbidden messages knows why none come.
    if (globalThis.Notification?.permission !== 'denied') {
      console.error('An error occurred while retrieving token. ', error);
    }
  }
  if (isStringEmpty(token)) return;
  try {
    await saveData(`common/registerpush/${encodeURIComponent(token)}`, {});
  } catch (failure) {
    // Any other failure costs the messages until the next sign-in, which tries again.
    if (isSessionOver(failure)) await LogMeOutAndReferToLogin(true);
  }
}
