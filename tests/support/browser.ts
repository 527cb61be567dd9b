import { chromium } from 'playwright-core';
import { type TestProject } from 'vitest/node';
import { buildClient } from '../../build/client';
import { installedChromium } from '../../scripts/chromium';

declare module 'vitest' {
  interface ProvidedContext {
    browserAddress: string;
  }
}

/** Once for a whole run: the client is built and one browser started, which all tests share. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const executablePath = installedChromium();
  buildClient();
  const browser = await chromium.launchServer({ executablePath });
  project.provide('browserAddress', browser.wsEndpoint());
  return () => browser.close();
}
