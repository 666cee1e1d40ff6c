/*
 * Renders a setting as a row of radio inputs that are hidden from sight but still take focus, with
 * their labels styled as segments. The parent owns the chosen value: a click only calls onChange,
 * and the highlight moves once a new value comes back in the props.
 */
import { type ReactNode, useId } from 'react';
import { mergeClassNames } from '../ui/controls/classNames.ts';

/**
 * One string union ties value, options and onChange together, so the handler gets a member of that
 * union and not just any string.
 */
interface ChoiceRowProps<Value extends string> {
  icon: ReactNode;
  label: string;
  value: Value;
  options: ReadonlyArray<{ value: Value; label: string }>;
  onChange: (value: Value) => void;
}

/** A setting with its few values side by side. */
export function ChoiceRow<Value extends string>({ icon, label, value, options, onChange }: ChoiceRowProps<Value>) {
  // Makes the inputs one radio group for the browser, in which arrow keys move the choice. An id
  // of its own keeps two rows on the same page from unchecking each other.
  const name = useId();
  return (
    <div role="radiogroup" aria-label={label} className="flex min-h-15 items-center gap-3 px-4">
      <span aria-hidden className="text-muted">
        {icon}
      </span>
      <span aria-hidden className="min-w-0 flex-1 truncate font-medium">
        {label}
      </span>
      <span className="flex rounded-control bg-sunken p-0.5">
        {options.map((option) => (
          <label
            key={option.value}
            className={mergeClassNames(
              'grid min-h-10 cursor-pointer place-items-center rounded-[10px] px-3 font-medium text-muted text-small has-focus-visible:outline-2 has-focus-visible:outline-accent',
              option.value === value && 'bg-card text-text shadow-card',
            )}
          >
            <input
              type="radio"
              name={name}
              checked={option.value === value}
              onChange={() => onChange(option.value)}
              className="sr-only"
            />
            {option.label}
          </label>
        ))}
      </span>
    </div>
  );
}
