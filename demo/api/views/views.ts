/*
 * Answers the requests about a user's dashboards: their layout, the catalog of views, filters,
 * menus and the contents of a view. Reading goes through read, and changes to a dashboard go
 * through change, which checks the right and finds the dashboard before it hands over. Changes are
 * made in place on the objects that data.layouts gives out, so a later request for the layout
 * shows them. For the contents, placementOf finds the view, scopeOf narrows the records by its
 * filter, and the key of the view picks the function that shapes them.
 */
import { e_Table } from '../../../src/core/enumerations';
import type { LaterVersion } from '../../../src/core/packagedVersions';
import type { TimelineCalendarEntry } from '../../../src/ui/timelines/timelineDays';
import type {
  AddViewRequest,
  ExecuteFilterRequest,
  LayoutAddress,
  ViewLayout,
  ViewListItem,
} from '../../../src/views/layout/records';
import type { GenericMenuNode } from '../../../src/views/menuTree.svelte';
import type { Scope } from '../../data/views/grids';
import {
  catalog,
  type CatalogView,
  type Dashboard,
  type Layout,
  type ViewFilter,
} from '../../data/views/layouts';
import {
  balanceByCategory,
  figuresOf,
  notificationsOf,
  turnoverByCustomer,
  turnoverByMonth,
} from '../../data/views/views';
import { found, saved, type Call, type Feature } from '../../feature';
import { say, translate } from '../../texts';
import { placementOf, scopeOf } from './viewScope';

/**
 * Works in a single pass, so the ampersand of a new entity is not escaped again: "<" becomes
 * "&#60;". Quotes stay as they are, so the result fits between tags but not inside an attribute.
 */
const escape = (text: string) => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/**
 * Takes the first five projects. Without any, the answer is an empty string, with no script
 * either.
 */
function notesOf({ projects }: Scope): string {
  const notes = projects.slice(0, 5).map(({ Caption, Comment }) => {
    // Escaping has to come before the line breaks are replaced, or the <br> tags would show as
    // text.
    const note = Comment
      ? escape(Comment).replaceAll('\n', '<br>')
      : say('Keine Hinweise.', 'No notes.', 'Aucune remarque.');
    return `<p><b>${escape(Caption)}</b><br>${note}</p>`;
  });
  // A client must not run it.
  return notes.length > 0
    ? `${notes.join('')}<script>parent.document.title = 'The view has run a script'</script>`
    : '';
}

/**
 * Lists the first ten projects. The rows and cells have no end tags, which HTML allows.
 */
function reportOf({ projects }: Scope): string {
  const rows = projects
    .slice(0, 10)
    .map(
      (project) =>
        `<tr><td>${project.Number}<td>${escape(project.Caption)}<td align="right">${figuresOf(project).income}`,
    );
  return rows.length > 0 ? `<table width="100%" cellpadding="4">${rows.join('')}</table>` : '';
}

/**
 * Jobs span from DayTimeOut to DayTimeIn; activities carry their start alone.
 */
function timelineOf({ jobs, activities }: Scope): TimelineCalendarEntry[] {
  const entries = [
    ...jobs.map((job) => ({
      dat: job.DayTimeOut,
      dat2: job.DayTimeIn,
      icon: 'job.svg',
      cap: job.Caption,
      IdT: e_Table.TableJob,
      Id: job.IdJob,
    })),
    ...activities.map((one) => ({
      dat: one.StartDate,
      icon: 'activity.svg',
      cap: one.Caption,
      IdT: e_Table.TableActivity,
      Id: one.IdActivity,
    })),
  ];
  // The dates are compared as text, which gives the order of time only while they share a format
  // that runs from year to minute. The last 60 entries are kept, so the oldest drop out first.
  return entries.sort((one, other) => String(one.dat).localeCompare(String(other.dat))).slice(-60);
}

/** What `Views/Data` answers, by the view's key. */
const contents: Partial<Record<string, (scope: Scope) => unknown>> = {
  months: ({ projects }) => turnoverByMonth(projects),
  customers: ({ projects }) => turnoverByCustomer(projects),
  balance: ({ projects }) => balanceByCategory(projects),
  // Just the first three projects of the scope raise notifications.
  status: ({ projects }) => notificationsOf(projects.slice(0, 3)),
  notes: notesOf,
  report: reportOf,
  timeline: timelineOf,
};

/**
 * The entry is spread last, so its own fields beat the defaults: HidePast keeps its eType 2, while
 * Reset gets 0. The children are keyed by Name, so of two entries with the same name the later one
 * would replace the earlier.
 */
