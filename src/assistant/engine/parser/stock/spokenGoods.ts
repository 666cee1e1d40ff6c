import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { says } from '../../../../reports/requests/requestWords.ts';
import type { IntentContext } from '../intentTypes.ts';
import { isReceiver } from './places.ts';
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

/** «сгорели», «просрочка», «принял Петров»: words behind the goods that say what happened to them. */
const REMARK = russian`^(?:просроч|срок\>|истек|брак|бой\>|порч|недостач|усушк|слома|разби|порва|испорч|поврежд|из-за|так как|по \d|[а-яё]{2,20}[аеиоуыя]л[аои]?(?:сь|ся)?(?:\s|$))`;

/**
 * «2 дрели, 3 молотка и 1 000 саморезов Петрову». Dictated sentences have no commas, so the cards tell where one item
 * ends and what follows it: «24 молока 10 хлеба», «2 молока просрочка».
 */
export function readGoods({ quantity, hint, unit }: CountedGoods, { assets }: IntentContext): SpokenGoods {
  const known = new Map<string, boolean>();
  const isCard = (words: string) => {
    const answer = known.get(words) ?? findAssets(assets, words).length > 0;
    known.set(words, answer);
    return answer;
  };
  if (!hint.includes(' ') || isCard(hint)) return { goods: [{ quantity, hint, unit }], receiver: '', remark: '' };

  const read = (pattern: RegExp) => {
    const [first, ...more] = hint.split(pattern);
    const goods = [{ quantity, hint: first, unit }, ...more.map(countedGoods)];
    const last = splitTail(goods[goods.length - 1].hint, isCard);
    goods[goods.length - 1].hint = last.hint;
    return { goods, receiver: last.receiver, remark: last.remark };
  };
  const spoken = read(NEXT_NUMBER);
  return spoken.goods.every((item) => item.quantity && isCard(item.hint)) ? spoken : read(NEXT_LISTED);
}

function countedGoods(words: string): CountedGoods {
  const counted = words.match(COUNTED)?.groups;
  return { quantity: readAmount(counted?.amount) ?? 0, hint: counted?.hint ?? words, unit: spokenUnit(words) };
}

/** «дрели Иванову», «молока просрочка»: the item without what is said about it, when that leaves the name of a card. */
function splitTail(hint: string, isCard: (words: string) => boolean): Omit<SpokenGoods, 'goods'> & { hint: string } {
  const words = hint.split(/\s+/);
  for (let length = words.length - 1; length > 0 && !isCard(hint); length -= 1) {
    const tail = words.slice(length).join(' ');
    const isRemark = says(tail, REMARK);
    const name = words.slice(0, length).join(' ');
    if ((isRemark || isReceiver(tail)) && isCard(name)) {
      return { hint: name, receiver: isRemark ? '' : tail, remark: isRemark ? tail : '' };
    }
  }
  return { hint, receiver: '', remark: '' };
}
