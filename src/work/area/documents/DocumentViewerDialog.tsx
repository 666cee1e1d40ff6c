/*
 * Shows one document in a sheet: kind, date, size and description above a preview, with the
 * download in the footer. There is no open flag, so the sheet stays for as long as the parent
 * renders it, and onClose has to make the parent drop it. The footer keeps no state itself:
 * useDocumentDownload supplies it, and its percent chooses between a button and a progress line.
 */
import Download from 'lucide-react/icons/download';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import { DocumentPreview } from './DocumentPreview.tsx';
import { dateAndSize, documentKindLabel, type WorkspaceDocument } from './documentKinds.ts';
import { useDocumentDownload } from './useDocumentDownload.ts';

interface DocumentViewerDialogProps {
  doc: WorkspaceDocument;
  onClose: () => void;
}

/**
 * The preview is keyed by file_url, so another file mounts it afresh, while a new title only
 * renders it again.
 */
export function DocumentViewerDialog({ doc, onClose }: DocumentViewerDialogProps) {
  return (
    <SheetDialog
      open
      onClose={onClose}
      title={doc.title}
      subtitle={<WorkspaceKindLine workspaceId={doc.workspace_id} />}
      sheetClassName="sm:max-w-3xl"
      footer={<DocumentDownload doc={doc} />}
    >
      <p className="text-muted text-small">
        {documentKindLabel(doc)} · {dateAndSize(doc)}
      </p>
      <DescriptionText value={doc.subtitle} className="mb-3 text-small" />
      <DocumentPreview key={doc.file_url} doc={doc} />
    </SheetDialog>
  );
}

function DocumentDownload({ doc }: { doc: WorkspaceDocument }) {
  const { save, isBusy, percent, cancel } = useDocumentDownload(doc);
  // Null means there is no progress to show, not that nothing runs: with isBusy set, the button
  // stays, disabled and with a loader. Zero already counts as progress, hence the test against
  // null.
  if (percent === null) {
    return (
      <Button title={tx('Скачать')} disabled={isBusy} onClick={save} className="w-full">
        {isBusy ? <InlineLoader size={18} /> : <Download size={18} aria-hidden />}
        {tx('Скачать')}
      </Button>
    );
  }
  return (
    <div className="flex w-full items-center gap-3">
      <p role="status" className="flex min-w-0 flex-1 items-center gap-2 text-muted text-small">
        <InlineLoader size={18} />
        {tx('Готовим файл… {n} %', { n: percent })}
      </p>
      <Button variant="secondary" onClick={cancel}>
        {tx('Отмена')}
      </Button>
    </div>
  );
}
