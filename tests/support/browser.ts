import { chromium, type BrowserServer } from 'playwright-core';
import { type TestProject } from 'vitest/node';
import { buildClient } from '../../build/client';
import { installedChromium } from '../../scripts/chromium';

declare module 'vitest' {
  interface ProvidedContext {
    browserAddress: string;
  }
}

/** For each window Chromium prepares the popups of an address bar that nobody sees, at more cost than most tests. */
const unusedFeatures = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup'];

async function launch(executablePath: string): Promise<BrowserServer> {
  // Only the last such option counts, so ours has to repeat Playwright's, which a first start tells.
  const option = '--disable-features=';
  const plain = await chromium.launchServer({ executablePath });
  const usual = plain.process().spawnargs.find((argument) => argument.startsWith(option)) ?? option;
  await plain.close();
  return chromium.launchServer({ executablePath, args: [[usual, ...unusedFeatures].join()] });
}

/** Once for a whole run: the client is built and one browser started, which all tests share. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const executablePath = installedChromium();
  buildClient();
  const browser = await launch(executablePath);
  project.provide('browserAddress', browser.wsEndpoint());
  return () => browser.close();
}