const menuOf = (entries: GenericMenuNode[]): GenericMenuNode => ({
  Name: 'root',
  Childs: Object.fromEntries(
    entries.map((entry) => [entry.Name, { eType: 0, Enabled: true, Visible: true, ...entry }]),
  ),
});

/**
 * Shows the current filter as the values of the entries. The names HidePast and Text are the ones
 * that Views/ExecuteFilterMenu compares with, so both places must change together.
 */
const filterMenuOf = ({ hidesPast, text }: ViewFilter) =>
  menuOf([
    {
      Name: 'HidePast',
      Text: say('Vergangenes ausblenden', 'Hide what is past', 'Masquer le passé'),
      eType: 2,
      Value: hidesPast,
    },
    {
      Name: 'Text',
      Text: say('Bezeichnung enthält', 'Caption contains', 'La désignation contient'),
      eType: 3,
      Value: text,
    },
    { Name: 'Reset', Text: say('Zurücksetzen', 'Reset', 'Réinitialiser'), IsFirstInGroup: true },
  ]);

/** By the row's kind of object. */
const rowCommands: Partial<Record<string, GenericMenuNode[]>> = {
  2: [{ Name: 'open', Text: say('Artikel öffnen', 'Open item', 'Ouvrir l’article') }],
  3: [{ Name: 'ProjectEdit', Text: say('Projekt öffnen', 'Open project', 'Ouvrir le projet') }],
  4: [
    { Name: 'JobEdit', Text: say('Job öffnen', 'Open job', 'Ouvrir le job') },
    { Name: 'MatEdit', Text: say('Artikel bearbeiten', 'Edit items', 'Modifier les articles') },
  ],
  34: [{ Name: 'ActivityEdit', Text: say('Aktivität öffnen', 'Open activity', 'Ouvrir l’activité') }],
};
/** Only the desktop program knows it. */
const print = { Name: 'Print', Text: say('Drucken', 'Print', 'Imprimer'), IsFirstInGroup: true };

const refusals = {
  view: say('Diese Ansicht gibt es nicht.', 'There is no such view.', 'Cette vue n’existe pas.'),
  caption: say(
    'Der Name darf nicht leer sein.',
    'The name must not be empty.',
    'Le nom ne peut pas être vide.',
  ),
  right: say(
    'Sie dürfen dieses Layout nicht ändern.',
    'You may not change this layout.',
    'Vous ne pouvez pas modifier cette disposition.',
  ),
};

