/** A report travels in the address, which many servers limit to 2,000 characters. So only its beginning is sent. */
const beginning = (text: string, length: number) => text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');

/** The query of `Common/LogError`. `client` says where the error has happened and is never cut. */
export function errorQuery(message: string, stack: string, client = ''): string {
  const [text, trace] = [beginning(message, 300) + client, beginning(stack, 1000)];
  return `message=${encodeURIComponent(text)}&stacktrace=${encodeURIComponent(trace)}`;
}
