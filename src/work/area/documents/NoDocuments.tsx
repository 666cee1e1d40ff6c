/*
 * Chooses the message for a list with no rows, from the narrowest cause to the widest: a search or
 * filter, an empty trash, an empty folder, an empty library. Only the last two offer an upload,
 * and only when onUpload is given.
 */
import FileText from 'lucide-react/icons/file-text';
import FolderOpen from 'lucide-react/icons/folder-open';
import Trash2 from 'lucide-react/icons/trash-2';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { EmptyState } from '../../../ui/text/EmptyState.tsx';
import { NothingFound } from '../../../ui/text/NothingFound.tsx';
import type { DocumentView } from './useDocumentView.ts';

interface NoDocumentsProps {
  view: DocumentView;
  /** Missing for those who may only read. */
  onUpload?: () => void;
}

/** Stands in place of the list: why nothing fits, or an invitation to begin. */
export function NoDocuments({ view, onUpload }: NoDocumentsProps) {
  // Tested before the trash, since a search without matches does not mean that the trash is empty.
  // Spaces alone do not count as a search. The label that names just search and type is left out
  // when a period is active, because the reset would clear that too.
  if (view.search.trim() || view.isFiltered) {
    return (
      <NothingFound
        isFiltered
        onReset={view.clearSearchAndFilters}
        resetLabel={view.period.isActive ? undefined : tx('Сбросить поиск и тип')}
      />
    );
  }
  if (view.isTrash) return <EmptyState icon={<Trash2 size={28} />} title={tx('Корзина пуста')} />;
  const Icon = view.folderId ? FolderOpen : FileText;
  return (
    <EmptyState
      icon={<Icon size={28} />}
      title={view.folderId ? tx('В папке нет файлов') : tx('Документов пока нет')}
      subtitle={
        view.folderId
          ? tx('Загрузите файл или сфотографируйте бумагу.')
          : tx('Сфотографируйте бумагу или загрузите файл.')
      }
      action={onUpload && <Button onClick={onUpload}>{tx('Загрузить файл')}</Button>}
    />
  );
}
