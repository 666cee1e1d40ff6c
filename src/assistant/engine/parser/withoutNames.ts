import { onceForEach } from '../../../core/records/onceForEach.ts';
import { nameStems, wordStem } from '../../../core/text/matchNames.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import { ANY_MONTH } from '../../../core/time/monthNames.ts';
import { anyMovementWord, movementWords } from '../../../core/warehouse/movementWords.ts';
import { namedInFull } from '../../../reports/namedInFull.ts';
import { tellsMovement } from '../../../reports/requests/movementRequests.ts';
import { FURTHER_ORDER } from './severalOrders.ts';

interface Named {
  name: string;
}

/** What the records of a workspace are called, as far as the caller knows. */
export interface KnownNames {
  assets?: readonly Named[];
  sections?: readonly Named[];
  tasks?: readonly { title: string }[];
  people?: readonly string[];
}

/** Letters of which no word consists, in the form of a name in the dative. */
const asNoWord = (name: string): string =>
  name.replace(/[\p{L}\p{N}]+/gu, (word) => 'ъ'.repeat(word.length - 1) + (word.length > 2 ? 'у' : 'ъ'));

/** Whatever follows is a letter, which orders nothing. */
const TEXT_READ = 500;

/**
 * A text in which no name of a record can be read, sign for sign as long as it was. Whatever decides the kind of a request
 * reads it so: «создай раздел Накладные» asks for no waybill, and «спиши 2 лосьона после бритья» is not for later.
 */
export function withoutNames(text: string, known: KnownNames): string {
  const readers = [hideNamedInFull, hideNewNames, hideShelves, hideGoods, hidePeople];
  const hidden = readers.reduce((rest, hide) => hide(rest, known), text.slice(0, TEXT_READ)) + text.slice(TEXT_READ);
  // «Отчёт за неделю» asks for one, also where a task is called so.
  return /[а-яё]/i.test(hidden.replace(/ъ+у?/g, '')) ? hidden : text;
}

type Hide = (text: string, known: KnownNames) => string;

const hidePart = (text: string, from: number, to: number): string =>
  text.slice(0, from) + asNoWord(text.slice(from, to)) + text.slice(to);

const titlesOf = onceForEach((tasks: readonly { title: string }[]) => tasks.map(({ title }) => ({ name: title })));

const hideNamedInFull: Hide = (text, { assets = [], sections = [], tasks = [] }) =>
  [sections, assets, titlesOf(tasks)]
    .flatMap((records) => namedInFull(text, records).places)
    .reduce((rest, { from, to }) => hidePart(rest, from, to), text);

const RECORD =
  '(?:раздел|полку|позици[юи]|товары?|материалы?|инструменты?|ресурсы?|активы?|счет|кассу|кошелек|фонд|бюджет|долг)';
const CHANGE = '(?:закр(?:ой|ыть)|заверши|отложи(?:ть)?|назначь|перенес(?:и|ти))(?:те)?';
/** What follows is called so, unless it begins with a preposition. */
const BEFORE_NAME = russian`\<(?:(?:переимен(?:уй|овать)|назови)(?:те)?(?: задачу)? |(?:${RECORD}:?|${CHANGE}(?: (?:${RECORD}|задачу))?) (?!(?:во?|на|за|по|со?|из|от|ко?|для|и|все|${RECORD}|задачу)\>))`;
/** Where a name ends, if not with the order. */
const GOES_ON = russian`[!?;:\n]|\.(?: |$)|\d ?${UNIT_WORD}|(?:,| и) (?:сразу )?(?:(?:провод|провед|оформ)[а-яё]{1,3}\>|${anyMovementWord()} \d)|,?\<(?:(?:серийн|описан|примечан|комментар|количеств|единиц)|(?:во?|на|со?|из|ко?|для) (?:раздел|полк|задач|склад|отчет|сводк|лист|таблиц|выписк)[а-яё]{0,2}\>)`;

/** A report speaks of shelves and goods, too: «за неделю, только полку Бар». */
const GIVES_NAME = russian`\<(?:созда|добав|заве[дс]|переимен|наз[ов]|закр|заверш|отлож|перенес|назнач|удал)`;

const hideNewNames: Hide = (text) => {
  if (!says(text, GIVES_NAME) && !tellsMovement(text)) return text;
  return allMatches(text, BEFORE_NAME).reduce((rest, before) => {
    const from = (before.index ?? 0) + before[0].length;
    const behind = rest.slice(from);
    const ends = [GOES_ON, FURTHER_ORDER].map((end) => behind.match(end)?.index ?? behind.length);
    return hidePart(rest, from, from + Math.min(...ends));
  }, text);
};

/** The words that such names begin with: «файлов» stands for «Файлы А4». */
const firstWords = onceForEach(
  (records: readonly Named[]) => new Set(records.map(({ name }) => nameStems(name).split(' ')[0])),
);

const hideWords = (text: string, where: RegExp, isName: (word: string) => boolean): string =>
  allMatches(text, where).reduce((rest, { index = 0, 0: found, groups }) => {
    const word = groups?.word ?? '';
    const to = index + found.length;
    return isName(word) ? hidePart(rest, to - word.length, to) : rest;
  }, text);

const ON_SHELF = russian`\<(?:раздел|полк)[а-яё]{0,2} [«"]?(?<word>[а-яё]{2,30})`;
const hideShelves: Hide = (text, { sections = [] }) =>
  hideWords(text, ON_SHELF, (word) => firstWords(sections).has(wordStem(normalizeText(word))));

const OF_GOODS = russian`(?:\d ?(?:${UNIT_WORD} )?|\<(?:сколько (?:(?:у нас|еще|осталось) ){0,2}|остаток |${movementWords(['order'])} ))(?<word>[а-яё]{4,30})`;
const hideGoods: Hide = (text, { assets = [] }) => {
  const isCounted = tellsMovement(text);
  return hideWords(text, OF_GOODS, (word) => isCounted || firstWords(assets).has(wordStem(normalizeText(word))));
};

const ANY_WORD = russian`\<(?<word>[а-яё]{3,30})`;
const MONTH = russian`^${ANY_MONTH}`;
const hidePeople: Hide = (text, { people = [] }) => {
  const names = new Set(people.flatMap((name) => nameStems(name).split(' ')));
  return names.size > 0
    ? hideWords(text, ANY_WORD, (word) => !says(word, MONTH) && names.has(wordStem(normalizeText(word))))
    : text;
};
