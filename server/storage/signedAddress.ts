import { jwtVerify, SignJWT } from 'jose';
import type { Caller } from '../database/types.ts';
import type { Secrets } from '../secrets.ts';
import type { ObjectPath } from './objectPath.ts';
import { badRequest, unauthorized } from './refusal.ts';

const inOne = ({ bucket, name }: ObjectPath) => `${bucket}/${name}`;
const keyOf = (secrets: Secrets) => new TextEncoder().encode(`files:${secrets.jwtSecret}`);

const LONGEST_SECONDS = 3600;

/**
 * Opens one file to whoever has the address, for an hour at most and for as long as the signer may read it. `seconds`
 * comes from outside.
 */
export async function signAddress(
  secrets: Secrets,
  path: ObjectPath,
  { role, claims }: Caller,
  seconds: unknown,
): Promise<string> {
  if (!Number.isSafeInteger(seconds) || (seconds as number) < 1)
    throw badRequest('expiresIn must be a number of seconds');
  const token = await new SignJWT({ url: inOne(path), role, sub: claims.sub as string | undefined })
    .setProtectedHeader({ alg: 'HS256' })
    .setIssuedAt()
    .setExpirationTime(Math.floor(Date.now() / 1000) + Math.min(seconds as number, LONGEST_SECONDS))
    .sign(keyOf(secrets));
  return `/object/sign/${inOne(path)}?token=${token}`;
}

/** Answers who has signed. */
export async function checkAddress(secrets: Secrets, path: ObjectPath, token: string | undefined): Promise<Caller> {
  const rules = { algorithms: ['HS256'], maxTokenAge: LONGEST_SECONDS };
  const read = await jwtVerify(token ?? '', keyOf(secrets), rules).catch(() => undefined);
  if (read?.payload.url !== inOne(path)) throw unauthorized('The signed address is not valid, or its time is over');
  // Addresses from before an update name nobody. Open pages show them for the rest of their hour.
  const { role = 'service_role', sub } = read.payload;
  return { role: role as Caller['role'], claims: { sub } };
}
