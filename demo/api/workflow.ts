/*
 * Puts questions to users and carries out what their answers lead to. Other code raises a question
 * by adding a message; the client fetches the next open one, shows it and posts the answer to
 * Process. There the optional take of the message decides what follows: a string refuses the
 * answer and leaves the question open, a message becomes the next question, and undefined ends the
 * matter. Only after take has accepted is the message marked as answered.
 */
import type {
  WorkflowMessageAnswer,
  WorkflowMessageFormData,
  WorkflowProcessResponse,
} from '../../src/workflow/records';
import { found, type Feature } from '../feature';
import type { Data } from '../data';
import { activityTypes, taskTypes, type Activity } from '../data/activities';
import type { Message } from '../data/messages';
import { day } from '../dates';
import { say, translate } from '../texts';
import type { User } from '../users';

/** Raises a question of yes or no for the user who has just saved something, perhaps about one object. */
export function askUser(
  data: Data,
  { IdUser }: User,
  content: Pick<Message['content'], 'Question' | 'IdTableReference' | 'IdObjectReference'>,
): void {
  // IsClientSide has to be true, or GetNext would pass the message over.
  const kind = { IdWorkflowTriggerType: 1, DialogType: 'yesno', IsClientSide: true } as const;
  // The message has no take, so an answer merely closes it.
  data.messages.add({ IdUser, isAnswered: false, content: { ...kind, ...content } });
}

/** Whoever has finished an activity is asked for the next step, and then what it is. */
export function askForNextStep(data: Data, done: Activity, { IdUser }: User): void {
  const toUser = { IdUser, isAnswered: false };
  const about = { IdTableReference: done.IdRefType, IdObjectReference: done.IdRefObject };
  data.messages.add({
    ...toUser,
    content: {
      IdWorkflowTriggerType: 1,
      DialogType: 'yesno',
      IsClientSide: true,
      Question: say(
        `„${done.Caption}“ ist erledigt.\nGibt es einen nächsten Schritt?`,
        `“${done.Caption}” is done.\nIs there a next step?`,
        `« ${done.Caption} » est fait.\nY a-t-il une prochaine étape ?`,
      ),
      ...about,
    },
    // The follow-up is both stored and returned: Process needs it to tell the client its id. After
    // a no, nothing is added.
    take: (isYes) => (isYes ? data.messages.add({ ...toUser, ...nextStep(data, done) }) : undefined),
  });
}

/**
 * These three serve twice, as names of the parameters and as keys of the values in take. Process
 * translates them only to match what the client sent, so take must look up the untranslated
 * constants.
 */
const task = say('Aufgabe', 'Task', 'Tâche');
const type = say('Aufgabentyp', 'Task type', 'Type de tâche');
const due = say('Fällig', 'Due', 'Échéance');

/**
 * Builds the second question. Its combobox packs ids and captions in turn into one string divided
 * by bars, and take expects the chosen id back.
 */
function nextStep(data: Data, done: Activity): Pick<Message, 'content' | 'take'> {
  return {
    content: {
      IdWorkflowTriggerType: 1,
      DialogType: 'okcancel',
      IsClientSide: true,
      Question: say(
        'Was ist als Nächstes zu tun?',
        'What is to be done next?',
        'Que faut-il faire ensuite ?',
      ),
      Parameters: [
        { Name: task, Type: 'textbox', Value: '' },
        {
          Name: type,
          Type: 'combobox',
          Value: taskTypes.map(({ IdTaskType, Caption }) => `${IdTaskType}|${Caption}`).join('|'),
        },
        { Name: due, Type: 'datetimepicker', Value: day(1, '9:00') },
      ],
    },
    take(isYes, values) {
      if (!isYes) return undefined;
      const Caption = String(values[task] ?? '');
      // Returning text keeps the question open, so the user can fill in the task and answer again.
      if (!Caption) return say('Bitte die Aufgabe eingeben.', 'Enter the task.', 'Saisissez la tâche.');
      const when = String(values[due]);
      const IdTaskType = Number(values[type]);
      // The finished activity is spread first, so the new one inherits its user and references
      // while the fields below replace the rest. The lookups by position rely on ids that count
      // from 1: type 4 stands at index 3, task type 2 at index 1.
      data.activities.add({
        ...done,
        Caption,
        IdActivityType: 4,
        ActivityType: activityTypes[3]?.Caption ?? '',
        IdTaskType,
        TaskType: taskTypes[IdTaskType - 1]?.Caption,
        StartDate: when,
        EndDate: when,
        Body: '',
        Finalized: false,
      });
      return undefined;
    },
  };
}

/**
 * A message with user 0 is meant for everybody.
 */
export const isFor = (message: Message, { IdUser }: User) =>
  message.IdUser === 0 || message.IdUser === IdUser;

/** The messages that workflows have for the signed-in user. */
export const workflow: Feature = ({ get, post, data }) => {
  // Hands the isFor test to the lookup, so that reading and answering by id are bound to the same
  // rule as GetNext.
  const own = (id: number, user: User) => found(data.messages.get(id), (message) => isFor(message, user));
  // Picks out what the client needs; the user, the state and the take function stay on the server.
  const formDataOf = ({ IdWorkflowInstanceTrigger, content }: Message): WorkflowMessageFormData => ({
    IdWorkflowInstanceTrigger,
    ...content,
  });

  get(
    'WorkflowMessages/GetNext',
    ({ user }) => {
      // The first open message in the order of the table wins, and null tells the client that none
      // is waiting.
      const next = [...data.messages.values()].find(
        (message) => !message.isAnswered && isFor(message, user) && message.content.IsClientSide,
      );
      return next ? formDataOf(next) : null;
    },
    'user',
    '6.7',
  );

  get(
    'WorkflowMessages/GetFormData/:id',
    ({ id, user }) => {
      const message = own(id, user);
      // The status 205 must not carry a body, hence the null.
      return message.isAnswered ? new Response(null, { status: 205 }) : formDataOf(message);
    },
    'user',
    '6.3',
  );

  post<WorkflowMessageAnswer>(
    'WorkflowMessages/Process',
    ({ body, user, refuse }) => {
      const message = own(body.IdWorkflowInstanceTrigger, user);
      // Can happen with a message for everybody, or when one user has two windows open.
      if (message.isAnswered) {
        return refuse(
          say(
            'Das hat schon jemand beantwortet.',
            'Somebody has already answered this.',
            'Quelqu’un a déjà répondu.',
          ),
        );
      }
      const valueOf = (name: string) => body.Parameters.find(({ Name }) => Name === name)?.Value;
      // The client sends back the names in the user's language, so each is translated for the
      // search and its value filed under the original name. A message without parameters gives an
      // empty object.
      const values = message.content.Parameters?.map(({ Name }) => [Name, valueOf(translate(Name, user))]);
      const next = message.take?.(body.Result, Object.fromEntries(values ?? []));
      // Has to come before the message is marked, or a refused answer would close the question.
      if (typeof next === 'string') return refuse(next);
      message.isAnswered = true;
      // A next id of 0 means that no question follows.
      const answer: WorkflowProcessResponse = {
        Success: true,
        Message: null,
        IdWorkflowInstanceTriggerNext: next?.IdWorkflowInstanceTrigger ?? 0,
      };
      return answer;
    },
    'user',
    '6.3',
  );
};
