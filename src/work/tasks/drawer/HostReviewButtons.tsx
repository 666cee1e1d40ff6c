import { useState } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { advanceCardStatus, type CardStatusEvent, REVIEW_STATUS } from '../../../core/tasks/workItems/workflow.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';

interface HostReviewButtonsProps {
  entityType: string;
  entityId: string;
  status: string;
  canEdit: boolean;
  /** The card has a main button of its own. */
  isSecondary?: boolean;
  /** What has to succeed before the card is closed. */
  beforeClosing?: () => Promise<void>;
  onChanged: (status: string) => void;
}

/** The host closes what was handed in, or sends it back. */
export function HostReviewButtons(props: HostReviewButtonsProps) {
  const { entityType, entityId, status, canEdit, isSecondary = false, beforeClosing, onChanged } = props;
  const toast = useToast();
  const [isBusy, setIsBusy] = useState(false);
  if (!canEdit || status !== REVIEW_STATUS) return null;

  const decide = async (event: CardStatusEvent) => {
    setIsBusy(true);
    try {
      if (event === 'host_done') await beforeClosing?.();
      const next = await advanceCardStatus(entityType, entityId, event);
      if (next) onChanged(next);
    } catch (failure) {
      toast.error(tx('Не удалось подтвердить'), describeError(failure));
    } finally {
      setIsBusy(false);
    }
  };

  return (
    <section className="flex flex-col gap-3 rounded-card bg-warning/12 p-3.5">
      <p className="font-medium">{tx('Исполнитель приложил решение. Закрыть или вернуть в работу?')}</p>
      <div className="grid grid-cols-2 gap-2">
        <Button variant={isSecondary ? 'secondary' : 'primary'} disabled={isBusy} onClick={() => decide('host_done')}>
          {tx('Закрыть')}
        </Button>
        <Button variant="secondary" disabled={isBusy} onClick={() => decide('host_reopen')}>
          {tx('Вернуть в работу')}
        </Button>
      </div>
    </section>
  );
}
