import { useLayoutEffect } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { PeriodFilterButton } from '../../../ui/controls/PeriodFilterButton.tsx';
import type { TabChrome } from '../../../ui/layout/tabChrome.ts';
import { DOCUMENT_TYPE_FILTER_OPTIONS } from './documentKinds.ts';
import type { DocumentView } from './useDocumentView.ts';

interface DocumentChrome {
  view: DocumentView;
  canEdit: boolean;
  /** Must be stable. */
  openDialog: (dialog: { kind: 'upload' | 'folder' }) => void;
  onChrome: (chrome: TabChrome) => void;
}

/** Keeps the section's toolbar up to date. */
export function useDocumentChrome({ view, canEdit, openDialog, onChrome }: DocumentChrome): void {
  const { tx } = useLanguage();
  const { search, setSearch, type, setType, period, isFiltered, isTrash } = view;
  // Before the page is painted: a field that gets its letter back later loses the place of the cursor.
  useLayoutEffect(() => {
    const types = DOCUMENT_TYPE_FILTER_OPTIONS.map(({ value, label }) => ({
      value,
      label: value === 'photo' ? tx('Фото', { context: 'several' }) : tx(label),
    }));
    onChrome({
      search,
      onSearch: setSearch,
      isFiltered,
      filters: (
        <>
          <DropdownSelect label={tx('Тип')} value={type} options={types} onChange={setType} />
          <PeriodFilterButton filter={period} />
        </>
      ),
      // What is uploaded would not appear among what was thrown away.
      ...(canEdit &&
        !isTrash && {
          primary: {
            label: tx('Загрузить'),
            tour: 'documents-create',
            onClick: () => openDialog({ kind: 'upload' }),
          },
          secondary: { label: tx('Новая папка'), onClick: () => openDialog({ kind: 'folder' }) },
        }),
    });
  }, [onChrome, tx, search, setSearch, type, setType, period, isFiltered, isTrash, canEdit, openDialog]);
}
