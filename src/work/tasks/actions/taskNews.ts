import { logActivity } from '../../../core/activity/logActivity.ts';
import { postTaskAssistantLine } from '../../../core/tasks/assistantLines.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { notifyWorkspaceMembers } from '../../../core/workspace/notifyMembers.ts';
import type { SoundKind } from '../../../ui/sound/soundCatalogue.ts';
import type { TaskActor } from './taskActor.ts';

/** What the acting person is shown, in his language. */
export interface TaskNews {
  title: string;
  message: string;
  sound: SoundKind;
  /** The act of the closed task could not be made. */
  actWarning?: string;
}

interface Announcement {
  /** For the task, its host and the notices: the assistant's words. */
  line: string;
  noticeTitle: string;
  log?: { action: string; details: Record<string, unknown> };
}

/** Tells everybody who is concerned. Only what has happened on the server may be announced. */
export async function announce(task: Task, actor: TaskActor, { line, noticeTitle, log }: Announcement): Promise<void> {
  const { workspaceId, userId, hostId } = actor;
  postTaskAssistantLine({ workspaceId, actorId: userId, hostId, taskId: task.id, line });
  await notifyWorkspaceMembers({
    workspaceId,
    type: 'task',
    title: noticeTitle,
    body: line,
    entityType: 'task',
    entityId: task.id,
  });
  if (log) await logActivity('task', log.action, task.id, task.title, log.details);
}
