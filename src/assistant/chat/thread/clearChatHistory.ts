import { supabase } from '../../../core/backend/client.ts';
import { type ChatSession, targetWorkspaceId } from '../chatSession.ts';
import { clearAssistantJob } from '../jobs/jobStore.ts';

/** Deletes the thread with its proposals and unfinished jobs. Rejects when the messages could not be deleted. */
export async function clearChatHistory(session: ChatSession): Promise<void> {
  const { thread, userId } = session;
  if (!thread.workspaceId) return;
  const owner = { workspace_id: thread.workspaceId, user_id: userId };
  thread.generation += 1;
  // After the writes that are under way, which would bring their rows back.
  const { error } = await thread.inTurn('', async () =>
    supabase.from('chat_messages').delete().match(owner).is('entity_id', null),
  );
  if (error) throw error;
  thread.generation += 1;
  thread.update(() => []);
  await supabase.from('pending_actions').delete().match(owner);
  for (const workspaceId of [thread.workspaceId, targetWorkspaceId(session)]) clearAssistantJob(workspaceId, userId);
  Object.assign(session.memory, { sheet: null, deliveredFile: null, lastImageQuery: '', lastRetryActions: [] });
  session.setError(null);
}
