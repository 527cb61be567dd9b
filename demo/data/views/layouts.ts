/** The views that can be placed, and the layouts that each user finds and changes. */
import type { LaterVersion } from '../../../src/core/packagedVersions';
import type { ViewListItem, ViewUserSetting } from '../../../src/views/layout/records';
import { say } from '../../texts';
import { statusSettings } from './views';

/**
 * Each category is a string fixed when the module loads, so a language chosen later does not reach
 * it.
 */
const lists = say('Listen', 'Lists', 'Listes');
/**
 * Serves twice: as a category in the catalogue and as the caption of the statistics dashboard.
 */
const figures = say('Auswertungen', 'Statistics', 'Statistiques');
const overviews = say('Übersichten', 'Overviews', 'Aperçus');
const own = say('Persönlich', 'Personal', 'Personnel');

/**
 * `ViewType` alone does not identify a view: `timeline` and `teamschannelmessages` are both 7, so
 * `Key` has to tell them apart.
 */
export interface CatalogView extends ViewListItem {
  ViewType: number;
  settings?: object;
  since?: LaterVersion;
}

/**
 * `more` is spread last, so whatever it holds wins over the positional arguments; without it
 * `settings` and `since` are simply absent.
 */
const view = (
  Category: string,
  Key: string,
  ViewType: number,
  DisplayName: string,
  Description: string,
  more?: Partial<CatalogView>,
): CatalogView => ({
  Category,
  Key,
  ViewType,
  DisplayName,
  Description,
  ...more,
});

/**
 * A `Key` must stay unique, because a plan finds its views by it, and two entries with one key
 * would both be placed. The three views of type 3 differ in `settings.Type`: 1 for the one
 * described as lines, 0 for the pie, 2 for the bars.
 */
export const catalog: CatalogView[] = [
  view(
    lists,
    'jobs',
    0,
    'Jobs',
    say('Mit Status und Umsatz', 'With state and turnover', 'Avec état et recettes'),
  ),
  view(
    lists,
    'activities',
    0,
    say('Aktivitäten', 'Activities', 'Activités'),
    say('Offene und erledigte', 'Open and done', 'Ouvertes et terminées'),
  ),
  view(
    lists,
    'projects',
    1,
    say('Projekte', 'Projects', 'Projets'),
    say('Mit allen Kennzahlen', 'With all figures', 'Avec tous les chiffres'),
  ),
  view(
    lists,
    'movements',
    1,
    say('Lagerbewegungen', 'Stock movements', 'Mouvements de stock'),
    say('Aller Lager', 'Of all stocks', 'De tous les dépôts'),
  ),
  view(
    lists,
    'trackedJobs',
    1,
    say('Transporte', 'Transports', 'Transports'),
    say('Lieferungen und Abholungen', 'Deliveries and pick-ups', 'Livraisons et collectes'),
    { since: '6.7' },
  ),
  view(
    lists,
    'devices',
    1,
    say('Geräte', 'Devices', 'Appareils'),
    say('Mit Seriennummer', 'With serial number', 'Avec numéro de série'),
  ),
  view(
    figures,
    'turnover',
    2,
    say('Umsatz', 'Turnover', 'Recettes'),
    say('Nach Kategorie und Status', 'By category and state', 'Par catégorie et état'),
  ),
  view(
    figures,
    'months',
    3,
    say('Umsatz je Monat', 'Turnover by month', 'Recettes par mois'),
    say('Linien', 'Lines', 'Courbes'),
    { settings: { Type: 1 } },
  ),
  view(
    figures,
    'customers',
    3,
    say('Beste Kunden', 'Best customers', 'Meilleurs clients'),
    say('Kreis', 'Pie', 'Secteurs'),
    { settings: { Type: 0 } },
  ),
  view(figures, 'balance', 3, say('Saldo', 'Balance', 'Solde'), say('Balken', 'Bars', 'Barres'), {
    settings: { Type: 2 },
  }),
  view(
    overviews,
    'notes',
    4,
    say('Hinweise', 'Notes', 'Remarques'),
    say('Zu den Projekten', 'On the projects', 'Sur les projets'),
  ),
  view(
    overviews,
    'report',
    5,
    say('Projektbericht', 'Project report', 'Rapport de projet'),
    say('Wie gedruckt', 'As printed', 'Comme imprimé'),
  ),
  view(
    overviews,
    'timeline',
    7,
    say('Zeitleiste', 'Timeline', 'Chronologie'),
    say('Jobs und Aktivitäten', 'Jobs and activities', 'Jobs et activités'),
  ),
  view(
    overviews,
    'status',
    9,
    say('Status', 'Status', 'État'),
    say('Was noch fehlt', 'What is still missing', 'Ce qui manque encore'),
    { settings: statusSettings, since: '6.7' },
  ),
  view(
    overviews,
    'teamschannelmessages',
    7,
    'Teams',
    say('Der Kanal des Projekts', 'The project’s channel', 'Le canal du projet'),
    { since: '6.7' },
  ),
  view(
    own,
    'webCalendar',
    8,
    say('Woche', 'Week', 'Semaine'),
    say('Mein Kalender', 'My calendar', 'Mon calendrier'),
  ),
  view(
    own,
    'webDashboardImportant',
    8,
    say('Wichtig', 'Important', 'Important'),
    say('Was auf mich wartet', 'What waits for me', 'Ce qui m’attend'),
  ),
  view(
    own,
    'webDashboardToday',
    8,
    say('Heute', 'Today', 'Aujourd’hui'),
    say('Mein Tag', 'My day', 'Ma journée'),
  ),
  view(
    own,
    'webDashboardFromTodayOn',
    8,
    say('Ab heute', 'From today', 'À partir d’aujourd’hui'),
    say('Was kommt', 'What is coming', 'Ce qui vient'),
  ),
];

