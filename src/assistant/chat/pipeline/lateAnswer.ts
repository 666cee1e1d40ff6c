import { emit } from '../../../core/events/windowEvents.ts';
import { APP_RESUME_EVENT } from '../../../core/live/appResume.ts';
import { readAttachedLists } from '../../engine/actions/postProcessActions.ts';
import type { OrchestratorRequest, OrchestratorResponse } from '../../engine/orchestrator/requestTypes.ts';
import { queueBatchJob } from '../jobs/jobStore.ts';

/**
 * For an answer that no send waits for any more. The service has stored it in the thread, where its actions wait as
 * cards; only the lines of an attached list are the device's own, and become a job.
 */
export function takeLateAnswer(userId: string, request: OrchestratorRequest, answer: OrchestratorResponse): void {
  const { workspace_id: workspaceId, original_message: originText = '', attachments = [], imports_lists } = request;
  const { items } = readAttachedLists(answer.proposed_actions ?? [], imports_lists ? attachments : []);
  if (items.length > 0 && workspaceId) {
    const chunks = items.map(({ type, payload }) => ({ type, payload }));
    queueBatchJob({ workspaceId, userId, originText, messageId: answer.server_message_id, chunks });
  }
  emit(APP_RESUME_EVENT);
}
