/*
 * Four transparent panels surround the padded target and skip the tour when clicked; the gap
 * between them has no element, so clicks there fall through.
 */
import type { CSSProperties } from 'react';
import type { Rect } from './placeCard.ts';

interface SpotlightMaskProps {
  rect: Rect;
  pad: number;
  onSkip: () => void;
}

/** Catches clicks all around the spotlight and lets those inside it reach the demo. */
export function SpotlightMask({ rect, pad, onSkip }: SpotlightMaskProps) {
  const top = Math.max(0, rect.top - pad);
  const left = Math.max(0, rect.left - pad);
  const height = rect.height + 2 * pad;
  // With top 100, height 40 and pad 6, the gap runs from 94 to 146, where "below" starts.
  const panels: Record<string, CSSProperties> = {
    above: { top: 0, left: 0, right: 0, height: top },
    below: { top: top + height, left: 0, right: 0, bottom: 0 },
    before: { top, height, left: 0, width: left },
    after: { top, height, left: left + rect.width + 2 * pad, right: 0 },
  };
  return Object.entries(panels).map(([name, style]) => (
    <div key={name} aria-hidden onClick={onSkip} className="pointer-events-auto absolute" style={style} />
  ));
}
