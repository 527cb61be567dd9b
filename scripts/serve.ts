import { readFileSync, readdirSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { type AddressInfo } from 'node:net';
import { extname, join, relative, sep } from 'node:path';
import { clientFolder } from '../build/client';
import { startPageAt } from '../build/startPages';
import { Demo, orRefuse } from '../demo/server';
import { type Settings } from '../demo/settings';
import { withStandIn } from '../demo/standIn';
import { guestLoginPassword } from '../demo/users';

const contentTypes: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
};

/** The files of a folder by their paths in an address. */
function readFiles(folder: string): [path: string, content: Buffer][] {
  const files = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) =>
    entry.isFile(),
  );
  return files.map((entry) => {
    const file = join(entry.parentPath, entry.name);
    return [`/${relative(folder, file).split(sep).join('/')}`, readFileSync(file)];
  });
}

/** The room plan's page signs in by itself, with the password that whoever delivers the page writes there. */
function withGuestPassword(page: string): string {
  const password = guestLoginPassword.replace(/[&"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
  return page.replace(/(?<=data-guest-login-password=")(?=")/, () => password);
}

/** Read once: pages that are open, and tests that run, shall not lose their chunks to a new build. */
let client: ReturnType<typeof readFiles> | undefined;

export interface Served {
  /** Without a slash at its end, such as `http://localhost:5170`. */
  address: string;
  demo: Demo;
  close(): Promise<void>;
}

/**
 * Serves the built client, and the files of another folder beside it, with a demonstration server of their own: to
 * this machine only. Port 0 takes a free one.
 */
export async function serve(
  port: number,
  settings: Partial<Settings> = {},
  folderBeside?: string,
): Promise<Served> {
  client ??= readFiles(clientFolder);
  const files = new Map(folderBeside ? [...client, ...readFiles(folderBeside)] : client);
  const demo = new Demo(settings);

  const answer = (request: IncomingMessage, response: ServerResponse): void => {
    const { pathname } = new URL(request.url ?? '/', 'http://localhost');
    const page = startPageAt(pathname);
    if (page) {
      // Unless told otherwise, the server is as old as the page that was opened last.
      if (!settings.api) demo.settings.api = page.version;
      // An older server delivers the client that was made for it.
      else if (pathname === '/' && settings.api !== page.version) {
        response.writeHead(302, { Location: `/V${settings.api}/` }).end();
        return;
      }
    }
    const path = page ? `/${page.path}` : pathname;
    const file = files.get(path);
    if (!file) return demo.handle(request, response);
    const content = page ? withStandIn(withGuestPassword(file.toString()), request.headers.host) : file;
    response.writeHead(200, {
      'Content-Type': contentTypes[extname(path)] ?? 'application/octet-stream',
      // The chunks' names change with their content, those of the pages don't.
      'Cache-Control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    });
    response.end(content);
  };
  // Reports of errors carry whole stacks in their address.
  const server = createServer({ maxHeaderSize: 2 ** 20 }, (request, response) =>
    orRefuse(response, () => answer(request, response)),
  );

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, '127.0.0.1', resolve);
  });
  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}`,
    demo,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
