export interface ItemDropTarget {
  sectionKey: string;
  /** The item before which the dragged one goes; null for the end of the section. */
  beforeId: string | null;
}

/** The marks of an item's row. It names the row after it, which a long list may not have drawn. */
export const itemMarks = (sectionKey: string, itemId: string, nextId: string | undefined) => ({
  'data-drop-section': sectionKey,
  'data-item-id': itemId,
  // Keeps the frame from taking a sideways drag for a swipe to the next view.
  'data-card-drag': '',
  'data-next-id': nextId,
});

/** The mark of an empty or folded section, which takes an item at its end. */
export const zoneMarks = (sectionKey: string) => ({ 'data-drop-section': sectionKey });

/** Where the dragged item would go at this point; null where it would stay as it is shown. */
export function itemDropTargetAt(x: number, y: number, draggedId: string): ItemDropTarget | null {
  const place = document.elementFromPoint(x, y)?.closest<HTMLElement>('[data-drop-section]');
  const { dropSection: sectionKey, itemId, nextId } = place?.dataset ?? {};
  if (!place || !sectionKey || itemId === draggedId) return null;
  const { top, height } = place.getBoundingClientRect();
  const beforeId = (y > top + height / 2 ? nextId : itemId) ?? null;
  return beforeId === draggedId ? null : { sectionKey, beforeId };
}
