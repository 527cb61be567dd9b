/**
 * The codes of a keyboard scanner. It types each one fast, with Enter at its end, and whoever holds it looks neither at
 * the screen nor at the focus. So a code counts wherever it is typed, and its Enter presses nothing.
 */
import { panes } from '../ui';

interface CodeReader {
  onscan: (code: string) => void;
  /** Shows the code while it comes in. Without it, the code gathers out of sight. */
  field?: HTMLInputElement;
  /** The open pane is a part of the scanning. The keys of any other pane are its own. */
  listensUnderPane?: () => boolean;
}

/** What is typed into an input without a pause. Only its end shows whether it was a code. */
interface Run {
  input: HTMLInputElement;
  textBefore: string;
  signs: string;
  beganAt: number;
  lastAt: number;
}

/** Where a text is entered, be it by hand or by a scanner that nobody has aimed. */
export const textInputs = 'input:not([type=checkbox], [type=radio], [type=file])';

// In milliseconds.
const longestPauseInCode = 500;
const pauseBetweenHandAndScanner = 150;
/** A scanner needs less for each sign, a hand more. */
const timeForSign = 60;

/** The latest one reads. */
const readers: CodeReader[] = [];
const outOfSight = { value: '' };
let lastKeyAt = 0;
let run: Run | undefined;

/** Where the signs gather. */
const gathering = () => readers.at(-1)?.field ?? outOfSight;
const isInCode = () => gathering().value !== '' && Date.now() - lastKeyAt < longestPauseInCode;

/** Reads until the returned function is called. A code that is cut in two by that goes on with the next reader. */
export function readTypedCodes(reader: CodeReader): () => void {
  keepCode(() => readers.push(reader));
  addEventListener('keydown', catchKey, { capture: true });
  return () => keepCode(() => readers.splice(readers.indexOf(reader), 1));
}

function keepCode(changeReader: () => unknown): void {
  const before = gathering();
  const begun = isInCode() ? before.value : '';
  changeReader();
  const after = gathering();
  if (after === before) return;
  before.value = '';
  after.value = begun;
}

function catchKey(event: KeyboardEvent): void {
  const reader = readers.at(-1);
  if (!reader || event.isComposing || (panes.top && !reader.listensUnderPane?.())) return;
  const isShortcut = event.metaKey || (event.ctrlKey && !event.altKey);
  if (event.key !== 'Enter' && (event.key.length > 1 || isShortcut)) return;

  const { target } = event;
  const isOtherInput = target instanceof HTMLInputElement && target.matches(textInputs) && !isField(target);
  const code = isOtherInput ? followRun(target, event) : gather(reader, event);
  lastKeyAt = Date.now();
  if (code === undefined) return;
  event.preventDefault();
  event.stopPropagation();
  if (code) reader.onscan(code);
}

const isField = (input: HTMLInputElement) => readers.some(({ field }) => field === input);

/** The code that this key ends; an empty text while it is coming in; nothing if the key is not for us. */
function gather({ field }: CodeReader, { key, target }: KeyboardEvent): string | undefined {
  const place = gathering();
  if (key === 'Enter') {
    if (target !== field && !isInCode()) return undefined;
    const code = place.value;
    place.value = '';
    return code;
  }
  // The browser types into the field by itself. Elsewhere a space presses the button that has the focus.
  if (target === field || (key === ' ' && !isInCode())) return undefined;
  place.value = (isInCode() ? place.value : '') + key;
  field?.focus({ preventScroll: true });
  return '';
}

/** The code that ends in this input, which gets back the text from before it. */
function followRun(input: HTMLInputElement, { key, timeStamp }: KeyboardEvent): string | undefined {
  if (key !== 'Enter') {
    if (run?.input !== input || timeStamp - run.lastAt > pauseBetweenHandAndScanner) {
      run = { input, textBefore: input.value, signs: '', beganAt: timeStamp, lastAt: timeStamp };
    }
    run.signs += key;
    run.lastAt = timeStamp;
    return undefined;
  }
  const ended = run;
  run = undefined;
  if (ended?.input !== input || ended.signs.length < 2) return undefined;
  if (timeStamp - ended.beganAt > ended.signs.length * timeForSign) return undefined;
  input.value = ended.textBefore;
  input.dispatchEvent(new InputEvent('input', { bubbles: true }));
  return ended.signs;
}
