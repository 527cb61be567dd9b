import { App } from '../../core/app.svelte';
import { router } from '../../core/routing/router.svelte';

/** The row, or entry of a calendar, that was tapped last. It is marked until the screen or pane is there that it opens. */
let tapped = $state.raw<unknown>();
/** What that row shows. A form that is made meanwhile is the entry's, and no one that has come by itself. */
export let openingEntry: unknown;

export const isTapped = (row: unknown) => row === tapped;

const pause = () => new Promise((resolve) => setTimeout(resolve, 50));

/** `opened` is what the row's handler gives: a promise of the pane, or nothing. */
export async function markTapped(row: unknown, opened?: unknown, entry = row): Promise<void> {
  tapped = row;
  openingEntry = entry;
  try {
    await opened;
    do await pause();
    while (isTapped(row) && (App.currentOpenConnections > 0 || router.isLoading));
  } finally {
    if (isTapped(row)) tapped = openingEntry = undefined;
  }
}
