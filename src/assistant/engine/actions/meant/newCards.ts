/*
 * Decides what becomes of a proposed new card when its goods may be kept already or have not come
 * yet. `existingInstead` goes through the cases in a fixed order, and the first that fits returns:
 * goods needed, goods ordered, a bare count, then a card that exists. Where no existing card is
 * found, `likeExisting` looks for similar names with ever looser tests, and the looser the match,
 * the more doubt the result carries. `withoutItsReceipt` works apart from these and keeps one
 * arrival from being counted twice within an answer.
 */
import { isDebt } from '../../../../core/money/ledger.ts';
import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { nameTakenReply } from '../../parser/stock/nameTaken.ts';
import { anyUnitOfWord, isMeasured, unitOfWord } from '../../parser/stock/units.ts';
import { EDIT, existingCards, isMadeBy, isMovement } from './cardCalls.ts';
import { withCard } from './cardMeant.ts';
import { guessed, type Outcome, toConfirm } from './doubt.ts';
import { listenTo } from './heard.ts';
import type { KnownStock, KnownTask } from './knownRecords.ts';
import { isNeeded, workFor } from './neededGoods.ts';
import { isKind } from './otherKind.ts';
import { saidAmounts } from './spokenAmounts.ts';
import {
  isCounted,
  isLooselyTaken,
  MOVE,
  saidDirections,
  spokenChange,
  spokenDirection,
  tellsOfDeed,
} from './spokenMovement.ts';
import { isStillToCome, ORDERED } from './stillToCome.ts';
import { taskInsteadOf } from './taskOrMovement.ts';
import { goodsIn, goodsLike, notYetHere } from './unknownGoods.ts';
import { tellingWords } from './whichKind.ts';

/** A "new" card that is there already: its movements go on that one, and a quantity that has come is a receipt. */
export function existingInstead(
  action: ProposedAction,
  proposed: readonly ProposedAction[],
  stock: KnownStock & { tasks?: readonly KnownTask[] },
  /** With the people whom it names. */
  message = stock.text,
): Outcome {
  const { name, quantity, asset_kind } = action.payload;
  const isMoney = asset_kind === 'cash' || asset_kind === 'debt';
  // Need is tested before anything else, since a wanted quantity must not end up as stock. The
  // tests read `stock.text`, while the task is built from `message`, which overrides the text
  // spread from `stock`.
  if (!isMoney && isNeeded(stock.text) && !says(stock.text, SPEAKS_OF_CARD))
    return workFor(trimText(name), quantity, { ...stock, text: message, callTypes: proposed.map(({ type }) => type) });
  const isOrdered = says(stock.text, ORDERED) && saidDirections(stock.text).length === 0;
  // Goods that are only on their way must not raise the balance: they become a task or, failing
  // that, the reply of `notYetHere`.
  if (quantity && (isOrdered || isStillToCome(stock.text)))
    return taskInsteadOf(action, { name: trimText(name) }, { tasks: [], ...stock }) ?? notYetHere(trimText(name));
  // «Конусов насчитала 34»
  const [counted, ...others] = isOnlyCounted(stock.text) ? findAssets(goodsIn(stock), trimText(name)) : [];
  // A count is the whole balance, so it is set by an edit and not added by a movement: 34 counted
  // makes the card 34. Two or more matching cards leave it open which was counted, and the later
  // steps decide.
  if (quantity && counted && others.length === 0 && !says(stock.text, ORDERS_CARD))
    return [{ ...action, type: EDIT, payload: { id: counted.id, quantity } }];
  const cards = existingCards(action, stock);
  if (cards.length === 0) return likeExisting(action, proposed, stock);
  // A movement in the same answer already books these goods, so the card is dropped without a
  // replacement.
  if (proposed.some((other) => isMovement(other) && isMadeBy(other, action))) return [];
  const isReceived = spokenDirection(stock.text) === 'received';
  // «Напечатали 20 магнитов», «дала хлеб в долг на 1200»
  const hasCome =
    isReceived || isDebt(cards[0]) || (saidAmounts(stock.text).includes(Number(quantity)) && tellsOfDeed(stock.text));
  // Without a number, or without a sign that something came, there is nothing to receive: the user
  // hears that the name is taken, or the action stays when there is no such reply.
  if (!quantity || !hasCome) {
    const reply = nameTakenReply(trimText(name), cards[0].section_id, stock.assets);
    return reply ? { ask: reply.say, hint: `такая позиция уже есть: ${cards[0].id} «${cards[0].name}»` } : [action];
  }
  // Where the arrival is inferred from a debt card or a told deed, and no receipt was spoken of,
  // the movement is marked for confirmation.
  const doubt = isReceived ? {} : { _to_confirm: true };
  // A model may have added up what was there and what has come.
  const quantity_change =
    spokenChange(saidAmounts(stock.text), Number(cards[0].quantity), Number(quantity)) ?? quantity;
  const movement = { event_type: 'received', quantity_change, asset_name: cards[0].name, ...doubt };
  return withCard({ ...action, type: MOVE, payload: movement }, [], stock);
}

