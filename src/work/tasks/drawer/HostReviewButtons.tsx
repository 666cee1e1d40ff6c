/*
 * Offers a choice between closing and sending back while an entity is in the review status, and
 * renders nothing in other states or for people who may not edit. Closing is the caller's own
 * `close`, while sending back goes through `advanceCardStatus`. Both run through one `decide`, so
 * they share a busy flag and report the new status the same way.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { advanceCardStatus, REVIEW_STATUS } from '../../../core/tasks/workItems/workflow.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';

interface HostReviewButtonsProps {
  entityType: string;
  entityId: string;
  status: string;
  canEdit: boolean;
  /** The card has a main button of its own. */
  isSecondary?: boolean;
  /** Closes the card with all that follows; gives its new status. */
  close: () => Promise<string | null>;
  onChanged: (status: string) => void;
}

/** The host closes what was handed in, or sends it back. */
export function HostReviewButtons(props: HostReviewButtonsProps) {
  const { entityType, entityId, status, canEdit, isSecondary = false, close, onChanged } = props;
  const { isBusy, run } = useAction();
  // This return has to stay below `useAction`, because React needs the same hooks in the same
  // order on each render, also when the status changes.
  if (!canEdit || status !== REVIEW_STATUS) return null;

  const decide = (step: () => Promise<string | null>) =>
    run(tx('Не удалось подтвердить'), async () => {
      // A step that gives null has no new status to show, so `onChanged` is not called and the
      // caller's row stays as it was.
      const next = await step();
      if (next) onChanged(next);
    });
  const sendBack = () => advanceCardStatus(entityType, entityId, 'host_reopen');

  return (
    <section className="flex flex-col gap-3 rounded-card bg-warning/12 p-3.5">
      <p className="font-medium">{tx('Исполнитель приложил решение. Закрыть или вернуть в работу?')}</p>
      <div className="grid grid-cols-2 gap-2">
        <Button variant={isSecondary ? 'secondary' : 'primary'} disabled={isBusy} onClick={() => decide(close)}>
          {tx('Закрыть')}
        </Button>
        <Button variant="secondary" disabled={isBusy} onClick={() => decide(sendBack)}>
          {tx('Вернуть в работу')}
        </Button>
      </div>
    </section>
  );
}
