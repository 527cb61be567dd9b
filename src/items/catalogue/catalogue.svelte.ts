import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { UserFilter } from '../../common/answers/userFilter.svelte';
import { e_Table } from '../../core/enumerations';
import { layout } from '../../core/layout.svelte';
import { getData, getDataWait } from '../../core/server/requests';
import type { Screen } from '../../core/routing/router.svelte';
import { panes } from '../../ui';
import { ItemTree, type TreeAnswer } from './itemTree.svelte';
import type { CategoryIds } from './tree';

/** What the server is asked for when the screen opens, in a search, and for one category. */
export interface ListTypes {
  first: string;
  search: string;
  category: string;
}

interface CatalogueOptions {
  listTypes: ListTypes;
  /** A pick books the item, and each one shows that. */
  adds?: boolean;
  /** Closes the panel too, when what it shows is there. */
  onpick: (IdStockType: number) => unknown;
}

/** The items to choose from during one visit: search, saved filter and tree. `ItemSidePanel` shows it. */
export class ItemCatalogue {
  itemsSearchValue = $state('');
  /** In the small layout. */
  isPanelOpen = $state(false);
  readonly filter = new UserFilter(e_Table.TableItem, this);
  readonly list: NewestAnswer<ItemTree>;
  readonly #visit: AbortSignal;

  /** The catalogue with its first tree; throws where that can't be loaded. */
  static async load(options: CatalogueOptions, visit: AbortSignal): Promise<ItemCatalogue> {
    const catalogue = new ItemCatalogue(options, visit);
    const { filter } = catalogue;
    const filters = filter.load(visit);
    // The tree has to wait for the filters only if one was chosen on an earlier visit.
    if (filter.storedUserFilter > 0) await filters;
    const query = { type: options.listTypes.first, style: 'Tree', IdUserFilter: filter.IdUserFilter };
    const [rows] = await Promise.all([getData<TreeAnswer>('Items/List/', query, visit), filters]);
    catalogue.list.answer = catalogue.treeOf(rows);
    return catalogue;
  }

  private constructor(
    readonly options: CatalogueOptions,
    visit: AbortSignal,
  ) {
    this.#visit = visit;
    this.list = new NewestAnswer((signal) => this.#search(signal), visit);
  }

  /** Tells the title bar about the panel. While a pane covers the screen, there is none to open. */
  get sidePanel(): Screen['sidePanel'] {
    if (!layout.isSmall || panes.top) return undefined;
    return { isOpen: this.isPanelOpen, toggle: () => (this.isPanelOpen = !this.isPanelOpen) };
  }

  treeOf(rows: TreeAnswer): ItemTree {
    return new ItemTree(rows ?? [], (category) => this.#itemsOf(category));
  }

  async #search(signal: AbortSignal): Promise<ItemTree> {
    const query = {
      searchtext: this.itemsSearchValue,
      style: 'Tree',
      type: this.options.listTypes.search,
      IdUserFilter: this.filter.IdUserFilter,
    };
    return this.treeOf(await getDataWait('items/list', query, signal));
  }

  #itemsOf(category: CategoryIds): NewestAnswer<TreeAnswer> {
    return new NewestAnswer((signal) => {
      const query = {
        searchtext: this.itemsSearchValue,
        type: this.options.listTypes.category,
        style: 'Tree',
        ...category,
        IdUserFilter: this.filter.IdUserFilter,
      };
      return getDataWait('Items/List/', query, signal);
    }, this.#visit);
  }
}
