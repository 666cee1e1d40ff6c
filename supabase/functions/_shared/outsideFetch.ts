import { Buffer } from 'node:buffer';
import { lookup } from 'node:dns/promises';
import { type RequestOptions, request as startRequest } from 'node:https';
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
  const found = await lookup(host, { all: true }).catch((failure: Error & { code?: string }) => {
    throw failure.code === 'ENOTFOUND' ? new NoPublicAddress('the address does not exist') : failure;
  });
  if (found.length === 0 || !found.every(({ address }) => reach.allows(address))) {
    throw new NoPublicAddress('the address is not a public one');
  }

  const options: RequestOptions = {
    method,
    headers,
    ca: reach.certificate,
    signal: AbortSignal.timeout(TIME_LIMIT),
    lookup: (_host, { all }, answer) => (all ? answer(null, found) : answer(null, found[0].address, found[0].family)),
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
