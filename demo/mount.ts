import type { Plugin } from 'vite';
import { startPageAt } from '../build/startPages.ts';
import type * as Server from './server';
import { readOptions, readSettings } from './settings.ts';
import { withStandIn } from './standIn.ts';
import { guestLoginPassword } from './users.ts';

/** Serves the demonstration beside the client while developing. Its options come after `--`. */
export function demoPlugin(): Plugin {
  /** Under which of this machine's names the page was asked for. */
  let host: string | undefined;
  return {
    name: 'demonstration-server',
    apply: 'serve',
    // "localhost" may mean IPv6 alone, and the stand-in for Microsoft needs both names.
    config: () => ({ server: { host: '127.0.0.1' } }),
    transformIndexHtml: (page) => withStandIn(page, host),
    configureServer(vite) {
      process.env['GUEST_LOGIN_PASSWORD'] = guestLoginPassword;
      // Reports of errors carry whole stacks in their address.
      if (vite.httpServer) Object.assign(vite.httpServer, { maxHeaderSize: 2 ** 20 });
      const options = process.argv.includes('--') ? process.argv.slice(process.argv.indexOf('--') + 1) : [];
      let settings = readSettings(readOptions(options));
      const isVersionChosen = settings.api !== undefined;
      let code: typeof Server | undefined;
      let demo: Server.Demo | undefined;
      vite.middlewares.use((request, response, next) => {
        // Loaded anew when its files have changed: with fresh data, while everybody stays signed in.
        vite
          .ssrLoadModule('/demo/server.ts')
          .then((current) => {
            if (code !== current) {
              code = current as typeof Server;
              demo = new code.Demo(settings, demo?.sessions);
              settings = demo.settings;
            }
            // Unless told otherwise, the server is as old as the page that was opened last.
            const page = startPageAt(request.url ?? '/');
            if (page && demo && !isVersionChosen) demo.settings.api = page.version;
            host = request.headers.host;
            demo?.handle(request, response, next);
          })
          .catch(next);
      });
    },
  };
}
