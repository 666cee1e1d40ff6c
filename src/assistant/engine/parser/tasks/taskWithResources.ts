/*
 * Turns a message that orders a task with goods to prepare into a task draft, in two stages.
 * parseTaskWithResources works on the text, helped by cards and people where given: it strips the
 * deadline, splits off the assignee and reads the goods, and gives null where it finds neither
 * goods nor a person. createTaskWithResources then ties the lines to stock cards, settles amounts
 * and places, and hands the result to taskDraft. Steps of the second stage may yield a reply
 * instead of a value; it is returned at once, so no draft is made while a question is open.
 */
import { readTaskResourceLines } from '../../../../core/tasks/description/resourceLines.ts';
import {
  isStockCountQuestion,
  parsePrepareList,
  prepareTaskTitle,
} from '../../../../core/tasks/materials/parseLines.ts';
import { namesStock, type ResourceLine } from '../../../../core/tasks/materials/resourceLine.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { extractTaskRequestText } from '../../../../reports/requests/taskRequest.ts';
import { answerOrAsk, type IntentContext, type IntentResult, isReply, PASS, type ParserStep } from '../intentTypes.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { askAmount } from '../stock/askedAmount.ts';
import { withRoute } from '../stock/askedRoute.ts';
import { spokenWord, unitQuestion } from '../stock/units.ts';
import { readListedMaterials, SPOKEN_ROUTE } from './listedMaterials.ts';
import { extractAssigneeName, personBeforeTask } from './personName.ts';
import { taskDraft } from './taskDraft.ts';
import { titleFor, withoutAsides } from './taskText.ts';
import { whichCardQuestion, whichOf, withSections } from './whichCard.ts';
import { withoutDeadline, withoutTimes } from './withoutDeadline.ts';

/** A task that names stock to prepare: «Семёну завтра задачу подготовить 5 кабель и 3 розетки на выдачу». */
export interface TaskWithResourcesOrder {
  title: string;
  assigneeName?: string;
  lines: ResourceLine[];
}

const TASK = String.raw`задач[уиеа]?\> ?[:.–—-]? ?`;
const PREPARE = russian`подготов(?:ить|ь)`;
/** «Анне задача ясна» gives her none. */
const TASK_FOR_HEAD = russian`^(?<head>.{1,80}?)[,:\s]{1,9}(?!задача (?![а-я]{2,20}(?:ть|ти|чь)\>)[а-я])${TASK}(?=\S)`;
const LEADING_TASK = russian`^${TASK}(?=\S)`;
const BEFORE_PREPARE = russian`^(?<head>.{1,80}?) подготов(?:ить|ь)`;

/** With the cards at hand, «подготовить 3 договора» is known to name no stock. */
export function parseTaskWithResources(
  text: string,
  { assets, people }: Partial<IntentContext> = {},
): TaskWithResourcesOrder | null {
  if (isStockCountQuestion(normalizeText(text))) return null;
  const listed = readListedMaterials(text);
  // Taking the deadline out first keeps the digits of a removed date from passing as the counted
  // amount that splitRequest looks for.
  const request = withoutDeadline(stripPersonaAddress(listed?.task ?? text)).trim();
  const found = splitRequest(request, people);
  const rest = found && withoutAsides(found.rest);
  if (!rest) return null;

  // Only the goods are read without the remaining days; titleFor still gets rest, which keeps
  // them.
  const goods = withoutTimes(rest);
  const guessed = readTaskResourceLines(goods.replace(SPOKEN_ROUTE, ''), '');
  // Listed materials win over guessed ones. With cards given, one guessed line that names stock
  // keeps them all: of «5 кабель и 3 договора» both stay if only the cable has a card, and both go
  // if neither has.
  const lines = listed?.lines ?? (!assets || guessed.some((line) => namesStock(line, assets)) ? guessed : []);
  const list = !listed && lines.length > 1 ? parsePrepareList(goods) : null;
  // Without goods no further search for a person is made, so a text with neither ends in null
  // below. An assignee already found by splitRequest is enough for an order with empty lines.
  const assigneeName = found.assigneeName ?? (lines.length > 0 ? personToPrepare(request, rest, people) : undefined);
  if (lines.length === 0 && !assigneeName) return null;
  return { title: list ? prepareTaskTitle(list.heading) : titleFor(rest, assigneeName), assigneeName, lines };
}

