import { AMOUNT, readAmount } from '../../../core/text/amount.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { normalizeForMatch } from '../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import { hasQuestionForm } from '../requests/questions.ts';
import { isSmallTalk } from '../requests/smallTalk.ts';
import type { AnswerReader } from './intentTypes.ts';
import { unquoted } from './namePattern.ts';

/** How the answers to the parser's own questions are read. */

/** More are not shown in a question, so only these can be meant by their place. */
export const CHOICES_SHOWN = 4;

/**
 * The choices of a question in one order, wherever they are read from: whoever answers «второй» may have been asked by the
 * server and be heard by the device.
 */
export const inOrder = <Item>(items: readonly Item[], labelOf: (item: Item) => string): Item[] =>
  items.toSorted((one, other) => labelOf(one).localeCompare(labelOf(other), 'ru'));

const PLACE_IN_LIST = russian`^(?:№ ?)?(?<place>\d)(?:[-–]?[а-я]{1,2})?(?: ?\))?$|^(?<ordinal>перв|втор|трет|четверт|последн)[а-яё]{1,3}(?: (?:вариант|позици|счет|раздел|кас)[а-яё]{0,2})?$`;
const ORDINALS = ['перв', 'втор', 'трет', 'четверт'];
const SMALL_WORDS = russian`^(?:(?:ну|да|вот|наверное|пусть|давай|тот|та|то|ту|те|который|которая|которую|которые|где|бери|возьми|выбираю|выбери|на|во?|со?|из|для|к|по|у) ){1,4}`;

/** One of the things that the question has named: by its name, by its place in the list, or by what only it is called. */
export function oneOf<Item>(items: readonly Item[], namesOf: (item: Item) => readonly string[]): AnswerReader<Item> {
  return (words, isExact) => {
    const said = unquoted(words.replace(/\?+$/, '')).replace(SMALL_WORDS, '');
    const stems = nameStems(said);
    const called = items.map((item) => namesOf(item).map(nameStems));
    const only = (fits: (name: string) => boolean): Item[] => items.filter((_, index) => called[index].some(fits));

    const whole = only((name) => name === stems);
    if (whole.length > 0) return whole.length === 1 ? whole[0] : null;
    const placed = atPlace(items, said);
    const partly = stems ? only((name) => stems.split(' ').every((word) => name.split(' ').includes(word))) : [];
    // «2» of «Болт 2» and «Болт 3»: the name or the place?
    if (placed) return partly.every((item) => item === placed) ? placed : null;
    if (isExact || hasQuestionForm(words)) return null;
    if (partly.length > 0) return partly.length === 1 ? partly[0] : null;
    const named = only((name) => ` ${stems} `.includes(` ${name} `));
    return named.length === 1 ? named[0] : null;
  };
}

function atPlace<Item>(items: readonly Item[], said: string): Item | undefined {
  const { place, ordinal } = normalizeForMatch(said).match(PLACE_IN_LIST)?.groups ?? {};
  const shown = items.slice(0, CHOICES_SHOWN);
  if (ordinal === 'последн') return shown.at(-1);
  return shown[ordinal ? ORDINALS.indexOf(ordinal) : Number(place) - 1];
}

const COUNT = russian`^(?:(?:ровно|всего|пусть|давай|будет|количество|там|штук) ){0,2}${AMOUNT} ?(?:${UNIT_WORD}|руб[а-яё]{0,4}\.?|₽)?$`;

/** A number, also in words: «пять», «2,5 кг». */
export function amountIn(words: string): { written: string; amount: number } | null {
  const written = numeralsToDigits(words.replace(/[.!…]+$/, '').trim()).match(COUNT)?.groups?.amount;
  const amount = readAmount(written);
  return written && amount ? { written, amount } : null;
}

const NO_WORDS = russian`^(?:не знаю|хз|а что|что это|как это|не понял[а]?|зачем)\>|^(?:(?:ой|нет|точнее|вернее|то есть|в смысле|стой),? ){1,3}(?:не )?\d|^не \d.{0,40}\<а \d|^(?:дальше|далее|продолж[а-яё]{2,5}|пропусти(?:ть)?)$`;

/** Any words: a reason, a name. They may always mean something else, too. */
export const anyWords: AnswerReader<string> = (words, isExact) => {
  const said = unquoted(words);
  return isExact ||
    said.length < 2 ||
    said.length > 240 ||
    hasQuestionForm(said) ||
    says(said, NO_WORDS) ||
    amountIn(said) ||
    isSmallTalk(said) ||
    agreement(said, false)
    ? null
    : said;
};

const YES = russian`^(?:(?:да|ага|угу|ок|окей|хорошо|давай|конечно|верно|правильно|именно|подтвержд(?:аю|аем)|подтверди)(?:[, ]{1,3}|$)){0,2}(?:это деньги|деньги|создай|создавай|сделай|оформи|оформляй|запиши|записывай|поставь|заведи|пожалуйста|нужно|надо)?(?: задач[уи]| ее| его| так)?$`;

export const agreement: AnswerReader<true> = (words) => {
  const said = words.replace(/[.!…]+$/, '').trim();
  return said && says(said, YES) ? true : null;
};
