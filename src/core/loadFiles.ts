import { FileGone, RequestFailure, requestRules } from './server/transport';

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
    throw new FileGone(0, 'parsererror');
  });
}

function arrivalOf(address: string): Promise<unknown> {
  let arrival = files.get(address);
  if (!arrival) {
    arrival = address.endsWith('.css') ? addStyles(address) : fetchFile(address);
    files.set(address, arrival);
    arrival.catch(() => files.delete(address));
  }
  return arrival;
}

let line = new AbortController();
let silence: number | undefined;

/** On a slow line files wait for each other. So all are given up together, once nothing has come of any. */
function giveUpAtSilence(): void {
  clearTimeout(silence);
  silence = window.setTimeout(() => {
    line.abort();
    line = new AbortController();
  }, requestRules.timeOut);
}

/** The import, or the link, finds it in the browser's cache. */
async function fetchFile(address: string): Promise<void> {
  giveUpAtSilence();
  let answer: Response;
  try {
    answer = await fetch(address, { signal: line.signal });
    const parts = answer.body?.getReader();
    do giveUpAtSilence();
    while (parts && !(await parts.read()).done);
  } catch {
    throw new RequestFailure(0, 'error');
  }
  if (answer.ok) return;
  // A server that is busy or being started has the file later.
  throw new (answer.status < 500 ? FileGone : RequestFailure)(answer.status, 'error');
}

async function addStyles(address: string): Promise<void> {
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  // Before it has arrived, since the order of the styles counts.
  document.head.append(link);
  try {
    await fetchFile(address);
    await new Promise((resolve, reject) => {
      link.onload = resolve;
      link.onerror = () => reject(new RequestFailure(0, 'error'));
      link.href = address;
    });
  } catch (failure) {
    link.remove();
    throw failure;
  }
}
