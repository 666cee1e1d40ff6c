/*
 * Lists what still waits for the user's decision and leads to the place where it can be made. The
 * chat counts as one row, switched on by the caller's flag, while the tasks come from the guardian
 * context with one row each. Nothing is confirmed or rejected here; a row only closes the dialog
 * and changes the view.
 */
import { useGuardian } from '../assistant/chat/card/guardianContext.ts';
import { useLanguage } from '../core/i18n/useLanguage.ts';
import { navigate } from '../core/navigation/views.ts';
import { Button } from '../ui/controls/Button.tsx';
import { Modal } from '../ui/dialogs/Modal.tsx';
import { LinkRow } from '../ui/layout/LinkRow.tsx';
import { ListSurface } from '../ui/layout/ListSurface.tsx';

/** Shown in place of the course while proposals of the assistant wait for an answer. */
export function PendingActionsDialog({ chatHasPending, onClose }: { chatHasPending: boolean; onClose: () => void }) {
  const { tx } = useLanguage();
  const { pendingEntities } = useGuardian();
  // Returns the click handler rather than acting at once, so it can be called while rendering.
  // Each task row leads to the same `tasks` view, not to its own task.
  const leaveFor = (view: 'chat' | 'tasks') => () => {
    // Closes first, so that the dialog does not stay over the view it leads to.
    onClose();
    navigate(view);
  };
  return (
    <Modal open onClose={onClose} title={tx('Duroz ждёт ответа')}>
      <div className="flex flex-col gap-3">
        <div>
          <p className="font-semibold">{tx('Есть незавершённые предложения')}</p>
          <p className="text-muted">
            {tx(
              'Duroz предложила действия, которые требуют вашего решения. Перейдите к соответствующему разделу, чтобы подтвердить или отклонить.',
            )}
          </p>
        </div>
        <ListSurface>
          {chatHasPending && (
            <LinkRow label={tx('Чат с Dudedu: есть предложения, ожидающие решения')} onClick={leaveFor('chat')} />
          )}
          {pendingEntities.map(({ entityId, entityTitle }) => (
            <LinkRow key={entityId} label={tx('Задача: {title}', { title: entityTitle })} onClick={leaveFor('tasks')} />
          ))}
        </ListSurface>
        <Button variant="secondary" onClick={onClose}>
          {tx('Закрыть')}
        </Button>
      </div>
    </Modal>
  );
}
