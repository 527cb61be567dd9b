/*
 * Answers HTTP requests from data held in memory. `handle` guards `#take`, which finds the
 * matching routes and the user; `#answer` then reads the body, plays a fault if the settings want
 * one, checks the rights and calls the feature. What the feature returns becomes JSON in the
 * user's language, unless it is a `Response` already, and a thrown `Failure` becomes JSON with its
 * own status. `reset` makes the data and the routes bound to them, so the constructor runs it
 * before any request can come.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { activities } from './api/activities';
import { addressDetail } from './api/addressDetail';
import { addresses } from './api/addresses';
import { allocations } from './api/projects/allocations';
import { barcodes } from './api/scanning/barcodes';
import { bills } from './api/bills';
import {
  Failure,
  forbidden,
  type Access,
  type Answer,
  type Call,
  type Feature,
  type Register,
} from './feature';
import { calendar } from './api/calendar';
import { costPlans, fixedCosts } from './api/projects/costs';
import { customizing } from './api/customizing';
import { dashboard } from './api/dashboard';
import { makeData, type Data } from './data';
import { received, toJson } from './dates';
import { documents } from './api/documents';
import { gallery } from './api/views/gallery';
import { items } from './api/items';
import { jobItems } from './api/projects/jobItems';
import { jobs } from './api/projects/jobs';
import { grids } from './api/views/grids';
import { login } from './api/login';
import { microsoft } from './api/views/microsoft';
import { projectPapers } from './api/projects/projectPapers';
import { projects } from './api/projects/projects';
import { resources } from './api/projects/resources';
import { scanning } from './api/scanning/scanning';
import { services } from './api/services';
import { obu } from './api/obu';
import { roomplan } from './api/rooms';
import { session, Sessions } from './api/session';
import { readSettings, standardSettings, type Settings } from './settings';
import { summary } from './api/summaries';
import { say, translate } from './texts';
import { timecard } from './api/timecard/timecard';
import type { LaterVersion } from '../src/core/packagedVersions';
import { userFilters } from './api/userFilters';
import type { User } from './users';
import { views } from './api/views/views';
import { workflow } from './api/workflow';

/** Every feature's paths. */
const features: Feature[] = [
  activities,
  addressDetail,
  addresses,
  allocations,
  barcodes,
  bills,
  calendar,
  costPlans,
  customizing,
  dashboard,
  documents,
  grids,
  fixedCosts,
  gallery,
  items,
  jobItems,
  jobs,
  microsoft,
  projectPapers,
  obu,
  projects,
  roomplan,
  resources,
  scanning,
  services,
  summary,
  timecard,
  userFilters,
  views,
  workflow,
];

/**
 * One registered path. Without `since` it exists in every version.
 */
interface Route {
  method: string;
  pattern: RegExp;
  answer: Answer;
  access: Access;
  since: LaterVersion | undefined;
}

/** Who asks, and for what. */
type Asked = Pick<Call, 'query' | 'token' | 'user'>;

/**
 * Stands for whoever is not signed in. `checkAccess` compares with this very object, so it must be
 * passed on as it is, never as a copy.
 */
const nobody: User = {
  IdUser: 0,
  IdAddress: 0,
  UserName: '',
  UserDisplayName: '',
  LNG: 1,
  GlobalizeCulture: 'en',
};

/**
 * The server that the client talks to, with settings and data of its own. Another one's `sessions` keep its
 * users signed in.
 */
export class Demo {
  /**
   * The features hold this same object, so settings are changed inside it; a new object would not
   * reach them.
   */
  readonly settings: Settings;
  data!: Data;
  #routes: Route[] = [];

  constructor(
    settings: Partial<Settings> = {},
    readonly sessions = new Sessions(),
  ) {
    this.settings = { ...standardSettings, ...settings };
    this.reset();
  }

  /** Brings a fresh copy of the data; who is signed in stays so. */
  reset(): void {
    // A new list for each reset: added to the old one, the new routes would come after those that
    // still answer from the old data.
    const routes: Route[] = [];
    const register =
      (method: string): Register =>
      (path, answer, access = 'user', since) =>
        routes.push({ method, pattern: patternOf(path), answer: answer as Answer, access, since });
    this.data = makeData(this.settings.scale);
    const server = {
      get: register('GET'),
      post: register('POST'),
      put: register('PUT'),
      data: this.data,
      settings: this.settings,
    };
    for (const feature of [session(this.sessions), login(this.sessions), ...features]) feature(server);
    this.#routes = routes;
  }

