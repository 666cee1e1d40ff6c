/*
 * Draws the money blocks, side by side on wide screens: accounts with their balances, the
 * breakdown of expenses, and debts. The figures arrive counted in `book`, and nothing is saved
 * here: a button either passes an operation type and an account id to `onRecord`, or asks for a
 * dialog through `show`. Two separate rights decide which buttons appear, one for changing
 * accounts and debts, the other for recording operations. An account and a debt are edited through
 * the same kind of dialog.
 */
import HandCoins from 'lucide-react/icons/hand-coins';
import Minus from 'lucide-react/icons/minus';
import Pencil from 'lucide-react/icons/pencil';
import Plus from 'lucide-react/icons/plus';
import { tx } from '../../../core/i18n/translate.ts';
import { shownAmount } from '../../../core/money/bookCurrency.ts';
import { Avatar } from '../../../ui/avatar/Avatar.tsx';
import { Button } from '../../../ui/controls/Button.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { useIsBusiness } from '../stock/useIsBusiness.ts';
import { formatRoubles } from './amounts.ts';
import { ExpenseStructure } from './ExpenseStructure.tsx';
import type { MoneyDialog } from './moneyDialogProps.ts';
import { financeKindLabel, type MoneyOperationType } from './moneyVocabulary.ts';
import { PanelBlock } from './PanelBlock.tsx';
import type { CountedBook } from './useMoneyData.ts';

interface AccountsPanelProps {
  /**
   * One book feeds all the blocks, so their lists, totals and currency belong together.
   */
  book: CountedBook;
  /**
   * Brings the buttons that create and edit accounts and debts. Without it, a note below the
   * blocks says who may change them.
   */
  canEdit: boolean;
  /**
   * Brings plus and minus on an account and the payout on a debt. It does not depend on `canEdit`:
   * a person may record operations and still see the note.
   */
  canRecord: boolean;
  /**
   * Called from the rows of accounts. The payout of a debt goes through `show` instead, because
   * its dialog is given the whole debt as a preset.
   */
  onRecord: (type: MoneyOperationType, accountId: string) => void;
  /**
   * The dialog is described by its `kind` and by the account or preset it starts from; the parent
   * receives this description and nothing is opened here.
   */
  show: (dialog: MoneyDialog) => void;
}

/** Accounts, what was spent on what, and debts. */
export function AccountsPanel(props: AccountsPanelProps) {
  // Without totals, or with an empty breakdown, the middle block is left out, and on wide screens
  // the remaining two share the width equally. The length is compared with zero because React
  // would print a bare 0 on the page.
  const { totals, currency } = props.book;
  return (
    <>
      <div className="grid gap-x-8 gap-y-3 xl:auto-cols-fr xl:grid-flow-col">
        <Accounts {...props} />
        {totals && totals.categoryBreakdown.length > 0 && <ExpenseStructure totals={totals} currency={currency} />}
        <Debts {...props} />
      </div>
      {!props.canEdit && (
        <p className="mt-3 text-muted text-small">
          {tx('Счета и начисления меняют те, кому владелец включил редактирование.')}
        </p>
      )}
    </>
  );
}

/**
 * Rows keep the order in which the book lists them. The balance is passed on with its sign, unlike
 * in `Debts`, where words and colour tell the direction.
 */
function Accounts({ book: { accounts, currency }, canEdit, canRecord, onRecord, show }: AccountsPanelProps) {
  // Without the right this is `false`, which React draws as nothing.
  const add = canEdit && <AddButton label={tx('Создать счёт')} onClick={() => show({ kind: 'newAccount' })} />;
  return (
    <PanelBlock title={tx('Кассы и Счета')} aside={add}>
      {accounts.length === 0 && (
        <p className="text-muted text-small">{tx('Добавьте первый счёт, чтобы видеть баланс и движение денег.')}</p>
      )}
      <ul className="divide-y divide-border/70">
        {accounts.map((account) => (
          <li key={account.id} className="flex flex-wrap items-center justify-end py-1.5">
            <div className="min-w-0 flex-1 basis-32">
              <p className="line-clamp-2 wrap-anywhere text-muted text-small">{account.name}</p>
              <p className="font-semibold tabular-nums">{formatRoubles(account.quantity, currency)}</p>
            </div>
            <div className="flex">
              {canRecord && (
                <>
                  <IconButton hint label={financeKindLabel('income')} onClick={() => onRecord('income', account.id)}>
                    <Plus size={18} aria-hidden className="text-success" />
                  </IconButton>
                  <IconButton hint label={financeKindLabel('expense')} onClick={() => onRecord('expense', account.id)}>
                    <Minus size={18} aria-hidden className="text-danger" />
                  </IconButton>
                </>
              )}
              {canEdit && (
                <IconButton
                  hint
                  label={tx('Редактировать или удалить счёт')}
                  onClick={() => show({ kind: 'account', account })}
                >
                  <Pencil size={16} aria-hidden />
                </IconButton>
              )}
            </div>
          </li>
        ))}
      </ul>
    </PanelBlock>
  );
}

