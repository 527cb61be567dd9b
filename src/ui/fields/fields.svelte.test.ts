/*
 * Mounts the field components in a fixture form, treats them as a user would, and compares the
 * text shown, the value handed back and whether the form counts as valid. The tests get their
 * field from `show`, whose helpers flush Svelte's pending updates, so that the page can be read
 * right after each step. For searches that meet a save, `openSearch` wraps `show` with a form
 * state and fake timers. Fields are looked up in the whole document, so what a test has mounted is
 * removed after it, and real timers return even when it fails.
 */
import { flushSync, mount, unmount, type Component } from 'svelte';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { App } from '../../core/app.svelte';
import {
  DateInput,
  FileChoice,
  FormErrors,
  FormState,
  MultiSelect,
  NumberInput,
  SearchChoice,
  Select,
  TextInput,
  TimeInput,
} from '..';
import Fixture from './Fixture.svelte';

/**
 * A test that removes a field itself takes it out of this list first, so that it isn't unmounted a
 * second time after the test.
 */
let mounted: object[] = [];

afterEach(() => {
  mounted.forEach((component) => void unmount(component));
  mounted = [];
  vi.useRealTimers();
});

/** The field inside a form, with what a user does to its input. */
function show<Value>(field: Component<never>, value: Value, given: object = {}, errors = new FormErrors()) {
  const onchange = vi.fn();
  // Being reactive state, the props work both ways: a test changes them as the page around the
  // field would, and reads what the field has written back. What is `given` comes last and so
  // replaces the defaults.
  const props = $state({ label: 'Field', name: 'Name', value, onchange, ...given });
  mounted.push(mount(Fixture, { target: document.body, props: { field, props, errors } }));
  flushSync();
  // The last match is the field mounted just now, which matters where one test shows a date and a
  // time one after the other.
  const input = [...document.querySelectorAll<HTMLInputElement>('[data-serialize]')].at(
    -1,
  ) as HTMLInputElement;
  // Replaces the whole text at once. Setting the value from a script fires no event, so the input
  // event has to be sent by hand.
  const type = (text: string) => {
    input.focus();
    input.value = text;
    input.dispatchEvent(new Event('input', { bubbles: true }));
    flushSync();
  };
  const leave = () => {
    input.blur();
    flushSync();
  };
  return { props, input, errors, onchange, type, leave };
}

/**
 * Stays set until the next call, also beyond the end of a test, so a test whose texts depend on
 * the format sets its own.
 */
const culture = (GlobalizeCulture: string) => (App.GlobalWebSettings = { LNG: 1, GlobalizeCulture });

