import { useId } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { FieldLabel } from '../../../ui/controls/FieldLabel.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';

interface DurationFieldProps {
  /** As typed; a decimal comma is allowed. */
  hours: string;
  onChange: (text: string) => void;
  disabled: boolean;
}

export function DurationField({ hours, onChange, disabled }: DurationFieldProps) {
  const id = useId();
  return (
    <div>
      <FieldLabel htmlFor={id}>{tx('Длительность, часы')}</FieldLabel>
      <TextInput id={id} inputMode="decimal" placeholder="0.5" value={hours} onChange={onChange} disabled={disabled} />
      <p className="mt-1.5 text-muted text-small">
        {tx('Для календаря срок означает начало, длительность — занятое время. Время московское.')}
      </p>
    </div>
  );
}
