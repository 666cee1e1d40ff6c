import { russian, says } from '../../../core/text/russianPattern.ts';
import type { UserClock } from '../dates/localTime.ts';
import { listenTo } from './heard.ts';
import { partsTold } from './said.ts';
import { timesIn } from './saidTime.ts';

/** «Сделали», «вымыто», «готова», «закрывай», «больше не нужно» */
const IS_OVER = russian`\<(?:[а-яё]{2,20}(?:л[аои]?(?:с[ья])?|[аея]н[аоы]?|ыт[аоы]?|[ияу]т[аоы])|готов[а-яё]{0,2}|(?:закр|заверш|выполн|отме[тч]|вычерк|сним|снят)[а-яё]{1,8}|вс[её]|есть|ок|да|минус|не (?:надо|нужно|буд[а-яё]{1,2}))\>`;
const NOT_YET = russian`\<(?:буд(?:у|ем|ет|ут)\>|надо\>|нужно\>|пора\>|потом\>|позже\>|скоро\>|вечером\>|весной\>|летом\>|осенью\>|зимой\>|(?:на|через) [^,.!?]{0,12}недел[юе]\>|после (?:обеда|смены|праздник|выходн|нов))`;

/** Whether a text tells of something only what is still to come: «забор покрасим в субботу», but not «забор готов, в субботу ворота». */
export function isStillAhead(text: string, names: readonly string[], clock: UserClock): boolean {
  if (says(text, IS_OVER)) return false;
  const parts = partsTold(text).filter((part) => names.flatMap(listenTo(part)).length > 0);
  return (parts.length > 0 ? parts : [text]).some((part) => {
    const { days, today } = timesIn(part, clock);
    return says(part, NOT_YET) || days.some((day) => day > today);
  });
}
