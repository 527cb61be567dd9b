/** What item lines and free lines ask and send alike. */
import { existing } from '../../common/answers/existing';
import type { SaveResponse } from '../../core/records';
import { getDataWait, RequestFailure, saveData } from '../../core/server/requests';
import type { Query } from '../../core/server/transport';
import type { GroupChoice, LineItemDetails, LineItemFormData } from './records';
import { rules } from './rules';

/** A line is named by its id; one that is not booked yet by its job and perhaps its item. */
type LineName = number | Query;

function ask<Answer>(path: string, line: LineName, signal: AbortSignal): Promise<Answer | null> {
  return typeof line === 'object' ? getDataWait(path, line, signal) : getDataWait(path + line, {}, signal);
}

export async function loadLine(line: LineName, signal: AbortSignal): Promise<LineItemDetails> {
  return existing(await ask<LineItemDetails>('Items/LineItemDetails/', line, signal));
}

export async function loadGroups(line: LineName, signal: AbortSignal): Promise<GroupChoice[]> {
  return (await ask<LineItemFormData>('Items/GetLineItemFormData/', line, signal))?.GroupSelection ?? [];
}

/** Shows the answer of a save to a customizing script. Unless the script returns true, the editor does nothing more. */
export type AfterSave = (answer: SaveResponse) => unknown;

/**
 * Saves, and shows the answer to the customizing script, even if it is a refusal. `onaccepted` is called before that,
 * since what the server has accepted counts whatever the script says. Returns whether the editor goes on.
 */
export async function saveAndAskScript(
  path: string,
  body: unknown,
  afterSave: AfterSave,
  onaccepted: (answer: SaveResponse) => void,
): Promise<boolean> {
  const goesOn = (answer: SaveResponse) => !rules.hasAfterSaveHooks || Boolean(afterSave(answer));
  try {
    const answer = await saveData(path, body);
    onaccepted(answer);
    return goesOn(answer);
  } catch (failure) {
    if (failure instanceof RequestFailure && failure.answer && !goesOn(failure.answer)) return false;
    throw failure;
  }
}
