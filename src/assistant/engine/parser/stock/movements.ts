import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { checkEventRoute, fillRouteFromSection } from '../../../../core/warehouse/eventRoute.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { parseStockMoveSentence, type StockMoveType, WRITE_OFF_STEM } from '../../requests/stockMove.ts';
import { assetNotFoundReply } from '../assetNotFound.ts';
import { act, ask, type IntentContext, type IntentResult, isReply, PASS, type ParserStep } from '../intentTypes.ts';
import { named, shortName } from '../namePattern.ts';
import { asPersonName } from '../tasks/personName.ts';
import { readPlaces } from './places.ts';
import { spokenUnit, UNIT_WORD, unitQuestion } from './units.ts';

interface Movement {
  type: StockMoveType;
  quantity: number;
  hint: string;
  /** The unit that was said with the quantity. */
  unit: string | null;
  source: string;
  target: string;
  note?: string;
}

/** «выдай 5 дрелей со склада на объект»: verb, quantity, item and both places. */
export const recordStockMove: ParserStep = ({ text, order }, context) => {
  const move = parseStockMoveSentence(order);
  if (!move) return PASS;
  const { eventType: type, qty: quantity, assetHint: hint, source, target } = move;
  // A write-off needs a reason, and where the goods went is the one that was given.
  const note = type === 'written_off' ? `на ${target}` : undefined;
  return movementIntent(text, { type, quantity, hint, unit: spokenUnit(order), source, target, note }, context);
};

