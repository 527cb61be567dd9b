import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer, type AddressInfo } from 'node:net';
import { onTestFinished, vi } from 'vitest';
import { findWebKit, webKitPackages } from '../../scripts/webKit';

/** A command of the WebDriver protocol, by its path below the session; with a body it is a POST. */
export type Send = <Value = void>(path: string, body?: object, patience?: number) => Promise<Value>;

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  await once(server.close(), 'close');
  return port;
}

/** The driver would wait for ever for a browser that does not answer, and the test with it. */
async function ask<Value>(method: string, url: string, body?: object, patience = 60_000): Promise<Value> {
  const signal = AbortSignal.timeout(patience);
  const response = await fetch(url, { method, body: body && JSON.stringify(body), signal }).catch((cause) => {
    throw new Error(`WebKit has not answered ${method} ${url}.`, { cause });
  });
  const { value } = (await response.json()) as { value: Value };
  if (!response.ok) throw new Error(`WebKit refused ${url}: ${JSON.stringify(value)}`);
  return value;
}

/** Starts WebKit on a screen of its own, until the end of the test. */
export async function startWebKit(): Promise<Send> {
  const programs = findWebKit();
  if (!programs) throw new Error(`WebKit needs the packages ${webKitPackages.join(', ')}.`);
  const port = await freePort();
  // The driver ends when its input does, and the screen with it: nothing stays behind, however this process ends.
  const untilInputEnds = ['sh', '-c', `"$0" --port=${port} & read _; kill $!`, programs.driver];
  const driver = spawn(programs.xvfbRun, ['-a', '-s', '-screen 0 1400x1000x24', ...untilInputEnds], {
    stdio: ['pipe', 'ignore', 'ignore'],
    env: {
      ...process.env,
      WEBKIT_DISABLE_COMPOSITING_MODE: '1',
      // It does not start for root.
      ...(process.getuid?.() === 0 && { WEBKIT_DISABLE_SANDBOX_THIS_IS_DANGEROUS: '1' }),
    },
  });
  onTestFinished(() => void driver.stdin.end());

  const address = `http://127.0.0.1:${port}`;
  await vi.waitFor(() => ask('GET', `${address}/status`), 30_000);
  const { sessionId } = await ask<{ sessionId: string }>('POST', `${address}/session`, {
    capabilities: {
      alwaysMatch: { 'webkitgtk:browserOptions': { binary: programs.browser, args: ['--automation'] } },
    },
  });
  const session = `${address}/session/${sessionId}`;
  // A browser that hangs ends with its screen.
  onTestFinished(() => ask<void>('DELETE', session, undefined, 5000).catch(() => undefined));
  return (path, body, patience) => ask(body ? 'POST' : 'GET', `${session}/${path}`, body, patience);
}
