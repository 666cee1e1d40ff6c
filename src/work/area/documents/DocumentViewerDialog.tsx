import { useMemo } from 'react';
import { sanitizeHtml } from '../../../core/html/sanitize.ts';
import { formatDate } from '../../../core/i18n/formats.ts';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { GeneratedDocumentDownload } from './GeneratedDocumentDownload.tsx';
import type { StoredDocument } from './useAskedDocument.ts';

interface DocumentViewerDialogProps {
  doc: StoredDocument;
  onClose: () => void;
}

const DAY: Intl.DateTimeFormatOptions = { day: '2-digit', month: '2-digit', year: 'numeric' };

export function DocumentViewerDialog({ doc, onClose }: DocumentViewerDialogProps) {
  const html = useMemo(() => ({ __html: sanitizeHtml(doc.content) }), [doc.content]);
  return (
    <SheetDialog
      open
      onClose={onClose}
      title={doc.title}
      sheetClassName="sm:max-w-3xl"
      footer={<GeneratedDocumentDownload doc={doc} />}
    >
      <WorkspaceKindLine workspaceId={doc.workspace_id} />
      <p className="mt-1 mb-3 text-muted text-small">
        {doc.format.toUpperCase()} · {formatDate(new Date(doc.created_at), DAY, 'ru-RU')}
      </p>
      {/* Paper stays white in both themes, and as wide as its tables need. */}
      <section
        aria-label={doc.title}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: otherwise the keyboard can't scroll the text
        tabIndex={0}
        className="overflow-x-auto rounded-card border border-border bg-white text-black"
      >
        <div
          className="p-4 text-small sm:text-body [&_h1]:my-2 [&_h1]:font-semibold [&_h1]:text-heading [&_h2]:mt-4 [&_h2]:mb-1 [&_h2]:font-semibold"
          // biome-ignore lint/security/noDangerouslySetInnerHtml: cleaned above
          dangerouslySetInnerHTML={html}
        />
      </section>
    </SheetDialog>
  );
}
