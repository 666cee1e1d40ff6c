/** What the platform adds to Deno; our own server provides it too. */
declare const EdgeRuntime: {
  /** Keeps the worker alive until this work is done, though the request has been answered. */
  waitUntil(work: Promise<unknown>): void;
  /** On our own server, where functions share a thread with everybody: whoever causes much work waits longer. */
  workFor?<Result>(userId: string, work: () => Result): Promise<Result>;
};
