/*
 * Puts a request for a direct chat before the user, to accept or decline. Both choices go through
 * `answer`, which sends the decision, tells the parent and then announces that the direct chats
 * have changed. If sending fails, `answer` throws, so none of the later steps happen and `run` has
 * the failure text to show.
 */
import { emit } from '../../../core/events/windowEvents.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { hapticSuccess } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { acceptDirectChatRequest, rejectDirectChatRequest } from '../../data/chatRequests.ts';

interface RequestCardProps {
  requestId: string;
  onAnswered: () => void;
  /**
   * Comes after `onAnswered` and not instead of it: a decline calls both, an accept only the
   * first.
   */
  onDeclined?: () => void;
}

/** A stranger asks the user for a direct chat. */
export function RequestCard({ requestId, onAnswered, onDeclined }: RequestCardProps) {
  const toast = useToast();
  // `isBusy` disables both buttons while either answer is on its way. Only the accept passes the
  // key `accept`, so a decline locks the buttons but doesn't put a loader in the accept button.
  const { run, isBusy, busyKeys } = useAction();

  const answer = async (send: (requestId: string) => Promise<unknown>) => {
    await send(requestId);
    onAnswered();
    emit('direct-chats-changed');
  };
  const accept = async () => {
    await answer(acceptDirectChatRequest);
    hapticSuccess();
    toast.success(tx('Личный чат открыт'));
  };
  const decline = async () => {
    await answer(rejectDirectChatRequest);
    onDeclined?.();
  };

  return (
    <div className="rounded-card border border-border bg-card p-3 shadow-card">
      <p className="font-semibold">{tx('Приглашение в личный чат')}</p>
      <p className="mt-0.5 text-muted text-small">{tx('Примите, чтобы открыть переписку. Можно отклонить.')}</p>
      <div className="mt-3 grid grid-cols-2 gap-2">
        <Button disabled={isBusy} onClick={() => run(tx('Не удалось принять'), accept, 'accept')}>
          {busyKeys.has('accept') ? <InlineLoader size={18} /> : tx('Принять')}
        </Button>
        <Button variant="secondary" disabled={isBusy} onClick={() => run(tx('Не удалось отклонить'), decline)}>
          {tx('Отклонить')}
        </Button>
      </div>
    </div>
  );
}
