import { App } from '../core/app.svelte';
import { byVersion } from '../core/versions';
import { isInDesktopHost } from '../platform/desktopHost';
import { pageKind } from '../routes';

const rules = byVersion({
  '6.0': { desktopHostHasMenu: true },
  '6.2': { desktopHostHasMenu: false },
});

/** The pages that show one screen to somebody who has nowhere else to go have no menu. */
export const hasMenu = pageKind === 'main' && (rules.desktopHostHasMenu || !isInDesktopHost);

/** The pages that stand inside other programs and on walls tell neither who is signed in nor where they are. */
export const hasTitle = pageKind === 'main' || pageKind === 'terminal';

export const hasSignOut = hasTitle && App.TCAModeClientType !== 'TCADashboard';
