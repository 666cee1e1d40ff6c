import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { pendingActionsToConfirm } from '../../engine/actions/actionFilters.ts';
import type { ProposedAction } from '../../engine/orchestrator/requestTypes.ts';
import type { AssistantThread } from '../thread/assistantThread.ts';

/** A corrected order takes the place of the one that still waits: confirmed both, it would be carried out twice. */
export async function withdrawReplaced(thread: AssistantThread, offered: readonly ProposedAction[]): Promise<void> {
  if (!offered.some(({ payload }) => payload?._replaces)) return;
  const waiting = thread.messages.map(({ proposed_actions }) => pendingActionsToConfirm(proposed_actions));
  for (const { id } of waiting.findLast((proposals) => proposals.length > 0) ?? []) {
    await answerOf(supabase.from('pending_actions').update({ status: 'rejected' }).match({ id, status: 'pending' }));
    thread.patchAction(id, { status: 'rejected' });
  }
}
