/**
 * What the user has begun and the server has not answered yet. It outlasts the screen: the next one, or the same one when
 * it is entered again, still gets the records from before.
 */
import { LoggedOut } from '../server/transport';
import { ofSession } from './loginData';

/** What several screens change and show. */
type Subject = 'clocking' | 'loading';

class Steps extends Map<Subject, Promise<unknown>> {}

export function noteStep<Answer>(subject: Subject, step: Promise<Answer>): Promise<Answer> {
  const steps = ofSession(Steps);
  const all = Promise.allSettled([steps.get(subject), step]).then(() => step);
  steps.set(subject, all);
  const end = () => steps.get(subject) === all && steps.delete(subject);
  all.then(end, end);
  return step;
}

/** Ends with the last of them. Nothing where the server has answered all. */
export const stepsUnderWay = (subject: Subject): Promise<unknown> | undefined =>
  ofSession(Steps).get(subject);

/**
 * For a screen that is entered: loads it again once the steps are answered that are under way now, or were so `earlier`,
 * as it asked for its records. Ends when it shows what they have done; after a failure at once, since the line may be
 * down. Gives nothing where there are none.
 */
export function reloadAfterSteps(
  subject: Subject,
  reload: () => unknown,
  earlier?: Promise<unknown>,
): Promise<unknown> | undefined {
  return (stepsUnderWay(subject) ?? earlier)?.then(reload, (failure: unknown) => {
    if (!(failure instanceof LoggedOut)) void reload();
  });
}
