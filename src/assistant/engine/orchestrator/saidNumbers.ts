import { nameStems } from '../../../core/text/matchNames.ts';
import { numeralsToDigits, ordinalsToDigits } from '../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { withoutPeriod } from '../../../reports/period/spokenPeriods.ts';
import { clearlyNamed, listenExactly } from './heard.ts';

const NUMBER =
  /(?<number>\d{1,3}(?:[ \u00a0\u202f]\d{3}(?!\d)){1,4}(?:,\d{1,2}(?!\d))?|\d{1,15}(?:[.,]\d{1,6})?)(?: ?(?:(?<thousands>ты[сщ]|косар|т\.? ?р(?:уб[а-яё]*)?(?![а-яё])|[кk](?![а-яёa-z]))|(?<millions>млн|миллион|лям(?:а|ов)?(?![а-яё]))))?/gi;
/** What people say in place of a number. */
const WORDS: readonly [said: RegExp, number: number][] = [
  [russian`\<(?:пар[ауы]|парочк[ауи]|об[ае]|обоих|обеих|обоим|обеим)\>`, 2],
  [russian`\<(?:пол\>|половин|пополам)`, 0.5],
  [russian`\<десят(?:ок|ка)\>`, 10],
  [russian`\<треть\>`, 1 / 3],
  [russian`\<четверть\>`, 0.25],
  [russian`\<(?:сот[кнь]|процент)|%`, 0.01],
  [russian`\<(?:тысячу|тыщу|косарь)\>`, 1000],
  [russian`\<(?:миллион|лям)\>`, 1_000_000],
];

const ROW_OF_NUMBERS = /(,)?\d{1,15}(?:\.\d{1,6})?(?:,\d{1,15}(?:\.\d{1,6})?){1,50}(,(?=\S))?/g;

/** «Звонок,7,140» of a list has two numbers, and «7,14» is one. */
const withFieldsApart = (text: string): string =>
  text.replace(ROW_OF_NUMBERS, (row, before, behind) =>
    before || behind || row.split(',').length > 2 ? row.replaceAll(',', '; ') : row,
  );

/** The numbers of a text as they are most likely meant: «38 400» is one, and «по 80» is what each of several has. */
const numbersTold = (text: string) =>
  [...numeralsToDigits(withFieldsApart(text)).matchAll(NUMBER)].map(
    ({ 0: { length }, groups = {}, index, input }, at) => {
      const number = Number(groups.number.replace(/\s/g, '').replace(',', '.'));
      const isOfEach = at > 0 && input.startsWith(' по ', index - 4);
      return {
        written: groups.number,
        before: input.slice(Math.max(0, index - 10), index),
        after: input.slice(index + length, index + length + 5),
        isOfEach,
        amount: number * (groups.thousands ? 1000 : groups.millions ? 1e6 : 1),
      };
    },
  );

export const amountsIn = (text: string): number[] => numbersTold(text).map(({ amount }) => amount);

/** What is never the whole: «2 мешка по 15 кг», «25 шаров по 80». */
export const amountsOfEach = (text: string): number[] =>
  numbersTold(text).flatMap(({ isOfEach, amount }, at, all) =>
    isOfEach && all[at - 1].amount > 1 && all.filter((one) => one.amount === amount).length === 1 ? amount : [],
  );

/** «Ещё 2 такие»: a smaller number of an earlier message counts something, unless it was told as a price. */
const LEAST_PRICE = 100;
const COSTS = russian`\<(?:по|сто[ия]т|цен[аеу]) $`;
const IN_ROUBLES = russian`^ ?(?:руб|р\>|₽)`;

/** What something may cost, as far as a text tells. */
export const pricesIn = (text: string): number[] =>
  numbersTold(text).flatMap(({ amount, before, after }) =>
    amount >= LEAST_PRICE || says(before, COSTS) || says(after, IN_ROUBLES) ? amount : [],
  );

/** Every number that a text names, in figures or in words. */
export function numbersIn(text: string): number[] {
  const told = numbersTold(text);
  // «Пелёнки 60х90 200 штук»
  const last = told.flatMap(({ written }) => (/\s/.test(written) ? Number(written.slice(-3)) : []));
  // «12 магнитов по 150 и 3 карты по 300»
  const total = told.reduce((sum, one, at) => sum + (one.isOfEach ? told[at - 1].amount * one.amount : 0), 0);
  const words = WORDS.flatMap(([word, number]) => (says(text, word) ? number : []));
  return [...amountsIn(text), ...last, ...words, ...(total ? [total] : [])];
}

/** Of a long text any number could be made of some two, and it is compared with thousands of goods. */
const MOST_COMPARED = 60;

const THING = '(?:[а-яё]{2,20}(?:[иы]х|[иы]е|[ая]я|ой|ую|ый|ое|ого|ей) )?[а-яё]{3,20}';
/** «5 кг масла», «масла 5», «4 катушки ниток», but not «на двух полках» */
const COUNTED_THING = russian`(?:\<(?<at>на|во?|по|из|до|от|за|к|со?|через) )?(?<count>\d{1,9}(?:,\d{1,3})?)(?: ?(?:${UNIT_WORD} )?(?<thing>${THING})(?: (?<held>${THING})\>(?! \d))?)?`;

