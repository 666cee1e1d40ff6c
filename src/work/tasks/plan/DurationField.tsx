/*
 * Shows the task's length in hours as a text field, with a note on how the calendar uses it. The
 * text goes to the parent exactly as typed, and nothing here parses or checks it, so it may be
 * empty or not a number.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';

interface DurationFieldProps {
  /** As typed; a decimal comma is allowed. */
  hours: string;
  onChange: (text: string) => void;
}

export function DurationField({ hours, onChange }: DurationFieldProps) {
  return (
    <Field label={tx('Длительность, часы')}>
      {(id) => (
        <>
          <TextInput id={id} inputMode="decimal" placeholder="0.5" value={hours} onChange={onChange} />
          <p className="mt-1.5 text-muted text-small">
            {tx('Для календаря срок означает начало, длительность — занятое время. Время московское.')}
          </p>
        </>
      )}
    </Field>
  );
}
