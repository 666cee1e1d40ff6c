import { type RefObject, useEffect, useRef } from 'react';

/** The time in which a list takes on its new width. */
const SETTLING_MS = 150;

/** Scrolls to the row whose card opens: the room that the card takes may push the row out of sight. */
export function useKeepInView<Row extends HTMLElement>(isOpen: boolean): RefObject<Row | null> {
  const row = useRef<Row>(null);
  const wasOpen = useRef(isOpen);
  useEffect(() => {
    // A row that is rendered again while somebody scrolls past it must not scroll back into view.
    const opens = isOpen && !wasOpen.current;
    wasOpen.current = isOpen;
    if (!opens) return;
    const timer = setTimeout(() => row.current?.scrollIntoView({ block: 'nearest' }), SETTLING_MS);
    return () => clearTimeout(timer);
  }, [isOpen]);
  return row;
}
