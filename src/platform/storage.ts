export interface KeyValueStorage {
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
}

/** Stands in for both storages where the browser refuses them. Lives as long as the page. */
class MemoryStorage implements KeyValueStorage {
  #entries = new Map<string, string>();

  getItem(key: string): string {
    return this.#entries.get(key) ?? 'null';
  }

  setItem(key: string, value: unknown): void {
    this.#entries.set(key, String(value));
  }

  removeItem(key: string): void {
    this.#entries.delete(key);
  }
}

export const localStorageAlternative: KeyValueStorage = new MemoryStorage();

/** Private windows offer a storage that throws on writing, locked ones throw on mere access. */
export function checkLocalStorageFunction(): boolean {
  try {
    localStorage.setItem('testSet', 'abcdefghijklmnopqrstuvwxyz1234567890'.repeat(7));
    localStorage.removeItem('testSet');
    return sessionStorage !== null;
  } catch (error) {
    console.warn('Nothing can be stored in this browser.', error);
    return false;
  }
}
