import { useMemo } from 'react';
import { sanitizeHtml } from '../../../core/html/sanitize.ts';

/** A sheet of thousands of rows would hold the page for seconds; the file has them all. */
const PREVIEW_MAX_LENGTH = 60_000;

/** The beginning of a delivered sheet, as on paper. */
export function SheetPreview({ html, name }: { html: string; name: string }) {
  const markup = useMemo(() => {
    const end = html.length > PREVIEW_MAX_LENGTH ? html.lastIndexOf('<tr', PREVIEW_MAX_LENGTH) : html.length;
    return { __html: sanitizeHtml(html.slice(0, end > 0 ? end : PREVIEW_MAX_LENGTH)) };
  }, [html]);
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
