/*
 * Lists the earlier versions of a document, newest first, and lets the person look into one and
 * ask for its return. The versions come from the database page by page through a loader that keeps
 * those already read. Restoring isn't done here: the chosen version goes up to the caller, which
 * also says when it is busy.
 */
import { useState } from 'react';
import { supabase } from '../../../core/backend/client.ts';
import { EXACT_MOMENT, formatDate } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { ListSurface } from '../../../ui/layout/ListSurface.tsx';
import { CHOSEN_ROW_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { type WorkspaceDocument, withoutTags } from './documentKinds.ts';

export interface DocumentVersion {
  id: string;
  created_at: string;
  /** The document's own fields as they were; sent back whole, they restore it. */
  snapshot: Pick<WorkspaceDocument, 'title' | 'subtitle' | 'content'>;
}

interface DocumentVersionHistoryProps {
  doc: WorkspaceDocument;
  /**
   * Blocks the restore button while the caller is saving or restoring; browsing the versions stays
   * possible.
   */
  busy: boolean;
  onRestore: (version: DocumentVersion) => void;
}

/**
 * Serves both as the size of a request and as the test for a full page, so the two can't drift
 * apart.
 */
const PAGE_SIZE = 20;

export function DocumentVersionHistory({ doc, busy, onRestore }: DocumentVersionHistoryProps) {
  const { versions, hasMore, isLoading, hasFailed, loadMore } = useVersions(doc);
  // A single id, so opening one version folds the one before it.
  const [selectedId, setSelectedId] = useState<string>();
  // A failed load leaves the versions already read in place and offers the same loadMore as a
  // retry. The note that there are no versions waits until loading has ended without trouble;
  // otherwise it would claim too much.
  return (
    <ListSurface className="text-small">
      <p className="p-3 text-muted">
        {tx('История начинается с обновления этой функции. Восстановление сохранит текущую версию в истории.')}
      </p>
      {versions.map((version) => (
        <div key={version.id} className={version.id === selectedId ? CHOSEN_ROW_CLASS : undefined}>
          <button
            type="button"
            aria-expanded={version.id === selectedId}
            onClick={() => setSelectedId(version.id)}
            className="block h-11 w-full truncate px-3 text-left -outline-offset-2"
          >
            <span className="text-muted">{formatDate(new Date(version.created_at), EXACT_MOMENT)} · </span>
            {version.snapshot.title}
          </button>
          {version.id === selectedId && <Preview version={version} busy={busy} onRestore={onRestore} />}
        </div>
      ))}
      {isLoading && (
        <div className="grid h-11 place-items-center">
          <InlineLoader size={18} />
        </div>
      )}
      {!isLoading && hasFailed && (
        <div className="flex flex-wrap items-center justify-between gap-2 p-3">
          <p role="alert" className="text-danger">
            {tx('Не удалось загрузить историю версий')}
          </p>
          <Button size="sm" variant="secondary" onClick={loadMore}>
            {tx('Повторить загрузку')}
          </Button>
        </div>
      )}
      {!isLoading && !hasFailed && versions.length === 0 && <p className="p-3">{tx('Предыдущих версий пока нет')}</p>}
      {!isLoading && !hasFailed && hasMore && (
        <button
          type="button"
          onClick={loadMore}
          className="h-11 w-full font-semibold text-accent-text -outline-offset-2"
        >
          {tx('Показать ещё')}
        </button>
      )}
    </ListSurface>
  );
}

function Preview({
  version,
  busy,
  onRestore,
}: Omit<DocumentVersionHistoryProps, 'doc'> & { version: DocumentVersion }) {
  const { title, subtitle, content } = version.snapshot;
  // The preview is plain text, so the tags go first. If nothing but blanks remains, the subtitle
  // stands in, and if that is empty too, the paragraph is left out.
  const text = withoutTags(content).trim() || subtitle;
  return (
    <div className="flex flex-col items-start gap-2 px-3 pb-3">
      <p className="font-semibold wrap-anywhere">{title}</p>
      {text && (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: otherwise the keyboard can't scroll the text
        <p tabIndex={0} className="max-h-32 w-full overflow-y-auto whitespace-pre-line text-muted wrap-anywhere">
          {text}
        </p>
      )}
      <Button size="sm" variant="secondary" disabled={busy} onClick={() => onRestore(version)}>
        {tx('Восстановить версию')}
      </Button>
    </div>
  );
}

/** Newest first; each load adds the next page to those that are known. */
function useVersions({ id, workspace_id, updated_at }: WorkspaceDocument) {
  // The document's updated_at is part of the key, so a save or restore that changes it has the
  // history read under a new key.
  const { data, isLoading, trouble, reload } = useLoader<{ versions: DocumentVersion[]; hasMore: boolean }>({
    key: `document-versions:${id}:${updated_at}`,
    async read(known) {
      const before = known?.versions ?? [];
      // The number of known versions is the offset, and range includes both ends: with none known
      // it asks for rows 0 to 19, with 20 known for 20 to 39. The second order, by id, settles
      // equal times; without it a row could appear on two pages or on none.
      const { data: page, error } = await supabase
        .from('document_versions')
        .select('id,created_at,snapshot')
        .match({ document_id: id, workspace_id })
        .order('created_at', { ascending: false })
        .order('id')
        .range(before.length, before.length + PAGE_SIZE - 1);
      // The client returns the error instead of throwing it, so it has to be thrown for the loader
      // to notice.
      if (error) throw new Error(error.message);
      // A full page only suggests that more may follow. With exactly 20 versions the button still
      // appears, and the next load brings an empty page and removes it.
      return { versions: [...before, ...(page as DocumentVersion[])], hasMore: page.length === PAGE_SIZE };
    },
  });
  const more = useAction();
  return {
    versions: data?.versions ?? [],
    hasMore: data?.hasMore ?? false,
    isLoading: isLoading || more.isBusy,
    hasFailed: trouble !== null,
    // Reload runs read again with the versions known so far, which is what makes it fetch the next
    // page. After a failure their number hasn't grown, so the same call asks for the same page
    // again.
    loadMore: () => more.run(tx('Не удалось загрузить историю версий'), reload),
  };
}
