/*
 * Holds the captions that several parts of the time card share, each in German, English and mostly
 * French, in this order. Those whose wording depends on the version are picked first and then
 * spread among the fixed ones, so users of `labels` need not know the difference.
 */
import { texts, type Text } from '../core/language/texts';
import { byVersion } from '../core/versions';

/**
 * A version names only what changes with it, and the rest carries over: 6.4 has "Hinzufügen" from
 * 6.3, but still "Arbeitszeit" from 6.0, which 6.7 replaces.
 */
const changing = byVersion<Record<'LabelAdd' | 'LabelWorkTime' | 'LabelWorkType' | 'noTimeCardUser', Text>>({
  '6.0': {
    LabelAdd: ['Einfügen', 'Add'],
    LabelWorkTime: ['Arbeitszeit', 'Work time'],
    LabelWorkType: ['Tätigkeitsart', 'Work Type'],
    noTimeCardUser: ['Kein TimeCard Nutzer!', 'No TimeCard user!'],
  },
  '6.3': {
    LabelAdd: ['Hinzufügen', 'Add', 'Ajouter'],
    LabelWorkType: ['Tätigkeitsart', 'Assignment Type', "Type d'affectation"],
    noTimeCardUser: ['Kein TimeCard Nutzer!', 'No Time Card user!', "Pas d'utilisateur TimeCard!"],
  },
  '6.7': { LabelWorkTime: ['Stundenkonto aktuell', 'Work time account current', "Compte d'heures actuel"] },
});

/** What more than one part of the time card says. */
export const labels = texts({
  ...changing,
  arrival: ['Kommen', 'Arrival', 'Arrivée'],
  departure: ['Gehen', 'Departure', 'Départ'],
  LabelStartWorkTrace: ['Starten', 'Start', 'Démarrer'],
  LabelTraces: ['Aufzeichnungen', 'Recordings', 'Enregistrements'],
  LabelQualifications: ['Qualifizierungen', 'Qualifications', 'Qualification'],
  LabelWorkTimes: ['Arbeitszeit', 'Work time', 'Temps de travail'],
  LabelTemplatesEdit: ['Vorlagen bearbeiten', 'Edit Templates', 'Modifier les modèles'],
  LabelTime: ['Zeit', 'Time', 'Temps'],
  LabelStartTime: ['Start', 'Start', 'Lancement'],
  LabelEndTime: ['Ende', 'End', 'Fin'],
});
