/*
 * Holds the switches by which the project's screens differ between versions. The first block gives
 * every switch a value.
 */
import { byVersion } from '../../core/versions';

/**
 * Later blocks name only what differs from the blocks before: `choosesJobSite` is true under 6.0
 * and named again only under 6.7, as false. A new switch belongs in the first block too.
 */
export const rules = byVersion({
  '6.0': {
    hasSignature: false,
    phoneAppHasSignature: false,
    hasCrewTimeCard: false,
    projectActivitiesHaveIcons: true,
    printsReadOnlyHead: false,
    showsWholeAnswer: false,
    shortensJobTabs: false,
    renamesJobTab: false,
    hasDeliveryNote: false,
    hasManagerAndNotes: false,
    choosesJobSite: true,
    hasCategories: false,
    asksWorkflow: false,
    hasDashboard: false,
    asksDocumentStorage: false,
  },
  '6.2': { hasSignature: true },
  '6.3': { hasCrewTimeCard: true, projectActivitiesHaveIcons: false },
  '6.5': {
    printsReadOnlyHead: true,
    showsWholeAnswer: true,
    shortensJobTabs: true,
    renamesJobTab: true,
    hasDeliveryNote: true,
  },
  '6.6': { phoneAppHasSignature: true, hasManagerAndNotes: true },
  '6.7': {
    choosesJobSite: false,
    hasCategories: true,
    asksWorkflow: true,
    hasDashboard: true,
    asksDocumentStorage: true,
  },
});
