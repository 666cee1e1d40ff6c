/*
 * Edits the title and subtitle of a document and can bring back one of its earlier versions. The
 * typed text lives in the card form, which also keeps a draft under a key made of user, workspace
 * and document. Saving and restoring take the same path: a guarded update, a message, the form
 * continued from the returned row, then the caller's reload. Both run through one action, so its
 * busy flag covers them together and holds the dialog open meanwhile.
 */
import History from 'lucide-react/icons/history';
import { useMemo, useState } from 'react';
import { logActivity } from '../../../core/activity/logActivity.ts';
import { useAuth } from '../../../core/auth/authContext.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { cardDraftKey } from '../../../core/records/cardDraft.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import { useCardForm } from '../../../core/records/useCardForm.ts';
import { RestoredDraftNotice } from '../../../ui/cards/RestoredDraftNotice.tsx';
import { Button } from '../../../ui/controls/Button.tsx';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { FormButtons } from '../../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import { type DocumentVersion, DocumentVersionHistory } from './DocumentVersionHistory.tsx';
import type { WorkspaceDocument } from './documentKinds.ts';

interface DocumentEditDialogProps {
  doc: WorkspaceDocument;
  onClose: () => void;
  /**
   * Awaited inside the action, so a failure here is handled like a failed save, and the dialog
   * stays busy until it settles.
   */
  onSaved: () => Promise<void>;
}

/** What a save needs of the row. The draft keeps it with every letter, so it leaves out the document's text. */
const headOf = ({ id, workspace_id, updated_at, title, subtitle }: WorkspaceDocument) => ({
  id,
  workspace_id,
  updated_at,
  title,
  subtitle,
});

export function DocumentEditDialog({ doc, onClose, onSaved }: DocumentEditDialogProps) {
  const toast = useToast();
  const { run, isBusy } = useAction();
  const [hasHistory, setHasHistory] = useState(false);
  // The card is memoised so that it is a new object only when the document itself is, and not with
  // each letter typed.
  const edit = useCardForm({
    card: useMemo(() => headOf(doc), [doc]),
    draftKey: cardDraftKey(useAuth().user?.id ?? '', doc.workspace_id, 'document', doc.id),
    formOf: ({ title, subtitle }) => ({ title, subtitle }),
  });
  const { form, baseline, change } = edit;
  // Comparing, saving and the check for an empty title use the trimmed text, while the inputs keep
  // what was typed. A space added at the end of a title therefore makes no change to save.
  const [title, subtitle] = [form.title.trim(), form.subtitle.trim()];
  const close = () => !isBusy && onClose();

  const save = () =>
    run(tx('Не удалось сохранить документ'), async () => {
      // Holds only the fields that differ from the baseline, since spreading false adds nothing.
      // If the title goes from "Lease" to "Lease 2" and the subtitle stays, the patch is { title:
      // 'Lease 2' }, and a colleague's new subtitle is not overwritten by it.
      const patch = { ...(title !== baseline.title && { title }), ...(subtitle !== baseline.subtitle && { subtitle }) };
      const saved = await guardedCardUpdate(supabase, 'documents', baseline, patch);
      // Not awaited: the record of the activity must not hold up the save.
      void logActivity('document', 'updated', doc.id, title, { subtitle });
      toast.success(tx('Документ обновлён'), title);
      // Comes before the reload. Should that fail, the dialog is still open, and the next save has
      // to start from the row as it is stored now.
      edit.continueFrom(saved);
      await onSaved();
    });

  const restore = ({ snapshot }: DocumentVersion) =>
    run(tx('Не удалось восстановить'), async () => {
      // Starts from the document and not from the form's baseline, and sends the whole snapshot,
      // including the content that the form never holds. For the same reason the returned row is
      // cut down by headOf before the form gets it.
      const restored = await guardedCardUpdate(supabase, 'documents', doc, snapshot);
      toast.success(tx('Версия восстановлена'));
      edit.continueFrom(headOf(restored));
      await onSaved();
    });

  // The way out for a restored draft that isn't wanted. The ordinary close never calls
  // edit.discard.
  const discard = () => {
    edit.discard();
    onClose();
  };

  // Shared by the sheet and its buttons, so that both ways to submit obey one rule: the title
  // can't be blank, the subtitle can.
  const submit = { onSubmit: save, canSubmit: title !== '' };
  return (
    <SheetDialog
      {...submit}
      open
      onClose={close}
      title={tx('Редактировать документ')}
      subtitle={<WorkspaceKindLine workspaceId={doc.workspace_id} />}
      footer={
        <FormButtons {...submit} label={tx('Сохранить')} busy={isBusy} isChanged={edit.isChanged} onCancel={close} />
      }
    >
      <div className="flex flex-col gap-3">
        {edit.wasRestored && <RestoredDraftNotice replacesOthers={edit.replacesOthers} onDiscard={discard} />}
        <Field label={tx('Название')}>
          {(id) => (
            <TextInput
              id={id}
              value={form.title}
              onChange={(text) => change({ title: text })}
              placeholder={tx('Например: Договор аренды')}
            />
          )}
        </Field>
        <Field label={tx('Подпись')}>
          {(id) => (
            <TextInput
              id={id}
              value={form.subtitle}
              onChange={(text) => change({ subtitle: text })}
              placeholder={tx('Описание отсутствует')}
            />
          )}
        </Field>
        <Button
          variant="ghost"
          aria-expanded={hasHistory}
          onClick={() => setHasHistory(!hasHistory)}
          className="-ml-3 self-start px-3 text-accent-text"
        >
          <History size={18} aria-hidden />
          {tx('История версий')}
        </Button>
        {hasHistory && <DocumentVersionHistory doc={doc} busy={isBusy} onRestore={restore} />}
      </div>
    </SheetDialog>
  );
}
