/*
 * Runs an action on press and shows idle, loading and success inside the same button. All three
 * faces stay rendered, and data-status tells the stylesheet which one applies. The state comes
 * either from the caller or from a hook here that follows the action's promise; in both cases a
 * failure is swallowed after the action has run.
 */
import Check from 'lucide-react/icons/check';
import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { hapticSuccess } from '../motion/haptics.ts';
import { SPRING_INLINE } from '../motion/springs.ts';
import { mergeClassNames } from './classNames.ts';

interface InlineActionProps {
  /** In the user's language. */
  actionText: string;
  /**
   * May return a promise, which is awaited. Only a throw or a rejection counts as failure; a
   * returned false is still a success.
   */
  onAction: () => unknown;
  /** The caller's state of the work. Without it the button follows the work itself and shows its success. */
  status?: 'idle' | 'loading';
  tone?: 'accent' | 'danger';
  disabled?: boolean;
}

/**
 * How long the tick stays. Presses are ignored during this time too, since the status is not yet
 * idle.
 */
const SUCCESS_MS = 2000;

/** A button that shows the progress of what it started in its own place. */
export function InlineAction({ actionText, onAction, status, tone = 'accent', disabled = false }: InlineActionProps) {
  const own = useOwnStatus(onAction);
  // The caller's status wins whenever it is given, and the hook's own then stays idle.
  const shown = status ?? own.status;
  const press = () => {
    if (shown !== 'idle') return;
    // With a caller's status the outcome is dropped, so neither the tick nor the haptic follows.
    if (status === undefined) void own.run();
    else void runQuietly(onAction);
  };

  return (
    <button
      type="button"
      disabled={disabled}
      aria-busy={shown === 'loading'}
      aria-label={actionText}
      onClick={press}
      data-status={shown}
      style={{ '--inline-spring': SPRING_INLINE } as CSSProperties}
      className={mergeClassNames(
        'inline-action btn-press relative grid h-12 min-w-30 place-items-center rounded-chip px-3 font-semibold text-small disabled:opacity-40 sm:text-body',
        tone === 'danger' ? 'bg-danger text-card' : 'bg-accent text-on-accent',
      )}
    >
      <span data-shows="idle">{actionText}</span>
      <span
        data-shows="loading"
        aria-hidden
        className="absolute inset-x-6 h-1 overflow-hidden rounded-full bg-current/25"
      >
        <span className="inline-action-runner block h-full w-[30%] rounded-full bg-current" />
      </span>
      <span data-shows="success" aria-hidden className="absolute">
        <Check size={20} />
      </span>
    </button>
  );
}

function useOwnStatus(work: () => unknown) {
  const [status, setStatus] = useState<'idle' | 'loading' | 'success'>('idle');
  // A ref changes at once, whereas the status is seen only after a render; a second press in
  // between would otherwise start the work twice.
  const isRunning = useRef(false);

  useEffect(() => {
    // The cleanup stops the timer when the status changes or the button is unmounted.
    if (status !== 'success') return;
    const timer = setTimeout(() => setStatus('idle'), SUCCESS_MS);
    return () => clearTimeout(timer);
  }, [status]);

  const run = async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    setStatus('loading');
    // Never rejects, so the lines after it run on failure as well and the button becomes usable
    // again.
    const succeeded = await runQuietly(work);
    isRunning.current = false;
    if (succeeded) hapticSuccess();
    setStatus(succeeded ? 'success' : 'idle');
  };
  return { status, run };
}

/** The caller tells the user of a failure. */
async function runQuietly(work: () => unknown): Promise<boolean> {
  // The call sits inside the try, so an error thrown before a promise exists is caught as well.
  try {
    await work();
    return true;
  } catch {
    return false;
  }
}
