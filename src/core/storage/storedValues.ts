/** Small values that outlive a reload. Storage may be full, forbidden or absent: nothing here throws. */
export interface StoredValues {
  read(key: string): string | null;
  /** Undefined when nothing readable is stored. Other versions wrote it too: check its shape. */
  readJson(key: string): unknown;
  /** False when the value could not be stored. */
  write(key: string, value: string): boolean;
  writeJson(key: string, value: unknown): boolean;
  remove(key: string): void;
  keys(): string[];
}

/** Shared by all tabs and kept between visits (`localStorage`). */
export const deviceValues = storedIn(() => localStorage);

/** Kept as long as this tab (`sessionStorage`). */
export const tabValues = storedIn(() => sessionStorage);

/** Hears when another tab has changed the value on the device. Returns the end of it. */
export function onOtherTabsChange(key: string, listener: () => void): () => void {
  const hear = (event: StorageEvent) => {
    // Without a key the whole storage was emptied.
    if (event.key === key || event.key === null) listener();
  };
  window.addEventListener('storage', hear);
  return () => window.removeEventListener('storage', hear);
}

// Opened at each use, since a browser that forbids storage throws at the mere mention of it.
function storedIn(open: () => Storage): StoredValues {
  function attempt<Result>(use: (storage: Storage) => Result, otherwise: Result): Result {
    try {
      return use(open());
    } catch {
      return otherwise;
    }
  }

  const write = (key: string, value: string) =>
    attempt((storage) => {
      storage.setItem(key, value);
      return true;
    }, false);

  return {
    read: (key) => attempt((storage) => storage.getItem(key), null),
    readJson: (key) => attempt<unknown>((storage) => JSON.parse(storage.getItem(key) ?? ''), undefined),
    write,
    writeJson: (key, value) => write(key, JSON.stringify(value)),
    remove: (key) => attempt((storage) => storage.removeItem(key), undefined),
    keys: () => attempt((storage) => Array.from({ length: storage.length }, (_, at) => storage.key(at) ?? ''), []),
  };
}
