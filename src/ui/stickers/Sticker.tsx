/*
 * Shows a sticker as a lazily loaded picture in a square frame. The id decides how much surrounds
 * it: without the `noto-` prefix it is watched for visibility and gets a mood, an animation flag
 * and sparkles. The observer's result flows into `data-animated`, while reduced motion or a failed
 * load turns the picture to the poster.
 */
import { useEffect, useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { prefersLessMotion } from '../motion/prefersLessMotion.ts';
import type { StickerEntry } from './catalogue.ts';

interface StickerProps {
  sticker: StickerEntry;
  size?: number;
  /** Replaces the sticker's own name. */
  title?: string;
}

/** A sticker of a message. The assistant's own ones move a little while they are in view (see theme/stickers.css). */
export function Sticker({ sticker, size = 148, title }: StickerProps) {
  // emojiSticker in catalogue.ts sets this prefix; the two must change together.
  const isOwn = !sticker.id.startsWith('noto-');
  const frame = useRef<HTMLSpanElement>(null);
  const isInView = useIsInView(frame, isOwn);
  const [hasFailed, setHasFailed] = useState(false);
  const isStill = prefersLessMotion();
  // Own stickers have no poster and keep `src` even after an error; `noto-1f600` goes from its
  // webp to its svg.
  const picture = (isStill || hasFailed) && sticker.poster ? sticker.poster : sticker.src;

  return (
    <span
      ref={frame}
      className={`relative inline-block aspect-square max-w-full select-none ${isOwn ? 'doroz-sticker' : ''}`}
      style={{ width: size }}
      data-mood={isOwn ? sticker.id : undefined}
      data-animated={isOwn && isInView && !isStill}
    >
      <img
        src={picture}
        alt={title ?? tx(sticker.label)}
        loading="lazy"
        decoding="async"
        draggable={false}
        onError={() => setHasFailed(true)}
        className="size-full object-contain"
      />
      {isOwn && [1, 2, 3].map((sparkle) => <Sparkle key={sparkle} />)}
    </span>
  );
}

function Sparkle() {
  return (
    <svg aria-hidden="true" viewBox="0 0 24 24" className="doroz-sparkle">
      <path d="M12 1c1.2 6.4 4.6 9.8 11 11-6.4 1.2-9.8 4.6-11 11-1.2-6.4-4.6-9.8-11-11 6.4-1.2 9.8-4.6 11-11" />
    </svg>
  );
}

/**
 * At the default size of 148 px, about 15 px of height while scrolling vertically.
 */
const VISIBLE_PART = 0.1;

function useIsInView(element: React.RefObject<Element | null>, watches: boolean): boolean {
  const [isInView, setIsInView] = useState(false);
  useEffect(() => {
    // Where the browser has no observer the state stays false, and the sticker is never marked as
    // animated.
    if (!watches || !element.current || typeof IntersectionObserver === 'undefined') return;
    const observer = new IntersectionObserver(([entry]) => setIsInView(entry?.isIntersecting === true), {
      threshold: VISIBLE_PART,
    });
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [element, watches]);
  return isInView;
}