/**
 * The sign of a debt tells its direction. A quantity of 500 is still to be paid and offers the
 * payout button; -500 is an overpayment, shown as 500 in the danger colour with its own label and
 * without that button.
 */
function Debts({ book: { debts, currency }, canEdit, canRecord, show }: AccountsPanelProps) {
  // Changes wording alone: the title of the block and the label of a debt still to be paid.
  // Amounts, order and buttons are the same either way.
  const isBusiness = useIsBusiness();
  // Less than a cent, as a payment in another currency may leave it, is owed to nobody.
  const listed = debts.filter(({ quantity }) => shownAmount(quantity, currency) !== 0);
  // The message that everything is settled looks at `listed`, so it also appears when the book
  // holds nothing but remainders that round to zero. `sort` reorders its array in place, which is
  // harmless to the book because `filter` has made a new one. Debts of 300, -200 and 1000 come out
  // as 1000, 300, -200: the largest first, overpayments last.
  return (
    <PanelBlock
      title={tx(isBusiness ? 'Выплаты команде' : 'Долги и возвраты')}
      aside={canEdit && <AddButton label={tx('Начислить долг')} onClick={() => show({ kind: 'newDebt' })} />}
    >
      <p className="text-muted text-small">{tx('Кому и сколько нужно вернуть или выплатить')}</p>
      {listed.length === 0 && <p className="mt-2 text-small">{tx('Все обязательства закрыты.')}</p>}
      <ul className="divide-y divide-border/70">
        {listed
          .sort((a, b) => b.quantity - a.quantity)
          .map((debt) => (
            <li key={debt.id} className="flex items-center gap-2 py-1.5">
              <Avatar name={debt.name} size={36} />
              <div className="min-w-0 flex-1">
                <p className="line-clamp-2 wrap-anywhere font-semibold">{debt.name}</p>
                <p className="flex flex-wrap items-baseline justify-between gap-x-2">
                  <span className="text-caption text-muted">
                    {tx(debt.quantity < 0 ? 'Переплачено' : isBusiness ? 'Оплата работы' : 'К возврату')}
                  </span>
                  <span
                    className={`whitespace-nowrap font-semibold tabular-nums ${debt.quantity < 0 ? 'text-danger' : 'text-warning'}`}
                  >
                    {formatRoubles(Math.abs(debt.quantity), currency)}
                  </span>
                </p>
              </div>
              <div className="flex">
                {canRecord && debt.quantity > 0 && (
                  <IconButton
                    hint
                    label={tx('Выплатить')}
                    onClick={() => show({ kind: 'operation', preset: { type: 'expense', debt } })}
                  >
                    <HandCoins size={18} aria-hidden className="text-accent-text" />
                  </IconButton>
                )}
                {canEdit && (
                  <IconButton
                    hint
                    label={tx('Редактировать или удалить долг')}
                    onClick={() => show({ kind: 'account', account: debt })}
                  >
                    <Pencil size={16} aria-hidden />
                  </IconButton>
                )}
              </div>
            </li>
          ))}
      </ul>
    </PanelBlock>
  );
}

/**
 * The icon is hidden from screen readers, so the label is also the button's accessible name.
 */
function AddButton({ label, onClick }: { label: string; onClick: () => void }) {
  return (
    <Button size="sm" variant="ghost" className="px-2 text-accent-text" onClick={onClick}>
      <Plus size={16} aria-hidden />
      {label}
    </Button>
  );
}
