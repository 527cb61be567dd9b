import { texts } from '../../core/language/texts';
import { RequestFailure } from '../../core/server/requests';

const labels = texts({
  takenOut: [
    '„{0}“ passt nicht zur neuen Auswahl und wurde entfernt.',
    '“{0}” does not fit the new choice and has been removed.',
    '« {0} » ne convient pas au nouveau choix et a été retiré.',
  ],
});

/**
 * Says that the answer to one choice has taken another one out of the form. A save that has waited for the answer ends
 * with it as with a refusal, since nobody has seen that yet.
 */
export function takenOut(caption: string): RequestFailure {
  const Message = labels.takenOut.replace('{0}', () => caption);
  return new RequestFailure(200, 'OK', { Success: false, Message });
}
