/** The server's menu for a row of a view, as far as anybody here can carry it out. */
import { supportedContextMenuCommands, zvOnlysupportedContextMenuCommands } from '../../core/enumerations';
import { getDataWait } from '../../core/server/requests';
import { e_MenuType, type GenericMenuNode } from '../menuTree.svelte';
import type { ViewParameters } from './records';

/** Where an object opens from the layout-view page. */
export type Target = 'Zelvano' | 'webapp';

const targetCaptions: Record<Target, string> = { Zelvano: 'Zelvano', webapp: 'WebApp' };

/** One button for each target, whose name is the target behind the prefix. */
export const targetEntries = (targets: readonly Target[], prefix = ''): Record<string, GenericMenuNode> =>
  Object.fromEntries(
    targets.map((target) => [
      target,
      { Name: prefix + target, Text: targetCaptions[target], eType: e_MenuType.Button },
    ]),
  );

/** Who can carry out a command. */
export function targetsOf(command: string): Target[] {
  if (supportedContextMenuCommands.includes(command)) return ['Zelvano', 'webapp'];
  return zvOnlysupportedContextMenuCommands.includes(command) ? ['Zelvano'] : [];
}

/** Keeps the commands that this client knows. With `withTargets` each offers where it is carried out. */
export function DoFilterContextMenuChilds(root: GenericMenuNode, withTargets: boolean): GenericMenuNode {
  const kept: Record<string, GenericMenuNode> = {};
  for (const [key, entry] of Object.entries(root.Childs ?? {})) {
    const targets = targetsOf(key);
    if (!entry || targets.length === 0) continue;
    if (withTargets) kept[key] = { ...entry, Childs: targetEntries(targets, `${entry.Name};`) };
    else if (targets.includes('webapp')) kept[key] = entry;
  }
  return { ...root, Childs: kept };
}

/** Undefined where there is nothing to offer. */
export async function loadRowMenu(
  { Layout, ViewName, SubDash, inclCnxExtCalls }: ViewParameters,
  RowData: object,
  signal: AbortSignal,
): Promise<GenericMenuNode | undefined> {
  const query = { Layout, ViewName, SubDash, RowData };
  const answer = await getDataWait<GenericMenuNode | null>('Views/ContextMenu', query, signal);
  const menu = DoFilterContextMenuChilds(answer ?? {}, inclCnxExtCalls === true);
  return Object.keys(menu.Childs ?? {}).length > 0 ? menu : undefined;
}

/** What the name of a chosen entry says. */
export function readCommand(name: string): { command: string; target: Target } {
  const [command = '', target] = name.split(';');
  return { command, target: target === 'webapp' ? 'webapp' : 'Zelvano' };
}
