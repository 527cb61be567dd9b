/**
 * Every command of the project starts here: `node scripts/run.mjs start`. On a fresh machine nothing is
 * installed yet, so this file uses Node.js alone; the commands themselves are TypeScript.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const commands = {
  start: './start.ts',
  test: './test.ts',
  dev: './dev.ts',
  build: './build.ts',
  bench: '../bench/bench.ts',
};

/** @returns {never} */
function stop(message) {
  console.error(message);
  process.exit(1);
}

/** Whether every package of the lock file is there in its version; npm notes what it has installed. */
function isInstalled() {
  const installedList = 'node_modules/.package-lock.json';
  if (!existsSync(installedList)) return false;
  const [wanted, installed] = ['package-lock.json', installedList].map(
    (file) => JSON.parse(readFileSync(file, 'utf8')).packages,
  );
  return Object.entries(wanted).every(
    // Optional packages are mostly those of other systems.
    ([name, { version, optional }]) => name === '' || optional || installed[name]?.version === version,
  );
}

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  stop(`Node.js 20.19 or later is needed; this is ${process.versions.node}.`);
}

const file = commands[process.argv[2]];
if (!file) stop(`Commands: ${Object.keys(commands).join(', ')}.`);

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
if (!isInstalled()) {
  console.log('Installing packages …');
  // `ci` begins by removing what is there, which would take it away from a running command.
  const install = existsSync('node_modules') ? 'install' : 'ci';
  const { status } = spawnSync('npm', [install, '--include=dev', '--no-progress', '--loglevel=error'], {
    stdio: ['ignore', 'inherit', 'inherit'],
    shell: process.platform === 'win32',
  });
  if (status !== 0) stop(`The packages could not be installed: see what "npm ${install}" says above.`);
}

const { register } = await import('tsx/esm/api');
register();
await import(file);
