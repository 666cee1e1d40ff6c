/*
 * Draws one option of the palette's list and scrolls it into view once it is the selected one. The
 * row keeps no selection of its own: it reports pointer and click to the panel, which answers with
 * a new `selected`.
 */
import ArrowRight from 'lucide-react/icons/arrow-right';
import { useEffect, useRef } from 'react';
import type { PaletteEntry } from './paletteEntries.ts';

interface PaletteRowProps {
  id: string;
  entry: PaletteEntry;
  selected: boolean;
  /**
   * Runs on each movement over the row, so it is called again for a row that is already selected.
   */
  onPoint: () => void;
  onClick: () => void;
}

export function PaletteRow({ id, entry, selected, onPoint, onClick }: PaletteRowProps) {
  const row = useRef<HTMLButtonElement>(null);
  // 'nearest' leaves a row that is wholly in view where it is.
  useEffect(() => {
    if (selected) row.current?.scrollIntoView({ block: 'nearest' });
  }, [selected]);

  return (
    <button
      ref={row}
      id={id}
      type="button"
      role="option"
      aria-selected={selected}
      tabIndex={-1}
      onPointerMove={onPoint}
      onClick={onClick}
      className="palette-row"
    >
      <span aria-hidden className="palette-icon">
        <entry.icon size={18} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="line-clamp-3 wrap-anywhere font-medium">{entry.title}</span>
        <span className="line-clamp-2 wrap-anywhere text-muted text-small">{entry.subtitle}</span>
      </span>
      <ArrowRight size={16} aria-hidden className="palette-arrow" />
    </button>
  );
}
