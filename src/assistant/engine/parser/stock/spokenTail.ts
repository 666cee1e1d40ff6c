import { russian, says } from '../../../../core/text/russianPattern.ts';

const CAPITALIZED = /^[А-ЯЁ][а-яё]+(?:\s[А-ЯЁ][а-яё]+)?$/;
/** Dictated names have no capitals: «иванову», «бригаде», «анне орловой». Adjectives end otherwise: «белую», «красные». */
const DATIVE = /^[а-яё]+(?:[^аеиоуыюя]у|[^аеиоуыя]ю|[^аеиоуыя]е)(?:\s[а-яё]+(?:[^аеиоуыюя]у|ой))?$/i;

/** Whether words behind an item or a place tell who gets the goods. */
export const isReceiver = (words: string): boolean => CAPITALIZED.test(words) || DATIVE.test(words);

/** «сгорели», «просрочка», «принял Петров», «по 50 рублей»: what happened to the goods, or what they cost. */
const REMARK = russian`^(?:просроч|намок|промок|засох|протух|прокис|замерз|срок\>|истек|брак|бой\>|порч|недостач|усушк|слома|разби|порва|испорч|поврежд|из-за|так как|по \d|[а-яё]{2,20}[аеиоуыя]л[аои]?(?:сь|ся)?(?:\s|$))`;

export interface SpokenTail {
  /** The words without what follows them. */
  head: string;
  tail: string;
  receiver: string;
  remark: string;
}

/** Dictated sentences have no commas: «дрели Иванову», «молока просрочка». The head must be something that is known. */
export function splitTail(said: string, isKnown: (head: string) => boolean): SpokenTail {
  const words = said.trim().split(/\s+/);
  for (let length = words.length - 1; length > 0; length -= 1) {
    const tail = words.slice(length).join(' ');
    const isRemark = says(tail, REMARK);
    const head = words.slice(0, length).join(' ');
    if ((isRemark || isReceiver(tail)) && isKnown(head)) {
      return { head, tail, receiver: isRemark ? '' : tail, remark: isRemark ? tail : '' };
    }
  }
  return { head: said.trim(), tail: '', receiver: '', remark: '' };
}
