import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { checkEventRoute, fillRouteFromSection } from '../../../../core/warehouse/eventRoute.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { parseStockMoveSentence, type StockMoveType, WRITE_OFF_STEM } from '../../requests/stockMove.ts';
import { assetNotFoundReply } from '../assetNotFound.ts';
import { act, ask, type IntentContext, type IntentResult, PASS, type ParserStep } from '../intentTypes.ts';
import { named, shortName } from '../namePattern.ts';
import { asPersonName } from '../tasks/personName.ts';
import { unitQuestion } from './units.ts';

interface Movement {
  type: StockMoveType;
  quantity: number;
  hint: string;
  source: string;
  target: string;
  note?: string;
}

/** «выдай 5 дрелей со склада на объект»: verb, quantity, item and both places. */
export const recordStockMove: ParserStep = ({ order }, context) => {
  const move = parseStockMoveSentence(order);
  if (!move) return PASS;
  const { eventType: type, qty: quantity, assetHint: hint, source, target } = move;
  // A write-off needs a reason, and where the goods went is the one that was given.
  const note = type === 'written_off' ? `на ${target}` : undefined;
  return movementIntent(order, { type, quantity, hint, source, target, note }, context);
};

const ISSUE_VERB = `(?:выда|${WRITE_OFF_STEM}|отправ)[а-яё]{0,12}`;
const RECEIPT_VERB = '(?:пришл|поступ|приня|прими|завед)[а-яё]{0,12}';
const WRITES_OFF = russian`^(?:${WRITE_OFF_STEM})`;
const HINT = shortName('hint', 2, 80, String.raw`[^«»"\r\n]`);
const HINT_END = String.raw`(?= (?:со?|из|на|во?|для|кому|от) |, |[,.!?]{1,5}(?:\s|$)|$)`;
const ISSUE = russian`\<(?<verb>${ISSUE_VERB}) (?:(?<recipient>[а-яё]{2,30}(?: [а-яё]{2,30})?) )?${AMOUNT} ?(?:шт(?:ук[аие]?)?\>\.? ?)?${HINT}${HINT_END}`;
const ASIDE = russian`^(?:пожалуйста|мне|еще|срочно|сегодня|сейчас)$`;
const RECEIPT = russian`\<(?<verb>${RECEIPT_VERB}) ${AMOUNT} ?${HINT}${HINT_END}`;

/** «спиши 3 мешка цемента на Лесную», «пришло 10 дрелей»: places that are not said come from the item's shelf. */
export const recordSpokenMovement: ParserStep = ({ order }, context) => {
  const issue = order.match(ISSUE);
  const match = issue ?? order.match(RECEIPT);
  const quantity = readAmount(match?.groups?.amount);
  if (!match?.groups || !quantity) return PASS;

  // «отправь отчёт по 5 объектам» counts no goods.
  if (match.groups.recipient && !ASIDE.test(match.groups.recipient) && !asPersonName(match.groups.recipient))
    return PASS;
  const type = !issue ? 'received' : WRITES_OFF.test(match.groups.verb) ? 'written_off' : 'issued';
  const { hint, recipient } = splitRecipient(named(match, 'hint'), context);
  const places = readPlaces(order, type);
  const target = places.target || recipient || asPersonName(match.groups.recipient ?? '') || '';
  return movementIntent(order, { type, quantity, hint, ...places, target }, context);
};

const TRANSFER = russian`\<(?:перекинь|перемести?|перенеси) ${AMOUNT} ${shortName('hint', 2, 80)} (?:со?|из) ${shortName('source', 2, 80)} (?:на|во?) ${shortName('target', 2, 80)}[.!]?$`;

/** «перекинь 3 дрели с Основного на Объект 5» inside a longer sentence. */
export const recordTransfer: ParserStep = ({ order }, context) => {
  const match = order.match(TRANSFER);
  const quantity = readAmount(match?.groups?.amount);
  if (!match || !quantity) return PASS;
  const [hint, source, target] = ['hint', 'source', 'target'].map((group) => named(match, group));
  return movementIntent(order, { type: 'transferred', quantity, hint, source, target }, context);
};

