import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The installed Chromium, for playwright's `executablePath`. */
export function findBrowser(): string {
  const names = ['chromium', 'chromium-browser', 'google-chrome'];
  const folders = (process.env.PATH ?? '').split(delimiter);
  const found = folders.flatMap((folder) => names.map((name) => join(folder, name))).find(existsSync);
  if (!found) throw new Error('Chromium is needed and was not found on PATH');
  return found;
}
