import { useId } from 'react';
import { mergeClassNames } from './classNames.ts';

interface SegmentsProps<Value extends string> {
  /** What is chosen, for screen readers. */
  label: string;
  options: readonly { value: Value; label: string }[];
  value: Value;
  onChange: (value: Value) => void;
  /** A field of a form, as wide as the form. Otherwise a pill among chips. */
  tall?: boolean;
  disabled?: boolean;
}

/** A choice among a few options that all stay in sight. Where rights leave only one, there is nothing to choose. */
export function Segments<Value extends string>(props: SegmentsProps<Value>) {
  const { label, options, value, onChange, tall = false, disabled = false } = props;
  const name = useId();
  if (options.length < 2) return null;
  return (
    <div
      role="radiogroup"
      aria-label={label}
      className={mergeClassNames(
        'flex shrink-0 bg-border/60 p-[3px] font-medium text-muted text-small',
        tall ? 'min-h-11 flex-wrap rounded-control' : 'h-9 rounded-chip',
        'has-[:disabled]:opacity-60',
      )}
    >
      {options.map((option) => (
        <label
          key={option.value}
          className={mergeClassNames(
            'relative flex flex-auto items-center justify-center whitespace-nowrap outline-accent has-focus-visible:outline-2',
            tall ? 'min-h-9.5 rounded-[9px] px-2' : 'rounded-chip px-3',
            option.value === value && 'bg-raised font-semibold text-accent-text shadow-card dark:bg-accent/16',
          )}
        >
          <input
            type="radio"
            name={name}
            checked={option.value === value}
            disabled={disabled}
            onChange={() => onChange(option.value)}
            className="absolute inset-x-0 top-1/2 h-11 w-full -translate-y-1/2 enabled:cursor-pointer appearance-none outline-none"
          />
          {option.label}
        </label>
      ))}
    </div>
  );
}
