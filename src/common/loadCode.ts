import { RequestFailure } from '../core/server/requests';

/**
 * Lets a controller load code when it is first needed: `await loadCode(import('./editor'))`. If the files don't arrive,
 * it throws the same failure as a request without a connection. In markup, use `Loaded` instead.
 */
export function loadCode<Module>(loading: Promise<Module>): Promise<Module> {
  return loading.catch(() => {
    throw new RequestFailure(0, 'error');
  });
}
