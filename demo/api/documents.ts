/*
 * Stores uploaded files, lists them for the object they hang on and delivers them as thumbnail,
 * image or download. A document is tied to its object by a table number and an id, which upload
 * and list derive in the same way. Delivery goes through picture and content, so the response
 * headers are set in one place. Most delivery paths are open to anybody at registration and rely
 * on readable for the decision.
 */
import { found, Failure, saved, type Call, type Feature } from '../feature';
import { isPublished, tableIds, type Document } from '../data/documents';
import { drawing } from '../drawings';
import { say } from '../texts';

/** Files and pictures that hang on addresses, items, projects and others. */
export const documents: Feature = ({ get, post, data }) => {
  /** The client names a table by its word or by its number. */
  const tableOf = (text: string | null): number => tableIds[text as keyof typeof tableIds] ?? Number(text);

  get('ShortCuts/List2Object/:id', ({ id, query }) => {
    // A word such as the client uses is looked up in tableIds; any other text is read as a number,
    // so '7' gives 7. A missing table gives 0.
    const table = tableOf(query.get('table'));
    return [...data.documents.values()]
      .filter((document) => document.table === table && document.object === id)
      .map(({ Id, Caption, Description, Filename, IsImage }) => ({
        Id,
        IdT: 22,
        Caption,
        PreCaption: '',
        PostCaption: Filename,
        Description,
        Filename,
        IsImage,
      }));
  });

  // Lives as long as the registered feature and is shared by all users: once a name has been
  // turned away, the next upload of that name is taken, whoever sends it.
  const checked = new Set<string>();

  post<FormData>('ShortCuts/Upload/:id', ({ id, query, body, refuse }) => {
    const file = body.get('file');
    // A form field can also be missing or plain text, and neither has a name or a type to work
    // with.
    if (!(file instanceof File)) throw new Failure(400, 'The file is missing.');
    if (/\.(exe|bat|cmd|msi)$/i.test(file.name)) {
      throw new Failure(
        415,
        say(
          'Programme werden nicht angenommen.',
          'Programs are not accepted.',
          'Les programmes sont refusés.',
        ),
      );
    }
    // For a look at refusals: a file with "later" in its name is taken at the second attempt.
    if (/later/i.test(file.name) && !checked.has(file.name)) {
      checked.add(file.name);
      return refuse(
        say(
          'Die Datei wird noch geprüft.',
          'The file is still being checked.',
          'Le fichier est en cours de vérification.',
        ),
      );
    }
    // An empty caption falls back to the file name too. The file itself is kept with the entry,
    // and picture later prefers it to a drawing.
    const { Id } = data.documents.add({
      Caption: query.get('caption') || file.name,
      Description: '',
      Filename: file.name,
      IsImage: file.type.startsWith('image/'),
      table: tableOf(query.get('table')),
      object: id,
      file,
    });
    return saved(Id);
  });

  // Without an uploaded file a drawing is made from the entry, sent as SVG.
  const picture = (document: Document): Response =>
    document.file
      ? content(document.file, document.file.type)
      : content(drawing(document), 'image/svg+xml; charset=utf-8');

  // The terminal shows its users before anybody has signed in.
  get('/ShortCuts/thumb2/:id', ({ id }) => picture(found(data.documents.get(id))), 'anybody');

  function readable({ id, user }: Call): Document {
    const document = data.documents.get(id);
    // Signed-in users have an id above 0 and may read any document. Others get published ones; for
    // them an unknown id ends in the same 401 as an unpublished document, so the answer does not
    // reveal which ids exist.
    if (user.IdUser > 0 || (document && isPublished(document))) return found(document);
    throw new Failure(401, 'Authorization has been denied for this request.');
  }

  get('/ShortCuts/thumb/:id', (call) => picture(readable(call)), 'anybody');
  get('/ShortCuts/image/:id', (call) => picture(readable(call)), 'anybody');
  get(
    '/ShortCuts/download/:id',
    (call) => {
      const document = readable(call);
      // An entry with neither a file nor a picture is delivered as a short text built from its
      // caption.
      const answer =
        document.file || document.IsImage
          ? picture(document)
          : content(`${document.Caption}\n\nMade up for the demonstration.\n`, 'text/plain; charset=utf-8');
      // The name is percent-encoded as UTF-8, because header values cannot hold arbitrary
      // characters: 'Plan ü.pdf' becomes 'Plan%20%C3%BC.pdf'.
      answer.headers.set(
        'Content-Disposition',
        `attachment; filename*=UTF-8''${encodeURIComponent(document.Filename)}`,
      );
      return answer;
    },
    'anybody',
  );
};

/** What somebody has uploaded may run nothing on the client's own origin. */
function content(body: BodyInit, type: string): Response {
  return new Response(body, {
    headers: {
      'Content-Type': type,
      'Content-Security-Policy': 'sandbox',
      'X-Content-Type-Options': 'nosniff',
    },
  });
}
