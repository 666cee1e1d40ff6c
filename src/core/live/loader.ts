import { isBrowserOffline } from '../offline/connectivity.ts';

/** Where the last answer is kept for the next start. */
export interface DeviceCopy<Data> {
  read: () => Promise<Data | null | undefined>;
  /** Called with every answer that is not the `known` one itself. */
  write?: (data: Data, known: Data | undefined) => unknown;
}

export interface LoadSource<Data> {
  /** Asks the server and throws when it fails. Returning `known` itself says that nothing has changed. */
  read: (known: Data | undefined) => Promise<Data>;
  /** Joins an answer with what has changed since it was asked for. Without it such an answer is dropped, and read again. */
  merge?: (shown: Data | undefined, answer: Data) => Data;
  copy?: DeviceCopy<Data>;
  /** `read` is asked without a network too. */
  worksOffline?: boolean;
}

export interface LoadState<Data> {
  /** Undefined until the device or the server has answered. */
  data: Data | undefined;
  /** There is nothing to show yet, and nothing has gone wrong. */
  isLoading: boolean;
  /** Why the data may be old or missing. */
  trouble: 'offline' | 'failed' | null;
  /** What `read` threw, while the trouble lasts. */
  failure?: unknown;
}

/** The loading of one thing, without React: the device's copy, then the server; an overtaken answer is dropped. */
export function createLoader<Data>(source: () => LoadSource<Data>) {
  let state: LoadState<Data> = { data: undefined, isLoading: true, trouble: null };
  let onChange: (() => void) | null = null;
  let newestLoad = 0;
  let running: Promise<void> | null = null;

  const show = (next: Omit<LoadState<Data>, 'isLoading'>) => {
    if (!state.isLoading && next.data === state.data && next.trouble === state.trouble) return;
    state = { ...next, isLoading: false };
    onChange?.();
  };

  async function load(isOvertaken: () => boolean): Promise<void> {
    const { read, merge, copy, worksOffline } = source();
    if (copy && state.data === undefined) {
      const stored = await copy.read();
      if (isOvertaken()) return;
      if (stored !== null && stored !== undefined) show({ data: stored, trouble: null });
    }
    if (isBrowserOffline() && !worksOffline) return show({ data: state.data, trouble: 'offline' });

    const known = state.data;
    try {
      const answer = await read(known);
      if (isOvertaken()) return;
      const data = merge ? merge(state.data, answer) : answer;
      show({ data, trouble: null });
      if (data !== known) void copy?.write?.(data, known);
    } catch (failure) {
      if (!isOvertaken()) show({ data: state.data, trouble: isBrowserOffline() ? 'offline' : 'failed', failure });
    }
  }

  async function reload(): Promise<void> {
    if (!onChange) return;
    const mine = ++newestLoad;
    running = load(() => mine !== newestLoad).finally(() => {
      if (mine === newestLoad) running = null;
    });
    // Who waits for a load that was overtaken waits for the one that replaced it.
    while (running) await running;
  }

  return {
    getState: () => state,
    reload,

    /** Loads, and tells of every new state until the returned function is called. */
    start(listener: () => void): () => void {
      onChange = listener;
      void reload();
      return () => {
        onChange = null;
        running = null;
        newestLoad += 1;
      };
    },

    change(update: (data: Data | undefined) => Data): void {
      show({ ...state, data: update(state.data) });
      // An answer that is on its way may be older than this change.
      if (running && !source().merge) void reload();
    },
  };
}
