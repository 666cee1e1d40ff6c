import { noteEndedSession } from '../auth/endedSession.ts';
import { readCachedSession } from '../auth/restoreSession.ts';
import { NOTHING_SENT } from '../errors/networkFailure.ts';
import { emit, type SessionEnd } from '../events/windowEvents.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';

/** With these a gateway answers for a server that did not. */
const GATEWAY_STATUSES = [502, 503, 504];
/**
 * A network can swallow a request without a word. A person who saves something is not left waiting for it, and a screen
 * that reads would show nothing newer until then.
 */
const ANSWER_LIMIT_MS = 30_000;
/** In bytes, as they travel. */
const LONG_ANSWER = 8000;
/** How the account service refuses a session that was ended elsewhere. */
const END_CODES: Readonly<Record<string, SessionEnd>> = {
  session_not_found: 'signed out',
  session_expired: 'signed out',
  refresh_token_not_found: 'signed out',
  user_not_found: 'account deleted',
};
/** Requests that the client sends as a stranger's although they need the person: a mail's link is judged by who is here. */
const ASKS_FOR_PERSON = /\/(rest\/v1|auth\/v1\/verify)\b/;

/**
 * Sends the backend client's requests. One for records or a session whose answer is lost fails in one way, whatever a
 * browser or gateway calls it: nobody knows what became of it, and writers keep their write on the device.
 */
export function fetchAsUser(anonKey: string, checkSession: () => unknown): typeof fetch {
  return async (input, init) => {
    const [service] = String(input).match(/\/(rest|auth)\/v1\//) ?? [];
    if (!service) return fetch(input, init);
    const headers = new Headers(init?.headers);
    const isStranger = ASKS_FOR_PERSON.test(String(input)) && headers.get('Authorization') === `Bearer ${anonKey}`;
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
      const end = service === '/auth/v1/' && (await readEndOfSession(answer, headers, init?.body));
      if (end) tellEnd(end);
      if (answer.status === 401 && isOwnRequest) checkSession();
      else if (!GATEWAY_STATUSES.includes(answer.status)) return readAtOnce(answer);
    } catch (failure) {
      if (init?.signal?.aborted) throw failure;
    } finally {
      clearTimeout(timer);
    }
    if (isOffline) throw new TypeError(NOTHING_SENT);
    throw limit.signal.aborted ? unansweredRequest() : lostRequest();
  };
}

/**
 * A long text that arrives in pieces costs Chromium four times as much as by way of a blob: a phone would stand still for a
 * tenth of a second.
 */
function readAtOnce(answer: Response): Response {
  const isLong = Number(answer.headers.get('Content-Length')) > LONG_ANSWER;
  return isLong ? Object.assign(answer, { text: async () => (await answer.blob()).text() }) : answer;
}

/** Late requests of an earlier session are refused too, which says nothing about the present one. */
async function readEndOfSession(answer: Response, headers: Headers, body: unknown): Promise<SessionEnd | undefined> {
  if (answer.ok || answer.status >= 500) return undefined;
  const session = readCachedSession();
  const isOwn =
    headers.get('Authorization') === `Bearer ${session?.access_token}` ||
    (session?.refresh_token && String(body).includes(session.refresh_token));
  if (!isOwn) return undefined;
  const refusal = await answer.clone().text();
  return Object.entries(END_CODES).find(([code]) => refusal.includes(`"${code}"`))?.[1];
}

/** Noted here, since a session can be refused before the page listens. */
function tellEnd(end: SessionEnd): void {
  noteEndedSession(end);
  emit('doroz-session-ended', end);
}

const lostRequest = () => new TypeError('Failed to fetch');
/** The client repeats reads that fail, but not with this code: a screen would say nothing for two minutes. */
const unansweredRequest = () => Object.assign(lostRequest(), { code: 'ABORT_ERR' });

/**
 * While the client can't renew a session it asks as a stranger, who is refused everything. Another tab may have renewed
 * it; else the request has to wait, as without a network. Null when nobody is signed in.
 */
function ownToken(): string | null {
  const session = readCachedSession();
  if (session && Number(session.expires_at) * 1000 < Date.now()) throw lostRequest();
  return session?.access_token ?? null;
}
