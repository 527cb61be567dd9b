import { App } from '../core/app.svelte';
import { e_LoadTyp, e_Table } from '../core/enumerations';
import { NothingToShow, router, type Route } from '../core/routing/router.svelte';
import { getLngText } from '../core/language/texts';
import { labels } from './labels';
import type { JobId } from './records';

/** The three kinds of work, each with the route of its pick list and that of its session. */
export const kinds = {
  loadJob: {
    LoadTyp: e_LoadTyp.LoadJob,
    title: 'LabelJobLoad',
    table: e_Table.TableJob,
    unload: 0,
    pickList: 'index.loadjob',
    session: 'index.loadidjob',
  },
  unloadJob: {
    LoadTyp: e_LoadTyp.UnloadJob,
    title: 'LabelJobUnload',
    table: e_Table.TableJob,
    unload: 1,
    pickList: 'index.unloadjob',
    session: 'index.unloadidjob',
  },
  unloadProject: {
    LoadTyp: e_LoadTyp.UnloadProject,
    title: 'LabelProjectUnload',
    table: e_Table.TableProject,
    unload: 1,
    pickList: 'index.unloadproject',
    session: 'index.unloadidproject',
  },
} as const;

export type Kind = (typeof kinds)[keyof typeof kinds];

export function kindOf(route: Route | undefined): Kind {
  const isOfRoute = ({ pickList, session }: Kind) => route?.name === pickList || route?.name === session;
  return Object.values(kinds).find(isOfRoute) ?? kinds.loadJob;
}

/** The title by the present route, since each of these controllers serves all three kinds. */
export const titleOfRoute = {
  get title(): string {
    return labels[kindOf(router.current?.route).title];
  },
};

export const pathOfSession = (kind: Kind, id: JobId): string => router.pathOf(kind.session, id);

/** In a browser these screens have no entry in the menu, so anybody may come by a link. */
export function checkRightToLoad(): void {
  if (App.GlobalWebSettings?.AllowLoadUnload) return;
  throw new NothingToShow(
    getLngText(
      'Zum Laden und Entladen fehlt Ihnen das Recht.',
      'You do not have the right to load and unload.',
      "Vous n'avez pas le droit de charger et de décharger.",
    ),
  );
}
