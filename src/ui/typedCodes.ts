/**
 * What a device types: a scanner, or the reader of a terminal's cards. Whoever holds it looks neither at the screen nor
 * at the focus. So a code counts wherever it is typed, whole or not at all, and the Enter at its end presses nothing.
 */
import { longestPauseInCode, textInputs } from '../core/scannedEnter';
import { panes } from './panes/panes.svelte';

interface CodeReader {
  /** Without it nobody is waiting for codes, and what they are typed into goes on as if there were none. */
  onscan?: (code: string) => void;
  /** Whatever is typed there is a code, also by hand. */
  field?: HTMLInputElement;
  /** The open pane belongs to the reader's screen. The keys of any other pane are its own. */
  listensUnderPane?: () => boolean;
}

/** What is typed without a longer pause. Only its end shows whether it was a code. */
interface Run {
  signs: string;
  place: EventTarget | null;
  /** Only of an input that is there for other texts. */
  textBefore: string | undefined;
  beganAt: number;
  endedAt: number;
}

// In milliseconds.
/** Most scanners need less for each sign, a hand needs more. */
const timeForSign = 60;
/** No scanner is slower, with its pauses. */
const longestTimeForSign = 95;
/** Hours and quantities, as a hand enters them. */
const amount = /^\s*[-+]?\d{0,6}([.,]\d*)?\s*$/;

/** The latest one reads. */
const readers: CodeReader[] = [];
let run: Run | undefined;

const fieldAt = (place: unknown) => readers.find(({ field }) => field === place)?.field;

/** Reads until the returned function is called. A code that is cut in two by that goes on with the next reader. */
export function readTypedCodes(reader: CodeReader): () => void {
  readers.push(reader);
  addEventListener('keydown', catchKey, { capture: true });
  return () => void readers.splice(readers.indexOf(reader), 1);
}

const isTextInput = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.matches(textInputs);

function moveFocus(field: HTMLElement | undefined): void {
  if (field) field.focus({ preventScroll: true });
  else if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

function catchKey(event: KeyboardEvent): void {
  const reader = readers.at(-1);
  if (!reader || event.isComposing || (panes.top && !reader.listensUnderPane?.())) return;
  const { key, target, timeStamp } = event;
  // A hand goes on to its next field.
  if (key === 'Tab') run = undefined;
  const isShortcut = event.metaKey || (event.ctrlKey && !event.altKey);
  if (key !== 'Enter' && (key.length > 1 || isShortcut)) return;
  // There, Enter presses nothing anyway.
  if (target instanceof Element && target.matches('textarea, [contenteditable]')) return;

  if (run && timeStamp - run.endedAt > longestPauseInCode) run = undefined;
  if (run) run.endedAt = timeStamp;
  const code = key === 'Enter' ? endCode(target) : addSign(event, reader);
  if (code === undefined) return;
  event.preventDefault();
  event.stopPropagation();
  if (!code) return;
  // Some devices send a second Enter.
  if (!isTextInput(target)) moveFocus(reader.field);
  reader.onscan?.(code);
}

/** An empty text if the sign is kept from where it is typed. */
function addSign({ key, target, timeStamp }: KeyboardEvent, { field, onscan }: CodeReader): '' | undefined {
  // What has begun in the field goes on there, whatever is pressed meanwhile.
  const hasLeftField = field && run?.place === field && target !== field;
  const input = isTextInput(target) && !hasLeftField ? target : undefined;
  // By itself, a space presses the button that has the focus.
  if (!input && !run && key === ' ') return undefined;
  // Whoever types on a list looks for an entry: no part of a code, that would wait in the field for the next one.
  const ownPlace = input ?? (target instanceof HTMLSelectElement && !hasLeftField ? target : undefined);
  if (!ownPlace && field) {
    field.value = (run ? field.value : '') + key;
    // There, the browser types the rest, and a hand sees what it types.
    moveFocus(field);
  }
  const place = ownPlace ?? field ?? target;
  const textBefore = fieldAt(input) ? undefined : input?.value;
  run ??= { signs: '', place, textBefore, beganAt: timeStamp, endedAt: timeStamp };
  run.signs += key;
  // Where nobody scans, the letters are for finding an entry in a list.
  return input || (!onscan && key !== ' ') ? undefined : '';
}

/** The code that ends here; nothing if a hand has pressed Enter. */
function endCode(target: EventTarget | null): string | undefined {
  const ended = run;
  run = undefined;
  const field = fieldAt(target) ?? fieldAt(ended?.place);
  const strayCode = ended && ended.place !== field && isOfDevice(ended) ? ended : undefined;
  const code = strayCode?.signs ?? field?.value;
  if (field) field.value = '';
  if (strayCode?.textBefore !== undefined) {
    const input = strayCode.place as HTMLInputElement;
    const wasSelected = input.value === strayCode.signs;
    input.value = strayCode.textBefore;
    input.dispatchEvent(new InputEvent('input', { bubbles: true }));
    // So that a hand still replaces it.
    if (wasSelected) input.select();
  }
  return code;
}

function isOfDevice({ signs, place, textBefore, beganAt, endedAt }: Run): boolean {
  if (signs.length < 2) return false;
  if (textBefore === undefined) return true;
  const pace = (endedAt - beganAt) / signs.length;
  // So short a text is a hand's amount, however fast it was typed.
  if (signs.length > 3 && pace <= timeForSign) return true;
  // Slow scanners are as fast as practised hands, which enter only amounts there.
  const { inputMode, value } = place as HTMLInputElement;
  return pace <= longestTimeForSign && /numeric|decimal/.test(inputMode) && !amount.test(value);
}