const ISSUE_VERB = `(?:выда|${WRITE_OFF_STEM}|отправ)[а-яё]{0,12}`;
const RECEIPT_VERB = '(?:(?:пришл|поступ|приня|прими|приход|завед|оприход)[а-яё]{0,12}|добавь на склад)';
const WRITES_OFF = russian`^(?:${WRITE_OFF_STEM})`;
const ISSUES = russian`^${ISSUE_VERB}`;
const HINT = `(?! ?или )${shortName('hint', 2, 120, String.raw`[^«»"\r\n]`)}`;
const HINT_END = String.raw`(?= (?:со?|из|на|во?|для|кому|от) |,(?! ?\d) ?|[.!?]{1,5}(?:\s|$)|$)`;
const ISSUE = russian`\<(?<verb>${ISSUE_VERB}) (?:(?<recipient>[а-яё]{2,30}(?: [а-яё]{2,30})?) )?${AMOUNT} ?(?:шт(?:ук[аие]?)?\>\.? ?)?${HINT}${HINT_END}`;
const ASIDE = russian`^(?:пожалуйста|мне|еще|срочно|сегодня|сейчас)$`;
/** Part of the verb in «добавь на склад 10 молотков»: the item's own shelf is meant. */
const TO_STOCK = russian`(?:^| )на склад (?=\d)`;
const TO_WHOM = russian`^[а-яё]{2,30}(?:у|ю|е|ам|ям|им|ым|ой|ей)$`;
const RECEIPT = russian`\<(?<verb>${RECEIPT_VERB}) ${AMOUNT} ?${HINT}${HINT_END}`;

const ITEM_FIRST = russian`(?<verb>${ISSUE_VERB}|${RECEIPT_VERB}) (?<words>[^\d\r\n]{2,80}?) (?<count>${AMOUNT} ?${UNIT_WORD})`;

/** «выдай Петрову дрель 2 шт» → «выдай Петрову 2 шт дрель» */
function withCountFirst(order: string): string {
  const { verb, words, count } = order.match(ITEM_FIRST)?.groups ?? {};
  if (!words) return order;
  const [first, ...rest] = words.split(/\s+/);
  const reordered = asPersonName(first) && rest.length > 0 ? [first, count, ...rest] : [count, words];
  return order.replace(ITEM_FIRST, () => [verb, ...reordered].join(' '));
}

/** «выдай Петрову», «выдай бригаде»: who gets the goods may stand before their number. */
const isAddressee = (words: string, verb: string): boolean =>
  asPersonName(words) !== undefined || (!/^отправ/i.test(verb) && TO_WHOM.test(words) && !ASIDE.test(words));

/** The counted goods of a sentence. Other words before the number count something else: «отправь отчёт по 5 объектам». */
function matchMovement(order: string): Record<string, string> | null {
  const match = order.match(ISSUE) ?? order.match(RECEIPT);
  const { verb = '', recipient = '' } = match?.groups ?? {};
  const isCounted = !recipient || ASIDE.test(recipient) || isAddressee(recipient, verb);
  return match && isCounted
    ? { verb, recipient, amount: match.groups?.amount ?? '', hint: named(match, 'hint') }
    : null;
}

/** «спиши 3 мешка цемента на Лесную», «пришло 10 дрелей»: places that are not said come from the item's shelf. */
export const recordSpokenMovement: ParserStep = ({ text, order: spoken }, context) => {
  const order = matchMovement(spoken) ? spoken : withCountFirst(spoken);
  const match = matchMovement(order);
  const quantity = readAmount(match?.amount);
  if (!match || !quantity) return PASS;

  const type = WRITES_OFF.test(match.verb) ? 'written_off' : ISSUES.test(match.verb) ? 'issued' : 'received';
  const { hint, recipient } = splitRecipient(match.hint, context);
  const places = readPlaces(order.replace(TO_STOCK, ' '), type);
  const addressee = ASIDE.test(match.recipient) ? '' : match.recipient;
  const target = places.target || recipient || addressee;
  return movementIntent(text, { type, quantity, hint, unit: spokenUnit(order), ...places, target }, context);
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

const TRANSFER = russian`\<(?:перекинь|перемести?|перемещение|перенеси) ${AMOUNT} ${shortName('hint', 2, 80)}(?: (?:со?|из) ${shortName('source', 2, 80)})? (?:на|во?) ${shortName('target', 2, 80)}[.!]?$`;

/** «перемести 5 молотков на полку Б»: without a source the goods leave the shelf they lie on. */
export const recordTransfer: ParserStep = ({ text, order }, context) => {
  const match = order.match(TRANSFER);
  const quantity = readAmount(match?.groups?.amount);
  if (!match || !quantity) return PASS;
  const [hint, source, target] = ['hint', 'source', 'target'].map((group) => named(match, group));
  const unit = spokenUnit(order);
  return movementIntent(text, { type: 'transferred', quantity, hint, unit, source, target }, context);
};

/** The movements of everything the sentence counts, or the question that is still open: all or nothing. */
function movementIntent(text: string, movement: Movement, context: IntentContext): IntentResult {
  const events: [string, ActionPayload][] = [];
  for (const goods of listedGoods(movement)) {
    const found = movementOf({ ...movement, ...goods }, context);
    if (isReply(found)) return found;
    events.push(['CREATE_INVENTORY_EVENT_DRAFT', found.event]);
  }
  return act('Записала.', text, context, ...events);
}

const NEXT_GOODS = russian`(?:,| и) (?=\d)`;
const COUNTED = russian`^${AMOUNT} ?(?:шт(?:ук[аие]?)?\>\.? ?)?(?<hint>.{2,80})$`;

type Goods = Pick<Movement, 'quantity' | 'hint' | 'unit'>;

/** «2 дрели, 3 молотка и 1 000 саморезов» */
function listedGoods({ quantity, hint, unit }: Movement): Goods[] {
  const [first, ...more] = hint.split(NEXT_GOODS);
  const next = more.map((words) => {
    const counted = words.match(COUNTED)?.groups;
    return { quantity: readAmount(counted?.amount) ?? 0, hint: counted?.hint ?? words, unit: spokenUnit(words) };
  });
  return [{ quantity, hint: first, unit }, ...next];
}

function movementOf(movement: Movement, context: IntentContext): { event: ActionPayload } | IntentResult {
  const { assets, sections } = context;
  const cards = findAssets(assets, movement.hint);
  if (cards.length !== 1) return assetNotFoundReply(movement.hint, cards, sections);
  const [card] = cards;
  if (!movement.quantity) return ask(`Уточни количество для «${card.name}».`);

  const event = fillRouteFromSection(
    {
      event_type: movement.type,
      quantity_change: movement.quantity,
      asset_id: card.id,
      asset_name: card.name,
      source_location: placeName(movement.source, context),
      target_location: placeName(movement.target, context),
      ...(movement.note !== undefined && { note: movement.note }),
    },
    [card],
    sections,
  );
  const question = unitQuestion(movement.unit, card) ?? checkEventRoute(event);
  return question ? ask(question) : { event };
}

/** A place by the name of the section it means, else as the user wrote it. */
const placeName = (place: string, { sections }: IntentContext): string => findSection(sections, place)?.name ?? place;

const LAST_NAME = /^(.{2,}?)\s+([А-ЯЁ][а-яё]+(?:\s[А-ЯЁ][а-яё]+)?)$/;
/** Dictated names come without capitals; a surname in the dative is still told by its ending. */
const LAST_SURNAME = /^(.{2,}?)\s+([а-яё]+(?:[оеё]в|[иы]н|ск?ом)у)$/i;

/** «дрели Иванову»: a name behind the item is who gets it, unless a card is called so. */
function splitRecipient(hint: string, { assets }: IntentContext): { hint: string; recipient?: string } {
  const [, item, recipient] = hint.match(LAST_NAME) ?? hint.match(LAST_SURNAME) ?? [];
  if (!recipient) return { hint };
  const [first] = item.split(NEXT_GOODS);
  const isCard = findAssets(assets, hint).length > 0;
  return !isCard && findAssets(assets, first).length > 0 ? { hint: item, recipient } : { hint };
}
