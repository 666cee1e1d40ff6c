import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import TeamChatView from '../../messaging/screens/TeamChatView.tsx';
import { PendingTaskInvites } from '../../work/tasks/today/PendingTaskInvites.tsx';

/** The team chat with the task invitations in it: chats and tasks don't know each other. */
export default function TeamChatPane({ userId, active }: { userId: string; active: boolean }) {
  const { currentWorkspaceId } = useWorkspace();
  const invitations = <PendingTaskInvites workspaceId={currentWorkspaceId} active={active} />;
  return <TeamChatView userId={userId} active={active} invitations={invitations} />;
}
