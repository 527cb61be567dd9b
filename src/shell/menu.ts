import { screenTitles } from '../common/screenTitles';
import { App } from '../core/app.svelte';
import type { Right } from '../core/records';
import { router } from '../core/routing/router.svelte';
import { texts } from '../core/language/texts';
import { byVersion } from '../core/versions';
import type { IconName } from '../ui';

const rules = byVersion({
  '6.0': { projectsRight: undefined as Right | undefined },
  '6.3': { projectsRight: 'AllowProjectView' },
});

export const labels = texts({
  LabelMenu: ['Menü', 'Menu', 'Menu'],
  LabelClose: ['Menü schließen', 'Close menu', 'Fermer le menu'],
  LabelSidePanel: ['Artikelauswahl', 'Item selection', "Choix d'articles"],
  LabelBarcodeScan: ['Barcode', 'Barcode', 'Code-barres'],
  LabelLoginAs: ['Angemeldet als', 'Logged on as', 'Connecté en tant que'],
  labelLogout: ['Abmelden', 'Sign Out', 'Déconnexion'],
});

interface Entry {
  /** Of the route, by whose path the entry leads there. */
  name: string;
  title: keyof typeof screenTitles;
  icon: IconName;
  /** Without it everybody has the entry. */
  right?: Right | 'IsTimeCardUser' | undefined;
  onlyPhoneApp?: true;
}

/** The screens of the menu, in its three groups. */
const groups = {
  work: [
    { name: 'index.dashboard', title: 'dashboard', icon: 'home' },
    { name: 'index.calendar', title: 'calendar', icon: 'calendar' },
    { name: 'index.projects', title: 'projects', icon: 'folder', right: rules.projectsRight },
    { name: 'index.roomplan', title: 'roomplan', icon: 'location', right: 'AllowRoomplanView' },
    { name: 'index.obu', title: 'obu', icon: 'trace', right: 'AllowOBUView' },
    {
      name: 'index.barcodescandashboard',
      title: 'loadUnload',
      icon: 'vehicle',
      right: 'AllowLoadUnload',
      onlyPhoneApp: true,
    },
    { name: 'index.activity', title: 'activities', icon: 'message', right: 'AllowActivityView' },
  ],
  records: [
    { name: 'index.items', title: 'items', icon: 'item', right: 'AllowMDItemView' },
    { name: 'index.adressbook', title: 'addressBook', icon: 'address', right: 'AllowMDAddressView' },
    { name: 'index.addressbook', title: 'addressBook', icon: 'address', right: 'AllowMDAddressView' },
    { name: 'index.timetracking', title: 'timeRecording', icon: 'clock', right: 'IsTimeCardUser' },
  ],
  user: [{ name: 'connectionSetting', title: 'settings', icon: 'settings', onlyPhoneApp: true }],
} satisfies Record<string, Entry[]>;

/** What the signed-in user may open. An entry whose screen the running version lacks drops out. */
export const entriesOf = (group: keyof typeof groups): Entry[] =>
  groups[group].filter(
    ({ name, right, onlyPhoneApp }: Entry) =>
      router.has(name) &&
      (!right || App.GlobalWebSettings?.[right] === true) &&
      (!onlyPhoneApp || App.isMobileApp),
  );

/** The title of the screen that shows. While that is loading or has failed, it is the screen's name in the menu. */
export function currentTitle(): string | undefined {
  const { route, controller } = router.current ?? {};
  const entry = Object.values<Entry[]>(groups)
    .flat()
    .find(({ name }) => name === route?.name);
  return controller ? controller.title : entry && screenTitles[entry.title];
}
