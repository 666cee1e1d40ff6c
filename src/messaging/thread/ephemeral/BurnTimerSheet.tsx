/*
 * Offers the burn timer options in a sheet and reports the chosen one. It holds no state: the
 * caller owns both the open flag and the selected value, and a choice changes them through the
 * callbacks.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { hapticSelection } from '../../../ui/motion/haptics.ts';
import { BurnTimerIcon } from './BurnTimerIcon.tsx';
import { BURN_TIMER_OPTIONS } from './burnTimer.ts';

interface BurnTimerSheetProps {
  open: boolean;
  onClose: () => void;
  /**
   * Matched by equality with the options, so a value that isn't among them leaves every button
   * unpressed.
   */
  selectedSec: number;
  onSelectSec: (sec: number) => void;
}

export function BurnTimerSheet({ open, onClose, selectedSec, onSelectSec }: BurnTimerSheetProps) {
  // Choosing also closes the sheet, even when the option was already selected; there is no
  // separate confirmation.
  const select = (sec: number) => {
    hapticSelection();
    onSelectSec(sec);
    onClose();
  };
  return (
    <SheetDialog open={open} onClose={onClose} title={tx('Сгорит после просмотра')}>
      <div className="grid grid-cols-2 gap-2">
        {BURN_TIMER_OPTIONS.map(({ sec, label }) => (
          <Button
            key={sec}
            variant="secondary"
            aria-pressed={sec === selectedSec}
            onClick={() => select(sec)}
            className={sec === selectedSec ? 'chrome-on justify-start' : 'justify-start'}
          >
            <BurnTimerIcon sec={sec} size={18} />
            {tx(label)}
          </Button>
        ))}
      </div>
    </SheetDialog>
  );
}
