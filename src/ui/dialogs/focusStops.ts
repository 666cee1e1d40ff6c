const FOCUSABLE = [
  'button:not([disabled])',
  'input:not([disabled])',
  'textarea:not([disabled])',
  'select:not([disabled])',
  'summary',
  'a[href]',
  '[tabindex]:not([tabindex="-1"])',
].join(',');

/** What a closed section hides takes up space all the same. */
const FOLDED = 'details:not([open]) > :not(summary)';

/** Where Tab stops inside an element, in order. */
export function focusStops(element: Element): HTMLElement[] {
  return Array.from(element.querySelectorAll<HTMLElement>(FOCUSABLE)).filter(
    (stop) => stop.tabIndex >= 0 && stop.getClientRects().length > 0 && !stop.closest(FOLDED),
  );
}

/** Lets Tab go round inside the element instead of leaving it. */
export function keepTabInside(element: HTMLElement, event: KeyboardEvent): void {
  const stops = focusStops(element);
  const first = stops[0];
  const last = stops.at(-1);
  const focused = document.activeElement;
  if (!first || !last) {
    event.preventDefault();
    element.focus();
    return;
  }
  const isOutside = focused === element || !element.contains(focused);
  if (!isOutside && focused !== (event.shiftKey ? first : last)) return;
  event.preventDefault();
  (event.shiftKey ? last : first).focus();
}

/** The arrows go through the rows of a menu. In a field or a choice between them they keep their own work. */
export function moveByArrow(menu: HTMLElement, event: KeyboardEvent): void {
  const focused = document.activeElement;
  const isDown = event.key === 'ArrowDown';
  if (!isDown && event.key !== 'ArrowUp') return;
  if (focused !== menu && !(focused instanceof HTMLButtonElement)) return;
  const rows = focusStops(menu);
  const place = rows.indexOf(focused as HTMLElement);
  event.preventDefault();
  (isDown ? (rows[place + 1] ?? rows[0]) : rows.at(Math.max(place, 0) - 1))?.focus();
}
