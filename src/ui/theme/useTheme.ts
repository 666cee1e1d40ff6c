/*
 * Carries the theme through React context; outside a provider, readers get 'dark' and a setter
 * that does nothing.
 */
import { createContext, useContext } from 'react';
import type { Theme } from './theme.ts';

interface ThemeContextValue {
  theme: Theme;
  setTheme: (theme: Theme) => void;
}

export const ThemeContext = createContext<ThemeContextValue>({ theme: 'dark', setTheme: () => {} });

export function useTheme(): ThemeContextValue {
  return useContext(ThemeContext);
}
