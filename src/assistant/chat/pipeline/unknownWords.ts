import { russian, says } from '../../../core/text/russianPattern.ts';
import { MOVEMENTS } from '../../../reports/requests/requestWords.ts';
import { reachesModel } from './connectedModel.ts';
import type { LocalReply, Shortcut, Turn } from './turn.ts';

/** «Отчёт по муке», «только Витрина», «расход муки»: without that word the sheet would be about something else. */
const ABOUT = `(?:по|только|полк[ауие]|раздел[ае]?|(?:отчет|выписк|сводк|ведомост|операци|движени|остат|${MOVEMENTS})[а-яё]{0,6})`;
const BESIDE = '(?:без|кроме|исключая|для|на|во?|со?|из|от|ко?|у|об?|за)';

/**
 * Makes the sheet without the words that neither goods nor shelves are called by, «подробный» or «для бухгалтера», as long
 * as what is left `isStill` the same request.
 */
export async function withoutUnknown(
  turn: Turn,
  make: Shortcut,
  isStill: (rest: string, leftOut: readonly string[]) => boolean,
): Promise<LocalReply | null> {
  const reply = await make(turn);
  const { text, unread = [] } = turn;
  const words = reply?.wordNotFound?.split(/\s+/) ?? [];
  const isAbout = (word: string) => says(text, russian`\<${ABOUT} [«"]?${word}\>`);
  if (words.length === 0 || reachesModel() || words.some(isAbout)) return reply;
  const rest = words.reduce((left, word) => left.replace(russian`\<(?:${BESIDE} )?${word}\>`, ' '), text);
  const said = words.map((word) => text.match(russian`\<(?<said>${word})\>`)?.groups?.said ?? word);
  return isStill(rest, words)
    ? withoutUnknown({ ...turn, text: rest, unread: [...unread, ...said] }, make, isStill)
    : reply;
}
