import Search from 'lucide-react/icons/search';
import { tx } from '../../core/i18n/translate.ts';
import { Button } from '../controls/Button.tsx';
import { EmptyState } from './EmptyState.tsx';

interface NothingFoundProps {
  /** Translated, where a filter by itself is no search. */
  title?: string;
  /** Filters are on, whether anything is searched or not. */
  isFiltered: boolean;
  /** Takes off search and filters. */
  onReset: () => void;
  /** Translated, where it is not just the search or all filters. */
  resetLabel?: string;
}

/** Stands in place of rows that exist, but that search and filters leave out. */
export function NothingFound({ title, isFiltered, onReset, resetLabel }: NothingFoundProps) {
  return (
    <EmptyState
      icon={<Search size={28} />}
      title={title ?? tx('Ничего не найдено')}
      subtitle={tx(isFiltered ? 'Измените запрос или сбросьте фильтры.' : 'Измените запрос или сбросьте поиск.')}
      action={
        <Button variant="secondary" onClick={onReset}>
          {resetLabel ?? tx(isFiltered ? 'Сбросить фильтры' : 'Сбросить поиск')}
        </Button>
      }
    />
  );
}
