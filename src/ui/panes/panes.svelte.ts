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

  get top(): OpenPane | undefined {
    return this.#open.at(-1);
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
    const { top } = this;
    for (const { element } of this.#open) element.inert = element !== top?.element;
    for (const part of document.querySelectorAll<HTMLElement>('main, header, nav')) {
      const staysInReach = top?.element.contains(part) || (layout.isSmall && !part.matches('main'));
      part.inert = top !== undefined && !staysInReach;
    }

    const page = document.documentElement;
    const { style } = page;
    // The room of a scroll bar stays, so that the page does not move sideways.
    if (this.top && !style.overflow) style.scrollbarGutter = innerWidth > page.clientWidth ? 'stable' : '';
    style.overflow = this.top ? 'hidden' : '';
    if (!this.top) style.scrollbarGutter = '';
  }
}

export const panes = new Panes();
