import { App } from '../core/app.svelte';
import { byVersion } from '../core/versions';
import { isInDesktopHost } from '../platform/desktopHost';

const rules = byVersion({
  '6.0': { desktopHostHasMenu: true, hasSidePanelButton: true },
  '6.2': { desktopHostHasMenu: false, hasSidePanelButton: false },
});

const { pageKind } = App;
/** Pages on walls and inside other programs say neither who is signed in nor where they are. */
const hasTitle = pageKind === 'main' || pageKind === 'terminal';

/** What the running page shows around its screens. */
export const frame = {
  hasTitle,
  /** The other kinds of page have one screen, and nowhere to go from there. */
  hasMenu: pageKind === 'main' && (rules.desktopHostHasMenu || !isInDesktopHost),
  hasSignOut: hasTitle && App.TCAModeClientType !== 'TCADashboard',
  hasClock: pageKind === 'terminal' && App.TCAModeClientType === 'TCATerminal',
  /** The screens of later versions have the button themselves. */
  hasSidePanelButton: rules.hasSidePanelButton,
};
