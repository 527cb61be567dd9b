import { byVersion } from '../core/versions';

export const rules = byVersion({
  '6.0': {
    codeInQuery: false,
    /** An `Id` of 0 says that no object carries the code; an object without a screen is told by its caption. */
    tellsNotFound: false,
    /** The lookup has the phone read the code, and not the server from a photo. */
    lookupScans: false,
    lookupTakesText: false,
  },
  '6.2': { tellsNotFound: true, lookupScans: true },
  '6.6': { codeInQuery: true },
  '6.7': { lookupTakesText: true },
});
