import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';

const SHOWN_AT_FIRST = 2000;

/** A text that somebody else may have made very long: its beginning, and the rest for whoever wants it. */
export function LongText({ text }: { text: string }) {
  const { tx } = useLanguage();
  const [isWhole, setIsWhole] = useState(false);
  // A few lines more are no reason for a button.
  if (isWhole || text.length <= SHOWN_AT_FIRST * 1.2) return text;
  return (
    <>
      {beginningOf(text)}…
      <button
        type="button"
        onClick={() => setIsWhole(true)}
        className="relative -my-2 block min-h-11 font-semibold text-accent-text"
      >
        {tx('Ещё')}
      </button>
    </>
  );
}

/** Ends with a whole word, where the text has any, and never within a sign of two units. */
function beginningOf(text: string): string {
  return text.slice(0, SHOWN_AT_FIRST).replace(/([\s.,;:]+\S{0,50}|[\uD800-\uDBFF])$/, '');
}
