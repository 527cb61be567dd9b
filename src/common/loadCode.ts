import { RequestFailure } from '../core/server/requests';

/**
 * For a controller that loads code when it is first needed: `await loadCode(import('./editor'))`. Files that don't
 * arrive fail as a request without a line does. Markup has `Loaded` for this.
 */
export function loadCode<Module>(loading: Promise<Module>): Promise<Module> {
  return loading.catch(() => {
    throw new RequestFailure(0, 'error');
  });
}
