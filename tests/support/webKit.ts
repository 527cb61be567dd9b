import { once } from 'node:events';
import { mkdirSync, writeFileSync } from 'node:fs';
import { createServer, request as forward } from 'node:http';
import type { AddressInfo } from 'node:net';
import { dirname } from 'node:path';
import { onTestFinished, vi } from 'vitest';
import { startPageAt } from '../../build/startPages';
import type { Demo } from '../../demo/server';
import { serve } from '../../scripts/serve';
import { placeDesktopHost } from './outside';
import { sizes, type PageOptions } from './page';
import { isAtRest } from './routes';
import { sessionOf } from './session';
import { startWebKit, type Send } from './webDriver';

export const returnKey = '\uE006';

const patience = { timeout: 30_000, interval: 25 };

interface Watched {
  scriptErrors?: string[];
}

/** Runs in the page. The client writes to the console what nobody has caught, once it has got that far. */
function watchErrors(): void {
  const errors: string[] = ((window as Watched).scriptErrors = []);
  addEventListener('error', ({ message }) => {
    if (!message.startsWith('ResizeObserver loop')) errors.push(message);
  });
  addEventListener('securitypolicyviolation', ({ blockedURI }) => errors.push(`Blocked: ${blockedURI}`));
  console.error = (...values: unknown[]) => errors.push(values.join(' '));
}

const callOf = (script: (value: never) => unknown, value?: unknown) =>
  `(${String(script)})(${JSON.stringify(value)});`;

interface Wanted {
  selector: string;
  name?: string | undefined;
}

/** Runs in the page. Nothing while something still slides in, since a click would miss it. */
function findElement({ selector, name }: Wanted): Element | undefined {
  const moving = document.getAnimations().filter(({ playState }) => playState === 'running');
  if (moving.some(({ effect }) => effect?.getTiming().iterations !== Infinity)) return;
  return [...document.querySelectorAll(selector)].find(
    (element) => name === undefined || [element.ariaLabel, element.textContent.trim()].includes(name),
  );
}

/** Runs in the page, and changes nothing that an eye could see. */
function repaint(): void {
  document.documentElement.animate({ backgroundColor: ['#fff', '#fefefe'] }, 100);
}

/** One window of real WebKit, the engine of every browser on an iPhone. Elements are named by CSS selectors. */
export class WebKitPage {
  /** What the next start page runs before the client. */
  prelude = '';

  constructor(
    private readonly send: Send,
    private readonly address: string,
    readonly demo: Demo,
  ) {}

  /** Loads the location as a fresh page with a fresh storage, and waits until its screen has its answers. */
  async open(path: string, options: Pick<PageOptions, 'user' | 'desktopHost'> = {}): Promise<void> {
    const { user = 'anna', desktopHost } = options;
    this.prelude = callOf(watchErrors);
    if (desktopHost) {
      this.prelude += callOf(placeDesktopHost, { server: this.address, user, settings: desktopHost });
    }
    await this.send('url', { url: `${this.address}/blank` });
    await this.evaluate(
      (entries) => {
        sessionStorage.clear();
        localStorage.clear();
        Object.assign(localStorage, entries);
      },
      user === null || desktopHost ? {} : sessionOf(this.demo, user),
    );
    await this.send('url', { url: this.address + path });
    await this.waitFor(isAtRest);
  }

  /** The script is handed over as text, so it uses nothing from around it. */
  evaluate<Result, Value>(script: (value: Value) => Result, value?: Value): Promise<Result> {
    return this.send('execute/sync', { script: `return ${callOf(script, value)}`, args: [] });
  }

  /** Until the script gives true or an element. A script error of the page ends the wait and fails the test. */
  async waitFor<Value>(script: (value: Value) => unknown, value?: Value): Promise<void> {
    const errors = () => this.evaluate(() => (window as Watched).scriptErrors ?? []);
    const isOver = async () => Boolean(await this.evaluate(script, value)) || (await errors()).length > 0;
    const isInTime = await vi.waitUntil(isOver, patience).catch(() => false);
    const problems = isInTime ? await errors() : [`Waited in vain for ${callOf(script, value)}`];
    if (problems.length > 0) throw new Error(`At ${await this.send<string>('url')}:\n${problems.join('\n')}`);
  }

  /** The first element of that kind, or the first with this text or label. */
  click(selector: string, name?: string): Promise<void> {
    return this.#tell({ selector, name }, 'click', {});
  }

  type(selector: string, text: string): Promise<void> {
    return this.#tell({ selector }, 'value', { text });
  }

  /** The browser's own way back. */
  goBack(): Promise<void> {
    return this.send('back', {});
  }

  async screenshot(file: string): Promise<void> {
    // The driver takes its picture at the next repaint, which a page at rest never has.
    const repaints = setInterval(() => void this.evaluate(repaint).catch(() => undefined), 250);
    const picture = await this.send<string>('screenshot', undefined, 20_000).finally(() =>
      clearInterval(repaints),
    );
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, picture, 'base64');
  }

  async #tell(wanted: Wanted, command: string, body: object): Promise<void> {
    await this.waitFor(findElement, wanted);
    // An element arrives as an object whose only value is its id.
    const element: object = await vi.waitUntil(() => this.evaluate(findElement, wanted), patience);
    await this.send(`element/${String(Object.values(element)[0])}/${command}`, body);
  }
}

/** WebDriver can't run a script before the page's own: a server in front of the client's writes one into it. */
async function serveWithPrelude(behind: string, prelude: () => string): Promise<string> {
  const server = createServer({ maxHeaderSize: 2 ** 20 }, (request, response) => {
    const { url = '/', method, headers } = request;
    const answer = (type: string, text: string) => response.setHeader('Content-Type', type).end(text);
    if (url === '/blank') answer('text/html', '');
    else if (url === '/prelude.js') answer('text/javascript', prelude());
    else if (startPageAt(url)) {
      void fetch(behind + url)
        .then((page) => page.text())
        .then((html) => answer('text/html', html.replace('<link', '<script src="/prelude.js"></script>$&')));
    } else {
      const onward = forward(behind + url, { method, headers }, (given) => {
        given.pipe(response.writeHead(given.statusCode ?? 500, given.headers));
      });
      request.pipe(onward).on('error', () => response.destroy());
    }
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  onTestFinished(() => server.close().closeAllConnections());
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}

/**
 * WebKit against a demonstration server of its own, until the end of the test. To look at a screen:
 *
 *     const page = await openWebKit({ size: 'small' });
 *     await page.open('/#/activity', { user: 'jonas' });
 *     await page.screenshot('.cache/activity.png');
 */
export async function openWebKit(options: Pick<PageOptions, 'size' | 'server'> = {}): Promise<WebKitPage> {
  const { size = 'large', server } = options;
  const served = await serve(0, server);
  onTestFinished(served.close);
  const address = await serveWithPrelude(served.address, () => page.prelude);
  const send = await startWebKit();
  await send('window/rect', typeof size === 'string' ? sizes[size] : size);
  const page: WebKitPage = new WebKitPage(send, address, served.demo);
  onTestFinished(async ({ task }) => {
    if (task.result?.state !== 'fail') return;
    await page.screenshot('.cache/failed/webkit.png').then(
      () => console.log('The page as the test left it: .cache/failed/webkit.png'),
      () => undefined, // it has crashed or hangs
    );
  });
  return page;
}
