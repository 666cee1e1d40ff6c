/*
 * Creates a folder in the open place through a one-field form. The form calls create, which
 * inserts a row marked as a folder, logs it, shows a toast, hands the row to onCreated and closes
 * last. A failure on the way skips the remaining steps, so the dialog stays open with the typed
 * name for another try.
 */
import { useState } from 'react';
import { logActivity } from '../../../core/activity/logActivity.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { FormButtons } from '../../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { WorkspaceDocument } from './documentKinds.ts';
import { insertDocument } from './insertDocument.ts';
import type { DocumentPlace } from './uploadDocument.ts';

/**
 * A null parentId puts the folder at the root.
 */
interface NewFolderDialogProps extends DocumentPlace {
  onClose: () => void;
  onCreated: (folder: WorkspaceDocument) => Promise<void>;
}

export function NewFolderDialog({ workspaceId, parentId, onClose, onCreated }: NewFolderDialogProps) {
  const toast = useToast();
  const { run, isBusy } = useAction();
  // Made once, on mount, and kept for each retry. If the row was stored but the answer was lost,
  // the second attempt meets the same id and insertDocument returns the existing row instead of
  // adding a second folder.
  const [id] = useState(newUuid);
  const [name, setName] = useState('');
  const close = () => !isBusy && onClose();

  const create = () =>
    run(tx('Не удалось создать папку'), async () => {
      // A name of spaces alone gets the default title. The steps below use the title of the
      // returned row, since it may be that default or come from an earlier attempt.
      const folder = await insertDocument({
        id,
        workspace_id: workspaceId,
        parent_id: parentId,
        title: name.trim() || tx('Новая папка'),
        format: 'folder',
        source_message: 'folder',
        is_folder: true,
      });
      void logActivity('document', 'created', id, folder.title, { kind: 'folder' });
      toast.success(tx('Папка создана'), folder.title, undefined, 'create');
      // Awaited before closing, so the owner has finished with the new folder by the time the
      // dialog goes.
      await onCreated(folder);
      onClose();
    });

  return (
    <SheetDialog
      open
      onClose={close}
      onSubmit={create}
      title={tx('Новая папка')}
      subtitle={<WorkspaceKindLine workspaceId={workspaceId} />}
      footer={<FormButtons label={tx('Создать')} busy={isBusy} onSubmit={create} onCancel={close} />}
    >
      <Field label={tx('Название', { context: 'folder' })}>
        {(field) => <TextInput id={field} value={name} onChange={setName} placeholder={tx('Например: Договоры')} />}
      </Field>
    </SheetDialog>
  );
}
