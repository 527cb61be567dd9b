import type { IncomingHttpHeaders } from 'node:http';
import type { LaterVersion } from '../src/core/packagedVersions';
import type { Right, SaveResponse } from '../src/core/records';
import type { Data } from './data';
import type { Settings } from './settings';
import { say } from './texts';
import type { User } from './users';

/** One request, as a feature's path gets it. */
export interface Call<Body = unknown> {
  /** The number at `:id`, 0 when the path ends before it. */
  id: number;
  /** The texts at the path's other `:names`. */
  path: Record<string, string>;
  /** Names in lower case, since the client writes them in more than one way. */
  query: URLSearchParams;
  /** As it was asked for, with the host. */
  url: URL;
  headers: IncomingHttpHeaders;
  /** The JSON record, the `FormData` or the `Buffer` sent. Dates in it read as in the data. */
  body: Body;
  /** Who asks. Where a path needs no sign-in and nobody is signed in, it is a user without any right. */
  user: User;
  /** The access token that came with the request, empty without one. */
  token: string;
  /** Whether the server speaks this Web API version or a newer one. */
  since(version: LaterVersion): boolean;
  /** Refuses a save: a text for each input by its `data-serialize` name, or one for the whole. */
  refuse(errors: Record<string, string> | string): SaveResponse;
}

/** A JSON value, or a `Response` for everything else: a picture, a page, another address. */
export type Answer<Body = unknown> = (call: Call<Body>) => unknown;

/** Who may ask: anybody, the signed-in (when nothing is said), or those with one of the rights. */
export type Access = 'anybody' | 'user' | Right | Right[];

/**
 * Paths are those below `api.json/`; one that begins with a slash is taken from the server's root.
 * `:name` stands for one part of a path, `:name?` for one that may be missing. Servers older than `since` have
 * no such path.
 */
export type Register = <Body = unknown>(
  path: string,
  answer: Answer<Body>,
  access?: Access,
  since?: LaterVersion,
) => void;

export interface Server {
  get: Register;
  post: Register;
  put: Register;
  data: Data;
  settings: Settings;
}

/**
 * Registers the paths of one feature, which is named in the list of `server.ts`. It runs again for each fresh
 * copy of the data, so what it keeps beside them is fresh too.
 * The server's own words come from `say` in `texts.ts`; dates are local texts, see `dates.ts`.
 *
 *     export const activities: Feature = ({ get, post, data }) => {
 *       get('Activities/Details/:id', ({ id }) => found(data.activities.get(id)), 'AllowActivityView');
 *       post<ActivitySaveRequest>(
 *         'Activities/Save',
 *         ({ body, refuse }) => {
 *           if (!body.Caption) return refuse({ Caption: say('Name fehlt.', 'Name is missing.', 'Nom manquant.') });
 *           return saved(data.activities.add(body).IdActivity);
 *         },
 *         'AllowActivityEdit',
 *       );
 *     };
 */
export type Feature = (server: Server) => void;

/** An answer with an error status. */
export class Failure extends Error {
  constructor(
    readonly status: number,
    message = '',
    readonly answer: unknown = { Message: message },
  ) {
    super(message);
  }
}

export const forbidden = (): Failure =>
  new Failure(
    403,
    say(
      'Dazu fehlt Ihnen das Recht.',
      'You do not have the right to do this.',
      'Vous n’avez pas le droit de le faire.',
    ),
  );

/** The record, or status 404 for one that is missing, or hidden from the user who asks. */
export function found<Row>(record: Row | undefined, mayView: (record: Row) => boolean = () => true): Row {
  if (record === undefined || !mayView(record)) {
    throw new Failure(
      404,
      say('Der Datensatz existiert nicht.', 'The record does not exist.', 'L’enregistrement n’existe pas.'),
    );
  }
  return record;
}

/** What a save names by its id, null where it names nothing. */
export const chosen = <Row>(rows: Map<number, Row>, id: number | null | undefined): Row | null =>
  id ? found(rows.get(id)) : null;

export function saved(ID?: number, Message?: string): SaveResponse {
  return { Success: true, Message: Message ?? null, ErrorMessages: null, ID: ID ?? null };
}
