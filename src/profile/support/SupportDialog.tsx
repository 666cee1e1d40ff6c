import { useAuth } from '../../core/auth/authContext.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { SupportTicketForm } from './SupportTicketForm.tsx';
import type { SupportTopic } from './supportTopics.ts';

interface SupportDialogProps {
  open: boolean;
  onClose: () => void;
  initialTopic?: SupportTopic;
  initialMessage?: string;
  /** By default the space that is open; null for a question about none. */
  workspaceId?: string | null;
}

/** The letter to support for whoever is signed in. Another person, space or topic begins another letter. */
export function SupportDialog({ initialTopic = 'bug', workspaceId, ...rest }: SupportDialogProps) {
  const { user } = useAuth();
  const { currentWorkspaceId } = useWorkspace();
  const about = workspaceId === undefined ? currentWorkspaceId : workspaceId;
  if (!user) return null;
  return (
    <SupportTicketForm
      {...rest}
      key={`${user.id}:${about}:${initialTopic}`}
      user={user}
      initialTopic={initialTopic}
      workspaceId={about}
    />
  );
}
