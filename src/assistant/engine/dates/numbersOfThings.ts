import { isNameInDative } from '../../../core/people/firstNames.ts';
import { russian, says, textAfter } from '../../../core/text/russianPattern.ts';
import { MONTHS } from '../../../core/time/monthNames.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';

/** A number behind «в», «к» or «до» may be an hour, or belong to what is named beside it. */

export const PART = '(?:утром|дн[её]м|после обеда|вечером|ночью)';
export const WORK = '[а-яё]{2,20}(?:ть|ти|чь)(?:ся)?\\>';
/** The hours of the day and the days beside them; every other noun behind a bare number is what it counts. */
const BESIDE_HOUR = `(?:час|утр|дня|вечер|ноч|сегодня|завтра|послезавтра|или\\>|${WORK})`;
/** A piece for `russian` patterns: « магазинов», « 12 квартирах» */
export const COUNTED_THINGS = ` (?!${BESIDE_HOUR})(?:(?:числ|раз|человек|минут|этаж|школ|квартир|комнат|подъезд|кабинет|короб|пач|штук|банок|бутыл)[а-яё]{0,3}|[а-яё]{2,20}(?:ов|ев|ей|ам|ям|ах|ях))\\>`;

const COUNTED = russian`^${COUNTED_THINGS}`;
const FEW_COUNTED = russian`^ (?!${BESIDE_HOUR})[а-яё]{3,20}[аяиы]\>`;
const ONE_COUNTED = russian`^ (?!${BESIDE_HOUR})[а-яё]{3,20}\>`;

/** «в 15 и 16 квартирах» */
const MORE_NUMBERS = russian`^(?:(?:,| и| или) \d{1,3}){1,5}(?= [а-яё])`;

const DAY = `(?:(?:после)?завтра\\>|сегодня\\>|${WEEKDAY}|${MONTHS.join('|')}|\\d-го\\>|числа\\>|\\d\\.\\d\\d\\>)`;
const BEHIND_DAY = russian`,?\<${DAY}(?:,| ${PART})?$`;
const BEFORE_DAY = russian`^,? (?:(?:во?|на) )?${DAY}`;
const BEFORE_WORK = russian`^ ${WORK}`;

const textBefore = ({ input = '', index }: RegExpMatchArray): string => input.slice(0, index);

/** «В 12:00», «в 9 часов», «к 6 вечера» and «в 9 открыть зал» can be nothing but hours. */
export const isClear = (time: RegExpMatchArray): boolean =>
  Boolean(time.groups?.minute || time.groups?.half) || /час/i.test(time[0]) || says(textAfter(time), BEFORE_WORK);

export const isBesideDay = (time: RegExpMatchArray): boolean =>
  says(textBefore(time), BEHIND_DAY) || says(textAfter(time), BEFORE_DAY);

/** «Заезд в 14 номер 203»: the room has its number behind it. */
const HAS_OWN_NUMBER = russian`^ [а-яё]{3,20} №? ?\d{1,4}(?:$|[.,;!?]| (?:(?:после)?завтра|сегодня|во?|на|ко?|до|со?)\>)`;

/** «Оплатить до 5 числа», «съездить в 2 магазина», «в 10 раз», «отнести обед в 5 класс» name no time. */
export const numbersThings = (time: RegExpMatchArray): boolean =>
  !isClear(time) && !says(textAfter(time), HAS_OWN_NUMBER) && (countsThings(time) || isPlace(time));

function countsThings(time: RegExpMatchArray): boolean {
  const hour = Number(time.groups?.hour);
  const rest = textAfter(time).replace(MORE_NUMBERS, '');
  return says(rest, COUNTED) || (hour <= 4 && says(rest, FEW_COUNTED)) || (hour === 1 && says(rest, ONE_COUNTED));
}

