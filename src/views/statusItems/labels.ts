import { texts } from '../../core/language/texts';

export const labels = texts({
  Subject: ['Betrifft', 'Regarding', 'Concerne'],

  NoNotifications: ['Keine Meldungen', 'No messages', 'Aucun message'],
  menu: ['Menü', 'Menu', 'Menu'],
  // What the colours say.
  success: ['In Ordnung', 'In order', 'En ordre'],
  information: ['Information', 'Information', 'Information'],
  warning: ['Warnung', 'Warning', 'Avertissement'],
  other: ['Meldung', 'Message', 'Message'],
});

const several = texts({
  warning: ['Warnungen', 'Warnings', 'Avertissements'],
  information: ['Informationen', 'Information', 'Informations'],
});

/** Such as "1 Warning" or "3 Warnings". */
export const countText = (count: number, level: 'warning' | 'information'): string =>
  `${count} ${(count === 1 ? labels : several)[level]}`;
