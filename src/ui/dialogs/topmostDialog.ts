/** The dialog that the user sees on top: the last one in the page that takes up space and is not on its way out. */
export function topmostDialog(): Element | null {
  const dialogs = Array.from(document.querySelectorAll('[role="dialog"]'));
  return dialogs.findLast((dialog) => dialog.getClientRects().length > 0 && !dialog.closest('[data-leaving]')) ?? null;
}
