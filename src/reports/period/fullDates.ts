import { ordinalOf } from '../../core/text/numerals.ts';
import { replaceAllMatches, russian } from '../../core/text/russianPattern.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { datesInDigits, eachWithMonth } from '../../core/time/spokenDates.ts';

/** «конец 26 года», though «22 года» are a length, and «с 25 декабря 25 по» */
const SHORT_YEAR = russian`(?<part>(?:начал[оа]|кон(?:ец|ца)) (?=\d\d года)|\<${ANY_MONTH} (?=\d\d (?:по|до)\>))(?<year>\d\d)`;
/** «за тридцатое», «с первого по третье» */
const ORDINAL_DAY = russian`\<(?<before>за|со?|по|до|и) (?<day>[а-я]{2,14}(?:ое|ье|его|ого))(?=[.?!]?$| (?:по|до|и)\>)`;
/** «за 30 и 31», «за 30, 31 число» */
const TWO_DAYS = russian`\<за (?<day>\d{1,2})(?:-?(?:е|го))?(?<joint>,? и|,) (?<last>\d{1,2})(?:(?:-?(?:е|го))? числ[а-я]{1,2}|-(?:е|го)\>|(?=[.?!]?$))`;
const BARE_DAYS = russian`\<(?:с|за(?= ?\d{1,2} ?(?:[–—]|- ?\d{1,2} числ))) (?<day>\d{1,2})(?:-?(?:е|го))? ?(?:по|до|[–—-]) ?(?<last>\d{1,2})(?:-?(?:е|ое|го))?(?: числ[а-я]{1,3})?(?![\dа-я./-])`;

/** Dates as they can be read one by one: «25 и 26 янв.» → «25 января и 26 января», «с пятого по десятое» → «с 5-го по 10-го» */
export function withFullDates(said: string): string {
  const inFull = replaceAllMatches(datesInDigits(said), SHORT_YEAR, '$<part>20$<year>');
  const text = replaceAllMatches(inFull, ORDINAL_DAY, (found, { before, day = '' }) => {
    const number = ordinalOf(day);
    return number ? ` ${before} ${number}-го` : found;
  });
  const listed = replaceAllMatches(
    eachWithMonth(text),
    TWO_DAYS,
    (_, { day, joint, last }) => ` за ${day}-е${joint} ${last}-е`,
  );
  return replaceAllMatches(listed, BARE_DAYS, (_, { day, last }) => ` с ${day}-го по ${last}-го`);
}
