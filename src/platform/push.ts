import { phone } from './phone';

/**
 * Brings messages to this device. The packaged app has one in `phonePlatform.push`. For browsers the module that
 * `<html data-push-service>` names exports one: provider, project and keys are the deployment's affair.
 */
export interface PushService {
  /** Whether this browser can. */
  isSupported?(): boolean | Promise<boolean>;
  /** The token by which the server reaches this device. Asks the user for permission where that is needed. */
  getToken(): Promise<string>;
  /** Hears of messages while the page is open, in the phone app also of those that the user has tapped. */
  onMessage(listener: (data: unknown) => void): void;
}

/** Nothing where the device gets no messages. It may load a whole library: call it only for users who want messages. */
export async function loadPushService(): Promise<PushService | undefined> {
  if (phone) return phone.push;
  const address = document.documentElement.dataset['pushService'];
  if (!address) return undefined;
  const service = (await import(/* @vite-ignore */ new URL(address, document.baseURI).href)) as PushService;
  if ((await service.isSupported?.()) !== false) return service;
  console.info('Push Notification is not supported.');
  return undefined;
}
