/*
 * Shows a stock, cash or debt movement from a reply, together with what is known of its record
 * now. The card text gives the id, the record is read by that id, and the warehouse assets supply
 * the rest of the view. The text, the row and the assets are merged into one description, from
 * which the card is drawn. When the balance in that description changes, the record is read again.
 */
import ArrowUpRight from 'lucide-react/icons/arrow-up-right';
import { useEffect, useMemo, useRef } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { describeUnsent } from '../../../core/offline/refusals.ts';
import { isLocalRecordId, parseOpenLink } from '../../../core/records/cardText.ts';
import { eventTypeLabel, inventoryEventStyle } from '../../../core/warehouse/stockVocabulary.ts';
import { useWarehouse } from '../../../core/warehouse/useWarehouse.ts';
import { CARD_TONES } from '../../../ui/cards/cardTones.ts';
import { describeOperation } from './describeOperation.ts';
import { readMovement } from './movementRecord.ts';
import { ResultCard } from './ResultCard.tsx';
import { useCardRecord } from './useCardRecord.ts';

/**
 * Wording for each book, looked up by the book of the described operation. There is no entry for a
 * failed state, because its text is the same for the three books and is chosen separately.
 */
const BOOK_TEXTS = {
  stock: {
    balance: 'На складе:',
    unlinked: 'Позиция запрашивает добавление в раздел склада',
    pending: 'Запись в склад...',
    done: 'Проведено Dudedu в склад',
  },
  cash: {
    balance: 'На счёте:',
    unlinked: 'Счёт ещё не привязан к карточке',
    pending: 'Запись в кассу...',
    done: 'Проведено в кассу',
  },
  debt: {
    balance: 'Долг:',
    unlinked: 'Долг ещё не привязан к карточке',
    pending: 'Запись в долги...',
    done: 'Проведено в долги',
  },
};

/** A movement of stock or money, with the balance that it left. */
export function OperationCard({ text, workspaceId }: { text: string; workspaceId?: string }) {
  const { tx } = useLanguage();
  // A text without an open link gives a null id, which goes to the record hook as it is.
  const id = parseOpenLink(text)?.id ?? null;
  // The row has three cases: undefined means not known yet, null means there is no such record,
  // and otherwise it is the record. The state below depends on the difference.
  const { row, isQueued, refusal, reload } = useCardRecord(id, readMovement, workspaceId);
  // The record's own workspace wins over the one passed in, which serves until the row is there.
  const { assets, isLoading } = useWarehouse(row?.workspace_id ?? workspaceId);
  // The description is worked out again only when the card text, the row or the assets change.
  const view = useMemo(() => describeOperation(text, row, assets), [text, row, assets]);
  useOnChange(view.balance, reload);

  const texts = BOOK_TEXTS[view.book];
  // The colour follows the kind of movement, but a failed operation shows its amount muted and
  // struck through instead.
  const tone = CARD_TONES[inventoryEventStyle(view.type).chip];
  // The order of the tests matters. A record that exists only on the device, or is still queued,
  // counts as pending even if its row is null. Only a strict null then means failed: an undefined
  // row falls through to done, so a card does not flash as cancelled while it loads.
  const state = isLocalRecordId(id) || isQueued ? 'pending' : row === null ? 'failed' : 'done';
  // The failed case must be taken out first, since the texts hold only pending and done.
  const foot = state === 'failed' ? tx('Операция отменена') : tx(texts[state]);
  // A refusal replaces the words at the foot but leaves the sign of the state as it is. The hint
  // that the item is not linked waits until the warehouse has loaded, as a missing balance means
  // nothing before that, and the line keeps its height meanwhile.
  return (
    <ResultCard state={state} foot={refusal ? describeUnsent(refusal) : foot} time={row?.created_at}>
      <p className="flex items-baseline justify-between gap-3 font-semibold text-body">
        {view.item || tx('Позиция без названия')}
        <span className={`shrink-0 text-title ${state === 'failed' ? 'text-muted line-through' : tone.text}`}>
          {view.amount}
        </span>
      </p>
      <p className="flex items-baseline gap-2 text-muted">
        <span
          className={`flex shrink-0 items-center gap-1 self-start rounded-chip px-2 py-0.5 font-semibold ${tone.chip}`}
        >
          {view.type === 'issued' ? (
            <ArrowUpRight size={14} aria-hidden />
          ) : (
            <span className="size-1.5 rounded-full bg-current" />
          )}
          {eventTypeLabel(view.type)}
        </span>
        {view.route && <span className="self-center">· {view.route}</span>}
      </p>
      <p className="flex min-h-[1lh] flex-wrap justify-between gap-x-3 text-muted">
        {view.balance ? (
          <span>
            {tx(texts.balance)} <b className="font-semibold text-text">{view.balance}</b>
          </span>
        ) : (
          !isLoading && tx(texts.unlinked)
        )}
        {view.lowMark && (
          <b className="font-semibold text-warning">
            {tx('Меньше нормы')} ({view.lowMark})
          </b>
        )}
      </p>
      {view.note && <p className="text-muted italic">«{view.note}»</p>}
    </ResultCard>
  );
}

/** The item's balance moves when its movement is corrected or undone. */
function useOnChange(balance: string, reload: () => unknown): void {
  // Starting from the current balance makes the first run find no difference, so mounting causes
  // no extra read.
  const seen = useRef(balance);
  useEffect(() => {
    // An empty earlier value does not count, so the first balance to arrive is not taken for a
    // change. Going from '' to '10' does nothing, while '10' to '8' reloads the record.
    if (seen.current && seen.current !== balance) reload();
    // Must come after the comparison, or the two values would always be equal and nothing would
    // reload.
    seen.current = balance;
  }, [balance, reload]);
}
