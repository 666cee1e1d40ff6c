/*
 * A sample cash desk whose buttons change figures held only in component state. `CashDemo` owns
 * the figures and the chosen currency, and passes both down to the cards with a `money` function
 * that converts and formats. Amounts are kept in roubles throughout and converted only when drawn,
 * so switching currency back and forth loses nothing to rounding. Leaving the demo discards the
 * state.
 */
import Wallet from 'lucide-react/icons/wallet';
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { convertCurrency } from '../../core/money/bookCurrency.ts';
import { BOOK_CURRENCIES, type BookCurrency } from '../../core/money/currencies.ts';
import { getExchangeRate } from '../../core/money/exchangeRates.ts';
import { formatMoney } from '../../core/money/formatMoney.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { SURFACE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { type CashFigures, FIRST_FIGURES, receive, spend, transfer } from './cashFigures.ts';
import { DemoHeader } from './DemoHeader.tsx';
import { chipClass } from './demoClasses.ts';
import { DEMO_DEBTS } from './demoContent.ts';

/**
 * DemoFrame turns pointer events off for everything inside it, so each card has to turn them on
 * again for its buttons to work.
 */
const CARD_CLASS = `${SURFACE_CLASS} pointer-events-auto p-3`;
const CAPTION_CLASS = 'text-muted text-small';

/** The one demo that answers: its figures live as long as the tour runs. */
export function CashDemo() {
  const { tx } = useLanguage();
  const [currency, setCurrency] = useState<BookCurrency>('RUB');
  // The buttons pass `receive`, `spend` and `transfer` themselves to the setter. React calls them
  // with the latest figures, so quick taps add up instead of overwriting one another, and each
  // must return new figures without changing the old.
  const [figures, setFigures] = useState(FIRST_FIGURES);
  // Takes roubles, whatever the chosen currency. Passing an amount that is already converted would
  // convert it twice.
  const money = (roubles: number) => formatMoney(convertCurrency(roubles, 'RUB', currency), currency);

  return (
    <section aria-label={tx('Касса · пример')} className="flex flex-col gap-3">
      <DemoHeader icon={<Wallet size={20} />} title={tx('Касса · пример')} />
      <div data-tour="tour-demo-pay-cash" className={CARD_CLASS}>
        <p className={CAPTION_CLASS}>{tx('Касса & Бюджет')}</p>
        <p aria-live="polite" className="font-bold text-figure tabular-nums">
          {money(figures.cash + figures.account)}
        </p>
        <p className="mt-0.5 font-medium text-small text-warning">
          {tx('Долги')}: {money(DEMO_DEBTS)}
        </p>
        <div className="mt-3 grid grid-cols-3 gap-2">
          <Button variant="secondary" size="sm" className="text-success" onClick={() => setFigures(receive)}>
            {tx('+ Доход')}
          </Button>
          <Button variant="secondary" size="sm" className="text-danger" onClick={() => setFigures(spend)}>
            {tx('- Расход')}
          </Button>
          <Button variant="secondary" size="sm" onClick={() => setFigures(transfer)}>
            {tx('Перевод')}
          </Button>
        </div>
      </div>
      <CurrencyCard currency={currency} onChoose={setCurrency} />
      <ResultCard figures={figures} money={money} />
    </section>
  );
}

/**
 * Offers the book currencies as chips and, for all but the rouble, shows what one unit costs in
 * roubles. The choice itself lives in the parent, since the other cards need it too.
 */
function CurrencyCard({ currency, onChoose }: { currency: BookCurrency; onChoose: (code: BookCurrency) => void }) {
  const { tx } = useLanguage();
  // The table is asked for the worth of one rouble in the chosen currency, and the line shows the
  // reverse: 0.0125 gives 1 / 0.0125, shown as 80.00 ₽. A missing or zero rate counts as 1, which
  // avoids dividing by zero.
  const rate = 1 / (getExchangeRate('RUB', currency) || 1);
  return (
    <div data-tour="tour-demo-pay-fx" className={CARD_CLASS}>
      <p className={CAPTION_CLASS}>{tx('Валюта учёта')}</p>
      <div className="no-scrollbar -mx-3 flex gap-1.5 overflow-x-auto px-3 py-[5px]">
        {BOOK_CURRENCIES.map((code) => (
          <button
            key={code}
            type="button"
            aria-pressed={code === currency}
            onClick={() => onChoose(code)}
            className={chipClass(code === currency)}
          >
            {code}
          </button>
        ))}
      </div>
      {currency !== 'RUB' && <p className={CAPTION_CLASS}>{`1 ${currency} ≈ ${rate.toFixed(2)} ₽`}</p>}
    </div>
  );
}

/**
 * Shows income less expense, the two sums behind it and the balances of both accounts. It does no
 * conversion of its own, so `money` has to be the parent's current one.
 */
function ResultCard({ figures, money }: { figures: CashFigures; money: (roubles: number) => string }) {
  const { tx } = useLanguage();
  // The sign is written by hand and the amount is formatted without it: income 500 and expense 800
  // give −300, drawn as a minus before `money(300)`. Zero counts as a gain and gets a plus.
  const result = figures.income - figures.expense;
  return (
    <div data-tour="tour-demo-pay-pnl" className={`${CARD_CLASS} tabular-nums`}>
      <p className={CAPTION_CLASS}>{tx('Финансовый результат (P&L)')}</p>
      <p className={`font-bold text-heading ${result < 0 ? 'text-danger' : 'text-success'}`}>
        {result < 0 ? `−${money(-result)}` : `+${money(result)}`}
      </p>
      <div className="mt-2 grid grid-cols-2 gap-x-3">
        <p className={CAPTION_CLASS}>
          {tx('Поступления', { context: 'money' })}
          <span className="block font-semibold text-body text-success">+{money(figures.income)}</span>
        </p>
        <p className={CAPTION_CLASS}>
          {tx('Расходы', { context: 'money' })}
          <span className="block font-semibold text-body text-danger">−{money(figures.expense)}</span>
        </p>
      </div>
      <dl className="-mx-3 mt-2.5 grid grid-cols-[1fr_auto] gap-y-1 border-border/70 border-t px-3 pt-2.5 text-small">
        <dt className="text-muted">{tx('Основная касса')}</dt>
        <dd className="text-right font-semibold">{money(figures.cash)}</dd>
        <dt className="text-muted">{tx('Расчётный счёт')}</dt>
        <dd className="text-right font-semibold">{money(figures.account)}</dd>
      </dl>
    </div>
  );
}
