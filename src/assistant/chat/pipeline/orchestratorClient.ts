import { isAuthRetryableFetchError } from '@supabase/supabase-js';
import { supabase } from '../../../core/backend/client.ts';
import { sessionUserId } from '../../../core/backend/session.ts';
import { readSettings } from '../../../core/backend/settings.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { booksOf } from '../../../core/money/bookCurrency.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { CLIENT_CAPABILITIES } from '../../engine/actions/actionTypes.ts';
import { MODEL_NO_REPLY_MESSAGE } from '../../engine/actions/replyChecks.ts';
import { stripEmbeddedActions, unwrapReplyJson } from '../../engine/orchestrator/replyText.ts';
import type {
  OrchestratorRequest,
  OrchestratorResponse,
  RequestAttachment,
} from '../../engine/orchestrator/requestTypes.ts';
import { MODEL_LIMIT, saidWithoutModel, TEXT_TOO_LONG } from '../../engine/orchestrator/withoutModel.ts';
import { COURTESIES } from '../../engine/requests/smallTalk.ts';
import { noteConnectedModel } from './connectedModel.ts';
import {
  type DurableRequest,
  PassingFailure,
  resumeRequest,
  runDurableRequest,
  storedRequests,
} from './durableRequests.ts';
import { takeLateAnswer } from './lateAnswer.ts';
import { resumedRequests } from './resumedRequests.ts';

const ORCHESTRATOR_TIMEOUT_MS = 120_000;
/** A request with an id is sent again anyway. */
const DURABLE_TIMEOUT_MS = 20_000;

export class OrchestratorTimeoutError extends PassingFailure {
  override name = 'OrchestratorTimeoutError';
  constructor() {
    super(tx('Duroz не ответила вовремя. Попробуйте ещё раз.'));
  }
}

export class OrchestratorUnavailableError extends PassingFailure {
  override name = 'OrchestratorUnavailableError';
  constructor(readonly status: number) {
    super(tx('Сервис временно недоступен ({status}).', { status }));
  }
}

const running = new Map<string, Promise<OrchestratorResponse>>();

/**
 * Asks the assistant's service. A request with a `request_id` is answered however long that takes, also after a reload;
 * whoever asks for one that is under way gets the same answer.
 */
export function callOrchestrator(request: OrchestratorRequest, onStall?: () => void): Promise<OrchestratorResponse> {
  const lean = withoutCopies(request);
  if (!isDurable(lean)) return postToOrchestrator(lean);
  const known = running.get(lean.request_id);
  if (known) return known;
  const said = { ...lean, said_at: currentTime().toISOString() };
  const answer = runDurableRequest(said, postToOrchestrator, onStall).finally(() => running.delete(lean.request_id));
  running.set(lean.request_id, answer);
  return answer;
}

/**
 * The answer; null when the connection is lost. The request then goes on alone, as after a reload, and `onLateFailure`
 * hears when it is refused after all.
 */
export async function askWhileConnected(
  userId: string,
  request: OrchestratorRequest,
  onLateFailure: (failure: unknown) => void,
): Promise<OrchestratorResponse | null> {
  let leave = () => {};
  const isLeft = new Promise<null>((resolve) => {
    leave = () => resolve(null);
  });
  const answer = callOrchestrator(request, leave);
  const reply = await Promise.race([answer, isLeft]);
  if (!reply) answer.then((late) => takeLateAnswer(userId, request, late)).catch(onLateFailure);
  return reply;
}

/** Takes up what an earlier page has left unanswered. */
export async function resumeDorozRequests(): Promise<void> {
  const userId = await sessionUserId();
  if (!userId) return;
  for (const request of await storedRequests(userId)) {
    const id = request.request_id;
    if (running.has(id) || resumedRequests.has(id)) continue;
    resumedRequests.add(id);
    resumeRequest(userId, request, postToOrchestrator)
      .then((answer) => answer && takeLateAnswer(userId, request, answer))
      .catch(() => undefined)
      .finally(() => resumedRequests.remove(id));
  }
}

