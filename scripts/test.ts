/**
 * Every check of the project, side by side where one does not need the other. A check that fails shows what it
 * wrote and stops none of the others. The last line counts the tests and the other checks that failed.
 */
import { spawn } from 'node:child_process';
import { readFileSync, rmSync } from 'node:fs';
import { installChromium } from './chromium';
import { findWebKit, installWebKit, webKitPackages } from './webKit';

let passedTests = 0;
const failures: string[] = [];
let failedCount = 0;

function report(name: string, start: number, failed: number, output: string): void {
  const seconds = ((performance.now() - start) / 1000).toFixed(1);
  console.log(`${failed ? '✗' : '✓'} ${name} (${seconds} s)`);
  if (!failed) return;
  console.log(`${output.trim()}\n`);
  failures.push(name);
  failedCount += failed;
}

/** Runs a tool of the project; resolves to what it wrote and whether it ended well. */
function run(file: string, args: string[]): Promise<{ ended: boolean; output: string }> {
  return new Promise((resolve) => {
    const child = spawn(process.execPath, [file, ...args], {
      stdio: ['ignore', 'pipe', 'pipe'],
      env: { ...process.env, ...(process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }) },
    });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) {
      stream.setEncoding('utf8').on('data', (text: string) => (output += text));
    }
    child.on('close', (code) => resolve({ ended: code === 0, output }));
  });
}

async function check(name: string, file: string, ...args: string[]): Promise<boolean> {
  const start = performance.now();
  const { ended, output } = await run(file, args);
  report(name, start, ended ? 0 : 1, output);
  return ended;
}

async function tests(name: string, ...args: string[]): Promise<void> {
  const start = performance.now();
  const results = `.cache/${name.replace(' ', '-')}.json`;
  rmSync(results, { force: true });
  const { ended, output } = await run('node_modules/vitest/vitest.mjs', [
    'run',
    ...['--reporter=dot', '--reporter=json', `--outputFile.json=${results}`],
    ...args,
  ]);
  let [passed, failed] = [0, 0];
  try {
    const counts = JSON.parse(readFileSync(results, 'utf8')) as {
      numPassedTests: number;
      numFailedTests: number;
    };
    [passed, failed] = [counts.numPassedTests, counts.numFailedTests];
  } catch {
    // The tests have not even started; `output` tells why.
  }
  passedTests += passed;
  // A file that cannot be loaded and an error outside every test fail the run without failing a test.
  report(`${name}: ${passed} passed, ${failed} failed`, start, ended ? 0 : Math.max(failed, 1), output);
}

/** One after the other: the system installs one thing at a time. */
async function installBrowsers(): Promise<void> {
  const start = performance.now();
  await installChromium().catch((error: Error) => report('Chromium', start, 1, error.message));
  const reason = await installWebKit().catch((error: Error) => error.message);
  if (findWebKit()) return;
  const line = `WebKit was not tried: it needs the packages ${webKitPackages.join(', ')}.`;
  if (process.env['CI']) report('WebKit', start, 1, `${line}\n${reason ?? ''}`);
  else console.log(line);
}

async function browserTests(): Promise<void> {
  const start = performance.now();
  const [isBuilt] = await Promise.all([check('build', 'scripts/run.mjs', 'build'), installBrowsers()]);
  if (isBuilt) await tests('browser tests', '--config=tests/vitest.config.ts');
  else report('browser tests', start, 1, 'Without a build there is nothing to test.');
}

await Promise.all([
  check('formatting', 'node_modules/prettier/bin/prettier.cjs', '--check', '--log-level=warn', '.'),
  check('lint', 'node_modules/eslint/bin/eslint.js', '.'),
  check('types', 'node_modules/svelte-check/bin/svelte-check', '--output=human', '--fail-on-warnings'),
  tests('unit tests'),
  browserTests(),
]);

if (failures.length > 0) console.log(`\nFailed: ${failures.join('; ')}`);
console.log(`\n${passedTests} passed, ${failedCount} failed`);
process.exitCode = failedCount > 0 ? 1 : 0;
