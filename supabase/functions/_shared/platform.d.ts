/** What the platform gives to edge functions; our own server provides `EdgeRuntime` too. */
declare const Deno: { serve(handle: (request: Request) => Response | Promise<Response>): void };

declare const EdgeRuntime: {
  /** Keeps the worker alive until this work is done, though the request has been answered. */
  waitUntil(work: Promise<unknown>): void;
};
