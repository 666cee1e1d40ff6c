/*
 * Lists finished exchanges in the order received, one block per entry with its provider, source,
 * entity, direction, record count and time.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { Hint } from '../ProfileCard.tsx';
import { EXCHANGE_ENTITY_LABELS, formatExchangeTime, providerName } from './exchangeVocabulary.ts';
import type { ExchangeHistoryEntry } from './teamExchange.ts';

/**
 * An empty array gets its own message. CsvExchangePanel renders this component when its history is
 * truthy, which an empty array is, so "none yet" stays distinct from "not loaded".
 */
export function CsvHistory({ entries }: { entries: ExchangeHistoryEntry[] }) {
  const { tx } = useLanguage();
  if (entries.length === 0) return <Hint>{tx('Завершённых обменов пока нет.')}</Hint>;
  // Any direction other than 'export' is worded as a finished import.
  return (
    <ListSurface>
      {entries.map(({ id, provider, source, entity, direction, result, created_at }) => (
        <div key={id} className="px-3 py-2">
          <p className="font-semibold text-small wrap-anywhere">
            {providerName(provider)} · {source} · {tx(EXCHANGE_ENTITY_LABELS[entity])}
          </p>
          <Hint>
            {tx(direction === 'export' ? 'Выгрузка подготовлена' : 'Импорт завершён')} · {result.count} ·{' '}
            {formatExchangeTime(created_at)}
          </Hint>
        </div>
      ))}
    </ListSurface>
  );
}
