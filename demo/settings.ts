import { newestVersion } from '../src/core/packagedVersions.ts';
import type { GlobalServerWebSettings } from '../src/core/records';

/**
 * How the server behaves. All of it can be chosen at the start and changed while it runs. The fields of the
 * client's own record are settings too: `WebAppEnabled: false` switches that module off.
 */
export interface Settings extends Omit<GlobalServerWebSettings, 'WebApiVersion'> {
  /** The Web API version that it speaks. */
  api: string;
  /** Milliseconds before each answer. */
  delay: number;
  /**
   * Requests that fail, by a word of their path, with status 500 or what follows the colon: another status,
   * `silent`, `offline`, `json` (broken) or `html`. Such as `Activities` or `token:silent,Projects:403`.
   */
  fail: string;
  /** Multiplies the customers, projects, items and activities. */
  scale: number;
  /** Seconds for which an access token holds, 0 for one without an end. */
  expires: number;
}

export const standardSettings: Settings = {
  api: newestVersion,
  delay: 0,
  fail: '',
  scale: 1,
  expires: 3600,
  CompanyName: 'Dreiland Event Rental',
  WebAppEnabled: true,
  TimeCardEnabled: true,
  OnlyRFIDTimeCardLogin: false,
  ShowTimeCardUserList: true,
  SAMLAuthEnabled: false,
  CustomizingEnabled: false,
  MultisiteEnabled: true,
};

/** Reads settings as they are typed, in an address or as options of a command. */
export function readSettings(typed: Iterable<[name: string, text: string]>): Partial<Settings> {
  const settings: Record<string, unknown> = {};
  for (const [name, text] of typed) {
    const standard: unknown = standardSettings[name as keyof Settings];
    if (standard === undefined) {
      throw new Error(`There is no setting "${name}", only ${Object.keys(standardSettings).join(', ')}.`);
    }
    const value =
      typeof standard === 'number' ? Number(text) : typeof standard === 'boolean' ? text !== 'false' : text;
    if (Number.isNaN(value)) throw new Error(`"${name}" takes a number, not "${text}".`);
    // Beyond it the data take more memory than the server gets.
    if (name === 'scale' && Number(value) > 200) throw new Error('"scale" takes at most 200.');
    settings[name] = value;
  }
  return settings;
}

/** The `--name value` pairs of a command line; an option without a value is switched on. */
export function readOptions(args: string[]): [name: string, text: string][] {
  const options: [string, string][] = [];
  for (const arg of args) {
    const last = options.at(-1);
    if (arg.startsWith('--')) {
      const [name = '', ...value] = arg.slice(2).split('=');
      options.push([name, value.join('=')]);
    } else if (last?.[1] === '') last[1] = arg;
    else throw new Error(`"${arg}" belongs to no option.`);
  }
  return options;
}
