/*
 * Compares a location with each route's path, segment by segment, and returns the fitting route of
 * the lowest rank with its parameters and query, or undefined where none fits.
 */
import type { Route, Visit } from './router.svelte';

type Match = Omit<Visit, 'signal'>;

const segmentsOf = (path: string) => path.split('/').filter(Boolean);

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment; // typed by hand, with a percent sign of its own
  }
}

/** The route that a location without its `#` leads to: fixed words beat parameters, everything beats `*`. */
export function matchRoute(routes: readonly Route[], location: string): Match | undefined {
  // Only the first `?` splits: `/a?b?c` gives `/a` and the query `b?c`, which stays undecoded.
  const [path = '', query = ''] = location.split(/\?(.*)/s);
  // Decoding comes after the split, so a `%2F` stays inside its segment.
  const segments = segmentsOf(path).map(decode);
  let best: { match: Match; rank: number } | undefined;
  for (const route of routes) {
    const pattern = segmentsOf(route.path);
    const takesRest = pattern.at(-1)?.startsWith('*') ?? false;
    if (!takesRest && segments.length !== pattern.length) continue;
    const params: Record<string, string> = {};
    const fits = pattern.every((part, index) => {
      // Missing only under a `*` pattern, whose length is not compared.
      const segment = segments[index] ?? '';
      if (part.startsWith(':')) params[part.slice(1)] = segment;
      else if (part.startsWith('*')) params[part.slice(1)] = segments.slice(index).join('/');
      else return part === segment;
      return true;
    });
    const rank = takesRest ? Infinity : Object.keys(params).length;
    // At equal rank the earlier route stays, so the order of `routes` matters.
    if (fits && (!best || rank < best.rank)) {
      best = { rank, match: { route, params, query } };
    }
  }
  return best?.match;
}
