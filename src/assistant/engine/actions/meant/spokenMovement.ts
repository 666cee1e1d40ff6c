import { russian, says } from '../../../../core/text/russianPattern.ts';
import { amountsIn } from './amountAsSaid.ts';

export type Direction = 'received' | 'issued' | 'written_off';

const VERBS: [Direction, RegExp][] = [
  [
    'received',
    russian`\<(?:при|за|под|до)ве(?:з|зл)[а-яё]{0,3}\>|\<поступ(?:и|ле)|\<при(?:ехал|шл[оаи]\>|был|шел|няли)|\<(?:за)?купили|\<доставили|\<получили|\<приход\>`,
  ],
  [
    'written_off',
    russian`\<спи(?:са|ши)|\<(?:по)?рва(?:л|н)|\<порвал|\<разби(?:л|т)|\<испорти|\<вы(?:броси|броше|кину)|\<завя|\<треснул|\<протух|\<скис|\<лопну|\<сгни|\<просроч|\<пропал`,
  ],
  [
    'issued',
    russian`\<(?:из)?расходова|\<потрати|\<использова|\<истрати|\<(?:у|вы)шл[оаи]\>|\<выда(?:л|й|н|ть)|\<отда(?:л|й)|\<(?:за|раз)?бра(?:л|т)|\<взял|\<отгруз|\<увезли|\<прода(?:ли|л|на|но|н)\>|\<съел`,
  ],
];
/** Somebody has counted: the number is what there is, and nothing has moved. */
const COUNTED = russian`\<(?:пере|под|по)?счита|\<переве(?:си|ша)|\<инвентариз|\<оста(?:л|т)|\<теперь\>|\<стало\>|\<всего\>|\<по факту\>|\<на самом деле\>|\<исправь|\<поправь|\<измени|\<поставь`;

export const isCounted = (text: string): boolean => says(text, COUNTED);

/**
 * Which way goods have gone by the user's own words; null when they tell of no movement. «Спиши остаток» counts nothing,
 * though it leaves 0.
 */
export function spokenDirection(text: string, left?: number): Direction | null {
  if (isCounted(text) && left !== 0) return null;
  return VERBS.find(([, verb]) => says(text, verb))?.[0] ?? null;
}

/** «Вернули»: to us, or to the supplier. */
const RETURNED = russian`\<(?:воз)?верну`;

/** All ways that the user's words tell of. */
export const saidDirections = (text: string): Direction[] =>
  says(text, RETURNED) ? [] : VERBS.filter(([, verb]) => says(text, verb)).map(([direction]) => direction);

const TAKEN = russian`\<(?:за)?бра(?:л|т)|\<взял`;

/** «Забрали 20 мешков»: from our store, or from the supplier's. */
export const isLooselyTaken = (text: string): boolean => says(text, TAKEN);

/** How many have moved when an edit would set the quantity from `before` to `after`; null when the words don't say it. */
export function spokenChange(text: string, before: number, after: number): number | null {
  const said = amountsIn(text);
  const difference = Math.abs(after - before);
  if (difference > 0 && said.includes(difference)) return difference;
  return after > 0 && said.includes(after) ? after : null;
}
