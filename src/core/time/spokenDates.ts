import { numeralsToDigits, ordinalOf } from '../text/numerals.ts';
import { replaceAllMatches, russian } from '../text/russianPattern.ts';
import { ANY_MONTH, MONTHS, monthFromRussianWord } from './monthNames.ts';

const ORDINAL_DAY = russian`(?<before>^|[^а-яё])(?<day>[а-яё]{2,14}(?:ое|ье|его|ого|ому|ему)) (?<month>${ANY_MONTH}|числ[оау]\>)`;

const SHORT_MONTH = russian`(?<day>\d) (?<month>янв|февр?|мар|апр|июн|июл|авг|сент?|окт|нояб?|дек)\>\.?`;

/** «15.01.2027 г.», which is no weight */
const WITH_YEAR = russian`(?<date>\d{1,2}\.\d{1,2}\.)(?:20)?(?<year>\d\d) ?(?:г|года)\>\.?`;

/** Numbers in digits, those of dates too: «тридцатое декабря», «к пятому янв.» → «30 декабря», «к 5 января». */
export const datesInDigits = (text: string): string =>
  replaceAllMatches(
    replaceAllMatches(
      replaceAllMatches(numeralsToDigits(text), WITH_YEAR, '$<date>20$<year>'),
      ORDINAL_DAY,
      (found, { before, day = '', month }) => {
        const number = ordinalOf(day);
        return number && number <= 31 ? `${before}${number} ${month}` : found;
      },
    ),
    SHORT_MONTH,
    (_, { day, month = '' }) => `${day} ${MONTHS[monthFromRussianWord(month) ?? 0]}`,
  );

const MONTH_OF_DATE = `(?: ?(?:${ANY_MONTH})(?: \\d{4})?|\\.\\d{1,2}(?:\\.\\d{2,4})?\\>)`;
const DAYS_OF_A_MONTH = russian`(?<before>^|[^\d./-])(?<day>\d{1,2})(?:-?(?:е|го))?(?<joint>,? ?(?:по|до|или|и|[,–—-]) ?)(?<last>\d{1,2}(?:-?(?:е|ое|го))?)(?<month>${MONTH_OF_DATE})`;

/** «С 28 по 3 января» begins in December. Where less lies between, as in «с 10 по 5 марта», the days were confused. */
const DAYS_OVER_MONTH_END = 15;

/** «25, 26 и 27 декабря» → «25 декабря, 26 декабря и 27 декабря» */
export function eachWithMonth(text: string): string {
  const fuller = replaceAllMatches(text, DAYS_OF_A_MONTH, (_, { before, day, joint, last = '', month }) => {
    const isOfMonthBefore = Number(day) - Number.parseInt(last, 10) > DAYS_OVER_MONTH_END;
    return `${before}${day}${isOfMonthBefore ? '-го' : month}${joint}${last}${month}`;
  });
  return fuller === text ? text : eachWithMonth(fuller);
}
