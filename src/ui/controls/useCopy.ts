import { useEffect, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { hapticSelection } from '../motion/haptics.ts';
import { useToast } from '../toast/useToast.ts';
import { copyText } from './copyText.ts';

const COPIED_MS = 1800;

/** What a button that copies does: `isCopied` holds for a moment after a success, and a failure is told. */
export function useCopy(text: string) {
  const toast = useToast();
  const [copiedAt, setCopiedAt] = useState(0);

  useEffect(() => {
    if (!copiedAt) return;
    const timer = setTimeout(setCopiedAt, COPIED_MS, 0);
    return () => clearTimeout(timer);
  }, [copiedAt]);

  const copy = () =>
    copyText(text).then(
      () => {
        hapticSelection();
        setCopiedAt(Date.now());
      },
      () => toast.error(tx('Не удалось скопировать')),
    );

  return { isCopied: copiedAt > 0, copy };
}
