/*
 * Checks the texts that users read when a request, a login or a save fails, for several versions
 * of the server. Each test loads the modules within `importAt`, builds a failure by hand and
 * compares the text, or the parts of it, that come out. The wording, the language and the amount
 * of detail depend on the version and on `LNG`.
 */
import { expect, test } from 'vitest';
import { importAt } from '../../testing/setup';

const refused = { error: 'invalid_grant' };
const locked = { error: 'invalid_grant', error_description: 'Locked.' };
const server = location.origin;

// The same refusal reads differently by version: from 6.1 on, the server's own description is
// shown if there is one, while 6.0 keeps to its fixed sentence. A status text of `error` carries
// no reason, so at 6.7 a 502 reads just `Error 502`.
test.each([
  ['6.7', 1, 404, 'Not Found', undefined, `Error 404: Not Found(server: ${server})`],
  ['6.7', 1, 404, 'Not Found', { Message: 'Gone' }, `Error 404: Not Found(server: ${server}, message: Gone)`],
  ['6.7', 1, 502, 'error', undefined, `Error 502(server: ${server})`], // newer connections bring no reason
  ['6.7', 2, 0, 'timeout', undefined, `Erreur de connexion (timeout , code: 0, server: ${server})`],
  ['6.7', 1, 400, 'Bad Request', refused, 'The user could not be logged in.'],
  ['6.7', 1, 400, 'Bad Request', locked, 'Locked.'],
  ['6.7', 1, 200, 'OK', { Success: false, Message: 'Not today.' }, 'Not today.'],
  [
    '6.6',
    1,
    500,
    'Oops',
    { Message: 'A' },
    `Connection error (Oops , code: 500, server: ${server}, message: A)`,
  ],
  ['6.6', 0, 400, 'Bad Request', refused, 'Falscher Benutzername oder Passwort.'],
  [
    '6.2',
    1,
    0,
    'error',
    undefined,
    `A connection to the server could not be established.(timeout) (${server})`,
  ],
  ['6.2', 0, 500, 'Oops', { Message: 'A' }, 'Verbindungsfehler (Oops) (Code: 500) (Message: A)'],
  ['6.1', 1, 400, 'Bad Request', locked, 'Locked.'],
  ['6.1', 1, 400, 'error', locked, 'Locked.'], // newer connections bring no status text
  ['6.0', 1, 400, 'Bad Request', locked, 'Wrong user name or password.'],
])('at %s, language %s: %s %s %o', async (version, LNG, status, statusText, body, text) => {
  await importAt(version, async () => {
    // Imported in here rather than at the top, so that the settings, the failure class and the
    // function under test all belong to the modules loaded for this version.
    const { App } = await import('../app.svelte');
    const { getAjaxErrorText } = await import('./failures');
    const { RequestFailure } = await import('./requests');
    App.GlobalWebSettings = { LNG, GlobalizeCulture: 'en' };
    // The result is either a plain string or an object with separate parts; `String` brings both
    // to the one line compared here.
    expect(String(getAjaxErrorText(new RequestFailure(status, statusText, body)))).toBe(text);
  });
});

test.each([
  ['6.7', 502, 'Bad Gateway', 'Error 502: Bad Gateway'],
  ['6.7', 0, '', 'An error occurred. Error not defined'], // the phone's own upload does not say what went wrong
  ['6.6', 502, 'Bad Gateway', 'Connection error'],
  ['6.2', 0, 'error', 'A connection to the server could not be established'],
  ['6.2', 504, 'error', 'Connection error'],
])('at %s a lost save reads so in the words for %s %s', async (version, status, statusText, reason) => {
  await importAt(version, async () => {
    const { App } = await import('../app.svelte');
    const { getAjaxErrorText } = await import('./failures');
    const { RequestFailure } = await import('./requests');
    App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en' };
    // Marks a request that may have reached the server before it failed. The text must then add
    // that the data may have been saved, whatever the reason was.
    const failure = Object.assign(new RequestFailure(status, statusText), { mayBeSaved: true });
    expect(getAjaxErrorText(failure)).toMatchObject({
      reason: `${reason}. It may have been saved all the same. `,
    });
  });
});

test('only a new page helps where a file is gone or a script has a fault', async () => {
  await importAt('6.7', async () => {
    const { getAjaxErrorText } = await import('./failures');
    const { AccTErr, FileGone, RequestFailure } = await import('./transport');
    // The order counts, as the first two are the ones expected to need a new page. Both `FileGone`
    // and the plain failure carry a 404, so the class decides and not the status.
    const failures = [
      new FileGone(404, 'error'),
      new TypeError('undefined'),
      new RequestFailure(404, 'error'),
      new AccTErr(),
    ];
    const needReload = failures.filter((failure) => {
      const text = getAjaxErrorText(failure);
      // Plain strings, which some failures give, have no such flag and count as not needing a new
      // page.
      return typeof text === 'object' && text.needsReload;
    });
    expect(needReload).toEqual(failures.slice(0, 2));
  });
});

test.each([
  ['6.4', ['Check your entries.']],
  ['6.5', ['Check your entries.', 'Enter a name.']],
])('a form at %s says of a refused save: %o', async (version, lines) => {
  await importAt(version, async () => {
    const { getErrorLines } = await import('./failures');
    const { RequestFailure } = await import('./requests');
    // A refusal can come with status 200; `Success` tells it apart. At 6.4 only the message is
    // shown, from 6.5 on the texts for the single fields follow it.
    const answer = {
      Success: false,
      Message: 'Check your entries.',
      ErrorMessages: { Caption: 'Enter a name.' },
    };
    expect(getErrorLines(new RequestFailure(200, 'OK', answer))).toEqual(lines);
  });
});

test('whatever it is, there is a text', async () => {
  await importAt('6.7', async () => {
    const { getAjaxErrorText } = await import('./failures');
    const { AccTErr } = await import('./requests');
    expect(getAjaxErrorText(new AccTErr())).toBe('Accesstoken expired');
    // Even without any error object there is a sentence to show. `toBe` also makes sure that it is
    // a plain string.
    expect(getAjaxErrorText(undefined)).toBe('An error occurred. Error not defined.');
  });
});

test('the reason of a failed request stands apart from what only helps to look into it', async () => {
  await importAt('6.7', async () => {
    const { getAjaxErrorText } = await import('./failures');
    const { RequestFailure } = await import('./requests');
    const details = `(server: ${server}, message: Gone)`;
    // No language is set in this test, and the reason comes in German, as it does for language 0
    // in the first table.
    const failure = new RequestFailure(404, 'Not Found', { Message: 'Gone' });
    expect(getAjaxErrorText(failure)).toMatchObject({ reason: 'Fehler 404: Not Found', details });
  });
});
