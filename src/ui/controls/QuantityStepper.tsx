import Minus from 'lucide-react/icons/minus';
import Plus from 'lucide-react/icons/plus';
import { tx } from '../../core/i18n/translate.ts';
import { roundQuantity } from '../../core/text/formatQuantity.ts';
import { parseQuantityText, quantityText } from '../../core/text/quantityText.ts';
import { FIELD_CLASS } from './fieldClasses.ts';
import { IconButton } from './IconButton.tsx';
import { OFFERED_NUMBER } from './offeredNumber.ts';

interface QuantityStepperProps {
  /** The text as typed. */
  value: string;
  unit: string;
  onChange: (text: string) => void;
  disabled?: boolean;
}

/** Also "1,200.5": what the marks mean depends on the language. */
const NUMBER_SO_FAR = /^[\d.,]*$/;

export function QuantityStepper({ value, unit, onChange, disabled = false }: QuantityStepperProps) {
  const step = (change: number) => onChange(quantityText(steppedQuantity(value, change)));
  return (
    <div className="flex items-center gap-1">
      <IconButton label={tx('Меньше')} disabled={disabled} onClick={() => step(-1)} className="border border-border">
        <Minus size={18} aria-hidden />
      </IconButton>
      {/* No number field: a browser set to English drops its comma, and "1,5" becomes 15. */}
      <input
        inputMode="decimal"
        autoComplete="off"
        value={value}
        disabled={disabled}
        {...OFFERED_NUMBER}
        aria-label={tx('Количество, {unit}', { unit: tx(unit) })}
        onChange={({ target }) => {
          const typed = target.value.replace(/\s/g, '');
          if (NUMBER_SO_FAR.test(typed)) onChange(typed);
        }}
        className={`${FIELD_CLASS} h-11 max-w-28 px-2 text-center`}
      />
      <IconButton label={tx('Больше')} disabled={disabled} onClick={() => step(1)} className="border border-border">
        <Plus size={18} aria-hidden />
      </IconButton>
      <span aria-hidden className="ml-1 text-muted text-small">
        {tx(unit)}
      </span>
    </div>
  );
}

/** One more or less than the text says, never below nothing. Steps of 1 leave no traces of binary fractions. */
function steppedQuantity(text: string, change: number): number {
  return Math.max(0, roundQuantity((parseQuantityText(text) || 0) + change));
}