describe('a number', () => {
  test.each([
    ['de-DE', { kind: 'decimal' }, '12,5', '12,50', 12.5],
    ['de-DE', { kind: 'decimal' }, '1.234', '1.234,00', 1234],
    ['en-US', { kind: 'amount' }, '12.34567', '12.3457', 12.3457],
    ['de-DE', { kind: 'whole' }, '1.200', '1200', 1200], // pasted: the point can't be typed
    ['de-DE', { kind: 'whole', defaultValue: 1 }, '', '1', 1],
    ['de-DE', { kind: 'amount', defaultValue: 'last' }, '', '33,3333', 33.3333],
    ['de-DE', { kind: 'amount', unit: 'Fr.' }, '1.234,50 Fr.', '1.234,50', 1234.5],
    ['de-DE', { kind: 'decimal' }, '', '', null],
  ])('in %s %o typed as "%s" shows "%s"', (name, given, typed, shown, value) => {
    culture(name);
    // The number at the start is what a default of 'last' falls back to: emptied, that field shows
    // 33,3333 again, while a default of 1 gives 1 and no default gives null.
    const { props, input, type, leave } = show(NumberInput, 33.3333 as number | null, given);
    type(typed);
    leave();
    expect([input.value, props.value]).toEqual([shown, value]);
  });

  test.each([
    [{ kind: 'amount' }, '12,5,', 'Enter a number, such as 1.234,50'],
    [{ kind: 'whole' }, '7,5', 'Enter a whole number.'],
    [{ kind: 'whole' }, '-60', 'Enter 0 or more.'],
    [{ kind: 'percent' }, '150', 'Enter 100 or less.'],
  ])('%o takes no other number for "%s", and says why', (given, typed, problem) => {
    culture('de-DE');
    const { props, input, errors, type, leave } = show(NumberInput, 20, { ...given, defaultValue: 0 });
    // Typed key by key, since the beginnings can be valid: 1 and 15 are percentages, 150 is not.
    // The value must still end at the 20 from before, not at 15.
    for (const end of typed.split('').keys()) type(typed.slice(0, end + 1));
    expect(errors.isValid).toBe(false);
    leave();
    expect([input.value, props.value, errors.isValid]).toEqual([typed, 20, false]);
    // The reason is found as a screen reader finds it, through the id that the input names as its
    // description.
    expect(document.getElementById(input.getAttribute('aria-describedby') ?? '')?.textContent).toBe(problem);
  });

  test("beyond the bounds can be the server's own, which stops no save and can be corrected", () => {
    culture('en-US');
    // Starts below zero, where an amount typed into a field that held 20 would be turned down.
    // From -20, even the lower -25 is accepted.
    const { props, errors, type } = show(NumberInput, -20, { kind: 'amount' });
    expect(errors.check()).toBe(true);
    type('-25');
    expect([props.value, errors.isValid]).toEqual([-25, true]);
  });

  test('keeps the digits that do not show while the user leaves it as it is', () => {
    culture('en-US');
    const { props, input, onchange, type, leave } = show(NumberInput, 0.062512, { kind: 'amount' });
    expect(input.value).toBe('0.0625');
    // The detour matters: 0.06 is another number, but with 0.0625 the text is again the one shown
    // at first. So the full 0.062512 has to come back, and nothing counts as changed.
    type('0.06');
    type('0.0625');
    leave();
    expect(props.value).toBe(0.062512);
    expect(onchange).not.toHaveBeenCalled();
  });
});

test('a number that comes while the user is in the field is replaced by what is typed next', () => {
  const { props, input } = show(NumberInput, null as number | null, { kind: 'amount' });
  input.focus();
  props.value = 400;
  flushSync();
  // With all of the text selected, the next key replaces the 400 instead of adding a digit to it.
  expect([input.selectionStart, input.selectionEnd]).toEqual([0, input.value.length]);
});

test('date and time change their own part of one value', () => {
  culture('de-DE');
  const start = new Date(2026, 2, 10, 9, 30);
  // The typed 1 March lies before this minimum and is accepted all the same. Months count from
  // zero here, so 2 is March.
  const day = show(DateInput, start as Date | null, { min: new Date(2026, 2, 5) });
  day.type('1.3.26');
  day.leave();
  expect([day.input.value, day.props.value]).toEqual(['01.03.2026', new Date(2026, 2, 1, 9, 30)]);

  // Begins from `start` again, not from the date changed above, so the day expected below is the
  // 10th.
  const time = show(TimeInput, start as Date | null);
  time.type('1745');
  time.leave();
  expect([time.input.value, time.props.value]).toEqual(['17:45', new Date(2026, 2, 10, 17, 45)]);
  // Typing and leaving together report one change, not two.
  expect(time.onchange).toHaveBeenCalledExactlyOnceWith(new Date(2026, 2, 10, 17, 45));
});

test.each(['Enter', 'Tab'])('the clock goes when a time is typed and ended with %s', (key) => {
  const { input, type } = show(TimeInput, new Date(2026, 2, 10, 9, 30) as Date | null);
  const isOpen = () => document.querySelector('[aria-expanded]')?.getAttribute('aria-expanded');
  input.focus();
  input.click();
  type('1745');
  flushSync();
  // Typing alone leaves the clock open, so it is the key below that closes it.
  expect(isOpen()).toBe('true');
  input.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  flushSync();
  expect(isOpen()).toBe('false');
});

