/*
 * Holds the place and the filters that decide what the library shows, as state of the component
 * that calls the hook.
 */
import { useState } from 'react';
import { usePeriodFilter } from '../../../ui/controls/usePeriodFilter.ts';
import type { DocumentTypeFilter } from './documentKinds.ts';

export type DocumentView = ReturnType<typeof useDocumentView>;

/** Which part of the library is open, and what is looked for there. */
export function useDocumentView() {
  const [folderId, setFolderId] = useState<string | null>(null);
  const [isTrash, setIsTrash] = useState(false);
  const [search, setSearch] = useState('');
  const [type, setType] = useState<DocumentTypeFilter>('all');
  const period = usePeriodFilter();

  return {
    folderId,
    isTrash,
    search,
    setSearch,
    type,
    setType,
    period,
    // Null opens the root. The search is dropped on the way, while type and period stay.
    openFolder(id: string | null) {
      setFolderId(id);
      setSearch('');
    },
    // Both directions land at the root, whatever folder was open.
    showTrash(isShown: boolean) {
      setIsTrash(isShown);
      setFolderId(null);
    },
    isFiltered: type !== 'all' || period.isActive,
    // The folder and the trash switch stay.
    clearSearchAndFilters() {
      setSearch('');
      setType('all');
      period.clear();
    },
  };
}
