import { expect, test, vi } from 'vitest';

test('who begins to listen when the window has turned, but the browser has yet to tell, hears of it too', async () => {
  let isNarrow = true;
  const made: { tell: () => void }[] = [];
  // As in browsers, a list tells nothing that held already when it was made.
  class Matches extends EventTarget {
    matches = isNarrow;
    tell = (): void => {
      if (this.matches === isNarrow) return;
      this.matches = isNarrow;
      this.dispatchEvent(new Event('change'));
    };
  }
  vi.stubGlobal('matchMedia', (query: string) => {
    const list = new Matches();
    if (query === 'print') list.matches = false;
    else made.push(list);
    return list;
  });
  vi.resetModules();
  const { layout, onLayoutChange } = await import('./layout.svelte');

  isNarrow = false;
  const heard: boolean[] = [];
  const end = onLayoutChange(() => heard.push(layout.isSmall));
  for (const list of made) list.tell();
  end();
  isNarrow = true;
  for (const list of made) list.tell();
  expect(heard).toEqual([false]);
});
