/** All that the public page asks of the server that has sent it: without a token, and without the client's headers. */
import { errorQuery } from '../core/errorQuery';
import type { Reason } from '../core/server/failures';
import { labelsIn } from './labels';
import type { BarcodeInfoDetails, BarcodeInfoDocument } from './records';

const headers = { 'Content-Type': 'application/json; charset=utf-8' };
const timeOut = 15_000;

interface Answer {
  details: BarcodeInfoDetails;
  /** Why there are none. */
  failure?: Reason;
}

/** The query is passed on to the server unchanged. */
export async function askForDetails(query: string): Promise<Answer> {
  if (!query) return { details: {} };
  const failed = (statusText: string, status: number): Answer => ({
    details: {},
    failure: {
      reason: labelsIn().connectionError,
      details: ` (${statusText} , code: ${status}, server: ${location.origin})`,
    },
  });
  const line = new AbortController();
  const timer = setTimeout(() => line.abort(), timeOut);
  let answer: Response | undefined;
  try {
    answer = await fetch(`${location.origin}/api.json/barcodeinfo/details/?${query}`, {
      headers,
      signal: line.signal,
    });
    if (!answer.ok) return failed(answer.statusText || 'error', answer.status);
    return { details: ((await answer.json()) as BarcodeInfoDetails | null) ?? {} };
  } catch {
    if (line.signal.aborted) return failed('timeout', 0);
    return answer ? failed('parsererror', answer.status) : failed('error', 0);
  } finally {
    clearTimeout(timer);
  }
}

export const linkOf = (form: 'image' | 'thumb' | 'download', { Id }: BarcodeInfoDocument): string =>
  `${location.origin}/ShortCuts/${form}/${Number(Id)}`;

/** A picture is a path on the server, a web address or its own data. Any other address is left out. */
export function pictureAddress(address: string | null | undefined): string | undefined {
  const hasOtherScheme = /^\s*(?!https?:|data:image\/)[a-z][a-z\d+.-]*:/i.test(address ?? '');
  return address && !hasOtherScheme ? address : undefined;
}

export function registerErrorHandler(): void {
  addEventListener('error', ({ error, message }) => report(error, message));
  addEventListener('unhandledrejection', ({ reason }) => report(reason));
}

function report(error: unknown, text = error instanceof Error ? error.message : ''): void {
  const message = text || 'ErrorMsg not defined.';
  const stack = (error instanceof Error && error.stack) || 'ErrorObj not defined.';
  console.error(`errMessage: ${message} ; errorTrace: ${stack}`);
  // A failed report is ignored: reporting it would fail again, without end.
  sendReport(message, stack).catch(() => undefined);
}

async function sendReport(message: string, stack: string): Promise<void> {
  const address = `${location.origin}/api.json/Common/LogError/?${errorQuery(message, stack)}`;
  await fetch(address, { method: 'POST', headers });
}
