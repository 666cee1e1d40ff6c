import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { sanitizeHtml } from '../../../core/html/sanitize.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { PdfFrame } from '../../../ui/media/PdfFrame.tsx';
import { canShowPdf, type FileView, readViewedFile } from '../../../ui/media/readViewedFile.ts';
import { SheetTables } from '../../../ui/text/SheetTables.tsx';
import { documentType, isPhotoDocument, type WorkspaceDocument } from './documentKinds.ts';
import { useStoredFileAddress } from './useStoredFileAddress.ts';

/** The file itself where the browser can show it, else what it says. Without a network that is its text too. */
export function DocumentPreview({ doc }: { doc: WorkspaceDocument }) {
  const address = useStoredFileAddress(doc.file_url);
  const [isBroken, setIsBroken] = useState(false);
  const isPdf = documentType(doc) === 'pdf' && canShowPdf();
  const { data: pdf, isLoading } = useLoader({
    key: isPdf && address ? address : null,
    read: async (known?: FileView) =>
      known?.kind === 'pdf' ? known : readViewedFile({ type: 'application/pdf' }, address),
  });

  if (isLoading || pdf?.kind === 'pdf') {
    return (
      <div className="grid h-100 place-items-center overflow-hidden rounded-control bg-sunken sm:h-[56dvh]">
        {pdf?.kind === 'pdf' ? <PdfFrame file={pdf.file} name={doc.title} /> : <InlineLoader />}
      </div>
    );
  }
  if (address && isPhotoDocument(doc) && !isBroken) {
    return (
      <img
        src={address}
        alt={doc.title}
        onError={() => setIsBroken(true)}
        className="mx-auto max-h-[min(60dvh,640px)] rounded-control object-contain"
      />
    );
  }
  if (!doc.content.trim()) {
    return (
      <p className="rounded-card bg-sunken px-4 py-10 text-center text-muted">
        {tx('Этот файл лучше открыть после скачивания.')}
      </p>
    );
  }
  return (
    // Paper stays white in both themes; its styles can't draw outside it.
    <section
      aria-label={doc.title}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: otherwise the keyboard can't scroll the text
      tabIndex={0}
      className="overflow-x-auto rounded-card border border-border bg-white text-black contain-paint"
    >
      {isMarkup(doc) ? (
        <Page markup={doc.content} />
      ) : documentType(doc) === 'table' ? (
        <SheetTables text={doc.content} />
      ) : (
        <p className="whitespace-pre-wrap p-4 text-small wrap-anywhere">{doc.content}</p>
      )}
    </section>
  );
}

/** What was read from an uploaded file is plain text, whatever signs it holds; only a web page is kept as it is. */
const isMarkup = ({ source_message: source, format, content }: WorkspaceDocument): boolean =>
  (!['файл', 'камера'].includes(source) || /^html?$/.test(format)) && /<[a-z][^<>]*>/i.test(content);

const PAGE_CLASS =
  'p-4 [&_h1]:my-2 [&_h1]:font-semibold [&_h1]:text-heading [&_h2]:mt-4 [&_h2]:mb-1 [&_h2]:font-semibold ' +
  // Our own reports space their tables themselves.
  '[&_table:not([style])_td]:px-2 [&_table:not([style])_th]:px-2';

/** Narrower than this, the columns of a table break their words. */
const PAGE_WIDTH = 600;

/** A page with tables is laid out as on paper and scaled down to the width of a phone. */
function Page({ markup }: { markup: string }) {
  const html = useMemo(() => ({ __html: sanitizeHtml(markup) }), [markup]);
  const page = useRef<HTMLDivElement>(null);
  const [zoom, setZoom] = useState(1);
  useLayoutEffect(() => {
    const paper = page.current?.parentElement;
    if (!paper || !html.__html.includes('<table')) return;
    const observer = new ResizeObserver(() => setZoom(Math.min(1, paper.clientWidth / PAGE_WIDTH)));
    observer.observe(paper);
    return () => observer.disconnect();
  }, [html]);

  return (
    <div
      ref={page}
      style={{ zoom }}
      className={PAGE_CLASS}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: cleaned above
      dangerouslySetInnerHTML={html}
    />
  );
}
