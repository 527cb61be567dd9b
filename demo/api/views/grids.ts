/*
 * Answers grid requests with columns and rows, and keeps each user's choice of columns, either as
 * the settings of a grid or as named views. A data request finds its source by the view's name,
 * picks the columns from the saved view or the settings, sorts the rows and turns them into arrays
 * in column order. Settings, views and budget rows are held in memory by the feature, so what the
 * saving paths change shows in the next data request.
 */
import type {
  GridColumn,
  GridRowOrderRequest,
  GridRowSaveRequest,
  GridTableData,
  GridView,
  GridViewSaveRequest,
} from '../../../src/views/grid/records';
import { Budget } from '../../data/budget';
import { gridSources, type GridSource, type Values } from '../../data/views/grids';
import { found, saved, type Call, type Feature } from '../../feature';
import { say, translate } from '../../texts';
import { scopeOf } from './viewScope';

type Settings = Pick<GridViewSaveRequest, 'AutoSizeCols' | 'Columns'>;
/**
 * `owner` is the key from `ownerOf`; the list of views is filtered by it.
 */
type SavedView = GridView & Partial<Settings> & { owner: string };

/**
 * Without a choice the standard columns apply. Otherwise the choice sets order and size, and names
 * that the source does not have drop out.
 */
function columnsOf(
  { shown, others = [] }: GridSource,
  chosen: Settings['Columns'] | undefined,
): GridColumn[] {
  if (!chosen) return shown;
  const all = [...shown, ...others];
  const columns = chosen.flatMap(({ Name, Size }) =>
    all.filter((one) => one.Name === Name).map((one) => ({ ...one, Size })),
  );
  // A tree needs its levels, whether the user's choice names them or not.
  const isLevel = ({ Name }: GridColumn) => Name === 'Level';
  // Levels come first and are taken out of the chosen columns, so that naming one does not show it
  // twice.
  return [...shown.filter(isLevel), ...columns.filter((one) => !isLevel(one))];
}

function sorted(rows: Values[], { query, user }: Call): Values[] {
  // "Amount desc" gives the name `Amount` and the direction `desc`. Any other direction, or none,
  // sorts upwards.
  const [name, direction] = query.get('sort')?.split(' ') ?? [];
  if (!name) return rows;
  // `numeric` puts "Item 9" before "Item 10".
  const { compare } = new Intl.Collator(user.GlobalizeCulture ?? 'en', { numeric: true });
  // Translated before comparing, so that the order fits the words the user reads.
  const textOf = (value: unknown) => translate(String(value ?? ''), user);
  const order = ({ [name]: one }: Values, { [name]: other }: Values) =>
    typeof one === 'number' && typeof other === 'number' ? one - other : compare(textOf(one), textOf(other));
  // Sorts a copy, because the rows may belong to the source. Swapping the arguments instead of
  // reversing the result keeps equal rows in their given order.
  return [...rows].sort((one, other) => (direction === 'desc' ? order(other, one) : order(one, other)));
}

function tableOf(
  source: GridSource,
  rows: Values[],
  settings: Partial<Settings> | undefined,
  call: Call,
): GridTableData {
  // Design mode lists all columns that can be chosen and sends no rows.
  const isDesign = call.query.get('designmode') === 'true';
  const columns = isDesign
    ? [...source.shown, ...(source.others ?? [])]
    : columnsOf(source, settings?.Columns);
  // `format` and `align` are not values of the row but lists with one place per visible column.
  // They run over `columns`, not `Columns`, so the id columns have no place in them.
  const valueOf = (row: Values, name: string) => {
    const { formats, aligns } = row as Record<string, Values | undefined>;
    if (name === 'format') return columns.map(({ Name, Format }) => formats?.[Name] ?? Format);
    if (name === 'align') return columns.map(({ Name }) => aligns?.[Name] ?? null);
    return row[name] ?? null;
  };
  // The ids must lead, since `CountIdColumns` tells the client only how many there are.
  const Columns = [...source.ids.map((Name) => ({ Name, Caption: Name })), ...columns];
  const listed = isDesign ? [] : source.isUnsorted ? rows : sorted(rows, call);
  return {
    Columns,
    Data: listed.map((row) => Columns.map(({ Name }) => valueOf(row, Name))),
    CountIdColumns: source.ids.length,
    AllowSort: !source.isUnsorted,
    AutoSizeCols: settings?.AutoSizeCols ?? false,
  };
}

/** A placed view is named by the key of its kind and a number. */
const keyOfView = (name: string | null): string => name?.split('-')[0] ?? '';

const noColumns = say(
  'Bitte wählen Sie mindestens eine Spalte.',
  'Please choose at least one column.',
  'Veuillez choisir au moins une colonne.',
);

