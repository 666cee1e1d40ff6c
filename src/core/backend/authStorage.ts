import type { Session } from '@supabase/supabase-js';
import { clear, createStore, del, get, set, type UseStore } from 'idb-keyval';
import { isSessionKey, readCachedSession } from '../auth/restoreSession.ts';
import { deviceValues } from '../storage/storedValues.ts';

let database: UseStore | null = null;
/** Holds the session for this visit where the browser forbids local storage. */
const visit = new Map<string, string>();
/** What neither place holds. The client asks often, and the database takes its time to say no. */
const absent = new Set<string>();
/** Background writes run one after another: a late write must not bring back a session that was removed after it. */
let background: Promise<unknown> = Promise.resolve();

/**
 * Where the backend client keeps the session: local storage answers at once, the database restores what the browser
 * has cleared from it.
 */
export const authStorage = {
  getItem(key: string): string | null | Promise<string | null> {
    const value = readLocal(key);
    if (value) return value;
    return absent.has(key) || readLocal(removalMark(key)) ? null : readCopy(key);
  },

  setItem(key: string, value: string): void {
    absent.delete(key);
    writeLocal(key, value);
    removeLocal(removalMark(key));
    inBackground((store) => set(key, value, store));
  },

  removeItem(key: string): void {
    removeLocal(key);
    writeLocal(removalMark(key), '1');
    inBackground((store) => del(key, store));
  },
};

/** Removes every session from this device, whatever the backend client thinks of it. */
export function forgetSessions(): void {
  for (const key of listLocal().filter(isSessionKey)) authStorage.removeItem(key);
  inBackground(clear);
}

/**
 * Runs the callback once this tab holds the session. The browser brings what another tab has stored later than that
 * tab's messages, and until then every request would be a stranger's. Gives the function that ends the wait.
 */
export function onceStored(session: Session, callback: () => void): () => void {
  const check = () => {
    const stored = readCachedSession();
    const isNewer = Number(stored?.expires_at) > Number(session.expires_at);
    // Where the browser forbids local storage, a tab hears of its own sessions only after it has them.
    if (visit.size === 0 && stored?.access_token !== session.access_token && !isNewer) return;
    stop();
    callback();
  };
  const stop = () => window.removeEventListener('storage', check);
  window.addEventListener('storage', check);
  check();
  return stop;
}

/** Keeps another tab from restoring the copy while its removal is still under way. */
function removalMark(key: string): string {
  return `doroz_removed:${key}`;
}

/** Settles when every write and removal so far has reached the database. */
export function authStorageSettled(): Promise<unknown> {
  return background;
}

async function readCopy(key: string): Promise<string | null> {
  await background;
  try {
    const value = await get<string>(key, openCopy());
    if (!value) {
      absent.add(key);
      return null;
    }
    // The person may have signed out while the copy was read.
    if (readLocal(removalMark(key))) return null;
    writeLocal(key, value);
    return value;
  } catch {
    return null;
  }
}

function inBackground(work: (store: UseStore) => Promise<void>): void {
  background = background.then(() => work(openCopy())).catch(() => undefined);
}

function openCopy(): UseStore {
  database ??= createStore('doroz-auth-v1', 'session');
  return database;
}

function readLocal(key: string): string | null {
  return deviceValues.read(key) ?? visit.get(key) ?? null;
}

function writeLocal(key: string, value: string): void {
  if (deviceValues.write(key, value)) visit.delete(key);
  else visit.set(key, value);
}

function removeLocal(key: string): void {
  visit.delete(key);
  deviceValues.remove(key);
}

function listLocal(): string[] {
  return [...deviceValues.keys(), ...visit.keys()];
}
