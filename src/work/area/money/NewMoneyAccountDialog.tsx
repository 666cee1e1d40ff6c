/*
 * Creates a money account with a name, a type and an opening balance. The balance is typed in the
 * book's currency and converted to roubles before it is stored. It opens either on its own or
 * above the operation dialog, which uses `onCreated` to select the new account. A failed creation
 * leaves the sheet open with its fields as they were.
 */
import { useState } from 'react';
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import { parseMoneyText } from '../../../core/text/quantityText.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { hapticSuccess } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { StockSheet } from '../stock/StockSheet.tsx';
import { useIsBusiness } from '../stock/useIsBusiness.ts';
import { AmountField } from './AmountField.tsx';
import { toRoubles } from './amounts.ts';
import type { MoneyDialogProps } from './moneyDialogProps.ts';
import { createMoneyItem } from './moneyItems.ts';
import { accountKinds } from './moneyVocabulary.ts';

interface NewMoneyAccountDialogProps extends MoneyDialogProps {
  /**
   * Called with the new id after the account is stored and before the sheet closes. Left out when
   * no caller waits for the account.
   */
  onCreated?: (accountId: string) => void;
}

export function NewMoneyAccountDialog({ book: { currency }, onCreated, ...sheet }: NewMoneyAccountDialogProps) {
  const isBusiness = useIsBusiness();
  const toast = useToast();
  const { isBusy, run } = useAction();
  const [typedName, setTypedName] = useState('');
  // The value that is stored with the account, so it isn't passed through `tx`; only what the
  // select shows is translated.
  const [category, setCategory] = useState('Банк');
  // Starts at zero, so an account can be created without touching the balance.
  const [balance, setBalance] = useState('0');
  // One trimmed name serves both the submit button and the stored account. A name made only of
  // spaces keeps the button disabled, which is why `create` has no check of its own.
  const name = typedName.trim();

  const create = () =>
    run(tx('Не удалось создать счёт'), async () => {
      const amount = parseMoneyText(balance);
      // Only an unreadable sum is refused. Zero and negative balances pass, unlike in
      // `NewDebtDialog`, where the sum must be above zero.
      if (Number.isNaN(amount)) return toast.error(tx('Укажите корректную сумму'));
      const quantity = toRoubles(amount, currency);
      // The kind is fixed to `account` whatever type was chosen; the type is kept in `category`.
      // The id returned here is what `onCreated` hands on, so the request has to finish first.
      const id = await createMoneyItem(sheet.workspaceId, {
        ...{ name, kind: 'account', category, quantity },
        description: 'Финансовый счёт',
      });
      toast.success(tx('Счёт «{name}» создан', { name }), undefined, undefined, 'create');
      hapticSuccess();
      onCreated?.(id);
      sheet.onClose();
    });

  return (
    <StockSheet
      {...sheet}
      title={tx('Новый счёт')}
      submitLabel={tx(isBusy ? 'Создание…' : 'Создать счёт')}
      canSubmit={name !== ''}
      busy={isBusy}
      onSubmit={create}
    >
      <Field label={tx('Название счёта')}>
        {(id) => (
          <TextInput
            id={id}
            value={typedName}
            onChange={setTypedName}
            placeholder={tx(isBusiness ? 'Например: Основная касса' : 'Например: Карта, наличные')}
          />
        )}
      </Field>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(8.5rem,1fr))] items-end gap-x-2 gap-y-3">
        <Field label={tx('Тип счёта')}>
          {(id) => (
            <Select
              id={id}
              value={category}
              onChange={setCategory}
              options={translateLabels(accountKinds(isBusiness))}
            />
          )}
        </Field>
        <AmountField signed label={tx('Текущий остаток')} currency={currency} value={balance} onChange={setBalance} />
      </div>
    </StockSheet>
  );
}