/** The data of grid views with each user's columns, and what only the grids of the gallery use. */
export const grids: Feature = ({ get, post, data }) => {
  const budget = new Budget();
  const sources = new Map(Object.entries({ ...gridSources, ...budget.sources }));
  const settings = new Map<string, Settings>();
  const views = new Map<string, SavedView>();
  let lastView = 0;
  // User 7 and grid "a" without a sub-dashboard give "7 a ". Saving and reading must pass the same
  // parts, or the settings are not found.
  const ownerOf = ({ user }: Call, gridName: unknown, subDash?: unknown) =>
    `${user.IdUser} ${gridName} ${subDash ?? ''}`;

  const gridData = (call: Call) => {
    const { query, user } = call;
    const source = found(sources.get(keyOfView(query.get('viewname'))));
    // A user who lacks the right gets the columns with no rows, not an error.
    const rows = !source.right || user[source.right] ? source.rows(scopeOf(data, call), data) : [];
    const owner = ownerOf(
      call,
      `${query.get('gridname')}_${query.get('layout') ?? query.get('gridsize')}`,
      query.get('subdash'),
    );
    // A saved view goes before the grid's settings. The id `standard` is never in `views`, so it
    // falls through to them.
    return tableOf(source, rows, views.get(query.get('viewid') ?? '') ?? settings.get(owner), call);
  };
  get('Views/GridData', gridData, 'user', '6.5');

  post<GridViewSaveRequest & { SubDash?: string | null }>(
    'Views/SaveGridSettings',
    (call) => {
      const { GridName, SubDash, ViewID, AutoSizeCols, Columns } = call.body;
      if (!Columns.length) return call.refuse(noColumns);
      settings.set(ownerOf(call, GridName, SubDash), { AutoSizeCols, Columns });
      return { ...saved(), ViewID };
    },
    'user',
    '6.5',
  );

  get('GridView/_list', (call): GridView[] => {
    const own = [...views.values()].filter(
      ({ owner }) => owner === ownerOf(call, call.query.get('gridname')),
    );
    const standard = { ViewGuid: 'standard', Caption: '' };
    return [standard, ...own.map(({ ViewGuid, Caption }) => ({ ViewGuid, Caption }))];
  });

  post<GridViewSaveRequest>('GridView/_save', (call) => {
    const { GridName, ViewID, Caption, AutoSizeCols, Columns } = call.body;
    if (!Columns.length) return call.refuse(noColumns);
    // Only a new view must bring a name.
    if (!Caption && !ViewID)
      return call.refuse({ Caption: say('Name fehlt.', 'Name is missing.', 'Nom manquant.') });
    const ViewGuid = views.has(ViewID) ? ViewID : `view-${++lastView}`;
    // The standard view is no entry of its own: its columns go where `Views/SaveGridSettings` puts
    // them when no `SubDash` is sent.
    if (ViewID === 'standard') settings.set(ownerOf(call, GridName), { AutoSizeCols, Columns });
    else views.set(ViewGuid, { owner: ownerOf(call, GridName), ViewGuid, Caption, AutoSizeCols, Columns });
    return { ...saved(), ViewID: ViewGuid };
  });

  // `delete` gives false for an id that is not in the map, as with `standard`, and that becomes
  // the refusal.
  post<{ ViewID: string }>('GridView/_delete', ({ body, refuse }) =>
    views.delete(body.ViewID)
      ? saved()
      : refuse(
          say('Diese Ansicht bleibt.', 'This view cannot be deleted.', 'Cette vue ne peut être supprimée.'),
        ),
  );

  const budgetRow = (id: unknown) => budget.rows.find(({ Id }) => Id === id);

  post<GridRowSaveRequest>('Budget/SaveRow', ({ body, refuse }) => {
    // Names and values arrive as two lists that belong together by position.
    const values: Values = Object.fromEntries(
      body.TableColumns.map((name, at) => [name, body.TableRowValues[at]]),
    );
    if (Number(values['Amount']) < 0) {
      return refuse(
        say(
          'Der Betrag darf nicht negativ sein.',
          'The amount must not be negative.',
          'Le montant ne peut être négatif.',
        ),
      );
    }
    // An empty id means a new row. An id that is given but unknown fails instead of adding one.
    const row = values['Id'] ? found(budgetRow(values['Id'])) : undefined;
    // Has to be worked out before `Object.assign`, after which the two amounts would be equal.
    const NeedTableRefresh = row?.['Amount'] !== values['Amount'];
    if (row) Object.assign(row, values);
    else budget.add(values);
    return { ...saved(), NeedTableRefresh };
  });

  post<GridRowOrderRequest>('Budget/SaveOrder', ({ body: { insertedItem, nextItem } }) => {
    // Both rows are looked up before the move, so an unknown id leaves the order as it was.
    budget.move(found(budgetRow(insertedItem[0])), nextItem ? found(budgetRow(nextItem[0])) : undefined);
    return saved();
  });
};
