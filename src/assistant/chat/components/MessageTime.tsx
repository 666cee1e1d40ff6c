/*
 * Shows a message's time in the current language, with a copy button beside it if there is text to
 * copy.
 */
import Check from 'lucide-react/icons/check';
import Copy from 'lucide-react/icons/copy';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { formatMessageTime } from '../../../core/time/messageTime.ts';
import { useCopy } from '../../../ui/controls/useCopy.ts';

/**
 * A missing or empty text gives no button, so a caller can pass the result of its stripping
 * without checking it.
 */
export function MessageTime({ iso, textToCopy }: { iso: string | undefined; textToCopy?: string }) {
  const { lang } = useLanguage();
  return (
    <span className="ml-auto flex shrink-0 items-center gap-1.5 pb-0.5 text-caption text-muted">
      <time dateTime={iso}>{formatMessageTime(iso, lang)}</time>
      {textToCopy && <CopyButton text={textToCopy} />}
    </span>
  );
}

/**
 * Kept as a component of its own so that the copy hook runs only where a button exists. It becomes
 * fully opaque when a parent with the "group" class is hovered, as the text bubble is.
 */
function CopyButton({ text }: { text: string }) {
  const { tx } = useLanguage();
  const { isCopied, copy } = useCopy(text);
  return (
    <button
      type="button"
      title={tx('Копировать')}
      aria-label={tx('Копировать')}
      onClick={copy}
      className="relative opacity-70 before:absolute before:-inset-[15px] focus-visible:opacity-100 group-hover:opacity-100"
    >
      {isCopied ? <Check size={14} aria-hidden className="text-success" /> : <Copy size={14} aria-hidden />}
    </button>
  );
}
