import { expect, test } from 'vitest';
import { Aborted } from '../../core/server/requests';
import { NewestAnswer } from './newestAnswer.svelte';
import { Opening } from '../opening.svelte';

const silence = (signal: AbortSignal) =>
  new Promise<string>((_resolve, reject) => signal.addEventListener('abort', () => reject(new Aborted())));

test('a silent request ends without a word when it is overtaken, or its opening closes', async () => {
  const opening = new Opening();
  const list = new NewestAnswer(silence, opening.signal);
  await Promise.all([list.load(), list.load(() => Promise.resolve('newest'))]);
  const last = list.load();
  opening.close();
  await Promise.all([last, list.load()]);
  expect([list.answer, list.errorHandling]).toEqual(['newest', '']);
});
