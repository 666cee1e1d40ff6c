import Check from 'lucide-react/icons/check';
import Copy from 'lucide-react/icons/copy';
import { useEffect, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { hapticSelection } from '../motion/haptics.ts';
import { useToast } from '../toast/useToast.ts';
import { mergeClassNames } from './classNames.ts';
import { copyText } from './copyText.ts';

const COPIED_MS = 1800;

interface CopyButtonProps {
  value: string;
  copyLabel: string;
  className?: string;
}

export function CopyButton({ value, copyLabel, className }: CopyButtonProps) {
  const { tx } = useLanguage();
  const toast = useToast();
  const [copiedAt, setCopiedAt] = useState(0);
  const Icon = copiedAt ? Check : Copy;

  useEffect(() => {
    if (!copiedAt) return;
    const timer = setTimeout(setCopiedAt, COPIED_MS, 0);
    return () => clearTimeout(timer);
  }, [copiedAt]);

  const copy = () =>
    copyText(value).then(
      () => {
        hapticSelection();
        setCopiedAt(Date.now());
      },
      () => toast.error(tx('Не удалось скопировать')),
    );

  return (
    <button
      type="button"
      disabled={!value}
      onClick={copy}
      className={mergeClassNames(
        'btn-press inline-flex min-h-11 items-center gap-2 text-left font-semibold text-accent-text text-small disabled:opacity-40',
        className,
        copiedAt > 0 && 'text-success',
      )}
    >
      <span aria-live="polite">{copiedAt ? tx('Скопирован') : copyLabel}</span>
      <Icon size={16} aria-hidden className="shrink-0" />
    </button>
  );
}
