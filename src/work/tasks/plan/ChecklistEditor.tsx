/*
 * Shows a task's steps with their ticks and, for people who may change the list, a field for a new
 * one. The parent owns the list; the editor keeps only the step being typed, under an id made in
 * advance. Typing sends that step to the parent at once, so it comes back within `items` and is
 * held out of the rows until it is added. Adding therefore sends nothing: it gives the field a
 * fresh id, and the finished step turns up as a row.
 */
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
  /** Missing for people who don't change the list. */
  onChange?: (items: ChecklistItem[]) => void;
  /** Takes a single tick in place of `onChange`. */
  onToggle?: (item: ChecklistItem, done: boolean) => void;
}

const ITEMS_MAX = 100;
const TEXT_MAX = 500;

export function ChecklistEditor({ items, onChange, onToggle }: ChecklistEditorProps) {
  // The id is made before there is any text, so that each keystroke replaces the same step instead
  // of adding another. The initializer is a function, so later renders don't make an unused id.
  const [typed, setTyped] = useState(() => ({ id: newUuid(), text: '' }));
  // Without this filter the unfinished step would show twice, in the field and as a row.
  const listed = items.filter(({ id }) => id !== typed.id);
  // The step being typed doesn't count. With 99 rows the hundredth can still be typed and added;
  // with 100 nothing more is sent.
  const isFull = listed.length >= ITEMS_MAX;

  /** What is typed belongs to the list at once: whoever saves without adding it first loses nothing. */
  const type = (text: string) => {
    // The field keeps the raw text. Trimming it here would swallow the space between two words as
    // it is typed.
    setTyped({ ...typed, text });
    const step = { id: typed.id, text: text.trim(), done: false };
    // Blank text sends the rows alone, which takes an emptied step out of the parent's list.
    if (!isFull) onChange?.(step.text ? [...listed, step] : listed);
  };
  const add = () => {
    // The parent already has the step, so a new id is enough: the old one no longer matches the
    // filter, and the step moves into the rows.
    if (!isFull && typed.text.trim()) setTyped({ id: newUuid(), text: '' });
  };
  // Maps over `items` rather than the rows, so that ticking a step doesn't drop the one still
  // being typed. The step is matched by reference, so it must be the very object that is in
  // `items`.
  const tick = (item: ChecklistItem, done: boolean) =>
    onToggle ? onToggle(item, done) : onChange?.(items.map((other) => (other === item ? { ...item, done } : other)));

  return (
    <section>
      <h3 className="font-semibold">
        {tx('Шаги задачи')}{' '}
        <span className="font-normal text-muted">
          {listed.filter(({ done }) => done).length}/{listed.length}
        </span>
      </h3>
      <ul>
        {listed.map((item) => (
          <li key={item.id} className="flex items-center">
            <CheckRow
              checked={item.done}
              disabled={!onChange && !onToggle}
              onChange={(done) => tick(item, done)}
              className="flex-1"
            >
              <span className={item.done ? 'text-muted line-through' : ''}>{item.text}</span>
            </CheckRow>
            {onChange && (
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
      {onChange && <NewItem text={typed.text} onType={type} isFull={isFull} onAdd={add} />}
    </section>
  );
}

interface NewItemProps {
  text: string;
  onType: (text: string) => void;
  isFull: boolean;
  onAdd: () => void;
}

function NewItem({ text, onType, isFull, onAdd }: NewItemProps) {
  return (
    <div className="mt-1 flex items-center gap-1">
      <TextInput
        aria-label={tx('Новый пункт')}
        placeholder={tx('Например: согласовать время')}
        value={text}
        onChange={onType}
        maxLength={TEXT_MAX}
        onKeyDown={(event) => {
          // Enter may only be confirming a word in an input method, and that must not add the
          // step. Otherwise its default is prevented, as it could submit a form around the field.
          if (event.key !== 'Enter' || isImeComposing(event)) return;
          event.preventDefault();
          onAdd();
        }}
      />
      <IconButton label={tx('Добавить пункт')} disabled={isFull} onClick={onAdd} className="text-accent-text">
        <Plus size={20} aria-hidden />
      </IconButton>
    </div>
  );
}
