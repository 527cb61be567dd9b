/*
 * Sends forms whose steps settle at once, without a server, and checks what the caller gets back,
 * what the form's errors hold and what is thrown. Each test makes its own form, so no lock or
 * message carries over. The one refusal is shared, so that a test can recognise it by identity.
 */
import { expect, test, vi } from 'vitest';
import { RequestFailure } from '../../core/server/requests';
import { FormState } from './formState.svelte';

const refusal = new RequestFailure(200, 'OK', {
  Success: false,
  Message: 'No.',
  ErrorMessages: { Qty: 'Too many' },
});
/**
 * A function, since a promise rejected here already would count as unhandled before any test takes
 * it.
 */
const refuse = () => Promise.reject(refusal);

test('a form is sent once, whatever is pressed while it goes and after it has gone', async () => {
  const form = new FormState();
  const steps = vi.fn(() => Promise.resolve());
  // The first call sets `sending` before it first waits, so the other two find the form locked.
  expect(await Promise.all([form.send(steps), form.send(steps), form.sendDelete(steps)])).toEqual([
    true,
    false,
    false,
  ]);
  expect(await form.send(steps)).toBe(false);
  expect([steps.mock.calls.length, form.isOpen, form.sending]).toEqual([1, false, 'save']);
});

test('a refusal shows until the next try, and a form that stays open can be sent again', async () => {
  const form = new FormState();
  const said = () => [form.errors.message?.lines[0], form.errors.messageOf('Qty')];
  expect(await form.send(refuse)).toBe(false);
  expect(said()).toEqual(['No.', 'Too many']);
  expect(await form.send(() => Promise.resolve(), { staysOpen: true })).toBe(true);
  expect(said()).toEqual([undefined, undefined]);
  expect(await form.send(() => Promise.resolve())).toBe(true);
});

test('a wrong field stops a save but no delete', async () => {
  const form = new FormState();
  // `send` asks this check, `sendDelete` does not.
  form.errors.watch(() => false);
  const steps = vi.fn(() => Promise.resolve());
  expect([await form.send(steps), await form.sendDelete(steps)]).toEqual([false, true]);
  expect(steps).toHaveBeenCalledOnce();
});

test('the page gets a fault of ours, and the refusal of a form that is closed by then', async () => {
  const form = new FormState();
  await expect(form.send(() => Promise.reject(new TypeError()))).rejects.toBeInstanceOf(TypeError);
  const sent = form.send(refuse);
  // Closed while the step is pending: the catch then throws the refusal on instead of showing it.
  form.close();
  await expect(sent).rejects.toBe(refusal);
  expect(form.errors.message).toBeNull();
});
