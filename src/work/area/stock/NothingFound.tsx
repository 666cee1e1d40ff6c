/*
 * Tells that a search found nothing, with fixed texts and no props, so it offers no reset button.
 */
import Search from 'lucide-react/icons/search';
import { tx } from '../../../core/i18n/translate.ts';
import { EmptyState } from '../../../ui/text/EmptyState.tsx';

export function NothingFound() {
  return (
    <EmptyState
      icon={<Search size={28} />}
      title={tx('Ничего не найдено')}
      subtitle={tx('Измените запрос или сбросьте поиск.')}
    />
  );
}
