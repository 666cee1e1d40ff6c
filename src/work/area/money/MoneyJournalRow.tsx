/*
 * Draws one operation of the journal and the captions above the list. Both use the same grid
 * columns, so from the `md` width on they line up, while a phone gets stacked lines from the same
 * markup. The kind of the operation leads the row: it picks sign and colour, and decides whether
 * the heading is a route or an article.
 */
import { tx } from '../../../core/i18n/translate.ts';
import type { BookCurrency } from '../../../core/money/currencies.ts';
import { ledgerArticleLabel, ledgerEventKind } from '../../../core/money/ledger.ts';
import { parseMoneyNote } from '../../../core/money/moneyNote.ts';
import { moneyComment } from '../../../core/money/moneyNoteText.ts';
import { describeUnsent } from '../../../core/offline/refusals.ts';
import { moscowClock } from '../../../core/time/dueDates.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { formatEventTime } from '../../../reports/period/periodLabels.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { formatRoubles } from './amounts.ts';
import { financeKindLabel } from './moneyVocabulary.ts';

/**
 * In order: date, kind, account, amount, article. `JournalColumns` fills them in this order, but
 * the rows place their cells by `md:col-start-*`, so moving a column means changing the template,
 * the captions and those numbers together.
 */
const COLUMNS_CLASS = 'md:grid-cols-[9rem_5rem_minmax(0,1fr)_clamp(10rem,15vw,13rem)_minmax(0,2fr)] md:gap-x-4';

/**
 * Indexed by the result of `ledgerEventKind`, so a new kind needs an entry here, or the row fails
 * when it takes `sign` and `tone` apart.
 */
const AMOUNT_LOOKS = {
  income: { sign: '+', tone: 'text-success' },
  expense: { sign: '−', tone: 'text-danger' },
  transfer: { sign: '', tone: 'text-muted' },
};

/** The captions above the rows of a wide window. */
export function JournalColumns() {
  return (
    <div
      aria-hidden
      className={`hidden border-transparent border-x px-3 pb-1.5 text-muted text-small md:grid ${COLUMNS_CLASS}`}
    >
      <span>{tx('Дата')}</span>
      <span>{tx('Тип')}</span>
      <span>{tx('Счёт')}</span>
      <span className="text-right">{tx('Сумма')}</span>
      <span>{tx('Статья')}</span>
    </div>
  );
}

interface MoneyJournalRowProps {
  event: InventoryEvent;
  currency: BookCurrency;
  /** What the server has against an operation that waits on this device. */
  refusal?: string;
  /** The operation waits on this device, and its author may take it back. */
  onDelete?: () => void;
}

/** On a phone: article and amount, then what it was for, then time, kind and account. */
export function MoneyJournalRow({ event, currency, refusal = '', onDelete }: MoneyJournalRowProps) {
  const kind = ledgerEventKind(event);
  // The sign comes from the kind, not from the stored number, which is shown by its absolute
  // value. An expense with a change of -500 thus reads −500, without a doubled minus, and a
  // transfer shows no sign.
  const { sign, tone } = AMOUNT_LOOKS[kind];
  const { category, counterparty } = parseMoneyNote(event.note);
  // Blank places are dropped before joining: «Касса» and «Банк» give «Касса → Банк», while a
  // transfer with only a target gives «Банк» without an arrow. With neither, the heading falls
  // back to «Перевод».
  const route = [event.source_location, event.target_location].filter((place) => place?.trim()).join(' → ');
  const article = kind === 'transfer' ? route || tx('Перевод') : tx(ledgerArticleLabel(event, category));
  // Empty parts are left out, so no separator stands alone, and an empty result removes the whole
  // line.
  const purpose = [moneyComment(event), counterparty].filter(Boolean).join(' · ');

  // The markup follows the phone's reading order. On a wide window `contents` dissolves the
  // wrappers, so their children become cells of this grid and the column and row classes put them
  // under their captions.
  return (
    <article className={`grid grid-cols-[auto_auto_minmax(0,1fr)] items-baseline px-3 py-2 ${COLUMNS_CLASS}`}>
      <div className="col-span-full flex items-baseline justify-between gap-3 md:contents">
        <h3 className="min-w-0 font-semibold wrap-anywhere md:col-start-5 md:row-start-1">{article}</h3>
        <p className={`whitespace-nowrap text-right font-semibold tabular-nums md:col-start-4 md:row-start-1 ${tone}`}>
          {sign}
          {formatRoubles(Math.abs(event.quantity_change), currency)}
        </p>
      </div>
      {purpose && <p className="col-span-full text-muted text-small wrap-anywhere md:col-start-5">{purpose}</p>}
      <div className="contents text-caption text-muted md:text-small md:*:row-start-1">
        <time dateTime={event.created_at} className="mt-0.5 max-md:whitespace-nowrap md:col-start-1">
          {formatEventTime(event.created_at) + moscowClock(event.created_at)}
        </time>
        <p className="max-md:before:mx-1 max-md:before:content-['·'] md:col-start-2">{financeKindLabel(kind)}</p>
        <p className="line-clamp-2 wrap-anywhere max-md:pl-3 max-md:text-right md:col-start-3 md:row-end-3">
          {event.asset_name || counterparty || '—'}
        </p>
      </div>
      {onDelete && (
        <div className="col-span-full mt-1 flex items-center justify-between gap-3 text-small text-warning">
          {describeUnsent(refusal)}
          <Button size="sm" variant="dangerText" className="-mr-3.5" onClick={onDelete}>
            {tx('Удалить')}
          </Button>
        </div>
      )}
    </article>
  );
}
