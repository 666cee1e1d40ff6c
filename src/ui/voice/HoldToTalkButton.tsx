/*
 * Draws the round button that is held to record and leaves the press itself to the handlers in
 * `bind`. It keeps no state: the flags passed in choose its colours and the pressed state told to
 * assistive technology.
 */
import Mic from 'lucide-react/icons/mic';
import Video from 'lucide-react/icons/video';
import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { mergeClassNames } from '../controls/classNames.ts';
import type { HoldBinding } from './useHoldRecorder.ts';

interface HoldToTalkButtonProps {
  disabled?: boolean;
  recording: boolean;
  canceling: boolean;
  /**
   * Spread before the button's other attributes, so a `title`, `disabled` or `className` in it
   * would be overridden.
   */
  bind: HoldBinding;
  mode?: 'audio' | 'video';
  /**
   * Replaces the icon that `mode` picks, while the background tint still follows `mode`.
   */
  icon?: ReactNode;
  /** In the user's language. */
  title?: string;
  className?: string;
}

export function HoldToTalkButton(props: HoldToTalkButtonProps) {
  const { disabled, recording, canceling, bind, mode = 'audio', icon, className } = props;
  const title = props.title ?? tx('Удерживайте, чтобы записать');
  const Icon = mode === 'video' ? Video : Mic;
  return (
    <button
      {...bind}
      type="button"
      title={title}
      aria-label={title}
      aria-pressed={recording}
      disabled={disabled}
      className={mergeClassNames(
        'grid size-11 shrink-0 touch-none select-none place-items-center rounded-full text-accent-text transition-colors disabled:opacity-40',
        mode === 'video' ? 'bg-accent/25' : 'bg-accent/14',
        recording && 'bg-danger/15 text-danger',
        canceling && 'bg-sunken text-muted',
        className,
      )}
    >
      {icon ?? <Icon size={22} aria-hidden />}
    </button>
  );
}
