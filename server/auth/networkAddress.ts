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

export function isThisMachine(address: string): boolean {
  return THIS_MACHINE.includes(address);
}