  /** Takes a request of Node's own server; `next` gets those that are not for this one. */
  readonly handle = (request: IncomingMessage, response: ServerResponse, next?: () => void): void =>
    orRefuse(response, () => this.#take(request, response, next));

  #take(request: IncomingMessage, response: ServerResponse, next?: () => void): void {
    const url = new URL(request.url ?? '/', `http://${request.headers.host ?? 'localhost'}`);
    if (/^\/demo\/?$/.test(url.pathname)) {
      void send(response, this.#control(url.searchParams));
      return;
    }
    // The method is left out here, so that `OPTIONS` finds its way and a known path with a wrong
    // method gives 405 instead of 404.
    const matching = this.#routes.filter(
      ({ pattern, since }) => pattern.test(url.pathname) && (!since || this.#speaks(since)),
    );
    // Unknown paths below `api.json/` stay here and get a JSON 404, even when `next` could take
    // them.
    if (matching.length === 0 && next && !/^\/api\.json\//i.test(url.pathname)) return next();

    // The phone app's pages and those of desktop programs come from elsewhere.
    response.setHeader('Access-Control-Allow-Origin', '*');
    if (request.method === 'OPTIONS') {
      const { 'access-control-request-headers': headers = '*' } = request.headers;
      // Only `PUT` is named, since browsers let GET and POST through without it.
      response
        .writeHead(204, { 'Access-Control-Allow-Headers': headers, 'Access-Control-Allow-Methods': 'PUT' })
        .end();
      return;
    }
    const query = new URLSearchParams(
      [...url.searchParams].map(([name, value]) => [name.toLowerCase(), value]),
    );
    const token = this.#tokenOf(request, query);
    const userName = this.sessions.userNameOf(token);
    // Looked up by name in the present data, so a token from before a reset still finds its user.
    const user = this.data.accounts.find((account) => account.user.UserName === userName)?.user ?? nobody;
    // Before 6.5 dates leave in UTC. The translation works on the finished JSON text, so it
    // reaches texts at any depth, those of failures included.
    const write = (answer: unknown, status?: number): Response =>
      json(translate(toJson(answer, !this.#speaks('6.5')), user), status);
    this.#answer(request, url, matching, { query, token, user })
      .then((answer) => (answer instanceof Response ? answer : write(answer)))
      .catch((error: unknown) => {
        if (error instanceof Failure) return write(error.answer, error.status);
        // Nobody is left to answer when the connection is gone, so such an error is not worth a
        // log entry.
        if (!request.socket.destroyed) console.error(error);
        return write({ Message: 'The demonstration server has a fault.' }, 500);
      })
      .then((answer) => send(response, answer), console.error);
  }

  #speaks(version: LaterVersion): boolean {
    // Compares the numbers in the versions, so 6.10 is newer than 6.9, which a plain comparison of
    // texts would turn around.
    return this.settings.api.localeCompare(version, 'en', { numeric: true }) >= 0;
  }

  /** `/demo/?delay=300&fail=Activities:403` changes settings, `/demo/?reset` brings fresh data. */
  #control(query: URLSearchParams): Response {
    const { reset, signin, ...typed } = Object.fromEntries(query);
    try {
      // `readSettings` throws before anything is assigned, so one wrong name leaves all settings
      // as they were.
      Object.assign(this.settings, readSettings(Object.entries(typed)));
    } catch (error) {
      return json(JSON.stringify({ Message: (error as Error).message }), 400);
    }
    // The scale is used only while the data are made, so a new one needs fresh data.
    if (reset !== undefined || typed.scale !== undefined) this.reset();
    // What a desktop program hands to the page inside it, in place of a sign-in.
    const tickets = signin && {
      token: this.sessions.open(signin, this.settings.expires),
      authcode: this.sessions.issue(signin),
    };
    return json(JSON.stringify(tickets || this.settings, undefined, 2));
  }

  async #answer(request: IncomingMessage, url: URL, matching: Route[], asked: Asked): Promise<unknown> {
    const content = await readAll(request);
    if (this.settings.delay) await wait(this.settings.delay);
    // Comes before the search for a route and the check of rights, so a fault also strikes those
    // who are not signed in.
    const fault = faultOf(url.pathname, this.settings.fail);
    if (fault) return playFault(fault, request);

    const route = matching.find(({ method }) => method === request.method);
    if (!route) {
      throw new Failure(matching.length ? 405 : 404, `There is no ${request.method} ${url.pathname}.`);
    }
    checkAccess(route.access, asked.user);
    // `:id` becomes a number, with 0 for a missing optional part; the other names stay texts in
    // `path`. `decodeURI` keeps `%2F` encoded.
    const { id, ...path } = route.pattern.exec(decodeURI(url.pathname))?.groups ?? {};
    return route.answer({
      ...asked,
      id: Number(id ?? 0),
      path,
      url,
      headers: request.headers,
      body: await readBody(content, request.headers['content-type'] ?? ''),
      since: (version) => this.#speaks(version),
      refuse: (errors) =>
        typeof errors === 'string'
          ? { Success: false, Message: errors, ErrorMessages: null, ID: null }
          : { Success: false, Message: checkInput, ErrorMessages: errors, ID: null },
    });
  }

  /** Links to pictures and documents carry it in their query, beside the user's key. */
  #tokenOf(request: IncomingMessage, query: URLSearchParams): string {
    const { authorization } = request.headers;
    if (authorization) return authorization.replace(/^Bearer /i, '');
    // Without the right key the token counts as missing, and the user is `nobody`.
    return query.get('access_key') === this.sessions.accessKey ? (query.get('access_token') ?? '') : '';
  }
}

const checkInput = say(
  'Bitte prüfen Sie Ihre Eingaben.',
  'Please check your input.',
  'Veuillez vérifier vos saisies.',
);

/**
 * Status 401 asks for a sign-in, 403 tells a signed-in user that a right is missing. Of several
 * rights one is enough.
 */
function checkAccess(access: Access, user: User): void {
  if (access === 'anybody') return;
  if (user === nobody) throw new Failure(401, 'Authorization has been denied for this request.');
  if (access === 'user' || [access].flat().some((right) => user[right])) return;
  throw forbidden();
}

/** What the setting wants to go wrong on this path, if anything. */
function faultOf(path: string, setting: string): string | undefined {
  // The first entry that fits wins: with `Activities:403,List`, `Activities/List` gives 403 and
  // `Jobs/List` 500. An empty setting yields an empty word, which is skipped because every path
  // contains it.
  for (const entry of setting.split(',')) {
    const [word, fault = '500'] = entry.split(':');
    if (word && path.toLowerCase().includes(word.toLowerCase())) return fault;
  }
  return undefined;
}

async function playFault(fault: string, request: IncomingMessage): Promise<Response> {
  if (fault === 'json') return json('{"Caption": "The line broke in the mid');
  if (fault === 'html') {
    // A phone app looks at this very type.
    return new Response('<title>Sign in to this network</title>', {
      headers: { 'Content-Type': 'text/html' },
    });
  }
  if (fault === 'offline') request.socket.destroy();
  // This promise never settles, so nothing is ever sent: `offline` has cut the connection,
  // `silent` leaves the client waiting.
  if (fault === 'offline' || fault === 'silent') return new Promise(() => {});
  throw new Failure(Number(fault), 'The demonstration server was told to fail here.');
}

function patternOf(path: string): RegExp {
  const parts = (path.startsWith('/') ? path : `/api.json/${path}`).replace(/\/$/, '').replaceAll('.', '\\.');
  // The slash belongs to the optional group: `Jobs/:id?` fits `/api.json/Jobs` and
  // `/api.json/jobs/5/`, the latter with `id` 5. Dots are escaped beforehand, so they stand for
  // themselves.
  return new RegExp(`^${parts.replace(/\/:(\w+)(\??)/g, '(?:/(?<$1>[^/]+))$2')}/?$`, 'i');
}

async function readAll(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

async function readBody(content: Buffer, type: string): Promise<unknown> {
  // Comes before the check for emptiness, so an empty upload is still a `Buffer`, while other
  // empty bodies become a record without fields.
  if (type === 'application/octet-stream') return content;
  if (content.length === 0) return {};
  if (type.includes('form')) {
    // `Response` does the parsing; it needs the whole type, which holds the boundary between the
    // fields.
    return new Response(new Uint8Array(content), { headers: { 'Content-Type': type } }).formData();
  }
  try {
    return JSON.parse(content.toString(), (_name, value) => received(value));
  } catch {
    throw new Failure(400, 'The body is not JSON.');
  }
}

function json(text: string, status = 200): Response {
  return new Response(text, { status, headers: { 'Content-Type': 'application/json; charset=utf-8' } });
}

/**
 * Once the head is out no other status can follow, so a failure here closes the connection.
 */
async function send(response: ServerResponse, answer: Response): Promise<void> {
  try {
    response.writeHead(answer.status, { 'Cache-Control': 'no-store', ...Object.fromEntries(answer.headers) });
    response.end(Buffer.from(await answer.arrayBuffer()));
  } catch (error) {
    console.error(error);
    response.destroy();
  }
}

/** Any website can send a request here, with a broken address or host. None may end the server. */
export function orRefuse(response: ServerResponse, answer: () => void): void {
  // Catches only what is thrown at once, such as by `new URL` for a broken host; later errors end
  // in the promise chain of `#take`.
  try {
    answer();
  } catch {
    response.writeHead(400).end();
  }
}
