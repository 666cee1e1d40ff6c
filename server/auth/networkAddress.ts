import { isIPv6 } from 'node:net';
import { getConnInfo } from '@hono/node-server/conninfo';
import type { Context } from 'hono';
import type { Settings } from '../settings.ts';

const THIS_MACHINE = ['127.0.0.1', '::1', '::ffff:127.0.0.1'];

/** Any visitor can send the header, and a plain proxy passes it on: it counts only from one that is known to write it. */
export function readNetworkAddress(request: Context, { trustProxy }: Settings): string {
  const address = getConnInfo(request).remote.address ?? '';
  const forwarded = request.req.header('x-forwarded-for')?.split(',').at(-1)?.trim();
  return trustProxy && forwarded && isThisMachine(address) ? forwarded : address;
}

/** Whoever has one IPv6 address has the 2^64 others of its network, too. */
export function networkOf(address: string): string {
  const plain = address.replace(/^::ffff:(?=\d+\.)/i, '');
  if (!isIPv6(plain)) return plain;
  const [start, end] = plain.split('::').map((part) => part.split(':').filter(Boolean));
  const zeros = end ? Array.from({ length: 8 - start.length - end.length }, () => '0') : [];
  const groups = [...start, ...zeros, ...(end ?? [])].slice(0, 4);
  return groups.map((group) => Number.parseInt(group, 16).toString(16)).join(':');
}

/** One customer of a provider can have 2^16 IPv6 networks, and guess from each of them. */
export function siteOf(network: string): string {
  return network.split(':').slice(0, 3).join(':');
}

export function isThisMachine(address: string): boolean {
  return THIS_MACHINE.includes(address);
}
