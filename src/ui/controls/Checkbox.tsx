import Check from 'lucide-react/icons/check';

interface CheckboxProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
  'aria-label'?: string;
}

/** The box alone. It stands in a label that is high enough for a finger, as in `CheckRow`. */
export function Checkbox({ onChange, ...rest }: CheckboxProps) {
  return (
    <span className="relative grid size-5.5 shrink-0 place-items-center">
      <input
        {...rest}
        type="checkbox"
        onChange={(event) => onChange(event.target.checked)}
        className="peer absolute inset-0 cursor-[inherit] appearance-none rounded-[7px] border-2 border-faint bg-card transition-colors duration-120 checked:border-accent checked:bg-accent"
      />
      <Check
        size={16}
        strokeWidth={3}
        aria-hidden
        className="pointer-events-none invisible relative text-on-accent peer-checked:visible"
      />
    </span>
  );
}
