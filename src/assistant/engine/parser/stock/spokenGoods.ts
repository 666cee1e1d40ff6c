/*
 * Turns the words behind a first quantity into a list of counted items, plus who receives them or
 * a remark on them. Two splits are possible: a loose one before any number, and a strict one that
 * needs a comma or «и». The stock cards decide between them, and the words left behind the last
 * item go to splitTail.
 */
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { IntentContext } from '../intentTypes.ts';
import { splitTail } from './spokenTail.ts';
import { spokenUnit } from './units.ts';

export interface CountedGoods {
  /** 0 when none was said. */
  quantity: number;
  hint: string;
  /** The unit that was said with the quantity. */
  unit: string | null;
}

export interface SpokenGoods {
  goods: CountedGoods[];
  receiver: string;
  remark: string;
}

const NEXT_LISTED = russian`(?:,| и) (?=\d)`;
const NEXT_NUMBER = russian`(?:,| и|) (?=\d)`;
const COUNTED = russian`^${AMOUNT} ?(?:шт(?:ук[аие]?)?\>\.? ?)?(?<hint>.{2,80})$`;

/**
 * «2 дрели, 3 молотка и 1 000 саморезов Петрову». Dictated sentences have no commas, so the cards tell where one item
 * ends and what follows it: «24 молока 10 хлеба», «2 молока просрочка».
 */
export function readGoods({ quantity, hint, unit }: CountedGoods, { assets }: IntentContext): SpokenGoods {
  // Both splits and splitTail ask about the same words, so each answer is kept for the length of
  // one call.
  const known = new Map<string, boolean>();
  const isCard = (words: string) => {
    const answer = known.get(words) ?? findAssets(assets, words).length > 0;
    known.set(words, answer);
    return answer;
  };
  // A hint that names a card as a whole is not split, even with a number inside.
  if (!hint.includes(' ') || isCard(hint)) return { goods: [{ quantity, hint, unit }], receiver: '', remark: '' };

  const read = (pattern: RegExp) => {
    const [first, ...more] = hint.split(pattern);
    const goods = [{ quantity, hint: first, unit }, ...more.map(countedGoods)];
    const last = goods[goods.length - 1];
    if (isCard(last.hint)) return { goods, receiver: '', remark: '' };
    const { head, receiver, remark } = splitTail(last.hint, isCard);
    last.hint = head;
    return { goods, receiver, remark };
  };
  const spoken = read(NEXT_NUMBER);
  // «молока 10 хлеба» with quantity 24 gives 24 «молока» and 10 «хлеба» if both have cards. One
  // unknown item or a quantity of 0 rejects the loose split.
  return spoken.goods.every((item) => item.quantity && isCard(item.hint)) ? spoken : read(NEXT_LISTED);
}

function countedGoods(words: string): CountedGoods {
  const counted = words.match(COUNTED)?.groups;
  return { quantity: readAmount(counted?.amount) ?? 0, hint: counted?.hint ?? words, unit: spokenUnit(words) };
}
