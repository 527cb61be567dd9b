/** What the saves of several features are refused with. */

import { say } from './texts';

export const missingName = say('Bezeichnung fehlt.', 'Enter a name.', 'Désignation manquante.');

export const endsBeforeStart = say(
  'Das Ende liegt vor dem Anfang.',
  'The end is before the start.',
  'La fin précède le début.',
);

/** For a period that must not be empty either. */
export const endsTooEarly = say(
  'Das Ende liegt nicht hinter dem Anfang.',
  'The end is not after the start.',
  'La fin ne suit pas le début.',
);
