/**
 * The client is one set of chunks; what differs between server versions and kinds of page is the start
 * page alone, which names its Web API version and its page flags.
 */
import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';
import { pageKinds, pagesSince, type PackagedPage } from '../src/core/packagedPages.ts';
import { packagedVersions } from '../src/core/packagedVersions.ts';

export interface StartPage extends PackagedPage {
  flags: string[];
}

export const startPages: StartPage[] = Object.entries(pageKinds).flatMap(([name, { since, flags }]) =>
  pagesSince(since, name).map((page) => ({ ...page, flags })),
);

/** The start page behind an address; a folder's own is its `index.html`. */
export function startPageAt(address: string): StartPage | undefined {
  const { pathname } = new URL(address, 'http://localhost');
  const path = pathname.slice(1) + (pathname.endsWith('/') ? 'index.html' : '');
  return startPages.find((page) => page.path === path);
}

const readPage = (name: string): string => readFileSync(new URL(`../pages/${name}`, import.meta.url), 'utf8');

/** The way from a page to the root. */
export const rootOf = ({ path }: PackagedPage): string => (path.includes('/') ? '../' : './');

/** The room plan signs in as the server's guest. Whoever delivers the page may also write the password there. */
function guestOf({ flags }: StartPage): string {
  if (!flags.includes('isRoomplanMode')) return '';
  const password = process.env['GUEST_LOGIN_PASSWORD'] ?? '';
  return `data-guest-login-password="${password.replaceAll('&', '&amp;').replaceAll('"', '&quot;')}"`;
}

/**
 * The phone app learns its server from the user; its customizing script is the only one from outside, and phones take
 * it from 6.3 on. The client narrows the policy to its server, in a browser with its first step.
 */
function scriptsOf({ version }: StartPage): string {
  const takesOthers = packagedVersions.indexOf(version) >= packagedVersions.indexOf('6.3');
  return takesOthers ? "'self' https: http:" : "'self'";
}

function render(page: StartPage, head: string): string {
  return readPage('start.html')
    .replace('%version%', page.version)
    .replace('%flags%', page.flags.join(' '))
    .replace('%guest%', () => guestOf(page))
    .replace('%scripts%', scriptsOf(page))
    .replace('%root%', rootOf(page))
    .replace('%head%', head);
}

export function startPagesPlugin(): Plugin {
  return {
    name: 'start-pages',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const address = request.url ?? '/';
        const isGallery = address.startsWith('/gallery.html');
        const page = startPageAt(isGallery ? '/' : address);
        if (!page) return next();
        const entry = isGallery ? 'gallery/main.ts' : 'main.ts';
        const html = render(page, `<script type="module" src="/src/${entry}"></script>`);
        server.transformIndexHtml(address, html).then((text) => {
          response.setHeader('Content-Type', 'text/html; charset=utf-8');
          response.end(text);
        }, next);
      });
    },
    generateBundle(_options, bundle) {
      const entry = Object.values(bundle).find((file) => file.type === 'chunk' && file.isEntry);
      if (entry?.type !== 'chunk') throw new Error('The build has no entry chunk.');
      // Named in the page, all that the entry needs loads at once, not each chunk after the one that imports it.
      const chunks = new Set([entry.fileName]);
      const styles = new Set<string>();
      for (const name of chunks) {
        const chunk = bundle[name];
        if (chunk?.type !== 'chunk') continue;
        for (const imported of chunk.imports) chunks.add(imported);
        for (const style of chunk.viteMetadata?.importedCss ?? []) styles.add(style);
      }
      chunks.delete(entry.fileName);
      for (const page of startPages) {
        const root = rootOf(page);
        const head = [
          ...[...styles].map((file) => `<link rel="stylesheet" href="${root}${file}" />`),
          ...[...chunks].map((file) => `<link rel="modulepreload" href="${root}${file}" />`),
          `<script type="module" src="${root}${entry.fileName}"></script>`,
        ].join('\n    ');
        this.emitFile({ type: 'asset', fileName: page.path, source: render(page, head) });
      }
    },
  };
}
