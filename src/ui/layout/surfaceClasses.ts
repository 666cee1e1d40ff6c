/** Classes that screens put on their own elements, so that cards, chips and headings look alike everywhere. */

/** A card that opens something. */
export const TAPPABLE_CARD_CLASS =
  'fintech-card cursor-pointer rounded-card border border-border bg-card shadow-card text-left';

export const ITEM_CARD_CLASS =
  'rounded-card border border-border bg-card shadow-card transition-colors duration-120 hover:border-accent/50';

/** Added to the row whose card is open. */
export const OPEN_CARD_CLASS = 'border-accent ring-1 ring-accent';

/** A filter. It looks 32 pixels high; the finger's target around it is 44. */
export const CHIP_CLASS =
  "relative inline-flex h-8 shrink-0 items-center gap-1.5 whitespace-nowrap rounded-chip border border-border px-3 text-[12px] font-medium text-muted before:absolute before:inset-x-0 before:-inset-y-[7px] before:content-['']";

/** Added to the chosen filter. */
export const CHIP_ACTIVE_CLASS = 'chrome-on';

export const NEON_SECTION_CLASS =
  'section-neon flex min-h-7 items-center justify-between text-small font-semibold text-muted';

export const CARD_TITLE_CLASS = 'text-body font-semibold leading-[1.35] wrap-anywhere';
