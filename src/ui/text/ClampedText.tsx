import { type SyntheticEvent, useLayoutEffect, useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';

interface ClampedTextProps {
  value: string;
  className: string;
}

/** Three lines of a text that can be unfolded where it does not fit. */
export function ClampedText(props: ClampedTextProps) {
  // A new text starts folded.
  return <FoldedText key={props.value} {...props} />;
}

function FoldedText({ value, className }: ClampedTextProps) {
  const paragraph = useRef<HTMLParagraphElement>(null);
  const [isExpanded, setIsExpanded] = useState(false);
  const [isOverflowing, setIsOverflowing] = useState(false);

  useLayoutEffect(() => {
    const element = paragraph.current;
    if (!element || isExpanded) return;
    const measure = () => setIsOverflowing(element.scrollHeight > element.clientHeight + 1);
    measure();
    // Lines that break otherwise once the typeface has arrived do not always change the box.
    void document.fonts?.ready.then(measure);
    if (typeof ResizeObserver === 'undefined') return;
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [isExpanded]);

  const toggle = (event: SyntheticEvent) => {
    event.stopPropagation();
    setIsExpanded(!isExpanded);
  };

  return (
    <div className={className}>
      <p ref={paragraph} className={`whitespace-pre-line text-muted wrap-anywhere ${isExpanded ? '' : 'line-clamp-3'}`}>
        {value}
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
