/*
 * Draws the document library of a workspace and wires its parts together. The view holds the
 * place, the search and the filters; useDocuments supplies the rows and the folder map, and
 * listDocuments narrows the rows to what is shown. A row's handler moves the view, runs an action
 * at once, or puts a value into the dialog state, from which DocumentDialogs draws. Changing
 * handlers are passed on only with edit permission; otherwise the rows, the trash and the empty
 * state receive undefined.
 */
import { useDeferredValue, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useTeamEditPermission } from '../../../core/workspace/useTeamEditPermission.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { FrameSlot } from '../../../ui/layout/FrameSlot.tsx';
import { ListState } from '../../../ui/layout/ListState.tsx';
import { ReadOnlyTeamBanner } from '../../../ui/layout/ReadOnlyTeamBanner.tsx';
import { TrashedRows } from '../../../ui/layout/TrashedRows.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { WorkTabProps } from '../WorkAreaRoot.tsx';
import type { DocumentHandlers } from './DocumentCard.tsx';
import { type DocumentDialog, DocumentDialogs } from './DocumentDialogs.tsx';
import { DocumentLines } from './DocumentLines.tsx';
import { DocumentPathBar } from './DocumentPathBar.tsx';
import { isFolderDocument, type WorkspaceDocument } from './documentKinds.ts';
import { listDocuments } from './documentList.ts';
import { foldersAbove } from './folderPaths.ts';
import { NoDocuments } from './NoDocuments.tsx';
import { useAskedDocument } from './useAskedDocument.ts';
import { useDocumentActions } from './useDocumentActions.ts';
import { useDocumentChrome } from './useDocumentChrome.tsx';
import { useDocuments } from './useDocuments.ts';
import { type DocumentView, useDocumentView } from './useDocumentView.ts';

/** The library of the current space: one folder at a time, or the trash. */
export function DocumentsTab({ active, onChrome }: WorkTabProps) {
  useLanguage();
  const { currentWorkspaceId: workspaceId } = useWorkspace();
  const canEdit = useTeamEditPermission();
  const view = useDocumentView();
  const { folderId, isTrash } = view;
  const library = useDocuments(workspaceId, isTrash, active);
  const { documents, folders } = library;
  // Two lists travel from here: shown is what the filters leave, documents is everything loaded.
  // Search in subfolders and the test for an empty library need the second one.
  const shown = useShownDocuments(documents, view);
  const actions = useDocumentActions(library.reload);
  const [dialog, setDialog] = useState<DocumentDialog | null>(null);
  const list = useScrollToTop(folderId, isTrash);

  // Undefined at the root as well as for a folder that is not in the map, so the next line tests
  // folderId separately.
  const folder = folders.get(folderId ?? '');
  // While the library loads, a folder may be absent just because its row has not arrived. Without
  // the isLoading test, the user would be sent back to the root with a false notice.
  useTrashedFolder(active && folderId !== null && !folder && !library.isLoading, view);

  useDocumentChrome({ view, canEdit, openDialog: setDialog, onChrome });
  useAskedDocument({
    documents,
    active,
    // From the trash the view goes back to the library; in the library itself the rows are loaded
    // again.
    onAsked: () => (isTrash ? view.showTrash(false) : library.reload()),
    onFound: (doc) => setDialog({ kind: 'view', doc }),
  });

  // Opening a folder changes the place within the tab, while a file opens the viewer dialog. A pin
  // is toggled at once; the other kinds of change first become a dialog of the same kind.
  const handlers: DocumentHandlers = {
    onOpen: (doc) => (isFolderDocument(doc) ? view.openFolder(doc.id) : setDialog({ kind: 'view', doc })),
    onChange: canEdit ? (kind, doc) => (kind === 'pin' ? actions.togglePin(doc) : setDialog({ kind, doc })) : undefined,
  };

  // The emptiness given to ListState counts documents, not shown: a filter that hides every row
  // does not make the library empty, and NoDocuments then explains the gap. Dialogs are drawn only
  // in the active tab, but their state is kept, so an open one returns with the tab.
  return (
    <>
      <FrameSlot name="pinned">
        <DocumentPathBar
          path={folder ? [...foldersAbove(folder, folders), folder] : []}
          isTrash={isTrash}
          onOpen={view.openFolder}
          onToggleTrash={() => view.showTrash(!isTrash)}
        />
      </FrameSlot>
      <div ref={list} data-tour="documents-list">
        <ListState
          list={library}
          isEmpty={documents.length === 0}
          offlineText={tx('Нет интернета и сохранённой копии документов. Подключитесь к сети и повторите загрузку.')}
          failureText={tx('Не удалось обновить документы. Проверьте подключение и повторите загрузку.')}
        >
          {!canEdit && <ReadOnlyTeamBanner />}
          {shown.length === 0 && (
            <NoDocuments view={view} onUpload={canEdit ? () => setDialog({ kind: 'upload' }) : undefined} />
          )}
          {isTrash ? (
            <TrashedRows rows={shown} onRestore={canEdit ? actions.restore : undefined} busy={actions.isBusy} />
          ) : (
            <DocumentLines shown={shown} documents={documents} {...handlers} />
          )}
        </ListState>
      </div>
      {active && dialog && workspaceId && (
        <DocumentDialogs
          dialog={dialog}
          place={{ workspaceId, parentId: folderId }}
          library={library}
          onClose={() => setDialog(null)}
          onOpenFolder={view.openFolder}
          onTrash={actions.trash}
        />
      )}
    </>
  );
}

/** A long list follows the typing; it never holds it up. */
function useShownDocuments(documents: readonly WorkspaceDocument[], view: DocumentView) {
  const { folderId, isTrash, type } = view;
  // The memo below compares this object by identity, so a range built anew on each render would
  // make it recompute each time.
  const period = view.period.range;
  // Only the search text is deferred; a change of folder, type or period takes effect in the same
  // render.
  const search = useDeferredValue(view.search);
  // The deferral depends on this memo. A keystroke first renders with the old search and reuses
  // the old result, and the filtering runs in the later render that carries the new text.
  return useMemo(
    () => listDocuments(documents, { folderId, isTrash, search, type, period }),
    [documents, folderId, isTrash, search, type, period],
  );
}

/** Leaves the open folder once a colleague has trashed it, and says so. */
function useTrashedFolder(isTrashed: boolean, view: DocumentView): void {
  const toast = useToast();
  // An effect event sees the latest view and toast without making them dependencies, so the effect
  // does not run again when those objects change.
  const leave = useEffectEvent(() => {
    view.openFolder(null);
    toast.info(tx('Эту папку убрали в корзину'));
  });
  // Fires when the flag turns true, not on each render. Opening the root turns the flag false
  // again, so a later loss of another folder is announced too.
  useEffect(() => {
    if (isTrashed) leave();
  }, [isTrashed]);
}

/** Every folder begins at its top. */
function useScrollToTop(folderId: string | null, isTrash: boolean) {
  // The ref sits on the list, and the element that scrolls is looked up among its ancestors.
  const list = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: these two name the place
  useLayoutEffect(() => {
    // offsetParent is null while the tab is hidden with display: none, so a hidden tab leaves the
    // scroll position alone. As a layout effect this runs before the paint, and the new folder is
    // never seen at the old position.
    if (list.current?.offsetParent) list.current.closest('[data-work-scroll]')?.scrollTo(0, 0);
  }, [folderId, isTrash]);
  return list;
}
