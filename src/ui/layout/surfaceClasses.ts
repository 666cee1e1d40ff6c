/** Classes that screens put on their own elements, so that cards, chips and headings look alike everywhere. */

export const SURFACE_CLASS = 'rounded-card border border-border bg-card shadow-card';

/** A card that opens something. */
export const TAPPABLE_CARD_CLASS =
  'fintech-card cursor-pointer rounded-card border border-border bg-card shadow-card text-left';

/** Added to a row of a surface whose card is open, or that is selected. */
export const CHOSEN_ROW_CLASS = 'bg-accent/9';

/** Added to the tile whose card is open. */
export const OPEN_CARD_CLASS = 'border-accent ring-1 ring-accent';

/** A filter. It looks 36 pixels high; the finger's target around it is 44. */
export const CHIP_CLASS =
  "relative inline-flex h-9 shrink-0 items-center gap-1.5 whitespace-nowrap rounded-chip border border-border px-3 text-small font-medium text-muted before:absolute before:inset-x-0 before:-inset-y-[5px] before:content-['']";

/** Added to the chosen filter. */
export const CHIP_ACTIVE_CLASS = 'chrome-on';

export const NEON_SECTION_CLASS =
  'section-neon flex min-h-7 items-center justify-between text-small font-semibold text-muted';

export const CARD_TITLE_CLASS = 'text-body font-semibold leading-[1.35] wrap-anywhere';

/** The title of a row, as a button that covers the whole row (which is `relative`). The row's other controls are positioned. */
export const ROW_TITLE_CLASS = `${CARD_TITLE_CLASS} block max-w-full text-left before:absolute before:inset-0 before:rounded-card before:-outline-offset-2 focus-visible:outline-none focus-visible:before:outline-2 focus-visible:before:outline-accent`;
