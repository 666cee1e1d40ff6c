import { replaceAllMatches, russian } from './russianPattern.ts';
import { ANY_UNIT } from './unitWords.ts';

/** Number words as they are dictated. A longer number is said from its largest part down: «двести тридцать пять». */
const NUMERALS = new Map<string, number>(
  Object.entries({
    // «Одни гнутые» and «на одной полке» count nothing.
    'один одна одну одно': 1,
    'полтора полторы': 1.5,
    'два две двух двум двое двоих двоим': 2,
    'три трех трёх трем трём трое троих троим': 3,
    'четыре четырех четырёх четырем четырём четверо четверых четверым': 4,
    'пять пяти пятеро пятерых пятерым пятерку пятёрку пяток': 5,
    'шесть шести шестеро шестерых шестерым полдюжины': 6,
    'семь семи семеро семерых': 7,
    'восемь восьми': 8,
    'девять девяти': 9,
    'десять десяти десяток десятку': 10,
    'одиннадцать одиннадцати': 11,
    'двенадцать двенадцати дюжина дюжину': 12,
    'тринадцать тринадцати': 13,
    'четырнадцать четырнадцати': 14,
    'пятнадцать пятнадцати пятнашку': 15,
    'шестнадцать шестнадцати': 16,
    'семнадцать семнадцати': 17,
    'восемнадцать восемнадцати': 18,
    'девятнадцать девятнадцати': 19,
    'двадцать двадцати двадцатку': 20,
    'тридцать тридцати тридцатку': 30,
    сорок: 40,
    'пятьдесят пятидесяти полтинник полтос полсотни': 50,
    'шестьдесят шестидесяти': 60,
    'семьдесят семидесяти': 70,
    'восемьдесят восьмидесяти': 80,
    девяносто: 90,
    'сто сотня сотню сотку стольник': 100,
    'полтораста полутораста': 150,
    двести: 200,
    триста: 300,
    четыреста: 400,
    'пятьсот пятихатка пятихатку': 500,
    шестьсот: 600,
    семьсот: 700,
    восемьсот: 800,
    девятьсот: 900,
  }).flatMap(([words, value]) => words.split(' ').map((word): [string, number] => [word, value])),
);

/** «Крем для пяток» counts nothing. */
const WORD_OR_GAP = /(?:для|без|от) пяток|[а-яё]+|[^а-яё]+/gi;

/** «пол-литра», «полкило», «полтысячи», but «пол-литровая банка» */
const HALF_OF = russian`(?<before>^|[^а-яё])пол[- ]?(?=(?:[а-яё]{3,9}[аи]|кило|тонны)\>)(?=${ANY_UNIT}|(?:дюйма|миллиона|тысячи)\>)`;
/** «две с половиной» */
const AND_A_HALF = /(\d) с половиной(?![а-яё])/gi;

/** «через двадцать пять минут» → «через 25 минут» */
export function numeralsToDigits(text: string): string {
  const known = lastRead.get(text);
  if (known !== undefined) return known;
  const digits = writeDigits(text);
  if (lastRead.size >= REMEMBERED) lastRead.clear();
  lastRead.set(text, digits);
  return digits;
}

/** Dozens of rules ask for the same few forms of a message, and a long one takes a while. */
const lastRead = new Map<string, string>();
const REMEMBERED = 10;

function writeDigits(text: string): string {
  const words: string[] = replaceAllMatches(text, HALF_OF, '$<before>0,5 ').match(WORD_OR_GAP) ?? [];
  let digits = '';
  for (let at = 0; at < words.length; at += 1) {
    let value = NUMERALS.get(words[at].toLowerCase());
    if (value === undefined) {
      digits += words[at];
      continue;
    }
    let next = continuation(value, words, at);
    while (next) {
      value += next;
      at += 2;
      next = continuation(next, words, at);
    }
    // «сорок пятой квартире»
    const last = /^\s+$/.test(words[at + 1] ?? '') && value >= 20 && value % 10 === 0 ? words[at + 2] : undefined;
    if (last && ORDINAL.test(last)) {
      const ones = ORDINALS.findIndex((begins) => last.toLowerCase().startsWith(begins)) + 1;
      digits += `${value + ones}-${last.slice(-2)}`;
      at += 2;
      continue;
    }
    // «№80 сотню» are two numbers, and not 80 100.
    if (/\d\s+$/.test(words[at - 1] ?? '')) digits = `${digits.trimEnd()}\u2009`;
    // «полтора» with a point would read as the first of May.
    digits += String(value).replace('.', ',');
    // «два 104»
    if (/^\s+\d/.test(words[at + 1] ?? '')) words[at + 1] = `\u2009${words[at + 1].trimStart()}`;
  }
  return digits
    .replace(AND_A_HALF, '$1,5')
    .replace(IN_PACKS, multiplied)
    .replace(WITH_THOUSANDS, added)
    .replace(A_THOUSAND, (found, before: string) => (/\d/.test(before) ? found : `${before}1000`));
}

/** «дал тысячу», but not «21 тысячу» */
const A_THOUSAND = /(^|\d ?|[^а-яё\d])(?:тысячу|тыщу)(?![а-яё])/gi;

