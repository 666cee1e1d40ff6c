export interface Size {
  width: number;
  height: number;
}

export interface Point {
  top: number;
  left: number;
}

export type Rect = Point & Size;

/** The window, and the band at its top that belongs to the header and the phone's status bar. */
export interface Screen extends Size {
  topBand: number;
}

const SIDES = ['bottom', 'top', 'right', 'left'] as const;
export type Side = (typeof SIDES)[number];

const OPPOSITE: Record<Side, Side> = { bottom: 'top', top: 'bottom', right: 'left', left: 'right' };
/** Between the card and its target, and between the card and the edges of the screen. */
const GAP = 12;

/** Where the card is wholly on the screen and clear of its target: at the wished side if possible. Null if nowhere. */
export function findFreePlace(target: Rect, side: Side, card: Size, screen: Screen): Point | null {
  const places = [side, OPPOSITE[side], ...SIDES].map((tried) =>
    keepOnScreen(beside(target, tried, card), card, screen),
  );
  return places.find((place) => isClearOf({ ...place, ...card }, target)) ?? null;
}

/** Without a target the card stands in the middle. On a screen too small for both, its buttons matter more. */
export function placeCard(target: Rect | null, side: Side, card: Size, screen: Screen): Point {
  if (!target) return { top: (screen.height - card.height) / 2, left: (screen.width - card.width) / 2 };
  return findFreePlace(target, side, card, screen) ?? keepOnScreen(beside(target, 'bottom', card), card, screen);
}

function beside(target: Rect, side: Side, card: Size): Point {
  const top = target.top + (target.height - card.height) / 2;
  const left = target.left + (target.width - card.width) / 2;
  return {
    bottom: { top: target.top + target.height + GAP, left },
    top: { top: target.top - card.height - GAP, left },
    right: { top, left: target.left + target.width + GAP },
    left: { top, left: target.left - card.width - GAP },
  }[side];
}

function keepOnScreen({ top, left }: Point, card: Size, screen: Screen): Point {
  return {
    top: Math.min(Math.max(top, screen.topBand), screen.height - card.height - GAP),
    left: Math.max(GAP, Math.min(left, screen.width - card.width - GAP)),
  };
}

function isClearOf(card: Rect, target: Rect): boolean {
  const distance = Math.max(
    card.top - target.top - target.height,
    target.top - card.top - card.height,
    card.left - target.left - target.width,
    target.left - card.left - card.width,
  );
  // Measured rectangles have fractions of a pixel.
  return distance > GAP - 1;
}
