import { RequestFailure } from './server/transport';

/** The files that the page has or awaits, by their addresses. */
const files = new Map<string, Promise<unknown>>();

/**
 * The build has every `import()` go through this, and names all the files that it takes. Chromium up to 153 never asks
 * again for a module that it could not load. So it may import only what has arrived, and without a line this throws the
 * same failure as a request.
 */
export async function loadFiles<Module>(
  importModule: () => Promise<Module>,
  names: string[] = [],
  importer?: string,
): Promise<Module> {
  if (files.size === 0) {
    for (const { href } of document.querySelectorAll('link')) files.set(href, Promise.resolve());
    for (const { src } of document.scripts) files.set(src, Promise.resolve());
  }
  await Promise.all(names.map((name) => arrivalOf(new URL(name, importer).href)));
  return importModule().catch((error: unknown) => {
    reportError(error);
    throw new RequestFailure(0, 'parsererror');
  });
}

function arrivalOf(address: string): Promise<unknown> {
  let arrival = files.get(address);
  if (!arrival) {
    arrival = address.endsWith('.css') ? addStyles(address) : fetchScript(address);
    files.set(address, arrival);
    arrival.catch(() => files.delete(address));
  }
  return arrival;
}

/** The import finds it in the browser's cache. */
async function fetchScript(address: string): Promise<void> {
  const answer = await fetch(address).catch(() => undefined);
  if (!answer?.ok) throw new RequestFailure(answer?.status ?? 0, 'error');
  await answer.blob();
}

function addStyles(address: string): Promise<void> {
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  link.href = address;
  return new Promise((resolve, reject) => {
    link.onload = () => resolve();
    link.onerror = () => {
      link.remove();
      reject(new RequestFailure(0, 'error'));
    };
    document.head.append(link);
  });
}
