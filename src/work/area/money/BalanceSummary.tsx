/*
 * Shows the money on the accounts beside the income, expenses and result of the book's period.
 * Balance and debts are summed here from the book's lists, whereas turnover comes ready in
 * `totals`, which may be missing. In that case the balance and what is owed still show, and
 * placeholders stand in for the rest.
 */
import type { ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { BookCurrency } from '../../../core/money/currencies.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import { netOfDebt } from '../../../core/money/ledger.ts';
import { sumBalances } from '../../../core/money/moneyTotals.ts';
import { roundQuantity } from '../../../core/text/formatQuantity.ts';
import type { CountedBook } from './useMoneyData.ts';

// Two columns on a phone. An amount too long for its column takes a line of its own, and is never broken.
const LEFT_CLASS = 'grow basis-[52%]';
/**
 * Together the two bases take 92% of the row, which leaves room for the gap. The lines below the
 * figures use them again and so keep the same columns. From `md` up the grid sets the widths
 * instead.
 */
const RIGHT_CLASS = 'grow basis-2/5';

/** What is on the accounts today, and what came and went in the period. */
export function BalanceSummary({ book }: { book: CountedBook }) {
  const { currency, period, totals } = book;
  const money = (amount: number) => formatMoney(amount, currency);
  const balance = sumBalances(book.accounts, currency);
  // All debts go into the sum, overpaid ones with their minus.
  const owed = sumBalances(book.debts, currency);
  // The sign is turned: a net of -200 gives a shortfall of 200 and a warning, while a net of zero
  // or more gives none.
  const shortfall = roundQuantity(-netOfDebt(balance, owed));
  // One bound is enough; a period open at either end still counts as a period.
  const hasPeriod = Boolean(period.from || period.to);

  return (
    <section
      aria-label={tx('Баланс и движение денег')}
      className="flex flex-wrap items-end gap-x-3 gap-y-2.5 p-3 tabular-nums md:grid md:grid-cols-[minmax(max-content,1fr)_1fr_1fr] md:py-4"
    >
      <Figure label={tx('Деньги на счетах')} className="basis-full md:row-span-2 md:self-start">
        <span className="font-bold text-figure tracking-tight">{money(balance)}</span>
      </Figure>
      <Figure label={tx(hasPeriod ? 'Поступления за период' : 'Поступления за всё время')} className={LEFT_CLASS}>
        <Turnover sign="+" amount={totals?.totalIncome} tone="text-success" currency={currency} />
      </Figure>
      <Figure label={tx(hasPeriod ? 'Расходы за период' : 'Расходы за всё время')} className={RIGHT_CLASS}>
        <Turnover sign="−" amount={totals?.totalExpense} tone="text-danger" currency={currency} />
      </Figure>
      <p className={`text-muted text-small ${LEFT_CLASS}`}>
        {totals ? (
          <>
            {tx('Итог')}: <b className="whitespace-nowrap font-semibold text-text">{money(totals.netProfit)}</b>
          </>
        ) : (
          tx('Итоги появятся, когда загрузятся все операции.')
        )}
      </p>
      {owed > 0 && (
        <p className={`whitespace-nowrap text-muted text-small ${RIGHT_CLASS}`}>
          {tx('К выплате')}: <b className="font-semibold text-text">{money(owed)}</b>
        </p>
      )}
      {shortfall > 0 && (
        <p className="col-span-full basis-full font-medium text-small text-warning">
          {tx('Не хватает {amount} на выплаты', { amount: money(shortfall) })}
        </p>
      )}
    </section>
  );
}

/**
 * Takes the sign apart from the amount, so the amount itself is expected without a minus.
 */
interface TurnoverProps {
  sign: string;
  /** Missing while not all operations are here. */
  amount: number | undefined;
  /**
   * Text colour for an amount above zero; zero stays neutral.
   */
  tone: string;
  currency: BookCurrency;
}

function Turnover({ sign, amount, tone, currency }: TurnoverProps) {
  // Missing and zero differ: undefined shows an ellipsis, while 0 is a known result and is printed
  // without sign or colour.
  if (amount === undefined) return <span className="text-muted text-title">…</span>;
  return (
    <span className={`text-title ${amount > 0 ? tone : ''}`}>
      {amount > 0 && sign}
      {formatMoney(amount, currency)}
    </span>
  );
}

/**
 * The children sit inside a paragraph, so they must be inline elements such as a span.
 */
function Figure({ label, className, children }: { label: string; className: string; children: ReactNode }) {
  return (
    <div className={`max-w-full ${className}`}>
      <p className="text-muted text-small">{label}</p>
      <p className="wrap-break-word font-semibold">{children}</p>
    </div>
  );
}
