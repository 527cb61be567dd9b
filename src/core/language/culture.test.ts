/*
 * Checks that dates, times and numbers come out the way a culture writes them, and that typed text
 * is read back as the value it means. Each test first picks a culture through `use`, since the
 * formatters and the parsers take it from the shared `App.GlobalWebSettings`. The first tests
 * cover writing alone, the round trip then feeds written text to the parsers, and the rest cover
 * what people type by hand. Dates without a year depend on today's date, so those tests set a fake
 * clock and put the real one back.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { App } from '../app.svelte';
import {
  convertToCurrencyString,
  convertToPercentString,
  formatNumber,
  getDayPeriods,
  getFormatedString,
  getLocale,
  getStringDateRange,
  usesTwelveHours,
} from './culture';
import { parseDate, parseNumber, parseTime } from './typedTexts';

/**
 * Puts a new settings object in place, so anything a test added to the old one is gone. No cache
 * needs clearing: `getLocale` reads the name at each call, and the kept formatters have the locale
 * in their key.
 */
const use = (culture: string | null) => (App.GlobalWebSettings = { LNG: 0, GlobalizeCulture: culture });
/**
 * Months count from 0, so this is Tuesday, 10 March 2026. The hour after noon makes 12-hour and
 * 24-hour cultures differ.
 */
const evening = new Date(2026, 2, 10, 21, 5);

// `de_AT` is malformed because of its underscore, so `Intl` throws and the language `de` is tried.
// `xx-YY` is well-formed but unknown, as is `xx`, which leaves English.
test.each([
  [null, 'en'],
  ['de-DE', 'de-DE'],
  ['de_AT', 'de'],
  ['xx-YY', 'en'],
  ['not a culture', 'en'],
])('the culture %s is written as %s', (name, expected) => {
  use(name);
  // The locale also carries the calendar and the digits after `-u-`, which are the same for every
  // culture.
  expect(getLocale().split('-u-')[0]).toBe(expected);
});

// The heading is a pattern, so its order and punctuation stay fixed and only the names change:
// English gets "10. March" too. The narrow blank in the French amount stays, because only dates
// and times have it replaced.
test.each([
  ['en', 'Mar 10, 2026', '9:05 PM', '3/10/26 9:05 PM', 'Tue, 10. March 2026', '1,234.50'],
  ['de', '10.03.2026', '21:05', '10.03.26 21:05', 'Di, 10. März 2026', '1.234,50'],
  ['fr', '10 mars 2026', '21:05', '10/03/2026 21:05', 'mar., 10. mars 2026', '1\u202f234,50'],
])('%s: dates, times and amounts', (culture, day, time, both, heading, amount) => {
  use(culture);
  expect(getFormatedString(evening, 'd')).toBe(day);
  expect(getFormatedString(evening, 't')).toBe(time);
  expect(getFormatedString(evening, 'g')).toBe(both);
  expect(getFormatedString(evening, 'E, d. MMMM y')).toBe(heading);
  expect(convertToCurrencyString(1234.5)).toBe(amount);
});

test('patterns, and values that are missing', () => {
  use('en');
  // This day belongs to ISO week 53 of 2026, so a year taken from the week would give 2026.
  expect(getFormatedString(new Date(2027, 0, 1), 'YYYY')).toBe('2027');
  expect(getFormatedString(evening, "EEEE 'the' dd.MM.yy HH:mm")).toBe('Tuesday the 10.03.26 21:05');
  // `MMMd` is a named style, written in the culture's order. Read as a pattern it would give
  // "Mar10".
  expect(getFormatedString(evening, 'MMMd')).toBe('Mar 10');
  // `Intl` throws a RangeError on an invalid date, so it has to be caught before formatting.
  expect([getFormatedString(null, 'd'), getFormatedString(new Date(NaN), 'g')]).toEqual(['', '']);
  // Zero is a value and must show; a plain test for falsy values would blank it.
  expect([formatNumber(null), formatNumber(NaN), formatNumber(0)]).toEqual(['', '', '0']);
  expect(convertToPercentString(15)).toBe('15.00');
});

test('a period names a shared day once', () => {
  use('de');
  expect(getStringDateRange(evening, new Date(2026, 2, 10, 23))).toBe('10.03.26 21:05 - 23:00');
  // Less than a day long, but past midnight: the calendar day decides, not the duration.
  expect(getStringDateRange(evening, new Date(2026, 2, 11, 2))).toBe('10.03.26 21:05 - 11.03.26 02:00');
  expect(getStringDateRange(evening, null)).toBe('');
});

