/*
 * Moves a document to another folder or to the root of the list. The select offers the paths built
 * by folderOptions; move checks the choice, writes the new parent_id, then logs, notifies and
 * awaits onMoved. The root has no id, so it is an empty string in the select and null in the row,
 * converted on reading and again on writing.
 */
import { useMemo, useState } from 'react';
import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { FormButtons } from '../../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { WorkspaceDocument } from './documentKinds.ts';
import { type Folders, folderOptions } from './folderPaths.ts';

interface MoveDocumentDialogProps {
  doc: WorkspaceDocument;
  folders: Folders;
  onClose: () => void;
  /**
   * Awaited as the last step of a move. onClose is not called after it, so closing the dialog then
   * falls to the owner of this callback.
   */
  onMoved: () => Promise<void>;
}

export function MoveDocumentDialog({ doc, folders, onClose, onMoved }: MoveDocumentDialogProps) {
  const toast = useToast();
  const { run, isBusy } = useAction();
  const options = useMemo(() => folderOptions(folders), [folders]);
  const [target, setTarget] = useState(doc.parent_id ?? '');
  // Does nothing while a move is running, so the dialog cannot be dismissed in the middle of it.
  const close = () => !isBusy && onClose();

  const move = () => {
    // The folder map may change while the dialog is open, so the chosen id can be absent from the
    // options. Nothing is written then. The option found also gives the path for the log and the
    // toast.
    const place = options.find(({ value }) => value === target);
    if (!place) return toast.error(tx('Выберите папку этого пространства'));
    // An unchanged place closes the dialog without a write, a log entry or a toast.
    if (target === (doc.parent_id ?? '')) return close();
    void run(tx('Не удалось переместить'), async () => {
      // The later steps wait for this write, so a rejected one is neither logged nor announced as
      // done. The log entry itself is not awaited.
      await guardedCardUpdate(supabase, 'documents', doc, { parent_id: target || null });
      void logActivity('document', 'updated', doc.id, doc.title, { moved_to: place.label });
      toast.success(tx('Перемещено'), place.label);
      await onMoved();
    });
  };

  return (
    <SheetDialog
      open
      onClose={close}
      title={tx('Переместить в папку')}
      subtitle={<WorkspaceKindLine workspaceId={doc.workspace_id} />}
      footer={<FormButtons label={tx('Переместить')} busy={isBusy} onSubmit={move} onCancel={close} />}
    >
      <div className="flex flex-col gap-3">
        <p className="text-muted wrap-anywhere">
          {tx('«{title}» — выберите папку или корень списка документов.', { title: doc.title })}
        </p>
        <Field label={tx('Папка')}>
          {(id) => <Select id={id} value={target} onChange={setTarget} options={options} />}
        </Field>
        {folders.size === 0 && (
          <p className="text-muted text-small">{tx('Пока нет папок — сначала создайте папку кнопкой «Папка».')}</p>
        )}
      </div>
    </SheetDialog>
  );
}
