export const MONTH_NAMES = [
  'Январь',
  'Февраль',
  'Март',
  'Апрель',
  'Май',
  'Июнь',
  'Июль',
  'Август',
  'Сентябрь',
  'Октябрь',
  'Ноябрь',
  'Декабрь',
];

/** As they stand behind a day: «5 марта». */
export const MONTHS = 'января февраля марта апреля мая июня июля августа сентября октября ноября декабря'.split(' ');

/** «5 мар» */
export const SHORT_MONTHS = MONTHS.map((name) => name.slice(0, 3));

/** A month in any grammatical case, also shortened, as a piece for `russian` patterns. «Майки» and «мартини» are goods. */
export const ANY_MONTH = String.raw`(?:(?:январ|феврал|апрел|июн|июл|сентябр|октябр|ноябр|декабр)(?:[ьяюе]|ем)|(?:март|август)(?:[ауе]|ом)?|ма(?:[йяюе]|ем)|янв|февр?|мар|апр|июн|июл|авг|сент?|окт|нояб?|дек)\>`;

/** «июльский» */
export const MONTH_ADJECTIVE =
  '(?:январ|феврал|март|апрел|май|июн|июл|август|сентябр|октябр|ноябр|декабр)(?:ь|ов)?ск[а-яё]{2,3}';

/** The index of the month that such a word names. */
export function monthFromRussianWord(word: string): number | undefined {
  const text = word.toLowerCase();
  const index = /^ма[йяюе]/.test(text) ? 4 : SHORT_MONTHS.findIndex((name) => text.startsWith(name));
  return index < 0 ? undefined : index;
}
