import type { ActivityListEntry } from './records';

/** Up to 6.4 the server calls the party `Regarding`. */
type Answer = ActivityListEntry & { Regarding?: string | null };

const toEntry = ({ Regarding, Address = Regarding, ...entry }: Answer): ActivityListEntry => ({
  ...entry,
  Address,
});

/** Every list of activities arrives here. The code behind it knows only the newest server's names. */
export async function toEntries(answer: Promise<Answer[] | null>): Promise<ActivityListEntry[]> {
  return ((await answer) ?? []).map(toEntry);
}
