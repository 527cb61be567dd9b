import { texts } from '../../core/language/texts';

export const labels = texts({
  Subject: ['Betrifft', 'Regarding', 'Concerne'],
  Warning: ['{0} Warnung', '{0} Warning', '{0} Avertissement'],
  Warnings: ['{0} Warnungen', '{0} Warnings', '{0} Avertissements'],
  Info: ['{0} Information', '{0} Information', '{0} Information'],
  Infos: ['{0} Informationen', '{0} Information', '{0} Informations'],
  NoNotifications: ['Keine Meldungen', 'No messages', 'Aucun message'],
  menu: ['Menü', 'Menu', 'Menu'],
  // What the colours say.
  success: ['In Ordnung', 'In order', 'En ordre'],
  information: ['Information', 'Information', 'Information'],
  warning: ['Warnung', 'Warning', 'Avertissement'],
  other: ['Meldung', 'Message', 'Message'],
});
