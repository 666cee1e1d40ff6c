import { russian } from '../../core/text/russianPattern.ts';
import { PAST } from '../../core/warehouse/movementTable.ts';
import { ASKED_MOVEMENT, movementWords } from '../../core/warehouse/movementWords.ts';

/** Word lists that the classifiers of this folder share. All of them are pieces for `russian` patterns. */

export const PDF = String.raw`пдф|\<pdf\>`;

/** Money given «под отчёт» and the account «Подотчёт» are no report. */
export const REPORT = '(?:^|[^д\\s] ?|[^о]д ?|[^п]од ?)отчет';

/** «на А4», «отчёт за неделю А4»: the page of a file. «Бумага А4» is goods. */
export const PAGE = `на лист|\\<(?:на|в|формат[а-яё]{0,2}) [aа]4\\>|(?:${REPORT}|сводк|ведомост|выписк).{0,60}\\<[aа]4\\>`;

/** «расход 500 с кассы, чек в файле» books money and asks for no report on it. */
export const MONEY_ORDER = '^(?:расход|приход|внеси|сними|переведи|оплати|выплати) \\d';

/** Who gets something: «Петру», «Юле», «Дарье». */
export const DATIVE = '(?:[а-яё]{2,30}[ую]|[а-яё]{1,30}[бвгдзклмнпрстфхцчшщ]е|[а-яё]{1,30}[лмрф]ье)';

/** Words for the stock as such: they name an item only where one is called so. */
export const ANY_GOODS = '(?:товар|материал|позиц|ресурс|штук|вещ)';

/** What came, what went and what is left, as the parts of a sheet are called. «Уход» is a shelf of many a salon. */
export const PART_WORDS = { in: '(?:пришл|приход)', out: 'ушл', left: '(?:остал|остатк)' };
export const SHEET_PARTS = [...Object.values(PART_WORDS), 'бюджет'];

/** «Сколько краски взял Пётр»: what somebody takes was issued. */
export const TAKEN = `(?:забра|забира|взя|бра)${PAST}\\>`;

/** What moves goods, as a report calls it. */
export const MOVEMENTS = `(?:${movementWords(ASKED_MOVEMENT)}|${TAKEN})`;

/** Nobody eats money, and a sale or a purchase moves it the other way: the rent paid today is nothing that was sold. */
export const MOVES_GOODS = String.raw`\<(?:(?:съе|выпи|скорми)л|прода(?:[лнж]|ва[лн])|(?:за)?купил|покупал|(?:за|по)купк)`;

/** Words that measure a span of time and name no single day. */
export const PERIOD_WORDS = ['недел', 'месяц', 'квартал', 'полугод', 'дня', 'дней', 'сутк'];

export const SEND_PICTURE_PATTERN = russian`(?:скинь|пришли|покажи|дай|закинь|отправь).{0,24}(?:фотк[ауие]|фото(?![а-яё])|картинк|пикч|рисунк|изображен)`;
export const EXCEL = '(?:excel|\\<[эе]ксел)';
