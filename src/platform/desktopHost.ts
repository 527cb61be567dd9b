/** The desktop program that shows the terminal and the object-details page in a window of its own. */
export interface DesktopHost {
  /** Gives `HostWebSettings` as JSON text. */
  GetSettings?(): string;
  ButtonClick?(key: string, values: unknown): void;
  PostAction?(key: string, values: unknown): void;
  CloseMe?(): void;
}

/** How the page reaches its server and signs in there. A field left out counts as empty. */
export interface HostWebSettings {
  url?: string;
  /** The name by which the server knows the program, such as "TCADashboard". */
  webapiclient?: string;
  /** For one login, from 6.7. */
  authcode?: string;
  /** A ready access token, up to 6.6. */
  token?: string;
}

declare global {
  interface Window {
    desktopHost?: DesktopHost;
  }
}

export const desktopHost = window.desktopHost;

export const isInDesktopHost = desktopHost?.CloseMe !== undefined;

let settings: HostWebSettings | undefined;

export function getHostWebSettings(): HostWebSettings {
  settings ??= readSettings();
  return settings;
}

/** After a log-out the host has to be asked again: its code serves for one login only. */
export function forgetHostWebSettings(): void {
  settings = undefined;
}

function readSettings(): HostWebSettings {
  try {
    return (JSON.parse(desktopHost?.GetSettings?.() ?? '{}') as HostWebSettings | null) ?? {};
  } catch {
    // Without settings the page has no server and no session, and its login says so.
    return {};
  }
}
