/*
 * Shows a toolbar of quick reactions and a last button that asks for the full choice. It keeps no
 * state: what is pressed follows from current and userId, and taps go back through onPick and
 * onMore.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { Emoji } from '../../../ui/chat/Emoji.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { hapticConfirm, hapticSelection } from '../../../ui/motion/haptics.ts';
import type { ReactionMap } from '../../data/messageTypes.ts';

const QUICK_REACTIONS = ['👍', '❤️', '🔥', '😂', '👏', '🎉'];

interface ReactionBarProps {
  current: ReactionMap | undefined;
  userId: string;
  /**
   * Gets the emoji alone, also when it is already pressed, so the receiver has to work out whether
   * the tap adds or removes it.
   */
  onPick: (emoji: string) => void;
  onMore: () => void;
  moreOpen: boolean;
  className?: string;
}

/**
 * The tint hangs on aria-pressed, so the look and the announced state can't drift apart.
 */
const BUTTON = 'aria-pressed:bg-accent/14';

export function ReactionBar({ current, userId, onPick, onMore, moreOpen, className = '' }: ReactionBarProps) {
  // A reaction is pressed when the user's id is in its list. A missing map or a missing emoji
  // yields undefined, and the comparison with true turns that into false.
  return (
    <div
      role="toolbar"
      aria-label={tx('Реакции')}
      data-reaction-bar
      className={`popover-layer no-scrollbar flex w-fit max-w-full overflow-x-auto rounded-chip border border-border bg-raised px-0.5 shadow-card ${className}`}
    >
      {QUICK_REACTIONS.map((emoji) => (
        <IconButton
          key={emoji}
          label={emoji}
          aria-pressed={current?.[emoji]?.includes(userId) === true}
          className={BUTTON}
          onClick={() => {
            hapticConfirm();
            onPick(emoji);
          }}
        >
          <Emoji emoji={emoji} size={26} />
        </IconButton>
      ))}
      <IconButton
        label={tx('Смайлы')}
        aria-pressed={moreOpen}
        className={BUTTON}
        onClick={() => {
          hapticSelection();
          onMore();
        }}
      >
        <Emoji emoji="😊" size={26} />
      </IconButton>
    </div>
  );
}
