import { useEffect, useLayoutEffect, useMemo, useRef, useSyncExternalStore } from 'react';
import { onConnectivityChange } from '../offline/connectivity.ts';
import { getSnapshot, putSnapshot } from '../offline/snapshots.ts';
import { createLoader, type DeviceCopy, type LoadSource, type LoadState } from './loader.ts';
import type { LiveTable } from './refreshRunner.ts';
import { useLiveRefresh } from './useLiveRefresh.ts';

export interface LoaderOptions<Data> extends Omit<LoadSource<Data>, 'copy'> {
  /** Names what is loaded, with everything that `read` depends on. Another key starts from nothing; null loads nothing. */
  key: string | null;
  /** `true` keeps the last answer as the snapshot of `key`. */
  copy?: true | DeviceCopy<Data>;
  /** A change in these is a reason to read again; so is a poll, and the application's return to the front. */
  tables?: readonly LiveTable[];
  pollMs?: number;
  /** False while nobody looks: nothing is followed, and it is read again when it turns true. */
  active?: boolean;
}

export interface Loaded<Data> extends LoadState<Data> {
  /** The device or the server has answered: a list that is empty now is known to be empty. */
  isKnown: boolean;
  /** Never fails, and ends when the newest answer is shown. Stable for one key, like `change`. */
  reload: () => Promise<void>;
  /** Shows at once what the user has just written. */
  change: (update: (data: Data | undefined) => Data) => void;
}

/** Changes are announced; the poll is for an announcement that got lost. */
const POLL_MS = 60_000;

const NOTHING_ASKED = { data: undefined, isLoading: false, trouble: null };

/** What a screen reads: from the device at once, then from the server, again on changes and when the network returns. */
export function useLoader<Data>(options: LoaderOptions<Data>): Loaded<Data> {
  const { key, tables = [], pollMs = tables.length > 0 ? POLL_MS : 0, active = true } = options;
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
  });

  const { getState, start, reload, change } = useMemo(
    () =>
      createLoader<Data>(() => {
        const { copy } = latest.current;
        return { ...latest.current, copy: copy === true ? snapshotCopy(String(key)) : copy };
      }),
    [key],
  );
  const state = useSyncExternalStore(key === null ? stayIdle : start, getState);

  useEffect(() => onConnectivityChange(reload), [reload]);
  useLiveRefresh({
    enabled: active,
    channelName: key ?? undefined,
    tables,
    intervalMs: pollMs,
    resume: pollMs > 0,
    onRefresh: reload,
  });

  const shown = key === null ? NOTHING_ASKED : state;
  return useMemo(() => ({ ...shown, isKnown: shown.data !== undefined, reload, change }), [shown, reload, change]);
}

const stayIdle = () => () => {};

const snapshotCopy = <Data>(key: string): DeviceCopy<Data> => ({
  read: async () => (await getSnapshot<Data>(key))?.data,
  write: (data) => putSnapshot(key, data),
});
