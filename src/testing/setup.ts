import { vi } from 'vitest';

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