/** «Краски синей 5», «краски ушло 5», «краска — 5», «краска (5)» */
const BEFORE_COUNT = russian`\<(?<words>(?:[а-яё]{3,20} )?(?<nearest>[а-яё]{3,20})) ?[-–—:(]? ?$`;
const LONGEST_BEFORE = 50;
/** «4 звонка и 3 цепи», «6 педалей, ещё 2 фонаря», «4 звонка, а Олег 3 цепи» */
const LISTED = russian`^(?:,| и)(?: (?:и|а|также|еще)){0,2}(?: [а-яё]{2,20})? ?$`;

/** What a text counts, with the goods that it clearly means. Behind their name a number may also be what they cost. */
export function goodsCounted(text: string, items: readonly Asset[]) {
  const goods = items.filter(({ kind }) => kind === 'goods');
  // Each line of a list stands for itself.
  const told = numeralsToDigits(text).replaceAll('\n', ', ');
  const counted = allMatches(told, COUNTED_THING).slice(0, MOST_COMPARED);
  return counted.flatMap(({ index = 0, groups: { at, count, thing: next = '', held = '' } = {} }, place) => {
    const last = counted[place - 1];
    const isListed = last !== undefined && says(told.slice((last.index ?? 0) + last[0].length, index), LISTED);
    const before = told.slice(Math.max(0, index - LONGEST_BEFORE), index);
    const { words = '', nearest = '' } = before.match(BEFORE_COUNT)?.groups ?? {};
    // «Вёсла 2 канат 5»: nobody has 2 ropes.
    const isBehind = goods.some(({ name }) => listenExactly(nearest)(name).length > 0);
    const candidates = [isBehind ? nearest : next, words, held];
    const thing = candidates.find((called) => clearlyNamed(goods, called)) ?? (isBehind ? '' : next);
    const counts = { count: Number(count.replace(',', '.')), goods: clearlyNamed(goods, thing) };
    return at || !thing ? [] : { thing, ...counts, mayCost: ![next, held].includes(thing), isListed };
  });
}

/** «Квартира №7», «2-й этаж», but not «Собрать 2 стола» */
const LABELLED = russian`\<(?![а-яё]{2,20}т[ьи]\>)(?<thing>[а-яё]{3,20}) (?:№ ?)?(?<label>\d{1,4})\>|\<(?<place>\d{1,4})-[а-яё]{1,2} (?<placed>[а-яё]{3,20})`;
const BESIDE_LABEL = russian`(?<number>\d)-[а-яё]{1,2}\>|\<номер\>`;

const FLAT = russian`\<кв\.? ?(?=\d)`;

/** The number by which a text calls another thing of the same kind: «квартира 8» is no «Квартира №7». */
export function otherLabel(name: string, text: string, amounts: readonly number[]): string | undefined {
  for (const { groups = {} } of allMatches(name, LABELLED)) {
    const told = ordinalsToDigits(withoutGroups(withoutPeriod(numeralsToDigits(text))));
    const thing = nameStems(groups.thing ?? groups.placed);
    // «Номер 205» of a hotel is no «Номер 204».
    const plain = replaceAllMatches(told, BESIDE_LABEL, (found, { number }) =>
      number ? `${number} ` : thing === nameStems(found) ? found : ' ',
    );
    const words = nameStems(plain.replace(FLAT, 'квартира ')).split(' ');
    const labels = words.flatMap((word, at) => (word === thing ? [words[at - 1], words[at + 1]] : []));
    // «Касса 500», «касса 2 тысячи»
    const isLabel = (word: string) => /^\d{1,4}$/.test(word) && !amounts.some((one) => [1, 1000].includes(one / +word));
    const other = labels.find(isLabel);
    if (other && !words.includes(groups.label ?? groups.place)) return other;
  }
  return undefined;
}

/** «28 000» → «28000» */
export const withoutGroups = (text: string): string => text.replace(/(\d)[ \u00a0\u202f](?=\d{3}(?!\d))/g, '$1');

const LONG_NUMBER = /\d(?:[ ()\u00a0-]{0,2}\d){4,}/g;

/** Sums, phones and the like by their last digits, without what stands between: «+7» and «8» begin the same phone. */
export const longNumbersIn = (text: string): string[] =>
  (text.match(LONG_NUMBER) ?? []).map((number) => number.replace(/\D/g, '').slice(-10));

/**
 * Tells whether a number is one of those said or counted in the records, or what two of them make together. Of what is
 * there something goes, comes or is a part: nobody multiplies it.
 */
export function followingFrom(said: readonly number[], counted: readonly number[] = []): (number: number) => boolean {
  const some = said.slice(0, MOST_COMPARED);
  const known = [
    ...said,
    ...counted,
    ...some.flatMap((one, at) =>
      some
        .slice(at + 1)
        .flatMap((other) => [one + other, Math.abs(one - other), one * other, one / other, other / one]),
    ),
    ...counted.flatMap((whole) =>
      some.flatMap((one) => [whole + one, Math.abs(whole - one), one < 1 ? whole * one : whole / one]),
    ),
  ];
  return (number) => known.some((one) => Math.abs(one - number) < 0.006);
}
