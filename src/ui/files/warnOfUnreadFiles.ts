/*
 * Shows one long warning toast that names the files, or nothing for an empty list.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { ToastApi } from '../toast/useToast.ts';

const NAMES_SHOWN = 3;
const READING_TIME_MS = 12_000;

/** These files were kept although their text could not be read. */
export function warnOfUnreadFiles(toast: ToastApi, files: readonly File[]): void {
  if (files.length === 0) return;
  const names = files.slice(0, NAMES_SHOWN).map(({ name }) => name);
  // Keeps the toast short: of five files it names three and ends in "+2".
  if (files.length > NAMES_SHOWN) names.push(`+${files.length - NAMES_SHOWN}`);
  toast.warning(
    tx('Не удалось прочитать: {names}', { names: names.join(', ') }),
    tx('Файл повреждён, защищён паролем или слишком большой. Он сохранён без текста для поиска и Duroz.'),
    READING_TIME_MS,
  );
}