test('whoever turns away from the clock has chosen what it shows', () => {
  culture('de-DE');
  // The 15 seconds tell whether the value was rewritten: a clock that is opened and left unchanged
  // must keep them, while one that was turned gives a time without seconds.
  const [start, onpick] = [new Date(2026, 2, 10, 9, 30, 15), vi.fn()];
  const { props, input, onchange, type } = show(TimeInput, start as Date | null, { onpick });
  const press = (key: string, target: Element | null = input) => {
    target?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    flushSync();
  };
  // Arrow down in the input opens the clock, and the keys after it go to the hand. The hand is
  // looked up anew for each key, since a key may change what the clock shows.
  const turn = (...keys: string[]) => {
    press('ArrowDown');
    for (const key of keys) press(key, document.querySelector('[role=slider]'));
  };
  const turnAwayTo = (place: Element | null) => {
    place?.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    flushSync();
    expect(document.querySelector('[role=slider]')).toBeNull();
  };
  // The counts add up over the whole test, so a step that changes nothing repeats the numbers of
  // the step before.
  const changes = () => [onchange.mock.calls.length, onpick.mock.calls.length];

  // Three ways to choose nothing: opening without a turn, a turn ended with Escape, and a turn
  // that is taken back.
  turn();
  turnAwayTo(document.body);
  turn('ArrowUp');
  press('Escape', document.body);
  turn('ArrowUp', 'ArrowDown');
  turnAwayTo(document.body);
  expect([props.value, changes()]).toEqual([start, [0, 0]]);

  // Two steps up on the hours lead from 9:30 to 11:30, and turning away reports this once to each
  // callback.
  turn('ArrowUp', 'ArrowUp');
  turnAwayTo(document.body);
  expect([props.value, changes()]).toEqual([new Date(2026, 2, 10, 11, 30), [1, 1]]);
  // Enter goes on from the hours to the minutes, so the same arrow key now leads from 11:30 to
  // 11:31.
  turn('Enter', 'ArrowUp');
  turnAwayTo(input.form);
  expect([props.value, changes()]).toEqual([new Date(2026, 2, 10, 11, 31), [2, 2]]);
  // The typed text takes the place of the turn before it. Since 11:31 is the value already,
  // neither callback is called a third time.
  turn('ArrowUp');
  type('11:31');
  turnAwayTo(input.form);
  expect([props.value, changes()]).toEqual([new Date(2026, 2, 10, 11, 31), [2, 2]]);
});

test('emptying date or time to type it anew leaves the other part as it was', () => {
  culture('de-DE');
  const start = new Date(2026, 2, 10, 9, 30);
  const time = show(TimeInput, start as Date | null);
  time.type('');
  // An emptied time keeps its old value but makes the form invalid, so nothing can be saved with a
  // time that the user no longer sees.
  expect([time.props.value, time.errors.isValid]).toEqual([start, false]);
  time.type('17:45');
  expect(time.props.value).toEqual(new Date(2026, 2, 10, 17, 45));

  const day = show(DateInput, start as Date | null);
  day.type('');
  // An emptied date does become null, unlike the time above. The 9:30 expected below must
  // therefore come from what the field remembers, as the value no longer holds it.
  expect(day.props.value).toBeNull();
  day.type('12.3.26');
  expect(day.props.value).toEqual(new Date(2026, 2, 12, 9, 30));
});

test('a date that is typed key by key keeps its time, whatever days it names on the way', () => {
  culture('de-DE');
  const day = show(DateInput, new Date(2026, 2, 10, 2, 30) as Date | null);
  const typed = '29.3.2027'; // in 2020 the clocks changed on this day, at this time
  // On the way, 29.3.20 can be read as a day in 2020 on which 2:30 was skipped in Central Europe.
  // If each date took its time from the one before, the 3:30 from that day would be carried on
  // into 2027.
  for (const end of typed.split('').keys()) day.type(typed.slice(0, end + 1));
  expect(day.props.value).toEqual(new Date(2027, 2, 29, 2, 30));
  day.type('29.3.');
  // The time beside it changes before the date is complete.
  Object.assign(day.props, { value: new Date(2027, 2, 29, 9, 15) });
  day.type('30.3.2027');
  // The 9:15 that came from outside replaces the remembered 2:30.
  expect(day.props.value).toEqual(new Date(2027, 2, 30, 9, 15));
});

