import { useMemo } from 'react';
import { sanitizeHtml } from '../../../core/html/sanitize.ts';
import { sheetBeginning } from '../pipeline/reportSheetState.ts';

/** The beginning of a delivered sheet, as on paper. */
export function SheetPreview({ html, name }: { html: string; name: string }) {
  const markup = useMemo(() => ({ __html: sanitizeHtml(sheetBeginning(html)) }), [html]);
  return (
    <figure
      aria-label={name}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
      tabIndex={0}
      className="doc-preview max-h-105 w-full overflow-x-auto overflow-y-auto rounded-card border border-border bg-white p-3 text-black contain-paint"
    >
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: sanitised above */}
      <div dangerouslySetInnerHTML={markup} />
    </figure>
  );
}
