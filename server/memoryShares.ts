import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { readCaller } from './caller.ts';
import type { ServerContext } from './context.ts';
import { describeFailure, type Failure } from './failure.ts';

const MEGABYTE = 2 ** 20;
/** Two messages to the assistant with all photos that they can hold. */
const OF_PERSON = 100 * MEGABYTE;
/** All visitors without an account together. */
const OF_VISITORS = 64 * MEGABYTE;
const OF_ALL = 512 * MEGABYTE;
/** Shorter ones are not counted. */
const WORTH_COUNTING = 16 * 1024;
/** A body without a declared length may become as long as the longest that an API takes. */
const LONGEST_BODY = 40 * MEGABYTE;
/** In bytes a millisecond: slower than any phone that still has a network. */
const SLOWEST = 5;
const PATIENCE = 60_000;

const FILE = /^\/storage\/v1\/object\/(?!sign\/)/;
const VISITORS = 'visitors';

export const TOO_MUCH: Failure = {
  status: 503,
  code: '53200',
  message: 'Слишком много данных сразу. Дождитесь, пока дойдут прежние.',
};

/** Memory for requests that have not arrived whole, and for answers that have not been read. */
export class MemoryShares {
  readonly #taken = new Map<string, number>();
  #total = 0;

  constructor(readonly context: Pick<ServerContext, 'secrets' | 'sessions'>) {}

  /** Calls the API at once, or refuses a long body whose sender has too much under way already. */
  guard(api: RequestListener): RequestListener {
    return async (request, response) => {
      const size = expectedSize(request);
      if (size < WORTH_COUNTING || (await this.#admit(request, response, size))) await api(request, response);
    };
  }

  async #admit(request: IncomingMessage, response: ServerResponse, size: number): Promise<boolean> {
    const limit = setTimeout(() => request.complete || request.destroy(), PATIENCE + size / SLOWEST);
    response.once('close', () => clearTimeout(limit));
    if (await this.take(request, response, size)) return true;
    // Whoever still sends doesn't hear a refusal.
    request.resume().once('end', () => {
      response.writeHead(TOO_MUCH.status, { 'Content-Type': 'application/json' });
      response.end(JSON.stringify(describeFailure(TOO_MUCH)));
    });
    return false;
  }

  /** Until the answer has been read; false when that would be too much. */
  async take(request: IncomingMessage, response: ServerResponse, size: number): Promise<boolean> {
    if (size < WORTH_COUNTING) return true;
    const caller = await readCaller(request, this.context).catch(() => undefined);
    if (caller?.role === 'service_role') return true;
    const holder = String(caller?.claims.sub ?? VISITORS);
    const taken = this.#taken.get(holder) ?? 0;
    if (taken + size > (holder === VISITORS ? OF_VISITORS : OF_PERSON) || this.#total + size > OF_ALL) return false;
    this.#add(holder, size);
    if (response.destroyed) this.#add(holder, -size);
    else response.once('close', () => this.#add(holder, -size));
    return true;
  }

  #add(holder: string, size: number): void {
    this.#total += size;
    const taken = (this.#taken.get(holder) ?? 0) + size;
    if (taken > 0) this.#taken.set(holder, taken);
    else this.#taken.delete(holder);
  }
}

/** Files go to the disk as they come. */
function expectedSize({ url = '', headers, method }: IncomingMessage): number {
  if (method === 'POST' && FILE.test(url)) return 0;
  return headers['transfer-encoding'] ? LONGEST_BODY : Number(headers['content-length'] ?? 0);
}
