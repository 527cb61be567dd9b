/** The week that each calendar was paged to, for one that is drawn anew within a minute. */
import { App } from '../../core/app.svelte';
import { rules } from './rules';

/** The time of the last paging. All calendars of the page share it. */
const stampKey = 'lastSetDashboardKeySession';
const lasts = 60_000;

const keyOf = (viewName: string) => `dhcal${viewName}_laststartdate`;
const read = (key: string) => parseInt(App.GeneratedSessionStorage.getItem(key) ?? '', 10);

export function rememberedWeek(viewName: string): Date | undefined {
  const [stamp, firstDay] = [read(stampKey), read(keyOf(viewName))];
  return rules.keepsWeek && Date.now() - stamp < lasts && firstDay > 0 ? new Date(firstDay) : undefined;
}

/**
 * Without a day the calendar is on its first week. The stored week is removed then, so that an old one can't return.
 */
export function rememberWeek(viewName: string, firstDay: Date | undefined): void {
  if (!rules.keepsWeek) return;
  if (!firstDay) return App.GeneratedSessionStorage.removeItem(keyOf(viewName));
  App.GeneratedSessionStorage.setItem(keyOf(viewName), String(firstDay.getTime()));
  keepWeeks();
}

/** Restarts the minute. Call it after a change, so that a page that is loaded anew keeps the week. */
export function keepWeeks(): void {
  if (rules.keepsWeek) App.GeneratedSessionStorage.setItem(stampKey, String(Date.now()));
}

export function forgetWeeks(): void {
  if (rules.keepsWeek) App.GeneratedSessionStorage.setItem(stampKey, '0');
}
