/*
 * Holds the theme in state, starting from the stored one, and shares it through context.
 * `setTheme` stores the choice and updates the state; the layout effect then applies it to the
 * document before the browser paints.
 */
import { type ReactNode, useLayoutEffect, useMemo, useState } from 'react';
import { applyTheme, readStoredTheme, storeTheme } from './theme.ts';
import { ThemeContext } from './useTheme.ts';

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [theme, setTheme] = useState(readStoredTheme);
  useLayoutEffect(() => applyTheme(theme), [theme]);

  const value = useMemo(
    () => ({
      theme,
      setTheme(next: typeof theme) {
        storeTheme(next);
        setTheme(next);
      },
    }),
    [theme],
  );
  return <ThemeContext value={value}>{children}</ThemeContext>;
}
