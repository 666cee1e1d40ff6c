import { nameStems } from '../../../core/text/matchNames.ts';
import { russian } from '../../../core/text/russianPattern.ts';

const TURN = '(?:ой|нет|стоп|стой|точнее|вернее|извини(?:те)?)';
const CORRECTION = russian`^(?:(?:ну|хотя|а) )?(?<turn>(?:${TURN}[,.! ]{1,3}){1,4})?(?:не (?<wrong>[^,]{1,60}?),? а )?(?<instead>.{1,240})$`;
const CORRECTION_FIRST = russian`^(?<instead>.{1,60}?),? а не (?<wrong>.{1,60})$`;

/** «нет, Софье», «не Рустаму, а Софье», «Софье, а не Рустаму» → «Софье»; null when the text corrects nothing. */
export function wordsInstead(text: string, said: string): string | null {
  const { turn, wrong, instead } = (text.match(CORRECTION_FIRST) ?? text.match(CORRECTION))?.groups ?? {};
  const isAboutThat = wrong && nameStems(said).includes(nameStems(wrong));
  return turn || isAboutThat ? instead : null;
}

/** «нет, Софье» may answer the first question, too; «нет крышки» is a reason. */
export const wordsMeant = (text: string): string => (/^\S+[,.!]/.test(text) && wordsInstead(text, '')) || text;
