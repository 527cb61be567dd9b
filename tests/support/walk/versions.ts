import { matchRoute } from '../../../src/core/routing/matchRoute';
import type { SampleLocation } from '../routes';
import type { ScreenState } from './screens';

/** The state on the start page of an older version. Nothing where that version lacks the page or the screen. */
export function inVersion(
  state: ScreenState,
  version: string,
  locations: SampleLocation[],
): ScreenState | undefined {
  const [page = '', hash = ''] = state.location.split('#');
  const file = `V${version}${page === '/' ? '/index.html' : page}`;
  const routes = locations.filter(({ startPage }) => startPage.path === file).map(({ route }) => route);
  // The oldest versions spell the address screens with one d.
  const path = [hash, hash.replace('/address', '/adress')].find((spelling) => {
    const route = matchRoute(routes, spelling)?.route;
    return route && route.name !== 'error';
  });
  return path === undefined ? undefined : { ...state, location: `/${file}#${path}` };
}
