/** What the platform adds to Deno; our own server provides it too. */
declare const EdgeRuntime: {
  /** Keeps the worker alive until this work is done, though the request has been answered. */
  waitUntil(work: Promise<unknown>): void;
};
