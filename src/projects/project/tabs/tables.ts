/** What the project and a job have to show, in its order. The head comes first, and is there without loading. */
import { screenTitles } from '../../../common/screenTitles';
import { layout } from '../../../core/layout.svelte';
import { labels as shared } from '../../labels';
import AddressSection from '../heads/AddressSection.svelte';
import HeadPanes from '../heads/HeadPanes.svelte';
import JobHeadTab from '../heads/JobHeadTab.svelte';
import ProjectHeadTab from '../heads/ProjectHeadTab.svelte';
import { labels } from '../labels';
import type { OpenJob } from '../openJob';
import type { OpenProject } from '../openProject.svelte';
import { rules } from '../rules';
import { fitting, type TabEntry } from './tabSet.svelte';

/**
 * A function, so that the layout is read at each call and the caption follows a change of it.
 */
const headCaption = () => (layout.isSmall ? labels.LabelHeaddates : labels.LabelHeaddatesVersal);
/** The large layout shows it beside the head. */
const address = fitting({
  // `Tab` calls this at once, while the owner's constructor is still building its `TabSet`. So
  // `owner.head` must be assigned before the tabs are made, whereas `owner.tabs` does not exist
  // yet and may only be read later, inside `showForm`. The head is the same object that the head
  // tab shows, so both share one state.
  create: (owner: OpenProject | OpenJob) => ({ head: owner.head, showForm: () => owner.tabs.show('head') }),
  view: AddressSection,
});
/**
 * Serves both tables. The import runs when the tab is first prepared, and a failure while showing
 * ends in that tab's `errorHandling`.
 */
const activities = () => import('../contents/activities.svelte').then(fitting);
const costPlan = () => import('../contents/costPlan').then(fitting);

/**
 * The order counts: the first entry is open at the start, and also stands in when the chosen tab
 * is not offered in the present layout. The head suits this, having both element ids and no
 * `isAllowed`.
 */
export const projectTabs: TabEntry<OpenProject>[] = [
  {
    id: 'head',
    tabId: 'headDate',
    sectionId: 'collapseProjectHead',
    caption: headCaption,
    module: fitting({ create: ({ head }: OpenProject) => head, view: ProjectHeadTab, panes: HeadPanes }),
  },
  {
    id: 'address',
    sectionId: 'collapseProjectCustomerAdress',
    // Without a `tabId` it is left out of the large layout. If it is open when the layout grows,
    // the head takes its place.
    caption: () => shared.LabelCustomerAdress,
    module: address,
  },
  {
    id: 'dashboard',
    tabId: 'dashboard',
    sectionId: 'collapseDashboard',
    caption: () => screenTitles.dashboard,
    // Needs both the version and the right. A right that the server leaves out is undefined and
    // hides the tab like false.
    isAllowed: ({ record }) => rules.hasDashboard && record.AllowDashboardView,
    module: () => import('../contents/dashboard.svelte').then(fitting),
  },
  {
    id: 'times',
    tabId: 'timetracking',
    // Has no `sectionId`, so the small layout never offers it.
    caption: () => labels.LabelTimetracking,
    isAllowed: ({ record }) => record.AllowTimeCardView,
    module: () => import('../contents/recordedTimes').then(fitting),
  },
  {
    id: 'documents',
    tabId: 'document',
    sectionId: 'collapseProjectDocuments',
    caption: () => labels.LabelDocuments,
    isAllowed: ({ record }) => record.AllowDocumentView,
    module: () => import('../contents/documents.svelte').then(fitting),
  },
  {
    id: 'activities',
    tabId: 'projectActivity',
    sectionId: 'collapseProjectActivity',
    caption: () => screenTitles.activities,
    isAllowed: ({ record }) => record.AllowActivityView,
    module: activities,
  },
  {
    id: 'costPlan',
    tabId: 'projectCostplan',
    sectionId: 'collapseProjectCostplan',
    caption: () => labels.LabelCostplan,
    // Only the right to view counts here; the right to edit is a separate field of the record.
    isAllowed: ({ record }) => record.AllowCostplanView,
    module: costPlan,
  },
];

/** In the small layout the list of jobs stands between the sections, behind these. */
export const aboveJobs = ['head', 'address', 'dashboard'];

/**
 * Each opened job makes its own `TabSet` from this table, so it begins on its head again and
 * shares no loaded content with the job before. An id such as 'activities' may occur in both
 * tables, since `find` searches only one set.
 */
export const jobTabs: TabEntry<OpenJob>[] = [
  {
    id: 'head',
    tabId: 'jobHeadDatasTab',
    sectionId: 'collapseJobHead',
    caption: headCaption,
    module: fitting({ create: ({ head }: OpenJob) => head, view: JobHeadTab, panes: HeadPanes }),
  },
  {
    id: 'address',
    sectionId: 'collapseJobDeliveryAdress',
    // The module is the project's, but its owner is the job here, so it works on the job's head.
    caption: () => shared.LabelDeliveryAdress,
    module: address,
  },
  {
    id: 'items',
    tabId: 'jobArticleTab',
    sectionId: 'collapseJobArticle',
    caption: () => labels.LabelArticle,
    isAllowed: ({ record }) => record.AllowItemView,
    module: () => import('../contents/items').then(fitting),
  },
  {
    id: 'resources',
    tabId: 'jobResourceTab',
    sectionId: 'collapseJobResource',
    caption: () => labels.LabelResources,
    isAllowed: ({ record }) => record.AllowResourceView,
    module: () => import('../contents/resources').then(fitting),
  },
  {
    id: 'appointments',
    tabId: 'jobAppointmentsTab',
    sectionId: 'collapseJobAppointments',
    // No `isAllowed`, so everybody who can open the job is offered it.
    caption: () => labels.LabelAppointments,
    module: () => import('../contents/appointments').then(fitting),
  },
  {
    id: 'activities',
    tabId: 'jobActivityTab',
    sectionId: 'collapseJobActivity',
    caption: () => screenTitles.activities,
    isAllowed: ({ record }) => record.AllowActivityView,
    module: activities,
  },
  {
    id: 'fixedCosts',
    tabId: 'jobFixedCostTab',
    sectionId: 'collapseJobFixedCost',
    caption: () => labels.LabelFixedCost,
    isAllowed: ({ record }) => record.AllowFixedCostView,
    module: () => import('../contents/fixedCosts').then(fitting),
  },
  {
    id: 'costPlan',
    tabId: 'jobCostplanTab',
    sectionId: 'collapseJobCostplan',
    caption: () => labels.LabelCostplan,
    // A user may have this without the right to edit the head, which is why `loadJobFormData` also
    // checks the right to edit the cost plan.
    isAllowed: ({ record }) => record.AllowCostplanView,
    module: costPlan,
  },
];
