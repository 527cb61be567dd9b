/** What the stand-in for Microsoft holds: the tour's channel, and the company's document library. */
import type { ChannelMessage, IdentitySet } from '../../../src/views/microsoft/records';
import { library } from '../../standIn';

/**
 * Counted back from the moment of the call, so the data never grows old. 3,600,000 is the number
 * of milliseconds in an hour, and the result is in UTC.
 */
const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
/**
 * Either `user` or `application` is set, and the other is `null`; `planner` is the opposite case.
 */
const person = (displayName: string): IdentitySet => ({ user: { displayName }, application: null });
const planner: IdentitySet = { user: null, application: { displayName: 'Tour Planner' } };
export const clara = person('Clara Hoffmann');
const [anna, jonas, tom] = [person('Anna Keller'), person('Jonas Brückner'), person('Tom Berger')];

/** Twelve, the newest first; so are the replies of each. */
export function makeChannel(): ChannelMessage[] {
  // Starts again with each call, so the ids are the same every time while the dates move along.
  let count = 0;
  // Only the first character decides on the type: the message with `<no signal>` in the middle
  // stays text, because it begins with a letter.
  const message = (
    hours: number,
    from: IdentitySet | null,
    content: string,
    ...replies: ChannelMessage[]
  ) => ({
    id: String(++count),
    createdDateTime: hoursAgo(hours),
    from,
    body: { contentType: content.startsWith('<') ? 'html' : 'text', content },
    replies,
  });
  // Replies are arguments, so they are made before their message and take the lower ids: the first
  // message has id 3, its replies 1 and 2. Order by date, not by id. The last seven run from 3
  // days ago, `Stop 15`, to 9 days ago, `Stop 9`, and so stay older than the 50 hours before them.
  return [
    message(
      3,
      anna,
      'The hall in Valbrune opens its loading bay at 7:00 only. Can we leave later?',
      message(1, anna, 'Good, then 5:30 at the warehouse.'),
      message(2, tom, 'Yes, if the truck is loaded the evening before.'),
    ),
    message(
      9,
      planner,
      '<p><b>The schedule has changed</b></p><ul><li>Sound check at 15:00</li><li>Doors at 18:30</li></ul>' +
        '<script>top.wasAttacked = true</script>',
    ),
    message(26, jonas, 'The desk shows <no signal> on input 12. I am sending a spare stage box.'),
    message(
      30,
      clara,
      '<p>The conductor asks for <i>warmer</i> light on the stands.</p>',
      message(28, jonas, 'The filters are in case 4.'),
    ),
    message(50, null, 'Tom Berger has joined the team.'),
    ...[3, 4, 5, 6, 7, 8, 9].map((days) => message(days * 24, planner, `Stop ${18 - days} is done.`)),
  ];
}

/**
 * `parent` is the item itself and not its id, so a path can be followed upwards without a search.
 */
export interface LibraryItem {
  id: string;
  name: string;
  /** The root has none. */
  parent?: LibraryItem;
  /** A folder has none. */
  content?: Buffer;
  lastModifiedBy: IdentitySet;
  lastModifiedDateTime: string;
}

const stagePlan =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><rect width="96" height="96" fill="#2f6f8f"/>' +
  '<path d="M12 70a36 36 0 0 1 72 0M28 70a20 20 0 0 1 40 0M44 70h8" fill="none" stroke="#fff" stroke-width="6"/></svg>';

/** The root first. The tour's folder is three levels deep. */
export function makeLibrary(): LibraryItem[] {
  const items: LibraryItem[] = [];
  // Returns the item so that it can be the parent of later ones; a folder must therefore be added
  // before what it holds.
  function add(parent: LibraryItem | undefined, id: string, name: string, by: IdentitySet, text?: string) {
    // Compares with `undefined` because an empty text still makes a file, with an empty buffer.
    const content = text === undefined ? undefined : Buffer.from(text);
    // Each item is 31 hours older than the one added before: the root 5 hours, the tour's folder
    // 36. A new line in between shifts all that follow.
    const lastModifiedDateTime = hoursAgo(5 + items.length * 31);
    const item = { id, name, parent, content, lastModifiedBy: by, lastModifiedDateTime };
    items.push(item);
    return item;
  }
  const root = add(undefined, 'top', 'root', anna);
  // This id comes from the shared constant, as other code has to name the same folder.
  const tour = add(root, library.folderOfTour, 'Orchestra tour', anna);
  add(root, 'terms', 'Terms of rental.txt', anna, 'Equipment comes back as it went out.');
  const halls = add(tour, 'halls', 'Halls', jonas);
  add(tour, 'invoices', 'Invoices', clara);
  add(tour, 'schedule', 'Schedule.csv', planner, 'Stop;Sound check;Doors\nValbrune;15:00;18:30\n');
  add(tour, 'seating', 'Seating of the orchestra.svg', clara, stagePlan);
  const valbrune = add(halls, 'valbrune', 'Valbrune', jonas);
  add(halls, 'contacts', 'Caretakers.txt', anna, 'Valbrune: ask at the stage door.');
  add(valbrune, 'bay', 'Loading bay.txt', tom, 'Open from 7:00. No truck above 3.8 m.');
  add(valbrune, 'stage', 'Stage plan.svg', jonas, stagePlan);
  return items;
}
