/*
 * Turns an item or a device into rows of label and value, and tells whether an item's availability
 * shows and how the item is rated. What appears depends on the record, on the rules of the running
 * version and on the user's settings. The builders for items also take `undefined` and then return
 * rows without values. A row that does not apply stands in the array as `false` until the filter
 * at its end removes it.
 */
import { terms } from '../../common/terms';
import { App } from '../../core/app.svelte';
import { texts } from '../../core/language/texts';
import type { Fact } from '../../ui';
import { itemLabels } from '../labels';
import type { DeviceDetails, ItemDetails } from '../records';
import { rules } from '../rules';

/**
 * The texts go by position: German, English, French. `rules.size` and `rules.netSize` fill the
 * first two places, so each must hold exactly two texts.
 */
export const labels = texts({
  LabelItemNumber: ['Artikelnummer', 'Item Number', "Numéro d'article"],
  LabelItemCategory: ['Warengruppe', 'Sub Category', 'Sous-catégorie'],
  LabelOwner: ['Eigentümer', 'Owner', 'Propriétaire'],
  LabelRentalInvertory: [rules.rentalInventory, 'Rental Inventory', 'Inventaire locatif'],
  LabelTechnicalData: ['Technische Daten', 'Technical data', 'Données techniques'],
  LabelWeight: ['Gewicht', 'Weight', 'Poids'],
  LabelWidthHeightDepth: [...rules.size, 'Largeur/hauteur/profondeur'],
  LabelWidthHeightDepthNet: [...rules.netSize, 'Largeur/hauteur/profondeur (Total)'],
  LabelApparentPower: ['Scheinleistung', 'Apparent Power', 'Puissance apparente'],
  LabelRealPower: ['Wirkleistung', 'Real Power', 'Puissance active'],
  LabelCondition: ['Zustand', 'Condition', 'Avancement'],
  LabelDevice: ['Gerät', 'Device', 'Appareil'],
  LabelSerialNumber: ['Seriennummer', 'Serial Number', 'Numéro de série'],
  LabelInventarNumer: ['Inventarnummer', 'Inventory Number', "Numéro d'inventaire"],
  LabelSequenzNumer: ['Laufnummer', 'Sequence', "Numéro d'ordre"],
  LabelUsageDays: ['Einsatztage', 'Days Used', "Jours d'utilisation"],
  LabelOperationHours: ['Betriebsstunden', 'Operating Hours', 'Heures de fonctionnement'],
});

/** Whether the user sees how many of the item there are, and how many are free. */
export function mayViewAvailability(item: ItemDetails | undefined): boolean {
  // The item's own flag wins over the user's right, even when it is `false`. Only a missing flag
  // falls back to the right, and without settings the answer is no.
  const own = rules.itemDecidesAvailability ? item?.AllowAvailabilityView : undefined;
  return (own ?? App.GlobalWebSettings?.AllowAvailabiltyView) === true;
}

/** Numbers as on a data sheet, with a point in every culture. Nothing where all are missing. */
function measure(unit: string | undefined, ...values: (number | null | undefined)[]): string {
  if (values.every((value) => value == null)) return '';
  // A single gap gets a dash, so that the other numbers keep their places: 60, nothing and 30 in
  // cm give `60 x – x 30 cm`. A 0 counts as a number. `trimEnd` removes the space that is left
  // when there is no unit.
  return `${values.map((value) => value ?? '–').join(' x ')} ${unit ?? ''}`.trimEnd();
}

export function mainRowsOf(item: ItemDetails | undefined): Fact[] {
  // In versions without these rights everybody sees the owner.
  const showsOwner = !rules.hasMasterDataRights || App.GlobalWebSettings?.AllowMDOwnerView === true;
  const location = rules.hasLocations ? item?.StorageLocation : undefined;
  // The filter removes nothing but `false`. That is why the location goes through `Boolean`: an
  // empty text or `undefined` would otherwise stay in the list as a row.
  return [
    { label: terms.LabelItemCaption, value: item?.Caption },
    { label: labels.LabelItemNumber, value: item?.Number },
    { label: labels.LabelItemCategory, value: item?.Category },
    showsOwner && { label: labels.LabelOwner, value: item?.Owner },
    Boolean(location) && { label: itemLabels.LabelLocation, value: location },
    mayViewAvailability(item) && { label: labels.LabelRentalInvertory, value: item?.RentalInventory },
    rules.notesAreMainData && { label: terms.LabelComment, value: item?.Comment },
  ].filter((row) => row !== false);
}

export function technicalRowsOf(item: ItemDetails | undefined): Fact[] {
  const { WeightUnit, LengthUnit, AllowItemNetValuesView } = App.GlobalWebSettings ?? {};
  // The row for net sizes needs both the item and the right to see it. The comment has its row
  // either here or in `mainRowsOf`, never in both; here its line breaks and runs of spaces shrink
  // to single spaces.
  return [
    { label: labels.LabelWeight, value: measure(WeightUnit, item?.Weight) },
    {
      label: labels.LabelWidthHeightDepth,
      value: measure(LengthUnit, item?.Width, item?.Height, item?.Depth),
    },
    item !== undefined &&
      AllowItemNetValuesView === true && {
        label: labels.LabelWidthHeightDepthNet,
        value: measure(LengthUnit, item.WidthNet, item.HeightNet, item.DepthNet),
      },
    {
      label: labels.LabelApparentPower,
      value: measure('VA', item?.ApparentPower),
      class: 'divItemDetailApparentPower',
    },
    { label: labels.LabelRealPower, value: measure('W', item?.RealPower), class: 'divItemDetailRealPower' },
    !rules.notesAreMainData && { label: terms.LabelComment, value: item?.Comment?.replace(/\s+/g, ' ') },
  ].filter((row) => row !== false);
}

/** A 0 is left empty here: it means that nothing has been recorded. */
export const deviceRowsOf = (device: DeviceDetails): Fact[] => [
  { label: labels.LabelSerialNumber, value: device.Serialnumber || '' },
  { label: labels.LabelInventarNumer, value: device.Inventorynumber || '' },
  { label: labels.LabelSequenzNumer, value: device.Sequence || '' },
  { label: labels.LabelUsageDays, value: device.ActualUsageDays || '' },
  { label: labels.LabelOperationHours, value: device.ActualOperatingHouers || '' },
];

/** From 1 to 4; nothing for an item that has not been rated. */
export function conditionOf(item: ItemDetails | undefined): number | undefined {
  const condition = rules.hasCondition ? (item?.Condition ?? 0) : 0;
  // Everything above 3 counts as 4, so 9 gives 4. Below that only the whole levels match: 0, a
  // negative number or 1.5 finds none and gives `undefined`.
  return condition > 3 ? 4 : [1, 2, 3].find((level) => level === condition);
}
