import { App } from '../app.svelte';
import { texts } from '../language/texts';
import { AccTErr, FileGone, RequestFailure } from './transport';
import { byVersion } from '../versions';

const labels = texts({
  sessionEnded: ['Accesstoken expired', 'Access Token expired', "Jeton d'accès expiré"],
  refused: [
    'Der Benutzer konnte nicht angemeldet werden.',
    'The user could not be logged in.',
    "L'utilisateur n'a pas pu être connecté.",
  ],
  wrongPassword: ['Falscher Benutzername oder Passwort.', 'Wrong user name or password.'],
  noConnection: [
    'Es konnte keine Verbindung zum Server aufgebaut werden.',
    'A connection to the server could not be established.',
  ],
  connectionError: ['Verbindungsfehler', 'Connection error', 'Erreur de connexion'],
  mayBeSaved: [
    'Vielleicht ist es trotzdem gespeichert.',
    'It may have been saved all the same.',
    "C'est peut-être enregistré malgré tout.",
  ],
  error: ['Fehler', 'Error', 'Erreur'],
  proxy: [
    'Vor dem Server steht eine Anmeldeseite, an der die App auch nach der Anmeldung nicht vorbeikommt.',
    'A sign-in page stands in front of the server, and the app does not get past it even after signing in.',
    "Une page de connexion se trouve devant le serveur, et l'application ne la franchit pas, même après la connexion.",
  ],
});

const rules = byVersion<{
  form: 'short' | 'connection' | 'error';
  showsReason: boolean;
  refused: 'refused' | 'wrongPassword';
  listsInputs: boolean;
}>({
  '6.0': { form: 'short', showsReason: false, refused: 'wrongPassword', listsInputs: false },
  '6.1': { showsReason: true },
  '6.3': { form: 'connection' },
  '6.5': { listsInputs: true },
  '6.7': { form: 'error', refused: 'refused' },
});

interface ErrorBody {
  error?: string;
  error_description?: string;
  Message?: string;
}

/** What went wrong, and behind it what helps only whoever looks into it, such as the server's address. */
export class ErrorText {
  constructor(
    readonly reason: string,
    readonly details: string,
    /** Another try would end the same way. */
    readonly needsReload?: boolean,
  ) {}

  toString(): string {
    return this.reason + this.details;
  }
}

/** What an error reads, with or without details. */
export type Reason = string | ErrorText;

/** Tells the user what went wrong, whatever it was. */
export function getAjaxErrorText(failure: unknown): Reason {
  const text = wordsFor(failure);
  const mayBeSaved = failure instanceof RequestFailure && failure.mayBeSaved;
  if (!mayBeSaved && !needsReload(failure)) return text;
  const { reason, details } = typeof text === 'string' ? { reason: text, details: '' } : text;
  if (!mayBeSaved) return new ErrorText(reason, details, true);
  return new ErrorText(`${reason.replace(/\.$/, '')}. ${labels.mayBeSaved} `, details.trimStart());
}

/** What a script has done wrong it does again, like a file that is gone. */
function needsReload(failure: unknown): boolean {
  if (failure instanceof RequestFailure) return failure instanceof FileGone;
  return failure instanceof Error && !(failure instanceof AccTErr);
}

function wordsFor(failure: unknown): Reason {
  if (failure instanceof AccTErr) return labels.sessionEnded;
  // The phone's own upload does not say what went wrong.
  if (!(failure instanceof RequestFailure) || !failure.statusText)
    return 'An error occurred. Error not defined.';
  const { status, statusText, answer } = failure;
  if (statusText === 'proxy') return labels.proxy;
  // A refusal's own message is all that there is to say.
  if (answer?.Message) return answer.Message;

  const server = App.AccessServer ?? '';
  const { error, error_description, Message } = (failure.responseJSON ?? {}) as ErrorBody;
  if (rules.form === 'short' && status === 0 && statusText === 'error') {
    return new ErrorText(labels.noConnection, `(timeout) (${server})`);
  }
  if (error === 'invalid_grant') return (rules.showsReason && error_description) || labels[rules.refused];
  if (rules.form === 'short') {
    return new ErrorText(
      labels.connectionError,
      ` (${statusText}) (Code: ${status}) ${Message ? `(Message: ${Message})` : ''}`,
    );
  }
  const place = `server: ${server}${Message ? `, message: ${Message}` : ''})`;
  if (rules.form === 'error' && status > 0) {
    // Newer connections bring no status text, and "error" stands in its place.
    const cause = statusText === 'error' ? '' : `: ${statusText}`;
    return new ErrorText(`${labels.error} ${status}${cause}`, `(${place}`);
  }
  return new ErrorText(labels.connectionError, ` (${statusText} , code: ${status}, ${place}`);
}

/** Those of several requests, each once. */
export const distinctReasons = (reasons: readonly Reason[]): Reason[] => [
  ...new Map(reasons.map((reason) => [String(reason), reason])).values(),
];

/** For a `catch`: the text of a failed request. Anything else is thrown on, to the page's own handler. */
export function textOrRethrow(failure: unknown): Reason {
  if (!(failure instanceof RequestFailure)) throw failure;
  return getAjaxErrorText(failure);
}

/** What a form says above its inputs: the message and, where the version lists them, what is wrong with each refused input. */
export function getErrorLines(failure: unknown): Reason[] {
  const { Message, ErrorMessages } = (failure instanceof RequestFailure && failure.answer) || {};
  const lines = [Message, ...Object.values(ErrorMessages ?? {})].flatMap((line) => line || []);
  if (lines.length === 0) return [getAjaxErrorText(failure)];
  return rules.listsInputs ? lines : lines.slice(0, 1);
}
