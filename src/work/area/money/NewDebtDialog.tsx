/*
 * Records a debt to a person, optionally tied to a task. The recipient can be picked from
 * suggestions or typed freely, and the sum is typed in the book's currency and stored in roubles.
 * Checks run on submit, one message at a time, and the sheet closes only after `accrueDebt` has
 * succeeded. The debts already in the book serve both the choices offered and the accrual.
 */
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { parseMoneyText } from '../../../core/text/quantityText.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { hapticSuccess } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { StockSheet } from '../stock/StockSheet.tsx';
import { useIsBusiness } from '../stock/useIsBusiness.ts';
import { AmountField } from './AmountField.tsx';
import { toRoubles } from './amounts.ts';
import type { MoneyDialogProps } from './moneyDialogProps.ts';
import { accrueDebt } from './moneyItems.ts';
import { useDebtChoices } from './useDebtChoices.ts';

/** Records what is owed to a person. No money moves until it is paid. */
export function NewDebtDialog({ book: { currency, debts }, ...sheet }: MoneyDialogProps) {
  const isBusiness = useIsBusiness();
  const toast = useToast();
  const { isBusy, run } = useAction();
  const { recipients, tasks } = useDebtChoices(sheet.workspaceId, debts);
  const [recipient, setRecipient] = useState('');
  const [amountText, setAmountText] = useState('');
  // An empty string means no task; the first of the options below has the same value, so that is
  // what the select shows at first.
  const [taskId, setTaskId] = useState('');

  const accrue = () =>
    run(tx('Не удалось создать начисление'), async () => {
      const [name, amount] = [recipient.trim(), parseMoneyText(amountText)];
      // The name is trimmed first, so a recipient made only of spaces is refused too.
      if (!name) return toast.error(tx('Укажите получателя'));
      // Written as a negation because NaN fails each comparison: `amount <= 0` would let it
      // through. So 0, -5 and NaN all stop here, while 0.5 passes.
      if (!(amount > 0)) return toast.error(tx('Укажите сумму'));
      const task = tasks.find(({ id }) => id === taskId);
      // The link to the task is only its title within this text; no task id is sent. A task called
      // «Ремонт» gives «К выплате · Ремонт». If the chosen task is no longer in the list, the
      // plain text is stored. The text isn't translated, unlike the messages around it.
      const description = task ? `К выплате · ${task.title}` : 'К выплате';
      // Awaited before the toast, the haptic and the closing, so a failure skips all three and
      // what was typed remains for another try.
      await accrueDebt(sheet.workspaceId, debts, { name, description, quantity: toRoubles(amount, currency) });
      toast.success(tx('Начисление «{name}» создано', { name }), undefined, undefined, 'create');
      hapticSuccess();
      sheet.onClose();
    });

  const taskOptions = [
    { value: '', label: tx('Без привязки') },
    ...tasks.map(({ id, title }) => ({ value: id, label: title })),
  ];
  // The submit button isn't held back by empty fields: a missing name or sum is answered by the
  // messages in `accrue`.
  return (
    <StockSheet
      {...sheet}
      title={tx(isBusiness ? 'Новое начисление' : 'Записать долг')}
      submitLabel={tx(isBusy ? 'Создание…' : 'Начислить')}
      canSubmit
      busy={isBusy}
      onSubmit={accrue}
    >
      <p className="text-muted text-small">{tx('Это не приход в кассу. Сумма появится в реестре к выплате.')}</p>
      <Field label={tx('Кому должны')}>
        {(id) => (
          <>
            <TextInput
              id={id}
              list={`${id}-people`}
              value={recipient}
              onChange={setRecipient}
              placeholder={tx(isBusiness ? 'Имя сотрудника' : 'Имя получателя')}
            />
            <datalist id={`${id}-people`}>
              {recipients.map((name) => (
                <option key={name} value={name} />
              ))}
            </datalist>
          </>
        )}
      </Field>
      <AmountField
        signed
        label={tx('Сумма начисления')}
        currency={currency}
        value={amountText}
        onChange={setAmountText}
      />
      <CollapsibleSection title={tx('Связать с делом')}>
        <Field label={tx('Задача')}>
          {(id) => <Select id={id} value={taskId} onChange={setTaskId} options={taskOptions} />}
        </Field>
      </CollapsibleSection>
    </StockSheet>
  );
}
