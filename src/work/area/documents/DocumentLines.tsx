/*
 * Lists the shown documents as cards and tells each folder's card how many documents it holds.
 */
import { useMemo } from 'react';
import { groupBy } from '../../../core/records/groupBy.ts';
import { LongList } from '../../../ui/layout/LongList.tsx';
import { DocumentCard, type DocumentHandlers } from './DocumentCard.tsx';
import type { WorkspaceDocument } from './documentKinds.ts';

interface DocumentLinesProps extends DocumentHandlers {
  shown: readonly WorkspaceDocument[];
  /** All of the library, for what its folders hold. */
  documents: readonly WorkspaceDocument[];
}

export function DocumentLines({ shown, documents, ...handlers }: DocumentLinesProps) {
  // Grouped once for each new list, so a row looks up its count instead of searching the library.
  // Counting in the shown rows would miss what lies inside a folder.
  const children = useMemo(() => groupBy(documents, (doc) => doc.parent_id), [documents]);
  return (
    <LongList surface rows={shown} rowHeight={64}>
      {(doc) => <DocumentCard doc={doc} childCount={children.get(doc.id)?.length} {...handlers} />}
    </LongList>
  );
}