export interface ViewFilter {
  hidesPast: boolean;
  text: string;
}

/**
 * `view` is the catalogue's own object, shared by the layouts of all users, so changes for one
 * user belong in the other fields. `Name` tells apart two placements of the same view.
 */
export interface Placement extends Pick<ViewUserSetting, 'Name'> {
  view: CatalogView;
  panel: number;
  filter: ViewFilter;
}

/**
 * A tree: `children` are dashboards of the same kind, to any depth.
 */
export interface Dashboard {
  /** Empty for the main one. */
  Name: string;
  Caption: string;
  placements: Placement[];
  children: Dashboard[];
}

/** The keys of its views, each with its panel in a large window; a small one has all in panel 0. */
interface Plan {
  caption?: string;
  /**
   * The order of the keys is the order of the placements. Several views may share a panel, as
   * `trackedJobs`, `devices` and `jobs` do in 9. A key that the catalogue lacks is dropped
   * silently.
   */
  panels: Record<string, number>;
  children?: Plan[];
}

/**
 * Has to stand before `statistics`, which reads it while the module loads. Both are only
 * templates: each layout builds its own dashboards from them.
 */
const warehouse: Plan = { caption: say('Lager', 'Warehouse', 'Dépôt'), panels: { movements: 0 } };
const statistics: Plan = {
  caption: figures,
  panels: { months: 10, balance: 11, turnover: 0, customers: 1, report: 2 },
  children: [warehouse],
};

/** By the layout's code without its size. */
const plans: Partial<Record<string, Plan>> = {
  '': {
    panels: {
      webCalendar: 0,
      webDashboardImportant: 6,
      webDashboardToday: 7,
      webDashboardFromTodayOn: 8,
      trackedJobs: 9,
      devices: 9,
      jobs: 9,
    },
    children: [statistics],
  },
  Project: {
    panels: { status: 10, jobs: 0, activities: 1, notes: 2, timeline: 0 },
    children: [statistics, { caption: 'Team', panels: { teamschannelmessages: 0 } }],
  },
  Address: { panels: { projects: 0, jobs: 0, activities: 1, months: 2 }, children: [statistics] },
  Lead: { panels: { activities: 0, timeline: 0 } },
};

/** One user's layout for one code, with all its sub-dashboards. */
export class Layout {
  readonly main: Dashboard;
  /**
   * One counter for dashboards and placements alike. It only goes up, so a name is not given out
   * twice within a layout, even after something was removed.
   */
  #last = 0;

  constructor(code: string) {
    // Numbers are given from the top down: first the dashboard, then its placements, then its
    // children. For the plan with the empty code, the main dashboard takes 1, its seven views 2 to
    // 8, and the statistics become `Board #9`. A code that ends in `S` puts every view in panel 0,
    // in the plan's order.
    const make = ({ caption, panels, children = [] }: Plan): Dashboard => ({
      ...this.newDashboard(caption ?? ''),
      placements: Object.entries(panels).flatMap(([key, panel]) =>
        catalog
          .filter(({ Key }) => Key === key)
          .map((one) => this.newPlacement(one, code.endsWith('S') ? 0 : panel)),
      ),
      children: children.map(make),
    });
    // The last letter of the code is the size: `ProjectS` gives the plan `Project`, and `S` alone
    // the one with the empty key. A code without a plan gets a main dashboard with no views.
    // `Name` comes after the spread, because it must replace the `Board #1` that `make` has given.
    this.main = { ...make(plans[code.slice(0, -1)] ?? { panels: {} }), Name: '' };
  }

  /**
   * Only makes the dashboard and uses up a number; the caller has to put it into some `children`,
   * or `dashboards` will not find it.
   */
  newDashboard(Caption: string): Dashboard {
    return { Name: `Board #${++this.#last}`, Caption, placements: [], children: [] };
  }

  /**
   * Each placement gets a filter object of its own, so that a change to one does not show in
   * another. The caller adds the result to a dashboard.
   */
  newPlacement(view: CatalogView, panel: number): Placement {
    return { Name: `${view.Key}-${++this.#last}`, view, panel, filter: { hidesPast: false, text: '' } };
  }

  /**
   * Walks the tree anew on each call, a parent before its children, so added or removed dashboards
   * are seen at once. The array is a fresh one: adding to it changes nothing in the layout.
   */
  get dashboards(): Dashboard[] {
    const withChildren = (dashboard: Dashboard): Dashboard[] => [
      dashboard,
      ...dashboard.children.flatMap(withChildren),
    ];
    return withChildren(this.main);
  }

  /**
   * No name, `null` and the empty string all mean the main dashboard. An unknown name gives
   * `undefined`.
   */
  dashboard(name: string | null | undefined): Dashboard | undefined {
    return this.dashboards.find(({ Name }) => Name === (name ?? ''));
  }
}

/** Each is made when it is first asked for. */
export class Layouts {
  readonly #layouts = new Map<string, Layout>();

  /**
   * The size is part of the key, so a user's changes to `ProjectS` leave that user's other sizes
   * of `Project` as they were. Later calls return the same object, which is what keeps the
   * changes, for as long as this `Layouts` lives.
   */
  of(IdUser: number, code: string): Layout {
    const layout = this.#layouts.get(`${IdUser} ${code}`) ?? new Layout(code);
    this.#layouts.set(`${IdUser} ${code}`, layout);
    return layout;
  }
}
