/*
 * Turns questions about tasks and about the assistant's own abilities into workspace queries or
 * fixed replies. `answerAboutTasks` accepts a short question or the text of a briefing, builds one
 * query per topic it finds, and passes on a question that holds words it can't account for.
 * `answerAboutApp` lists sample orders that the user is allowed to give, or explains where an act
 * is made and looks up the finished tasks. Neither writes to the records.
 */
import { russian, says } from '../../../core/text/russianPattern.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { unreadWords } from '../../../reports/requests/unreadWords.ts';
import { ownOrders } from '../advice/ownOrders.ts';
import { ANY_TASK } from '../advice/tasks.ts';
import { momentOf, type UserClock, wallTimeAt } from '../dates/localTime.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';
import { act, ask, type IntentContext, PASS, type ParserStep } from './intentTypes.ts';

const ABOUT_TASKS = russian`^(?:какие|сколько|покажи|перечисли|есть ли)\>.{0,40}\<(?:задач[а-яё]{0,2}|дел[а]?)\>|^что (?:(?:у нас|сейчас|сегодня) ){0,2}(?:в работе|просроч)`;
const IN_PROGRESS = russian`\<в работе\>`;
const OVERDUE = russian`просроч`;
const COUNTS = russian`^сколько\>`;
const TODAY = /сегодня/i;

const BRIEFING = russian`^(?:по обстановке:|срочного нет\. с чего начать)`;

/**
 * Tasks in these states are left out of what is overdue, and out of the general list that a
 * briefing gets.
 */
const HANDLED = ['done', 'blocked', 'awaiting_confirm'];

/** «Что просрочено у Анны», «мои дела в работе»: whose they are, nobody here would ask. */
const asksMore = (order: string): boolean =>
  unreadWords(order.replace(TODAY, 'сейчас'), (said) =>
    [ABOUT_TASKS, IN_PROGRESS, OVERDUE].map((words) => says(said, words)),
  ).length > 0;

/** Questions about tasks that the records answer exactly: «что просрочено?», and the banner above the chat. */
export const answerAboutTasks: ParserStep = ({ text, order }, context) => {
  const isBriefing = says(text, BRIEFING);
  // A briefing skips both checks, as its longer text would hold words that `asksMore` can't place.
  if (!isBriefing && (!says(order, ABOUT_TASKS) || asksMore(order))) return PASS;
  const queries: ActionPayload[] = [];
  // Not exclusive with the next check: a briefing that mentions both «в работе» and «просрочено»
  // asks two queries in one reply.
  if (says(text, IN_PROGRESS)) queries.push({ status: 'in_progress' });
  if (says(text, OVERDUE)) {
    // The limit is the midnight that began today, so a task due later today is not yet overdue.
    queries.push({ date_field: 'due_date', to: startOfToday(context), exclude_statuses: HANDLED });
  }
  // A briefing that names neither topic still gets an answer: the tasks not yet handled.
  if (isBriefing && queries.length === 0) queries.push({ exclude_statuses: HANDLED });
  // «Какие задачи» fits `ABOUT_TASKS` but names no state, so it goes on to the next step instead
  // of returning an empty set of actions.
  if (queries.length === 0) return PASS;
  const operation = says(order, COUNTS) ? 'count' : 'list';
  return act(
    'Смотрю дела.',
    text,
    context,
    ...queries.map((query): [string, ActionPayload] => ['QUERY_WORKSPACE', { entity: 'tasks', operation, ...query }]),
  );
};

/**
 * Midnight is taken on the user's wall clock and only then turned into UTC. At 07:00Z on 27
 * December a clock in Moscow shows 10:00, so the day began at 21:00Z on the 26th; zeroing the UTC
 * hours would be three hours off.
 */
function startOfToday({ now = currentTime(), timeZone }: UserClock): string {
  return momentOf({ ...wallTimeAt(now, timeZone), hour: 0, minute: 0 }, timeZone).toISOString();
}

const ABILITIES = russian`^что ты (?:можешь|умеешь)`;
const ACT_OF_TASK = russian`^(?:помоги (?:подготовить|составить|сделать)|подготовь|составь|сделай) акт.{0,20}задач`;

/** «Записываю…» would read as a claim of work and be taken out of the reply. */
const WHAT_I_CAN =
  'Могу завести или изменить задачу, записать приход, выдачу и списание, вести счета и долги, собрать отчёт и открыть нужный раздел.';

function whatICan(context: IntentContext): string {
  const { goods, money } = ownOrders('списать', context);
  const examples: [action: string, orders: string[]][] = [
    ['CREATE_TASK_DRAFT', [ANY_TASK]],
    ['CREATE_INVENTORY_EVENT_DRAFT', [...goods, money[0]]],
    ['GENERATE_DOCUMENT', ['отчёт по складу за неделю в pdf']],
  ];
  // Each kind of action is tried with an empty payload, and its orders are dropped if `refusalOf`
  // gives a reason. Without that function nothing is dropped.
  const allowed = examples.flatMap(([type, orders]) => (context.refusalOf?.({ type, payload: {} }) ? [] : orders));
  // If all were refused, «покажи задачи» remains as an example, so the sentence after «Например»
  // is never left empty.
  return `${WHAT_I_CAN} Например: ${(allowed.length > 0 ? allowed : ['покажи задачи']).map((example) => `«${example}»`).join(', ')}.`;
}

/** What the examples and first suggestions of the application ask for. */
export const answerAboutApp: ParserStep = ({ text, order }, context) => {
  if (says(order, ABILITIES)) return ask(whatICan(context));
  if (!says(order, ACT_OF_TASK)) return PASS;
  const where = 'Акт создаётся в карточке выполненной задачи, кнопкой «Создать акт». Ищу выполненные.';
  return act(where, text, context, ['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', status: 'done' }]);
};