test('the clock follows the locale', () => {
  use('de');
  expect(usesTwelveHours()).toBe(false);
  use('es-MX');
  // The second culture within one test also shows that the kept answer for `de` is not reused.
  expect([usesTwelveHours(), getDayPeriods()]).toEqual([true, ['a.m.', 'p.m.']]);
});

test.each(
  'en en-GB en-CA en-IN de de-AT de-CH fr fr-CA fr-CH it es es-MX pt-BR nl da sv nb fi pl cs hu ro tr el'.split(
    ' ',
  ),
)('%s: what is written is read back', (culture) => {
  use(culture);
  for (let month = 0; month < 12; month++) {
    // The 5th could be mistaken for a month and the 28th could not; both exist in every month.
    for (const date of [new Date(2026, month, 5), new Date(2031, month, 28)]) {
      expect(parseDate(getFormatedString(date, 'd'))).toEqual(date);
    }
  }
  // Midnight and noon are both written as 12 on a 12-hour clock, and 9 and 21 differ there only by
  // their mark.
  for (const hours of [0, 9, 12, 21]) {
    expect(parseTime(getFormatedString(new Date(2026, 0, 1, hours, 5), 't'))).toEqual({ hours, minutes: 5 });
  }
  // No value has more than three fraction digits, because `formatNumber` rounds to three: 0.0625
  // would come back as 0.063.
  for (const value of [0, 0.125, 12.5, 1234, 1234567.89, -3.5]) {
    expect(parseNumber(formatNumber(value))).toBe(value);
  }
});

describe('typed dates', () => {
  // Months in the expected triples count from 1. Accents, case and a leading weekday do not
  // matter, and the culture decides whether 10/3 or 3/10 is the 10th of March.
  test.each([
    ['de', '10.03.2026', [2026, 3, 10]],
    ['de', '10.3.26', [2026, 3, 10]],
    ['de', ' 10 3 26 ', [2026, 3, 10]],
    ['de', 'Di., 10. Marz 2026', [2026, 3, 10]],
    ['de', '2026-03-10', [2026, 3, 10]],
    ['de', '29.02.2028', [2028, 2, 29]],
    ['en', '3/10/26', [2026, 3, 10]],
    ['en', 'Mar 10, 2026', [2026, 3, 10]],
    ['en', '10 sept 2026', [2026, 9, 10]],
    ['en-GB', '10/3/26', [2026, 3, 10]],
    ['fr', '10 mars 2026', [2026, 3, 10]],
    ['fr', '1er AOUT 2026', [2026, 8, 1]],
    ['fr', '3 févr. 26', [2026, 2, 3]],
  ])('%s: "%s"', (culture, text, [y = 0, month = 0, day = 0]) => {
    use(culture);
    expect(parseDate(text)).toEqual(new Date(y, month - 1, day));
  });

  // The years in the last column are the expected ones and are cut off before parsing. On
  // 28.12.2026 with nothing entered before, "1.12." stays in 2026, while "26.11.", 32 days back,
  // moves on to 2027. Looking back, "14.11." stays in 2026. A date that stood there pulls the year
  // towards it: beside 28.12.2029, "3.1." means 2030.
  test.each([
    ['28.12.2026', '29.12.2026', false, '14.7.2027 14.11.2027 7.1.2027 20.12.2026 28.12.2026 29.11.2026'],
    ['28.12.2026', '14.7.2027', false, '4.1.2027 20.12.2027 16.7.2027 28.12.2026 27.12.2027'],
    ['28.12.2026', '10.2.2026', false, '12.2.2026'],
    ['28.12.2026', '', false, '1.12.2026 7.1.2027 26.11.2027'],
    ['28.12.2026', '28.12.2026', true, '14.11.2026 14.7.2026 7.1.2027'],
    ['7.1.2027', '', false, '20.12.2026 1.12.2027'],
    ['7.1.2027', '', true, '20.12.2026 1.12.2026 29.3.2026'],
    ['7.1.2027', '28.12.2029', false, '3.1.2030'],
    ['10.2.2028', '', false, '29.2.2028'],
  ])('without its year, on %s where "%s" stood, looking back: %s', (today, before, looksBack, meanings) => {
    use('de');
    const at = (text: string, hour: number) => {
      const [day = 0, month = 0, year = 0] = text.split('.').map(Number);
      return new Date(year, month - 1, day, hour);
    };
    // Now is 21:00 and the earlier value 9:00, while the result must be midnight: hours must not
    // influence the choice of year.
    vi.useFakeTimers({ now: at(today, 21) });
    // Runs even when an expectation fails; otherwise later tests would go on with the fake date.
    onTestFinished(() => void vi.useRealTimers());
    for (const meaning of meanings.split(' ')) {
      const typed = meaning.replace(/\d+$/, '');
      expect(parseDate(typed, before ? at(before, 9) : null, looksBack), typed).toEqual(at(meaning, 0));
    }
  });

  test('the 29th of February is none where no such day is near', () => {
    use('de');
    vi.useFakeTimers({ now: new Date(2026, 1, 10) });
    onTestFinished(() => void vi.useRealTimers());
    // `new Date(2026, 1, 29)` would silently roll over to the 1st of March.
    expect(parseDate('29.2.')).toBeUndefined();
  });

  test.each([
    [
      'de',
      [
        '',
        'morgen',
        '31.02.2026',
        '29.02.2026',
        '10.13.2026',
        '10',
        '10.3.026',
        '10.3.2026 - 12.3.2026',
        '10.3.2206',
      ],
    ],
    ['en', ['13/10/2026', '2026', 'March 2026', 'Mar Apr 2026']],
    ['fr', ['10 jui 2026', '0 mars 2026']],
  ])('%s: no dates', (culture, nonsense) => {
    use(culture);
    // The arrow function keeps `map` from passing the index as the date that stood there before.
    expect(nonsense.map((text) => parseDate(text))).toEqual(nonsense.map(() => undefined));
  });
});

