import { useEffect, useState } from 'react';
import { type CashBook, readCashBook } from '../../../core/money/cashBook.ts';
import type { BookCurrency } from '../../../core/money/currencies.ts';
import { type MoneyTotals, sumOperations } from '../../../core/money/moneyTotals.ts';
import { useBookCurrency, useLiveExchangeRates } from '../../../core/money/useCurrency.ts';
import type { ReportPeriod } from '../../../core/time/moscowDays.ts';
import { hasMovementsSince } from '../../../core/warehouse/heldWarehouse.ts';
import { useWarehouse } from '../../../core/warehouse/useWarehouse.ts';

/** With the period and the currency for which it was counted: while the next is being counted, it stays true. */
export interface CountedBook extends CashBook {
  period: ReportPeriod;
  currency: BookCurrency;
  /** Null while older operations of the period are still to come. */
  totals: MoneyTotals | null;
}

/** The cash book of a space. It is counted in short steps, and only while somebody looks. */
export function useMoneyData(workspaceId: string, period: ReportPeriod, active: boolean) {
  const warehouse = useWarehouse(workspaceId, { movements: true, live: active });
  const { assets, events, hasStock, missingDay, trouble } = warehouse;
  const hasAll = hasMovementsSince({ missingDay }, period.from);
  const currency = useBookCurrency();
  const { rates } = useLiveExchangeRates();
  const [book, setBook] = useState<CountedBook>();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the conversion reads the rates by itself
  useEffect(() => {
    if (!active || !hasStock) return;
    let isWanted = true;
    void readCashBook({ assets, events }, period).then(async (read) => {
      const totals = isWanted && hasAll ? await sumOperations(read.operations, currency) : null;
      if (isWanted) setBook({ ...read, totals, period, currency });
    });
    return () => {
      isWanted = false;
    };
  }, [active, hasStock, hasAll, assets, events, period, currency, rates]);

  return { warehouse, book, hasFailed: trouble === 'failed' || (trouble === 'offline' && !hasStock) };
}
