import { hasSameRoot } from '../../../src/assistant/engine/actions/meant/sameWork.ts';
import { FIRST } from '../../../src/assistant/engine/actions/meant/sparedText.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { bestOf, clausesOf, NTH, spokenIn } from './pairedClauses.ts';
import type { Line } from './textLines.ts';

/** «После воды вставь ещё шаг», «перед покраской ошкурить» */
const BESIDE = russian`\<(?:после|за|под|(?<before>перед)) (?<thing>[а-яё\d-]{2,20})(?<more> [а-яё\d-]{3,20})?`;
const SIGNED = russian`^(?:с уважением|с любовью|ваш[аи]?\>|подпись)`;

/** The line behind which something new belongs; undefined for the beginning. */
export function placeOf(lines: readonly Line[], { mark, parts }: Line, said: string): Line | undefined {
  const nth = says(said, NTH) ? parseInt(mark, 10) : 0;
  if (nth > 1 && nth <= lines.length) return lines[nth - 2];
  const { before, thing, more = '' } = said.match(BESIDE)?.groups ?? {};
  const clauses = thing ? clausesOf(lines) : [];
  const heard = bestOf(clauses, spokenIn(thing ?? ''));
  // «После грунтовки» is behind «Загрунтовать стену».
  const named = heard.length > 0 ? heard : clauses.filter(({ words: [work] }) => hasSameRoot(thing ?? '', work));
  const [beside, ...others] = named.length > 1 ? bestOf(named, spokenIn(more)) : named;
  if (beside && others.length === 0) return before ? lines[lines.indexOf(beside.line) - 1] : beside.line;
  // «Первый танец» is no place.
  if (says(said, FIRST) && !parts.some(({ text }) => says(text, FIRST))) return undefined;
  return lastOfChapter(lines, mark) ?? lines.findLast((line) => !says(line.parts[0].text.trim(), SIGNED));
}

/** «4.3» comes behind «4.2», and «3» behind the last one that has a number. */
function lastOfChapter(lines: readonly Line[], mark: string): Line | undefined {
  const [chapter] = mark.match(/^\d+\.(?=\d)/) ?? [];
  const inChapter = chapter && lines.findLast((line) => line.mark.startsWith(chapter));
  return inChapter || (/^\d/.test(mark) ? lines.findLast((line) => /^\d/.test(line.mark)) : undefined);
}
