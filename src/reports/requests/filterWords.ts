import { normalizeNameKey, normalizeText } from '../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../core/text/russianPattern.ts';
import { isReportStopWord, type JargonMap, jargonName } from '../../core/text/searchTerms.ts';
import { ANY_MONTH, MONTH_ADJECTIVE } from '../../core/time/monthNames.ts';
import { withoutPeriod } from '../period/spokenPeriods.ts';
import { ANY_GOODS, MOVEMENTS, PART_WORDS, PERIOD_WORDS, SHEET_PARTS } from './requestWords.ts';

const MONEY = russian`бюджет|деньг|касс|₽|руб`;

export const mentionsMoney = (text: unknown): boolean => says(text, MONEY);

/** What follows "без" and switches a part of the report off instead of naming an item. */
const REPORT_PARTS = russian`^(?:${SHEET_PARTS}|${MOVEMENTS}|ден(?:ег|ьги)|касс|фильтра)`;

/** «кроме проводов», «убери масло сливочное» → the words that name the item */
export function parseExcludeTokens(text: unknown): string[] {
  const wordsOf = (shape: RegExp) =>
    allMatches(normalizeNameKey(text), shape).flatMap((match) => match.groups?.words?.split(/,? и |, /) ?? []);
  const words = [...wordsOf(EXCLUSION), ...wordsOf(REMOVAL).filter(isItemWord)];
  return [...new Set(words.filter((word) => !says(word, REPORT_PARTS)))];
}

const PART = `(?:${[...Object.values(PART_WORDS), MOVEMENTS].join('|')})[а-яё]{0,3}`;
const PART_ONLY = russian`\<(?:только|лишь) ${PART}(?: и ${PART})?`;

/** «Кроме цемента, только ушло»: what a report is to leave out, whatever else the request says. */
export const leftOutIn = (text: string): string =>
  [EXCLUSION, PART_ONLY].flatMap((wish) => allMatches(text, wish).map(([said]) => said.trim())).join(', ');

/** Blocks and columns of the sheet. On their own these words name goods: «отчёт по блокам». */
const SHEET_PART = russian`\<(?:все|добавь|припиши|вставь|убери|скрой|верни) (?:блок|колонк)\w{0,3}`;
/** Words that describe the report itself. A token that begins with one of them names no item. */
const REPORT_WORD = [
  ...`какие какой какая какое каким что сколько вчера позавчера сегодня одним\\> отчет пдф pdf скинь нам
  мне файл лист сводк пересменк операци[ийя]\\> чат\\> выписк аналитик таблиц день смен все только без кроме как для выгруз сформир сгенерир сделай
  создай создам скача(?:й|ть) дай убери верни скрой добавь обнови пересобери переделай поменяй измени документ формат задач
  склад excel xlsx xls a4 число прошл последн текущ предыдущ покажи отправ сохран сделать составь подготов напиши
  пожалуйста плиз срочно\\> сда[ейю] сдать можно нуж(?:н|ен) надо хочу раздел полк полн лишь накладн инвентаризац ведомост опис[ьи] каталог
  спис(?:ок|к) реестр [эе]ксел движени годов(?:ой|ая|ую)\\> (?:товар|позици|ресурс|материал)[а-яё]{0,4}\\> примечан комментар поставщик`.split(
    /\s+/,
  ),
  ...SHEET_PARTS,
  MOVEMENTS,
  ANY_MONTH,
  MONTH_ADJECTIVE,
  ...PERIOD_WORDS,
];
const REPORT_WORDS = russian`^${REPORT_WORD}`;

/** Short words that many names begin with ("винты", "наушники", "маркеры"): they count only when they stand alone. */
const SMALL_WORDS = new Set(
  'за в во до на по и или но же то тоже тот самое еще раз снова так больше меньше теперь должно давай оставь duroz год года час часа часов от из со ко об кто кого кому куда откуда'.split(
    ' ',
  ),
);