describe('typed times', () => {
  // Without a separator the last two digits are the minutes, so "905" is 9:05. A bare "9" gives
  // the full hour.
  test.each([
    ['de', '9:05', 9, 5],
    ['de', '905', 9, 5],
    ['de', '2105', 21, 5],
    ['de', '9.05 Uhr', 9, 5],
    ['de', '9', 9, 0],
    ['fr', '9h05', 9, 5],
    ['en', '9:05 PM', 21, 5],
    ['en', '9:05\u202fPM', 21, 5],
    ['en', '905p', 21, 5],
    ['en', '12 a.m.', 0, 0],
    ['en', '12:30 pm', 12, 30],
    ['en', '21:05', 21, 5],
  ])('%s: "%s"', (culture, text, hours, minutes) => {
    use(culture);
    expect(parseTime(text)).toEqual({ hours, minutes });
  });

  // Turns "7:30 AM" into "7:30:59 AM" on a fixed day, so stray seconds are present in each
  // comparison. An empty text means that no time is known.
  const at = (time: string) => (time ? new Date(`2026-03-10 ${time.replace(' ', ':59 ')}`) : null);

  // Columns: the time that stood there, what else is known, and each typed text with its meaning.
  // After 7:00 AM a "4" is 4:00 PM, but after 6:59 AM it is 4:00 AM. With a start of 9:30 AM,
  // "9:30" becomes 9:30 PM, while "9:45" stays in the morning.
  test.each([
    ['', {}, { '7': '7:00 AM', '7:30': '7:30 AM', '12': '12:00 PM', '1': '1:00 PM', '6:59': '6:59 PM' }],
    ['12:00 AM', {}, { '7:30': '7:30 AM', '12:30': '12:30 PM', '1': '1:00 PM', '5:30': '5:30 PM' }],
    ['4:38 PM', {}, { '9:00': '9:00 AM', '5': '5:00 PM' }],
    ['9:00 AM', {}, { '2': '2:00 PM' }],
    ['7:00 AM', {}, { '4': '4:00 PM' }],
    ['6:59 AM', {}, { '4': '4:00 AM' }],
    ['7:00 PM', {}, { '8': '8:00 PM' }],
    ['8:00 PM', {}, { '9': '9:00 PM', '12': '12:00 PM' }],
    ['8:00 AM', {}, { '6:30': '6:30 AM', '2': '2:00 PM' }],
    ['1:00 AM', {}, { '11': '11:00 PM', '12:30': '12:30 AM', '2': '2:00 AM' }],
    ['12:01 AM', { start: '7:30 AM' }, { '4': '4:00 PM', '7:30': '7:30 PM', '8': '8:00 AM' }],
    ['12:01 AM', { start: '7:00 PM' }, { '12': '12:00 AM', '2': '2:00 AM', '7': '7:00 AM' }],
    ['6:00 PM', { start: '12:00 AM' }, { '5:30': '5:30 PM' }],
    ['5:30 PM', { start: '7:00 AM' }, { '7:30': '7:30 PM' }],
    ['4:15 PM', { start: '8:15 AM' }, { '9': '9:00 PM', '12': '12:00 PM' }],
    ['9:00 PM', { start: '8:00 AM' }, { '9:30': '9:30 PM' }],
    ['12:00 PM', { start: '8:00 AM' }, { '5': '5:00 PM' }],
    ['12:00 PM', { start: '7:00 PM' }, { '12': '12:00 AM' }],
    ['1:00 AM', { proposed: '1:00 AM' }, { '3': '3:00 PM', '12': '12:00 PM' }],
    ['1:00 AM', { start: '12:00 AM' }, { '4': '4:00 AM', '12': '12:00 PM' }],
    ['6:00 PM', { start: '8:00 AM' }, { '12': '12:00 PM', '11': '11:00 AM', '8:30': '8:30 PM' }],
    ['6:00 PM', { start: '9:00 AM' }, { '12': '12:00 PM' }],
    ['6:00 PM', { start: '10:00 AM' }, { '12': '12:00 PM' }],
    ['8:00 PM', { start: '12:00 PM' }, { '2': '2:00 PM' }],
    ['10:30 AM', { start: '9:30 AM' }, { '9': '9:00 PM', '9:30': '9:30 PM', '9:45': '9:45 AM' }],
    ['9:00 PM', { start: '7:00 AM' }, { '3': '3:00 PM', '11': '11:00 PM' }],
    [
      '12:00 AM',
      { start: '11:00 PM', daysToEnd: 1 },
      { '2': '2:00 AM', '10': '10:00 AM', '11:30': '11:30 AM' },
    ],
    ['6:00 PM', { start: '6:00 PM', daysToEnd: 1 }, { '2': '2:00 AM', '6': '6:00 AM' }],
    ['9:00 AM', { start: '9:00 AM', daysToEnd: 1 }, { '8': '8:00 AM', '9': '9:00 AM', '5': '5:00 PM' }],
    ['9:00 AM', { start: '11:00 PM', daysToEnd: 2 }, { '2': '2:00 PM' }],
    [
      '12:00 AM',
      { beginsWork: true },
      { '4:45': '4:45 AM', '6:15': '6:15 AM', '12': '12:00 PM', '4': '4:00 PM' },
    ],
    ['5:00 PM', { beginsWork: true }, { '5:30': '5:30 PM', '6:15': '6:15 PM' }],
    ['6:00 AM', { beginsWork: true }, { '5:30': '5:30 AM', '2': '2:00 PM' }],
    ['7:00 PM', { beginsWork: true }, { '10': '10:00 PM', '12': '12:00 PM', '2': '2:00 PM' }],
    [
      '8:10 AM',
      { start: '8:00 AM', planned: '6:00 PM' },
      { '5:30': '5:30 PM', '7': '7:00 PM', '12': '12:00 PM' },
    ],
    ['11:00 AM', { start: '9:00 AM' }, { '10': '10:00 AM', '9:30': '9:30 AM' }],
    ['5:49 AM', { start: '7:00 PM' }, { '11': '11:00 PM', '12': '12:00 AM', '2': '2:00 AM' }],
    ['10:00 PM', { beginsWork: true }, { '6:15': '6:15 AM', '11': '11:00 PM' }],
    ['11:00 PM', { beginsWork: true, daysToEnd: 1 }, { '8': '8:00 PM', '10:30': '10:30 PM' }],
    ['8:00 PM', { beginsWork: true, daysToEnd: 1 }, { '2': '2:00 PM', '11:59': '11:59 PM' }],
    ['6:00 PM', { beginsWork: true, daysToEnd: 1 }, { '12': '12:00 PM' }],
    ['7:07 PM', { beginsWork: true, planned: '8:00 AM' }, { '7': '7:00 AM', '11': '11:00 AM' }],
    ['7:07 AM', { beginsWork: true, planned: '6:00 PM' }, { '7': '7:00 PM', '11': '11:00 PM' }],
    ['7:07 PM', { beginsWork: true, planned: '' }, { '7': '7:00 AM' }],
    ['7:07 PM', { proposed: '7:07 PM' }, { '9': '9:00 AM', '4': '4:00 PM' }],
    ['7:00 AM', { proposed: '7:07 PM' }, { '6:30': '6:30 AM' }],
  ])('without a mark, where "%s" stood, with %o', (before, known, meanings) => {
    use('en');
    // Texts become dates, and numbers and booleans pass unchanged. `planned: ''` thus arrives as
    // null, which is not the same as leaving it out.
    const context = Object.fromEntries(
      Object.entries(known).map(([name, value]) => [name, typeof value === 'string' ? at(value) : value]),
    );
    for (const [text, meaning] of Object.entries(meanings)) {
      // If nothing was read, NaN makes the date invalid and its text empty, so the comparison
      // fails with the typed text named instead of throwing here.
      const { hours = NaN, minutes } = parseTime(text, at(before), context) ?? {};
      expect(getFormatedString(new Date(2026, 2, 10, hours, minutes), 't'), text).toBe(meaning);
    }
  });

  // A mark, an hour of 0 or above 12, or a 24-hour culture leaves nothing to guess, so the context
  // must not change the result.
  test.each([
    ['en', '5:30 AM', 5],
    ['en', '5:30 PM', 17],
    ['en', '0:30', 0],
    ['en', '17:30', 17],
    ['en-GB', '5:30', 5],
  ])('%s: "%s" is what it says, whatever stood there', (culture, text, hours) => {
    use(culture);
    for (const time of ['1:00 AM', '9:00 AM', '5:00 PM', '11:00 PM']) {
      expect(parseTime(text, at(time), { start: at(time) })).toEqual({ hours, minutes: 30 });
    }
  });

  test('no times', () => {
    use('en');
    const nonsense = ['', '__:__', '24:00', '9:60', '13:00 PM', '9:05 XM', '12345', '9:05 10:00', '-9:05'];
    expect(nonsense.map((text) => parseTime(text))).toEqual(nonsense.map(() => undefined));
  });
});

