import type { KeyValueStorage } from './storage';

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Runs the work in one tab at a time; `storage` is the one that the tabs share. `signal` ends the wait for the turn. */
export async function exclusively<Result>(
  name: string,
  storage: KeyValueStorage,
  signal: AbortSignal,
  work: () => Promise<Result>,
): Promise<Result> {
  // Pages that came by plain http, as in many a company's own network, have no locks.
  const locks = navigator.locks as LockManager | undefined;
  if (locks) {
    return (await locks.request(`zelvano-${name}`, { signal }, async () => {
      // What the tab before has stored arrives here a moment after its lock.
      await pause(100);
      return work();
    })) as Result;
  }

  const key = `lock_${name}`;
  const owner = Math.random().toString(36).slice(2);
  const claim = () => storage.setItem(key, `${owner} ${Date.now() + 5000}`);
  const holder = () => (storage.getItem(key) ?? '').split(' ');
  for (;;) {
    if (signal.aborted) throw new DOMException('The turn has not come.', 'AbortError');
    if (Number(holder()[1]) > Date.now()) {
      await pause(100);
      continue;
    }
    claim();
    // Two tabs may have claimed at the same moment: the later one has it.
    await pause(50);
    if (holder()[0] === owner) break;
  }
  const hold = setInterval(claim, 2000);
  try {
    return await work();
  } finally {
    clearInterval(hold);
    if (holder()[0] === owner) storage.removeItem(key);
  }
}
