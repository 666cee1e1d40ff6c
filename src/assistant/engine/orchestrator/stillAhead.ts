import { replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import type { UserClock } from '../dates/localTime.ts';
import { listenTo } from './heard.ts';
import { partsTold } from './said.ts';
import { amountsIn } from './saidNumbers.ts';
import { timesIn } from './saidTime.ts';

/** «Сделали», «отвёз», «вымыто», «готова», but neither «нужен» nor «обещал» */
const DEED =
  '(?!нуж|долж|обеща|проси|хоте|собира|планир|спраш|забы|нача|подорож)[а-яё]{2,20}(?:л[аои]?(?:с[ья])?|[аея]н[аоы]?|ыт[аоы]?|[ияу]т[аоы]|[ыо]тер)|[а-яё]{1,12}(?:вез|нес|пек|мог|жег)|(?:готов|сда[чн])[а-яё]{0,2}';
/** «Закрывай», «вытяжка работает», «коронки +» */
const IS_OVER = russian`\<(?:${DEED}|(?:закр|заверш|выполн|отме[тч]|вычерк|сним|снят|галоч|поряд|работа[ею]т)[а-яё]{0,8}|вс[её]|есть|уже|ок|да|плюс|минус)\>|[+✓✔✅]|👍`;
const NO_MORE = russian`\<(?:отбой|не ?(?:надо|нуж[а-яё]{1,2}|актуал[а-яё]{2,4}|буд[а-яё]{1,2}))\>`;
/** «Слив ещё не прочистили», «почти готово», but «клиент не приехал, закрывай» */
const NOT_DONE = russian`\<(?:не|почти|(?:на)?половину?) (?:[а-яё]{2,20} )?(?:${DEED})\>`;
/** «Клиника торопит», «визитки переделать», «ветеринар нужен» */
const GOES_ON = russian`\<(?:[а-яё]{2,20}(?:[аяу]ет|ит|[юя]т|ть|ться|тся)|[а-яё]{2,20}ись|нача(?:л[аи]?|т[аоы]?)|в работе|нуж(?:ен|н[аоы])|буд(?:у|ем|ет|ут)|надо|пора|потом|позже|скоро|вечером|весной|летом|осенью|зимой|(?:на|через) [^,.!?]{0,12}недел[юе])\>|\<после (?:обеда|смены|праздник|выходн|нов)`;

const tellsOfDeed = (text: string): boolean =>
  says(text, NO_MORE) || says(replaceAllMatches(text, NOT_DONE, ' '), IS_OVER);

const isLater = (text: string, clock: UserClock): boolean => {
  const { days, today } = timesIn(text, clock);
  return days.some((day) => day > today);
};

const SPEAKS = russian`\<(?:по|пере|на)?(?:звони|говори|сказа|писа)л[аои]?\>`;

/** Whether a text tells of something only what is still to come: «забор покрасим в субботу», but not «забор готов, в субботу ворота». */
export function isStillAhead(spoken: string, names: readonly string[], clock: UserClock): boolean {
  // «Звонила» is the deed of «Позвонить мастеру», and of nothing else.
  const text = replaceAllMatches(spoken, SPEAKS, (word) => (names.flatMap(listenTo(word)).length > 0 ? word : ' '));
  if (tellsOfDeed(text)) return false;
  const parts = partsTold(text).filter((part) => names.flatMap(listenTo(part)).length > 0);
  // «Хочу в отпуск» says nothing of it.
  return (
    parts.length === 0 || parts.some((part) => says(part, GOES_ON) || says(part, NOT_DONE) || isLater(part, clock))
  );
}

/** «Клиент вернёт 800», «нам должны 800», «садик подорожал до 6800» */
const TO_PAY = russian`\<(?:верн[еу]т|отда(?:ст|дут)|(?:за|до|о)плат[ия]т|перевед[еу]т|перечисл[ия]т|принес[еу]т|жд[еу]т|сто[ия]т|(?:долж|обеща|подорож)[а-яё]{1,4}|надо|нужно)\>`;
const PAYS = russian`\<(?:(?:за|до|о)платить|отдать|вернуть|перевести|внести)\>`;
/** «Петру надо 500, дай из кассы» */
const ORDERS = russian`\<(?:(?:вы|от|пере)?дай|(?:за|о)плати|переведи|(?:с|за)?кинь|возьми|спиши|запиши|проведи|сними|положи)(?:те)?\>`;

/** Whether a sum is still to be paid: «баннер забрали, 14000 переведут вечером». */
export function isStillOwed(text: string, sum: number, clock: UserClock): boolean {
  const isOwed = (part: string) =>
    !tellsOfDeed(part) && (says(part, TO_PAY) || (says(part, PAYS) && isLater(part, clock)));
  const parts = partsTold(text);
  const own = parts.filter((part) => amountsIn(part).includes(sum));
  // «Ещё двое обещали завтра», but «продали 3 по 700, остальное заплатят завтра»
  const isOpen = own.length === 0 && (amountsIn(text).length === 0 || !tellsOfDeed(text));
  return !says(text, ORDERS) && (isOpen ? parts.some(isOwed) : own.length > 0 && own.every(isOwed));
}
