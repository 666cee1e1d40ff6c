/*
 * Shows a caption with an icon and hands the given text to the copy hook when pressed. The hook's
 * flag drives the caption, the icon and the colour together, and the caption sits in a polite live
 * region so that a screen reader hears the change.
 */
import Check from 'lucide-react/icons/check';
import Copy from 'lucide-react/icons/copy';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { mergeClassNames } from './classNames.ts';
import { useCopy } from './useCopy.ts';

interface CopyButtonProps {
  /**
   * An empty string disables the button.
   */
  value: string;
  copyLabel: string;
  className?: string;
}

export function CopyButton({ value, copyLabel, className }: CopyButtonProps) {
  const { tx } = useLanguage();
  const { isCopied, copy } = useCopy(value);
  const Icon = isCopied ? Check : Copy;

  return (
    <button
      type="button"
      disabled={!value}
      onClick={copy}
      className={mergeClassNames(
        'btn-press inline-flex min-h-11 items-center gap-2 text-left font-semibold text-accent-text text-small disabled:opacity-40',
        className,
        isCopied && 'text-success',
      )}
    >
      <span aria-live="polite">{isCopied ? tx('Скопирован') : copyLabel}</span>
      <Icon size={16} aria-hidden className="shrink-0" />
    </button>
  );
}
