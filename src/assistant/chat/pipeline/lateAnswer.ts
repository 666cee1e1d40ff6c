import { supabase } from '../../../core/backend/client.ts';
import { emit } from '../../../core/events/windowEvents.ts';
import { APP_RESUME_EVENT } from '../../../core/live/appResume.ts';
import { readAttachedLists } from '../../engine/actions/attachedLists.ts';
import { sanitizeAssistantReply } from '../../engine/actions/sanitizeReply.ts';
import type { OrchestratorRequest, OrchestratorResponse } from '../../engine/orchestrator/requestTypes.ts';
import { queueBatchJob } from '../jobs/jobStore.ts';

/**
 * For an answer that no send waits for any more. The service has stored it in the thread, where its actions wait as
 * cards; only the lines of an attached list are the device's own, and become a job.
 */
export async function takeLateAnswer(
  userId: string,
  request: OrchestratorRequest,
  answer: OrchestratorResponse,
): Promise<void> {
  const { workspace_id: workspaceId, original_message: originText = '', attachments = [], imports_lists } = request;
  const { proposed_actions = [], waiting_actions = [], server_message_id: messageId, user_message } = answer;
  const { items, listReport } = readAttachedLists(
    [...proposed_actions, ...waiting_actions],
    imports_lists ? attachments : [],
  );
  if (items.length > 0 && workspaceId) {
    const chunks = items.map(({ type, payload }) => ({ type, payload }));
    queueBatchJob({ workspaceId, userId, originText, messageId, chunks });
    const said = sanitizeAssistantReply(user_message, [...proposed_actions, ...items], 'auto');
    const content = [said, listReport].filter(Boolean).join('\n\n');
    if (messageId) await supabase.from('chat_messages').update({ content }).eq('id', messageId);
  }
  emit(APP_RESUME_EVENT);
}
