/*
 * Keeps the search text and operation type of the money section, and hands its parent a toolbar
 * whose controls change them. The journal gets the same two values as its filter, so both stay in
 * step. The period belongs to the caller, and the currency to the books of the workspace.
 */
import { useLayoutEffect, useState } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { BOOK_CURRENCIES } from '../../../core/money/currencies.ts';
import { setBookCurrency } from '../../../core/money/setBookCurrency.ts';
import { useBookCurrency } from '../../../core/money/useCurrency.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { PeriodFilterButton } from '../../../ui/controls/PeriodFilterButton.tsx';
import type { PeriodFilter } from '../../../ui/controls/usePeriodFilter.ts';
import { CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import type { TabChrome } from '../../../ui/layout/tabChrome.ts';
import type { JournalFilter } from './MoneyJournal.tsx';
import { financeKindLabel, financeKinds, type MoneyOperationType } from './moneyVocabulary.ts';

interface MoneyChrome {
  workspaceId: string;
  period: PeriodFilter;
  /** Must be stable; null hides the buttons. */
  onRecord: ((type: MoneyOperationType) => void) | null;
  /**
   * Must be stable as well: it gets a new object on every run of the effect, and a new function
   * would start another run.
   */
  onChrome: (chrome: TabChrome) => void;
}

const CURRENCIES = BOOK_CURRENCIES.map((code) => ({ value: code, label: code }));

/** Fills the section's toolbar, and gives what it asks of the journal. */
export function useMoneyChrome({ workspaceId, period, onRecord, onChrome }: MoneyChrome) {
  const { tx } = useLanguage();
  const currency = useBookCurrency();
  const [search, setSearch] = useState('');
  const [kind, setKind] = useState<JournalFilter['kind']>('all');

  // Runs before the browser paints, so the toolbar doesn't lag a frame behind the state. Every
  // value that the toolbar shows or its handlers use has to be among the dependencies, or a button
  // would act on an old one.
  useLayoutEffect(() => {
    // Built on each run, because the labels are translated at the moment they are made.
    const kinds = [{ value: 'all' as const, label: tx('Все операции') }, ...financeKinds()];
    onChrome({
      search,
      onSearch: setSearch,
      isFiltered: kind !== 'all' || period.isActive,
      ...(onRecord && {
        primary: { label: financeKindLabel('income'), onClick: () => onRecord('income') },
        secondary: { label: financeKindLabel('expense'), onClick: () => onRecord('expense') },
      }),
      filters: (
        <>
          <PeriodFilterButton filter={period} />
          <DropdownSelect
            label={tx('Валюта учёта')}
            value={currency}
            options={CURRENCIES}
            menuMinWidth={112}
            triggerClassName={CHIP_CLASS}
            onChange={(chosen) => chosen !== currency && void setBookCurrency(workspaceId, chosen)}
          />
          <DropdownSelect label={tx('Операции')} value={kind} options={kinds} onChange={setKind} />
        </>
      ),
    });
  }, [onChrome, onRecord, tx, workspaceId, period, currency, search, kind]);

  // Resets the search too, although isFiltered looks only at type and period.
  const showAll = () => {
    setSearch('');
    setKind('all');
    period.clear();
  };
  return { filter: { search, kind }, showAll };
}
