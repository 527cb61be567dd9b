/** The built client, made anew only when something that it is made from has changed. */
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
// The build also takes the setting GUEST_LOGIN_PASSWORD.
const sources = ['src', 'pages', 'build', 'vite.config.ts', 'svelte.config.js', 'package-lock.json'];

export const clientFolder = join(root, 'dist');
const stamp = join(root, '.cache', 'client');

function fingerprint(): string {
  const hash = createHash('sha256').update(process.env['GUEST_LOGIN_PASSWORD'] ?? '');
  for (const source of sources) {
    const path = join(root, source);
    const files = source.includes('.')
      ? [path]
      : readdirSync(path, { recursive: true, withFileTypes: true })
          .filter((entry) => entry.isFile() && !entry.name.endsWith('.test.ts'))
          .map((entry) => join(entry.parentPath, entry.name))
          .sort();
    for (const file of files) hash.update(file.slice(root.length)).update(readFileSync(file));
  }
  return hash.digest('hex');
}

/** Whether there was anything to build. */
export function buildClient(): boolean {
  const wanted = fingerprint();
  const built = existsSync(stamp) && existsSync(clientFolder) && readFileSync(stamp, 'utf8');
  if (built === wanted) return false;

  // Built aside and then moved, so that whoever reads the folder meanwhile never sees half a client.
  const aside = join(root, '.cache', `client-${process.pid}`);
  try {
    // In a process of its own: that of the browser tests would build the slow client that is meant for unit tests.
    const vite = [join(root, 'node_modules/vite/bin/vite.js'), 'build', '--logLevel=warn'];
    // The client, then the file picker beside it.
    for (const option of ['--emptyOutDir', '--config=build/picker.config.ts']) {
      execFileSync(process.execPath, [...vite, option, `--outDir=${aside}`], {
        cwd: root,
        env: { ...process.env, NODE_ENV: 'production', VITEST: '' },
        stdio: 'inherit',
      });
    }
    if (existsSync(clientFolder)) renameSync(clientFolder, `${aside}-before`);
    renameSync(aside, clientFolder);
  } finally {
    for (const folder of [aside, `${aside}-before`]) rmSync(folder, { recursive: true, force: true });
  }
  mkdirSync(join(root, '.cache'), { recursive: true });
  writeFileSync(stamp, wanted);
  return true;
}
