/*
 * Shows up to four task invitations as cards to accept or decline, and nothing while there is
 * neither a task nor an error. useInvitedTasks supplies both the list and the function that
 * answers; an answered task leaves the list there, so nothing here has to remove its card. The
 * state kept here is only the busy card's id and the text of the last refusal.
 */
import { useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { personDisplayName } from '../../../core/people/names.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { formatMessageTime } from '../../../core/time/messageTime.ts';
import { ErrorLine } from '../../../ui/controls/ErrorLine.tsx';
import { TaskActionCard } from './TaskActionCard.tsx';
import { useInvitedTasks } from './useInvitedTasks.ts';

interface PendingTaskInvitesProps {
  workspaceId: string | null;
  active?: boolean;
}

const SHOWN_MAX = 4;

/** The tasks of a space that wait for the signed-in person's answer. */
export function PendingTaskInvites({ workspaceId, active = true }: PendingTaskInvitesProps) {
  const { profile } = useAuth();
  const { tasks, respond: answer } = useInvitedTasks(workspaceId, active, SHOWN_MAX);
  const [busyTaskId, setBusyTaskId] = useState<string | null>(null);
  const [error, setError] = useState('');

  const respond = async (task: Task, accept: boolean) => {
    setBusyTaskId(task.id);
    // The hook hands a refusal back instead of throwing it, so the busy mark is cleared on failure
    // too. A later success also wipes the earlier error.
    const refusal = await answer(task, accept);
    setBusyTaskId(null);
    setError(refusal ? describeError(refusal) : '');
  };

  if (tasks.length === 0 && !error) return null;
  return (
    <div className="flex flex-col gap-2">
      <ErrorLine text={error} />
      {tasks.map((task) => (
        <TaskActionCard
          key={task.id}
          title={task.title}
          meta={timeAgo(task.updated_at)}
          avatarUrl={profile?.avatar_url}
          avatarName={personDisplayName(profile, tx('Вы'))}
          busy={busyTaskId === task.id}
          onAccept={() => respond(task, true)}
          onDecline={() => respond(task, false)}
        />
      ))}
    </div>
  );
}

function timeAgo(moment: string): string {
  // Rounded, not cut: 30 seconds give 1, and 59.5 minutes give 60, which already goes to
  // formatMessageTime. A moment ahead of the clock gives a negative number and reads as just now.
  const minutes = Math.round((currentTime().getTime() - Date.parse(moment)) / 60_000);
  if (minutes < 1) return tx('только что');
  if (minutes < 60) return tx('{n} мин назад', { n: minutes });
  return formatMessageTime(moment);
}
