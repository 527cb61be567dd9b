/*
 * Asks a user for the next step after a finished activity and serves such questions to the client.
 * A message carries its own behaviour: `write` builds the form in the reader's language, and
 * `take` handles the answer. What `take` returns steers the processing: a string refuses the
 * answer, a message becomes the follow-up question, and undefined ends the chain. The messages
 * live in `data.messages`, where `isAnswered` keeps one from being taken twice.
 */
import type {
  WorkflowMessageAnswer,
  WorkflowMessageFormData,
  WorkflowProcessResponse,
} from '../src/workflow/records';
import { found, type Call, type Feature } from './api';
import type { Data } from './data';
import { activityTypes, taskTypes, type Activity } from './data/activities';
import type { Message } from './data/messages';
import { day } from './dates';
import type { User } from './users';

/** Whoever has finished an activity is asked for the next step, and then what it is. */
export function askForNextStep(data: Data, done: Activity, { IdUser }: User): void {
  const toUser = { IdUser, isAnswered: false };
  const about = { IdTableReference: done.IdRefType, IdObjectReference: done.IdRefObject };
  data.messages.add({
    ...toUser,
    write: (say) => ({
      IdWorkflowTriggerType: 1,
      DialogType: 'yesno',
      IsClientSide: true,
      Question: say(
        `„${done.Caption}“ ist erledigt.\nGibt es einen nächsten Schritt?`,
        `“${done.Caption}” is done.\nIs there a next step?`,
        `« ${done.Caption} » est fait.\nY a-t-il une prochaine étape ?`,
      ),
      ...about,
    }),
    // Yes adds the second question and returns it, so that its id reaches the client with the same
    // answer; No returns undefined and adds nothing.
    take: ({ Result }) => (Result ? data.messages.add({ ...toUser, ...nextStep(data, done) }) : undefined),
  });
}

function nextStep(data: Data, done: Activity): Pick<Message, 'write' | 'take'> {
  // The labels are also the keys under which the answers come back, so `write` and `take` must
  // both get them from here. A label that differed would find no value, and the task would count
  // as missing.
  const namesOf = (say: Call['say']) => ({
    task: say('Aufgabe', 'Task', 'Tâche'),
    type: say('Aufgabentyp', 'Task type', 'Type de tâche'),
    due: say('Fällig', 'Due', 'Échéance'),
  });
  return {
    write(say) {
      const { task, type, due } = namesOf(say);
      return {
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
      };
    },
    take({ Result, values }, say) {
      if (!Result) return undefined;
      const { task, type, due } = namesOf(say);
      const Caption = String(values[task] ?? '');
      if (!Caption) return say('Bitte die Aufgabe eingeben.', 'Enter the task.', 'Saisissez la tâche.');
      const when = String(values[due]);
      const IdTaskType = Number(values[type]);
      // The new task starts as a copy of the finished activity and so keeps what that one refers
      // to. Task types are looked up by position: id 2 reads `taskTypes[1]`, so their ids must run
      // from 1 in the order of the list.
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
 * Gives the message itself or undefined, so that somebody else's message looks the same as an
 * unknown one. An `IdUser` of 0 addresses everybody: user 5 gets the messages for 0 and 5, not
 * those for 3.
 */
const isFor =
  ({ IdUser }: User) =>
  (message: Message | undefined) =>
    message && (message.IdUser === 0 || message.IdUser === IdUser) ? message : undefined;

/** The messages that workflows have for the signed-in user. */
export const workflow: Feature = ({ get, post, data }) => {
  const own = ({ id, user }: Pick<Call, 'id' | 'user'>) => found(isFor(user)(data.messages.get(id)));
  const formDataOf = (
    { IdWorkflowInstanceTrigger, write }: Message,
    { say }: Call,
  ): WorkflowMessageFormData => ({
    IdWorkflowInstanceTrigger,
    ...write(say),
  });

  get('WorkflowMessages/GetNext', (call) => {
    const isNext = (message: Message) =>
      !message.isAnswered && isFor(call.user)(message) && message.write(call.say).IsClientSide;
    const next = [...data.messages.values()].find(isNext);
    return next ? formDataOf(next, call) : null;
  });

  get('WorkflowMessages/GetFormData/:id', (call) => {
    const message = own(call);
    return message.isAnswered ? new Response(null, { status: 205 }) : formDataOf(message, call);
  });

  post<WorkflowMessageAnswer>('WorkflowMessages/Process', ({ body, user, say, refuse }) => {
    const message = own({ id: body.IdWorkflowInstanceTrigger, user });
    if (message.isAnswered) {
      return refuse(
        say('Das hat schon jemand beantwortet.', 'Somebody has answered this.', 'Quelqu’un a déjà répondu.'),
      );
    }
    const values = Object.fromEntries(body.Parameters.map(({ Name, Value }) => [Name, Value]));
    const next = message.take?.({ ...body, values }, say);
    if (typeof next === 'string') return refuse(next);
    // Set only after `take` has accepted, so that a refused answer, such as one with an empty
    // task, can be sent again.
    message.isAnswered = true;
    const answer: WorkflowProcessResponse = {
      Success: true,
      Message: null,
      IdWorkflowInstanceTriggerNext: next?.IdWorkflowInstanceTrigger ?? 0,
    };
    return answer;
  });
};
