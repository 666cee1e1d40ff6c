import { russian, says, textAfter } from '../../../core/text/russianPattern.ts';
import { MONTHS } from '../../../core/time/monthNames.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';

/** A number behind «в», «к» or «до» is an hour, unless one of these words stands behind it: whatever else may begin a task. */

export const PART = '(?:утром|дн[её]м|после обеда|вечером|ночью)';
export const WORK = '[а-яё]{2,20}(?:ть|ти|чь)(?:ся)?\\>';

/** «В 10 раз», «до 5 числа», «в 2 слоя», «до 10 коробок», «в 3 экземплярах» */
const AMOUNTS =
  'раза?|числ[оау]|человека?|минут[ыу]?|рублей|тысяч|кг|литров|метров|штук|пачек|банок|бутылок|коробок|мешков|ящиков|пакет(?:а|ов)|част(?:и|ей)|сло(?:я|[её]в)|ряд(?:а|ов|у)|этап(?:а|ов)|заход(?:а|ов)|мест|город(?:а|ов)|[а-яё]{2,20}[ая]х';
/** «В 2 коробки», but «к 17 коробки собрать» */
const FEW = 'коробки|пачки|банки|бутылки|руки|точки|аптеки|места|дома';
/** «В 5 класс», «в 12 номере», but «в 10 дома» and «завтра в 10 суд» */
const HE_OR_IT =
  '(?:номер|кабинет|класс|этаж|подъезд|корпус|дом(?!ой|а\\>)|бокс|офис|сектор|вагон|суд(?= (?:после)?завтра)|(?:дет)?сад(?:ик)?|лице[йяею]|колледж|роддом|отделени|общежити|училищ)(?:[аеуяи]|ов)?';
/** «В 8 смену», but «в 8 смена» */
const SHE =
  '(?:палат|комнат|квартир|аудитори|студи|школ|гимнази|групп|смен|поликлиник|больниц|секци)[уыеию]?|(?:налогов|мастерск)(?:ую|ой)';
/** «Завтра», «к 12» */
const ENDS = '(?:$|[.,;!?]| (?:(?:после)?завтра|сегодня|во?|на|ко?|до|со?)\\>)';
/** «В 2 магазина», «стол в 3 зал завтра», but «в 9 магазин открыть» */
const SHOPS = `(?:магазин|склад|цех|зал|адрес)(?:[аеу]|ов|(?=${ENDS}))`;
/** «В 5 «А»», «в 5 А завтра» */
const LETTER = `(?:[«"][а-е][»"]|[абгде](?=${ENDS}))`;
/** «В 7 «Б» класс», «в 4 музыкальной школе» */
const BETWEEN = '(?: [абгде]| [«"][а-е][»"])?(?: [а-яё]{3,20}(?:[ыиое]й|[ую]ю|[оеыи]м)){0,2}';

/** A piece for `russian` patterns: « раз», « магазина», « 12 квартирах», but not « номер 203» */
export const NUMBERED_THINGS = `(?:${BETWEEN} [«"]?(?:${AMOUNTS}|${HE_OR_IT}|${SHE}|${SHOPS})\\>(?! №? ?\\d{1,4}(?:${ENDS}| ${WORK}))| ${LETTER})`;

/** «До», which tells an hour, but not in «обзвонить до 10 клиентов». «В 10 клиентов встретить» names one. */
export const UNTIL =
  'до(?! \\d{1,2}(?:-\\d{1,2})? (?:клиент|покупател|пациент|сотрудник|ученик|гост|дет|люд)(?:ов|ей)\\>)';

const THINGS = russian`^${NUMBERED_THINGS}`;
/** «В 15 и 16 квартирах» */
const IN_SEVERAL = russian`^(?:(?:,| и| или) \d{1,3}){1,5} [а-яё]{2,20}[ая]х\>`;
const FEW_THINGS = russian`^ (?:${FEW})\>`;
/** «Зайти в один магазин»: the hour is «в час». */
const ONE_THING = russian`^ (?!${PART}|сегодня|завтра|послезавтра|${WORK})[а-яё]{3,20}\>`;

/** «Оплатить до 5 числа», «съездить в 2 магазина», «в 10 раз», «отнести обед в 5 класс» name no time. */
export function numbersThings(time: RegExpMatchArray): boolean {
  if (isClear(time)) return false;
  const [hour, behind] = [Number(time.groups?.hour), textAfter(time)];
  return (
    says(behind, THINGS) ||
    says(behind, IN_SEVERAL) ||
    (hour <= 4 && says(behind, FEW_THINGS)) ||
    (hour === 1 && says(behind, ONE_THING))
  );
}

const DAY = `(?:(?:после)?завтра\\>|сегодня\\>|${WEEKDAY}|${MONTHS.join('|')}|\\d-го\\>|числа\\>|\\d\\.\\d\\d\\>)`;
const BEHIND_DAY = russian`,?\<${DAY}(?:,| ${PART})?$`;
const BEFORE_DAY = russian`^,? (?:(?:во?|на) )?${DAY}`;
const BEFORE_WORK = russian`^ ${WORK}`;

/** «В 12:00», «в 9 часов», «к 6 вечера» and «в 9 открыть зал» can be nothing but hours. */
export const isClear = (time: RegExpMatchArray): boolean =>
  Boolean(time.groups?.minute || time.groups?.half) || /час/i.test(time[0]) || says(textAfter(time), BEFORE_WORK);

export const isBesideDay = (time: RegExpMatchArray): boolean =>
  says((time.input ?? '').slice(0, time.index), BEHIND_DAY) || says(textAfter(time), BEFORE_DAY);
