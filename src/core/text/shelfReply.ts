import { trimText } from './normalizeText.ts';
import { isReportStopWord } from './searchTerms.ts';

const SECTIONS_SHOWN = 8;

/** The answer to a report request whose shelf does not exist; empty when the word names no shelf at all. */
export function shelfNotFoundReply(word: string, sections: readonly { name: string }[]): string {
  if (isReportStopWord(word)) return '';
  const names = sections
    .slice(0, SECTIONS_SHOWN)
    .map(({ name }) => trimText(name))
    .filter(Boolean);
  return names.length > 0
    ? `«${word}» на полках нет. Есть: ${names.join(', ')}. Что открыть?`
    : `«${word}» в учёте нет. Заведи раздел в ресурсах.`;
}
