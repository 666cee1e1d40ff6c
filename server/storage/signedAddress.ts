import { jwtVerify, SignJWT } from 'jose';
import type { Secrets } from '../secrets.ts';
import type { ObjectPath } from './objectPath.ts';
import { badRequest, unauthorized } from './refusal.ts';

const inOne = ({ bucket, name }: ObjectPath) => `${bucket}/${name}`;
const keyOf = (secrets: Secrets) => new TextEncoder().encode(`files:${secrets.jwtSecret}`);

/** Opens one file to whoever has the address. `seconds` comes from outside. */
export async function signAddress(secrets: Secrets, path: ObjectPath, seconds: unknown): Promise<string> {
  if (!Number.isSafeInteger(seconds) || (seconds as number) < 1)
    throw badRequest('expiresIn must be a number of seconds');
  const token = await new SignJWT({ url: inOne(path) })
    .setProtectedHeader({ alg: 'HS256' })
    .setIssuedAt()
    .setExpirationTime(Math.floor(Date.now() / 1000) + (seconds as number))
    .sign(keyOf(secrets));
  return `/object/sign/${inOne(path)}?token=${token}`;
}

export async function checkAddress(secrets: Secrets, path: ObjectPath, token: string | undefined): Promise<void> {
  const read = await jwtVerify(token ?? '', keyOf(secrets), { algorithms: ['HS256'] }).catch(() => undefined);
  if (read?.payload.url !== inOne(path)) throw unauthorized('The signed address is not valid, or its time is over');
}
