import { vi } from 'vitest';

// Its timer would outlive a short test file's page, and then fail the run. A frame that was asked for ends with the page.
vi.mock(import('../platform/idle'), async (importOriginal) => {
  const idle = await importOriginal();
  return { ...idle, whenAtRest: idle.whenIdle };
});

/** Loads a module as the pages of an older server version do: version tables are read when a module loads. */
export async function importAt<Module>(version: string, load: () => Promise<Module>): Promise<Module> {
  vi.resetModules();
  document.documentElement.dataset['version'] = version;
  try {
    return await load();
  } finally {
    delete document.documentElement.dataset['version'];
  }
}
