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

/** All controls inside an element, hidden ones too. Unlike `focusStops` it needs no layout, which a long chat would feel. */
export function controlsIn(element: Element): HTMLElement[] {
  return Array.from(element.querySelectorAll<HTMLElement>(FOCUSABLE));
}

export function isFocusStop(control: HTMLElement): boolean {
  return control.tabIndex >= 0 && control.getClientRects().length > 0 && !control.closest(FOLDED);
}

/** Where Tab stops inside an element, in order. */
export function focusStops(element: Element): HTMLElement[] {
  return controlsIn(element).filter(isFocusStop);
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
