/** What a host page hands to the file picker. Its request functions answer by callbacks. */
import type { AzureConfig, TokenStorage } from '../config';

type Callbacks = [onsuccess: (answer: unknown) => void, onfailure: (failure: unknown) => void];

interface HostSettings {
  tenantID?: string;
  applicationID?: string;
  redirectURL?: string;
  useInAppBrowser?: boolean;
  localStorage?: TokenStorage;
  getData?: (...values: [address: string, query: object, ...Callbacks, token: string]) => void;
  postData?: (...values: [address: string, body: unknown, ...Callbacks, token: string]) => void;
  postFormData?: (...values: [address: string, fields: Record<string, string>, ...Callbacks]) => void;
  putFileData?: (
    ...values: [address: string, body: Blob, headers: object, type: string, ...Callbacks]
  ) => void;
  getXHRErrorMessage?: (failure: unknown) => string;
  requestAccessToken?: AzureConfig['requestAccessToken'];
}

export interface PickerSettings extends HostSettings {
  msIdSite: string;
  msIdDrive: string;
  /** The start folder; without it the drive's root. */
  msIdItemParent?: string | null;
  /** From 1 on English, else German. */
  idLanguage?: number;
  onFileSelected?: (site: string, drive: string, item: string) => void;
  /** Endings such as ".pdf"; letter case counts. */
  extensionsFilter?: string[] | null;
}

let defaults: HostSettings = {};

/** What later pickers take where their own settings say nothing. */
export function SetDefaultAzureIntegrationSettings(settings: HostSettings): void {
  defaults = settings;
}

export function toAzureConfig(given: HostSettings): AzureConfig {
  const present = Object.entries(given).filter(([, value]) => value != null && value !== '');
  const settings: HostSettings = { ...defaults, ...Object.fromEntries(present) };

  function needed<Name extends keyof HostSettings>(name: Name): NonNullable<HostSettings[Name]> {
    const value = settings[name];
    if (!value) throw new Error(`'${name}' setting was not set.`);
    return value;
  }

  return {
    tenantID: settings.tenantID ?? '',
    applicationID: settings.applicationID ?? '',
    redirectURL: settings.redirectURL ?? '',
    useInAppBrowser: settings.useInAppBrowser ?? false,
    // A getter, because some browsers throw when a frame merely accesses its storage.
    get localStorage() {
      return settings.localStorage ?? window.localStorage;
    },
    getData: (address, token) => new Promise((...ends) => needed('getData')(address, {}, ...ends, token)),
    postData: (address, body, token) =>
      new Promise((...ends) => needed('postData')(address, body, ...ends, token)),
    postFormData: (...values) => new Promise((...ends) => needed('postFormData')(...values, ...ends)),
    putFileData: (...values) => new Promise((...ends) => needed('putFileData')(...values, ...ends)),
    getXHRErrorMessage:
      settings.getXHRErrorMessage ??
      ((failure) => (failure instanceof Error ? failure.message : 'An error occurred. Error not defined.')),
    requestAccessToken: settings.requestAccessToken,
  };
}
