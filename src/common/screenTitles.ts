/*
 * Holds the screens' titles in German, English and French, in that order. They are fixed except
 * for the English title of time recording, which is picked by version while the module loads.
 */
import { texts } from '../core/language/texts';
import { byVersion } from '../core/versions';

/**
 * An entry holds from its version on until a later one replaces it: 6.2 still gives "Time Card".
 */
const rules = byVersion({
  '6.0': { timeRecording: 'Time Card' },
  '6.3': { timeRecording: 'Time Recording' },
});

/** What the screens of the menu are called, there and in their own title bar. */
export const screenTitles = texts({
  dashboard: ['Dashboard', 'Dashboard', 'Tableau de bord'],
  calendar: ['Kalender', 'Calendar', 'Calendrier'],
  projects: ['Projekte', 'Projects', 'Projets'],
  roomplan: ['Raumplan', 'Room plan', 'Plan de la salle'],
  obu: ['OBU', 'OBU', 'OBU'],
  loadUnload: ['Laden/Entladen', 'Loading/Unloading', 'Allouer/Décharger'],
  activities: ['Aktivitäten', 'Activities', 'Activités'],
  items: ['Artikel', 'Items', 'Article'],
  addressBook: ['Adressbuch', 'Address Book', "Carnet d'adresses"],
  timeRecording: ['Zeiterfassung', rules.timeRecording, 'Saisie des temps'],
  settings: ['Einstellungen', 'Settings', 'Réglages'],
});
