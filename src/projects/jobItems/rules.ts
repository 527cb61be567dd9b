import { byVersion } from '../../core/versions';

export const rules = byVersion({
  '6.0': {
    /** What the catalogue is asked for when the screen opens, in a search, and for one category. */
    listTypes: { first: 'Book', search: 'book', category: 'Book' },
    /** A job that sells has a catalogue of its own, so the tree waits for the job. */
    hasSalesCatalogue: false,
    /** A job without `AllowItemEdit` leads back. */
    checksEditRight: false,
    hasFreeLines: false,
    hasAfterSaveHooks: false,
    /** Days, price and discount of a line, each under a right of its own. */
    hasTerms: false,
    /** A new line's details are those for its group, with a proposed quantity; a booked line knows its group's name. */
    lineBelongsToGroup: false,
    marksQuantity: false,

    book: ['Artikel buchen', 'Book item'] as [string, string],
    group: ['Artikelgruppe', 'Item Group'] as [string, string],
    addGroup: ['Gruppe hinzufügen', 'Add group'] as [string, string],
    /** Otherwise a booked line has the same heading as a new one. */
    hasEditHeading: false,
  },
  '6.2': { listTypes: { first: 'Book', search: 'book', category: 'book' }, addGroup: ['Gruppe', 'Group'] },
  '6.3': { book: ['Artikel hinzufügen', 'Add Item'], group: ['Gruppe', 'Group'] },
  '6.5': { checksEditRight: true, hasFreeLines: true, hasAfterSaveHooks: true },
  '6.6': { listTypes: { first: 'Book', search: 'Book', category: 'Book' }, hasSalesCatalogue: true },
  '6.7': { hasTerms: true, lineBelongsToGroup: true, marksQuantity: true, hasEditHeading: true },
});
