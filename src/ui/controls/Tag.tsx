import type { ReactNode } from 'react';
import { mergeClassNames } from './classNames.ts';

/** Red is late or lost, amber running low, green done. */
export type Tone = 'accent' | 'success' | 'warning' | 'danger' | 'quiet';

export const TONE_TEXT_CLASS: Readonly<Record<Tone, string>> = {
  accent: 'text-accent-text',
  success: 'text-success',
  warning: 'text-warning',
  danger: 'text-danger',
  quiet: 'text-muted',
};

interface TagProps {
  tone?: Tone;
  children: ReactNode;
  className?: string;
}

/** A state or a figure in a small tinted pill. */
export function Tag({ tone = 'quiet', children, className }: TagProps) {
  return (
    <span
      className={mergeClassNames(
        'inline-flex h-5 shrink-0 items-center gap-1 whitespace-nowrap rounded-chip bg-current/10 px-2 font-semibold text-caption',
        TONE_TEXT_CLASS[tone],
        className,
      )}
    >
      {children}
    </span>
  );
}
