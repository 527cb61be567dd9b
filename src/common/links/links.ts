import { e_Table } from '../../core/enumerations';
import { getDataWait } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { byVersion } from '../../core/versions';

/** What the links to jobs and devices need beside the object's own id. */
interface LinkExtras {
  IdProject?: number | null;
  IdStockType?: number | null;
}

type Id = number | string;
type LinkOf = (id: Id, extras: LinkExtras) => string | null;

/** The screen of an object, by its table id. */
const links = byVersion<Partial<Record<number, LinkOf>>>({
  '6.0': {
    [e_Table.TableAddress]: (id) => `#/adress/${id}`,
    [e_Table.TableItem]: (id) => `#/items/${id}`,
    [e_Table.TableProject]: (id) => `#/project/${id}`,
    [e_Table.TableJob]: (id, { IdProject }) =>
      IdProject == null ? null : `#/project/${IdProject}/job/${id}`,
    [e_Table.TableDevice]: (id, { IdStockType }) =>
      IdStockType == null ? null : `#/items/${IdStockType}/device/${id}`,
  },
  '6.2': { [e_Table.TableAddress]: (id) => `#/address/${id}` },
  '6.6': { [e_Table.TableWorkflowTrigger]: (id) => `#/dashboard/workflowtrigger/${id}` },
  '6.7': { [e_Table.TableActivity]: (id) => `#/activity/${id}` },
});

/** The link to the screen that shows an object; null where there is none. */
export function buildRedirectLinkByTableId(
  table: number | null | undefined,
  id: Id | null | undefined,
  extras?: LinkExtras | null,
): string | null {
  if (table == null || id == null) return null;
  return links[table]?.(id, extras ?? {}) ?? null;
}

/** A job's details name its project, and a device's its stock type. */
interface LookedUp {
  Project?: LinkExtras | null;
  StockType?: LinkExtras | null;
}

async function lookUpExtras(table: number, id: number, signal?: AbortSignal) {
  const ask = (path: string) => getDataWait<LookedUp | null>(path, undefined, signal);
  if (table === e_Table.TableJob) return (await ask(`Jobs/Details/${id}`))?.Project;
  if (table === e_Table.TableDevice) return (await ask(`Devices/Details/${id}`))?.StockType;
  return undefined;
}

/** The link to an object's screen by its id alone. Throws where the lookup of a job or a device fails. */
export async function lookUpLinkByTableId(
  table: number,
  id: number,
  signal?: AbortSignal,
): Promise<string | null> {
  return buildRedirectLinkByTableId(table, id, await lookUpExtras(table, id, signal));
}

let lookUp: AbortController | undefined;

/**
 * Leads to the screen of an object by its id alone, or to a place `below` it, such as a job's `/items`. A job's project
 * and a device's stock type are looked up first; when that fails it throws, and leads nowhere. If the user has gone
 * elsewhere or chosen another object meanwhile, nothing happens.
 */
export async function openObjectByTableId(
  table: number | null | undefined,
  id: number | null | undefined,
  below = '',
): Promise<void> {
  if (table == null || id == null) return;
  lookUp?.abort();
  const mine = (lookUp = new AbortController());
  const start = router.location;
  router.current?.signal.addEventListener('abort', () => mine.abort(), { signal: mine.signal });
  const link = await lookUpLinkByTableId(table, id, mine.signal);
  if (link && !mine.signal.aborted && router.location === start) router.go(link.slice(1) + below);
}
