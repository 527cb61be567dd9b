/*
 * Exercises the layout code from plain functions up to the stateful ViewsLayout, with the server's
 * reads and changes replaced by mocks. The first tests hand small inputs to arrange, categoriesOf
 * and DoFilterContextMenuChilds and compare the results. The last two depend on the server's
 * version, so they import their modules through importAt and check the recorded requests and the
 * path that shows.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { importAt } from '../../testing/setup';
import { arrange, type Area } from './arrangement';
import { categoriesOf } from './catalog.svelte';
import { DoFilterContextMenuChilds } from './rowMenu';

/**
 * vi.mock is moved above the imports, so its factory can use only variables that vi.hoisted has
 * made by then.
 */
const { getDataWait, saveData } = vi.hoisted(() => ({ getDataWait: vi.fn(), saveData: vi.fn() }));
vi.mock(import('../../core/server/requests'), async (original) => ({
  ...(await original()),
  getDataWait,
  saveData,
}));

beforeEach(() => {
  // A null answer still gives a layout, since ViewsLayout turns it into an empty one.
  getDataWait.mockReset().mockResolvedValue(null);
  saveData.mockReset().mockResolvedValue({ Success: true });
});

const viewsIn = (panels: (number | null)[]) =>
  panels.map((TodayRow) => ({ Name: 'same', ViewType: 0, TodayRow }));
const panelsOf = (areas: Area[]): Extract<Area, { panel: number }>[] =>
  areas.flatMap((area) => ('panel' in area ? area : panelsOf(area.areas)));

/** Each panel with its percent of the whole width. */
function widthsOf(areas: Area[], width = 100, isRow = false): string[] {
  const shares = areas.reduce((sum, { share }) => sum + share, 0);
  return areas.flatMap((area) => {
    // Only a row divides its width. With panels 1, 2 and 6 the middle column has share 2 of 4, so
    // panel 6 gets 50. Without panel 1 its share is 1 of 2, and panels 4 and 5 halve those 50.
    const own = isRow ? (width * area.share) / shares : width;
    return 'panel' in area
      ? `${area.panel}:${Math.round(own)}`
      : widthsOf(area.areas, own, area.direction === 'row');
  });
}

test.for([
  [[], false, ''],
  [[1, 2, 6], false, '1:25 6:50 2:25'],
  [[5, 4, 2], false, '4:25 5:25 2:50'],
  [[0, 12, 10, 11], false, '10:33 11:33 12:33 0:100'],
  [[13, null, 1], false, '0:100 1:100'],
  [[4, 0], true, '0:100'],
] as const)('views in the panels %j (small: %s) stand as "%s"', ([panels, isSmall, widths]) => {
  expect(widthsOf(arrange(viewsIn([...panels]), { isSmall, isEditMode: false })).join(' ')).toBe(widths);
});

test('edit mode has all places, and counts their positions through the whole list', () => {
  const panels = panelsOf(arrange(viewsIn([0, 2, 0, 2]), { isSmall: false, isEditMode: true }));
  const placesOf = (number: number) => {
    const panel = panels.find(({ panel }) => panel === number);
    return [panel?.beforeViewIndex, ...(panel?.views.map(({ index }) => index) ?? [])];
  };
  expect(panels.map(({ panel }) => panel)).toEqual([10, 11, 12, 0, 1, 3, 4, 5, 6, 7, 8, 9, 2]);
  // Panel 0 starts with view 0, so a new view goes behind -1. Panel 2 starts with view 1, which
  // gives 0. Panel 7 is empty and takes the last index, 4 - 1 = 3.
  expect([0, 2, 7].map(placesOf)).toEqual([[-1, 0, 2], [0, 1, 3], [3]]);
  expect(new Set(panels.flatMap(({ views }) => views.map(({ key }) => key))).size).toBe(4);
});

test('categories stand in the order of the answer', () => {
  // Two views without a category do not join, unlike the two neighbours in A.
  const rows = ['A', 'A', 'B', null, null, 'A'].map((Category) => ({ Key: '', Category }));
  expect(categoriesOf(rows).map(({ caption, views }) => caption + views.length)).toEqual([
    'A2',
    'B1',
    '1',
    '1',
    'A1',
  ]);
});

test.for([
  [false, { JobEdit: ['own'] }],
  [
    true,
    { JobEdit: ['JobEdit;Zelvano', 'JobEdit;webapp'], PurchaseOrderEdit: ['PurchaseOrderEdit;Zelvano'] },
  ],
] as const)('a row’s menu keeps what can be carried out (with targets: %s)', ([withTargets, kept]) => {
  const names = ['JobEdit', 'jobedit', 'PurchaseOrderEdit', 'Print'];
  const Childs = Object.fromEntries(names.map((Name) => [Name, { Name, Childs: { own: { Name: 'own' } } }]));
  const entries = Object.entries(DoFilterContextMenuChilds({ Childs }, withTargets).Childs ?? {});
  const below = entries.map(([key, entry]) => [
    key,
    Object.values(entry?.Childs ?? {}).map((child) => child?.Name),
  ]);
  expect(Object.fromEntries(below)).toEqual(kept);
});

test.for([
  ['6.6', { Layout: 'LeadL' }, false],
  ['6.7', { Layout: 'LeadL', SubDash: null }, true],
] as const)('%s names a layout as %j', async ([version, address, hasTimeline]) => {
  const [{ ViewsLayout }, { contentOf, grid }] = await importAt(version, () =>
    Promise.all([import('./viewsLayout.svelte'), import('./contents/table')]),
  );
  const layout = new ViewsLayout({ type: 'lead', context: { idl: 7 }, onopen: vi.fn() });
  await layout.removeView('a');
  // The strict comparison matters: a SubDash key that is present but undefined would fail for 6.6.
  expect(getDataWait.mock.calls[0]?.[1]).toStrictEqual({ idl: 7, ...address });
  expect(saveData.mock.calls).toStrictEqual([['Views/RemoveView', { ...address, Name: 'a' }]]);
  expect(contentOf({ Name: '', ViewType: 7 }) !== null).toBe(hasTimeline);
  expect(contentOf({ Name: '', ViewType: 8, ViewName: 'other' })).toBe(grid);
});

test('a change that ends while the user is on his way does not lead him back', async () => {
  const { ViewsLayout } = await importAt('6.7', () => import('./viewsLayout.svelte'));
  const layout = new ViewsLayout({ type: 'default', onopen: vi.fn() });
  await layout.openChildDashboard('a');
  // The second call finds the same request still running and sends nothing.
  const removed = Promise.all([layout.removeView('view'), layout.removeView('view')]);
  // The step to b is never answered, so b can show only through the reload after the removal. That
  // reload takes the path wanted last, a and b, not the one the removal began in.
  getDataWait.mockReturnValueOnce(new Promise(() => {}));
  void layout.openChildDashboard('b');
  await removed;
  expect(saveData).toHaveBeenCalledOnce();
  expect(layout.shown?.path).toEqual(['a', 'b']);
});