/** «создай задачу: Семёну подготовить 5 ламп», «поставь Семёну задачу подготовить 5 ламп» */
function personToPrepare(request: string, task: string, people?: readonly string[]): string | undefined {
  const head = task.match(BEFORE_PREPARE)?.groups?.head ?? '';
  return personBeforeTask(head, people) ?? extractAssigneeName(request, people) ?? undefined;
}

function splitRequest(request: string, people?: readonly string[]): { assigneeName?: string; rest: string } | null {
  // A digit anywhere in the request makes up for a missing «задача»: «подготовить 5 ламп» passes,
  // while «подготовить лампы» needs that word.
  const preparesCounted = says(request, PREPARE) && /\d/.test(request);
  if (!preparesCounted && !/задач/i.test(request)) return null;
  const ordered = extractTaskRequestText(request);
  // No assignee is returned here, nor in the last branch, which leaves the search to
  // personToPrepare.
  if (ordered) return { rest: ordered };
  const given = request.match(TASK_FOR_HEAD);
  const assigneeName = personBeforeTask(given?.groups?.head ?? '', people);
  if (given && assigneeName) return { assigneeName, rest: textAfter(given) };
  const opening = request.match(LEADING_TASK);
  // A leading «задача» is cut off, and a counted preparation without it is the task as a whole.
  // «Задача» further on, with neither a person recognised before it nor a counted preparation,
  // gives null.
  return opening || preparesCounted ? { rest: opening ? textAfter(opening) : request } : null;
}

/** The line in the card's own unit: «3 канистры бензина» are not 3 litres. */
function boundTo(card: Asset, line: ResourceLine, context: IntentContext): ResourceLine | IntentResult {
  const question = unitQuestion(spokenWord(`${line.qty} ${line.assetName}`, card), card);
  // The spoken number stands unless unitQuestion raises a question; then the amount comes from
  // askAmount, whose reply, if it is one, goes back to the caller.
  const qty = question ? askAmount(card, context, question) : line.qty;
  return isReply(qty) ? qty : { ...line, qty, assetId: card.id, assetName: card.name };
}

/** Only a name in capitals is a recipient: «для Семёнова», not «для ремонта». */
const RECIPIENT = /(?:кому|для)\s{1,9}([А-ЯЁA-Z][^,.!?]{1,60})(?:[,.!?]|$)/;

/** The line with the places that the message names, or the question for them. */
function withPlaces(line: ResourceLine, told: string, context: IntentContext): ResourceLine | IntentResult {
  // Places stated in the line itself win, the spoken route fills gaps, and a recipient is the last
  // resort for the target. As told covers the whole message, one route serves several lines.
  const { source = '', target = '' } = told.match(SPOKEN_ROUTE)?.groups ?? {};
  const event = withRoute(
    {
      event_type: line.op,
      asset_name: line.assetName,
      source_location: line.source || source.trim(),
      target_location: line.target || target.trim() || (told.match(RECIPIENT)?.[1].trim() ?? ''),
      note: line.reason,
    },
    context,
  );
  if (isReply(event)) return event;
  return { ...line, source: event.source_location, target: event.target_location, reason: event.note };
}

/** A task with stock to prepare. A name that fits several cards is asked about before there is a task. */
export const createTaskWithResources: ParserStep = ({ text }, context) => {
  const order = parseTaskWithResources(text, context);
  if (!order) return PASS;

  const goods = context.assets.filter(isStockItem);
  // Undefined holds the place of a line that no card fits, because the second loop finds cards by
  // the line's index. Names are settled for the whole order before any amount or place is asked
  // about.
  const cards: (Asset | undefined)[] = [];
  for (const { assetName } of order.lines) {
    const hits = withSections(findAssets(goods, assetName), context.sections);
    const card = hits.length > 1 ? answerOrAsk(whichCardQuestion(hits, assetName), whichOf(hits), context) : hits[0];
    if (isReply(card)) return card;
    cards.push(card);
  }
  const told = withoutTimes(text);
  const lines: ResourceLine[] = [];
  for (const [at, line] of order.lines.entries()) {
    const card = cards[at];
    const bound = card ? boundTo(card, line, context) : line;
    const placed = isReply(bound) ? bound : withPlaces(bound, told, context);
    if (isReply(placed)) return placed;
    lines.push(placed);
  }
  const { title, assigneeName } = order;
  return taskDraft(text, { title, assignee: assigneeName, lines }, context, `Ставлю задачу «${title}».`);
};
