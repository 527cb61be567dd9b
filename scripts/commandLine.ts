/*
 * Turns the typed command line into a port and server settings, and lists the accounts for signing
 * in.
 */
import { readOptions, readSettings, type Settings } from '../demo/settings';
import { accounts } from '../demo/users';

/** `--port` and the demonstration server's settings, as typed behind the command. */
export function readCommandLine(standardPort: number): { port: number; settings: Partial<Settings> } {
  try {
    const options = readOptions(process.argv.slice(3));
    // The last `--port` wins, and one without a value counts as 0, since its text is empty.
    const port = Number(options.findLast(([name]) => name === 'port')?.[1] ?? standardPort);
    if (!Number.isInteger(port) || port < 0 || port > 65535)
      throw new Error('"port" takes a number up to 65535.');
    // `readSettings` throws on a name that it doesn't know, so the port is taken out first.
    return { port, settings: readSettings(options.filter(([name]) => name !== 'port')) };
  } catch (error) {
    console.error((error as Error).message);
    process.exit(1);
  }
}

export function printAccounts(): void {
  const rows = accounts.map(({ user, password, about }) => [user.UserName, password, about]);
  // The longest name and the longest password set the widths of their columns.
  const [names = 0, passwords = 0] = [0, 1].map((column) =>
    Math.max(...rows.map((row) => row[column]?.length ?? 0)),
  );
  console.log('\nSign in with a name and its password:');
  for (const [name = '', password = '', about] of rows) {
    console.log(`  ${name.padEnd(names)}  ${password.padEnd(passwords)}  ${about}`);
  }
  console.log();
}
