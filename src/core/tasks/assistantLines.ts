import { supabase } from '../backend/client.ts';
import { newUuid } from '../records/ids.ts';
import { insertCardChatMessage } from './cardThread.ts';

interface AssistantLine {
  workspaceId: string | null | undefined;
  taskId: string;
  line: string;
}

/** The assistant's word about a task: a comment on it, and a line in that person's own conversation about it. */
export async function postAssistantLineForUser(
  request: AssistantLine & { userId: string | null | undefined },
): Promise<void> {
  const { workspaceId, userId, taskId } = request;
  const line = request.line.trim();
  if (!line) return;
  if (workspaceId) {
    await supabase.from('comments').insert({
      id: newUuid(),
      entity_type: 'task',
      entity_id: taskId,
      author_id: userId || null,
      author_name: 'Duroz',
      content: line,
      workspace_id: workspaceId,
    });
  }
  await insertCardChatMessage({
    userId,
    workspaceId,
    entityType: 'task',
    entityId: taskId,
    role: 'assistant',
    content: line,
  });
}

/** Tells the acting person and the host, each once; the task gets one comment. Nobody waits for it. */
export function postTaskAssistantLine(
  request: AssistantLine & { actorId: string | null | undefined; hostId: string | null | undefined },
): void {
  const { workspaceId, actorId, hostId, taskId, line } = request;
  const writes = [postAssistantLineForUser({ workspaceId, userId: actorId || hostId, taskId, line })];
  if (actorId && hostId && hostId !== actorId && line.trim()) {
    const thread = { userId: hostId, workspaceId, entityType: 'task', entityId: taskId };
    writes.push(insertCardChatMessage({ ...thread, role: 'assistant', content: line.trim() }));
  }
  Promise.all(writes).catch(() => undefined);
}
