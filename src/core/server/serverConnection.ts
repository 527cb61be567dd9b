/** How the phone app reaches its server. iOS may clear the app's own storage; the platform's keeps a copy. */
import type { PhonePlatform } from '../../platform/phone';

interface ServerConnection {
  serveraddress: string;
  trustunsecurecertificate: boolean;
}

/** Nothing for a copy that is missing or broken: the user then enters the address once more. */
export async function readKeptConnection({ storage }: PhonePlatform): Promise<ServerConnection | undefined> {
  try {
    const kept = JSON.parse((await storage.get('serverConnection')) ?? 'null') as {
      serveraddress?: string;
      trustunsecurecertificate?: unknown;
    } | null;
    if (!kept?.serveraddress || !('trustunsecurecertificate' in kept)) return undefined;
    const { serveraddress, trustunsecurecertificate } = kept;
    return { serveraddress, trustunsecurecertificate: trustunsecurecertificate === true };
  } catch {
    return undefined;
  }
}

export async function keepConnection(
  { storage }: PhonePlatform,
  connection: ServerConnection,
): Promise<void> {
  try {
    await storage.set('serverConnection', JSON.stringify(connection));
  } catch {
    // The app's own storage has it too.
  }
}

/** Ends when the next request can rely on it. */
export async function trustUnverifiedCertificates(platform: PhonePlatform, on: boolean): Promise<void> {
  platform.trustUnverifiedCertificates(on);
  // The platform does not tell when it has switched.
  if (on) await new Promise((resolve) => setTimeout(resolve, 1500));
}
