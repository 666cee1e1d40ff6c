import { trimText } from './normalizeText.ts';
import { isReportStopWord } from './searchTerms.ts';

const SECTIONS_SHOWN = 8;
const WHICH_SHELF = 'Что открыть?';

type Sections = readonly { name: string }[];

const namesOf = (sections: Sections): string =>
  sections
    .map(({ name }) => trimText(name))
    .filter(Boolean)
    .slice(0, SECTIONS_SHOWN)
    .join(', ');

/** The answer to a report request whose shelf does not exist; empty when the word names no shelf at all. */
export function shelfNotFoundReply(word: string, sections: Sections): string {
  if (isReportStopWord(word)) return '';
  const names = namesOf(sections);
  return names
    ? `«${word}» на полках нет. Есть: ${names}. ${WHICH_SHELF}`
    : `«${word}» в учёте нет. Заведи раздел в ресурсах.`;
}

/** The same for a question about what neither an item nor a shelf is called. */
export function nameNotFoundReply(word: string, sections: Sections): string {
  const names = namesOf(sections);
  return names ? `«${word}» в названиях нет. В учёте: ${names}. ${WHICH_SHELF}` : `«${word}» в учёте нет.`;
}

/** The word that such a reply could not find, while it waits for another one. */
export const wordNotFound = (reply = ''): string | undefined =>
  reply.endsWith(WHICH_SHELF) ? reply.match(/^«([^»]+)»/)?.[1] : undefined;
