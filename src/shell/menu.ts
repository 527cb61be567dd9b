import { App } from '../core/app.svelte';
import type { Right } from '../core/records';
import { router } from '../core/router.svelte';
import { texts } from '../core/texts';
import { byVersion } from '../core/versions';
import type { IconName } from '../ui';

const rules = byVersion({
  '6.0': { projectsRight: undefined as Right | undefined, timeRecording: 'Time Card' },
  '6.3': { projectsRight: 'AllowProjectView', timeRecording: 'Time Recording' },
});

export const labels = texts({
  LabelMenu: ['Menü', 'Menu', 'Menu'],
  LabelClose: ['Menü schließen', 'Close menu', 'Fermer le menu'],
  LabelBack: ['Zurück', 'Back', 'Retour'],
  LabelSidePanel: ['Artikelauswahl', 'Item selection', "Choix d'articles"],
  LabelDashboard: ['Dashboard', 'Dashboard', 'Tableau de bord'],
  LabelCalendar: ['Kalender', 'Calendar', 'Calendrier'],
  LabelProjets: ['Projekte', 'Projects', 'Projets'],
  LabelRoomplan: ['Raumplan', 'Room plan', 'Plan de la salle'],
  LabelObu: ['OBU', 'OBU', 'OBU'],
  LabelBarcodescanDashboard: ['Laden/Entladen', 'Loading/Unloading', 'Allouer/Décharger'],
  LabelActivity: ['Aktivitäten', 'Activities', 'Activités'],
  LabelBarcodeScan: ['Barcode', 'Barcode', 'Code-barres'],
  LabelArticle: ['Artikel', 'Items', 'Article'],
  LabelAdressbook: ['Adressbuch', 'Address Book', "Carnet d'adresses"],
  LabelTimetracking: ['Zeiterfassung', rules.timeRecording, 'Saisie des temps'],
  LabelLoginAs: ['Angemeldet als', 'Logged on as', 'Connecté en tant que'],
  labelLogout: ['Abmelden', 'Sign Out', 'Déconnexion'],
  LabelConnectionSetting: ['Einstellungen', 'Settings', 'Réglages'],
});

interface Entry {
  /** Of the route, by whose path the entry leads there. */
  name: string;
  label: keyof typeof labels;
  icon: IconName;
  /** Without it everybody has the entry. */
  right?: Right | 'IsTimeCardUser' | undefined;
  onlyPhoneApp?: true;
}

/** The screens of the menu, in its three groups. */
const groups = {
  work: [
    { name: 'index.dashboard', label: 'LabelDashboard', icon: 'home' },
    { name: 'index.calendar', label: 'LabelCalendar', icon: 'calendar' },
    { name: 'index.projects', label: 'LabelProjets', icon: 'folder', right: rules.projectsRight },
    { name: 'index.roomplan', label: 'LabelRoomplan', icon: 'location', right: 'AllowRoomplanView' },
    { name: 'index.obu', label: 'LabelObu', icon: 'trace', right: 'AllowOBUView' },
    {
      name: 'index.barcodescandashboard',
      label: 'LabelBarcodescanDashboard',
      icon: 'vehicle',
      right: 'AllowLoadUnload',
      onlyPhoneApp: true,
    },
    { name: 'index.activity', label: 'LabelActivity', icon: 'message', right: 'AllowActivityView' },
  ],
  records: [
    { name: 'index.items', label: 'LabelArticle', icon: 'item', right: 'AllowMDItemView' },
    { name: 'index.adressbook', label: 'LabelAdressbook', icon: 'address', right: 'AllowMDAddressView' },
    { name: 'index.addressbook', label: 'LabelAdressbook', icon: 'address', right: 'AllowMDAddressView' },
    { name: 'index.timetracking', label: 'LabelTimetracking', icon: 'clock', right: 'IsTimeCardUser' },
  ],
  user: [
    { name: 'connectionSetting', label: 'LabelConnectionSetting', icon: 'settings', onlyPhoneApp: true },
  ],
} satisfies Record<string, Entry[]>;

/** What the signed-in user may open. An entry whose screen the running version lacks drops out. */
export const entriesOf = (group: keyof typeof groups): Entry[] =>
  groups[group].filter(
    ({ name, right, onlyPhoneApp }: Entry) =>
      router.has(name) &&
      (!right || App.GlobalWebSettings?.[right] === true) &&
      (!onlyPhoneApp || App.isMobileApp),
  );

/** What the menu calls a screen. */
export function captionOf(name: string | undefined): string | undefined {
  const entry = Object.values<Entry[]>(groups)
    .flat()
    .find((candidate) => candidate.name === name);
  return entry && labels[entry.label];
}
