import { newestVersion, type LaterVersion, type OldestVersion, type Version } from './packagedVersions';

export type { LaterVersion, Version };

/** The one that this page runs, named by its start page. */
export const webApiVersion = (document.documentElement.dataset['version'] ?? newestVersion) as Version;

/** Part by part, since 6.10 is newer than 6.9: below 0 when `a` is older than `b`, 0 when they are equal. */
export function compareVersions(a: string, b: string): number {
  const [left, right] = [a, b].map((version) => version.split('.').map(Number));
  for (let i = 0; i < Math.max(left?.length ?? 0, right?.length ?? 0); i++) {
    const difference = (left?.[i] ?? 0) - (right?.[i] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}

/**
 * What a feature does in the running version: the first entry is the whole rule, each later one tells only
 * what changed with its version.
 */
export function byVersion<Rules extends object>(
  table: Record<OldestVersion, Rules> & {
    [Later in LaterVersion]?: Partial<NoInfer<Rules>>;
  },
): Rules {
  const entries = Object.entries(table)
    .filter(([version]) => compareVersions(version, webApiVersion) <= 0)
    .sort(([a], [b]) => compareVersions(a, b));
  return Object.assign({}, ...entries.map(([, rules]) => rules)) as Rules;
}
