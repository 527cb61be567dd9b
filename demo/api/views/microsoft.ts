/*
 * Answers for one channel's messages and one library's files out of arrays in memory. Requests
 * below the Graph path pass a token check first, while those on the SharePoint side go by the id
 * in their address. An upload takes two stages: a session is opened under a token, then portions
 * are put to the session's address until the announced size is reached and `store` files the
 * result. `items` and `uploads` are shared by the handlers, so a finished upload shows in the next
 * listing.
 */
import { randomUUID } from 'node:crypto';
import type { DriveItem } from '../../../src/views/microsoft/records';
import { clara, makeChannel, makeLibrary, type LibraryItem } from '../../data/views/microsoft';
import { Failure, type Call, type Feature } from '../../feature';
import { htmlPage } from '../../pages';
import { channel, graphPath, library } from '../../standIn';
import { microsoftLogin } from './microsoftLogin';

/** What lies beside Graph, on the tenant's own host. Its addresses need no token. */
const sharePointPath = '/microsoft/sharepoint';
const itemPath = `${graphPath}/sites/:site/drives/:drive/items/:item`;

/**
 * The third argument gives the answer Graph's form of error, a code and a message inside `error`.
 */
const graphFailure = (status: number, code: string, message: string) =>
  new Failure(status, message, { error: { code, message } });
const notFound = () => graphFailure(404, 'itemNotFound', 'The resource could not be found.');

const isPicture = ({ name }: LibraryItem) => name.endsWith('.svg');

/**
 * `content` grows with each portion. `size` stays unset until the first one names the total.
 */
interface Upload {
  parent: LibraryItem;
  name: string;
  content: Buffer;
  size?: number;
}