/** Wakes the service while the user is still typing. */
export function warmupOrchestrator(): void {
  fetch(endpoint(), { method: 'OPTIONS', cache: 'no-store' }).catch(() => undefined);
}

const endpoint = () => `${readSettings().backendUrl}/functions/v1/orchestrator`;

const isDurable = (request: OrchestratorRequest): request is DurableRequest => Boolean(request.request_id);

/** Prepared pictures stand in their attachments twice, and megabytes are stored and sent. */
function withoutCopies(request: OrchestratorRequest): OrchestratorRequest {
  const once = (files?: RequestAttachment[]) =>
    files?.map(({ dataUrl, ...file }) => (file.url || !dataUrl ? file : { ...file, url: dataUrl }));
  return {
    ...request,
    ...(request.attachments && { attachments: once(request.attachments) }),
    ...(request.original_attachments && { original_attachments: once(request.original_attachments) }),
  };
}

async function postToOrchestrator(request: OrchestratorRequest, userId?: string): Promise<OrchestratorResponse> {
  const token = await resolveOrchestratorBearer(Boolean(request.workspace_id), userId);
  const { status, text } = await exchange(token, {
    ...request,
    client_timezone: new Intl.DateTimeFormat().resolvedOptions().timeZone,
    client_capabilities: CLIENT_CAPABILITIES,
    book_rate: booksOf(request.workspace_id).rate,
  });
  if (status >= 500 || status === 408 || status === 429) throw new OrchestratorUnavailableError(status);
  if (status < 200 || status > 299) {
    throw new Error(tx('Сервер вернул ошибку ({status}): {text}', { status, text: text.slice(0, 200) }));
  }
  return readReply(JSON.parse(text));
}

/** Whoever works in a space has to be signed in; all others may ask with the application's public key. */
async function resolveOrchestratorBearer(isRequired: boolean, userId?: string): Promise<string> {
  const { data, error } = await supabase.auth.getSession();
  // One person's request must never go out in the name of the next.
  if (userId && data.session && data.session.user.id !== userId) throw new PassingFailure('the account has changed');
  if (data.session) return data.session.access_token;
  // The sign-in has run out and could not be renewed just now.
  if (isAuthRetryableFetchError(error)) throw new PassingFailure(error.message);
  if (isRequired) throw new Error(tx('Требуется авторизация'));
  return readSettings().anonKey;
}

/** A failure here is the connection's, whatever browsers call it. */
async function exchange(token: string, body: OrchestratorRequest): Promise<{ status: number; text: string }> {
  const signal = AbortSignal.timeout(body.request_id ? DURABLE_TIMEOUT_MS : ORCHESTRATOR_TIMEOUT_MS);
  try {
    const response = await fetch(endpoint(), {
      method: 'POST',
      cache: 'no-store',
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${token}`,
        apikey: readSettings().anonKey,
      },
      body: JSON.stringify(body),
      signal,
    });
    noteConnectedModel(response);
    return { status: response.status, text: await response.text() };
  } catch (failure) {
    if (signal.aborted) throw new OrchestratorTimeoutError();
    throw new PassingFailure(failure instanceof Error ? failure.message : String(failure));
  }
}

function readReply(reply: OrchestratorResponse): OrchestratorResponse {
  if (!reply.user_message) return reply;
  // The service speaks Russian. Whoever writes English must at least learn why there is no answer.
  const { user_message } = reply;
  const known =
    saidWithoutModel(user_message) ??
    [MODEL_LIMIT, TEXT_TOO_LONG, MODEL_NO_REPLY_MESSAGE, ...Object.values(COURTESIES)].find(
      (text) => text === user_message,
    );
  if (known) return { ...reply, user_message: tx(known) + user_message.slice(known.length) };
  const { text, actions } = stripEmbeddedActions(unwrapReplyJson(reply.user_message));
  const proposed = reply.proposed_actions ?? [];
  const embedded = actions.filter(({ type }) => !proposed.some((action) => action.type === type));
  return {
    ...reply,
    user_message: text,
    ...(embedded.length > 0 && { proposed_actions: [...proposed, ...embedded] }),
  };
}
