/**
 * Draws a labelled switch as one wide button, so that a click on the text counts as well as one on
 * the knob. It keeps no state: the caller changes on after onClick, and aria-checked, the track's
 * colour and the knob's place follow from it.
 */
interface SettingsSwitchProps {
  on: boolean;
  /** In the user's language. */
  label: string;
  onClick: () => void;
  disabled?: boolean;
}

/** A row that turns something on and off. */
export function SettingsSwitch({ on, label, onClick, disabled = false }: SettingsSwitchProps) {
  return (
    <button
      type="button"
      role="switch"
      aria-checked={on}
      disabled={disabled}
      onClick={onClick}
      className="flex min-h-11 w-full items-center justify-between gap-4 text-left font-medium disabled:opacity-40"
    >
      {label}
      <span
        aria-hidden
        className={`h-7 w-12 shrink-0 rounded-full p-0.5 transition-colors duration-120 ${on ? 'bg-accent' : 'bg-faint'}`}
      >
        <span
          className={`block size-6 rounded-full bg-card shadow-card transition-transform duration-120 ${on ? 'translate-x-5' : ''}`}
        />
      </span>
    </button>
  );
}
