/*
 * Turns a value of any type into trimmed text and shows it cut to a number of lines, with a button
 * where it does not fit. The outer component settles the empty case, and the inner one measures
 * its paragraph while folded to learn whether the button is needed. Unfolding removes the limit
 * and pauses the measuring until the text is folded again.
 */
import { type SyntheticEvent, useLayoutEffect, useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { DescriptionText } from './DescriptionText.tsx';

interface ClampedTextProps {
  value: unknown;
  lines?: number;
  className?: string;
}

/** A text of several lines that can be unfolded where it does not fit. */
export function ClampedText({ value, lines = 3, className = '' }: ClampedTextProps) {
  // Only null and undefined are replaced: 0 becomes the text `0`, while mere spaces end up empty.
  const text = value === null || value === undefined ? '' : String(value).trim();
  if (!text) return <DescriptionText value="" className={className} />;
  // A new text starts folded.
  return <FoldedText key={text} text={text} lines={lines} className={className} />;
}

function FoldedText({ text, lines, className }: { text: string; lines: number; className: string }) {
  const paragraph = useRef<HTMLParagraphElement>(null);
  const [isExpanded, setIsExpanded] = useState(false);
  const [isOverflowing, setIsOverflowing] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another number of lines asks for a new measure
  useLayoutEffect(() => {
    const element = paragraph.current;
    // Without the line limit a measure would find no overflow and overwrite what the folded state
    // had found.
    if (!element || isExpanded) return;
    // The spare pixel absorbs rounding: at a client height of 60, a scroll height of 61 still fits
    // and 62 overflows.
    const measure = () => setIsOverflowing(element.scrollHeight > element.clientHeight + 1);
    // Measured in the layout effect, so the button is there at the first paint.
    measure();
    // Lines that break otherwise once the typeface has arrived do not always change the box.
    void document.fonts?.ready.then(measure);
    if (typeof ResizeObserver === 'undefined') return;
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [lines, isExpanded]);

  const toggle = (event: SyntheticEvent) => {
    // Keeps the press from also triggering a clickable parent; the button's onKeyDown does the
    // same for keys.
    event.stopPropagation();
    setIsExpanded(!isExpanded);
  };

  return (
    <div className={className}>
      <p
        ref={paragraph}
        className={`whitespace-pre-line text-muted wrap-anywhere ${isExpanded ? '' : 'overflow-hidden [-webkit-box-orient:vertical] [display:-webkit-box]'}`}
        style={isExpanded ? undefined : { WebkitLineClamp: lines }}
      >
        {text}
      </p>
      {(isOverflowing || isExpanded) && (
        <button
          type="button"
          aria-expanded={isExpanded}
          onClick={toggle}
          onKeyDown={(event) => event.stopPropagation()}
          className="relative -mt-2 -mb-2.5 block min-h-11 font-semibold text-accent-text text-small"
        >
          {tx(isExpanded ? 'Свернуть' : 'Показать полностью')}
        </button>
      )}
    </div>
  );
}