test('a day without its year and a time without its half of the day take them from what the field had', () => {
  const typeSlowly = (field: { type: (text: string) => void }, text: string) => {
    for (const end of text.split('').keys()) field.type(text.slice(0, end + 1));
  };
  culture('de-DE');
  const start = new Date(2036, 9, 15, 21);
  const day = show(DateInput, start as Date | null);
  typeSlowly(day, '16.10.2020');
  day.type('');
  // The year comes from the 2036 that the field began with, not from the 2020 typed and deleted in
  // between.
  typeSlowly(day, '16.10.');
  expect(day.props.value).toEqual(new Date(2036, 9, 16, 21));

  culture('en-US');
  const time = show(TimeInput, start as Date | null);
  typeSlowly(time, '5:30 AM');
  time.type('');
  // The value at the start is 21:00, so 10:30 is taken as evening and gives 22:30, although a
  // morning time was typed in between.
  typeSlowly(time, '10:30');
  expect(time.props.value).toEqual(new Date(2036, 9, 15, 22, 30));
});

test('a text that cannot be read stays, is marked, and makes the form unreadable until it is mended', () => {
  culture('de-DE');
  const start = new Date(2026, 2, 10, 9, 30);
  const { props, input, errors, type, leave } = show(DateInput, start as Date | null, { required: true });
  // One text names a day that doesn't exist, the other is empty in a required field. Both leave
  // the last readable date in the value.
  for (const text of ['31.2.2026', '']) {
    type(text);
    expect(errors.isValid).toBe(false);
    leave();
    expect([input.value, props.value]).toEqual([text, start]);
    expect(input.className).toContain('input-error');
  }
  // A value from outside mends the field too: it replaces the unreadable text and takes the mark
  // away.
  props.value = new Date(2026, 3, 1);
  flushSync();
  expect([input.value, errors.isValid]).toEqual(['01.04.2026', true]);
  expect(input.className).not.toContain('input-error');
});

test('a time that may be left open is none when it is emptied', () => {
  // Without `optional`, an emptied time would keep its value and make the form invalid.
  const { props, errors, type } = show(TimeInput, new Date() as Date | null, { optional: true });
  type('');
  expect([props.value, errors.isValid]).toEqual([null, true]);
});

// The rows fix what counts as empty: a text of nothing but a space does, while the number 0 and an
// entry with the id 0 are filled.
test.each<[string, Component<never>, empty: unknown, filled: unknown, given: object]>([
  ['text', TextInput, ' ', 'Truss', {}],
  ['number', NumberInput, null, 0, {}],
  ['date', DateInput, null, new Date(), {}],
  ['time', TimeInput, null, new Date(), {}],
  ['choice', Select, null, 0, { options: [{ id: 0, caption: 'Planned' }] }],
  ['search', SearchChoice, null, { id: 1, caption: 'Hafenfest' }, { search: vi.fn() }],
])('a required %s that was never touched stops the save', async (_name, field, empty, filled, given) => {
  const { props, input, errors } = show(field, empty, { ...given, required: true, disabled: false });
  expect(input.className).not.toContain('input-error');
  expect(errors.check()).toBe(false);
  // The focus follows after a tick, once the mark is on the page, so it has to be waited for.
  await vi.waitUntil(() => document.activeElement === input);
  expect(input.className).toContain('input-error');
  // A disabled field isn't asked for its value, so it can't hold up a save even while it is empty.
  Object.assign(props, { disabled: true });
  expect(errors.isValid).toBe(true);
  Object.assign(props, { disabled: false, value: filled });
  flushSync();
  expect(input.className).not.toContain('input-error');
  expect(errors.check()).toBe(true);
});

test('a refused save marks its inputs until the user changes them', () => {
  const { input, errors, type } = show(NumberInput, 1);
  // `Name` is the name that `show` gives the field. No input here is called `Other`, and that
  // entry must do no harm.
  errors.mark({ Name: 'Too few', Other: 'Unknown' });
  flushSync();
  expect(input.className).toContain('input-error');
  expect(document.getElementById(input.getAttribute('aria-describedby') ?? '')?.textContent).toBe('Too few');
  type('2');
  expect(input.className).not.toContain('input-error');
});

