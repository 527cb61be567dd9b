/*
 * Checks what `NewestAnswer` does with requests that are overtaken, aborted or refused, and what
 * it then says about a saved record.
 */
import { expect, test, vi } from 'vitest';
import { Aborted, RequestFailure } from '../../core/server/requests';
import { NewestAnswer } from './newestAnswer.svelte';
import { Opening } from '../opening.svelte';

/**
 * Never answers, and rejects only when its signal fires later, as a request does that is given up.
 */
const silence = (signal: AbortSignal) =>
  new Promise<string>((_resolve, reject) => signal.addEventListener('abort', () => reject(new Aborted())));

test('a silent request ends without a word when it is overtaken, or its opening closes', async () => {
  const opening = new Opening();
  const list = new NewestAnswer(silence, opening.signal);
  await Promise.all([list.load(), list.load(() => Promise.resolve('newest'))]);
  const last = list.load();
  opening.close();
  // The load after closing returns before it asks. Otherwise `silence` would leave the test
  // waiting.
  await Promise.all([last, list.load()]);
  expect([list.answer, list.errorHandling]).toEqual(['newest', '']);
});

test('after a save it tells whether the record is missing, unless the user has gone on', async () => {
  const ask = vi.fn(() => Promise.resolve([1, 2]));
  const list = new NewestAnswer(ask);
  const isMissing = (id: number) => list.loadAfterSave(id, (rows) => rows);
  expect([await isMissing(1), await isMissing(3)]).toEqual([false, true]);
  const overtaken = isMissing(3);
  // Clears `saved`, so the overtaken call gives false although 3 is not among the rows.
  await list.load();
  expect(await overtaken).toBe(false);
  ask.mockRejectedValueOnce(new RequestFailure(500, 'Down', null));
  // Record 1 would be in the rows, but after a failed load it counts as missing.
  expect(await isMissing(1)).toBe(true);
});

test('a list that loads as after a save, though nothing is saved, may be left before its first answer', async () => {
  const list = new NewestAnswer(silence);
  const isMissing = list.loadAfterSave(undefined, (text) => text.split(' '));
  list.abort();
  // Without a key `keysOf` is not called. It would fail here, as there is no answer to split.
  expect(await isMissing).toBe(false);
});
