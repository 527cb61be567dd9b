import { RequestFailure } from '../../core/server/requests';

/**
 * An id from the location as one segment of a request's path: `Leads/details/${pathSegment(id)}`. Anybody can send a
 * link, which must not name another path of the server. Dots can't be encoded away, and some proxies decode slashes:
 * an id with `..` at its start or behind a slash fails like one that the server doesn't know.
 */
export function pathSegment(id: string | undefined): string {
  if (!id || id === '.' || /(^|[/\\])\.\./.test(id)) throw new RequestFailure(404, 'Not Found');
  return encodeURIComponent(id);
}
