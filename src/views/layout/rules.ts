import { layout } from '../../core/layout.svelte';
import { byVersion } from '../../core/versions';

export type LayoutType = 'default' | 'address' | 'lead' | 'project';

export const rules = byVersion<{
  prefixes: Partial<Record<LayoutType, string>>;
  hasSubDashboards: boolean;
  hasRowMenus: boolean;
}>({
  '6.0': { prefixes: { address: 'Address', lead: 'Lead' }, hasSubDashboards: false, hasRowMenus: false },
  '6.7': {
    prefixes: { address: 'Address', lead: 'Lead', project: 'Project' },
    hasSubDashboards: true,
    hasRowMenus: true,
  },
});

/** The code under which the server keeps a user's layout: small and large windows have one each. */
export const getLayout = (type: LayoutType): string =>
  (rules.prefixes[type] ?? '') + (layout.isSmall ? 'S' : 'L');
