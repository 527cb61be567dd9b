/*
 * Runs Vite's development server as a child process and ends with its exit code.
 */
import { spawn } from 'node:child_process';
import { printAccounts, readCommandLine } from './commandLine';

const { port, settings } = readCommandLine(5173);

printAccounts();
/**
 * The checked settings become options again, such as `--delay=200`.
 */
const options = Object.entries(settings).map(([name, value]) => `--${name}=${value}`);
spawn(process.execPath, ['node_modules/vite/bin/vite.js', '--port', String(port), '--', ...options], {
  stdio: 'inherit',
}).on('exit', (code) => process.exit(code ?? 0));