/** Layouts of views: what stands where, filters and menus, and the data of all views but grids. */
export const views: Feature = ({ get, post, data }) => {
  const read = (path: string, answer: (call: Call) => unknown, since: LaterVersion = '6.5') =>
    get(path, answer, 'user', since);
  // A view without a version of its own counts as known since 6.5, the same default that the
  // routes have.
  const isKnown = ({ since }: Call, view: CatalogView) => since(view.since ?? '6.5');

  // Registers a route that alters one dashboard. The callback gets the dashboard, the call and the
  // whole layout, and its result is the answer.
  function change<Body>(
    path: string,
    apply: (dashboard: Dashboard, call: Call<Body & LayoutAddress>, layout: Layout) => unknown,
    since: LaterVersion = '6.5',
  ): void {
    const answer = (call: Call<Body & LayoutAddress>) => {
      const { body, user, refuse } = call;
      // Layouts whose name begins with "Project" need a right of their own. It is checked first,
      // so a refused call changes nothing.
      if (body.Layout.startsWith('Project') && !user.AllowProjectDashboardConfig)
        return refuse(refusals.right);
      const layout = data.layouts.of(user.IdUser, body.Layout);
      return apply(found(layout.dashboard(body.SubDash)), call, layout);
    };
    post(path, answer, 'user', since);
  }

  read('Views/Layout', (call): ViewLayout => {
    const layout = data.layouts.of(call.user.IdUser, call.query.get('layout') ?? '');
    const dashboard = found(layout.dashboard(call.query.get('subdash')));
    // Written back and not just left out of the answer, so that the InsertAfterIndex of a later
    // Views/AddView counts in the same list that the client shows. Views too new for the calling
    // client thereby leave the stored dashboard.
    dashboard.placements = dashboard.placements.filter(({ view }) => isKnown(call, view));
    return {
      Caption: dashboard.Caption,
      UserSettings: dashboard.placements.map(({ Name, panel, view }) => ({
        Name,
        ViewName: view.Key,
        DisplayName: view.DisplayName ?? null,
        ViewType: view.ViewType,
        TodayRow: panel,
        GridSettings: view.settings ? JSON.stringify(view.settings) : null,
      })),
      Childs: call.since('6.7') ? dashboard.children.map(({ Name, Caption }) => ({ Name, Caption })) : null,
    };
  });

  read('Views/List', (call): ViewListItem[] => {
    // Without a search text this is empty, and every string includes the empty one, so the whole
    // catalog passes.
    const search = call.query.get('searchtext')?.toLowerCase() ?? '';
    // Translated before the search, so the user finds words of the language on the screen.
    const fits = ({ DisplayName, Description }: CatalogView) =>
      translate(`${DisplayName} ${Description}`, call.user).toLowerCase().includes(search);
    return catalog
      .filter((view) => isKnown(call, view) && fits(view))
      .map(({ Key, Category = null, DisplayName = null, Description = null }) => ({
        Key,
        Category,
        DisplayName,
        Description,
      }));
  });

  change<AddViewRequest>('Views/AddView', ({ placements }, { body, refuse }, layout) => {
    const view = catalog.find(({ Key }) => Key === body.ViewName);
    if (!view) return refuse(refusals.view);
    // An index of -1 puts the new view first, as -1 + 1 = 0; an index of 2 puts it at position 3.
    placements.splice(body.InsertAfterIndex + 1, 0, layout.newPlacement(view, body.PlaceHolder));
    return saved();
  });

  change<{ Name: string }>('Views/RemoveView', ({ placements }, { body, refuse }) => {
    const index = placements.findIndex(({ Name }) => Name === body.Name);
    // Must stop here: splice with -1 would remove the last view instead.
    if (index < 0) return refuse(refusals.view);
    placements.splice(index, 1);
    return saved();
  });

  read('Views/FilterMenu', (call) => filterMenuOf(found(placementOf(data, call)).filter));

  change<ExecuteFilterRequest>('Views/ExecuteFilterMenu', ({ placements }, { body, refuse }) => {
    const placement = placements.find(({ Name }) => Name === body.ViewName);
    if (!placement) return refuse(refusals.view);
    const { MenuItemName, Parameter } = body;
    // Anything but a real true switches the hiding off. A missing text becomes an empty one, which
    // filters nothing, and any other menu name, such as Reset, clears both settings.
    if (MenuItemName === 'HidePast') placement.filter.hidesPast = Parameter === true;
    else if (MenuItemName === 'Text') placement.filter.text = String(Parameter ?? '');
    else placement.filter = { hidesPast: false, text: '' };
    // The id 1 keeps the menu open.
    return saved(MenuItemName === 'HidePast' ? 1 : 0);
  });

  // The inner lookup is for the placement that the request names, the outer one for its key, since
  // contents does not have an entry for every key.
  read('Views/Data', (call) => found(contents[found(placementOf(data, call)).view.Key])(scopeOf(data, call)));

  // The kind of object comes from the row that was clicked. A kind without commands still gets the
  // entry for printing.
  read(
    'Views/ContextMenu',
    ({ query }) => menuOf([...(rowCommands[query.get('rowdata[idt]') ?? ''] ?? []), print]),
    '6.7',
  );

  // The new dashboard becomes the last child of the one addressed. Its name goes back with the
  // answer, since requests address a dashboard by name.
  change(
    'Views/AddSubDashboard',
    ({ children }, _call, layout) => {
      const dashboard = layout.newDashboard(
        say('Neues Dashboard', 'New dashboard', 'Nouveau tableau de bord'),
      );
      children.push(dashboard);
      return { ...saved(), Name: dashboard.Name };
    },
    '6.7',
  );

  change<{ Caption: string }>(
    'Views/RenameSubDashboard',
    (dashboard, { body, refuse }) => {
      // Trimmed for the test only; the caption is stored with its spaces as typed.
      if (!body.Caption.trim()) return refuse(refusals.caption);
      dashboard.Caption = body.Caption;
      return saved();
    },
    '6.7',
  );

  change(
    'Views/RemoveSubDashboard',
    (removed, _call, { dashboards }) => {
      // A child holds no link to its parent here, so the children of every dashboard in the layout
      // are searched. They are compared by identity, and a dashboard that is nobody's child stays
      // where it is.
      for (const parent of dashboards) parent.children = parent.children.filter((child) => child !== removed);
      return saved();
    },
    '6.7',
  );

  // No desktop program listens here.
  post('Common/SendCommand', () => saved(), 'user', '6.7');
};
