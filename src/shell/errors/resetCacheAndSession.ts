import { deleteDB, openDB } from 'idb';
import { supabase } from '../../core/backend/client.ts';

const DATABASES = ['doroz-auth-v1', 'doroz-offline-v1', 'doroz-offline-v2', 'doroz-chat-keys-v1'];

/**
 * Brings the device back to its first visit: signs out and removes everything that only it holds. What one step can't
 * remove doesn't keep the others from their part.
 */
export async function resetCacheAndSession(): Promise<void> {
  const steps = [
    // Otherwise the client may write a renewed session back.
    () => supabase.auth.stopAutoRefresh(),
    removeWorkers,
    removeCaches,
    () => localStorage.clear(),
    () => sessionStorage.clear(),
    removeDatabases,
  ];
  for (const step of steps) {
    try {
      await step();
    } catch (failure) {
      console.warn('Reset:', failure);
    }
  }
  location.replace(location.origin + (location.pathname || '/'));
}

export async function removeWorkers(): Promise<void> {
  const registrations = (await navigator.serviceWorker?.getRegistrations()) ?? [];
  await Promise.all(registrations.map((registration) => registration.unregister()));
}

export async function removeCaches(): Promise<void> {
  if (!('caches' in window)) return;
  await Promise.all((await caches.keys()).map((name) => caches.delete(name)));
}

async function removeDatabases(): Promise<void> {
  const listed = (await indexedDB.databases?.().catch(() => [])) ?? [];
  const names = new Set([...DATABASES, ...listed.flatMap(({ name }) => name ?? [])]);
  await Promise.allSettled([...names].map(removeDatabase));
}

/** This page and other tabs may hold connections, which put the deletion off: so the contents go first. */
async function removeDatabase(name: string): Promise<void> {
  const database = await openDB(name);
  const stores = [...database.objectStoreNames];
  if (stores.length > 0) {
    const transaction = database.transaction(stores, 'readwrite');
    await Promise.all([...stores.map((store) => transaction.objectStore(store).clear()), transaction.done]);
  }
  database.close();
  await new Promise<void>((done, fail) => {
    deleteDB(name, { blocked: () => done() }).then(done, fail);
  });
}
