import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { pendingActionsToConfirm } from '../../engine/actions/actionFilters.ts';
import type { ProposedAction } from '../../engine/orchestrator/requestTypes.ts';
import { isAnswerable } from '../../engine/parser/conversation.ts';
import { beginsTakingBack, takesBack } from '../../engine/parser/takesBack.ts';
import { type AssistantThread, isPlaceholder } from '../thread/assistantThread.ts';
import { hasConnectedModel } from './connectedModel.ts';

interface Answered {
  /** The message and the answer to it. */
  asked: string;
  answer: string;
  actions: readonly ProposedAction[];
}

/**
 * A corrected order takes the place of the one that still waits: confirmed both, it would be carried out twice. One that
 * is refused in words, «не надо», waits no longer either.
 */
export async function withdrawReplaced(thread: AssistantThread, { asked, answer, actions }: Answered): Promise<void> {
  // «Стоп, а сколько у нас молока?» refuses nothing yet. Without a language model only a plain refusal is understood.
  const refuses = hasConnectedModel() ? beginsTakingBack : takesBack;
  const isRefused = actions.length === 0 && refuses(asked) && !`${asked}${answer}`.includes('?');
  const replaced = actions.flatMap(({ payload }) => payload?._replaces ?? []);
  if (!isRefused && replaced.length === 0) return;
  const replies = thread.messages.filter((message) => isAnswerable(message) && !isPlaceholder(message));
  const waiting = replies.map(({ proposed_actions }) => pendingActionsToConfirm(proposed_actions));
  const last = isRefused ? waiting.at(-1) : waiting.findLast((proposals) => proposals.length > 0);
  const withdrawn =
    isRefused || replaced.includes(true) ? last : waiting.flat().filter(({ id }) => replaced.includes(id));
  for (const { id } of withdrawn ?? []) {
    await answerOf(supabase.from('pending_actions').update({ status: 'rejected' }).match({ id, status: 'pending' }));
    thread.patchAction(id, { status: 'rejected' });
  }
}
