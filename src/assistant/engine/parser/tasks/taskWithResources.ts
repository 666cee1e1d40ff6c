import { readTaskResourceLines, writeTaskResourceLines } from '../../../../core/tasks/description/resourceLines.ts';
import { extractTaskContext } from '../../../../core/tasks/description/taskContext.ts';
import {
  isStockCountQuestion,
  parsePrepareList,
  prepareTaskTitle,
} from '../../../../core/tasks/materials/parseLines.ts';
import { namesStock, type ResourceLine } from '../../../../core/tasks/materials/resourceLine.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { findAssets, findUniqueAsset } from '../../../../core/warehouse/findAssets.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { extractTaskRequestText } from '../../../../reports/requests/taskRequest.ts';
import {
  act,
  answerOrAsk,
  type IntentContext,
  type IntentResult,
  isReply,
  PASS,
  type ParserStep,
} from '../intentTypes.ts';
import { todayDate, tomorrowDate } from '../localTime.ts';
import { parseRussianDateTime } from '../russianDate.ts';
import { askAmount } from '../stock/askedAmount.ts';
import { withRoute } from '../stock/askedRoute.ts';
import { spokenWord, unitQuestion } from '../stock/units.ts';
import { readListedMaterials, SPOKEN_ROUTE } from './listedMaterials.ts';
import { extractAssigneeName, personBeforeTask } from './personName.ts';
import { cleanTaskTitle, priorityFromText, stripTaskTail } from './taskText.ts';
import { whichCardQuestion, whichOf, withSections } from './whichCard.ts';
import { withoutDeadline } from './withoutDeadline.ts';

/** A task that names stock to prepare: «Семёну завтра задачу подготовить 5 кабель и 3 розетки на выдачу». */
export interface TaskWithResourcesOrder {
  title: string;
  assigneeName?: string;
  due?: 'today' | 'tomorrow';
  resource?: ResourceLine;
  resources?: ResourceLine[];
}

const TASK = String.raw`задач[уиеа]?\> ?[:.–—-]? ?`;
const PREPARE = russian`подготов(?:ить|ь)`;
const DATED_TASK = russian`^(?<head>.{1,80}?) (?<day>сегодня|завтра) ${TASK}(?=\S)`;
/** «Анне задача ясна» gives her none. */
const TASK_FOR_HEAD = russian`^(?<head>.{1,80}?)[,:\s]{1,9}(?!задача (?![а-я]{2,20}(?:ть|ти|чь)\>)[а-я])${TASK}(?=\S)`;
const LEADING_TASK = russian`^${TASK}(?=\S)`;
const BEFORE_PREPARE = russian`^(?<head>.{1,80}?) (?:(?:сегодня|завтра) )?подготов(?:ить|ь)`;
const FOR_TOMORROW = russian`\<на завтра`;
const FOR_TODAY = russian`\<на сегодня`;

/** With the cards at hand, «подготовить 3 договора» is known to name no stock. */
export function parseTaskWithResources(
  text: string,
  { assets, people }: Partial<IntentContext> = {},
): TaskWithResourcesOrder | null {
  const request = text.trim();
  if (!request || isStockCountQuestion(normalizeText(request))) return null;
  const listed = readListedMaterials(request);
  const found = splitRequest(listed?.task ?? request, people);
  const rest = found && stripTaskTail(found.rest);
  if (!rest) return null;
  if (listed) {
    const assigneeName = found.assigneeName ?? extractAssigneeName(listed.task, people) ?? undefined;
    const [resource] = listed.lines;
    return {
      title: cleanTaskTitle(rest, assigneeName),
      assigneeName,
      due: found.due,
      resource,
      resources: listed.lines,
    };
  }

  const guessed = readTaskResourceLines(rest.replace(SPOKEN_ROUTE, ''), '');
  const resources = !assets || guessed.some((line) => namesStock(line, assets)) ? guessed : [];
  const [resource] = resources;
  const list = resources.length > 1 ? parsePrepareList(rest) : null;
  const assigneeName = found.assigneeName ?? (resource && personToPrepare(request, rest, people));
  if (!resource && !assigneeName) return null;
  return {
    title: list ? prepareTaskTitle(list.heading) : cleanTaskTitle(rest, assigneeName),
    assigneeName,
    due: found.due,
    ...(resource && { resource, resources }),
  };
}

/** «создай задачу: Семёну подготовить 5 ламп», «поставь Семёну задачу подготовить 5 ламп» */
function personToPrepare(request: string, task: string, people?: readonly string[]): string | undefined {
  const head = task.match(BEFORE_PREPARE)?.groups?.head ?? '';
  return personBeforeTask(head, people) ?? extractAssigneeName(request, people) ?? undefined;
}

type SplitRequest = Pick<TaskWithResourcesOrder, 'assigneeName' | 'due'> & { rest: string };

