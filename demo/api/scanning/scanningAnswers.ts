/** What `Load/Process` answers with. */
import {
  e_GuiMessageOptionAction as Action,
  e_GuiMessageType,
  e_TransactionStatus as Status,
} from '../../../src/core/enumerations';
import type { LoadTransactionResponse } from '../../../src/scanning/records';
import { say } from '../../texts';

/** What an answer has beside, or in place of, the fields of its request. */
export type Verdict = LoadTransactionResponse;

/**
 * One shared object, which callers spread into their answers; changing it in place would change
 * every later answer.
 */
export const done: Verdict = { eTransactionStatus: Status.Ok };

/**
 * The keys must also be names in the `Action` enumeration, because `question` looks up both by the
 * same key.
 */
const captions = {
  Ok: say('OK', 'Ok', 'OK'),
  Cancel: say('Abbrechen', 'Cancel', 'Annuler'),
  Yes: say('Ja', 'Yes', 'Oui'),
  No: say('Nein', 'No', 'Non'),
};

/**
 * The status alone decides the kind of box, and the options appear in the order given.
 */
export function question(status: number, Message: string, ...options: (keyof typeof captions)[]): Verdict {
  const eMessageType = status === Status.Stop ? e_GuiMessageType.Stop : e_GuiMessageType.Question;
  const Options = options.map((option) => ({ Caption: captions[option], Action: Action[option] }));
  return { eTransactionStatus: status, Message: { Message, eMessageType, Options } };
}

export const stop = (message: string): Verdict => question(Status.Stop, message, 'Ok');
