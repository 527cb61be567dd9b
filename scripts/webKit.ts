import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { findProgram, installPackages, isExecutable } from './programs';

export interface WebKitPrograms {
  driver: string;
  browser: string;
  /** Gives the browser a screen: it can't do without one. */
  xvfbRun: string;
}

export const webKitPackages = ['webkit2gtk-driver', 'xvfb', 'xauth'];

const foldersIn = (folder: string, name: RegExp): string[] =>
  (existsSync(folder) ? readdirSync(folder) : [])
    .filter((entry) => name.test(entry))
    .map((entry) => join(folder, entry));

/** It lies beside the library, in a folder that is named after the processor and the library's version. */
const findBrowser = (): string | undefined =>
  [...foldersIn('/usr/lib', /-linux-/), '/usr/lib', '/usr/libexec']
    .flatMap((folder) => foldersIn(folder, /^webkit2?gtk-/))
    .map((folder) => join(folder, 'MiniBrowser'))
    .find(isExecutable);

/** Nothing unless all that it takes is installed. */
export function findWebKit(): WebKitPrograms | undefined {
  const [driver, browser, xvfbRun] = [findProgram('WebKitWebDriver'), findBrowser(), findProgram('xvfb-run')];
  return driver && browser && xvfbRun && findProgram('xauth') ? { driver, browser, xvfbRun } : undefined;
}

export async function installWebKit(): Promise<void> {
  // WebKit loads graphics and media plug-ins that its packages only recommend.
  if (!findWebKit()) await installPackages(webKitPackages, { withRecommended: true });
}
