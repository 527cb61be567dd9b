/** Where the device is, in degrees. */
export interface Position {
  latitude: number;
  longitude: number;
}

/** The device does not tell where it is. The message is its own, and may be empty. */
export class NoPosition extends Error {}

const options = { maximumAge: 10_000, timeout: 27_000, enableHighAccuracy: true };

/** Our own limit: the device's time-out begins only once the user has answered the request for permission, if ever. */
const longestWait = 60_000;

/** Gives nothing where the device answers without coordinates, or when the signal ends the wait. */
export function getCurrentPosition(signal: AbortSignal): Promise<Position | undefined> {
  const waiting = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  return new Promise<Position | undefined>((resolve, reject) => {
    if (!navigator.geolocation) return reject(new NoPosition());
    timer = setTimeout(() => reject(new NoPosition()), longestWait);
    signal.addEventListener('abort', () => resolve(undefined), { signal: waiting.signal });
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => {
        const { latitude, longitude }: Partial<Position> = coords ?? {};
        resolve(latitude == null || longitude == null ? undefined : { latitude, longitude });
      },
      ({ message }) => reject(new NoPosition(message)),
      options,
    );
  }).finally(() => {
    clearTimeout(timer);
    waiting.abort();
  });
}
