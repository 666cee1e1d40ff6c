/*
 * Dresses the browser's own select like the other fields, with its native arrow removed and a
 * chevron drawn over the right end. The chevron lets the pointer through, so a click on it still
 * reaches the select.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import { mergeClassNames } from './classNames.ts';
import { FIELD_CLASS } from './fieldClasses.ts';

interface SelectProps<Value extends string> {
  value: Value;
  onChange: (value: Value) => void;
  options: ReadonlyArray<{ value: Value; label: string; disabled?: boolean }>;
  className?: string;
  id?: string;
  disabled?: boolean;
  'aria-label'?: string;
}

/**
 * The cast to Value relies on the options being the only source of values. Whatever is in rest,
 * such as id and disabled, goes to the select as given.
 */
export function Select<Value extends string>({ onChange, options, className, ...rest }: SelectProps<Value>) {
  return (
    <span className="relative block">
      <select
        {...rest}
        onChange={(event) => onChange(event.target.value as Value)}
        className={mergeClassNames(FIELD_CLASS, 'h-11 appearance-none truncate pr-8', className)}
      >
        {options.map((option) => (
          <option key={option.value} value={option.value} disabled={option.disabled}>
            {option.label}
          </option>
        ))}
      </select>
      <ChevronDown
        size={18}
        aria-hidden
        className="pointer-events-none absolute top-1/2 right-2.5 -translate-y-1/2 text-muted"
      />
    </span>
  );
}
