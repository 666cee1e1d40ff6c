/*
 * Lists the operations of the cash book, narrowed by kind and search text. The filter becomes a
 * test, `usePacedFilter` applies it to the book's operations, and `JournalRows` draws a growing
 * part of the result. When nothing is left, a card says why and offers a way out: a first account,
 * or taking the filter off. Without the book's totals, a notice about older movements takes the
 * place of that card.
 */
import { useMemo } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { usePacedFilter } from '../../../core/live/usePacedFilter.ts';
import type { BookCurrency } from '../../../core/money/currencies.ts';
import { ledgerEventKind } from '../../../core/money/ledger.ts';
import { parseMoneyNote } from '../../../core/money/moneyNote.ts';
import { matchesSearch } from '../../../core/text/matchesSearch.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { LongList } from '../../../ui/layout/LongList.tsx';
import { SURFACE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { NEAR_END, useGrowingLimit } from '../../../ui/layout/useGrowingLimit.ts';
import { OlderMovementsMissing } from '../OlderMovementsMissing.tsx';
import { RefreshButton } from '../RefreshButton.tsx';
import { useUnsentMovements } from '../useUnsentMovements.ts';
import { FirstAccount } from './FirstAccount.tsx';
import { JournalColumns, MoneyJournalRow } from './MoneyJournalRow.tsx';
import type { MoneyOperationType } from './moneyVocabulary.ts';
import type { CountedBook } from './useMoneyData.ts';

export interface JournalFilter {
  kind: MoneyOperationType | 'all';
  search: string;
}

interface MoneyJournalProps {
  workspaceId: string;
  book: CountedBook;
  filter: JournalFilter;
  /** Takes off the filter and the period. */
  onShowAll: () => void;
  onRefresh: () => Promise<void>;
  onAddAccount: () => void;
  /** Only for an operation that the server does not have. */
  onDelete: (event: InventoryEvent) => void;
}

const ROW_HEIGHT = 72;

export function MoneyJournal(props: MoneyJournalProps) {
  const { workspaceId, book, filter, onShowAll, onRefresh, onAddAccount, onDelete } = props;
  const { kind, search } = filter;
  // Depends on the two values, not on the `filter` object, so a parent that passes an equal filter
  // in a new object doesn't cause a new test and another pass over the operations.
  const isShown = useMemo(() => journalTest({ kind, search }), [kind, search]);
  // Can be missing as well as empty, and the two differ below: a missing result draws neither the
  // list nor the card, so nobody is told that there are no operations before that is known.
  const rows = usePacedFilter(book.operations, isShown);
  return (
    <section aria-label={tx('Журнал операций')} className="mt-4">
      <div className="mb-2 flex items-center">
        <div className="min-w-0 flex-1">
          <h2 className="font-semibold">{tx('Журнал операций')}</h2>
          <p className="text-muted text-small">{tx('Записи вручную и через Dirud')}</p>
        </div>
        <RefreshButton label={tx('Обновить журнал')} onRefresh={onRefresh} />
      </div>
      {rows?.length === 0 && book.totals && (
        <div className={`${SURFACE_CLASS} flex flex-col items-center gap-4 px-4 py-8 text-center text-muted`}>
          <p>{emptyText(filter, book)}</p>
          {book.accounts.length === 0 && <FirstAccount onAdd={onAddAccount} />}
          {(search.trim() || kind !== 'all' || hasPeriod(book)) && (
            <Button variant="secondary" onClick={onShowAll}>
              {tx('Показать все операции')}
            </Button>
          )}
        </div>
      )}
      {rows && rows.length > 0 && (
        <JournalRows workspaceId={workspaceId} rows={rows} currency={book.currency} onDelete={onDelete} />
      )}
      {!book.totals && <OlderMovementsMissing />}
    </section>
  );
}

interface JournalRowsProps extends Pick<MoneyJournalProps, 'workspaceId' | 'onDelete'> {
  rows: readonly InventoryEvent[];
  currency: BookCurrency;
}

function JournalRows({ workspaceId, rows, currency, onDelete }: JournalRowsProps) {
  // Keyed by event id. `has` decides whether a row may be deleted and `get` supplies the refusal,
  // because an operation can wait without the server having refused it. Until this is there, no
  // row offers deletion.
  const unsent = useUnsentMovements(workspaceId);
  const { limit, grow } = useGrowingLimit();
  const listed = useMemo(() => rows.slice(0, limit), [rows, limit]);
  // The last few drawn rows carry the `grow` ref, which React calls when such a row is mounted.
  // With 120 rows and a limit of 50, rows 1 to 50 are listed and the last `NEAR_END` of them ask
  // for more. Once the limit reaches 120, none do.
  const nearEnd = rows.length > limit ? listed.slice(-NEAR_END) : [];
  return (
    <>
      <JournalColumns />
      <LongList surface rows={listed} rowHeight={ROW_HEIGHT}>
        {(event) => (
          <div ref={nearEnd.includes(event) ? grow : undefined}>
            <MoneyJournalRow
              event={event}
              currency={currency}
              refusal={unsent?.get(event.id)}
              onDelete={unsent?.has(event.id) ? () => onDelete(event) : undefined}
            />
          </div>
        )}
      </LongList>
    </>
  );
}

function journalTest({ kind, search }: JournalFilter) {
  // No test at all when nothing is filtered. A search made only of spaces counts as empty here, as
  // it does for the card's text and button.
  if (kind === 'all' && !search.trim()) return null;
  return (event: InventoryEvent): boolean => {
    // Checked before the note is parsed, so operations of another kind cost no parsing.
    if (kind !== 'all' && ledgerEventKind(event) !== kind) return false;
    const { category, counterparty, comment } = parseMoneyNote(event.note);
    const places = [event.source_location, event.target_location];
    // The category is searched both as stored and as translated, so the word on the screen finds
    // the operation in either language.
    return matchesSearch(search, event.asset_name, category, tx(category), counterparty, comment, ...places);
  };
}

/**
 * One bound is enough: a period open at either end still counts as a period.
 */
const hasPeriod = ({ period }: CountedBook): boolean => Boolean(period.from || period.to);

/**
 * Names the narrowest reason first. A search for «аренда» among incomes that finds nothing blames
 * the search, not the kind; the period is blamed only when neither of them is set.
 */
function emptyText({ search, kind }: JournalFilter, book: CountedBook): string {
  if (search.trim()) return tx('По вашему запросу ничего не найдено.');
  if (kind !== 'all') return tx('По выбранным фильтрам операций нет.');
  if (hasPeriod(book)) return tx('За выбранный период финансовых операций не зафиксировано.');
  return tx('Кассовых операций пока нет.');
}