test('a stored entry that is no longer offered stays until another is chosen', () => {
  const options = [{ id: 1, caption: 'Planned' }, { id: 2, caption: 'Confirmed' }]; // prettier-ignore
  const { props, input, onchange } = show(Select, 7 as number | null, {
    options,
    missingCaption: 'Archived',
  });
  const select = input as unknown as HTMLSelectElement;
  const shown = () => select.selectedOptions[0]?.textContent;
  expect([shown(), props.value]).toEqual(['Archived', 7]);
  // The archived entry takes up an option as well, so Confirmed stands at 2, not at 1.
  select.selectedIndex = 2;
  select.dispatchEvent(new Event('change', { bubbles: true }));
  flushSync();
  expect([shown(), props.value]).toEqual(['Confirmed', 2]);
  expect(onchange).toHaveBeenCalledExactlyOnceWith(2);
});

test('several entries show in the order of the list, and all of them when none is chosen', () => {
  const options = [{ id: 0, caption: 'None' }, { id: 1, caption: 'Stage' }, { id: 2, caption: 'Bar' }]; // prettier-ignore
  const { props, input } = show(MultiSelect, [2, 1, 9], { options });
  const shown = () => input.textContent?.trim();
  // The order of the value, 2 before 1, doesn't matter, and 9 is not in the list and so leaves no
  // trace in the text.
  expect(shown()).toBe('Stage, Bar');
  // An id of 0 stands for no choice, so the field says All and not the caption None.
  props.value = [0];
  flushSync();
  expect(shown()).toBe('All');
});

test('ticks count also when the field goes while its list is open', () => {
  const options = [{ id: 1, caption: 'Stage' }, { id: 2, caption: 'Bar' }]; // prettier-ignore
  const { props, input, onchange } = show(MultiSelect, [1], { options });
  input.click();
  flushSync();
  document.querySelectorAll<HTMLElement>('[popover] input')[1]?.click();
  flushSync();
  // The list is still open here, so it is the removal that must hand over the second tick. Taking
  // the field out of `mounted` keeps the cleanup from removing it again.
  void unmount(mounted.pop() as object);
  flushSync();
  expect(props.value).toEqual([1, 2]);
  expect(onchange).toHaveBeenCalledExactlyOnceWith([1, 2]);
});

test('the focus stays in the field when a chosen file is taken out', () => {
  // A new file and the address of a stored one stand side by side; the address is labelled by its
  // last part, 1.jpg.
  const files = [new File([], 'plan.pdf'), 'file:///photos/1.jpg'];
  const { props } = show(FileChoice, files, { multiple: true });
  const remove = document.querySelector<HTMLElement>('[aria-label="Remove: 1.jpg"]');
  // The button that has the focus goes together with its file. The focus would be lost to the page
  // if the field didn't move it on.
  remove?.focus();
  remove?.click();
  flushSync();
  expect(props.value).toEqual(files.slice(0, 1));
  expect(document.activeElement?.textContent?.trim()).toBe('Select');
});

test('a search waits for a pause and shows the newest answer only', async () => {
  vi.useFakeTimers();
  // Keeps the resolver of each search by its text, so that the test decides in which order the
  // answers arrive.
  const answers = new Map<string, (found: object[]) => void>();
  const search = vi.fn((text: string) => new Promise((resolve) => answers.set(text, resolve)));
  const { props, input, type } = show(SearchChoice, null as object | null, { search });
  type('h');
  type('ha');
  await vi.advanceTimersByTimeAsync(500);
  type('haf');
  await vi.advanceTimersByTimeAsync(500);
  // There is no search for h, since ha replaced it before the pause was over. The signals are read
  // now, not as they were at the call, so the first one shows that haf has aborted it.
  expect(search.mock.calls).toMatchObject([
    ['ha', { aborted: true }],
    ['haf', { aborted: false }],
  ]);
  // The older answer comes last on purpose: Hansa must not replace the entries that belong to the
  // text in the input.
  answers.get('haf')?.([{ id: 1, caption: 'Hafenfest' }]);
  answers.get('ha')?.([{ id: 2, caption: 'Hansa' }]);
  await vi.advanceTimersByTimeAsync(0);
  input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  flushSync();
  expect([input.value, props.value]).toEqual(['Hafenfest', { id: 1, caption: 'Hafenfest' }]);
});

