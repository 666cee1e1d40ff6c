import { russian, says } from '../../../core/text/russianPattern.ts';
import { ANY_MONTH } from '../../../core/time/monthNames.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';
import { movementWords } from '../../../core/warehouse/movementWords.ts';
import { isFinanceReportRequest } from '../../../reports/requests/documentRequests.ts';
import { parseRussianDateTime } from '../dates/russianDate.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import type { IntentContext } from '../parser/intentTypes.ts';
import { REPAYS } from '../parser/money/moneyEvent.ts';
import { asksWhether, ordersNothing } from '../parser/ordersNothing.ts';
import { parseLocalIntent } from '../parser/parseLocalIntent.ts';
import { wantsAnswer } from '../requests/questions.ts';
import { isStockInfoRequest } from '../requests/stockMove.ts';
import { ordersFor } from './ownOrders.ts';
import { questionsAbout } from './questions.ts';
import { noteOf, taskOrders } from './tasks.ts';
import { HANDED, readTold, type Told } from './told.ts';
import { beginsWithDeadline, isPlan, topicOf } from './topic.ts';

/** «Полей розы», «полотенца постирали», «привезут 5 кг», and whatever is said in English */
const VERB = russian`^[^а-яё]{1,500}$|^(?!остатки|долги|задачи|прибыль|деньги|наши|мои)[а-яё]{3,20}[ийь](?:те)? |[а-яё]{2}(?:л[аио]?|ть|ти|[еиую]т|н[аоы]|ен|[еоу][сз]|[зс]ан)(?:с[ья])?\>|\<(?:нет|готов[аоы]?)\>`;
const FILE = russian`^(?!.{0,500}под отчет).{0,500}\<(?:отч[её]т|pdf|пдф|excel|эксель)|^есть `;
/** What is done where the record stands */
const EDITS = russian`\<(?:удали|сотри|отмени|исправь|закрой|перенеси|отложи|назначь|переименуй)(?:те|ть)?\>|\<цен[ауы]\>|^добавь (?!полк|раздел)`;
/** «Сделай задачу помыть полы срочной» */
const OF_TASK = russian`\<(?:задач|срок)`;
/** «Перенеси сдачу фартуков на пятницу» */
const PUT_OFF = russian`^(?:перенеси|отложи)`;
const DONE = russian`^(?:(?:уже|вс[её]) )?(?:готово|(?:сдела|выполни|закончи)[лн][аои]?)[.!]?$`;
/** «Обещали привезти 5 кг» */
const PLANNED =
  '(?:долж(?:ен|н[аы])|обеща|собира|планиру|попроси)[а-яё]{0,5} (?:[а-яё]{2,20} ){0,2}[а-яё]{2,20}(?:ть|ти)';
/** «Осталось мало, докупить 20 кг», «сахар на исходе, взять 10 кг» */
const WANTED =
  '(?:мал(?:о|овато)|чуть-чуть|на исходе|(?:за)?канчивается|не хватает|требу(?:е|ю)тся|нужн[аоы]?|(?:(?:до|за)?куп|(?:до)?закаж|привез)и(?:те|ть)?|(?:до)?заказать|привезти)';
/** What is to come, or what somebody is to do, is booked when it has been. */
const LATER = russian`\<(?:${WANTED}|${PLANNED}|хо(?:чет|тят))\>|\<чтоб|\<(?:после)?завтра\>|\<(?:при|за|от|у)(?:ед|вез|бер|д)[уеё]т\>|\<(?:за|о)пла(?:тит|тят|тим|чу)\>`;
/** «Гречки осталось 3 кг, взять ещё 20», «заказали 20 кг»: none of it is there yet. */
const TO_COME = russian`(?:,|\<(?:остал|(?:за)?к[ао]нч)[а-яё]{2,8}\>.{0,60}) (?!${movementWords(['infinitive'])})[а-яё]{2,20}(?:[аеиоуыя]ть|[йз]ти)\>.{0,40}\d|\<заказал[аи]?\>`;
/** «Поступил заказ на 50 роз», «пришёл счёт на 8000»: neither goods nor money have come. */
const ON_PAPER = russian`^(?:(?:поступи|приня|прими)[а-яё]{0,3}|нов[а-яё]{2}) (?:заказ|заявк[ауи])\>|^приш(?:ел|ла) (?:заказ|заявка) на\>|^(?:поступил|пришел|пришла|получили?|выставили) (?:счет|квитанци[яю])\>`;
/** «Дай Ефиму дымарь», but not «дай остаток» */
const GIVE = russian`^(?:дай|одолжи)(?:те)? `;
const ON_DAY = russian`\<(?:во?|на|к) (?:${WEEKDAY}|\d{1,2} ${ANY_MONTH})`;
const SCREENS = { money: 'открой кассу', debts: 'открой кассу', goods: 'открой склад', tasks: 'открой задачи' };
const ABILITIES = 'что ты умеешь';

