/*
 * Lays out a small form with the basic controls in their variants: text fields, a select, buttons
 * in each look used here, and loaders in several sizes. The three editable fields are controlled,
 * each by its own state, and nothing is submitted. The disabled field has a constant value and an
 * empty handler.
 */
import { useState } from 'react';
import { Button } from '../../src/ui/controls/Button.tsx';
import { FieldLabel } from '../../src/ui/controls/FieldLabel.tsx';
import { InlineLoader, Loader } from '../../src/ui/controls/Loader.tsx';
import { Select } from '../../src/ui/controls/Select.tsx';
import { TextArea } from '../../src/ui/controls/TextArea.tsx';
import { TextInput } from '../../src/ui/controls/TextInput.tsx';

/**
 * Each `htmlFor` repeats the `id` of the control below it; change them together, or the label
 * loses its field.
 */
export function ControlsSection() {
  const [name, setName] = useState('Цемент М500');
  // Has to equal the `value` of one of the options below, as `мешок` does, for the select to have
  // a matching choice.
  const [unit, setUnit] = useState('мешок');
  const [note, setNote] = useState('');
  return (
    <div className="mx-auto flex max-w-lg flex-col gap-4 p-4">
      <h2 className="font-display font-semibold text-heading">Новая позиция</h2>
      <div>
        <FieldLabel htmlFor="name">Название</FieldLabel>
        <TextInput id="name" value={name} onChange={setName} />
      </div>
      <div>
        <FieldLabel htmlFor="unit">Единица</FieldLabel>
        <Select
          id="unit"
          value={unit}
          onChange={setUnit}
          options={[
            { value: 'мешок', label: 'мешок' },
            { value: 'шт', label: 'шт' },
          ]}
        />
      </div>
      <div>
        <FieldLabel htmlFor="note">Описание</FieldLabel>
        <TextArea id="note" value={note} onChange={setNote} />
      </div>
      <TextInput value="Недоступно" onChange={() => {}} disabled aria-label="Недоступное поле" />
      <div className="flex flex-wrap gap-2">
        <Button>Сохранить</Button>
        <Button variant="secondary">Отклонить</Button>
        <Button variant="ghost">Отмена</Button>
        <Button variant="danger">Удалить</Button>
        <Button disabled>Недоступно</Button>
        <Button size="sm" variant="secondary">
          Мелкая
        </Button>
        <Button>
          <InlineLoader />
        </Button>
      </div>
      <div className="flex items-center gap-4">
        <Loader compact />
        <Loader compact size={24} />
      </div>
      <Loader />
    </div>
  );
}
