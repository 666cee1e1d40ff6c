/*
 * Shows four figures of a period as tiles: tasks created, tasks done, income and expense. The
 * money comes from the counted book and the task counts come apart from it, so either can be there
 * before the other. A missing figure keeps its tile and gets a sign in its place. Notes around the
 * tiles tell of a lost network, of totals still to come and of an empty period.
 */
import { formatNumber } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import { formatPeriodLabel } from '../../../reports/period/periodLabels.ts';
import type { CountedBook } from '../money/useMoneyData.ts';
import type { TaskCounts } from './useReportData.ts';

interface PeriodSummaryProps {
  /**
   * The heading and the sums take period and currency from here, not from the filter. While a
   * newly chosen period is being counted, the old sums keep their own label.
   */
  book: CountedBook;
  /** Missing without a network, and until the server has counted. */
  tasks?: TaskCounts;
  isEmpty: boolean;
  isOffline: boolean;
}

export function PeriodSummary({ book, tasks, isEmpty, isOffline }: PeriodSummaryProps) {
  const { totals, currency } = book;
  // Only `undefined`, which comes from `totals` being null, turns into the ellipsis. Zero is a
  // real amount and is formatted, so a test for truthiness would show a finished zero as still
  // loading.
  const money = (amount: number | undefined) => (amount === undefined ? '…' : formatMoney(amount, currency));
  // A tone is either a class or a falsy value that adds none: an income of 500 gives
  // 'text-success', an income of 0 gives `false`. The labels are also the React keys of the tiles,
  // so their translations must differ from each other.
  const tiles = [
    { label: tx('Задач создано'), figure: tasks ? formatNumber(tasks.created) : '—' },
    { label: tx('Из них выполнено'), figure: tasks ? formatNumber(tasks.done) : '—' },
    {
      label: tx('Поступления', { context: 'money' }),
      figure: money(totals?.totalIncome),
      tone: totals && totals.totalIncome > 0 && 'text-success',
    },
    {
      label: tx('Расходы', { context: 'money' }),
      figure: money(totals?.totalExpense),
      tone: totals && totals.totalExpense > 0 && 'text-danger',
    },
  ];
  return (
    <section aria-label={tx('Краткая сводка')}>
      <h2 className="font-semibold">{tx('Главное за период')}</h2>
      <p className="text-muted text-small">{formatPeriodLabel(book.period)}</p>
      {isOffline && (
        <p role="status" className="mt-1 text-small text-warning">
          {tx('Нет интернета. Показана сохранённая сводка операций; данные о задачах временно недоступны.')}
        </p>
      )}
      <dl className="mt-2 flex flex-wrap gap-px overflow-hidden rounded-card border border-border bg-border shadow-card">
        {tiles.map(({ label, figure, tone }) => (
          <div key={label} className="max-w-full grow basis-2/5 bg-card p-3 md:basis-auto">
            <dt className="text-muted text-small">{label}</dt>
            <dd className={`font-bold text-heading tabular-nums tracking-tight wrap-break-word ${tone || ''}`}>
              {figure}
            </dd>
          </div>
        ))}
      </dl>
      {!totals && <p className="mt-2 text-muted text-small">{tx('Итоги появятся, когда загрузятся все операции.')}</p>}
      {isEmpty && (
        <p className="mt-2 text-muted text-small">
          {tx(
            'За этот период записей пока нет. Добавляйте задачи и операции — сводка будет обновляться автоматически.',
          )}
        </p>
      )}
    </section>
  );
}
