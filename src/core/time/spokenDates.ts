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
const DAYS_OF_A_MONTH = russian`(?<before>^|№ ?|\<(?:со?|от|за|на) |\d, ?|[^\d./-])(?<day>\d{1,2})(?:-?(?:е|го))?(?<joint>,? ?(?:по|до|или|и|[,–—-]) ?)(?<last>\d{1,2}(?:-?(?:е|ое|го))?)(?<month>${MONTH_OF_DATE})(?=(?<more>(?:,|,? (?:и|или|по)) ?\d)?)`;

/** «С 28 по 3 января» begins in December. Where less lies between, as in «с 10 по 5 марта», the days were confused. */
const DAYS_OVER_MONTH_END = 15;

/**
 * «25, 26 и 27 декабря» → «25 декабря, 26 декабря и 27 декабря», but «счёт №15 до 5 января» and «квартира 12, 5 января»
 * have a number of their own before the day.
 */
export function eachWithMonth(text: string): string {
  const fuller = replaceAllMatches(
    text,
    DAYS_OF_A_MONTH,
    (found, { before = '', joint = '', last = '', month, ...said }) => {
      const day = Number(said.day);
      const isOfMonthBefore = day - Number.parseInt(last, 10) > DAYS_OVER_MONTH_END;
      const isSpan = /по|[–—-]/i.test(joint) || /(?:со?|от) $/i.test(before);
      const isListed = /и/i.test(joint) || (/,/.test(joint) && (said.more || /\d|[а-я] $/i.test(before)));
      const areDays = isSpan || (isListed && (isOfMonthBefore || day < Number.parseInt(last, 10)));
      if (!areDays || before.startsWith('№')) return found;
      return `${before}${day}${isOfMonthBefore ? '-го' : month}${joint}${last}${month}`;
    },
  );
  return fuller === text ? text : eachWithMonth(fuller);
}
