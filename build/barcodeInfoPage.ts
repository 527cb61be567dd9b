/**
 * The public page about an item is built by itself. In one build with the client it would share the start chunk,
 * which starts the client when it is loaded.
 */
import { readFileSync } from 'node:fs';
import { svelte } from '@sveltejs/vite-plugin-svelte';
import { build, type Plugin, type Rolldown } from 'vite';
import { pagesSince, type PackagedPage } from '../src/core/packagedPages.ts';
import { rootOf } from './startPages.ts';

const entry = 'src/barcodeinfo/main.ts';

const pages = pagesSince('6.6', 'barcodeinfo');

function render(page: PackagedPage, head: string): string {
  return readFileSync(new URL('../pages/barcodeinfo.html', import.meta.url), 'utf8')
    .replace('%version%', page.version)
    .replace('%root%', rootOf(page))
    .replace('%head%', head);
}

const tagOf = (address: string): string =>
  address.endsWith('.css')
    ? `<link rel="stylesheet" href="${address}" />`
    : `<script type="module" src="${address}"></script>`;

export function barcodeInfoPagePlugin(): Plugin {
  return {
    name: 'barcode-info-page',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const { pathname } = new URL(request.url ?? '/', 'http://localhost');
        const page = pages.find(({ path }) => `/${path}` === pathname);
        if (!page) return next();
        server.transformIndexHtml(pathname, render(page, tagOf(`/${entry}`))).then((text) => {
          response.setHeader('Content-Type', 'text/html; charset=utf-8');
          response.end(text);
        }, next);
      });
    },
    async generateBundle() {
      const { root, build: client } = this.environment.config;
      const { output } = (await build({
        root,
        configFile: false,
        logLevel: 'warn',
        publicDir: false,
        plugins: [svelte()],
        build: {
          write: false,
          target: client.target,
          rolldownOptions: { input: { barcodeinfo: entry }, checks: { pluginTimings: false } },
        },
      })) as Rolldown.RolldownOutput;
      for (const file of output) {
        this.emitFile({
          type: 'asset',
          fileName: file.fileName,
          source: 'code' in file ? file.code : file.source,
        });
      }
      for (const page of pages) {
        const head = output.map(({ fileName }) => tagOf(rootOf(page) + fileName)).join('\n    ');
        this.emitFile({ type: 'asset', fileName: page.path, source: render(page, head) });
      }
    },
  };
}
