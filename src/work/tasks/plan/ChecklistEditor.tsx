import Plus from 'lucide-react/icons/plus';
import X from 'lucide-react/icons/x';
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import type { ChecklistItem } from '../../../core/tasks/taskTypes.ts';
import { CheckRow } from '../../../ui/controls/CheckRow.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { isImeComposing } from '../../../ui/controls/typingProfiles.ts';

interface ChecklistEditorProps {
  items: readonly ChecklistItem[];
  onChange: (items: ChecklistItem[]) => void;
  onToggle?: (item: ChecklistItem, done: boolean) => void;
  disabled: boolean;
}

const ITEMS_MAX = 100;
const TEXT_MAX = 500;

export function ChecklistEditor({ items, onChange, onToggle, disabled }: ChecklistEditorProps) {
  const tick = (item: ChecklistItem, done: boolean) =>
    onToggle ? onToggle(item, done) : onChange(items.map((other) => (other === item ? { ...item, done } : other)));

  return (
    <section>
      <h3 className="font-semibold">
        {tx('Шаги задачи')}{' '}
        <span className="font-normal text-muted">
          {items.filter(({ done }) => done).length}/{items.length}
        </span>
      </h3>
      <ul>
        {items.map((item) => (
          <li key={item.id} className="flex items-center">
            <CheckRow
              checked={item.done}
              disabled={disabled && !onToggle}
              onChange={(done) => tick(item, done)}
              className="flex-1"
            >
              <span className={item.done ? 'text-muted line-through' : ''}>{item.text}</span>
            </CheckRow>
            {!disabled && (
              <IconButton
                label={tx('Удалить пункт: {text}', { text: item.text })}
                onClick={() => onChange(items.filter((other) => other !== item))}
              >
                <X size={18} aria-hidden />
              </IconButton>
            )}
          </li>
        ))}
      </ul>
      {!disabled && (
        <NewItem
          isFull={items.length >= ITEMS_MAX}
          onAdd={(text) => onChange([...items, { id: newUuid(), text, done: false }])}
        />
      )}
    </section>
  );
}

function NewItem({ isFull, onAdd }: { isFull: boolean; onAdd: (text: string) => void }) {
  const [text, setText] = useState('');
  const add = () => {
    if (isFull || !text.trim()) return;
    onAdd(text.trim());
    setText('');
  };
  return (
    <div className="mt-1 flex items-center gap-1">
      <TextInput
        aria-label={tx('Новый пункт')}
        placeholder={tx('Например: согласовать время')}
        value={text}
        onChange={setText}
        maxLength={TEXT_MAX}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || isImeComposing(event)) return;
          event.preventDefault();
          add();
        }}
      />
      <IconButton label={tx('Добавить пункт')} disabled={isFull} onClick={add} className="text-accent-text">
        <Plus size={20} aria-hidden />
      </IconButton>
    </div>
  );
}
