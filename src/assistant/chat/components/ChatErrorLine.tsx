/*
 * Shows the chat's last error in a strip and, when the user's job in the target workspace has
 * stopped, offers a button that gives it up and sets the runner going again. The error lives in
 * the session, so clearing it there also removes the strip.
 */
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { pendingActionsToConfirm } from '../../engine/actions/actionFilters.ts';
import { type ChatSession, targetWorkspaceId } from '../chatSession.ts';
import { discardStoppedJob, isJobStopped, readAssistantJob } from '../jobs/jobStore.ts';
import { runAssistantJob } from '../jobs/runAssistantJob.ts';
import { useChatState } from '../thread/useChatSession.ts';
import { ErrorStrip } from './ErrorStrip.tsx';

/** What went wrong last. A job that has stopped blocks those behind it, so it can be given up here. */
export function ChatErrorLine({ session }: { session: ChatSession }) {
  const { tx } = useLanguage();
  const error = useChatState(session, 'error');
  // The match is by exact text: if an action still waiting for an answer carries the same error in
  // its result, the strip stays away and the message is not told twice.
  const isToldAtCard = session.thread.messages
    .flatMap(({ proposed_actions }) => pendingActionsToConfirm(proposed_actions))
    .some(({ result }) => result?.error === error);
  if (!error || isToldAtCard) return null;

  const workspaceId = targetWorkspaceId(session);
  // The order matters: the runner starts only after the discard has finished, because a job still
  // marked as stopped would hold up the ones behind it.
  const discard = async () => {
    session.setError(null);
    await discardStoppedJob(workspaceId, session.userId);
    await runAssistantJob(session);
  };
  return (
    <ErrorStrip text={error} onClose={() => session.setError(null)}>
      {isJobStopped(readAssistantJob(workspaceId, session.userId)) && (
        <Button variant="secondary" size="sm" className="mt-2" onClick={discard}>
          {tx('Отказаться от оставшихся действий')}
        </Button>
      )}
    </ErrorStrip>
  );
}
