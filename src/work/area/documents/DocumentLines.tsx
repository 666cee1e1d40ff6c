import { useMemo } from 'react';
import { groupBy } from '../../../core/records/groupBy.ts';
import { SurfaceRow } from '../../../ui/layout/ListSurface.tsx';
import { LongList } from '../../../ui/layout/LongList.tsx';
import { useSideBarLayout } from '../../../ui/layout/useWideWindow.ts';
import { DocumentCard, type DocumentHandlers } from './DocumentCard.tsx';
import type { WorkspaceDocument } from './documentKinds.ts';
import { arrangeLines } from './documentList.ts';

interface DocumentLinesProps extends DocumentHandlers {
  shown: readonly WorkspaceDocument[];
  /** All of the library, for what its folders hold. */
  documents: readonly WorkspaceDocument[];
}

export function DocumentLines({ shown, documents, ...handlers }: DocumentLinesProps) {
  const photosInLine = useSideBarLayout() ? 4 : 2;
  const lines = useMemo(() => arrangeLines(shown, photosInLine), [shown, photosInLine]);
  const children = useMemo(() => groupBy(documents, (doc) => doc.parent_id), [documents]);
  return (
    <LongList rows={lines} rowHeight={76} gap={0}>
      {(line) =>
        'photos' in line ? (
          <div className="grid grid-cols-2 gap-2 pb-2 lg:grid-cols-4">
            {line.photos.map((doc) => (
              <DocumentCard key={doc.id} doc={doc} {...handlers} />
            ))}
          </div>
        ) : (
          <div className={line.isLast ? 'pb-2' : undefined}>
            <SurfaceRow isFirst={line.isFirst} isLast={line.isLast}>
              <DocumentCard doc={line.doc} childCount={children.get(line.id)?.length} {...handlers} />
            </SurfaceRow>
          </div>
        )
      }
    </LongList>
  );
}
