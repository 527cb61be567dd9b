/**
 * The client is one set of chunks; what differs between server versions and kinds of page is the start
 * page alone, which names its Web API version and its page flags.
 */
import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

export const versions = ['6.0', '6.1', '6.2', '6.3', '6.4', '6.5', '6.6', '6.7'] as const;
export const newestVersion = '6.7';

interface PageKind {
  /** The first version that has the page. */
  since: string;
  flags: string[];
}

export const pageKinds: Record<string, PageKind> = {
  index: { since: '6.0', flags: [] },
  terminal: { since: '6.3', flags: ['isTCAHtml'] },
  roomplan: { since: '6.5', flags: ['isRoomplanMode'] },
  layoutview: { since: '6.7', flags: ['isLayoutView'] },
  objectdetails: { since: '6.7', flags: ['IszvObjectView'] },
};

export interface StartPage {
  /** Below the root of the package, such as `V6.3/terminal.html`. */
  path: string;
  version: string;
  flags: string[];
}

export const startPages: StartPage[] = versions.flatMap((version) =>
  Object.entries(pageKinds)
    .filter(([, { since }]) => since <= version)
    .map(([name, { flags }]) => ({
      path: `${version === newestVersion ? '' : `V${version}/`}${name}.html`,
      version,
      flags,
    })),
);

const template = new URL('../pages/start.html', import.meta.url);

function render({ version, flags }: StartPage, head: string): string {
  return readFileSync(template, 'utf8')
    .replace('%version%', version)
    .replace('%flags%', flags.join(' '))
    .replace('%head%', head);
}

export function startPagesPlugin(): Plugin {
  return {
    name: 'start-pages',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const path = new URL(request.url ?? '/', 'http://localhost').pathname.slice(1);
        const wanted = path === '' || path.endsWith('/') ? `${path}index.html` : path;
        const page = startPages.find((candidate) => candidate.path === wanted);
        const entry = wanted === 'gallery.html' ? '/src/ui/gallery/main.ts' : '/src/main.ts';
        if (!page && wanted !== 'gallery.html') return next();
        // Vite's own client needs inline scripts while developing.
        const html = render(
          page ?? { path: wanted, version: newestVersion, flags: [] },
          `<script type="module" src="${entry}"></script>`,
        ).replace(/<meta\s+http-equiv="Content-Security-Policy"[^>]*>/, '');
        server.transformIndexHtml(request.url ?? '/', html).then((text) => {
          response.setHeader('Content-Type', 'text/html; charset=utf-8');
          response.end(text);
        }, next);
      });
    },
    generateBundle(_options, bundle) {
      const entry = Object.values(bundle).find((file) => file.type === 'chunk' && file.isEntry);
      if (entry?.type !== 'chunk') throw new Error('The build has no entry chunk.');
      const styles = [...(entry.viteMetadata?.importedCss ?? [])];
      for (const page of startPages) {
        const root = page.path.includes('/') ? '../' : './';
        const head = [
          ...styles.map((file) => `<link rel="stylesheet" href="${root}${file}" />`),
          ...entry.imports.map((file) => `<link rel="modulepreload" href="${root}${file}" />`),
          `<script type="module" src="${root}${entry.fileName}"></script>`,
        ].join('\n    ');
        this.emitFile({ type: 'asset', fileName: page.path, source: render(page, head) });
      }
    },
  };
}
