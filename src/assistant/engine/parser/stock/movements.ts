import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { checkEventRoute, fillRouteFromSection } from '../../../../core/warehouse/eventRoute.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { parseStockMoveSentence, STOCK_PLACE, type StockMoveType, WRITE_OFF_STEM } from '../../requests/stockMove.ts';
import { assetNotFoundReply } from '../assetNotFound.ts';
import { act, ask, type IntentContext, type IntentResult, isReply, PASS, type ParserStep } from '../intentTypes.ts';
import { named, shortName } from '../namePattern.ts';
import { ISSUE_VERB, RECEIPT_VERB, TOLD_ISSUE, TOLD_RECEIPT } from './movementVerbs.ts';
import { isPlace, placeName, readPlaces } from './places.ts';
import { type CountedGoods, readGoods } from './spokenGoods.ts';
import { splitTail } from './spokenTail.ts';
import { spokenUnit, unitQuestion } from './units.ts';
import { ASIDE, inUsualOrder, isAddressee, takerIn, withReasonLast } from './wordOrder.ts';

interface Movement {
  type: StockMoveType;
  goods: readonly CountedGoods[];
  source: string;
  target: string;
  note?: string;
}

/** «выдай 5 дрелей со склада на объект»: verb, quantity, item and both places. */
export const recordStockMove: ParserStep = ({ text, order }, context) => {
  const move = parseStockMoveSentence(order);
  if (!move || splitTail(move.source, isPlace).tail) return PASS;
  const { eventType: type, qty: quantity, assetHint: hint, source, target } = move;
  const { goods, receiver, remark } = readGoods({ quantity, hint, unit: spokenUnit(order) }, context);
  // A write-off needs a reason, and where the goods went is the one that was given.
  const note = remark || (type === 'written_off' ? `на ${target}` : undefined);
  return movementIntent(
    text,
    { type, goods, source, target: receiver ? `${receiver} на ${target}` : target, note },
    context,
  );
};

const NEEDS_CARD = russian`^(?:${TOLD_ISSUE}|${TOLD_RECEIPT}|отправ[а-яё]{1,12})$`;
const SOLD = russian`^прода`;
const BUYER = 'Покупатель';

