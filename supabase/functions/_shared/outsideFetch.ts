import { Buffer } from 'node:buffer';
import dns from 'node:dns/promises';
import { type RequestOptions, request as startRequest } from 'node:https';
import { isIP } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { isPublicAddress } from './publicAddress.ts';

const TIME_LIMIT = 20_000;
const ANSWER_LIMIT = 2 * 1024 * 1024;

export interface OutsideRequest {
  method?: 'GET' | 'POST';
  headers?: Record<string, string | number>;
  body?: string | Uint8Array;
}

export interface OutsideAnswer {
  status: number;
  body: Buffer;
}

/**
 * Where outside requests may go. Callers leave it out and reach the internet alone. It is an argument so that tests can
 * name a peer on their own machine; no setting and no request leads here.
 */
export interface Reach {
  allows(address: string): boolean;
  /** A further certificate to trust. */
  certificate?: string;
}

const INTERNET: Reach = { allows: isPublicAddress };

/** An address that nobody outside our own network can reach, or that doesn't exist. */
export class NoPublicAddress extends Error {}

/**
 * Calls an address that somebody typed or a browser sent. It must not lead into the network that this server stands in, so
 * the name is resolved here, every address of it checked, and the connection made to a checked one. Redirects are not
 * followed.
 */
export async function outsideFetch(
  address: string,
  { method = 'GET', headers, body }: OutsideRequest = {},
  reach: Reach = INTERNET,
  limit = ANSWER_LIMIT,
): Promise<OutsideAnswer> {
  const url = new URL(address);
  if (url.protocol !== 'https:') throw new Error('only https addresses are called');
  const host = url.hostname.replace(/^\[|\]$/g, '');
  const found = isIP(host) ? [host] : await Promise.race([addressesOf(host), silence()]);
  if (!found.every(reach.allows)) throw new NoPublicAddress('the address is not a public one');
  const addresses = found.map((address) => ({ address, family: isIP(address) }));

  const options: RequestOptions = {
    method,
    headers,
    ca: reach.certificate,
    signal: AbortSignal.timeout(TIME_LIMIT),
    lookup: (_host, { all }, answer) => (all ? answer(null, addresses) : answer(null, found[0], isIP(found[0]))),
  };
  return new Promise((resolve, reject) => {
    const request = startRequest(url, options, (response) => {
      const parts: Uint8Array[] = [];
      let size = 0;
      response.on('data', (part: Uint8Array) => {
        size += part.length;
        if (size > limit) request.destroy(new Error('the answer is too long'));
        else parts.push(part);
      });
      response.on('end', () => resolve({ status: response.statusCode ?? 0, body: Buffer.concat(parts) }));
      response.on('error', reject);
    });
    request.on('error', reject);
    request.end(body);
  });
}

/**
 * Asks the name servers directly. `lookup` waits in one of two threads, which all our own connections need as well, and
 * whoever owns a domain can let its name server keep silent.
 */
async function addressesOf(host: string): Promise<string[]> {
  const answers = await Promise.allSettled([dns.resolve4(host), dns.resolve6(host)]);
  const found = answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []));
  if (found.length > 0) return found;
  const failures = answers.flatMap((answer) => (answer.status === 'rejected' ? [answer.reason] : []));
  throw (
    failures.find(({ code }) => !['ENOTFOUND', 'ENODATA'].includes(code)) ??
    new NoPublicAddress('the address does not exist')
  );
}

async function silence(): Promise<never> {
  await wait(TIME_LIMIT, undefined, { ref: false });
  throw new Error('the name server does not answer');
}
