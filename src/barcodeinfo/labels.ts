/*
 * Supplies the texts of the item page in German, English or French. `rules` settles by version
 * whether French is offered and how four electrical measurements are called in English; this is
 * fixed once, when the module loads. `labelsIn` chooses the language anew on each call: `columnOf`
 * turns the server's number into a column of `wordings`, and that column is returned as an object
 * of plain strings.
 */
import { byVersion } from '../core/versions';

/**
 * A block applies from its version until the next one, so 6.6 still says `Leakage` and 6.7 says
 * `Differential Leakage Current`. The German and French names don't depend on the version.
 */
const rules = byVersion({
  '6.0': {
    hasFrench: false,
    conductor: 'EarthBond',
    housing: 'Housing Leakage',
    substitute: 'Equivalent Leakage',
    differential: 'Leakage',
  },
  '6.7': {
    hasFrench: true,
    conductor: 'Protective Conductor Resistance',
    housing: 'Housing Leakage Current',
    substitute: 'Substitute Leakage Current',
    differential: 'Differential Leakage Current',
  },
});

/**
 * The order within a row is fixed, since `columnOf` returns a position in it. `satisfies` rejects
 * a row without exactly three texts and still keeps the names of the rows, from which `Labels` is
 * derived.
 */
const wordings = {
  notFound: [
    'Der Barcode wurde nicht gefunden.',
    'The barcode was not found.',
    "Le Code-barres n'a pas été trouvé.",
  ],
  connectionError: ['Verbindungsfehler', 'Connection error', 'Erreur de connexion'],
  labelHeaddata: ['Artikeldaten', 'Item Data', "Données d'articles"],
  labelBarcode: ['Barcode', 'Barcode', 'Code-barres'],
  labelComment: ['Kommentar', 'Notes', 'Commentaire'],
  labelWeight: ['Gewicht', 'Weight', 'Poids'],
  labelRentalPrice: ['Mietpreis', 'Rental Price', 'Prix de location'],
  labelSalesPrice: ['Verkaufspreis', 'Sales Price', 'Prix de vente'],
  labelVolume: ['Volumen', 'Volume', 'Volume'],
  labelWidthHeightDepth: ['Breite/Höhe/Tiefe', 'Width/Height/Depth', 'Largeur/hauteur/profondeur'],
  labelApparentPower: ['Scheinleistung', 'Apparent Power', 'Puissance apparente'],
  labelRealPower: ['Wirkleistung', 'Real Power', 'Puissance active'],
  labelContact: ['Kontakt', 'Contact', 'Contact'],
  labelSerialnumber: ['Seriennummer', 'Serial Number', 'Numéro de série'],
  labelSequence: ['Laufnummer', 'Sequence', "Numéro d'ordre"],
  labelDocuments: ['Dokumente', 'Attachments', 'Documents'],
  labelTestProcess: ['Prüfergebnis', 'Test Result', 'Résultat du test'],
  labelTPDate: ['Prüfdatum', 'Test Date', 'Date de contrôle'],
  labelTPProtectionCategory: ['Schutzklasse', 'Protection category', 'Classe de protection'],
  labelTPTestType: ['Prüfungsart', 'Test type', 'Type de test'],
  labelTPComment: ['Bemerkung', 'Notes', 'Remarque'],
  labelTPOpticalResult: ['Sichtprüfung', 'Visual Inspection', 'Contrôle visuel'],
  labelTPProtectiveConductorRes: [
    'Schutzleiterwiderstand',
    rules.conductor,
    'Résistance du conducteur de protection',
  ],
  labelTPInsulationRes: ['Isolationswiderstand', 'Insulation Resistance', "Résistance d'isolement"],
  labelTPFlash: ['Isolationsmessspannung', 'Flash', "Tension de mesure d'isolation"],
  labelTPHousingLeak: ['Gehäuseableitstrom', rules.housing, 'Courant de fuite du boîtier'],
  labelTPEquivalentLeak: ['Ersatzableitstrom', rules.substitute, 'Courant de décharge de remplacement'],
  labelTPLeakage: ['Differenzstrom', rules.differential, 'Courant différentiel'],
  passed: ['Bestanden', 'Passed', 'Réussi'],
  notPassed: ['Nicht bestanden', 'Not passed', 'Échoué'],
  previous: ['Voriges Bild', 'Previous picture', 'Image précédente'],
  next: ['Nächstes Bild', 'Next picture', 'Image suivante'],
  close: ['Schließen', 'Close', 'Fermer'],
  language: ['de', 'en', 'fr'],
} satisfies Record<string, [german: string, english: string, french: string]>;

/**
 * Follows `wordings`: a row added there becomes a label without a change here.
 */
export type Labels = Record<keyof typeof wordings, string>;

/** The position of a language in `wordings`. English stands in for all that are missing. */
function columnOf(LNG: number): 0 | 1 | 2 {
  // Before 6.7 a 2 fails this test and ends in the English column below.
  if (LNG === 2 && rules.hasFrench) return 2;
  // 0 and negative numbers give German, other numbers English: 1 as well as an unknown 3.
  return LNG > 0 ? 1 : 0;
}

/** Nobody is signed in on this page, so the answer names the language. Until it has come, the language is German. */
export function labelsIn(LNG?: number | null): Labels {
  // An answer that leaves the language out or sends null counts as 0 and so gives German.
  const index = columnOf(LNG ?? 0);
  // `Object.fromEntries` forgets the names of the keys, hence the cast. They are the keys of
  // `wordings`, so it holds.
  return Object.fromEntries(Object.entries(wordings).map(([name, text]) => [name, text[index]])) as Labels;
}
