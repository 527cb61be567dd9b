import { NewestAnswer, type Key } from '../common/answers/newestAnswer.svelte';
import { keysOf } from '../common/entryKey';
import { App } from '../core/app.svelte';
import { layout } from '../core/layout.svelte';
import { getDataWait } from '../core/server/requests';
import { router } from '../core/routing/router.svelte';
import type { ViewsLayout } from '../views';
import type { AddressActivityEntry, AddressTimelineEntry, CRMDetails } from './records';
import { rules } from './rules';
import { pathOf, type Subject } from './subject';
import { tabs, type Tab, type TabId } from './tabs';

/** The list that an activity was opened from. */
export type Origin = 'activities' | 'timeline';

/** The activity's dialog belongs to the screen, since it outlasts a visit that a login has ended. */
export interface ActivityOpener {
  openActivity(IdActivity: number, origin?: Origin): Promise<void>;
  showAddActivity(): Promise<void>;
}

/** One visit of an address, a contact or a lead: its record, and what its tabs have loaded. */
export class ShownParty {
  /** Those that the record allows. */
  readonly tabs: readonly Tab[];
  readonly timeline: NewestAnswer<AddressTimelineEntry[] | null>;
  readonly activities: NewestAnswer<AddressActivityEntry[] | null>;
  /** Not asked for in versions whose record already includes these details. */
  readonly crm: NewestAnswer<CRMDetails | null>;
  #dashboard = $state.raw<ViewsLayout>();

  constructor(
    readonly subject: Subject,
    readonly screen: ActivityOpener,
    readonly end: AbortSignal,
  ) {
    const isOffered = ({ id }: Tab) => rules.hasTabs && (id !== 'dashboard' || rules.hasDashboard);
    this.tabs = tabs.filter((tab) => isOffered(tab) && subject.record[tab.right]);
    this.timeline = new NewestAnswer((signal) => getDataWait(pathOf(subject, 'TimeLine'), {}, signal), end);
    this.crm = new NewestAnswer((signal) => getDataWait(pathOf(subject, 'CRMDetails'), {}, signal), end);
    this.activities = new NewestAnswer((signal) => {
      const path = pathOf(subject, 'ActivityList');
      const query = { style: layout.isSmall ? 'Compact' : 'List' };
      // Servers without tabs get this path in lower case.
      return getDataWait(rules.hasTabs ? path : path.toLowerCase(), query, signal);
    }, end);
  }

  get isLead(): boolean {
    return this.subject.kind === 'lead';
  }

  get allowLeadEdit(): boolean {
    return this.isLead && rules.editsLeads && App.GlobalWebSettings?.AllowLeadEdit === true;
  }

  get allowAddActivity(): boolean {
    const isOffered = this.isLead ? rules.addsLeadActivities : rules.addsActivities;
    return isOffered && App.GlobalWebSettings?.AllowActivityEdit === true && !this.activities.errorHandling;
  }

  /** Without tabs, the activities take room only when there is something to say. */
  get showsActivitiesAlone(): boolean {
    return !rules.hasTabs && Boolean(this.activities.errorHandling || this.activities.answer?.length);
  }

  editLead(): void {
    if (this.subject.kind === 'lead') router.go(`/lead/edit/${this.subject.record.IdLead}`);
  }

  /** Both layouts begin on the first tab. */
  async loadFirstTab(): Promise<void> {
    const first = rules.hasTabs ? this.tabs[0]?.id : 'activities';
    if (first) await this.load(first);
  }

  /**
   * Called each time a tab is shown. The dashboard is not loaded here: it loads by itself, and only once. Gives true if
   * the tab does not show what was saved.
   */
  async load(tab: TabId, saved?: Key): Promise<boolean> {
    const { AllowTimelineView, AllowActivitiesView } = this.subject.record;
    if (tab === 'timeline' && AllowTimelineView) return this.timeline.loadAfterSave(saved, keysOf);
    if (tab === 'activities' && AllowActivitiesView) return this.activities.loadAfterSave(saved, keysOf);
    if (tab === 'crm' && rules.asksForCRM) await this.crm.load();
    return true;
  }

  /** The first tab loads unasked, and grows when its answer comes. */
  get isFirstTabAwaited(): boolean {
    const [first] = this.tabs;
    if (first?.id === 'dashboard') return this.#dashboard?.isAwaited() ?? true;
    return first !== undefined && this[first.id].isAwaited;
  }

  async reloadAfterSave(origin: Origin | undefined, saved: Key): Promise<boolean> {
    const lists: Origin[] = ['activities', 'timeline'];
    const outdated = lists.filter((list) => !rules.reloadsByOrigin || list === origin);
    const isMissing = await Promise.all(outdated.map((list) => this.load(list, saved)));
    return isMissing.every(Boolean);
  }

  /** The views' code comes only for a record that has them. The layout stays, so it shows again as it was left. */
  async loadDashboard() {
    const { createDashboard, ViewsLayoutView } = await import('./dashboard');
    this.#dashboard ??= createDashboard(this.subject, this.end, (id) => this.screen.openActivity(id));
    return { layout: this.#dashboard, ViewsLayoutView };
  }
}