const isOnlyCounted = (text: string): boolean => isCounted(text) && saidDirections(text).length === 0;

const CARD = '(?:заве(?:д|ст)|созда|добав|внес|позици|карточк|накладн|не было)';
/**
 * «Новый» belongs only to `ORDERS_CARD`: «нужен новый насос» still tells of a need, not of a card.
 */
export const SPEAKS_OF_CARD = russian`\<${CARD}`;
const ORDERS_CARD = russian`\<(?:${CARD}|нов(?:ый|ая|ое|ые|ую|ых)\>)`;

/** «Привезли рабизин» and «ещё щёточек» as new cards, while there are «Вакцина Рабизин» and «Щётки». */
function likeExisting(action: ProposedAction, proposed: readonly ProposedAction[], stock: KnownStock): Outcome {
  const { quantity, section_name, asset_kind } = action.payload;
  const name = trimText(action.payload.name);
  const goods = goodsIn(stock);
  const named = findAssets(goods, name);
  const isReceived = Boolean(quantity) && spokenDirection(stock.text) === 'received';
  const isMoved = proposed.some((other) => isMovement(other) && isMadeBy(other, action));
  const isMoney = asset_kind === 'cash' || asset_kind === 'debt';
  // An explicit order for a card is obeyed, unless the goods are found by name and were received.
  const isOrdered = says(stock.text, ORDERS_CARD) && !(named.length > 0 && isReceived);
  if (isMoved || isMoney || isOrdered) return [action];
  const same = named.length > 0 ? named : goods.filter((card) => isSameName(name, card));
  // Likeness by sound is tried only after «ещё», «снова» and the like, which hint that the goods
  // are known, and only when no name matched.
  const isMore = same.length === 0 && says(stock.text, MORE);
  const meant = isMore ? goods.filter((card) => soundsLike(card, action.payload)) : same;
  const like = meant.length > 0 ? meant : sameNoun(name, stock);
  if (like.length === 0) return [action];
  const listed = like.map((card) => `${card.id} «${card.name}»`).join(', ');
  const hint = `уже есть ${listed}. Если речь об этом, запиши движение, ${MOVE}`;
  const hasCome = isReceived || isLooselyTaken(stock.text);
  // A shared noun alone, or goods that are not said to have come, is too little for a movement:
  // the new card stays as a guess, with the similar cards in its hint.
  if (!hasCome || meant.length === 0) return [guessed(action, hint)];
  // Only a single match gives its id; with several the movement carries just the name.
  const card = meant.length === 1 ? { asset_id: meant[0].id, asset_name: meant[0].name } : { asset_name: name };
  const payload = { event_type: 'received', quantity_change: quantity, target_location: section_name, ...card };
  const movement = { ...action, type: MOVE, payload };
  // Cards found by name need only a confirmation, while those found by a looser likeness are
  // passed on as a guess with the hint.
  return withCard(named.length > 0 ? toConfirm(movement) : guessed(movement, hint), [], { ...stock, assets: goods });
}

