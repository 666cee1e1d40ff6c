/*
 * Draws two text areas for the place and the client of a task. It keeps no text of its own: the
 * values come in as props, and what is typed goes out through `onChange`.
 */
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import type { TaskForm } from './taskForm.ts';

interface PlaceFieldsProps {
  object: string;
  client: string;
  /**
   * Each call carries only the field that was typed in, such as `{ objectContext }` without
   * `clientContext`. The receiver must merge it into its form, since replacing the form would lose
   * the rest.
   */
  onChange: (fields: Partial<Pick<TaskForm, 'objectContext' | 'clientContext'>>) => void;
}

export function PlaceFields({ object, client, onChange }: PlaceFieldsProps) {
  const { tx } = useLanguage();
  return (
    <div className="flex flex-col gap-3">
      <Field label={tx('Объект/адрес')}>
        {(id) => (
          <TextArea
            id={id}
            rows={2}
            placeholder={tx('Например: Лесная 12, секция А')}
            value={object}
            onChange={(objectContext) => onChange({ objectContext })}
          />
        )}
      </Field>
      <Field label={tx('Клиент/контакт')}>
        {(id) => (
          <TextArea
            id={id}
            rows={2}
            placeholder={tx('Например: Ирина, +7 900 000-00-00')}
            value={client}
            onChange={(clientContext) => onChange({ clientContext })}
          />
        )}
      </Field>
    </div>
  );
}
