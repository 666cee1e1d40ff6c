import { getConnInfo } from '@hono/node-server/conninfo';
import type { Context } from 'hono';

const THIS_MACHINE = ['127.0.0.1', '::1', '::ffff:127.0.0.1'];

/** Behind a proxy on this machine the address is the one that the proxy names; nobody else's word counts. */
export function readNetworkAddress(request: Context): string {
  const address = getConnInfo(request).remote.address ?? '';
  const forwarded = request.req.header('x-forwarded-for')?.split(',').at(-1)?.trim();
  return forwarded && THIS_MACHINE.includes(address) ? forwarded : address;
}

export function isThisMachine(address: string): boolean {
  return THIS_MACHINE.includes(address);
}
