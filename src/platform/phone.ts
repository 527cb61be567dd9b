import type { PushService } from './push';

/** What the packaged app offers the client. It places the object before the client starts. */
export interface PhonePlatform {
  device: {
    system: 'iOS' | 'Android' | 'Windows';
    uuid: string;
    /** The text size of the device's settings, 1 for the normal one. */
    fontScale: number;
  };
  /** Such as `de-CH`. */
  preferredLanguage?(): Promise<string>;
  onPause(listener: () => void): void;
  onResume(listener: () => void): void;
  hideSplashScreen(): void;
  overlayStatusBar(on: boolean): void;
  trustUnverifiedCertificates(on: boolean): void;
  /** Survives the app's own storage; iOS may clear that one. */
  storage: PhoneStorage;
  /** The device's safe place for passwords. */
  credentials: PhoneStorage;
  openBrowser(url: string, options: InAppBrowserOptions): { close(): void };
  /** Gives the address of the picture on the device. */
  takePhoto(): Promise<string>;
  /** Gives the text of the answer, or fails with a `PhoneUploadFailure`. */
  uploadFile(upload: PhoneUpload): Promise<string>;
  /** Gives nothing when the user cancelled. */
  scanBarcode(): Promise<string | null>;
  /** Messages show while the app is open too, with alert, badge and sound. */
  push?: PushService;
}

export interface PhoneStorage {
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export interface InAppBrowserOptions {
  target: '_self' | '_blank' | '_system';
  onLoad?(url: string): void;
  onClose?(): void;
}

export interface PhoneUpload {
  url: string;
  file: string;
  fileName: string;
  headers: Record<string, string>;
  fields?: Record<string, string>;
}

export interface PhoneUploadFailure {
  /** That of the server's answer, 0 when none came. */
  status?: number;
  /** The text of that answer. */
  body?: string;
}

declare global {
  interface Window {
    phonePlatform?: PhonePlatform;
  }
}

/** Nothing in a browser. */
export const phone = window.phonePlatform;

/** The photo's address on the phone. Nothing when the user closes the camera, which the phone reports as a failure. */
export async function takePhoto(): Promise<string | undefined> {
  return phone?.takePhoto().catch(() => undefined);
}
