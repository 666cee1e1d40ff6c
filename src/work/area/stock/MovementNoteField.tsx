/*
 * Draws the text area for a movement's note; the caller supplies the label and keeps the text, and
 * each edit comes back as a change of the note alone.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import type { MovementForm } from './movementForm.ts';

interface MovementNoteFieldProps {
  label: string;
  form: MovementForm;
  onChange: (fields: Partial<MovementForm>) => void;
}

export function MovementNoteField({ label, form, onChange }: MovementNoteFieldProps) {
  return (
    <Field label={label}>
      {(id) => (
        <TextArea
          id={id}
          rows={2}
          value={form.note}
          onChange={(note) => onChange({ note })}
          placeholder={tx('Причина движения или номер накладной…')}
        />
      )}
    </Field>
  );
}
