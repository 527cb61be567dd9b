import type { AddressDetails } from '../addresses';
import type { labels } from './labels';

export type TabId = 'dashboard' | 'timeline' | 'activities' | 'crm';

/** What stands below the cards: a tab in the large layout, a section in the small one. */
export interface Tab {
  id: TabId;
  label: keyof typeof labels;
  /** The flag of the record that allows this tab. The user's settings have no say. */
  right: Extract<keyof AddressDetails, `Allow${string}`>;
  tabId: string;
  sectionId: string;
}

export const tabs: readonly Tab[] = [
  {
    id: 'dashboard',
    label: 'LabelDashboard',
    right: 'AllowCRMDashboard',
    tabId: 'advancedDashboardTab',
    sectionId: 'collapseDashboard',
  },
  {
    id: 'timeline',
    label: 'LabelTimeline',
    right: 'AllowTimelineView',
    tabId: 'timelineTab',
    sectionId: 'collapseTimeline',
  },
  {
    id: 'activities',
    label: 'LabelActivities',
    right: 'AllowActivitiesView',
    tabId: 'activitiesTab',
    sectionId: 'collapseThree',
  },
  { id: 'crm', label: 'LabelCRM', right: 'AllowCRMView', tabId: 'CRMTab', sectionId: 'collapseCRM' },
];
