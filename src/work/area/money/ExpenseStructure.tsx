/*
 * Draws expenses by category as a coloured bar with a list beneath it. Width, colour and formatted
 * amount are worked out once per category, so a stripe and its list row match.
 */
import { tx } from '../../../core/i18n/translate.ts';
import type { BookCurrency } from '../../../core/money/currencies.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import type { MoneyTotals } from '../../../core/money/moneyTotals.ts';
import { PanelBlock } from './PanelBlock.tsx';

/**
 * Colours repeat after the last one: the sixth category gets the first colour again.
 */
const EXPENSE_BAR_TONES = ['bg-danger', 'bg-warning', 'bg-accent', 'bg-muted', 'bg-faint'];
/**
 * Keeps a tiny share visible: 0.5 percent is drawn as 3%. The widths may then exceed 100%
 * together, and the flex row shrinks them to fit.
 */
const NARROWEST_PERCENT = 3;

interface ExpenseStructureProps {
  totals: MoneyTotals;
  currency: BookCurrency;
}

export function ExpenseStructure({ totals: { categoryBreakdown, totalExpense }, currency }: ExpenseStructureProps) {
  const shares = categoryBreakdown.map(({ name, amount, percent }, index) => ({
    name,
    amount: formatMoney(amount, currency),
    width: `${Math.max(percent, NARROWEST_PERCENT)}%`,
    tone: EXPENSE_BAR_TONES[index % EXPENSE_BAR_TONES.length],
  }));
  // Category names serve as keys in both lists, so they must be unique. The bar is hidden from
  // screen readers, as the list gives the same amounts in text.
  return (
    <PanelBlock
      title={tx('Структура расходов')}
      aside={<p className="font-semibold text-small tabular-nums">−{formatMoney(totalExpense, currency)}</p>}
    >
      <div aria-hidden className="flex h-2 gap-0.5 overflow-hidden rounded-full">
        {shares.map(({ name, amount, width, tone }) => (
          <span key={name} title={`${tx(name)}: ${amount}`} className={`${tone} opacity-80`} style={{ width }} />
        ))}
      </div>
      <ul className="mt-2 text-small">
        {shares.map(({ name, amount, tone }) => (
          <li key={name} className="flex items-center gap-2 py-1">
            <span aria-hidden className={`size-2 shrink-0 rounded-full ${tone}`} />
            <span className="min-w-0 flex-1 truncate">{tx(name)}</span>
            <span className="whitespace-nowrap text-muted tabular-nums">−{amount}</span>
          </li>
        ))}
      </ul>
    </PanelBlock>
  );
}
