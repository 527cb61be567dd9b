import { layout } from '../../core/layout.svelte';

export class OpenPane {
  /** Kept here, and not read from the pane: its owner's record may be gone while the title bar still shows it. */
  title = $state('');

  constructor(
    readonly element: HTMLElement,
    readonly close: () => void,
  ) {}
}

/** The open panes, the topmost last. */
class Panes {
  #open = $state.raw<OpenPane[]>([]);
  #held: HTMLElement[] = [];

  get top(): OpenPane | undefined {
    return this.#open.at(-1);
  }

  closeTop(): void {
    this.top?.close();
  }

  add(pane: OpenPane): void {
    // The pane is moved to the body, where no scrolling box or stacking context of the screen can cut it off.
    document.body.append(pane.element);
    this.#open = [...this.#open, pane];
    this.holdFocus();
  }

  remove(pane: OpenPane): void {
    pane.element.remove();
    this.#open = this.#open.filter((other) => other !== pane);
    this.holdFocus();
  }

  /**
   * Keeps keyboard, pointer and screen reader out of everything below the topmost pane. In the small layout
   * the title bar stays in reach, because its back button closes the pane.
   */
  holdFocus(): void {
    // Only what was made inert here is released: a closed side menu is inert for a reason of its own.
    for (const element of this.#held) element.inert = false;
    const below = this.#open.slice(0, -1).map(({ element }) => element);
    if (this.top)
      below.push(...document.querySelectorAll<HTMLElement>(layout.isSmall ? 'main' : 'main, header, nav'));
    this.#held = below.filter((element) => !element.inert && !this.top?.element.contains(element));
    for (const element of this.#held) element.inert = true;

    const page = document.documentElement;
    const { style } = page;
    // The room of a scroll bar stays, so that the page does not move sideways.
    if (this.top && !style.overflow) style.scrollbarGutter = innerWidth > page.clientWidth ? 'stable' : '';
    style.overflow = this.top ? 'hidden' : '';
    if (!this.top) style.scrollbarGutter = '';
  }
}

export const panes = new Panes();
