import { measureElement, useVirtualizer } from '@tanstack/react-virtual';
import { memo, type ReactNode, type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';

interface LongListProps<Row> {
  rows: readonly Row[];
  /** About how high a row is, until it has been drawn. */
  rowHeight: number;
  gap?: number;
  children: (row: Row) => ReactNode;
}

const ROWS_BEYOND_VIEW = 6;
const scrollerOf = (list: HTMLElement | null) => list?.closest<HTMLElement>('[data-work-scroll]') ?? null;

/** A list of any length in the scrolling work area: only the rows in view exist. */
export function LongList<Row extends { id: string }>({ rows, rowHeight, gap = 8, children }: LongListProps<Row>) {
  const list = useRef<HTMLUListElement>(null);
  const top = useTopInScroller(list);
  // Another function would have every row measured anew.
  const getItemKey = useCallback((index: number) => rows[index]!.id, [rows]);
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scrollerOf(list.current),
    getItemKey,
    estimateSize: () => rowHeight,
    overscan: ROWS_BEYOND_VIEW,
    scrollMargin: top,
    gap,
    // In a hidden tab every row has no height: what it had before holds.
    measureElement: (row, entry, instance) =>
      measureElement(row, entry, instance) ||
      (instance.itemSizeCache.get(getItemKey(instance.indexFromElement(row))) ?? rowHeight),
  });

  return (
    <ul ref={list} className="relative" style={{ height: virtualizer.getTotalSize() }}>
      {virtualizer.getVirtualItems().map(({ key, index, start }) => (
        <li
          key={key}
          ref={virtualizer.measureElement}
          data-index={index}
          aria-setsize={rows.length}
          aria-posinset={index + 1}
          className="absolute inset-x-0 top-0"
          style={{ transform: `translateY(${start - top}px)` }}
        >
          <DrawnRow row={rows[index]!} draw={children} />
        </li>
      ))}
    </ul>
  );
}

/** Scrolling moves the rows; only those that come into view are drawn. */
const DrawnRow = memo(function DrawnRow<Row>({ row, draw }: { row: Row; draw: (row: Row) => ReactNode }) {
  return draw(row);
}) as <Row>(props: { row: Row; draw: (row: Row) => ReactNode }) => ReactNode;

/** How far below the beginning of the scrolled content the list starts; whatever stands above it may grow. */
function useTopInScroller(list: RefObject<HTMLElement | null>): number {
  const [top, setTop] = useState(0);
  useLayoutEffect(() => {
    const scroller = scrollerOf(list.current);
    const content = scroller?.firstElementChild;
    if (!scroller || !content) return;
    const measure = () => {
      if (!list.current?.offsetParent) return;
      setTop(Math.round(list.current.getBoundingClientRect().top - content.getBoundingClientRect().top));
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(content);
    return () => observer.disconnect();
  }, [list]);
  return top;
}
