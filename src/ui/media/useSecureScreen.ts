import { useEffect } from 'react';
import { acquireSecureScreen, releaseSecureScreen } from './secureScreen.ts';

/** Protects the screen from being photographed while the caller shows what must not be. */
export function useSecureScreen(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    acquireSecureScreen();
    return releaseSecureScreen;
  }, [active]);
}
