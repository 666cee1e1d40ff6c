export type Theme = 'light' | 'dark';

const THEME_KEY = 'doroz_theme';

/** The theme of this device; dark unless light was chosen. */
export function readStoredTheme(): Theme {
  try {
    return localStorage.getItem(THEME_KEY) === 'light' ? 'light' : 'dark';
  } catch {
    return 'dark';
  }
}

export function storeTheme(theme: Theme): void {
  try {
    localStorage.setItem(THEME_KEY, theme);
  } catch {
    // The theme then lasts as long as the page.
  }
}

export function applyTheme(theme: Theme): void {
  const root = document.documentElement;
  root.classList.toggle('dark', theme === 'dark');
  root.style.colorScheme = theme;
}

// Before anything is drawn, so that no visit begins with a flash of the other theme.
if (typeof document !== 'undefined') applyTheme(readStoredTheme());
