import { useEffect, useState } from 'react';

const BLOCKED_TAPS_MS = 450;

/** True for a moment after a viewer has opened: the tap that opened it must neither press anything in it nor close it. */
export function useBlockedTaps(): boolean {
  const [areBlocked, setAreBlocked] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setAreBlocked(false), BLOCKED_TAPS_MS);
    return () => clearTimeout(timer);
  }, []);
  return areBlocked;
}
