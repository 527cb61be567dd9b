import { App } from '../../core/app.svelte';
import { router } from '../../core/routing/router.svelte';

const pause = () => new Promise((resolve) => setTimeout(resolve, 50));

/** Until the screen or pane is there that the tapped row opens. The row stays marked for that long. */
export async function whenShown(): Promise<void> {
  do await pause();
  while (App.currentOpenConnections > 0 || router.isLoading);
}
