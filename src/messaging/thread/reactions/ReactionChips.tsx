/*
 * Lists the reactions a message has received as chips under its bubble. Each chip is a toggle
 * whose pressed state comes from the user's id in that emoji's list of people.
 */
import { Emoji } from '../../../ui/chat/Emoji.tsx';
import { hapticSelection } from '../../../ui/motion/haptics.ts';
import type { ReactionMap } from '../../data/messageTypes.ts';

interface ReactionChipsProps {
  reactions: ReactionMap | undefined;
  userId: string;
  mine: boolean;
  /**
   * Without it the chips are still shown, but disabled.
   */
  onToggleReaction?: (emoji: string) => void;
}

export function ReactionChips({ reactions = {}, userId, mine, onToggleReaction }: ReactionChipsProps) {
  const chosen = Object.entries(reactions);
  // Returns before the wrapper, whose negative top margin would otherwise shift the layout with
  // nothing in it.
  if (chosen.length === 0) return null;
  // The number appears from two people on; a single reaction is just the emoji. The before:
  // classes stretch the tappable area beyond the visible chip.
  return (
    <div data-reactions className={`mx-2.5 -mt-1.75 flex max-w-full flex-wrap gap-1.5 ${mine ? 'justify-end' : ''}`}>
      {chosen.map(([emoji, people]) => (
        <button
          key={emoji}
          type="button"
          aria-pressed={people.includes(userId)}
          disabled={!onToggleReaction}
          onClick={() => {
            hapticSelection();
            onToggleReaction?.(emoji);
          }}
          className="relative flex h-6.5 min-w-9.5 items-center justify-center gap-1 rounded-chip border border-border bg-card from-accent/12 to-accent/12 px-2 font-semibold text-small before:absolute before:-inset-x-0.75 before:-inset-y-2.25 aria-pressed:border-accent/60 aria-pressed:bg-linear-to-b aria-pressed:text-accent-text"
        >
          <Emoji emoji={emoji} size={16} />
          {people.length > 1 && people.length}
        </button>
      ))}
    </div>
  );
}
