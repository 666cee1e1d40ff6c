import { memo } from 'react';
import { LAYERS } from '../dialogs/layers.ts';

/** The background of sign-in page, main frame and error screen. */
export const AppBackdrop = memo(function AppBackdrop() {
  return (
    <div
      aria-hidden
      className="pointer-events-none fixed inset-0 select-none overflow-hidden bg-bg"
      style={{ zIndex: LAYERS.backdrop }}
    />
  );
});
