/*
 * A text field for an amount, which keeps the raw text and leaves turning it into a number to its
 * user.
 */
import { currencySymbol } from '../../../core/money/formatMoney.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';

interface AmountFieldProps {
  label: string;
  value: string;
  onChange: (text: string) => void;
  currency: string;
  /** A minus may be typed. */
  signed?: boolean;
}

export function AmountField({ label, value, onChange, currency, signed = false }: AmountFieldProps) {
  // Filters typed and pasted text alike: "-12a,5" becomes "12,5", or "-12,5" when `signed`. Only
  // characters are checked, so "1,,2" passes.
  return (
    <Field label={`${label} · ${currencySymbol(currency)}`}>
      {(id) => (
        <TextInput
          id={id}
          inputMode="decimal"
          placeholder="0"
          value={value}
          onChange={(text) => onChange(text.replace(signed ? /[^\d\s.,-]/g : /[^\d\s.,]/g, ''))}
        />
      )}
    </Field>
  );
}