test('Escape ends a search whose list is on its way, and only the next one is for the form', async () => {
  vi.useFakeTimers();
  const search = vi.fn(() => Promise.resolve([{ id: 1, caption: 'Hafenfest' }]));
  const { input, type } = show(SearchChoice, null as object | null, { search });
  // Tells whether the field kept the key for itself. The event has to be cancelable, or
  // `defaultPrevented` would stay false in any case.
  const escape = () => {
    const event = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true });
    input.dispatchEvent(event);
    return event.defaultPrevented;
  };
  type('ha');
  await vi.advanceTimersByTimeAsync(400);
  // After 400 ms the search hasn't begun yet. The first Escape calls it off, and the second is
  // left for the form.
  expect([escape(), escape()]).toEqual([true, false]);
  await vi.advanceTimersByTimeAsync(500);
  expect(search).not.toHaveBeenCalled();
  type('haf');
  // Advanced without awaiting, so the search has been started but its answer can't have been
  // handled when Escape is pressed.
  vi.advanceTimersByTime(500);
  expect([escape(), escape()]).toEqual([true, false]);
  await vi.advanceTimersByTimeAsync(0);
  expect([input.value, input.getAttribute('aria-expanded')]).toEqual(['haf', 'false']);
});

test('a search text that was taken back leaves the choice as it was', () => {
  const choice = { id: 1, caption: 'Hafenfest' };
  const { props, input, errors, onchange, type, leave } = show(SearchChoice, choice as object | null, {
    search: vi.fn(),
  });
  // The text in between fits no entry, but once it is the caption again, the old choice holds and
  // no change is reported.
  type('Hafenfestx');
  type('Hafenfest');
  leave();
  expect([input.value, props.value, errors.isValid]).toEqual(['Hafenfest', choice, true]);
  expect(onchange).not.toHaveBeenCalled();
});

