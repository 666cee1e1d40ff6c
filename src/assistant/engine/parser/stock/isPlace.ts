import { russian, says } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { ANY_MONTH } from '../../../../core/time/monthNames.ts';
import { DATIVE } from '../../../../reports/requests/requestWords.ts';
import { PRICE, withoutQuoted } from '../namePattern.ts';
import { WEEKDAY } from '../russianDay.ts';

/**
 * People go on talking behind «со склада» and «на объект». Stored as the name of a place, it would stand in every report.
 */
const MORE_THAN_PLACE = [
  // «на объект, остальное завтра»; «на Лесную, 5» is an address
  russian`,(?! ?\d{1,4}$)|[;:!\n]|\S{4}\.\s|\s[—–-]\s`,
  russian` (?:и|а(?= )|но|да|или|либо|кому|плюс|кроме|как|вместо|чтобы|пока|всего|каждому|спасибо|отмени|зря|под вопросом)\>`,
  // «на 2 часа», «на 3 мешка», «в хорошем состоянии»
  russian`\d ?(?:${UNIT_WORD}|час|размер)|состоянии`,
  // «на объект к вечеру», «на объект в пятницу», «на 15 марта»
  russian`\<(?:день|дн[еяи]й?|недел[юие]|месяц[аев]{0,2}|год[ау]?|время|выходны[ехм]|сегодня|сейчас|вчера|${ANY_MONTH})\>|\<${WEEKDAY}`,
  russian`\<(?:утром|днем|вечером|ночью|утра|вечера|утру|вечеру|обед[ау]?)\>|\d:\d`,
  // «на объект забыли», «на витрину новые». Letter case counts: «на объект Жигули» is a name.
  /\s[а-яё]{2,20}(?:[аеиыя]л[аио]?|ш(?:[её]л|л[аио])|ть|ся|сь|[ае]н[аоы]|[жчт]но|[ую]т|[ыи]е)(?:\s|$)/,
  // «на склад от Лесторга», «на Лесной в бокс»: another place
  russian` (?:от|со?|из) |^(?:\d{1,9}|[а-яё]{2,30}(?:ой|[ая]х)) (?:на|в) `,
  PRICE,
  // «на склад по акту 15»
  russian` (?:по|под) (?:акт|заявк|заказ|договор|счет|списк|расписк|реализац|накладн)`,
];

export const isPlace = (words: string): boolean =>
  !MORE_THAN_PLACE.some((pattern) => says(withoutQuoted(words), pattern));

/** Where something comes from stands in the genitive. */
const NO_SOURCE = [
  // «выдай 2 из 5», «выдай одну из двух»
  russian`^(?:\d{1,9}|двух|трех|четырех|пяти|десяти)$`,
  // «со склада Петру»
  russian` ${DATIVE}$`,
  // «с зарядкой», «с новым кейсом»
  russian`(?:ами|ями|ом|ем|[^с]кой|цей|ией|собой|ью|[ыи]м)(?: |$)`,
];

export const isSource = (words: string): boolean =>
  isPlace(words) && !NO_SOURCE.some((pattern) => says(withoutQuoted(words), pattern));
