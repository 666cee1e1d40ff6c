import { readCachedSession } from '../auth/restoreSession.ts';
import { NOTHING_SENT } from '../errors/networkFailure.ts';
import { emit } from '../events/windowEvents.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';

/** With these a gateway answers for a server that did not. */
const GATEWAY_STATUSES = [502, 503, 504];
/**
 * A network can swallow a request without a word. A person who saves something is not left waiting for it, and a screen
 * that reads would show nothing newer until then.
 */
const ANSWER_LIMIT_MS = 30_000;
/** How the account service refuses a session that was ended elsewhere. */
const ENDED_CODES = ['session_not_found', 'session_expired', 'refresh_token_not_found', 'user_not_found'];

/**
 * Sends the backend client's requests. One for records or a session whose answer is lost fails in one way, whatever a
 * browser or gateway calls it: nobody knows what became of it, and writers keep their write on the device.
 */
export function fetchAsUser(anonKey: string, checkSession: () => unknown): typeof fetch {
  return async (input, init) => {
    const [service] = String(input).match(/\/(rest|auth)\/v1\//) ?? [];
    if (!service) return fetch(input, init);
    const headers = new Headers(init?.headers);
    const isStranger = service === '/rest/v1/' && headers.get('Authorization') === `Bearer ${anonKey}`;
    if (isStranger) headers.set('Authorization', `Bearer ${ownToken() ?? anonKey}`);

    // The session may have been ended elsewhere. The person is asked to sign in, and unsent changes wait for that.
    const isOwnRequest = service === '/rest/v1/' && headers.get('Authorization') !== `Bearer ${anonKey}`;

    const isOffline = isBrowserOffline();
    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(), ANSWER_LIMIT_MS);
    if (init?.signal?.aborted) limit.abort();
    init?.signal?.addEventListener('abort', () => limit.abort());
    try {
      const answer = await fetch(input, { ...init, headers, signal: limit.signal });
      if (service === '/auth/v1/' && (await isEndOfSession(answer, headers, init?.body))) emit('doroz-session-ended');
      if (answer.status === 401 && isOwnRequest) checkSession();
      else if (!GATEWAY_STATUSES.includes(answer.status)) return answer;
    } catch (failure) {
      if (init?.signal?.aborted) throw failure;
    } finally {
      clearTimeout(timer);
    }
    throw isOffline ? new TypeError(NOTHING_SENT) : lostRequest();
  };
}

/** Late requests of an earlier session are refused too, which says nothing about the present one. */
async function isEndOfSession(answer: Response, headers: Headers, body: unknown): Promise<boolean> {
  if (answer.ok || answer.status >= 500) return false;
  const session = readCachedSession();
  const isOwn =
    headers.get('Authorization') === `Bearer ${session?.access_token}` ||
    (session?.refresh_token && String(body).includes(session.refresh_token));
  if (!isOwn) return false;
  const refusal = await answer.clone().text();
  return ENDED_CODES.some((code) => refusal.includes(`"${code}"`));
}

const lostRequest = () => new TypeError('Failed to fetch');

/**
 * While the client can't renew a session it asks as a stranger, who is refused everything. Another tab may have renewed
 * it; else the request has to wait, as without a network. Null when nobody is signed in.
 */
function ownToken(): string | null {
  const session = readCachedSession();
  if (session && Number(session.expires_at) * 1000 < Date.now()) throw lostRequest();
  return session?.access_token ?? null;
}
