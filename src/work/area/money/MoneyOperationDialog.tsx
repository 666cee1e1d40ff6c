/*
 * Takes the fields of a money operation, has them checked and books them once. Each submit first
 * asks `booking` whether an earlier attempt went through after all; only if not is the form
 * planned and booked. Both ways end in `finish`, which reports what was booked and closes the
 * sheet if the form is still the same. An account can be added on the way without losing what was
 * typed.
 */
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { hapticSuccess } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { StockSheet } from '../stock/StockSheet.tsx';
import { useIsBusiness } from '../stock/useIsBusiness.ts';
import type { MoneyDialogProps } from './moneyDialogProps.ts';
import { NewMoneyAccountDialog } from './NewMoneyAccountDialog.tsx';
import { OperationFields } from './OperationFields.tsx';
import { createOperationBooking } from './operationBooking.ts';
import { newOperationForm, type OperationPreset, type PlannedOperation, planOperation } from './operationForm.ts';

/** Records an income, an expense, a transfer or the payment of a debt. Created anew for each opening. */
export function MoneyOperationDialog({ book, preset, ...sheet }: MoneyDialogProps & { preset: OperationPreset }) {
  const isBusiness = useIsBusiness();
  const toast = useToast();
  const { isBusy, run } = useAction();
  // The initialiser runs only on the first render, so a later change of the preset or of the
  // accounts doesn't overwrite what the user is typing.
  const [form, setForm] = useState(() => newOperationForm(preset, book.accounts, isBusiness));
  const [isAddingAccount, setIsAddingAccount] = useState(false);
  // Held in state so that all submits of this dialog share one booking. One made anew on each
  // render would know nothing of the attempt before, and `findBooked` would have nothing to find.
  const [booking] = useState(() => createOperationBooking(sheet.workspaceId));

  // Each edit makes a new form object, so the comparison by identity below notices any change
  // since the booked attempt.
  const finish = (booked: PlannedOperation) => {
    toast.success(bookedText(booked), undefined, undefined, booked.form.type === 'transfer' ? 'complete' : undefined);
    hapticSuccess();
    // What was typed after a lost answer is another operation: whether it is still wanted is for the user to say.
    if (booked.form === form) sheet.onClose();
  };

  const submit = () =>
    run(tx('Не удалось сохранить операцию'), async () => {
      // Must come before planning: if the answer to the last attempt was lost, booking straight
      // away could record the same operation twice. When one is found, this press only reports it
      // and books nothing new.
      const earlier = await booking.findBooked();
      if (earlier) return finish(earlier);
      const operation = planOperation(form, book);
      // A form that can't be booked comes back as a fault to show. Nothing has been sent by then,
      // and the sheet stays open.
      if ('fault' in operation) return toast.error(operation.fault);
      finish(await booking.book(operation));
    });

  const action = preset.debt ? 'Выплатить' : 'Провести операцию';
  return (
    <>
      <StockSheet
        {...sheet}
        title={tx(preset.debt ? 'Выплатить долг' : 'Финансовая операция')}
        submitLabel={tx(isBusy ? 'Проведение…' : action)}
        canSubmit={form.accountId !== '' && form.amount !== ''}
        busy={isBusy}
        onSubmit={submit}
      >
        <OperationFields
          form={form}
          onChange={(fields) => setForm({ ...form, ...fields })}
          books={book}
          onAddAccount={() => setIsAddingAccount(true)}
        />
      </StockSheet>
      <NewMoneyAccountDialog
        open={sheet.open && isAddingAccount}
        onClose={() => setIsAddingAccount(false)}
        workspaceId={sheet.workspaceId}
        book={book}
        onCreated={(accountId) => setForm({ ...form, accountId })}
      />
    </>
  );
}

/**
 * Takes sum and currency from the booked operation, not from the form on the screen, which may
 * have been edited since. An expense with a `debtId` is the payment of a debt and gets its own
 * wording.
 */
function bookedText({ form, currency, ...operation }: PlannedOperation): string {
  const amount = formatMoney(operation.amount, currency);
  if (form.type === 'transfer') return tx('Перевод {amount} выполнен', { amount });
  if (form.type === 'income') return tx('Доход {amount} зачислен', { amount });
  return tx(form.debtId ? 'Выплата {amount} списана с кассы и с долга' : 'Расход {amount} списан', { amount });
}
