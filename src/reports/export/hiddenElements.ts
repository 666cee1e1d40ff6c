/**
 * Tells whether an element's own attribute or inline style hides it, whatever its ancestors do.
 */
const HIDING_STYLE = /(?:^|;)\s*(?:display\s*:\s*none|visibility\s*:\s*hidden)/i;

export function isHidden(element: Element): boolean {
  return element.hasAttribute('hidden') || HIDING_STYLE.test(element.getAttribute('style') ?? '');
}
