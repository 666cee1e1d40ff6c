import { trimText } from './normalizeText.ts';
import { isReportStopWord } from './searchTerms.ts';

const SECTIONS_SHOWN = 8;

/** What is said of a word that names nothing. */
export interface ShelfReply {
  text: string;
  /** The word. The next message may name another in its place. */
  wordNotFound?: string;
}

type Sections = readonly { name: string }[];

const namesOf = (sections: Sections): string =>
  sections
    .map(({ name }) => trimText(name))
    .filter(Boolean)
    .slice(0, SECTIONS_SHOWN)
    .join(', ');

/** The answer to a report request whose shelf does not exist; null when the word names no shelf at all. */
export function shelfNotFoundReply(word: string, sections: Sections): ShelfReply | null {
  if (isReportStopWord(word)) return null;
  const names = namesOf(sections);
  return names
    ? { text: `«${word}» на полках нет. Есть: ${names}. Что открыть?`, wordNotFound: word }
    : { text: `«${word}» в учёте нет. Заведи раздел в ресурсах.`, wordNotFound: word };
}

/** The same for a question about what neither an item nor a shelf is called. */
export function nameNotFoundReply(word: string, sections: Sections): ShelfReply {
  const names = namesOf(sections);
  return names
    ? { text: `«${word}» в названиях нет. В учёте: ${names}. Что открыть?`, wordNotFound: word }
    : { text: `«${word}» в учёте нет.`, wordNotFound: word };
}
