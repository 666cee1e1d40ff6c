import { renameSync, rmSync, writeFileSync } from 'node:fs';

/** A private file that is there whole or not at all, also after a full disk or a start that broke off. */
export function writeWhole(file: string, text: string): void {
  const unfinished = `${file}.new`;
  try {
    writeFileSync(unfinished, text, { mode: 0o600, flush: true });
    renameSync(unfinished, file);
  } catch (error) {
    rmSync(unfinished, { force: true });
    throw error;
  }
}
