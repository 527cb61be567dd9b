import type { ViewUserSetting } from './records';

interface Placement {
  /** Its name with a count, since the server may give the same name twice. */
  key: string;
  setting: ViewUserSetting;
  /** Among all views of the layout. */
  index: number;
}

interface Panel {
  panel: number;
  views: Placement[];
  /** Behind which view one goes that is added at the panel's top. */
  beforeViewIndex: number;
}

interface Group {
  direction: 'row' | 'column';
  areas: Area[];
}

/** `key` stays the same whatever else shows. Areas side by side divide their row by `share`. */
export type Area = (Panel | Group) & { key: number; share: number };

/** A panel's number, or a list of plans. Nested lists alternate between columns and rows; the outermost is a column. */
type Plan = number | Plan[];
const middleColumn: Plan = [3, [4, 5], [6, 7, 8], 9];
const largePlan: Plan[] = [[10, 11, 12], 0, [1, middleColumn, 2]];
const smallPlan: Plan[] = [0];

/** A view with an invalid panel goes to panel 0. If it did not show, it could never be removed. */
const panelOf = ({ TodayRow: panel }: ViewUserSetting) =>
  typeof panel === 'number' && Number.isInteger(panel) && panel >= 0 && panel <= 12 ? panel : 0;

/** Where the views stand. An empty panel has its place in edit mode only. */
export function arrange(
  settings: readonly ViewUserSetting[],
  { isSmall, isEditMode }: { isSmall: boolean; isEditMode: boolean },
): Area[] {
  const placements = settings.map((setting, index) => {
    const namesakes = settings.slice(0, index).filter(({ Name }) => Name === setting.Name).length;
    return { key: `${setting.Name} ${namesakes}`, setting, index };
  });

  function panelAt(panel: number): Panel | undefined {
    const views = placements.filter(({ setting }) => panelOf(setting) === panel);
    const beforeViewIndex = (views[0]?.index ?? settings.length) - 1;
    return views.length > 0 || isEditMode ? { panel, views, beforeViewIndex } : undefined;
  }

  function groupOf(plans: Plan[], direction: Group['direction']): Group | undefined {
    const inner = direction === 'row' ? 'column' : 'row';
    const parts = plans.map((plan) => (typeof plan === 'number' ? panelAt(plan) : groupOf(plan, inner)));
    const areas = parts.flatMap((part, key) => {
      const share = plans[key] === middleColumn && parts.every(Boolean) ? 2 : 1;
      return part ? { ...part, key, share } : [];
    });
    return areas.length > 0 ? { direction, areas } : undefined;
  }

  return groupOf(isSmall ? smallPlan : largePlan, 'column')?.areas ?? [];
}
