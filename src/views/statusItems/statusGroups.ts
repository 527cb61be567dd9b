import type { StatusItemNotification, StatusItemViewSettings } from './records';

/** With its position in the list that the server has sent. */
export type StatusRow = StatusItemNotification & { Index: number };

export interface StatusItemGroup {
  Key: string;
  Icon: number;
  Caption: string;
  /** Never empty. */
  Notifications: StatusRow[];
}

export type Level = 'success' | 'information' | 'warning' | 'other';

export const levelColors: Record<Level, string> = {
  success: '#5ab780',
  information: '#e8b71a',
  warning: '#ec6317',
  other: '#aab1be',
};

export function levelOf({ Errorlevel }: StatusItemNotification): Level {
  if (Errorlevel === 0) return 'success';
  if (Errorlevel === 1) return 'information';
  return typeof Errorlevel === 'number' && Errorlevel >= 2 ? 'warning' : 'other';
}

export const countOf = (rows: readonly StatusItemNotification[], level: Level): number =>
  rows.filter((row) => levelOf(row) === level).length;

/** The groups that show, and the counts of all rows, also of those whose key the settings don't name. */
export function statusGroups(
  settings: StatusItemViewSettings | null | undefined,
  answer: readonly StatusItemNotification[] | null | undefined,
): { groups: StatusItemGroup[]; CountWarnings: number; CountInformations: number } {
  const rows = (answer ?? []).map((row, Index) => ({ ...row, Index }));
  const groups = (settings?.items ?? []).map(({ key, icon, caption }) => ({
    Key: String(key),
    Icon: icon ?? -1,
    Caption: caption ?? '',
    Notifications: rows.filter(({ Key }) => String(Key) === String(key)),
  }));
  return {
    groups: groups.filter(({ Notifications }) => Notifications.length > 0),
    CountWarnings: countOf(rows, 'warning'),
    CountInformations: countOf(rows, 'information'),
  };
}
