import { useEffect, useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { dateLocaleFor } from '../../../core/i18n/language.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { personDisplayName } from '../../../core/people/names.ts';
import { respondToAssignment } from '../../../core/tasks/assignees/assigneeProcedures.ts';
import { loadInvitedTasks } from '../../../core/tasks/assignees/invitations.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { TaskActionCard } from './TaskActionCard.tsx';

interface PendingTaskInvitesProps {
  workspaceId: string | null;
  active?: boolean;
}

const SHOWN_MAX = 4;

/** The tasks of a space that wait for the signed-in person's answer. */
export function PendingTaskInvites({ workspaceId, active = true }: PendingTaskInvitesProps) {
  const { user, profile } = useAuth();
  const userId = user?.id;
  const [tasks, setTasks] = useState<readonly Task[]>([]);
  const [busyTaskId, setBusyTaskId] = useState<string | null>(null);
  const [error, setError] = useState('');

  useEffect(() => {
    if (!active) return;
    let isWanted = true;
    const read = workspaceId && userId ? loadInvitedTasks(workspaceId, userId, SHOWN_MAX) : Promise.resolve([]);
    read.then(
      (invited) => isWanted && setTasks(invited),
      // Invitations stand in the notices too; a list that can't be read now says nothing.
      () => undefined,
    );
    return () => {
      isWanted = false;
    };
  }, [workspaceId, userId, active]);

  const respond = async (task: Task, accept: boolean) => {
    setBusyTaskId(task.id);
    const { error: refusal } = await respondToAssignment('task', task.id, accept);
    setBusyTaskId(null);
    setError(refusal ? describeError(refusal) : '');
    if (!refusal) setTasks((shown) => shown.filter(({ id }) => id !== task.id));
  };

  if (tasks.length === 0 && !error) return null;
  return (
    <div className="flex flex-col gap-2">
      {error && (
        <p role="alert" className="text-danger text-small">
          {error}
        </p>
      )}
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
  const minutes = Math.round((Date.now() - Date.parse(moment)) / 60_000);
  if (minutes < 1) return tx('только что');
  if (minutes < 60) return tx('{n} мин назад', { n: minutes });
  return new Date(moment).toLocaleTimeString(dateLocaleFor(), { hour: '2-digit', minute: '2-digit' });
}
