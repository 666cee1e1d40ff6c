/** An event of the service worker; the worker lives on until the given work is done. */
export interface WorkerEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}
