import Ellipsis from 'lucide-react/icons/ellipsis';
import { type ReactNode, useRef, useState } from 'react';
import { AnchoredPopover } from '../dialogs/AnchoredPopover.tsx';
import { IconButton } from './IconButton.tsx';
import { MenuRow } from './MenuRow.tsx';

interface MenuAction {
  label: string;
  onClick: () => void;
  icon?: ReactNode;
  danger?: boolean;
  disabled?: boolean;
}

interface RowMenuProps {
  /** The button's name. */
  label: string;
  /** Entries that don't apply may be given as `false`. Without any there is no button. */
  actions: readonly (MenuAction | false | null | undefined)[];
  iconSize?: number;
  className?: string;
}

/** Three dots that open a menu of further actions. Choosing one closes it. */
export function RowMenu({ label, actions, iconSize = 16, className }: RowMenuProps) {
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const entries = actions.filter((action) => !!action);
  if (entries.length === 0) return null;
  // An icon takes its 30 pixels from the text beside it.
  const minWidth = entries.some(({ icon }) => icon) ? 250 : 220;

  return (
    <>
      <IconButton
        ref={trigger}
        hint
        label={label}
        aria-expanded={isOpen}
        className={className}
        onClick={(event) => {
          event.stopPropagation();
          setIsOpen(!isOpen);
        }}
      >
        <Ellipsis size={iconSize} aria-hidden />
      </IconButton>
      <AnchoredPopover open={isOpen} onClose={() => setIsOpen(false)} anchorRef={trigger} minWidth={minWidth}>
        {entries.map(({ label: text, onClick, ...look }) => (
          <MenuRow
            key={text}
            {...look}
            onClick={() => {
              setIsOpen(false);
              onClick();
            }}
          >
            {text}
          </MenuRow>
        ))}
      </AnchoredPopover>
    </>
  );
}
