import { createHmac } from 'node:crypto';
import { answering, Refusal } from '../_shared/answers.ts';
import { signedInCaller } from '../_shared/backend.ts';

// Pages keep the list for 50 minutes and may still talk hours later.
const VALID_FOR = 6 * 3600;

/** Relay servers for calls, with a password for this user that ends by itself. Without settings there are none. */
export const handle = answering(async (request) => {
  const caller = await signedInCaller(request);
  if (!caller) throw new Refusal(401, 'Войдите в аккаунт, чтобы позвонить.');
  return Response.json({ iceServers: relayServers(caller.user.id) });
});

function relayServers(userId: string) {
  const urls = (process.env.TURN_URLS ?? '').split(',').map((url) => url.trim());
  const secret = process.env.TURN_SECRET;
  if (!secret || !urls.some(Boolean)) return [];
  const username = `${Math.floor(Date.now() / 1000) + VALID_FOR}:${userId}`;
  const credential = createHmac('sha1', secret).update(username).digest('base64');
  return [{ urls: urls.filter(Boolean), username, credential }];
}