const MORE = russian`\<(?:еще|снова|опять|до(?:куп|вез|став))`;

/** What makes a word small: «щёточка», «полотенчик», «сахарок» */
const FOND_ENDING = /^(?:ч?ик|[оеи]?ч?к|[ое]к|иц|ушк|еньк)?$/;

/** «Пузырчатая плёночка» and «Плёнка пузырчатая», «Мешки на 30 литров» and «Мешки 30 л» */
function isSameName(name: string, card: Asset): boolean {
  const isSameWord = (word: string) => (own: string) => {
    const unit = anyUnitOfWord(word);
    const end = [...word].findIndex((letter, at) => letter !== own[at]);
    // No differing letter means that the whole word begins the other one, so all of it is shared.
    const shared = end < 0 ? word.length : end;
    // «Щеточк» and «щетк» share «щет»; what is left, «очк» and «к», fits the two patterns, so they
    // count as one word.
    const isFond = shared >= SHORTEST && FOND_ENDING.test(word.slice(shared)) && /^[кц]?$/.test(own.slice(shared));
    return word === own || isFond || (unit !== null && isMeasured(unit) && unit === anyUnitOfWord(own));
  };
  const words = itemStems(card).split(' ');
  // The test goes one way: the card may have further words, but each telling word of the new name
  // must be found in it.
  return tellingWords(nameStems(name)).every((word) => words.some(isSameWord(word)));
}

/**
 * Without these letters «селедка» leaves «слдк» and «сельдь» leaves «слд», and the shorter begins
 * the longer.
 */
const VOWELS = /[аеиоуыэюяьъй]/g;
const SHORTEST = 3;

/** «Селёдка» and «Сельдь», counted in one unit */
function soundsLike(card: Asset, { name, unit = 'шт' }: ActionPayload): boolean {
  const words = [itemStems(card), nameStems(trimText(name))].map((stems) => stems.split(' ')[0]);
  const [short, long] = words
    .map((word) => word.replace(VOWELS, ''))
    .toSorted((one, other) => one.length - other.length);
  // Equal first three letters, vowels included, are required too, since consonants alone would
  // match unrelated words.
  const isAlike = words[0].slice(0, SHORTEST) === words[1].slice(0, SHORTEST) && long.startsWith(short);
  const isSameUnit = unitOfWord(card.unit?.trim() || 'шт') === unitOfWord(String(unit));
  return isSameUnit && isAlike && short.length >= SHORTEST;
}

/** «Куртки мужские» are another kind than «Куртки детские». */
function sameNoun(name: string, stock: KnownStock): Asset[] {
  const heard = listenTo(name);
  // A word of kind or one that starts with a digit rules a card out when the card's name does not
  // have it.
  const isOther = (card: Asset) =>
    name.split(' ').some((word) => (isKind(word) || /^\d/.test(word)) && listenTo(word)(card.name).length === 0);
  return goodsLike(name, false, stock).filter((card) => heard(card.name.split(' ')[0]).length > 0 && !isOther(card));
}

/** «Привезли 20 метров бархата» as a new card of 20 and a receipt of 20: they came once. */
export function withoutItsReceipt(action: ProposedAction, proposed: readonly ProposedAction[]): ProposedAction {
  const { quantity } = action.payload;
  const isReceived = proposed.some(
    (other) =>
      isMovement(other) &&
      isMadeBy(other, action) &&
      other.payload.event_type === 'received' &&
      other.payload.quantity_change === quantity,
  );
  // With 0 on the card the receipt of 20 brings the balance to 20; keeping both would make it 40.
  return isReceived ? { ...action, payload: { ...action.payload, quantity: 0 } } : action;
}