describe('a search text that is left', () => {
  const [fair, gala, choice] = ['Fair', 'Gala', 'Harbour'].map((caption, id) => ({ id: id + 1, caption }));

  // The field shares its errors with a real form state, so that a save checks this very field.
  // `steps` stands in for the request: how often it was called tells whether the save went
  // through.
  function openSearch(search: (text: string, signal: AbortSignal) => Promise<unknown>) {
    vi.useFakeTimers();
    const form = new FormState();
    const steps = vi.fn(() => Promise.resolve());
    const field = show(SearchChoice, choice as object | null, { search }, form.errors);
    const press = (key: string) => {
      field.input.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
      flushSync();
    };
    // Text, value, mark and number of saves, in the order of the expected rows below.
    const state = () => [
      field.input.value,
      field.props.value,
      field.input.className.includes('input-error'),
      steps.mock.calls.length,
    ];
    return { ...field, form, steps, press, state, save: () => form.send(steps, { staysOpen: true }) };
  }

  test.each([
    ['gives way to the only entry that fits', 'ga', [gala], [], ['Gala', gala, false, 1]],
    [
      'gives way to the entry that the keys have marked',
      'ga',
      [fair, gala],
      ['ArrowDown'],
      ['Gala', gala, false, 1],
    ],
    ['stays where several fit', 'ga', [fair, gala], [], ['ga', choice, true, 0]],
    ['stays where none fits', 'ga', [], [], ['ga', choice, true, 0]],
    ['stays where the search has failed', 'ga', undefined, [], ['ga', choice, true, 0]],
    [
      'stays where the marked one was turned down',
      'ga',
      [fair, gala],
      ['ArrowDown', 'Escape'],
      ['ga', choice, true, 0],
    ],
    ['stays where it is too short to search for', 'g', [gala], [], ['g', choice, true, 0]],
    ['empties the field where it was deleted', '', [gala], [], ['', null, false, 1]],
  ])('%s', async (_what, text, found, keys, expected) => {
    // The rows give the typed text, the answer, the keys pressed before leaving and the expected
    // state. An answer of undefined plays the failed search.
    const { input, type, leave, press, state, save } = openSearch(() => Promise.resolve(found));
    type(text);
    await vi.advanceTimersByTimeAsync(500);
    keys.forEach(press);
    leave();
    await save();
    await vi.advanceTimersByTimeAsync(0);
    expect(state()).toEqual(expected);
    // Who is led back finds the entries.
    const isRefused = expected[3] === 0;
    expect(document.activeElement === input).toBe(isRefused);
    // After a refusal the list is open again even if the answer was empty, but not where the
    // search failed or the text was too short to have one.
    expect(input.getAttribute('aria-expanded')).toBe(
      String(isRefused && text === 'ga' && found !== undefined),
    );
  });

  test.each([
    ['one entry', [gala], ['Gala', gala, false, 1]],
    ['several', [fair, gala], ['ga', choice, true, 0]],
  ])('holds a save until it is answered, here with %s', async (_answer, found, expected) => {
    let answer: (found: unknown) => void = () => {};
    const search = vi.fn(() => new Promise((resolve) => (answer = resolve)));
    const { form, type, leave, state, steps, save } = openSearch(search);
    type('ga');
    leave();
    // No time has passed on the fake clock, so leaving the field starts the search at once instead
    // of waiting for the pause.
    expect(search).toHaveBeenCalledOnce();
    const saved = save();
    // The first save is still waiting for the answer and already holds the form, so a second one
    // is turned down and nothing is sent.
    expect([await save(), form.sending, steps.mock.calls.length]).toEqual([false, 'save', 0]);
    answer(found);
    await saved;
    flushSync();
    expect([...state(), form.sending]).toEqual([...expected, undefined]);
  });

  test('saves nothing where its field has gone meanwhile, and locks nothing for ever', async () => {
    // This search never answers, so the removal of the field is all that can end the wait.
    const { form, type, steps, save } = openSearch(() => new Promise(() => {}));
    type('ga');
    const saved = save();
    void unmount(mounted.pop() as object);
    flushSync();
    expect([await saved, form.sending, steps.mock.calls.length]).toEqual([false, undefined, 0]);
  });

  test.each([
    ['another table', { table: 4 }],
    ['a value from outside', { value: fair }],
    ['a lock', { disabled: true }],
  ])('is dropped by %s, with its search', async (_what, change) => {
    const search = vi.fn(() => Promise.resolve([gala]));
    const { props, input, errors, type } = openSearch(search);
    // A value from outside brings its own caption; the other two changes put back the caption of
    // the old choice.
    const caption = 'value' in change ? 'Fair' : 'Harbour';
    // The first round makes the change before the pause is over, the second after the answer has
    // come. So both rounds together start one search, which is what the last check counts.
    for (const wait of [0, 500]) {
      Object.assign(props, { value: choice, table: 3, disabled: false });
      flushSync();
      type('ga');
      await vi.advanceTimersByTimeAsync(wait);
      Object.assign(props, change);
      flushSync();
      // Long enough for a search that was merely put off to begin after all.
      await vi.advanceTimersByTimeAsync(1000);
      expect([input.value, input.getAttribute('aria-expanded'), errors.isValid]).toEqual([
        caption,
        'false',
        true,
      ]);
    }
    expect(search).toHaveBeenCalledOnce();
  });

  test('shows no entries of an earlier one, so that Enter takes none of them', async () => {
    const search = vi.fn((text: string) => Promise.resolve(text === 'ga' ? [fair, gala] : [gala]));
    const { input, type, press, state } = openSearch(search);
    type('ga');
    await vi.advanceTimersByTimeAsync(500);
    type('gal');
    expect(input.getAttribute('aria-expanded')).toBe('false');
    // The list for ga, with Fair and Gala, is gone as soon as gal is typed, so this Enter finds
    // nothing to take. It starts the search for gal instead, whose answer is there without any
    // further waiting.
    press('Enter');
    expect(state().slice(0, 2)).toEqual(['gal', choice]);
    await vi.advanceTimersByTimeAsync(0);
    press('Enter');
    expect(state().slice(0, 2)).toEqual(['Gala', gala]);
  });
});

test('what a refused save has marked is selected, so that the correction takes its place', async () => {
  const { input, errors } = show(TextInput, 'Stage');
  errors.mark({ Name: 'Taken' });
  await vi.waitUntil(() => document.activeElement === input);
  // The selection runs over all five letters of Stage.
  expect([input.selectionStart, input.selectionEnd]).toEqual([0, 5]);
});
