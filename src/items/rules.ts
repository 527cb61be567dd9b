import { byVersion } from '../core/versions';

export const rules = byVersion({
  '6.0': {
    /** What the catalogue is asked for when the screen opens, in a search, and for one category. */
    listTypes: { first: 'Book', search: 'book', category: 'Book' },
    /** Whether `CategoryBackslashMode` is heeded. Otherwise a category's name is always split at its backslashes. */
    heedsBackslashMode: false,
    /** Otherwise the title bar has the button that opens the side panel. */
    hasSidePanelButton: false,
    titleNamesItem: false,
    /** Customizing scripts get a place between search and tree. */
    hasTreeFilterPlace: false,

    /** Owner and attachments each take a right. */
    hasMasterDataRights: false,
    /** Otherwise the notes are the last row of the technical data, without their line breaks. */
    notesAreMainData: false,
    hasCondition: false,
    hasLocations: false,

    /** Availability by site, from a day that the user chooses. Otherwise it starts now. */
    choosesStartDay: false,
    availabilityDays: 6,
    /** The item's own flag takes the place of the user's right. */
    itemDecidesAvailability: false,
    hasProposals: false,

    causesFollowType: false,

    /** A bill's table tells groups of the same name apart, and names the first category of each. */
    groupsById: false,
    hasBasePrice: false,
    /** What a line opens, by its type. */
    lineKinds: { 1: 'item' } as Partial<Record<number, 'item' | 'freeLine'>>,
    /** In the compact list every line opens as an item, whatever its type. */
    everyLineIsItem: true,

    size: ['Breite / Höhe / Tiefe', 'Width / Height / Depth'] as [string, string],
    netSize: ['Breite / Höhe / Tiefe (Netto)', 'Width / Height / Depth (net)'] as [string, string],
    rentalInventory: 'Vermietinventar',
    attachments: 'Dokumente',
    createService: 'Create workshop activity',
  },
  '6.2': {
    listTypes: { first: 'view', search: 'view', category: 'view' },
    hasSidePanelButton: true,
    hasMasterDataRights: true,
    notesAreMainData: true,
    hasCondition: true,
    causesFollowType: true,
  },
  '6.3': {
    hasTreeFilterPlace: true,
    hasLocations: true,
    choosesStartDay: true,
    availabilityDays: 8,
    size: ['Breite/Höhe/Tiefe', 'Width/Height/Depth'],
    netSize: ['Breite/Höhe/Tiefe (Netto)', 'Width/Height/Depth (net)'],
    rentalInventory: 'Mietinventar',
    attachments: 'Anhänge',
    createService: 'Create workshop Activity',
  },
  '6.5': {
    itemDecidesAvailability: true,
    groupsById: true,
    lineKinds: { 1: 'item', 3: 'freeLine' },
    everyLineIsItem: false,
  },
  '6.6': { heedsBackslashMode: true, hasProposals: true },
  '6.7': { titleNamesItem: true, hasBasePrice: true, lineKinds: { 1: 'item', 3: 'freeLine', 12: 'item' } },
});
