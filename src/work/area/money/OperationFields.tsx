/*
 * Draws the inputs of one money operation from a form and book data that the caller holds. Each
 * input hands back only the fields it changes, so the caller must merge them into its form and
 * pass the result down again. The form decides what is shown: a debt hides the type choice, a
 * transfer adds a second account and drops article and counterparty, and with no accounts at all
 * the user is offered to add one. Nothing is validated here.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { useIsBusiness } from '../stock/useIsBusiness.ts';
import { AmountField } from './AmountField.tsx';
import { formatRoubles } from './amounts.ts';
import { FirstAccount } from './FirstAccount.tsx';
import { articlesOf, financeKinds } from './moneyVocabulary.ts';
import { type OperationBooks, type OperationForm, otherAccountId } from './operationForm.ts';

interface OperationFieldsProps {
  form: OperationForm;
  onChange: (fields: Partial<OperationForm>) => void;
  books: OperationBooks;
  onAddAccount: () => void;
}

export function OperationFields(props: OperationFieldsProps) {
  const { form, onChange, books, onAddAccount } = props;
  const { accounts, currency } = books;
  // Undefined without a debtId, and also when the debt has left the books. Then only the balance
  // line goes; the type choice stays hidden, since that depends on form.debtId.
  const debt = books.debts.find(({ id }) => id === form.debtId);
  // A transfer needs two different accounts, so with fewer it stays in the list but can't be
  // picked.
  const types = financeKinds().map((type) => ({
    ...type,
    disabled: type.value === 'transfer' && accounts.length < 2,
  }));
  // Keeps source and target apart within a single change. With a till and a bank, and a transfer
  // from till to bank, choosing the bank as source makes the till the target. Otherwise the target
  // would equal the source, which its own list leaves out.
  const chooseAccount = (accountId: string) =>
    onChange({
      accountId,
      targetId: accountId === form.targetId ? otherAccountId(accounts, accountId) : form.targetId,
    });

  return (
    <>
      {debt && (
        <p className="rounded-control bg-sunken px-3 py-2 text-small wrap-anywhere">
          <b>{debt.name}</b> · {tx('Осталось к выплате: {amount}', { amount: formatRoubles(debt.quantity, currency) })}
        </p>
      )}
      <div className="grid auto-cols-fr grid-flow-col items-end gap-2">
        {!form.debtId && (
          <Field label={tx('Тип операции')}>
            {(id) => (
              <Select id={id} value={form.type} options={types} onChange={(type) => onChange({ type, category: '' })} />
            )}
          </Field>
        )}
        <AmountField
          label={tx('Сумма операции')}
          currency={currency}
          value={form.amount}
          onChange={(amount) => onChange({ amount })}
        />
      </div>
      {accounts.length > 0 ? (
        <AccountSelect
          label={tx(form.type === 'income' ? 'На счёт' : 'Со счёта')}
          value={form.accountId}
          onChange={chooseAccount}
          options={accounts.map(({ id, name, quantity }) => ({
            value: id,
            label: `${name} · ${formatRoubles(quantity, currency)}`,
          }))}
        />
      ) : (
        <FirstAccount onAdd={onAddAccount} />
      )}
      {form.type === 'transfer' && (
        <AccountSelect
          label={tx('На счёт')}
          value={form.targetId}
          onChange={(targetId) => onChange({ targetId })}
          options={accounts
            .filter(({ id }) => id !== form.accountId)
            .map(({ id, name }) => ({ value: id, label: name }))}
        />
      )}
      <CollapsibleSection title={tx('Назначение и комментарий')} defaultOpen={Boolean(form.debtId)}>
        <PurposeFields {...props} />
      </CollapsibleSection>
    </>
  );
}

interface AccountSelectProps {
  label: string;
  value: string;
  onChange: (accountId: string) => void;
  options: { value: string; label: string }[];
}

/**
 * The form may still hold an id that is no longer among the options. The prompt is then shown in
 * its place while the form keeps the old id, which planOperation refuses until another account is
 * chosen.
 */
function AccountSelect({ label, value, onChange, options }: AccountSelectProps) {
  // Disabled, so that it can stand for no choice but can't be chosen again.
  const prompt = { value: '', label: tx('Выберите счёт'), disabled: true };
  // For an account that was deleted meanwhile the browser would show the next one as chosen.
  const shown = options.some((option) => option.value === value) ? value : '';
  return (
    <Field label={label}>
      {(id) => <Select id={id} value={shown} onChange={onChange} options={[prompt, ...options]} />}
    </Field>
  );
}

/**
 * Hiding article and counterparty for a transfer doesn't clear them. A new type empties the
 * category, because each type has its own articles, while a typed counterparty is kept for when
 * the type changes back.
 */
function PurposeFields({ form, onChange }: OperationFieldsProps) {
  const isBusiness = useIsBusiness();
  // A constant keeps its narrowed type inside the callbacks below, where articlesOf takes no
  // transfer. Reading form.type there would lose it.
  const { type } = form;
  return (
    <div className="flex flex-col gap-3">
      {type !== 'transfer' && (
        <>
          <Field label={tx('Статья')}>
            {(id) => (
              <Select
                id={id}
                value={form.category}
                onChange={(category) => onChange({ category })}
                options={[
                  { value: '', label: tx('Без статьи') },
                  ...articlesOf(type, isBusiness).map((value) => ({ value, label: tx(value) })),
                ]}
              />
            )}
          </Field>
          <Field label={tx(type === 'income' ? 'От кого' : 'Кому')}>
            {(id) => (
              <TextInput
                id={id}
                value={form.counterparty}
                onChange={(counterparty) => onChange({ counterparty })}
                placeholder={tx('Имя или организация')}
              />
            )}
          </Field>
        </>
      )}
      <Field label={tx('Комментарий')}>
        {(id) => (
          <TextInput
            id={id}
            value={form.comment}
            onChange={(comment) => onChange({ comment })}
            placeholder={tx('За что платёж')}
          />
        )}
      </Field>
    </div>
  );
}