const WRITES_OFF = russian`^(?:${WRITE_OFF_STEM})`;
const ISSUES = russian`^(?:${ISSUE_VERB}|${TOLD_ISSUE})`;
const HINT = String.raw`(?! ?(?:или|по|за|к|на|во?|со?|из|от|для|\d{1,9}) )${shortName('hint', 2, 120, String.raw`[^«»"\r\n]`)}`;
const HINT_END = String.raw`(?= (?:со?|из|на|во?|для|кому|от) |,(?! ?\d) ?|[.!?]{1,5}(?:\s|$)|$)`;
const ISSUE = russian`\<(?<verb>${ISSUE_VERB}|${TOLD_ISSUE}) (?:(?<receiver>[а-яё]{2,30}(?: [а-яё]{2,30})?) )?${AMOUNT} ?(?:шт(?:ук[аие]?)?\>\.? ?)?${HINT}${HINT_END}`;
/** Part of the verb in «добавь на склад 10 молотков»: the item's own shelf is meant. */
const TO_STOCK = russian`(?:^| )на склад (?=\d)`;
const RECEIPT = russian`\<(?<verb>${RECEIPT_VERB}|${TOLD_RECEIPT}) ${AMOUNT} ?(?:шт(?:ук[аие]?)?\>\.? ?)?${HINT}${HINT_END}`;

/** The counted goods of a sentence. Other words before the number count something else: «отправь отчёт по 5 объектам». */
function matchMovement(order: string, { assets }: IntentContext): Record<string, string> | null {
  const match = order.match(ISSUE) ?? order.match(RECEIPT);
  const { verb = '', receiver = '' } = match?.groups ?? {};
  const isAside = ASIDE.test(receiver);
  const isItem = receiver !== '' && !isAside && findAssets(assets, receiver).length > 0;
  if (!match || isItem || (receiver && !isAside && !isAddressee(receiver, verb))) return null;
  return { verb, receiver: isAside ? '' : receiver, amount: match.groups?.amount ?? '', hint: named(match, 'hint') };
}

/** «спиши 3 мешка цемента на Лесную», «пришло 10 дрелей»: places that are not said come from the item's shelf. */
export const recordSpokenMovement: ParserStep = ({ text, order: spoken }, context) => {
  const reasoned = withReasonLast(spoken);
  const order = matchMovement(reasoned, context) ? reasoned : inUsualOrder(reasoned, context);
  const match = matchMovement(order, context);
  const quantity = readAmount(match?.amount);
  if (!match || !quantity) return PASS;

  const type = WRITES_OFF.test(match.verb) ? 'written_off' : ISSUES.test(match.verb) ? 'issued' : 'received';
  const { goods, receiver, remark } = readGoods({ quantity, hint: match.hint, unit: spokenUnit(order) }, context);
  const needsCard = order !== spoken || NEEDS_CARD.test(match.verb);
  if (needsCard && goods.some(({ hint }) => findAssets(context.assets, hint).length === 0)) return PASS;
  const person = match.receiver || receiver || (type === 'issued' ? takerIn(order, context.people) : '');
  const places = readPlaces(order.replace(TO_STOCK, ' '), type, person);
  // «забрали с Лесной 5 мешков на склад»: they come back, and nobody said whence they count.
  if (needsCard && type === 'issued' && places.target === STOCK_PLACE) return PASS;
  const target = places.target || (SOLD.test(match.verb) ? BUYER : '');
  return movementIntent(text, { type, goods, source: places.source, target, note: remark || places.note }, context);
};

const ALL = russian`^вс(?:е|ю|его|ех) |^весь `;
const UNCOUNTED = russian`^(?:(?:выда|${WRITE_OFF_STEM})[а-яё]{0,12}|${RECEIPT_VERB}) ${HINT}${HINT_END}`;

/** «выдай Петрову перфоратор»: how many is asked, never assumed. */
export const askHowMany: ParserStep = ({ order }, { assets }) => {
  const hint = named(order.match(UNCOUNTED), 'hint').replace(ALL, '');
  const [first, ...rest] = hint.split(/\s+/);
  const cards = findAssets(assets, isAddressee(first, '') && rest.length > 0 ? rest.join(' ') : hint);
  if (cards.length === 0) return PASS;
  return cards.length > 1 ? assetNotFoundReply(hint, cards) : ask(`Уточни количество для «${cards[0].name}».`);
};

const TRANSFER = russian`\<(?:перекинь|перемести?|перемещение|перенеси|перевези|переложи) ${AMOUNT} ${shortName('hint', 2, 80)}(?: (?:со?|из) ${shortName('source', 2, 80)})? (?:на|во?) ${shortName('target', 2, 80)}[.!]?$`;

/** «перемести 5 молотков на полку Б»: without a source the goods leave the shelf they lie on. */
export const recordTransfer: ParserStep = ({ text, order }, context) => {
  const match = order.match(TRANSFER);
  const quantity = readAmount(match?.groups?.amount);
  if (!match || !quantity) return PASS;
  const [hint, source, target] = ['hint', 'source', 'target'].map((group) => named(match, group));
  const { goods } = readGoods({ quantity, hint, unit: spokenUnit(order) }, context);
  return movementIntent(text, { type: 'transferred', goods, source, target }, context);
};

/** The movements of everything the sentence counts, or the question that is still open: all or nothing. */
function movementIntent(text: string, movement: Movement, context: IntentContext): IntentResult {
  const events: [string, ActionPayload][] = [];
  for (const goods of movement.goods) {
    const found = movementOf(movement, goods, context);
    if (isReply(found)) return found;
    events.push(['CREATE_INVENTORY_EVENT_DRAFT', found.event]);
  }
  return act('Записала.', text, context, ...events);
}

function movementOf(
  { type, source, target, note }: Movement,
  { quantity, hint, unit }: CountedGoods,
  context: IntentContext,
): { event: ActionPayload } | IntentResult {
  const { assets, sections } = context;
  const cards = findAssets(assets, hint);
  if (cards.length !== 1) return assetNotFoundReply(hint, cards, sections);
  const [card] = cards;
  if (!quantity) return ask(`Уточни количество для «${card.name}».`);

  const event = fillRouteFromSection(
    {
      event_type: type,
      quantity_change: quantity,
      asset_id: card.id,
      asset_name: card.name,
      source_location: placeName(source, card, context),
      target_location: placeName(target, card, context),
      ...(note !== undefined && { note }),
    },
    [card],
    sections,
  );
  const question = unitQuestion(unit, card) ?? checkEventRoute(event);
  return question ? ask(question) : { event };
}
