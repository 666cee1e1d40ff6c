/** All that the functions take from Deno itself, for the project's own type check; our own server provides it too. */
declare const Deno: { serve(handle: (request: Request) => Response | Promise<Response>): void };
