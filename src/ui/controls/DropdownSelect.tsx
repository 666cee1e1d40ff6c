/*
 * Lets the user pick one of several string values from a menu that hangs on a chip-like button.
 * The chosen value belongs to the caller; only the open state lives here. A pick reports the value
 * and then closes the menu, while closing the popover in another way reports nothing.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import { useRef, useState } from 'react';
import { AnchoredPopover } from '../dialogs/AnchoredPopover.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../layout/surfaceClasses.ts';
import { MenuRow } from './MenuRow.tsx';

interface DropdownSelectProps<Value extends string> {
  /** Names the choice. */
  label: string;
  value: Value;
  options: ReadonlyArray<{ value: Value; label: string }>;
  onChange: (value: Value) => void;
  menuMinWidth?: number;
  /** Replaces the look of the trigger, the highlight of a filter in force included. */
  triggerClassName?: string;
}

export function DropdownSelect<Value extends string>(props: DropdownSelectProps<Value>) {
  const { label, value, options, onChange, menuMinWidth = 180, triggerClassName } = props;
  // The popover is positioned against this button, so the ref has to stay on the trigger.
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Undefined when no option has the value; the trigger then shows the bare label instead of a
  // choice.
  const chosen = options.find((option) => option.value === value);
  // 'all' and the empty string count as no filter, so they leave the chip plain unless the menu is
  // open. Another value, such as 'done', keeps it highlighted after closing.
  const isHighlighted = isOpen || (value !== 'all' && value !== '');
  // Picking the option already chosen is reported too, so onChange may receive an unchanged value.
  const choose = (next: Value) => {
    onChange(next);
    setIsOpen(false);
  };

  return (
    <>
      <button
        ref={trigger}
        type="button"
        aria-label={chosen ? `${label}: ${chosen.label}` : label}
        aria-haspopup="listbox"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className={triggerClassName ?? `${CHIP_CLASS} ${isHighlighted ? CHIP_ACTIVE_CLASS : ''}`}
      >
        <span className="truncate">{chosen?.label ?? label}</span>
        <ChevronDown size={14} aria-hidden className={`transition-transform ${isOpen ? 'rotate-180' : ''}`} />
      </button>
      <AnchoredPopover open={isOpen} onClose={() => setIsOpen(false)} anchorRef={trigger} minWidth={menuMinWidth}>
        <div role="listbox" aria-label={label}>
          {options.map((option) => (
            <MenuRow key={option.value} selected={option.value === value} onClick={() => choose(option.value)}>
              {option.label}
            </MenuRow>
          ))}
        </div>
      </AnchoredPopover>
    </>
  );
}
