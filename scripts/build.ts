/*
 * Builds the client if needed and prints whether it had to.
 */
import { buildClient } from '../build/client';

console.log(buildClient() ? 'The client is built: dist/' : 'The client in dist/ is up to date.');
