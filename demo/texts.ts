import type { User } from './users';

/**
 * A text in every language: `say('Notiz', 'Note', 'Note')`. The frame writes the one that the user reads, also
 * inside a longer text, so that answers, names of states and refusals alike need not know who asks.
 */
export const say = (german: string, english: string, french: string): string =>
  `⟦${german}¦${english}¦${french}⟧`;

export const translate = (text: string, { LNG }: User): string =>
  text.replace(/⟦(.*?)¦(.*?)¦(.*?)⟧/gs, (_, german: string, english: string, french: string) =>
    LNG === 0 ? german : LNG === 2 ? french : english,
  );

/** How a project or job is named. */
export const numbered = ({ Number, Caption }: { Number: string; Caption: string }): string =>
  `${Number} ${Caption}`;
