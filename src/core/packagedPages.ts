/** The kinds of page that the client has, and for which server versions. The build makes them from this. */
import { newestVersion, packagedVersions, type Version } from './packagedVersions.ts';

interface PageKind {
  /** The first version that has the page. */
  since: Version;
  flags: string[];
}

export const pageKinds = {
  index: { since: packagedVersions[0], flags: [] },
  terminal: { since: '6.3', flags: ['isTCAHtml'] },
  roomplan: { since: '6.5', flags: ['isRoomplanMode'] },
  layoutview: { since: '6.7', flags: ['isLayoutView'] },
  objectdetails: { since: '6.7', flags: ['IszvObjectView'] },
} satisfies Record<string, PageKind>;

export interface PackagedPage {
  /** Below the root of the package, such as `V6.3/terminal.html`. */
  path: string;
  version: Version;
}

/** The page of this name for each version that has it. */
export const pagesSince = (since: Version, name: string): PackagedPage[] =>
  packagedVersions
    .slice(packagedVersions.indexOf(since))
    .map((version) => ({ path: `${version === newestVersion ? '' : `V${version}/`}${name}.html`, version }));
