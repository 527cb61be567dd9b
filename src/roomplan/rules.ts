import { byVersion } from '../core/versions';

/** Servers before 6.5 have no room plan. */
export const rules = byVersion({
  '6.0': {
    dayTextsFollowWidth: false,
    hasSpacelessEntries: false,
    hasUseTypes: false,
    hasBookingsBox: false,
  },
  '6.6': { dayTextsFollowWidth: true },
  '6.7': { hasSpacelessEntries: true, hasUseTypes: true, hasBookingsBox: true },
});
