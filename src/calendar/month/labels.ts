/*
 * Texts for paging and picking a month, and the short names of the weekdays, in German, English
 * and French. Tell weekdays apart by key, not by text: Di is Tuesday in German but Sunday in
 * French.
 */
import { texts } from '../../core/language/texts';

export const labels = texts({
  previousMonth: ['Vorheriger Monat', 'Previous month', 'Mois précédent'],
  nextMonth: ['Nächster Monat', 'Next month', 'Mois suivant'],
  previousYear: ['Vorheriges Jahr', 'Previous year', 'Année précédente'],
  nextYear: ['Nächstes Jahr', 'Next year', 'Année suivante'],
  picker: ['Monat und Jahr', 'Month and year', 'Mois et année'],
  week: ['Woche', 'Week', 'Semaine'],
});

/** In the order of the columns. */
export const weekdays = texts({
  LabelMonday: ['Mo', 'Mo', 'Lu'],
  LabelTuesday: ['Di', 'Tu', 'Ma'],
  LabelWednesday: ['Mi', 'We', 'Me'],
  LabelThursday: ['Do', 'Th', 'Je'],
  LabelFriday: ['Fr', 'Fr', 'Ve'],
  LabelSaturday: ['Sa', 'Sa', 'Sa'],
  LabelSunday: ['So', 'Su', 'Di'],
});
