import { useId } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { FieldLabel } from '../../../ui/controls/FieldLabel.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import type { TaskForm } from './taskForm.ts';

interface PlaceFieldsProps {
  object: string;
  client: string;
  onChange: (fields: Partial<Pick<TaskForm, 'objectContext' | 'clientContext'>>) => void;
}

export function PlaceFields({ object, client, onChange }: PlaceFieldsProps) {
  const id = useId();
  return (
    <div className="flex flex-col gap-3">
      <div>
        <FieldLabel htmlFor={`${id}-object`}>{tx('Объект/адрес')}</FieldLabel>
        <TextArea
          id={`${id}-object`}
          rows={2}
          placeholder="Например: Лесная 12, секция А"
          value={object}
          onChange={(objectContext) => onChange({ objectContext })}
        />
      </div>
      <div>
        <FieldLabel htmlFor={`${id}-client`}>{tx('Клиент/контакт')}</FieldLabel>
        <TextArea
          id={`${id}-client`}
          rows={2}
          placeholder="Например: Ирина, +7 900 000-00-00"
          value={client}
          onChange={(clientContext) => onChange({ clientContext })}
        />
      </div>
    </div>
  );
}
