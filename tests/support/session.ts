import type { Demo } from '../../demo/server';

/** What a login leaves in the page's storage. */
export function sessionOf({ sessions, settings }: Demo, userName: string): Record<string, string> {
  return {
    accessToken: sessions.open(userName, settings.expires),
    validUntil: String(Date.now() + settings.expires * 1000),
    refreshToken: sessions.issue(userName),
    lastUseTime: String(Date.now()),
    lastUserName: userName,
    saveCredentials: 'false',
    companyName: settings.CompanyName ?? '',
  };
}

/** Runs in the page before the client starts, at its first load only: later its storage is never empty. */
export function fillStorage(entries: Record<string, string>): void {
  if (location.protocol === 'about:' || window !== top) return; // the empty page before it, a frame inside it
  if (localStorage.length === 0) Object.assign(localStorage, entries);
}