describe('typed numbers', () => {
  // Also removes the currencies that a row below adds, and gives "no numbers" its culture, as that
  // test picks none.
  beforeEach(() => void use('de'));

  // In German "1.234" is a thousand, but "12.5" and "0.125" cannot be grouped that way and count
  // as fractions. With both separators present, the last one is the decimal sign.
  test.each([
    ['de', '2,5', 2.5],
    ['de', '1.234', 1234],
    ['de', '1.234,50', 1234.5],
    ['de', '1 234,5', 1234.5],
    ['de', '12.5', 12.5],
    ['de', '0.125', 0.125],
    ['de', '1,234.50', 1234.5],
    ['de', ',5', 0.5],
    ['de', '-1.000.000', -1_000_000],
    ['en', '1,234', 1234],
    ['en', '2,5', 2.5],
    ['fr', '1 234,5', 1234.5],
    ['de-CH', "1'234.50", 1234.5],
    ['en-IN', '12,34,567', 1234567],
    ['de-AT', '1.234', 1234],
    ['de', '1.234,50 €', 1234.5],
    ['fr', '1\u202f234,50\u00a0€', 1234.5],
    ['de', '1.400,-', 1400],
    ['de-CH', 'CHF 25.--', 25],
    ['de', '25,- EUR', 25],
    ['de', '1000 Euro', 1000],
    ['de-CH', "CHF\u00a01'234.50", 1234.5],
    ['en', '-$5', -5],
    ['en', '12.5 %', 12.5],
  ])('%s: "%s" is %d', (culture, text, expected) => {
    use(culture);
    // Must follow `use`, which replaces the settings. It makes CHF a known symbol beside a number.
    Object.assign(App.GlobalWebSettings ?? {}, { Currencies: [{ ID: 2, Symbol: 'CHF' }] });
    expect(parseNumber(text, '%')).toBe(expected);
  });

  test('no numbers', () => {
    // An empty text must not turn into 0, nor "1e5" into 100000, as `Number` would have it. Groups
    // need three digits, which rules out "1.23.456".
    const nonsense = [
      '',
      ' ',
      '-',
      ',',
      '€',
      'abc',
      '12a',
      '1.2.3',
      '1.23.456',
      '1,2,3',
      '5-',
      '1e5',
      '1,5 T€',
    ];
    expect(nonsense.map((text) => parseNumber(text))).toEqual(nonsense.map(() => undefined));
  });

  test.each([
    ['fr', '1.234'],
    ['de-CH', '1,234'],
  ])('%s: "%s" is a fraction in one country and a thousand in another, so it is neither', (culture, text) => {
    use(culture);
    // Guessing wrong would be off by a factor of 1000. In `de` the same "1.234" is clear, since
    // the point is the group sign there.
    expect(parseNumber(text)).toBeUndefined();
  });
});