/** «два десятка», «полторы сотни», but «двадцать сотов» */
const IN_PACKS = /\b(\d+(?:,\d+)?) (десятк|дюжин|сот(?=н|ен))[а-яё]{0,2}(?![а-яё])/gi;
const PACKS: Record<string, number> = { десятк: 10, дюжин: 12, сот: 100 };
const multiplied = (_: string, count: string, pack: string): string =>
  String(Number(count.replace(',', '.')) * PACKS[pack.toLowerCase()]).replace('.', ',');

/** «три тысячи двести», «тысячу сто»; «тысяч 200» are about 200 thousand, and «2 тысячи 12 роз» two amounts */
const WITH_THOUSANDS =
  /(?:\b(\d+(?:,\d+)?) (?:(?:тысяч|тыщ)[аиу]?|тыс\.?)|(?:тысяч|тыщ)[ау]) (\d{3}|\d{2}(?= ?(?:р(?:уб|\.|(?![а-яё]))|₽)|$))(?!\d|[.,]\d|[а-яё])/gi;
const added = (found: string, thousands = '1', rest: string): string =>
  thousands.includes(',') ? found : String(Number(thousands) * 1000 + Number(rest));

const ORDINAL =
  /^(?:перв|втор|трет|четв[её]рт|пят|шест|седьм|восьм|девят)(?:ый|ий|ой|ая|ую|ое|ого|ому|ом|ым|ых|ые|ью|ья|ье|ьего|ьей|ьем)$/i;
const ORDINALS = ['перв', 'втор', 'трет', 'четв', 'пят', 'шест', 'седьм', 'восьм', 'девят'];

const TENTH = /т(?:ый|ая|ую|ое|ого|ому|ом|ым|ых|ые|ой)$/i;

const HUNDREDTH = /^([а-я]+)сот(?:ый|ая|ую|ое|ого|ому|ом|ым|ых|ые|ой)$/;
const HUNDREDS = new Map(
  ['двух', 'трех', 'четырех', 'пяти', 'шести', 'семи', 'восьми', 'девяти'].map((word, at) => [word, (at + 2) * 100]),
);

/** «пятый» → 5, «двадцатая» → 20; null for any other word. */
export const ordinalOf = (word: string): number | null =>
  ORDINAL.test(word)
    ? ORDINALS.findIndex((begins) => word.toLowerCase().startsWith(begins)) + 1
    : (HUNDREDS.get(word.toLowerCase().replace('ё', 'е').match(HUNDREDTH)?.[1] ?? '') ??
      ((TENTH.test(word) && NUMERALS.get(word.toLowerCase().replace(TENTH, 'ть'))) || null));

/** «восьмая квартира» → «8 квартира» */
export const ordinalsToDigits = (text: string): string =>
  text.replace(/[а-яё]{5,}/gi, (word) => String(ordinalOf(word) ?? word));

const SIZES = new Map<string, number | string>([...NUMERALS, ['пол', '0,5'], ['полу', '0,5']]);
const SIZED =
  /(^|[^а-яё])(\d*)-?([а-яё]*?)-?(?:(?:милли|санти)?метр|литр|(?:кило)?грамм|тонн|дюйм|куб)ов(?:ый|ая|ую|ое|ого|ому|ом|ым|ых|ые|ой)(?![а-яё])/gi;

const CALLED_BY_SIZE = ['двой', 'трой', 'четвер', 'пятер', 'шестер', 'семер', 'восьмер', 'девят'];
const SIZE_NOUN = new RegExp(
  `(^|[^а-яё])(${CALLED_BY_SIZE.join('|').replaceAll('ер', '[её]р')})(?:к[аеиу]|кой|ками?|ках|[ое]к)(?![а-яё])`,
  'gi',
);

/** A size that is said in a word: «трёхлитровая банка», «двадцатая труба», «150ая» and «тройка» → «3 банка», «20 труба», «150» and «3». */
export const sizesToDigits = (text: string): string =>
  ordinalsToDigits(
    text
      .replace(SIZED, (word, before: string, digits: string, count: string) => {
        const size = count ? SIZES.get(count.toLowerCase()) : 1;
        return digits || size !== undefined ? `${before}${digits || size}` : word;
      })
      .replace(/(\d)-?(?:ая|ую|ой|ый|ые|ых|ка|ку)(?![а-яё])/gi, '$1')
      .replace(
        SIZE_NOUN,
        (_, before: string, size: string) =>
          `${before}${CALLED_BY_SIZE.indexOf(size.toLowerCase().replace('ё', 'е')) + 2}`,
      ),
  );

/** The part of a number that may follow: tens after hundreds, ones after tens. «два три» are two numbers. */
function continuation(value: number, words: readonly string[], at: number): number | undefined {
  const next = /^\s+$/.test(words[at + 1] ?? '') ? NUMERALS.get(words[at + 2]?.toLowerCase() ?? '') : undefined;
  const room = value >= 100 ? 100 : value >= 20 ? 10 : 0;
  return next !== undefined && next < room ? next : undefined;
}
