import { noteEndedSession } from '../auth/endedSession.ts';
import { readCachedSession } from '../auth/restoreSession.ts';
import { NOTHING_SENT } from '../errors/networkFailure.ts';
import { emit, type SessionEnd } from '../events/windowEvents.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { followBackendClock } from '../time/backendClock.ts';
import { forgetSessions } from './authStorage.ts';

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
 * Sends the backend client's requests. A token that the backend refuses is renewed, whatever the device's clock says of it,
 * and the request repeated. `renewToken` gives null when its person can't go on without signing in.
 */
export function fetchAsUser(anonKey: string, renewToken: (refused: string) => Promise<string | null>): typeof fetch {
  return async (input, init) => {
    const headers = new Headers(init?.headers);
    const isStranger = headers.get('Authorization') === `Bearer ${anonKey}`;
    // While the client can't renew a session it asks as a stranger, who is refused everything.
    const token = isStranger && ASKS_FOR_PERSON.test(String(input)) ? readCachedSession()?.access_token : undefined;
    if (token) headers.set('Authorization', `Bearer ${token}`);
    const answer = await ask(input, { ...init, headers });
    const service = serviceOf(input);
    const refused = headers.get('Authorization')?.replace('Bearer ', '');
    if (answer.status !== 401 || service === 'auth' || !refused || refused === anonKey) return answer;

    const renewed = await renewToken(refused);
    if (renewed) headers.set('Authorization', `Bearer ${renewed}`);
    const repeated = renewed ? await ask(input, { ...init, headers }) : answer;
    // The session may have been ended elsewhere. The person is asked to sign in, and unsent changes wait for that.
    if (repeated.status === 401 && service === 'rest') throw lostRequest();
    return repeated;
  };
}

const serviceOf = (input: RequestInfo | URL) => String(input).match(/\/(rest|auth)\/v1\//)?.[1];

/**
 * A request for records or a session whose answer is lost fails in one way, whatever a browser or gateway calls it: nobody
 * knows what became of it, and writers keep their write on the device.
 */
async function ask(input: RequestInfo | URL, init: RequestInit & { headers: Headers }): Promise<Response> {
  const service = serviceOf(input);
  if (!service) return fetch(input, init);
  const isOffline = isBrowserOffline();
  const askedAt = Date.now();
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), ANSWER_LIMIT_MS);
  if (init.signal?.aborted) limit.abort();
  init.signal?.addEventListener('abort', () => limit.abort());
  try {
    const answer = await fetch(input, { ...init, signal: limit.signal });
    followBackendClock(answer, askedAt);
    const end = service === 'auth' && (await readEndOfSession(answer, init.headers, init.body));
    if (end) tellEnd(end);
    if (!GATEWAY_STATUSES.includes(answer.status))
      return service === 'auth' ? withoutMoment(answer) : readAtOnce(answer);
  } catch (failure) {
    if (init.signal?.aborted) throw failure;
  } finally {
    clearTimeout(timer);
  }
  if (isOffline) throw new TypeError(NOTHING_SENT);
  throw limit.signal.aborted ? unansweredRequest() : lostRequest();
}

/**
 * A long text that arrives in pieces costs Chromium four times as much as by way of a blob: a phone would stand still for a
 * tenth of a second.
 */
function readAtOnce(answer: Response): Response {
  const isLong = Number(answer.headers.get('Content-Length')) > LONG_ANSWER;
  return isLong ? Object.assign(answer, { text: async () => (await answer.blob()).text() }) : answer;
}

/**
 * The platform's account service says by its own clock when a session runs out. Without that the client counts from now, and
 * the device's clock may be as wrong as it likes.
 */
function withoutMoment(answer: Response): Response {
  return Object.assign(answer, {
    json: async () => JSON.parse(await answer.text(), (key, value) => (key === 'expires_at' ? undefined : value)),
  });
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

/**
 * Noted here, since a session can be refused before the page listens. The client would keep it for as long as the device's
 * clock says that its token holds.
 */
function tellEnd(end: SessionEnd): void {
  forgetSessions();
  noteEndedSession(end);
  emit('doroz-session-ended', end);
}

const lostRequest = () => new TypeError('Failed to fetch');
/** The client repeats reads that fail, but not with this code: a screen would say nothing for two minutes. */
const unansweredRequest = () => Object.assign(lostRequest(), { code: 'ABORT_ERR' });
