import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import { PIN_LIMIT, togglePinned } from '../../../core/records/pins.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { WorkspaceDocument } from './documentKinds.ts';

/** Pinning, trashing and restoring. Each ends when the list shows what the server holds. */
export function useDocumentActions(reload: () => Promise<void>) {
  const toast = useToast();
  const { run, isBusy } = useAction();
  // Also after a failure: a conflict means that the row on the screen is old.
  const act = (failureTitle: string, work: () => Promise<void>) => run(failureTitle, () => work().finally(reload));

  return {
    isBusy,
    /** The server refuses a folder that holds something, and says so. */
    trash: (doc: WorkspaceDocument) =>
      act(tx('Не удалось удалить'), async () => {
        await guardedCardUpdate(supabase, 'documents', doc, { is_archived: true });
        void logActivity('document', 'deleted', doc.id, doc.title);
        toast.info(tx('Перемещено в корзину'));
      }),
    /** Its folder may be in the trash too, and the space may have used its pin meanwhile. */
    restore: (doc: WorkspaceDocument) =>
      act(tx('Не удалось восстановить'), async () => {
        await guardedCardUpdate(supabase, 'documents', doc, { is_archived: false, parent_id: null, is_pinned: false });
        toast.success(tx('Восстановлено'));
      }),
    togglePin: (doc: WorkspaceDocument) =>
      act(tx('Не удалось закрепить'), async () => {
        const result = await togglePinned('documents', doc.id, doc.is_pinned, doc.workspace_id);
        if (result.ok) return;
        if (!result.atLimit) throw new Error(result.error);
        toast.info(tx('Лимит закреплений'), tx('Можно закрепить не больше {n} документов', { n: PIN_LIMIT }));
      }),
  };
}
