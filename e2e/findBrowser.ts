import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The installed Chromium, for playwright's `executablePath`. */
export function findBrowser(): string {
  const found = findProgram('chromium', 'chromium-browser', 'google-chrome');
  if (!found) throw new Error('Chromium is needed and was not found on PATH');
  return found;
}

/**
 * The same browser without its window, which costs half as much. It notifies nobody, asks for no permission and shows no
 * PDF: journeys that need this take the whole one.
 */
export const findBareBrowser = (): string => findProgram('chromium-headless-shell') ?? findBrowser();

/** The first program on PATH that has one of the names. */
export function findProgram(...names: string[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders.flatMap((folder) => names.map((name) => join(folder, name))).find(existsSync);
}
