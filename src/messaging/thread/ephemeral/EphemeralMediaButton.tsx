/*
 * Draws the bubble that covers sealed media, with its limit as a label. It opens nothing itself:
 * the tap goes to onClick, and the caller decides whether the media may be shown.
 */
import Eye from 'lucide-react/icons/eye';
import Flame from 'lucide-react/icons/flame';
import { tx } from '../../../core/i18n/translate.ts';
import { burnTimerLabel, VIEW_ONCE } from './burnTimer.ts';

interface EphemeralMediaButtonProps {
  mine?: boolean;
  /**
   * Takes precedence over timerSec for both the icon and the label.
   */
  viewOnce?: boolean;
  /**
   * In seconds; 0 or undefined leaves the label empty.
   */
  timerSec?: number;
  onClick: () => void;
}

/** Stands for timed or view-once media until it is opened. */
export function EphemeralMediaButton({ mine, viewOnce, timerSec, onClick }: EphemeralMediaButtonProps) {
  // The side of the chat comes from mine, and a missing value counts as theirs. With timerSec 60
  // and no viewOnce, the bubble shows a pulsing flame and "1 мин".
  return (
    <button
      type="button"
      onClick={onClick}
      className={`${mine ? 'chat-bubble-mine' : 'chat-bubble-theirs'} flex w-60 max-w-full items-start gap-2.5 text-left shadow-card`}
    >
      <span className="mt-0.5 grid size-9 shrink-0 place-items-center rounded-full bg-warning/14 text-warning">
        {viewOnce ? <Eye size={18} aria-hidden /> : <Flame size={18} aria-hidden className="animate-pulse" />}
      </span>
      <span className="min-w-0">
        <span className="block font-semibold text-body">{tx('Сгорающее медиа')}</span>
        <span className="block text-muted text-small">{tx('Нажмите для просмотра')}</span>
        <span className="mt-1 block font-semibold text-caption text-warning">
          {burnTimerLabel(viewOnce ? VIEW_ONCE : timerSec)}
        </span>
      </span>
    </button>
  );
}
