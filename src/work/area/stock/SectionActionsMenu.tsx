/*
 * Folds four section actions, up, down, rename and delete, behind one ellipsis button. The sole
 * state is whether they are visible, and just the ellipsis flips it. The actions are callbacks of
 * the parent, which also decides when a move is impossible.
 */
import ArrowDown from 'lucide-react/icons/arrow-down';
import ArrowUp from 'lucide-react/icons/arrow-up';
import Ellipsis from 'lucide-react/icons/ellipsis';
import Pencil from 'lucide-react/icons/pencil';
import Trash2 from 'lucide-react/icons/trash-2';
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';

interface SectionActionsMenuProps {
  /**
   * Set by the parent for the topmost section. The arrow is then disabled and not removed, so the
   * other buttons keep their places while a section is moved step by step.
   */
  disabledUp: boolean;
  disabledDown: boolean;
  onUp: () => void;
  onDown: () => void;
  onRename: () => void;
  onDelete: () => void;
}

/** Stays open after a press, so that a section can be moved several places in a row. */
export function SectionActionsMenu(props: SectionActionsMenuProps) {
  // Kept here and not in the parent, so each menu opens by itself and starts closed when it is
  // mounted again.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <div className="flex">
      <IconButton label={tx('Раздел')} aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <Ellipsis size={16} aria-hidden />
      </IconButton>
      {/* At the left of its button, and after it for the keyboard. */}
      {isOpen && (
        <div className="-order-1 flex">
          <IconButton hint label={tx('Выше')} disabled={props.disabledUp} onClick={props.onUp}>
            <ArrowUp size={16} aria-hidden />
          </IconButton>
          <IconButton hint label={tx('Ниже')} disabled={props.disabledDown} onClick={props.onDown}>
            <ArrowDown size={16} aria-hidden />
          </IconButton>
          <IconButton hint label={tx('Переименовать')} onClick={props.onRename}>
            <Pencil size={16} aria-hidden />
          </IconButton>
          <IconButton hint label={tx('Удалить раздел')} onClick={props.onDelete}>
            <Trash2 size={16} aria-hidden className="text-danger" />
          </IconButton>
        </div>
      )}
    </div>
  );
}