function splitRequest(request: string, people?: readonly string[]): SplitRequest | null {
  const preparesCounted = says(request, PREPARE) && /\d/.test(request);
  if (!preparesCounted && !/задач/i.test(request)) return null;

  const dated = request.match(DATED_TASK);
  if (dated?.groups) {
    const due = dated.groups.day.toLowerCase() === 'завтра' ? 'tomorrow' : 'today';
    return { assigneeName: personBeforeTask(dated.groups.head, people), due, rest: textAfter(dated) };
  }
  const due = says(request, FOR_TOMORROW) ? 'tomorrow' : says(request, FOR_TODAY) ? 'today' : undefined;
  const ordered = extractTaskRequestText(request);
  if (ordered) return { due, rest: ordered };
  const given = request.match(TASK_FOR_HEAD);
  const assigneeName = personBeforeTask(given?.groups?.head ?? '', people);
  if (given && assigneeName) return { assigneeName, due, rest: textAfter(given) };

  const opening = request.match(LEADING_TASK);
  if (opening) return { due, rest: textAfter(opening) };
  return preparesCounted ? { due, rest: request } : null;
}

const linesOf = ({ resources, resource }: TaskWithResourcesOrder): ResourceLine[] =>
  resources ?? (resource ? [resource] : []);

/** The lines whose name fits several cards. */
function ambiguousResources(
  order: TaskWithResourcesOrder,
  assets: readonly Asset[],
): { hits: Asset[]; needle: string }[] {
  return linesOf(order)
    .filter(({ assetId }) => !assetId)
    .map(({ assetName }) => ({ hits: findAssets(assets, assetName), needle: assetName }))
    .filter(({ hits }) => hits.length > 1);
}

/** The line in the card's own unit: «3 канистры бензина» are not 3 litres. */
function boundTo(card: Asset, line: ResourceLine, context: IntentContext): ResourceLine | IntentResult {
  const question = unitQuestion(spokenWord(`${line.qty} ${line.assetName}`, card), card);
  const qty = question ? askAmount(card, context, question) : line.qty;
  return isReply(qty) ? qty : { ...line, qty, assetId: card.id, assetName: card.name };
}

/** Only a name in capitals is a recipient: «для Семёнова», not «для ремонта». */
const RECIPIENT = /(?:кому|для)\s{1,9}([А-ЯЁA-Z][^,.!?]{1,60})(?:[,.!?]|$)/;

function taskWithResourcesIntent(
  order: TaskWithResourcesOrder,
  given: readonly ResourceLine[],
  message: string,
  context: IntentContext,
): IntentResult {
  const told = withoutDeadline(message);
  const route = told.match(SPOKEN_ROUTE)?.groups;
  const recipient = told.match(RECIPIENT)?.[1].trim() ?? '';
  const lines: ResourceLine[] = [];
  for (const line of given) {
    const event = withRoute(
      {
        event_type: line.op,
        asset_name: line.assetName,
        source_location: line.source || (route?.source.trim() ?? ''),
        target_location: line.target || route?.target.trim() || recipient,
        note: line.reason,
      },
      context,
    );
    if (isReply(event)) return event;
    lines.push({ ...line, source: event.source_location, target: event.target_location, reason: event.note });
  }

  const [first] = lines;
  const { object, client } = extractTaskContext(readListedMaterials(told)?.task ?? told);
  const days = { today: todayDate, tomorrow: tomorrowDate };
  const due = order.due ? days[order.due](context) : parseRussianDateTime(message, context);
  return act(`Ставлю задачу «${order.title}».`, message, context, [
    'CREATE_TASK_DRAFT',
    {
      title: order.title,
      description: first ? writeTaskResourceLines('', lines) : '',
      priority: priorityFromText(message),
      due_date: due,
      assignee_name: order.assigneeName ?? null,
      ...(object && { object_context: object }),
      ...(client && { client_context: client }),
      asset_id: first?.assetId ?? null,
      asset_name: first?.assetName ?? null,
      quantity: first?.qty ?? null,
      event_type: first?.op ?? null,
    },
  ]);
}

/** A task with stock to prepare. A name that fits several cards is asked about before there is a task. */
export const createTaskWithResources: ParserStep = ({ text }, context) => {
  const order = parseTaskWithResources(text, context);
  if (!order) return PASS;

  const chosen: Asset[] = [];
  const goods = context.assets.filter(isStockItem);
  for (const { hits, needle } of ambiguousResources(order, goods)) {
    const cards = withSections(hits, context.sections);
    const card = answerOrAsk(whichCardQuestion(cards, needle), whichOf(cards), context);
    if (isReply(card)) return card;
    chosen.push(card);
  }
  const lines: ResourceLine[] = [];
  for (const line of linesOf(order)) {
    const isMeant = (card: Asset) => findAssets([card], line.assetName).length > 0;
    const card = chosen.find(isMeant) ?? findUniqueAsset(goods, line.assetName);
    const bound = card ? boundTo(card, line, context) : line;
    if (isReply(bound)) return bound;
    lines.push(bound);
  }
  return taskWithResourcesIntent(order, lines, text, context);
};
