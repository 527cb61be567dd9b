/**
 * How the client is cut into files. Left alone, the bundler makes one of every widget that two screens share. A screen
 * then takes up to sixty requests, and each costs a phone as much time as several kilobytes of script.
 */
import { readdirSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { normalizePath, type Rolldown } from 'vite';

const sources = normalizePath(fileURLToPath(new URL('../src/', import.meta.url)));
const files = readdirSync(sources, { recursive: true, encoding: 'utf8' }).map(normalizePath);

/** Takes the modules whose path below `src/` begins in one of these ways. */
function within(...beginnings: string[]): (id: string) => boolean {
  // A module that has moved would otherwise change its chunk unnoticed.
  const stale = beginnings.find((beginning) => !files.some((file) => file.startsWith(beginning)));
  if (stale) throw new Error(`build/chunks.ts names src/${stale}, which is not there.`);
  return (id) => beginnings.some((beginning) => normalizePath(id).startsWith(sources + beginning));
}

const isWidget = within('ui/', 'common/');

/** Heavy or rare: they come when they first show. */
const isLoadedApart = within(
  'ui/fields/dates/Calendar.',
  'ui/fields/richText/RichTextEditor.',
  'ui/fields/richText/RichTextTools.',
  'ui/fields/richText/richTextFormat.',
  'ui/fields/richText/cleanHtml.',
  'ui/timelines/',
);

/** Smaller than the request that each would cost the screens that share it. */
const isTiny = within(
  'activities/entries.',
  'items/labels.',
  'projects/changes.',
  'projects/job.',
  'timecard/clock/EndCorrectionPane.',
  'timecard/day/ShortButton.',
);

/**
 * A module goes to the first group that names it or needs it; all others stay with the screens that use them. The
 * dashboard takes `start` and `agenda`, the address book `start` and `lists`: whatever joins these counts against the
 * 75 KB before the first list.
 */
export const groups: Rolldown.CodeSplittingGroup[] = [
  {
    name: 'start',
    test: within(
      'main.',
      'core/session/',
      'shell/push.',
      'common/links/links.',
      'core/loadFiles.',
      'common/answers/newestAnswer.',
      'common/entryKey.',
      'common/opening.',
      'common/time/dates.',
      'common/values.',
      'ui/Card.',
      'ui/EmptyState.',
      'ui/Loaded.',
      'ui/lists/ListRow.',
      'ui/lists/LongList.',
      'ui/Section.',
      'ui/fields/formState.',
    ),
  },
  {
    name: 'lists',
    test: within(
      'common/answers/userFilter.',
      'ui/lists/ListScreen.',
      'ui/lists/Table.',
      'ui/buttons/UserFilterButton.',
      'ui/fields/SearchInput.',
      'addresses/addressBook.',
      'addresses/entries.',
    ),
  },
  { name: 'agenda', test: within('calendar/agenda/', 'common/time/followToday.', 'dashboard/rules.') },
  { name: 'forms', test: (id) => isTiny(id) || (isWidget(id) && !isLoadedApart(id)) },
  { name: 'logins', test: within('login/'), minShareCount: 2 },
  // The dashboard asks for messages at every start, and seldom has one to show.
  { name: 'workflow', test: within('workflow/dialog.') },
  { name: 'workflowPane', test: within('workflow/WorkflowDialogPane.') },
  {
    name: 'addressInputs',
    test: within(
      'addresses/actionButtons.',
      'addresses/address.',
      'addresses/crmLabels.',
      'addresses/partyIds.',
      'addresses/picker.',
      'addresses/AddressInputs.',
      'addresses/AddressPickerPane.',
      'addresses/PartyField.',
    ),
  },
];

/**
 * Who takes one thing from a feature's index, or from Svelte's, does not load the rest. Without the second rule the start
 * carries its custom elements and all its bindings.
 */
export const moduleSideEffects = [
  /[\\/]src[\\/]\w+[\\/]index\.ts$/,
  /[\\/]svelte[\\/]src[\\/](reactivity[\\/]|internal[\\/]client[\\/](dom[\\/]|index\.js))/,
].map((test) => ({ test, sideEffects: false }));
