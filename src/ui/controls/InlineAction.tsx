import type { CSSProperties } from 'react';
import { SPRING_INLINE } from '../motion/springs.ts';

interface InlineActionProps {
  /** In the user's language. */
  actionText: string;
  /** Tells the user of its own failures. */
  onAction: () => unknown;
  status: 'idle' | 'loading';
}

/** A button that shows the progress of what it started in its own place. */
export function InlineAction({ actionText, onAction, status }: InlineActionProps) {
  return (
    <button
      type="button"
      aria-busy={status === 'loading'}
      aria-label={actionText}
      onClick={() => status === 'idle' && onAction()}
      data-status={status}
      style={{ '--inline-spring': SPRING_INLINE } as CSSProperties}
      className="inline-action btn-press relative grid h-12 min-w-30 place-items-center rounded-chip bg-accent px-3 font-semibold text-on-accent text-small sm:text-body"
    >
      <span data-shows="idle">{actionText}</span>
      <span
        data-shows="loading"
        aria-hidden
        className="absolute inset-x-6 h-1 overflow-hidden rounded-full bg-current/25"
      >
        <span className="inline-action-runner block h-full w-[30%] rounded-full bg-current" />
      </span>
    </button>
  );
}
