import { findProgram, installPackages } from './programs';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/** The installed browser: the one that the setting CHROMIUM names, else the first on PATH. */
const findChromium = (): string | undefined => process.env['CHROMIUM'] || findProgram(...names);

export function installedChromium(): string {
  const found = findChromium();
  if (found) return found;
  throw new Error(
    'The browser tests need Chromium: install it, or name an installed one in the setting CHROMIUM.',
  );
}

export async function installChromium(): Promise<void> {
  if (!findChromium()) await installPackages(['chromium', 'fonts-liberation']);
}
