/*
 * Holds wordings that the scanning code shares, given in the order German, English, French. The
 * `title` of each entry in `kinds` is a key of this table, so a renamed title label must be
 * changed there as well.
 */
import { texts } from '../core/language/texts';

export const labels = texts({
  LabelReadBarcode: ['Barcode scannen', 'Scan Barcode', 'Scanner le Code-barres'],
  LabelBarcode: ['Barcode', 'Barcode', 'Code-barres'],
  LabelJobLoad: ['Job laden', 'Load Job', "Charger l'Job"],
  LabelJobUnload: ['Job entladen', 'Unload Job', 'Déchargement du Job'],
  LabelProjectUnload: ['Project entladen', 'Unload Project', 'Déchargement du projet'],
  LabelLoad: ['Geladen', 'Loaded', 'Vérifié au départ'],
  LabelUnload: ['Entladen', 'Unload', 'Déchargement'],
  LabelLoadRecind: ['Stornieren', 'Rescind', 'Annuler'],
  LabelService: ['Service'],
  LabelComplete: ['Fertigstellen', 'Finalize', 'Terminer'],
  LabelPrintDeliveryNote: ['Lieferschein drucken', 'Print Delivery Note', 'Imprimer le bon de livraison'],
  LabelOk: ['OK', 'Ok', 'OK'],
});
