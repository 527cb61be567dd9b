/*
 * Turns the parameters of a workflow message into inputs, and the inputs back into what the server
 * reads. inputOf picks the kind of input and its starting value, the form then changes that value
 * in place, and answerOf converts it when the answer is sent. For choices the value is the id of
 * an option, which answerOf has to look up again.
 */
import type { FoundObject } from '../common/answers/autoComplete';
import { atTime, toMinute } from '../common/time/dates';
import { isStringEmpty } from '../common/values';
import { json2date } from '../core/server/wireDates';
import type { WorkflowMessageParameter } from './records';
import { rules } from './rules';

interface WorkflowMessageChoice {
  /** Its place: two choices may have the same value. */
  id: number;
  caption: string;
  value: string;
}

/** What the user enters for one parameter. */
export type ParameterInput =
  | { type: 'textbox'; value: string }
  | { type: 'checkbox'; value: boolean }
  | { type: 'radiobutton' | 'combobox'; options: WorkflowMessageChoice[]; value: number | null }
  | { type: 'objectselection'; table: string | number; value: FoundObject | null }
  | { type: 'numbertextbox'; value: number }
  | { type: 'datepicker' | 'timepicker' | 'datetimepicker'; value: Date };

export function inputOf({ Type, Value }: WorkflowMessageParameter): ParameterInput {
  switch (Type) {
    case 'checkbox':
      return { type: Type, value: Value === 'True' };
    case 'radiobutton':
    case 'combobox': {
      const options = readChoices(Value);
      // The first choice is preselected; an empty list gives null, which matches no option later.
      return { type: Type, options, value: options[0]?.id ?? null };
    }
    case 'numbertextbox':
      // Reads a leading number, so "12.5 kg" gives 12.5; what has none gives NaN and so 0.
      return { type: Type, value: parseFloat(String(Value)) || 0 };
    case 'datepicker':
    case 'timepicker':
    case 'datetimepicker':
      return { type: Type, value: json2date(String(Value)) ?? toMinute(new Date()) };
    case 'textbox':
      return { type: Type, value: String(Value ?? '') };
    default:
      // An unknown type becomes an empty text box and its Value is dropped, as is an object search
      // where the rules lack it.
      return Type === 'objectselection' && rules.searchesObjects
        ? { type: Type, table: Value ?? '', value: null }
        : { type: 'textbox', value: '' };
  }
}

/** From `value|caption|value|caption`. */
function readChoices(list: WorkflowMessageParameter['Value']): WorkflowMessageChoice[] {
  const texts = isStringEmpty(list) ? [] : String(list).split('|');
  // Even places hold values, odd ones captions: `1|Front|1|Yard|3` gives the ids 0, 2 and 4, the
  // last with an empty caption.
  return texts.flatMap((value, id) => (id % 2 ? [] : { id, value, caption: texts[id + 1] ?? '' }));
}

/** As the server reads it; undefined for a parameter that the answer leaves out. */
export function answerOf(input: ParameterInput): unknown {
  switch (input.type) {
    case 'checkbox':
      return input.value ? 'True' : 'False';
    case 'radiobutton': {
      const chosen = chosenOf(input);
      // "0" and text that is no number are left out.
      return Number(chosen) > 0 ? chosen : undefined;
    }
    case 'combobox':
      // Here "0" is sent, being a non-empty string; just an empty or missing value is left out.
      return chosenOf(input) || undefined;
    case 'objectselection':
      return input.value?.id ?? 0;
    case 'datepicker':
      return atTime(input.value, 0, 0);
    case 'timepicker':
      // The day is that of the moment of answering, not the one in the input.
      return atTime(new Date(), input.value.getHours(), input.value.getMinutes());
    default:
      return input.value;
  }
}

const chosenOf = ({ options, value }: { options: WorkflowMessageChoice[]; value: number | null }) =>
  options.find(({ id }) => id === value)?.value;
