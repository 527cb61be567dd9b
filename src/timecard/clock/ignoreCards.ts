import { App } from '../../core/app.svelte';
import { readTypedCodes } from '../../ui';

/** People forget to sign out at a terminal. The card of whoever comes next must not press what they have left focused. */
export const ignoreCards = () =>
  App.isTCAHtml || App.isTerminalLogin ? readTypedCodes({ listensUnderPane: () => true }) : undefined;
