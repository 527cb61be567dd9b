export const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** A page in place of one that a real server would show. Title and lines are typed by users, and go in as texts. */
export function htmlPage(title: string, lines: string[], markup = ''): Response {
  const head = `<meta name="viewport" content="width=device-width"><link rel="icon" href="data:,"><title>${escapeHtml(title)}</title>`;
  const paragraphs = lines.map((line) => `<p>${escapeHtml(line)}</p>`).join('');
  const body = `<body style="font-family: sans-serif; margin: 2rem"><h1>${escapeHtml(title)}</h1>${paragraphs}${markup}`;
  return new Response(`<!doctype html>${head}${body}`, {
    headers: { 'Content-Type': 'text/html; charset=utf-8' },
  });
}
