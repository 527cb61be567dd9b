import { execFile } from 'node:child_process';
import { accessSync, constants, existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { promisify } from 'node:util';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/** Where Debian's package puts it, also when PATH leaves that folder out. */
const debianChromium = '/usr/bin/chromium';

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The installed browser: the one that the setting CHROMIUM names, else the first on PATH. */
function findChromium(): string | undefined {
  const { CHROMIUM, PATH = '' } = process.env;
  if (CHROMIUM) return CHROMIUM;
  const onPath = PATH.split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)));
  return [...onPath, debianChromium].find(isExecutable);
}

export function installedChromium(): string {
  const found = findChromium();
  if (found) return found;
  throw new Error(
    'The browser tests need Chromium: install it, or name an installed one in the setting CHROMIUM.',
  );
}

/** Debian's package is installed without asking, but only where nobody needs to be asked: as root. */
export async function installChromium(): Promise<void> {
  const system = existsSync('/etc/os-release') ? readFileSync('/etc/os-release', 'utf8') : '';
  if (findChromium() || !/^ID=debian$/m.test(system) || process.getuid?.() !== 0) return;
  const packages = ['chromium', 'fonts-liberation'];
  for (const args of [['update'], ['install', '--yes', '--no-install-recommends', ...packages]]) {
    // Another installation may be under way on a new machine.
    await promisify(execFile)('apt-get', ['-o', 'DPkg::Lock::Timeout=300', ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      maxBuffer: Infinity,
    });
  }
}