/** The stand-in for Microsoft: sign-in, and as much of Graph as the client asks. */
export const microsoft: Feature = (server) => {
  const { get, post, put } = server;
  const scopesOf = microsoftLogin(server);
  const messages = makeChannel();
  const items = makeLibrary();
  const uploads = new Map<string, Upload>();

  /** One of the scopes is enough. */
  function checkToken({ token }: Call, ...scopes: string[]): void {
    // An unknown token is a 401, a known one without a fitting scope a 403. The message names the
    // first scope passed, so callers put the preferred one there.
    const granted = scopesOf(token);
    if (!granted)
      throw graphFailure(401, 'InvalidAuthenticationToken', 'The token is unknown or has expired.');
    if (!scopes.some((scope) => granted.includes(scope))) {
      throw graphFailure(403, 'Forbidden', `The token lacks the scope ${scopes[0]}.`);
    }
  }

  function itemWith(id = ''): LibraryItem {
    // The root has to stay first in the array; uploads are therefore appended.
    const item = id === 'root' ? items[0] : items.find((other) => other.id === id);
    if (!item) throw notFound();
    return item;
  }

  // `Files.ReadWrite` also allows reading. A caller that passes it as `scope` leaves it as the
  // only one accepted. The token is checked before the ids, so a bad token gets 401 even for an
  // item that does not exist.
  function itemOf(call: Call, scope = 'Files.Read'): LibraryItem {
    checkToken(call, scope, 'Files.ReadWrite');
    const { site, drive, item } = call.path;
    if (site !== library.site || drive !== library.drive) throw notFound();
    // In a path such as `items/ID:/name:/createUploadSession` the id arrives with the colon
    // attached.
    return itemWith(item?.replace(/:$/, ''));
  }

  function toDriveItem(item: LibraryItem, { url, query }: Call): Partial<DriveItem> {
    const { id, name, parent, content, lastModifiedBy, lastModifiedDateTime } = item;
    const address = (kind: string) => `${url.origin}${sharePointPath}/${kind}/${id}`;
    // Having `content` is what makes an item a file. An empty buffer is still truthy, so an empty
    // file does not turn into a folder.
    const whole: DriveItem = {
      id,
      name,
      lastModifiedBy,
      lastModifiedDateTime,
      webUrl: address('page'),
      parentReference: { id: parent?.id },
      ...(content ? { '@microsoft.graph.downloadUrl': address('download') } : { folder: {} }),
    };
    if (query.get('$expand') === 'thumbnails') {
      whole.thumbnails = isPicture(item) ? [{ small: { url: address('thumbnail') } }] : [];
    }
    const selected = query.get('$select')?.split(',');
    // Without `$select` the test gives undefined and `?? true` keeps every field. The selection
    // comes after the expansion, so with a `$select` the thumbnails appear only if it names them.
    return Object.fromEntries(Object.entries(whole).filter(([field]) => selected?.includes(field) ?? true));
  }

  /** A file of the same name gives way. */
  function store({ parent, name, content }: Upload): LibraryItem {
    const change = { content, lastModifiedBy: clara, lastModifiedDateTime: new Date().toISOString() };
    const namesake = items.find((item) => item.parent === parent && item.name === name);
    if (namesake && !namesake.content)
      throw graphFailure(409, 'nameAlreadyExists', 'A folder has this name.');
    // The file is changed in place and keeps its id, so addresses built from that id now lead to
    // the new content.
    if (namesake) return Object.assign(namesake, change);
    const item = { id: randomUUID(), name, parent, ...change };
    items.push(item);
    return item;
  }

  get(
    `${graphPath}/teams/:team/channels/:channel/messages`,
    (call) => {
      checkToken(call, 'ChannelMessage.Read.All');
      const { path, query } = call;
      if (path['team'] !== channel.TeamsTeamID || path['channel'] !== channel.TeamsChannelID)
        throw notFound();
      // Takes from the front of the array, 20 messages unless `$top` says otherwise.
      const last = messages.slice(0, Number(query.get('$top') ?? 20));
      const withReplies = query.get('$expand') === 'replies';
      return {
        value: last.map(({ replies, ...message }) => (withReplies ? { ...message, replies } : message)),
      };
    },
    'anybody',
  );

  get(itemPath, (call) => toDriveItem(itemOf(call), call), 'anybody');

  get(
    `${itemPath}/children`,
    (call) => {
      const folder = itemOf(call);
      // Parents are compared as objects, not by id, so an item must hold the very folder object
      // that is in `items`.
      return {
        value: items.filter(({ parent }) => parent === folder).map((item) => toDriveItem(item, call)),
      };
    },
    'anybody',
  );

  post(
    `${itemPath}/:name/createUploadSession`,
    (call) => {
      const parent = itemOf(call, 'Files.ReadWrite');
      // From the address itself: `path` has "%25" decoded and "%23" not.
      const name = decodeURIComponent(call.url.pathname.split(':/')[1] ?? '');
      // The parent must be a folder. The `+` also rejects an empty name, which is what a path
      // without ":/" leads to.
      if (parent.content || !/^[^"*:<>?/\\|]+$/.test(name)) {
        throw graphFailure(400, 'invalidRequest', 'No file can have this name or place.');
      }
      const id = randomUUID();
      // The session remembers folder and name, so the portions need to bring only bytes and their
      // range.
      uploads.set(id, { parent, name, content: Buffer.alloc(0) });
      return { uploadUrl: `${call.url.origin}${sharePointPath}/upload/${id}` };
    },
    'anybody',
  );

  put<Buffer>(
    `${sharePointPath}/upload/:session`,
    (call) => {
      const { path, headers, body } = call;
      if (headers.authorization) throw graphFailure(401, 'unauthenticated', 'A portion takes no token.');
      const id = path['session'] ?? '';
      const upload = uploads.get(id);
      if (!upload) throw notFound();

      const range = headers['content-range'] ?? '';
      // "bytes 0-99/250" sets the size to 250. Later portions are measured against this first
      // total.
      upload.size ??= Number(range.split('/')[1]);
      const [start, end] = [upload.content.length, upload.content.length + body.length];
      // With 100 bytes held and 50 arriving of 250, this is "bytes 100-149/250". Portions must
      // thus come in order, without gaps or repeats.
      const expected = `bytes ${start}-${end - 1}/${upload.size}`;
      // Written as a negation so that a size that is not a number fails too.
      if (range !== expected || !(end <= upload.size)) {
        throw graphFailure(416, 'invalidRange', `This portion would be "${expected}".`);
      }
      upload.content = Buffer.concat([upload.content, body]);
      if (end < upload.size) return Response.json({ nextExpectedRanges: [`${end}-`] }, { status: 202 });
      // The session ends before the file is stored, so a further portion gets 404, also when
      // `store` has refused because of a folder's name.
      uploads.delete(id);
      return Response.json(toDriveItem(store(upload), call), { status: 201 });
    },
    'anybody',
  );

  get(
    `${sharePointPath}/page/:item`,
    ({ path }) => htmlPage(itemWith(path['item']).name, ['This page stands in for SharePoint.']),
    'anybody',
  );

  for (const [kind, type] of Object.entries({
    download: 'application/octet-stream',
    thumbnail: 'image/svg+xml',
  })) {
    // Both kinds send the same bytes and differ only in the content type. A folder has none and
    // gives 404.
    get(
      `${sharePointPath}/${kind}/:item`,
      ({ path }) => {
        const { name, content } = itemWith(path['item']);
        if (!content) throw notFound();
        // `encodeURIComponent` leaves apostrophes alone, but here they separate the charset from
        // the name, so "it's.svg" must become "it%27s.svg".
        const disposition = `attachment; filename*=UTF-8''${encodeURIComponent(name).replaceAll("'", '%27')}`;
        return new Response(new Uint8Array(content), {
          headers: { 'Content-Type': type, 'Content-Disposition': disposition },
        });
      },
      'anybody',
    );
  }
};
