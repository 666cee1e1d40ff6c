import { measureElement, useVirtualizer } from '@tanstack/react-virtual';
import {
  memo,
  type ReactNode,
  type RefObject,
  startTransition,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { SurfaceRow } from './ListSurface.tsx';

interface LongListProps<Row> {
  rows: readonly Row[];
  /** About how high a row is, until it has been drawn. */
  rowHeight: number;
  gap?: number;
  /** The rows lie on one surface, divided by hairlines. */
  surface?: boolean;
  children: (row: Row) => ReactNode;
}

const ROWS_BEYOND_VIEW = 6;

/** A list of any length in whatever scrolls around it: only the rows in view exist. */
export function LongList<Row extends { id: string }>(props: LongListProps<Row>) {
  const { rows, rowHeight, surface = false, gap = surface ? 0 : 8, children } = props;
  const list = useRef<HTMLUListElement>(null);
  const { scroller, viewHeight, top } = usePlaceInScroller(list);
  // At first only the rows in view.
  const [rowsBeyondView, setRowsBeyondView] = useState(0);
  useEffect(() => {
    if (scroller) startTransition(() => setRowsBeyondView(ROWS_BEYOND_VIEW));
  }, [scroller]);
  // Must be stable, or the virtualizer measures all rows again.
  const getItemKey = useCallback((index: number) => rows[index]!.id, [rows]);
  const virtualizer = useVirtualizer({
    enabled: scroller !== undefined,
    initialRect: { width: 0, height: viewHeight },
    count: rows.length,
    getScrollElement: () => scroller ?? null,
    getItemKey,
    estimateSize: () => rowHeight,
    overscan: rowsBeyondView,
    scrollMargin: top,
    gap,
    // New rows are made in a step of their own, not in the one that also lays out and paints the frame.
    useFlushSync: false,
    // In a hidden tab every row has no height: what it had before holds.
    measureElement: (row, entry, instance) =>
      measureElement(row, entry, instance) ||
      (instance.itemSizeCache.get(getItemKey(instance.indexFromElement(row))) ?? rowHeight),
  });

  return (
    // Rows ask this container whether they have room for columns.
    <ul
      ref={list}
      className="@container relative"
      style={{ height: scroller ? virtualizer.getTotalSize() : rows.length * (rowHeight + gap) - gap }}
    >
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
          {surface ? (
            <SurfaceRow isFirst={index === 0} isLast={index === rows.length - 1}>
              <DrawnRow row={rows[index]!} draw={children} />
            </SurfaceRow>
          ) : (
            <DrawnRow row={rows[index]!} draw={children} />
          )}
        </li>
      ))}
    </ul>
  );
}

/** Scrolling moves the rows; only those that come into view are drawn. */
const DrawnRow = memo(function DrawnRow<Row>({ row, draw }: { row: Row; draw: (row: Row) => ReactNode }) {
  return draw(row);
}) as <Row>(props: { row: Row; draw: (row: Row) => ReactNode }) => ReactNode;

function scrollerOf(list: HTMLElement): HTMLElement | null {
  let parent = list.parentElement;
  while (parent && !/auto|scroll/.test(getComputedStyle(parent).overflowY)) parent = parent.parentElement;
  return parent;
}

/** The nearest scrolling ancestor, how high it is, and how far below the beginning of its content the list starts. */
function usePlaceInScroller(list: RefObject<HTMLElement | null>) {
  const [scroller, setScroller] = useState<HTMLElement>();
  const [viewHeight, setViewHeight] = useState(0);
  const [top, setTop] = useState(0);
  useLayoutEffect(() => {
    const element = list.current;
    const found = element && scrollerOf(element);
    if (!found) return;
    const measure = () => {
      if (!element.offsetParent) return;
      setTop(Math.round(element.getBoundingClientRect().top - found.getBoundingClientRect().top + found.scrollTop));
    };
    // The rows come after what stands around them, in short steps: all at once would hold up a phone.
    startTransition(() => {
      setScroller(found);
      setViewHeight(found.clientHeight);
      measure();
    });
    // Whatever stands above the list may grow, and then one of these does.
    const observer = new ResizeObserver(measure);
    for (const child of found.children) observer.observe(child);
    return () => observer.disconnect();
  }, [list]);
  return { scroller, viewHeight, top };
}