const WORD = String.raw`[\w./-]{2,32}`;
const ITEM_WORD = String.raw`(?!\d|исключая|(?:${REPORT_WORD.join('|')})|(?:${[...SMALL_WORDS].join('|')})\>)${WORD}`;
/** «Бокс 1», «Вода 0,5» */
const OWN_NUMBER = String.raw`(?: \d{1,5}(?:[.,]\d{1,3})?(?= ?(?:$|[,;]| и\>)))?`;
/** «масла сливочного» of «масла сливочного в pdf» */
export const ITEM_NAME = `${WORD}(?: ${ITEM_WORD}){0,3}${OWN_NUMBER}`;
/** «молока», «молока, риса и гречки» */
const ITEMS = String.raw`(?<words>${ITEM_NAME}(?:(?:, ${ITEM_NAME}){0,5},? и (?!(?:в|на|за|с|по|без|кроме|только)\>)${ITEM_NAME})?)`;
const EXCLUSION = russian`\<(?:без|кроме|исключая) ${ITEMS}`;
/** It also takes away parts of the sheet, so only the name of an item counts behind it. */
const REMOVAL = russian`\<(?:убери|скрой) (?!блок|колонк|фильтр\>|из\>)${ITEMS}`;

const NOT_WANTED = '(?:исключи|не (?:включай|показывай|учитывай|выводи|надо|нуж(?:ен|н[аоы])))(?:те)?';
const LEFT_OUT = `(?:(?=${ITEM_WORD})${ITEM_NAME}(?: и ${ITEM_NAME})?|(?:${[...SHEET_PARTS, MOVEMENTS, 'деньг'].join('|')})[а-яё]{0,3})`;
/** «Стулья убери в гараж» is about the chairs. */
const ENDS_THERE = String.raw`(?= ?(?:$|[^\w\s])| (?:и|из|пожалуйста)\>)`;
const beforeVerb = (start: string, name: string) =>
  russian`(?<start>${start})(?<name>${name}) (?:тоже )?(?:${NOT_WANTED}|(?:убери|скрой)(?:те)?)${ENDS_THERE}`;
const WAYS_TO_LEAVE_OUT = [
  beforeVerb('^(?:(?:а|и) )?', `${LEFT_OUT}(?:, ${ITEM_NAME}){1,5} и ${ITEM_NAME}`),
  beforeVerb(String.raw`^|[^\w]`, LEFT_OUT),
  russian`(?<start>^|[^\w])(?:${NOT_WANTED}|убери ${MOVEMENTS}[а-яё]{0,3} по) (?<name>${LEFT_OUT})`,
];

/** «Сахар не надо», «не включай сахар», «убери расходы по кассе»: with «без» in place of all that. */
export const saidAsWithout = (text: string): string =>
  WAYS_TO_LEAVE_OUT.reduce(
    (said, way) =>
      replaceAllMatches(said, way, (found, { start, name = '' }) =>
        isReportStopWord(name.split(' ', 1)[0]) && !says(name, REPORT_PARTS) ? found : `${start}без ${name}`,
      ),
    text,
  );

/** The words of a report request that say which items are wanted. */
export function parseIncludeTokens(text: unknown): string[] {
  const rest = [EXCLUSION, REMOVAL, SHEET_PART].reduce(
    (left, pattern) => replaceAllMatches(left, pattern, ' '),
    withoutPeriod(String(text ?? '')),
  );
  const tokens = rest.split(/[^а-яa-z0-9./-]+/).filter(isItemWord);
  return [...new Set(tokens)];
}

function isItemWord(token: string): boolean {
  return (
    token.length >= 2 &&
    !SMALL_WORDS.has(token) &&
    !REPORT_WORDS.test(token) &&
    !isReportStopWord(token) &&
    /[^\d./-]/.test(token)
  );
}

const SUBJECTS = [
  russian`(?:какие|какой|какая|какое) (?<word>[\w./-]{3,32})`,
  russian`что за (?<word>[\w./-]{3,32})`,
  russian`\<(?:по(?! остат)|остат(?:ок|к[а-яё]{1,2})(?: (?:на|во?))?(?! ${ANY_GOODS})) (?<word>[\w./-]{3,32})`,
];

/** The one word a request is about («отчёт по винтам»), by the name the workspace's records use. */
export function parseSubjectFilter(text: unknown, jargon?: JargonMap | null): string | null {
  const request = withoutPeriod(String(text ?? ''));
  const word = SUBJECTS.flatMap((shape) => allMatches(request, shape))
    .map((match) => match.groups?.word ?? '')
    .find(isItemWord);
  return word ? normalizeText(jargonName(word, jargon) ?? word) : null;
}
