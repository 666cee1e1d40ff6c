/*
 * Edits or deletes one money account. The opening values are frozen in `start`, edits go to
 * `form`, and comparing the two decides whether the balance is written at all. Saving and deleting
 * share one `useAction`, so while either runs the other is disabled and the sheet can't be closed.
 * Both close the sheet themselves after their request has succeeded; a failed request leaves it
 * open with what was typed.
 */
import { useState } from 'react';
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import { shownAmount } from '../../../core/money/bookCurrency.ts';
import { parseMoneyText, quantityText } from '../../../core/text/quantityText.ts';
import { toSelectOptions } from '../../../core/text/selectOptions.ts';
import { removeAsset } from '../../../core/warehouse/assets.ts';
import { ASSET_TYPE_LABELS } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { Field } from '../../../ui/controls/Field.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { hapticSuccess, hapticUndo } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { AmountField } from './AmountField.tsx';
import { toRoubles } from './amounts.ts';
import type { MoneyDialogProps } from './moneyDialogProps.ts';
import { updateMoneyItem } from './moneyItems.ts';
import { ACCOUNT_CATEGORIES, accountCategory, kindOfCategory } from './moneyVocabulary.ts';

/** `account` is the row as it was when the dialog opened. A balance set here replaces the stored one without a movement. */
export function MoneyAccountDialog(props: MoneyDialogProps & { account: Asset }) {
  const { open, onClose, workspaceId, account } = props;
  const { currency } = props.book;
  const toast = useToast();
  const { isBusy, busyKeys, run } = useAction();
  // State without a setter: the values stay those of the first render, even if a newer `account`
  // arrives while the dialog is open. The amount is kept as text in the book's currency, the same
  // form in which the field edits it, so `save` can tell an edited balance from an untouched one.
  const [start] = useState({
    name: account.name,
    category: accountCategory(account),
    amount: quantityText(shownAmount(account.quantity, currency)),
  });
  const [form, setForm] = useState(start);
  // Follows the chosen category on each render, so the amount's label changes between debt and
  // balance as soon as another category is picked, and the same kind is then saved.
  const kind = kindOfCategory(form.category, account);
  const canAct = open && !isBusy;
  const close = () => !isBusy && onClose();

  const save = async () => {
    // The NaN handed to the parser is what the check below looks for, so that a sum which can't be
    // used stops the save instead of being stored as a number.
    const [name, amount] = [form.name.trim(), parseMoneyText(form.amount, Number.NaN)];
    if (!name) return toast.error(tx('Название не может быть пустым'));
    if (Number.isNaN(amount)) return toast.error(tx('Укажите корректную сумму'));
    // Compares numbers, not texts, so retyping the same figure is no change. If the field opened
    // with 1500 and still holds 1500, this is `false`, spreading it adds nothing, and the update
    // has no `quantity`: a mere rename carries no balance from the time of opening. With 1700 it
    // becomes `{ quantity: toRoubles(1700, currency) }`.
    const balance = amount !== parseMoneyText(start.amount) && { quantity: toRoubles(amount, currency) };
    await updateMoneyItem(account, { name, kind, category: form.category, ...balance });
    toast.success(tx('Счёт обновлён'));
    hapticSuccess();
    onClose();
  };
  // The key lets the footer tell a save from a deletion: both make the dialog busy, but only this
  // one turns the button's caption into «Сохранение…».
  const submit = () => run(tx('Не удалось сохранить изменения'), save, 'save');

  const remove = () =>
    run(tx('Не удалось удалить счёт'), async () => {
      // Has to succeed before the haptic, the toast and the closing. The toast names the account
      // by its stored name, not by an unsaved edit in the form.
      await removeAsset(workspaceId, account.id);
      hapticUndo();
      toast.success(tx('Счёт «{name}» удалён', { name: account.name }), undefined, undefined, 'delete');
      onClose();
    });

  return (
    <SheetDialog
      open={open}
      onClose={close}
      title={tx('Управление счётом')}
      subtitle={<WorkspaceKindLine workspaceId={workspaceId} />}
      onSubmit={submit}
      canSubmit={canAct}
      footer={
        <AccountButtons
          disabled={!canAct}
          isChanged={form !== start}
          isSaving={busyKeys.has('save')}
          onSave={submit}
          onDelete={remove}
          onClose={close}
        />
      }
    >
      <div className="flex flex-col gap-3">
        <Field label={tx('Название', { context: 'money' })}>
          {(id) => <TextInput id={id} value={form.name} onChange={(name) => setForm({ ...form, name })} />}
        </Field>
        <Field label={tx('Категория счёта')}>
          {(id) => (
            <Select
              id={id}
              value={form.category}
              onChange={(category) => setForm({ ...form, category })}
              options={categoryOptions(start.category)}
            />
          )}
        </Field>
        <AmountField
          signed
          label={tx(kind === 'debt' ? 'Сумма долга' : 'Текущий остаток')}
          currency={currency}
          value={form.amount}
          onChange={(amount) => setForm({ ...form, amount })}
        />
      </div>
    </SheetDialog>
  );
}

/** Templates, imports and the assistant store categories of their own, which a save must not replace unasked. */
function categoryOptions(stored: string) {
  // Called with the category from the opening, not the one now chosen, so an unlisted category
  // stays on offer after another was picked and the user can go back to it. A listed one is not
  // added a second time.
  const isKnown = ACCOUNT_CATEGORIES.some(({ value }) => value === stored);
  const own = isKnown ? [] : toSelectOptions([stored], ASSET_TYPE_LABELS);
  return translateLabels([...own, ...ACCOUNT_CATEGORIES]);
}

interface AccountButtonsProps {
  disabled: boolean;
  /**
   * Found by identity: each edit makes a new form object, so typing a letter and removing it still
   * counts as a change. It decides only how the save button looks; saving is possible either way.
   */
  isChanged: boolean;
  isSaving: boolean;
  onSave: () => void;
  onDelete: () => void;
  onClose: () => void;
}

function AccountButtons({ disabled, isChanged, isSaving, onSave, onDelete, onClose }: AccountButtonsProps) {
  // The question lives in the footer alone. While it is asked, the save and close buttons are
  // gone, and only the second press, on the danger button, calls `onDelete`.
  const [isAsking, setIsAsking] = useState(false);
  // «Отмена» takes the place of the button that asked, so that a double press deletes nothing.
  if (isAsking) {
    return (
      <div className="flex flex-wrap gap-2">
        <Button variant="secondary" className="flex-1" disabled={disabled} onClick={() => setIsAsking(false)}>
          {tx('Отмена')}
        </Button>
        <Button variant="danger" className="flex-1" disabled={disabled} onClick={onDelete}>
          {tx('Точно удалить?')}
        </Button>
      </div>
    );
  }
  return (
    <div className="flex flex-wrap justify-end gap-2">
      <Button variant="dangerText" className="mr-auto -ml-2 px-2" disabled={disabled} onClick={() => setIsAsking(true)}>
        {tx('Удалить счёт')}
      </Button>
      <Button variant="ghost" className="px-2" disabled={disabled} onClick={onClose}>
        {tx('Закрыть')}
      </Button>
      <Button variant={isChanged ? 'primary' : 'secondary'} disabled={disabled} onClick={onSave}>
        {tx(isSaving ? 'Сохранение…' : 'Сохранить')}
      </Button>
    </div>
  );
}
