import { createStore, del, entries, set, type UseStore } from 'idb-keyval';
import { supabase } from '../../../core/backend/client.ts';
import { sessionUserId } from '../../../core/backend/session.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { withTabLock } from '../../../core/offline/tabLock.ts';
import { MODEL_NO_REPLY_MESSAGE } from '../../engine/actions/replyChecks.ts';
import type { OrchestratorRequest, OrchestratorResponse } from '../../engine/orchestrator/requestTypes.ts';

export type DurableRequest = OrchestratorRequest & { request_id: string };

/** A failure that says nothing about the request: the same one may succeed a little later. */
export class PassingFailure extends Error {}

const RETRY_MS = 3000;
const POLL_MS = 2000;
/** After so many failures in a row the connection counts as lost, whatever the browser says. */
const FAILURES_MAX = 5;

type Send = (request: DurableRequest, userId: string) => Promise<OrchestratorResponse>;

/**
 * Sends a request until it is answered, also through lost connections. It is stored before it is sent, so that a page
 * that was closed meanwhile asks on when it opens again; the service knows it by its id and answers it once.
 * `onStall` hears that there is no connection, perhaps several times.
 */
export async function runDurableRequest(
  request: DurableRequest,
  send: Send,
  onStall?: () => void,
): Promise<OrchestratorResponse> {
  const userId = await sessionUserId();
  if (!userId) throw new Error(tx('Требуется авторизация'));
  return withTabLock(lockName(request), async () => {
    await keepRequest(userId, request);
    return askUntilAnswered(userId, request, send, onStall);
  });
}

/** Goes on with a stored request; null when the tab that made it was alive and has had the answer. */
export const resumeRequest = (
  userId: string,
  request: DurableRequest,
  send: Send,
): Promise<OrchestratorResponse | null> =>
  withTabLock(lockName(request), async () => {
    const isLeft = (await storedRequests(userId)).some(({ request_id }) => request_id === request.request_id);
    return isLeft ? askUntilAnswered(userId, request, send) : null;
  });

const lockName = ({ request_id }: DurableRequest) => `doroz-request:${request_id}`;

async function askUntilAnswered(
  userId: string,
  request: DurableRequest,
  send: Send,
  onStall = () => {},
): Promise<OrchestratorResponse> {
  for (let isAccepted = false, failures = 0; ; ) {
    if (await isSomebodyElse(userId)) throw new Error(tx('Войдите в исходный аккаунт, чтобы получить ответ.'));
    if (isBrowserOffline()) {
      onStall();
      await pause(RETRY_MS);
      continue;
    }
    try {
      const answer = await (isAccepted ? readAnswer(request.request_id) : send(request, userId));
      if (answer && !answer.request_id) {
        await forgetRequest(userId, request);
        return answer;
      }
      if (!answer) await pause(POLL_MS);
      isAccepted = true;
      failures = 0;
    } catch (failure) {
      // A refusal that only says that the person has left.
      if (await isSomebodyElse(userId)) continue;
      if (!(failure instanceof PassingFailure)) {
        await forgetRequest(userId, request);
        throw failure;
      }
      failures += 1;
      if (failures >= FAILURES_MAX) onStall();
      await pause(RETRY_MS);
    }
  }
}

/** Without a network an old sign-in can't be renewed and may read as none: that is still the same person. */
async function isSomebodyElse(userId: string): Promise<boolean> {
  const present = await sessionUserId();
  return present !== userId && !(present === null && isBrowserOffline());
}

/** The answer to an accepted request; null while it is not ready. */
async function readAnswer(requestId: string): Promise<OrchestratorResponse | null> {
  const { data, error } = await supabase
    .from('doroz_requests')
    .select('response, status')
    .eq('id', requestId)
    .maybeSingle();
  if (error) throw new PassingFailure(error.message);
  const response = data?.response as OrchestratorResponse | null | undefined;
  if (response) return response;
  return data?.status === 'failed' ? { user_message: MODEL_NO_REPLY_MESSAGE, proposed_actions: [] } : null;
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** The unanswered requests that a person made on this device. */
export async function storedRequests(userId: string): Promise<DurableRequest[]> {
  const stored = await entries<string, DurableRequest>(openStore());
  return stored.filter(([key]) => key.startsWith(`${userId}:`)).map(([, request]) => request);
}

let store: UseStore | null = null;

/** Local storage would be full after two photos. */
function openStore(): UseStore {
  store ??= createStore('doroz-requests-v1', 'requests');
  return store;
}

const keyOf = (userId: string, { request_id }: DurableRequest) => `${userId}:${request_id}`;

async function keepRequest(userId: string, request: DurableRequest): Promise<void> {
  await inStore((requests) => set(keyOf(userId, request), request, requests));
}

async function forgetRequest(userId: string, request: DurableRequest): Promise<void> {
  await inStore((requests) => del(keyOf(userId, request), requests));
}

async function inStore(work: (requests: UseStore) => Promise<void>): Promise<void> {
  try {
    await work(openStore());
  } catch {
    // A browser that stores nothing still sends: then the request lives as long as the page.
  }
}
