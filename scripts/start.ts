/*
 * Calls for a build of the client, then starts the demonstration server; a port already in use
 * ends the process with a hint, so 5170 suggests 5171.
 */
import { buildClient } from '../build/client';
import { printAccounts, readCommandLine } from './commandLine';
import { serve } from './serve';

const { port, settings } = readCommandLine(5170);

buildClient();
try {
  const { address } = await serve(port, settings);
  console.log(`The client and its demonstration server: ${address}/`);
  printAccounts();
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
  console.error(`Port ${port} is taken. Choose another one: npm start -- --port ${port + 1}`);
  process.exit(1);
}
