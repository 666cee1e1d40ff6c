import { russian, says } from '../../../core/text/russianPattern.ts';
import { MOVEMENTS } from '../../../reports/requests/requestWords.ts';
import { reachesModel } from './connectedModel.ts';
import type { LocalReply, Shortcut, Turn } from './turn.ts';

/** «Отчёт по муке», «только Витрина», «расход муки»: without that word the sheet would be about something else. */
const ABOUT = `(?:по|только|полк[ауие]|раздел[ае]?|(?:отчет|выписк|сводк|ведомост|операци|движени|остат|${MOVEMENTS})[а-яё]{0,6})`;
const BESIDE = '(?:без|кроме|исключая|для|на|во?|со?|из|от|ко?|у|об?|за)';

/**
 * A request without the words that neither goods nor shelves are called by, «подробный» or «для бухгалтера»; null when it
 * is about them.
 */
export function leaveOut(text: string, unknown = ''): { rest: string; words: string[] } | null {
  const words = unknown.split(/\s+/).filter(Boolean);
  const isAbout = (word: string) => says(text, russian`\<${ABOUT} [«"]?${word}\>`);
  if (words.length === 0 || words.some(isAbout)) return null;
  return {
    rest: words.reduce((left, word) => left.replace(russian`\<(?:${BESIDE} )?${word}\>`, ' '), text),
    words: words.map((word) => text.match(russian`\<(?<said>${word})\>`)?.groups?.said ?? word),
  };
}

/** Makes the sheet without such words, as long as what is left `isStill` the same request. */
export async function withoutUnknown(
  turn: Turn,
  make: Shortcut,
  isStill: (rest: string, leftOut: readonly string[]) => boolean,
): Promise<LocalReply | null> {
  const reply = await make(turn);
  const known = reachesModel() ? null : leaveOut(turn.text, reply?.wordNotFound);
  if (!known || !isStill(known.rest, known.words)) return reply;
  return withoutUnknown({ ...turn, text: known.rest, unread: [...(turn.unread ?? []), ...known.words] }, make, isStill);
}
