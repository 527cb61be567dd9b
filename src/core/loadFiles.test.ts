import { afterEach, expect, test, vi } from 'vitest';
import { loadFiles } from './loadFiles';
import { FileGone } from './server/transport';

afterEach(() => void vi.useRealTimers());

/** A browser that has failed at an import once may never try it again. */
test('a module is imported once its files have arrived, and each try asks for those that are missing', async () => {
  const fetched = vi.fn((address: string) =>
    Promise.resolve(new Response('', { status: address.endsWith('gone.js') ? 404 : 200 })),
  );
  vi.stubGlobal('fetch', fetched);
  const importModule = vi.fn(() => Promise.resolve('module'));
  const load = (...names: string[]) => loadFiles(importModule, names, 'https://client/assets/main.js');

  fetched.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await expect(load('./calendar.js', './dates.js')).rejects.toMatchObject({ status: 0 });
  await expect(load('./gone.js')).rejects.toBeInstanceOf(FileGone);
  fetched.mockResolvedValueOnce(new Response('', { status: 503 }));
  await expect(load('./busy.js')).rejects.not.toBeInstanceOf(FileGone);
  expect(importModule).not.toHaveBeenCalled();

  fetched.mockClear();
  expect(await load('./calendar.js', './dates.js')).toBe('module');
  expect(fetched.mock.calls.map(([address]) => address)).toEqual(['https://client/assets/calendar.js']);
});

test('a file that breaks off or falls silent fails as a line does, and one that comes slowly arrives', async () => {
  vi.useFakeTimers();
  type File = ReadableStreamDefaultController<Uint8Array>;
  const part = new Uint8Array(1);
  const sendSlowly = (file: File) => {
    for (const seconds of [10, 20, 30]) setTimeout(() => file.enqueue(part), seconds * 1000);
    setTimeout(() => file.close(), 40_000);
  };
  const load = (send: (file: File) => void) => {
    vi.stubGlobal('fetch', (_address: string, init?: RequestInit) => {
      const start = (file: File) => {
        init?.signal?.addEventListener('abort', () => file.error(new TypeError('aborted')));
        send(file);
      };
      return Promise.resolve(new Response(new ReadableStream({ start })));
    });
    return loadFiles(() => Promise.resolve('module'), ['./late.js'], 'https://client/assets/main.js').catch(
      (failure: unknown) => failure,
    );
  };
  const lineIsDown = { status: 0, statusText: 'error' };
  expect(await load((file) => file.error(new TypeError('network error')))).toMatchObject(lineIsDown);
  const silent = load((file) => file.enqueue(part));
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await silent).toMatchObject(lineIsDown);
  const slow = load(sendSlowly);
  await vi.advanceTimersByTimeAsync(40_000);
  expect(await slow).toBe('module');
});
