import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';

type Direction = 'received' | 'issued' | 'written_off';

const VERBS: [Direction, RegExp][] = [
  [
    'received',
    russian`\<(?:при|за|под|до)ве(?:з|зл)[а-яё]{0,3}\>|\<поступ(?:и|ле)|\<при(?:ехал|шл[оаи]\>|был|шел|няли)|\<(?:за)?купили|\<доставили|\<получили|\<приход\>`,
  ],
  [
    'written_off',
    russian`\<спи(?:са|ши)|\<(?:по)?рва(?:л|н)|\<порвал|\<разби(?:л|т)|\<испорти|\<выбро(?:си|ше)|\<сгни|\<просроч|\<пропал`,
  ],
  [
    'issued',
    russian`\<(?:из)?расходова|\<потрати|\<использова|\<истрати|\<(?:у|вы)шл[оаи]\>|\<выда(?:л|й|н|ть)|\<отда(?:л|й)|\<(?:за|раз)?бра(?:л|т)|\<взял|\<отгруз|\<увезли|\<продали`,
  ],
];
/** Somebody has counted: the number is what there is, and nothing has moved. */
const COUNTED = russian`\<(?:пере|под|по)?счита|\<инвентариз|\<оста(?:л|т)|\<теперь\>|\<стало\>|\<всего\>|\<по факту\>|\<на самом деле\>|\<исправь|\<поправь|\<измени|\<поставь`;

/** Which way goods have gone by the person's own words; null when they tell of no movement. */
export function spokenDirection(text: string): Direction | null {
  if (says(text, COUNTED)) return null;
  return VERBS.find(([, verb]) => says(text, verb))?.[0] ?? null;
}

/** Whether the words tell of the other way alone: «отдай Рустаму» is no receipt. */
export function contradicts(text: string, type: unknown): boolean {
  const told = VERBS.filter(([, verb]) => says(text, verb)).map(([direction]) => direction);
  const comesIn = (direction: unknown) => direction === 'received';
  return told.length > 0 && told.every((direction) => comesIn(direction) !== comesIn(type));
}

const AMOUNTS = russian`${AMOUNT}`;

/** How many have moved when an edit would set the quantity from `before` to `after`; null when the words don't say it. */
export function spokenChange(text: string, before: number, after: number): number | null {
  const said = allMatches(numeralsToDigits(text), AMOUNTS).map(({ groups }) => readAmount(groups?.amount));
  const difference = Math.abs(after - before);
  if (difference > 0 && said.includes(difference)) return difference;
  return after > 0 && said.includes(after) ? after : null;
}
