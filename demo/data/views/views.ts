/** What the statistics and status views show, worked out from the projects. */
import { e_Table } from '../../../src/core/enumerations';
import type { StatisticChartData } from '../../../src/views/chart/records';
import type { StatusItemNotification, StatusItemViewSettings } from '../../../src/views/statusItems/records';
import { say } from '../../texts';
import type { Project } from '../projects';
import { Random } from '../random';

const turnover = say('Umsatz', 'Turnover', 'Chiffre d’affaires');
const costs = say('Kosten', 'Costs', 'Coûts');

/** A few projects cost more than they bring in. */
export function figuresOf({ IdProject }: Project): { income: number; spent: number } {
  // Built anew from the project's id on each call, so that all charts can work with the same
  // figures without storing them. The order of the two draws matters: swapped, they would change
  // every figure.
  const random = new Random(IdProject);
  const income = random.between(18, 240) * 50;
  // The factor starts at 0.45 and stays below 1.25 for a draw from 0 up to 1. An income of 5000
  // and a draw of 0.5 give 0.85, so 4250 spent; above 0.6875 a project makes a loss.
  return { income, spent: Math.round(income * (0.45 + random.next() * 0.8)) };
}

/**
 * Adds up the figures of all projects with the same label. The result is in the order in which the
 * labels first appear, so a caller that needs another order sorts it.
 */
function sumsBy(projects: Iterable<Project>, labelOf: (project: Project) => string) {
  const sums = new Map<string, { label: string; income: number; spent: number }>();
  for (const project of projects) {
    const label = labelOf(project);
    const { income = 0, spent = 0 } = sums.get(label) ?? {};
    const figures = figuresOf(project);
    sums.set(label, { label, income: income + figures.income, spent: spent + figures.spent });
  }
  return [...sums.values()];
}

/** For lines. */
export function turnoverByMonth(projects: Iterable<Project>): StatisticChartData {
  // Cuts the date to its month and puts the first day in: a start on 17 May 2024 counts for
  // `2024-05-01T00:00:00`. In this form the order of the text is the order of time. A month
  // without projects has no row.
  const months = sumsBy(projects, ({ StartDate }) => `${StartDate.slice(0, 7)}-01T00:00:00`);
  months.sort((one, other) => one.label.localeCompare(other.label));
  // The first row names the types of the columns, the second their captions, and the data follows.
  // Each row needs as many cells as the first; the other charts are built alike.
  return [
    ['datetime', 'decimal', 'decimal'],
    [say('Monat', 'Month', 'Mois'), turnover, costs],
    ...months.map(({ label, income, spent }) => [label, income, spent]),
  ];
}

/** For a pie: the eight best. */
export function turnoverByCustomer(projects: Iterable<Project>): StatisticChartData {
  // Projects without a customer, or whose customer has no company, are added up together under an
  // empty label.
  const customers = sumsBy(projects, ({ Address_Customer }) => Address_Customer?.Company ?? '');
  // Has to come before the cut to eight, which would otherwise keep the first eight met.
  customers.sort((one, other) => other.income - one.income);
  return [
    ['string', 'decimal'],
    [say('Kunde', 'Customer', 'Client'), turnover],
    ...customers.slice(0, 8).map(({ label, income }) => [label, income]),
  ];
}

/** For bars: the costs hang below the line, and so does a loss. */
export function balanceByCategory(projects: Iterable<Project>): StatisticChartData {
  const categories = sumsBy(
    projects,
    ({ Category }) => Category?.Caption ?? say('Sonstige', 'Other', 'Autres'),
  );
  // With 5000 earned and 6000 spent, the row shows 5000, -6000 and -1000.
  return [
    ['string', 'decimal', 'decimal', 'decimal'],
    [say('Kategorie', 'Category', 'Catégorie'), turnover, costs, say('Saldo', 'Balance', 'Solde')],
    ...categories.map(({ label, income, spent }) => [label, income, -spent, income - spent]),
  ];
}

/** By the position of their icon: what is checked, and what may be the matter with it. */
const checks: [key: string, caption: string, matter: string][] = [
  [
    'project',
    say('Projekt', 'Project', 'Projet'),
    say('Auftrag fehlt', 'Order is missing', 'Commande manquante'),
  ],
  [
    'items',
    say('Artikel', 'Items', 'Articles'),
    say('Artikel überbucht', 'Items overbooked', 'Articles surréservés'),
  ],
  [
    'staff',
    say('Personal', 'Staff', 'Personnel'),
    say('Funktion unbesetzt', 'Function not filled', 'Fonction vacante'),
  ],
  [
    'transport',
    say('Transport', 'Transport', 'Transport'),
    say('Kein Fahrzeug', 'No vehicle', 'Aucun véhicule'),
  ],
  [
    'invoices',
    say('Rechnungen', 'Invoices', 'Factures'),
    say('Anzahlung offen', 'Deposit is due', 'Acompte dû'),
  ],
  [
    'documents',
    say('Dokumente', 'Documents', 'Documents'),
    say('Nicht unterschrieben', 'Not signed', 'Non signé'),
  ],
  [
    'activities',
    say('Aktivitäten', 'Activities', 'Activités'),
    say('Aufgabe offen', 'Task is open', 'Tâche ouverte'),
  ],
  ['dates', say('Termine', 'Dates', 'Dates'), say('Termin verschoben', 'Date was moved', 'Date déplacée')],
];

/**
 * The icon is the position in `checks`, so moving an entry there changes its icon. The keys are
 * the ones that `notificationsOf` gives its rows.
 */
export const statusSettings: StatusItemViewSettings = {
  items: checks.map(([key, caption], icon) => ({ key, caption, icon })),
};

/** Of one project or a few. `IdT` and `Id` name what a row's menu opens. */
export function notificationsOf(
  projects: readonly Project[],
): (StatusItemNotification & { IdT: number; Id: number })[] {
  // Runs parallel to `checks`: the second list belongs to `items`. Projects at odd places lose the
  // first level of each list, so `items` gives three rows for the first project and two for the
  // second, and a list with one level gives none. That makes 14 rows for an even place and 6 for
  // an odd one. A level of -1 carries the matter as its message but no date.
  const levelsByCheck = [[0], [2, 2, 1], [2, 0], [1], [0], [3, 1, -1], [1, 1], [0]];
  return projects.flatMap(({ IdProject, Number, Caption, StartDate }, place) =>
    checks.flatMap(([Key, , matter], check) =>
      (levelsByCheck[check] ?? []).slice(place % 2).map((Errorlevel) => ({
        Key,
        Errorlevel,
        Message: Errorlevel === 0 ? say('Alles in Ordnung', 'All is well', 'Tout est en ordre') : matter,
        ObjectCaption: `${Number} ${Caption}`,
        Date: Errorlevel > 0 ? StartDate : null,
        IdT: e_Table.TableProject,
        Id: IdProject,
      })),
    ),
  );
}
