/*
 * Turns one order that both creates a card and moves its goods into two linked drafts. The
 * sentence is split at the movement verb: the first half gives the card's name and shelf, the
 * second its count and places. A missing name or count is asked for, and a sentence of another
 * shape is passed on. The second function then builds the actions, joining card and movement by a
 * temporary reference.
 */
import { newUuid } from '../../../../core/records/ids.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import type { StockMoveType } from '../../../../core/warehouse/movementTable.ts';
import { anyMovementWord, movementNamed } from '../../../../core/warehouse/movementWords.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { amountIn, anyWords } from '../answers.ts';
import { act, answerOrAsk, type IntentContext, type IntentResult, PASS, type ParserStep } from '../intentTypes.ts';
import { askOneByOne } from '../severalOrders.ts';
import { withRoute } from './askedRoute.ts';
import { draftCards, type NewCard, newCard, splitShelf } from './createAsset.ts';
import { placeName, type SpokenPlaces } from './places.ts';
import { readMovement } from './readMovement.ts';

const CREATE = '(?:созда(?:й|ть)|(?:добав|постав)(?:ь|ить)|заведи|заводи)(?:те)?';
const ITEM = '(?:актив|позици[а-яё]{0,3}|товар|материал|инструмент|ресурс)';
const OPERATE = '(?:провод|провед|оформ)[а-яё]{1,3}';
/**
 * The card part is lazy, so it ends at the first comma or «и» that a movement verb follows. A
 * create verb counts only before a word like «товар» or an opening quote.
 */
const NEW_ITEM = russian`(?<head>${CREATE} (?:${ITEM}\>|(?=[«"])))(?<card>.{0,160}?)(?:,| и|, и) (?:сразу )?(?:${OPERATE} )?(?<verb>${anyMovementWord()})(?: (?:его|ее|их)\>)?(?<movement>.{0,300})$`;
const COUNT = russian`^ ?${AMOUNT}(?: ?${UNIT_WORD})?`;

/** «создай позицию «Фитинг 20» и выдай 4 со склада на объект»: a new card together with its first movement. */
export const createCardWithMovement: ParserStep = ({ text, addressed, unnamed }, context) => {
  const found = unnamed.addressed.match(NEW_ITEM);
  const { head = '', verb, card: name = '', movement: moved = '' } = found?.groups ?? {};
  if (!found || !verb || isTaskCreationRequest(unnamed.addressed)) return PASS;
  // The match runs on unnamed.addressed but the words are cut from addressed, so both must line
  // up: the card by its start, the movement by its distance from the end.
  const at = (found.index ?? 0) + head.length;
  const [said, movement] = [addressed.slice(at, at + name.length), addressed.slice(addressed.length - moved.length)];
  const { rest, shelf } = splitShelf(said, context);
  const card = newCard(rest.trim() || answerOrAsk('Как назвать новую позицию?', anyWords, context), shelf?.id, context);
  if (!card) return PASS;

  // A count of zero is asked for like a missing one.
  const quantity =
    readAmount(movement.match(COUNT)?.groups?.amount) ||
    answerOrAsk(`Сколько единиц «${card.name}» провести?`, (words) => amountIn(words)?.amount ?? null, context);
  const type = movementNamed(verb) ?? 'issued';
  // The card is not in stock yet, so a copied context lists it for readMovement to find.
  const known = { ...context, assets: [...context.assets, { name: card.name, kind: 'goods' } as Asset] };
  // The 1 is a mere placeholder: «выдай 4 со склада» is read as «1 Фитинг 20 со склада», and the 4
  // stays in quantity.
  const { item, places } = readMovement(`1 ${card.name} ${movement.replace(COUNT, '')}`, type, known) ?? {};
  if (!places || item !== card.name) return askOneByOne(text, context);
  return cardWithMovement(text, context, {
    ...card,
    section: shelf,
    movement: { event_type: type, quantity_change: quantity },
    places,
  });
};

/**
 * The inherited quantity is the opening stock, quantity_change what then moves.
 */
interface MovedCard extends NewCard {
  section: AssetSection | null;
  movement: { event_type: StockMoveType; quantity_change: number };
  places: SpokenPlaces;
}

/** A card that does not exist yet, with its first movement. */
export function cardWithMovement(
  text: string,
  context: IntentContext,
  { section, movement, places, ...card }: MovedCard,
): IntentResult {
  const ref = `new-asset-${newUuid()}`;
  // What comes in is put where its card is made.
  const shelf = movement.event_type === 'received' ? section?.name : '';
  // A target named in the order wins over the card's shelf.
  const event = withRoute(
    {
      asset_ref: ref,
      asset_name: card.name,
      ...movement,
      source_location: placeName(places.source, context.sections),
      target_location: placeName(places.target, context.sections) || shelf,
      note: places.note,
    },
    context,
  );
  // What leaves at once must have been there.
  const quantity = card.quantity || (movement.event_type === 'received' ? 0 : movement.quantity_change);
  // Without a stated stock, issuing 4 opens the card at 4 and receiving 4 opens it at 0. The
  // card's draft goes before the event that refers to it.
  return act(
    'Выполняю создание позиции и операцию по порядку.',
    text,
    context,
    ...draftCards([{ ...card, quantity }], section, { client_ref: ref, description: '' }),
    ['CREATE_INVENTORY_EVENT_DRAFT', event],
  );
}
