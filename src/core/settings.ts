import { App } from './app.svelte';
import type { GlobalServerWebSettings, GlobalWebSettings } from './records';
import { RequestFailure, type Query } from './server/transport';
import { RunKeepAliveTimer } from './session/idleTime';
import { store } from './session/loginData';
import { passPageTo } from './session/pageUser';

type SettingsListener = (settings: GlobalWebSettings) => void;

const listeners: SettingsListener[] = [];

/** For what has to begin with every new record of the user, such as the registration for push messages. */
export function onSettings(listener: SettingsListener): void {
  listeners.push(listener);
}

/** Puts the records of a signed-in user in place: after a login, or for the session that the guard has found. */
export function SettingsAfterInitialize(server: GlobalServerWebSettings, user: GlobalWebSettings): void {
  passPageTo(user);
  App.GlobalServerWebSettings = server;
  App.GlobalWebSettings = user;
  App.isSetGlobalWebSettings = true;
  for (const listener of listeners) listener(user);
  store('isTimeCardUser', user.IsTimeCardUser ?? false);
  store('prevUserLanguage', user.GlobalizeCulture ?? 'en');
  RunKeepAliveTimer();
}

type Ask = <Answer>(path: string, query?: Query, signal?: AbortSignal) => Promise<Answer>;

/** `ask` says whether a token goes along, and how long the page waits. */
async function loadRecord<Settings>(path: string, ask: Ask, signal?: AbortSignal): Promise<Settings> {
  const settings = await ask<Settings | null>(path, undefined, signal);
  // No page can do without, so an empty answer is a failure.
  if (!settings) throw new RequestFailure(200, 'parsererror');
  return settings;
}

/** Anybody may have them. */
export async function loadServerSettings(ask: Ask, signal?: AbortSignal): Promise<GlobalServerWebSettings> {
  const server = await loadRecord<GlobalServerWebSettings>('Common/GetGlobalWebSettings', ask, signal);
  // Some servers tell it as a number, by which 6.0 arrives as 6.
  App.serverVersion = String(server.WebApiVersion || App.WebApiVersion).replace(/^\d+$/, '$&.0');
  return server;
}

export const loadUserSettings = (ask: Ask) => loadRecord<GlobalWebSettings>('common/getwebsettings', ask);

let scriptOrigin: string | undefined;

/**
 * Narrows the start page's policy: from now on scripts come from the page itself and from this server. In a browser that
 * is so from the start, on a phone once the server has answered. A policy cannot be taken back, so a phone app that has
 * been told another server starts anew.
 */
export function allowScriptsOfServer(): void {
  const { origin } = new URL(App.AccessServer ?? '', location.href);
  if (scriptOrigin === origin) return;
  if (scriptOrigin) return location.reload();
  scriptOrigin = origin;
  const policy = document.createElement('meta');
  policy.httpEquiv = 'Content-Security-Policy';
  policy.content = `script-src 'self' ${origin}`;
  document.head.append(policy);
}

/** The server's own script may change every screen. The first record that arrives decides for the page. */
export function setCustomizing(server: GlobalServerWebSettings): void {
  allowScriptsOfServer();
  if (App.isSetCustomizing) return;
  App.isSetCustomizing = true;
  if (server.CustomizingEnabled) addScriptFile(`${App.AccessServer}/Customizing/Customizing.js`);
}

/** It loads and runs in the background; nobody learns whether it did. */
export function addScriptFile(address: string): void {
  const script = document.createElement('script');
  script.src = address;
  document.head.append(script);
}
