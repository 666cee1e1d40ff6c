import { useEffect, useMemo } from 'react';
import { pacedMap } from '../../../core/live/pacedMap.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { portionedCopy } from '../../../core/offline/portionedCopy.ts';
import { snapshotKey } from '../../../core/offline/snapshots.ts';
import { type CardTable, readCardRows } from '../../../core/records/readCardRows.ts';
import type { WorkspaceDocument } from './documentKinds.ts';
import { documentSearchText } from './documentList.ts';
import { foldersById } from './folderPaths.ts';

/** Rows carry their file's text, so few of them make a page or a portion of the device's copy. */
const ROWS_AT_ONCE = 100;

const DOCUMENTS: CardTable<WorkspaceDocument> = {
  table: 'documents',
  version: ['updated_at'],
  // A new document changes only the last portion of the copy.
  order: ['created_at', 'id'],
  pageSize: ROWS_AT_ONCE,
};

const NONE: readonly WorkspaceDocument[] = [];

export type DocumentLibrary = ReturnType<typeof useDocuments>;

/** All live or all trashed documents of a space, whatever the period: one copy on the device answers every filter. */
export function useDocuments(workspaceId: string | null, isTrash: boolean, active: boolean) {
  const key = workspaceId && snapshotKey(['documents', workspaceId, isTrash ? 'trash' : 'live']);
  const { data, isLoading, isKnown, trouble, reload } = useLoader<readonly WorkspaceDocument[]>({
    key,
    copy: portionedCopy<WorkspaceDocument>(key ?? '', ROWS_AT_ONCE),
    read: (known) => readCardRows(DOCUMENTS, workspaceId ?? '', isTrash, known ?? []),
    tables: [{ table: 'documents', filter: `workspace_id=eq.${workspaceId}` }],
    active,
  });
  const documents = data ?? NONE;
  // Before somebody types, in steps too short to be noticed.
  useEffect(() => void pacedMap(documents, documentSearchText), [documents]);
  const folders = useMemo(() => foldersById(documents), [documents]);
  return { documents, folders, isLoading, isKnown, trouble, reload };
}
