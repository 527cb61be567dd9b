/** One row of a status view. Whatever else the server puts into it goes back with the request for its menu. */
export interface StatusItemNotification {
  Key: string | number | null;
  /** 0 success, 1 information, from 2 a warning. */
  Errorlevel?: number | null;
  Message?: string | null;
  ObjectCaption?: string | null;
  Date?: string | null;
}

/** The `GridSettings` of a status view: the keys that show, in their order. */
export interface StatusItemViewSettings {
  items?: readonly { key: string | number; icon?: number | null; caption?: string | null }[] | null;
}
