import { isUuid, newUuid } from '../../core/records/ids.ts';

/**
 * Anybody can send a link that says "decline". So the service worker leaves a token in the cache for the page that it
 * opens, and only a link with that token declines.
 */
interface CallActionToken {
  conversationId: string;
  createdAt: number;
}

const TOKEN_CACHE = 'doroz-call-actions';
const TOKEN_LIFE_MS = 60_000;

const tokenAddress = (token: string) => `${location.origin}/__doroz_call_action/${token}`;

/** For the service worker: gives the value of the link's "callAction". Earlier tokens are void. */
export async function storeDeclineToken(conversationId: string): Promise<string> {
  const token = newUuid();
  await caches.delete(TOKEN_CACHE);
  const cache = await caches.open(TOKEN_CACHE);
  await cache.put(tokenAddress(token), Response.json({ conversationId, createdAt: Date.now() }));
  return token;
}

export function hasDeclineFlag(query: string): boolean {
  return new URLSearchParams(query).get('decline') === '1';
}

/** True when the link rightly declines the call of this conversation. A token serves once. */
export async function consumeDeclineToken(query: string, conversationId: string): Promise<boolean> {
  const token = new URLSearchParams(query).get('callAction');
  if (!hasDeclineFlag(query) || !isUuid(token)) return false;
  try {
    const cache = await caches.open(TOKEN_CACHE);
    const entry = await cache.match(tokenAddress(token));
    await cache.delete(tokenAddress(token));
    if (!entry) return false;
    const stored = (await entry.json()) as CallActionToken;
    const age = Date.now() - Number(stored.createdAt);
    return stored.conversationId === conversationId && age >= 0 && age < TOKEN_LIFE_MS;
  } catch {
    return false;
  }
}
