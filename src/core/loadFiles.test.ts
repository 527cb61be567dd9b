import { expect, test, vi } from 'vitest';
import { loadFiles } from './loadFiles';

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
  await expect(load('./gone.js')).rejects.toMatchObject({ status: 404 });
  expect(importModule).not.toHaveBeenCalled();

  fetched.mockClear();
  expect(await load('./calendar.js', './dates.js')).toBe('module');
  expect(fetched.mock.calls).toEqual([['https://client/assets/calendar.js']]);
});
