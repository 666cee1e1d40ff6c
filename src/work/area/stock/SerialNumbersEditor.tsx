/*
 * Edits a list of serial numbers, one text field per entry, up to a fixed maximum. It holds no
 * state: what is shown is derived from the values, and each edit hands a whole new array to the
 * parent.
 */
import X from 'lucide-react/icons/x';
import { tx } from '../../../core/i18n/translate.ts';
import { SERIAL_NUMBERS_MAX } from '../../../core/warehouse/validate.ts';
import { FieldLabel } from '../../../ui/controls/FieldLabel.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';

interface SerialNumbersEditorProps {
  /** Blank entries are allowed while editing. */
  values: readonly string[];
  /**
   * Gets a copy, blank entries included, so dropping the blanks is left to the receiver.
   */
  onChange: (values: string[]) => void;
}

export function SerialNumbersEditor({ values, onChange }: SerialNumbersEditorProps) {
  // An empty list is shown as one blank field. Edits start from this list and not from the values:
  // typing A into that field gives ['A'] even though there was no entry 0 to replace.
  const shown = values.length > 0 ? values : [''];
  // For ['A1', ' ', ''] the counter shows 1, as spaces count as blank. The add button goes by the
  // number of fields, 3 here, so blank ones use up places too.
  const filled = shown.filter((value) => value.trim()).length;
  return (
    <div>
      <FieldLabel className="flex justify-between">
        {tx('Серийные номера (до {n})', { n: SERIAL_NUMBERS_MAX })} <span>{`${filled}/${SERIAL_NUMBERS_MAX}`}</span>
      </FieldLabel>
      <div className="flex flex-col gap-2">
        {shown.map((value, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: an entry is nothing but its place and its text
          <div key={index} className="flex gap-1">
            <TextInput
              value={value}
              onChange={(typed) => onChange(shown.with(index, typed))}
              aria-label={tx('Сер. № {n}', { n: index + 1 })}
              placeholder={tx('Сер. № {n}', { n: index + 1 })}
            />
            {shown.length > 1 && (
              <IconButton hint label={tx('Удалить')} onClick={() => onChange(shown.toSpliced(index, 1))}>
                <X size={16} aria-hidden />
              </IconButton>
            )}
          </div>
        ))}
      </div>
      {shown.length < SERIAL_NUMBERS_MAX && (
        <button
          type="button"
          onClick={() => onChange([...shown, ''])}
          className="-mb-2 min-h-11 font-semibold text-accent-text text-small"
        >
          {tx('+ Добавить серийный номер')}
        </button>
      )}
    </div>
  );
}
