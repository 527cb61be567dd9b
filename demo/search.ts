/** The search of every list: whether a text has all words of the request's `searchtext`, in any order and case. */
export function searchOf(query: URLSearchParams): (text: string) => boolean {
  const words = (query.get('searchtext') ?? '').toLowerCase().split(/\s+/).filter(Boolean);
  return (text) => words.every((word) => text.toLowerCase().includes(word));
}
