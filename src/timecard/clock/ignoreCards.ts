import { App } from '../../core/app.svelte';
import { readTypedCodes } from '../../ui';

/** People forget to sign out at a terminal. The card of whoever comes next must not end up in the form that they have left open. */
export const ignoreCards = () =>
  App.isTCAHtml || App.isTerminalLogin ? readTypedCodes({ listensUnderPane: () => true }) : undefined;
