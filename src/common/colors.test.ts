/*
 * Checks how colours of the server become CSS, which texts are refused, and whether black or white
 * is put on a ground.
 */
import { expect, test } from 'vitest';
import { DecimalColorToHTMLcolor, GetFontColorFromHtmlBackgroundColor, toColor } from './colors';

// -65536 and 4294901760 are the same 32 bits, read with and without a sign. The alpha byte is
// dropped.
test.each([
  [null, '#FFFFFF'],
  [-1, '#FFFFFF'],
  [-65536, '#FF0000'],
  [4294901760, '#FF0000'],
  [0x00ff0000, '#FF0000'],
  [-16776961, '#0000FF'],
  [0, '#000000'],
])('the colour %s is %s', (color, expected) => {
  expect(DecimalColorToHTMLcolor(color)).toBe(expected);
});

// "#nothex" holds no pair of hex digits, so its channels count as 0 and it is treated as black.
test.each([
  ['#FFFFFF', '#000000'],
  ['#fff', '#000000'],
  ['#00007F', '#FFFFFF'],
  ['rgb(255, 255, 0)', '#000000'],
  ['rgba(0, 0, 127, 0.5)', '#FFFFFF'],
  ['#nothex', '#FFFFFF'],
])('on %s one reads %s', (ground, expected) => {
  expect(GetFontColorFromHtmlBackgroundColor(ground)).toBe(expected);
});

test.each([
  [-65536, '#FF0000'],
  [0, '#000000'],
  [' #fA0 ', '#fA0'],
  ['LightBlue', 'LightBlue'],
  ['rgba(0, 0, 127, 0.5)', 'rgba(0, 0, 127, 0.5)'],
  [null, undefined],
  ['', undefined],
  ['red;position:fixed;width:100vw;height:100vh', undefined],
  ['rgb(0,0,0);top:calc(0)', undefined],
  ['url(//elsewhere.example/seen)', undefined],
])("the server's %j paints as %s", (value, expected) => {
  expect(toColor(value)).toBe(expected);
});