/** «Кровать», «скатерть», «запчасть» */
const LIKE_WORK = '(?:(?:кров|печ)ать|[а-яё]{2,17}[рс]ть)\\>';
/** «Купи», «забудь», «приедет», but also «ключи», «отчёт» and «лицей» */
const LIKE_VERB = `(?:${LIKE_WORK}|[а-яё]{1,20}(?:[^и]и|й|[вдзжнрсш]ь|[еиуюя]т)(?:те)?\\>)`;
const VERB = russian`\<(?:${WORK}|${LIKE_VERB})`;
const WORK_BEHIND = russian`\<${WORK}`;
/** «Вечером в 7 урок», «срочно в 9 отчёт», «в 11 для Оли» */
const NO_NOUN = `(?:${PART}|(?:[а-яё]{1,17}[чжь]н|над)о|сразу|вместе|домой|туда|сюда|возле|для|под|при|без|про|после|перед|через|насчет|чтобы)\\>`;
const OBJECT = russian`(?:^|[.,:;!?] ?| )(?<before>[^.,:;!?]{0,80} )?(?!${NO_NOUN}|(?!${LIKE_WORK})${WORK})(?<object>[а-яё]{3,20})$`;

/** «Директору», «новому учителю», «бабушке», «клиентке», «гостям», «всем» */
const SOMEBODY =
  '(?:мне|всем|[а-яё]{1,20}[ая]м|[а-яё]{2,20}[ое]му|[а-яё]{1,20}(?:[тсдз]ор|[её]р|ист|[еая]нт|[^аеиоуы]ник|[чщ]ик|тел|ач|[^и]ц|ар|сед)[ую]|папе|(?:мам|баб|дед|тет|тещ|дяд|жен|доч|внуч|нян|подру|сосед|клиент|(?:мед)?сестр)[а-яё]{0,4}е|[а-яё]{2,16}(?:[чщ]иц|тельниц|рш)е)\\>';
const PLACE = russian`^ (?!${BESIDE_HOUR}|${NO_NOUN}|${SOMEBODY})[«"]?(?<place>[абгд]|[а-яё]{3,20})\>`;
const NAME = /^[А-ЯЁ][а-яё]/;
/** «В 10 номер принести чай», but not «в 9 молоко купить» or «в 12 обед отнести Оле» */
const BEFORE_ITS_OBJECT = russian`^ [а-яё]{3,20} ${WORK} (?!${WORK}|${NO_NOUN}|${SOMEBODY})(?<object>[а-яё]{3,20})\>`;
const isSomebody = (word: string): boolean => isNameInDative(word) || NAME.test(word);
/** «В 2 зале», «в 7 музыкальной школе», «в 3 детском саду», but not «в 9 занятие», «в 11 кофе» and «в 9 приходите» */
const WHERE = russian`^ (?:[а-яё]{2,20}[ео]м [а-яё]{2,20}[еу]|(?:[а-яё]{2,20}[ео]й )?(?!к[ао]фе\>|${SOMEBODY}|${LIKE_VERB})[а-яё]{2,19}(?:[^аеиоуыь]е|ии))\>`;
/** «Зайти», «съездить», «позвони» have no object: a noun behind the number tells where to. */
const GOES = russian`\<[а-яё]{0,4}(?:[ий]д?[дт]и|ходи|ехать|едь|езди|езжа|звони|глян|бежа)[а-яё]{0,4}$`;

/** «Машину в 11 забери», «встреча в 12 большой зал» */
const MAY_BE_NO_PLACE = russian`^ ${LIKE_VERB}`;
/** «Купи в 11», «встреча с Олегом в 11», but «ключи в 11» */
const MAY_BE_NO_OBJECT = russian`\<(?:${LIKE_VERB}|со? [а-яё]{3,20})$`;

/**
 * «Убрать в 2 зале», «зайти в 5 школу». Else what stands behind an object tells where: «обед в 5 класс», but not «купи в 9
 * молоко». Where that is open, a verb beside both decides: «отвезти обед завтра в 5 лицей».
 */
function isPlace(time: RegExpMatchArray): boolean {
  const [said, behind] = [textBefore(time), textAfter(time)];
  const about = said.replace(BEHIND_DAY, '');
  const { place = '' } = behind.match(PLACE)?.groups ?? {};
  if (!place || isSomebody(place)) return false;
  const brought = behind.match(BEFORE_ITS_OBJECT)?.groups?.object;
  if (says(behind, WHERE) || says(about, GOES) || (brought && !isSomebody(brought))) return true;
  const { before, object } = about.match(OBJECT)?.groups ?? {};
  if (!object) return false;
  const isOpen = about !== said || says(about, MAY_BE_NO_OBJECT) || says(behind, MAY_BE_NO_PLACE);
  return !isOpen || says(before, VERB) || says(behind, WORK_BEHIND);
}
