import { RequestFailure } from '../../core/server/requests';
import { ItemAvailability, loadAttachments, mayAskAvailability, type ItemAttachments } from '../../items';
import type { JobDetails } from '../records';
import type { GroupChoice, LineItemDetails } from './records';
import { loadGroups, loadLine } from './requests';
import { rules } from './rules';

/** All that the pane of an item line opens with. */
export interface OpenedLine {
  line: LineItemDetails;
  groups: GroupChoice[];
  attachments: ItemAttachments;
  availability: ItemAvailability;
}

/** The availability for the job's period and site. `item` is a promise, so that both can be asked for at once. */
async function loadAvailability(
  { DayTimeOut, DayTimeIn, Stock }: JobDetails,
  IdStockType: number,
  item: Promise<LineItemDetails['StockType']>,
  signal: AbortSignal,
): Promise<ItemAvailability> {
  const span = { startdate: DayTimeOut, enddate: DayTimeIn, stock: Stock?.IdStock };
  const availability = new ItemAvailability(IdStockType, () => span, signal);
  if (await mayAskAvailability(item)) await availability.loadOrThrow();
  return availability;
}

export async function openNewLine(job: JobDetails, idst: number, signal: AbortSignal): Promise<OpenedLine> {
  const name = { idst, idjob: job.IdJob };
  const choices = loadGroups(name, signal);
  const details = rules.lineBelongsToGroup
    ? choices.then(([first]) => loadLine({ ...name, idst2jg: first?.Id ?? 0 }, signal))
    : loadLine(name, signal);
  const [line, groups, attachments, availability] = await Promise.all([
    details,
    choices,
    loadAttachments(idst, signal),
    loadAvailability(
      job,
      idst,
      details.then(({ StockType }) => StockType),
      signal,
    ),
  ]);
  return { line, groups, attachments, availability };
}

export async function openBookedLine(job: JobDetails, id: number, signal: AbortSignal): Promise<OpenedLine> {
  const line = await loadLine(id, signal);
  const IdStockType = line.IdStockType ?? 0;
  const [groups, attachments, availability] = await Promise.all([
    rules.lineBelongsToGroup ? lookUpGroup(id, line, signal) : loadGroups(id, signal),
    loadAttachments(IdStockType, signal),
    loadAvailability(job, IdStockType, Promise.resolve(line.StockType), signal),
  ]);
  return { line, groups, attachments, availability };
}

/**
 * The groups are needed only for the name of the line's own. The line can be edited without it, so a failure is
 * ignored.
 */
async function lookUpGroup(id: number, line: LineItemDetails, signal: AbortSignal): Promise<GroupChoice[]> {
  try {
    return line.Group == null ? await loadGroups(id, signal) : [];
  } catch (failure) {
    if (failure instanceof RequestFailure) return [];
    throw failure;
  }
}
