interface Numbered {
  Number?: string | number | null;
  Caption?: string | null;
}

/** How a project or job is named in a title: its number and its name. */
export const numbered = (record: Numbered | null | undefined): string =>
  [record?.Number, record?.Caption].filter(Boolean).join(' ');
