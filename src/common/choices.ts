type Entry<Key extends string> = { readonly Caption: string } & Readonly<Record<Key, number>>;

/** A list of the server as the options of a `Select`: `choicesOf(formData.Users, 'IdUser')`. */
export const choicesOf = <Key extends string>(entries: readonly Entry<Key>[] | null | undefined, key: Key) =>
  entries?.map((entry) => ({ id: entry[key], caption: entry.Caption }));
