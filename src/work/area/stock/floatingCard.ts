const LAYER = 80;

/** A copy of a row that follows the pointer, held where the pointer took it. */
export function liftItemCard(row: HTMLElement, x: number, y: number) {
  const { left, top, width } = row.getBoundingClientRect();
  const copy = row.cloneNode(true) as HTMLElement;
  copy.inert = true;
  copy.setAttribute('aria-hidden', 'true');
  copy.classList.add('resource-card-lift', 'rounded-card', 'bg-raised', 'shadow-raised');
  copy.style.cssText = `position:fixed;left:0;top:0;width:${width}px;z-index:${LAYER};pointer-events:none;transition:none`;

  const moveTo = (nextX: number, nextY: number) => {
    copy.style.transform = `translate(${left + nextX - x}px, ${top + nextY - y}px) scale(1.04)`;
  };
  moveTo(x, y);
  document.body.append(copy);
  return { moveTo, remove: () => copy.remove() };
}
