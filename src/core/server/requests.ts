import { phone, type PhoneUploadFailure } from '../../platform/phone';
import { isAccesTokenAlive } from '../session/alive';
import { App } from '../app.svelte';
import type { SaveResponse } from '../records';
import { getAccessToken, sessionNumber } from '../session/loginData';
import {
  Aborted,
  AccTErr,
  isSessionOver,
  LoggedOut,
  noteSave,
  RequestFailure,
  requestRules,
  sendToApi,
  serverAddress,
  type Exchange,
  type Query,
} from './transport';
import { toWireDate } from './wireDates';

export { Aborted, AccTErr, isSessionOver, LoggedOut, RequestFailure };

/**
 * Sends something with the token of a living session; throws "AccTErr" when there is none. What comes back after a
 * log-out reaches nobody: the next user may be at work by then.
 */
async function withSession<Answer>(
  sendWith: (token: string) => Promise<Answer>,
  isBackground = false,
): Promise<Answer> {
  const session = sessionNumber();
  const hasEnded = () => sessionNumber() !== session;
  try {
    const isAlive = await isAccesTokenAlive({ isBackground });
    if (!hasEnded()) {
      if (!isAlive) throw new AccTErr();
      const answer = await sendWith(getAccessToken());
      if (!hasEnded()) return answer;
    }
  } catch (failure) {
    if (!hasEnded()) throw failure;
  }
  throw new LoggedOut();
}

function sendSigned<Answer>(path: string, exchange: Exchange): Promise<Answer> {
  return withSession((token) => sendToApi<Answer>(path, token, exchange), exchange.isBackground);
}

// A read whose `signal` is aborted frees its connection and throws `Aborted`, which the page lets pass in silence.

/** For what a screen shows: somebody who waits longer than a quarter of a minute wants to know why. */
export function getData<Answer>(path: string, query?: Query, signal?: AbortSignal): Promise<Answer> {
  return sendSigned(path, { query, signal, timeOut: requestRules.timeOut });
}

/** Where the next step needs the answer: waits as long as any request may, three minutes. */
export function getDataWait<Answer>(path: string, query?: Query, signal?: AbortSignal): Promise<Answer> {
  return sendSigned(path, { query, signal });
}

/** For grids and views, which may take the server minutes. */
export function getBigData<Answer>(path: string, query?: Query, signal?: AbortSignal): Promise<Answer> {
  return sendSigned(path, { query, signal });
}

/** Without a session, as `getDataWait`. */
export function getDataWaitAnonymous<Answer>(
  path: string,
  query?: Query,
  signal?: AbortSignal,
): Promise<Answer> {
  return sendToApi(path, '', { query, signal });
}

/** Without a session, as `getData`. */
export function getDataPromiseAnonymous<Answer>(
  path: string,
  query?: Query,
  signal?: AbortSignal,
): Promise<Answer> {
  return sendToApi(path, '', { query, signal, timeOut: requestRules.timeOut });
}

/** The text of a record, with its dates as the server of this version reads them. */
export function toJson(body: unknown): string {
  return JSON.stringify(body, function (this: Record<string, unknown>, key, value: unknown) {
    // The value has passed the date's own conversion by now.
    const original = this[key];
    return original instanceof Date ? toWireDate(original) : value;
  });
}

interface SaveOptions extends Pick<Exchange, 'isBackground'> {
  /** As early as `getData`, where others wait for the answer: the next scans, or a terminal's log-out. */
  givesUpEarly?: boolean;
}

/**
 * A save that the server refuses throws, like one that never got there. It waits as long as any request may, since the
 * server goes on with what the client has given up, and a second try would save it twice.
 */
export async function saveData<Answer = SaveResponse>(
  path: string,
  body: unknown,
  { isBackground = false, givesUpEarly = false }: SaveOptions = {},
): Promise<Answer> {
  const timeOut = givesUpEarly ? requestRules.timeOut : undefined;
  const exchange: Exchange = { method: 'POST', body: toJson(body), isBackground, timeOut, isSave: true };
  const answer = await sendSigned<Answer>(path, exchange);
  if ((answer as SaveResponse | null)?.Success === false) throw new RequestFailure(200, 'OK', answer);
  return answer;
}

/** `isSave` is false where the server only reads the file, such as a picture of a barcode. */
export function uploadFile<Answer = SaveResponse>(
  path: string,
  form: FormData,
  { isSave = true }: Pick<Exchange, 'isSave'> = {},
): Promise<Answer> {
  return sendSigned(path, { method: 'POST', body: form, timeOut: requestRules.uploadTimeOut, isSave });
}

function toRequestFailure({ status, body = '' }: PhoneUploadFailure): RequestFailure {
  if (status === undefined) return new RequestFailure(0, '');
  let record: unknown;
  try {
    record = JSON.parse(body);
  } catch {
    // A proxy has refused the file, or nobody has answered.
  }
  return new RequestFailure(status, 'error', record);
}

interface DeviceFileOptions extends Pick<Exchange, 'isSave'> {
  fileName?: string;
  fields?: Record<string, string>;
}

/** A file that lies on the phone, such as a photo just taken: the phone reads and sends it by itself. */
export function uploadDeviceFile<Answer = SaveResponse>(
  path: string,
  fileAddress: string,
  { fileName, fields, isSave = true }: DeviceFileOptions = {},
): Promise<Answer> {
  return withSession(async (token) => {
    if (!phone) throw new Error('Only the phone app has files of the device.');
    const url = serverAddress(`/api.json/${path}`);
    App.currentOpenConnections++;
    try {
      const text = await phone.uploadFile({
        url,
        file: fileAddress,
        fileName: fileName || fileAddress.slice(fileAddress.lastIndexOf('/') + 1),
        headers: { Authorization: `Bearer ${token}`, Connection: 'close' },
        ...(fields && { fields }),
      });
      return JSON.parse(text || 'null') as Answer;
    } catch (error) {
      console.warn('The phone could not send the file.', error);
      const failure = toRequestFailure(error as PhoneUploadFailure);
      if (isSave) noteSave(failure);
      throw failure;
    } finally {
      App.currentOpenConnections--;
    }
  });
}
