/** Programs of the system that the tests need: where they are, and how they get there. */
import { execFile } from 'node:child_process';
import { accessSync, constants, existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { promisify } from 'node:util';

export function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The first on PATH with one of these names, or where Debian puts it, also when PATH leaves that folder out. */
export function findProgram(...names: string[]): string | undefined {
  const folders = [...(process.env['PATH'] ?? '').split(delimiter), '/usr/bin'];
  return folders.flatMap((folder) => names.map((name) => join(folder, name))).find(isExecutable);
}

/** Debian's packages are installed without asking, but only where nobody needs to be asked: as root. */
export async function installPackages(packages: string[], { withRecommended = false } = {}): Promise<void> {
  const system = existsSync('/etc/os-release') ? readFileSync('/etc/os-release', 'utf8') : '';
  if (!/^ID=debian$/m.test(system) || process.getuid?.() !== 0) return;
  const recommended = withRecommended ? '--install-recommends' : '--no-install-recommends';
  for (const args of [['update'], ['install', '--yes', recommended, ...packages]]) {
    // Another installation may be under way on a new machine.
    await promisify(execFile)('apt-get', ['-o', 'DPkg::Lock::Timeout=300', ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      maxBuffer: Infinity,
    });
  }
}
