/**
 * Puts a label and a value text above a native range input. That line is hidden from screen
 * readers because the input carries the same label and text itself. The caller gets the new value
 * as a number, not as the input's string.
 */
interface SliderProps {
  label: string;
  value: number;
  /** The value as it is shown beside the label. */
  text?: string;
  min: number;
  max: number;
  step: number;
  disabled?: boolean;
  onChange: (value: number) => void;
}

export function Slider({ label, text, onChange, ...range }: SliderProps) {
  return (
    <div className="has-disabled:opacity-60">
      <p aria-hidden className="flex justify-between font-medium text-muted text-small">
        {label}
        <span className="text-text tabular-nums">{text}</span>
      </p>
      <input
        {...range}
        type="range"
        aria-label={label}
        aria-valuetext={text}
        onChange={(event) => onChange(event.target.valueAsNumber)}
        className="block h-11 w-full accent-accent"
      />
    </div>
  );
}
