/*
 * Turns the state of the library's dialog into the dialog itself and wires its outcome back to the
 * library. Dialogs that create something need only the place, while the others work on a document,
 * looked up afresh in the list at each render. After a change the library is reloaded first, and
 * only then does the dialog close or the new folder open.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { ConfirmDialog } from '../../../ui/dialogs/ConfirmDialog.tsx';
import { DocumentEditDialog } from './DocumentEditDialog.tsx';
import { DocumentUploadDialog } from './DocumentUploadDialog.tsx';
import { DocumentViewerDialog } from './DocumentViewerDialog.tsx';
import type { WorkspaceDocument } from './documentKinds.ts';
import { MoveDocumentDialog } from './MoveDocumentDialog.tsx';
import { NewFolderDialog } from './NewFolderDialog.tsx';
import type { DocumentPlace } from './uploadDocument.ts';
import type { DocumentLibrary } from './useDocuments.ts';

/**
 * The two halves differ in whether doc is there, so a single check of doc is enough for the
 * compiler to know which kinds remain.
 */
export type DocumentDialog =
  { kind: 'upload' | 'folder'; doc?: undefined } | { kind: 'view' | 'edit' | 'move' | 'trash'; doc: WorkspaceDocument };

interface DocumentDialogsProps {
  dialog: DocumentDialog;
  place: DocumentPlace;
  library: DocumentLibrary;
  onClose: () => void;
  onOpenFolder: (id: string) => void;
  onTrash: (doc: WorkspaceDocument) => void;
}

/** The one dialog that is open over the library. */
export function DocumentDialogs({ dialog, place, library, onClose, onOpenFolder, onTrash }: DocumentDialogsProps) {
  const { documents, folders, reload } = library;
  // Returns the promise, so the dialog that awaits it stays busy until the list is fresh. If the
  // reload fails, onClose is not called.
  const finish = () => reload().then(onClose);

  if (!dialog.doc) {
    if (dialog.kind === 'upload') return <DocumentUploadDialog {...place} onClose={onClose} onCreated={reload} />;
    // The list has to hold the new folder before it is opened by its id.
    const openNew = ({ id }: WorkspaceDocument) => reload().then(() => onOpenFolder(id));
    return <NewFolderDialog {...place} onClose={onClose} onCreated={openNew} />;
  }

  // A colleague may change it while it is open.
  const doc = documents.find(({ id }) => id === dialog.doc.id) ?? dialog.doc;
  // If the document has left the list, doc is the one the dialog was opened with, so an open form
  // doesn't vanish.
  switch (dialog.kind) {
    case 'view':
      return <DocumentViewerDialog doc={doc} onClose={onClose} />;
    case 'edit':
      return <DocumentEditDialog doc={doc} onClose={onClose} onSaved={finish} />;
    case 'move':
      return <MoveDocumentDialog doc={doc} folders={folders} onClose={onClose} onMoved={finish} />;
    case 'trash':
      return (
        <ConfirmDialog
          open
          danger
          title={tx('Переместить в корзину?')}
          description={tx('Запись можно будет восстановить из корзины.')}
          confirmLabel={tx('В корзину')}
          onClose={onClose}
          onConfirm={() => {
            // Closes without waiting for the outcome; from here on the move is the caller's
            // business.
            onClose();
            onTrash(doc);
          }}
        />
      );
  }
}
