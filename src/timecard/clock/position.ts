import { App } from '../../core/app.svelte';
import { LoggedOut, saveData } from '../../core/server/requests';
import { sessionSignal } from '../../core/session/loginData';
import { texts } from '../../core/language/texts';
import { isInDesktopHost } from '../../platform/desktopHost';
import { phone } from '../../platform/phone';
import { getCurrentPosition, type NoPosition, type Position } from '../../platform/position';
import { rules } from '../rules';

const labels = texts({
  failed: [
    'Geo-Koordinaten konnten nicht ermittelt werden.',
    'The geo-coordinates could not be determined.',
    "Les coordonnées géographiques n'ont pas pu être déterminées.",
  ],
  activate: [
    'Aktivieren Sie in den Geräteeinstellungen die Ortungsfunktion.',
    'Activate the location function in the device settings.',
    "Activez la fonction de localisation dans les paramètres de l'appareil.",
  ],
});

interface Located {
  position?: Position | undefined;
  /** Why there is none, though one is wanted. */
  warning?: string | undefined;
}

function warningOf({ message }: NoPosition): string {
  if (!message) return labels.failed;
  // With its location function off, Android only lets the time run out.
  const isSwitchedOff = message.includes('Timeout') && phone?.device.system === 'Android';
  return `${labels.failed} ${isSwitchedOff ? labels.activate : `(${message})`}`;
}

/**
 * The position for a clocking, where the user's settings ask for one. It throws when the session ends meanwhile: the
 * clocking would carry the next person's token.
 */
export async function locate(): Promise<Located> {
  const isWanted = rules.sendsPosition && App.GlobalWebSettings?.SendGeoLocationOnTCAStart;
  if (!isWanted || App.isTCAMode || isInDesktopHost) return {};
  const session = sessionSignal();
  App.currentOpenConnections++;
  const located = await getCurrentPosition(session)
    .then(
      (position) => ({ position }),
      (failure: NoPosition) => ({ warning: warningOf(failure) }),
    )
    .finally(() => App.currentOpenConnections--);
  if (session.aborted) throw new LoggedOut();
  return located;
}

/** The next person, or a terminal's log-out, may be waiting for it. */
export const postClocking = (path: string, body: object) => saveData(path, body, { givesUpEarly: true });

/** The server takes these values as they are, not encoded. */
export function clockingPath(path: string, query: string[], position: Position | undefined): string {
  const parts = position ? [...query, `lat=${position.latitude}`, `long=${position.longitude}`] : query;
  return parts.length > 0 ? `${path}?${parts.join('&')}` : path;
}

/** The same for a body. */
export const coordinatesOf = (position: Position | undefined) => ({
  Lat: position?.latitude ?? 0,
  Long: position?.longitude ?? 0,
});
