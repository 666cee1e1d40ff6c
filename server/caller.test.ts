/*
 * Checks which tokens verifyToken accepts, using tokens signed here with a secret that the context
 * shares. The context has no sessions at all, which suffices because no token here carries a
 * session_id, so the state of a session is not asked for.
 */
import { SignJWT } from 'jose';
import { afterEach, expect, test, vi } from 'vitest';
import { verifyToken } from './caller.ts';
import type { ServerContext } from './context.ts';

const context = { secrets: { jwtSecret: 'a secret of this test' } } as ServerContext;

function sign(claims: Record<string, unknown>, secret = context.secrets.jwtSecret): Promise<string> {
  return new SignJWT(claims).setProtectedHeader({ alg: 'HS256' }).sign(new TextEncoder().encode(secret));
}

function encode(part: object): string {
  return Buffer.from(JSON.stringify(part)).toString('base64url');
}

afterEach(() => void vi.useRealTimers());

test('a token ends at its time, also one that was accepted before', async () => {
  const token = await sign({ role: 'authenticated', sub: 'anna', exp: Math.floor(Date.now() / 1000) + 60 });
  expect(await verifyToken(token, context)).toMatchObject({ role: 'authenticated', claims: { sub: 'anna' } });
  // The first call has remembered this token, so now refuseExpired has to turn it away, not the
  // signature check. The clock stands 61 seconds ahead, past the 60 of exp; only Date is faked, so
  // real timers go on.
  vi.useFakeTimers({ now: Date.now() + 61_000, toFake: ['Date'] });
  await expect(verifyToken(token, context)).rejects.toMatchObject({ status: 401, message: 'JWT expired' });
});

test.each<[string, () => string | Promise<string>]>([
  ['signed with another key', () => sign({ role: 'service_role' }, 'another secret')],
  ['of another role', () => sign({ role: 'postgres' })],
  ['without a role', () => sign({ sub: 'anna' })],
  ['without a signature', () => `${encode({ alg: 'none' })}.${encode({ role: 'service_role' })}.`],
  ['made of rubbish', () => 'a.b.c'],
])('refused: a token %s', async (_, token) => {
  await expect(verifyToken(await token(), context)).rejects.toMatchObject({ status: 401 });
});
