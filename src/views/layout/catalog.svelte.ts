import { NewestAnswer } from '../../common/answers/newestAnswer.svelte';
import { Opening } from '../../common/opening.svelte';
import { getDataWait } from '../../core/server/requests';
import type { ViewListItem } from './records';

/** Nothing is sorted: a category that comes again after another one stands there again. */
export function categoriesOf(rows: readonly ViewListItem[]): { caption: string; views: ViewListItem[] }[] {
  const categories: ReturnType<typeof categoriesOf> = [];
  rows.forEach((row, index) => {
    if (row.Category != null && row.Category === rows[index - 1]?.Category)
      categories.at(-1)?.views.push(row);
    else categories.push({ caption: row.Category ?? '', views: [row] });
  });
  return categories;
}

/** One opening of the list of views that can be added to a layout. It shows once the list is there. */
export class ViewCatalog extends Opening {
  readonly list = new NewestAnswer((signal) => this.#ask(signal), this.signal);
  /** The choice, while the layout is getting it. */
  picked = $state.raw<ViewListItem>();
  #searchtext: string | undefined;

  constructor(
    readonly layout: string,
    readonly onpick: (key: string) => unknown,
  ) {
    super();
  }

  #ask(signal: AbortSignal): Promise<ViewListItem[] | null> {
    return getDataWait('Views/List', { layout: this.layout, searchtext: this.#searchtext }, signal);
  }

  /** Throws when the list cannot be had. */
  async open(): Promise<void> {
    this.list.answer = (await this.#ask(this.signal)) ?? [];
  }

  search(text: string): Promise<void> {
    this.#searchtext = text;
    return this.list.load();
  }

  /** The pane stays open until the view has come, since nothing in the layout would tell that it is on its way. */
  async pick(view: ViewListItem): Promise<void> {
    if (this.picked) return;
    this.picked = view;
    try {
      await this.onpick(view.Key);
    } finally {
      this.close();
    }
  }
}
