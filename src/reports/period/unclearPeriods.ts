import { russian, textAfter } from '../../core/text/russianPattern.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { WEEKDAY } from '../../core/time/weekdayNames.ts';
import { type PeriodRule, unclearError } from './periodRule.ts';

const UNIT = `(?:дн(?:ей|я|и|ю)|недел|месяц|квартал|полугоди|год|лет\\>|${ANY_MONTH})`;
const VAGUE = `(?:пар[ауы]|нескольк[а-я]{1,2}|половин[аеуы]|середин[аеуы]|кон(?:ец|ц[аеу])|начал[ео]|декад[аеуы]|следующ[а-я]{2,3}|будущ[а-я]{2,3}|\\d[.,]\\d)`;

/**
 * «за первую половину декабря», «за пару недель», «за последнюю неделю декабря», «в прошлый и этот месяц»: the unit alone
 * would be another period.
 */
const PART_OR_NUMBER = russian`\<(?:за|во?|со?|по(?! кон)|на(?= (?:начал|середин))) (?:[а-я]{3,12} )?${VAGUE} (?:[а-я]{3,12} )?${UNIT}|\<за (?:[а-я\d-]{1,14} ){0,2}(?:день|дня|дней|недел[а-я]{1,2}) (?:до|перед|после|месяца|квартала|года|(?:во? )?${ANY_MONTH})|\<за (?:[2-9]|1\d)(?:-?й)? месяц\>|\<(?:следующ|будущ)[а-я]{2,3} (?:${WEEKDAY}|выходн)|прошл[а-я]{2,3} и (?:эт|текущ|позапрошл)[а-я]{1,5} ${UNIT}`;

/** Its unit would be read as another period. */
export const vague: PeriodRule = (text) => askAbout(text, PART_OR_NUMBER);

/** A piece for `russian` patterns: whatever names some time. */
export const TIME = `(?:${UNIT}|${WEEKDAY}|выходн|будн|праздник|каникул|сезон|лет[оау]\\>|зим[аеуы]\\>|осен[ьи]\\>|весн[аеуы]\\>|обед[ау]?\\>|утро\\>|вечер\\>|ночь\\>|час(?:а|ов)?\\>|завтра|рождеств|\\d{1,2}-?е\\>|числ|последнее время)`;
const NAMES_TIME = russian`\<(?:за|со?|по) (?:[а-я\d.,-]{1,14} ){0,2}${TIME}|\<во? (?:[а-я]{3,12} )?(?:выходн|праздник|каникул|году\>|ночь\>|${WEEKDAY})|\<на (?:[а-я]{3,12} )?(?:выходных|праздниках|каникулах)`;

/** The last of all: some time was named that no rule has read. */
export const unread: PeriodRule = (text) => askAbout(text, NAMES_TIME);

function askAbout(text: string, words: RegExp): null {
  const match = text.match(words);
  if (match) throw unclearError((match[0] + textAfter(match).match(/^[а-я]*/)).trim());
  return null;
}
