/*
 * Uploads a file into the task's workspace and then adds a solution comment that points to it. The
 * order is fixed, because the comment needs the stored path. If the comment fails, the upload has
 * already happened.
 */
import { describeError } from '../../../core/errors/describeError.ts';
import { uploadWorkspaceFile } from '../../../core/files/uploadWorkspaceFile.ts';
import { insertRow } from '../../../core/records/insertRow.ts';
import { uuidOfName } from '../../../core/records/uuidOfName.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { ActionStop } from './actionStop.ts';
import type { TaskActor } from './taskActor.ts';

/** Puts a photo or a recording on the task as the person's solution. */
export async function attachProof(task: Task, file: File, actor: TaskActor): Promise<void> {
  const stored = await uploadWorkspaceFile(file, 'chat', undefined, task.workspace_id);
  // The upload can report failure in its result, so this has to be checked before `stored.path` is
  // used.
  if (stored.error !== undefined) throw new Error(stored.error);
  const comment = {
    // Sent again after a lost answer, the photo stands on the task once.
    id: await uuidOfName(`proof:${task.id}:${actor.userId}:${file.name}:${file.size}:${file.lastModified}`),
    entity_type: 'task',
    entity_id: task.id,
    author_id: actor.userId,
    author_name: actor.name,
    content: '',
    kind: 'solution',
    attachments: [
      { url: stored.path, name: file.name, type: file.type || 'application/octet-stream', size: file.size },
    ],
    workspace_id: task.workspace_id,
  };
  // Failure at this step gets its own title, which tells the user that the file was sent but not
  // linked to the task.
  await insertRow('comments', comment).catch((failure) => {
    throw new ActionStop('error', 'Не удалось привязать доказательство', describeError(failure));
  });
}
