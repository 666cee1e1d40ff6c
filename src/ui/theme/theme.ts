import { deviceValues } from '../../core/storage/storedValues.ts';

export type Theme = 'light' | 'dark';

const THEME_KEY = 'doroz_theme';

/** The theme of this device; dark unless light was chosen. */
export function readStoredTheme(): Theme {
  return deviceValues.read(THEME_KEY) === 'light' ? 'light' : 'dark';
}

export function storeTheme(theme: Theme): void {
  deviceValues.write(THEME_KEY, theme);
}

export function applyTheme(theme: Theme): void {
  const root = document.documentElement;
  root.classList.toggle('dark', theme === 'dark');
  root.style.colorScheme = theme;
}

// Before anything is drawn, so that no visit begins with a flash of the other theme.
if (typeof document !== 'undefined') applyTheme(readStoredTheme());
