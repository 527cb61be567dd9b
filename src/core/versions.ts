import {
  newestVersion,
  packagedVersions,
  type LaterVersion,
  type OldestVersion,
  type Version,
} from './packagedVersions';

export type { LaterVersion, Version };

/** The one that this page runs, named by its start page. */
export const webApiVersion = (document.documentElement.dataset['version'] ?? newestVersion) as Version;

const reachedVersions = packagedVersions.slice(0, packagedVersions.indexOf(webApiVersion) + 1);

/** Whether the running version is this one or newer. */
export const hasReached = (version: Version): boolean => reachedVersions.includes(version);

/**
 * What a feature does in the running version: the first entry is the whole rule, each later one tells only
 * what changed with its version.
 */
export function byVersion<Rules extends object>(
  table: Record<OldestVersion, Rules> & {
    [Later in LaterVersion]?: Partial<NoInfer<Rules>>;
  },
): Rules {
  return Object.assign({}, ...reachedVersions.map((version) => table[version])) as Rules;
}
