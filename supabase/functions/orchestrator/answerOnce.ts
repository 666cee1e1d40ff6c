import type { SupabaseClient } from '@supabase/supabase-js';
import { MODEL_NO_REPLY_MESSAGE, PREPARED } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../../src/assistant/engine/actions/sanitizeReply.ts';
import type { OrchestratorResponse } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { withFallbackTimeout } from '../../../src/core/backend/withTimeout.ts';
import { Refusal } from '../_shared/answers.ts';
import { answerOf, serviceBackend } from '../_shared/backend.ts';
import { type Conversation, type Reply, responseOf, say } from './reply.ts';

/** The client gives up a request after 20 seconds, its upload included. */
const PATIENCE = 8000;
const KEPT_FOR = 30 * 86_400_000;

/**
 * Answers a request exactly once, though it may arrive many times. A quick answer comes at once; for a slow one the
 * client is told to look into `doroz_requests`, and finds it there after a reload too.
 */
export async function answerOnce(
  conversation: Conversation,
  requestId: string,
  run: () => Promise<Reply>,
): Promise<OrchestratorResponse> {
  const service = serviceBackend();
  if (!(await accept(service, conversation, requestId))) return knownAnswer(service, conversation, requestId);
  const work = runAndStore(service, conversation, requestId, run);
  EdgeRuntime.waitUntil(work);
  return withFallbackTimeout(work, PATIENCE, { request_id: requestId });
}

/** Whether the request is new. */
async function accept(service: SupabaseClient, { caller }: Conversation, id: string): Promise<boolean> {
  const user_id = caller.user.id;
  const oldest = new Date(Date.now() - KEPT_FOR).toISOString();
  const [added] = await Promise.all([
    answerOf(
      service.from('doroz_requests').upsert({ id, user_id }, { onConflict: 'id', ignoreDuplicates: true }).select('id'),
    ),
    // What can't be cleared away now goes with the next request.
    service.from('doroz_requests').delete().eq('user_id', user_id).lt('created_at', oldest),
  ]);
  return added?.length === 1;
}

async function knownAnswer(
  service: SupabaseClient,
  { caller }: Conversation,
  requestId: string,
): Promise<OrchestratorResponse> {
  // People see their own requests only once the answer is ready.
  const ready = await answerOf(
    caller.backend.from('doroz_requests').select('response').eq('id', requestId).maybeSingle(),
  );
  if (ready) return ready.response;
  const request = await answerOf(service.from('doroz_requests').select('user_id').eq('id', requestId).maybeSingle());
  if (request && request.user_id !== caller.user.id) throw new Refusal(403, 'Это запрос другого человека.');
  return { request_id: requestId };
}

/**
 * The person's own message may still be on its way, and the answer is stored only beside it. It is stored with the person's
 * rights, and counts towards their limits.
 */
async function storeQuestion({ caller, asked }: Conversation): Promise<void> {
  if (!asked.userMessageId) return;
  const user_id = caller.user.id;
  const { data: thread } = await caller.backend
    .from('workspaces')
    .select('id')
    .eq('owner_id', user_id)
    .eq('type', 'personal')
    .maybeSingle();
  if (!thread) return;
  const message = {
    id: asked.userMessageId,
    role: 'user',
    content: asked.typed,
    attachments: asked.storedAttachments,
    workspace_id: thread.id,
    user_id,
  };
  await caller.backend.from('chat_messages').upsert(message, { onConflict: 'id', ignoreDuplicates: true });
}

async function runAndStore(
  service: SupabaseClient,
  conversation: Conversation,
  requestId: string,
  run: () => Promise<Reply>,
): Promise<OrchestratorResponse> {
  const { asked, access } = conversation;
  const questionStored = storeQuestion(conversation);
  const finish = async (reply: Reply, status: 'done' | 'failed'): Promise<OrchestratorResponse> => {
    await questionStored;
    const response = responseOf(reply, access.gate.isTeam, requestId);
    const stored = await answerOf(
      service.rpc('finish_assistant_request', {
        p_request_id: requestId,
        p_user_message_id: asked.userMessageId,
        p_workspace_id: access.workspace.id,
        p_message: asked.text,
        p_content: threadText(response, asked.text),
        p_response: response,
        p_status: status,
      }),
    );
    // Nothing comes back when the answer is too late: the table has already given the failure.
    return stored ?? { request_id: requestId };
  };
  try {
    return await finish(await run(), 'done');
  } catch (failure) {
    console.error(`assistant: ${(failure as Error).message}`);
    return finish(say(MODEL_NO_REPLY_MESSAGE), 'failed');
  }
}

/** What stands in the thread when the page was closed meanwhile: beside proposals that all wait for the person. */
function threadText({ user_message, proposed_actions: actions = [] }: OrchestratorResponse, asked: string): string {
  const shown = sanitizeAssistantReply(user_message, actions, 'confirm', asked);
  if (shown) return shown;
  return actions.length > 0 ? PREPARED : MODEL_NO_REPLY_MESSAGE;
}
