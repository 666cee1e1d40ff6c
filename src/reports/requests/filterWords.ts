import { normalizeText } from '../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../core/text/russianPattern.ts';
import { isReportStopWord, type JargonMap, jargonName } from '../../core/text/searchTerms.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { DAY_OF_MONTH, WRITTEN_DATE } from './dayRequests.ts';
import { ANY_GOODS, MOVEMENTS, PERIOD_WORDS, SHEET_PARTS } from './requestWords.ts';

const MONEY = russian`бюджет|деньг|касс|₽|руб`;

export const mentionsMoney = (text: unknown): boolean => says(text, MONEY);

const EXCLUSION = russian`\<(?:без|кроме|исключая) (?<word>[\w./-]{2,32})`;

/** What follows "без" and switches a part of the report off instead of naming an item. */
const REPORT_PARTS = russian`^(?:${SHEET_PARTS}|${MOVEMENTS}|денег|касс|фильтра)`;

/** It also takes away parts of the sheet, so only the name of an item counts behind it. */
const REMOVAL = russian`\<убери (?!блок|колонк|фильтр\>|из\>)(?<word>[\w./-]{2,32})`;

/** «кроме проводов», «убери провода» → the word that names the item */
export function parseExcludeTokens(text: unknown): string[] {
  const wordsOf = (shape: RegExp) => allMatches(normalizeText(text), shape).map((match) => match.groups?.word ?? '');
  const words = [...wordsOf(EXCLUSION), ...wordsOf(REMOVAL).filter(isItemWord)];
  return [...new Set(words.filter((word) => !says(word, REPORT_PARTS)))];
}

/** Blocks and columns of the sheet. On their own these words name goods: «отчёт по блокам». */
const SHEET_PART = russian`\<(?:все|добавь|припиши|вставь|убери|скрой|верни) (?:блок|колонк)\w{0,3}`;
const DAY_WORD = russian`позавчера|вчера|сегодня`;
/** What the period is read from. Some of its words also name goods («время», «лет», «первый»), so the phrase counts. */
const PERIOD_PHRASE = russian`все ?время|\<в мае\>|\d ?(?:лет|году?|года|г|сут[а-я]{0,3})\>|\<(?:[1-4]-?[а-я]{1,2}|(?:перв|втор|трет|четверт)[а-я]{2,3}|iv|i{1,3}) квартал|\<году\>|\d-(?:е|го)\>`;

/** «Июльский отчёт» */
const OF_MONTH = '(?:январ|феврал|март|апрел|май|июн|июл|август|сентябр|октябр|ноябр|декабр)(?:ь|ов)?ск';

/** Words that describe the report itself. A token that begins with one of them names no item. */
const REPORT_WORDS = russian`^(?:${`какие какой какая какое каким что вчера позавчера сегодня отчет пдф pdf скинь нам
  мне файл лист сводк выписк аналитик таблиц день смен все только без кроме как для выгруз сформир сгенерир сделай
  создай создам скачай дай убери верни скрой добавь обнови пересобери переделай поменяй измени документ формат задач
  склад excel xlsx xls a4 число прошл последн текущ предыдущ покажи отправ сохран сделать составь подготов напиши
  пожалуйста плиз можно нужн надо хочу раздел полк полн лишь накладн инвентаризац ведомост опис[ьи] каталог
  спис(?:ок|к) реестр [эе]ксел`.split(/\s+/)}|${SHEET_PARTS}|${MOVEMENTS}|${ANY_MONTH}|${OF_MONTH}|${PERIOD_WORDS})`;

/** Short words that many names begin with ("винты", "наушники", "маркеры"): they count only when they stand alone. */
const SMALL_WORDS = new Set([
  'за',
  'в',
  'во',
  'до',
  'на',
  'по',
  'и',
  'или',
  'но',
  'теперь',
  'год',
  'года',
  'час',
  'часа',
  'часов',
]);

/** The words of a report request that say which items are wanted. */
export function parseIncludeTokens(text: unknown): string[] {
  const rest = [EXCLUSION, REMOVAL, SHEET_PART, PERIOD_PHRASE, WRITTEN_DATE, DAY_OF_MONTH, DAY_WORD].reduce(
    (left, pattern) => replaceAllMatches(left, pattern, ' '),
    normalizeText(text),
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
  russian`\<(?:по|остат(?:ок|к[иа])(?! ${ANY_GOODS})) (?<word>[\w./-]{3,32})`,
];

/** The one word a request is about («отчёт по винтам»), by the name the workspace's records use. */
export function parseSubjectFilter(text: unknown, jargon?: JargonMap | null): string | null {
  const request = normalizeText(text);
  const word = SUBJECTS.flatMap((shape) => allMatches(request, shape))
    .map((match) => match.groups?.word ?? '')
    .find(isItemWord);
  return word ? normalizeText(jargonName(word, jargon) ?? word) : null;
}
