/** Inside the desktop program's dashboard, the program edits the entries and hears of each clocking. */
import { App } from '../core/app.svelte';
import { toWireDate } from '../core/server/wireDates';
import { desktopHost } from '../platform/desktopHost';

export const isTCADashboard = App.isTCAMode && App.TCAModeClientType === 'TCADashboard';

type ButtonKey =
  | `${'WorkTime' | 'Trace' | 'Quali' | 'Expense'}${'New' | 'Edit' | 'Delete'}`
  | 'TraceNewByRA'
  | 'QualiDay'
  | 'TemplatesEdit';

export type PostKey = `${'WorkTime' | 'WorkTrace'}${'Start' | 'End'}`;

type Value = string | number | Date | null | undefined;

export type HostCall = [key: ButtonKey, ...values: Value[]];

const toText = (values: Value[]) =>
  values.map((value) => (value instanceof Date ? toWireDate(value) : value)).join('|||');

/** Whether the program has taken the step over. Where it has not, the page does it by itself. */
export function CallTCADashboardButtonClick(...[key, ...values]: HostCall): boolean {
  if (!isTCADashboard) return false;
  // The program's form opens outside of the page, which then still gets the second half of a double click.
  const isSecondClick = window.event instanceof MouseEvent && window.event.detail > 1;
  if (!isSecondClick) desktopHost?.ButtonClick?.(key, toText(values));
  return true;
}

export function CallTCADashboardPostAction(key: PostKey, ...values: Value[]): void {
  if (isTCADashboard) desktopHost?.PostAction?.(key, toText(values));
}
