/*
 * Shows a chat bubble with a small avatar and three bouncing dots, announced to screen readers by
 * the bubble's translated label alone.
 */
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { DorozAvatar } from '../../../ui/avatar/DorozAvatar.tsx';

/**
 * Negative delays start a dot part-way through its bounce, so the three are out of step from the
 * first frame.
 */
const DOT_DELAYS = ['-0.3s', '-0.15s', '0s'];

export function TypingIndicator({ className = '' }: { className?: string }) {
  const { tx } = useLanguage();
  return (
    <div
      role="status"
      aria-label={tx('Duroz печатает')}
      className={`chat-bubble-theirs flex w-fit items-center gap-1 ${className}`}
    >
      <DorozAvatar size={18} alt="" className="mr-1.5" />
      {DOT_DELAYS.map((animationDelay) => (
        <span
          key={animationDelay}
          aria-hidden
          style={{ animationDelay }}
          className="size-1.5 rounded-full bg-accent motion-safe:animate-bounce"
        />
      ))}
    </div>
  );
}
