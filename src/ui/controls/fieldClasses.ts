/** The look of everything that is typed into or chosen from. */
export const FIELD_CLASS =
  'w-full min-w-0 text-ellipsis rounded-control border border-border bg-card px-3.5 text-field text-text outline-none transition-[border-color,box-shadow] duration-120 focus:border-accent focus:ring-3 focus:ring-accent/20 disabled:opacity-50 aria-invalid:border-danger';

/** Small letters for narrow places. Not under a finger: phones zoom into the page for anything below 16 pixels. */
export const SMALL_FIELD_CLASS = 'text-small pointer-coarse:text-field';