const EXAMPLES_GIVEN = 2;

function examplesFor(told: Told): string[] {
  const { text, task, item } = told;
  const topic = topicOf(told);
  const isGiven = item && told.whom && says(text, GIVE);
  // «Расходы за декабрь», «а белых», «роз»
  const isName = !told.isOrder && !isGiven && !says(text, VERB);
  const asks = isName || says(told.unnamed, FILE) || (wantsAnswer(text) && !isGiven) || asksWhether(text);
  // «Отложи 5000 в копилку»
  const isMoved = item
    ? told.amount && (told.isCounted || told.moved === 'transferred')
    : told.sum && told.namedAccounts.length > 0;
  const isEdit = (says(text, EDITS) || (told.isTaskNamed && says(text, OF_TASK))) && !isMoved;
  if (says(text, DONE)) return taskOrders(told).toReversed();
  if (beginsWithDeadline(text) && !wantsAnswer(text) && !asksWhether(text)) return [noteOf(told)];
  // «Созвон в понедельник в 11:30», «сдать отчёт до 15 января»
  if (!topic) {
    const isNote = !wantsAnswer(text) && !asksWhether(text) && parseRussianDateTime(text);
    return isEdit || (asks && !isNote) ? [] : [noteOf(told)];
  }
  // «Закрой долг Лапину»
  if (isEdit && !(topic === 'debts' && says(text, REPAYS)))
    return [SCREENS[task && (!item || says(text, PUT_OFF)) ? 'tasks' : topic]];
  if (asks) return questionsAbout(told)[topic];
  if (isPlan(told) || (topic === 'goods' && told.moved !== 'received' && says(text, TO_COME))) return [noteOf(told)];
  if (says(text, LATER) || says(text, ON_PAPER) || (!told.moved && says(text, ON_DAY))) return [noteOf(told)];
  const examples = (ordersNothing(text) ? questionsAbout(told) : ordersFor(told))[topic];
  // «Полотенца постирали», «деньги кончились»: there may be nothing to book.
  const isBooked =
    told.isOrder ||
    told.moved ||
    isGiven ||
    (item && says(text, HANDED)) ||
    topic === 'tasks' ||
    (topic === 'debts' && told.debt);
  if (isBooked) return examples;
  return [noteOf(told), ...(topic === 'goods' ? questionsAbout(told).goods : examples)];
}

/**
 * Orders and questions that work, of the kind that was spoken of, with the workspace's own records. Each is read by the
 * parser before it is offered.
 */
export function orderExamples(
  said: string,
  context: IntentContext,
  allows: (action: Pick<ProposedAction, 'type' | 'payload'>) => boolean,
): string[] {
  const works = (example: string) => {
    if (isFinanceReportRequest(example)) return allows({ type: 'GENERATE_DOCUMENT', payload: {} });
    if (isStockInfoRequest(example)) return allows({ type: 'QUERY_WORKSPACE', payload: { entity: 'assets' } });
    const { actions = [], awaitsAnswer } = parseLocalIntent(example, context) ?? {};
    return (actions.length > 0 || awaitsAnswer === true) && actions.every(allows);
  };
  const told = readTold(said, context);
  const [first = ABILITIES, ...others] = examplesFor(told);
  const next = told.more && readTold(told.more, context);
  // «Расход 500 с карты и 300 на кофе»: both are paid by card.
  const namedAccounts = next && next.namedAccounts.length > 0 ? next.namedAccounts : told.namedAccounts;
  const more = next ? examplesFor({ ...next, namedAccounts }).slice(0, 1) : [];
  return [...[first, ...more, ...others].filter(works), ABILITIES].slice(0, EXAMPLES_GIVEN);
}