/** The movement of the one card that the hint means, or the question that is still open. */
function movementIntent(text: string, movement: Movement, context: IntentContext): IntentResult {
  const { assets, sections } = context;
  const cards = findAssets(assets, movement.hint);
  if (cards.length !== 1) return assetNotFoundReply(movement.hint, cards, sections);
  const [card] = cards;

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
  const question = unitQuestion(text, card) ?? checkEventRoute(event);
  return question ? ask(question) : act('Записала.', text, context, ['CREATE_INVENTORY_EVENT_DRAFT', event]);
}

/** A place by the name of the section it means, else as the user wrote it. */
const placeName = (place: string, { sections }: IntentContext): string => findSection(sections, place)?.name ?? place;

export const cleanPlaceName = (text: string): string =>
  text
    .replace(/[«»"]/g, '')
    .replace(/^\s*склада\s+(?=\S)/i, '')
    .trim();

const place = (group: string): string => `[«"]?(?<${group}>[^»"]{1,120}?)[»"]?`;
const FULL_ROUTE = russian`\<(?:со?|из) ${place('source')} (?<how>на|во?|для|кому) ${place('target')} ?[.!?]{0,5}$`;
const SOURCE_ONLY = russian`\<(?:со?|из) (?<source>[^,.!?]{1,80}?)(?:, ?(?<reason>.{2,240}))?[.!?]{0,5}$`;
const GIVER = russian`\<от ${place('source')}(?= (?:на|во?) |[,.!?]|$)`;
const TARGET_ONLY = russian` (?<how>на|во?|для|кому) ${place('target')}(?:, ?(?<reason>.{2,240}))?[.!?]{0,5}$`;
const REASON_ONLY = russian`, ?(?<reason>[^,]{3,240}?)[.!?]{0,5}$`;
const STATED_REASON = russian`(?:причина|потому что) ?[:—-]? ?(?<reason>.{2,240})$`;

/** Where the goods come from and go to, and why they are written off, as far as the text says so. */
function readPlaces(text: string, type: StockMoveType): Pick<Movement, 'source' | 'target' | 'note'> {
  const stated = text.match(STATED_REASON);
  const order = stated ? text.slice(0, stated.index).replace(/[,.\s]{1,9}$/, '') : text;
  const isWriteOff = type === 'written_off';

  const route = order.match(FULL_ROUTE);
  const origin = route ?? order.match(SOURCE_ONLY) ?? (type === 'received' ? order.match(GIVER) : null);
  const beforeOrigin = origin && !route && type !== 'received' ? order.slice(0, origin.index) : order;
  const goal = route ?? beforeOrigin.match(TARGET_ONLY);
  const reason =
    stated?.groups?.reason ??
    (isWriteOff ? (origin?.groups?.reason ?? goal?.groups?.reason ?? order.match(REASON_ONLY)?.groups?.reason) : '');
  const purpose = isWriteOff && goal?.groups ? `${goal.groups.how} ${goal.groups.target.trim()}` : '';
  return {
    source: cleanPlaceName(origin?.groups?.source ?? ''),
    target: cleanPlaceName(goal?.groups?.target ?? ''),
    note: (reason || purpose).trim(),
  };
}

const LAST_NAME = /^(.{2,}?)\s+([А-ЯЁ][а-яё]+(?:\s[А-ЯЁ][а-яё]+)?)$/;

/** «дрели Иванову»: a name behind the item is who gets it, unless a card is called so. */
function splitRecipient(hint: string, { assets }: IntentContext): { hint: string; recipient?: string } {
  const [, item, recipient] = hint.match(LAST_NAME) ?? [];
  if (!recipient || !asPersonName(recipient)) return { hint };
  const found = (name: string): Asset[] => findAssets(assets, name);
  return found(hint).length === 0 && found(item).length > 0 ? { hint: item, recipient } : { hint };
}
