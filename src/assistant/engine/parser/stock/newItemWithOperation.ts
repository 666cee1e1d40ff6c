import { newUuid } from '../../../../core/records/ids.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { firstMatch, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { stockSections } from '../../../../core/warehouse/stockSections.ts';
import type { AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import type { StockMoveType } from '../../requests/stockMove.ts';
import { amountIn, anyWords, oneOf } from '../answers.ts';
import {
  act,
  answerOrAsk,
  type IntentContext,
  type IntentResult,
  isReply,
  PASS,
  type ParserStep,
  type UserRequest,
} from '../intentTypes.ts';
import { named, quotedName } from '../namePattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { askOneByOne } from '../severalOrders.ts';
import { withRoute } from './askedRoute.ts';
import { nameTakenReply } from './nameTaken.ts';
import { placeName, readPlaces, type SpokenPlaces, splitNote } from './places.ts';
import { wordsOf } from './spokenWords.ts';

const CREATE = '(?:созда(?:й|ть)|(?:добав|постав)(?:ь|ить)|заведи|заводи)(?:те)?';
const ITEM = '(?:актив|позици[а-яё]{0,3}|товар|материал|инструмент|ресурс)';
const OPERATE = '(?:сразу )?(?:провод|провед|выда|спиш|оформ|прим|оприход)';
const OPERATION = russian`выдач|выдай|выдат|выдал|списан|спиш|приход|прими|примем|принят|приня|оприход`;

const NEW_ITEM = russian`${CREATE}.{0,120}(?:${ITEM}|[«"])`;
const NAMES = [
  russian`${CREATE} (?:${ITEM} ?)?${quotedName('name')}`,
  russian`${CREATE} ${ITEM} (?<name>.{2,80}?) (?:в раздел|и ${OPERATE})`,
];
const UNNAMED = russian`${CREATE} ${ITEM}\>`;
const SECTIONS = [
  russian`(?:в|на) раздел ${quotedName('section')}`,
  russian`(?:в|на) раздел (?<section>.{2,80}?) и ${OPERATE}`,
];
const TYPES = [
  ['written_off', russian`списан|спиш`],
  ['received', russian`приход|прими|примем|принят|приня|оприход`],
] as const;
const QUANTITY = russian`\<(?:выдач|выда|списан|спиш|приход|прим|приня|оприход)[а-яё]{0,6} ${AMOUNT}`;
const UNCOUNTED = russian`\<(?:выдач|выда|списан|спиш|приход|прим|приня|оприход)[а-яё]{0,6}(?: (?:его|ее|их))?\>`;
const UNIT = russian`^ ?${UNIT_WORD}`;
/** «Кола 24 штуки»: the number is the stock to begin with, and no part of the name. */
const COUNTED_NAME = russian`^(?<name>.{2,60}?) ${AMOUNT} ?${UNIT_WORD}$`;

export const createCardWithMovement: ParserStep = (request, context) =>
  parseNewPositionWithOperation(request, context) ?? PASS;

/** «создай позицию «Фитинг 20» и выдай 4 со склада на объект»: a new card together with its first movement. */
function parseNewPositionWithOperation({ text, unnamed }: UserRequest, context: IntentContext): IntentResult | null {
  const request = stripPersonaAddress(text);
  if (!says(request, NEW_ITEM) || !says(unnamed, OPERATION) || isTaskCreationRequest(request)) return null;

  const given = named(firstMatch(request, NAMES), 'name');
  if (!given && !says(request, UNNAMED)) return null;
  const said = given || answerOrAsk('Как назвать новую позицию?', anyWords, context);
  if (isReply(said)) return said;
  const counted = said.match(COUNTED_NAME)?.groups;
  const name = counted?.name ?? said;

  const section = sectionOf(request, context);
  if (isReply(section)) return section;
  const taken = nameTakenReply(name, section?.id, context.assets);
  if (taken) return taken;

  const moved = request.match(QUANTITY);
  const quantity =
    readAmount(moved?.groups?.amount) ||
    answerOrAsk(`Сколько единиц «${name}» провести?`, (words) => amountIn(words)?.amount ?? null, context);
  if (isReply(quantity)) return quantity;

  const operation = moved ?? request.match(UNCOUNTED);
  if (!operation) return askOneByOne(text, context);
  const type = TYPES.find(([, word]) => says(operation[0], word))?.[0] ?? 'issued';
  const words = wordsOf(textAfter(operation).replace(UNIT, ''), context.sections);
  const { phrases, note } = splitNote(words, type === 'written_off', context.sections);
  const places = readPlaces(phrases, note, type, context);
  if (!places) return askOneByOne(text, context);
  return cardWithMovement(text, context, {
    name,
    unit: 'шт',
    section,
    stock: readAmount(counted?.amount),
    movement: { event_type: type, quantity_change: quantity },
    places,
  });
}

function sectionOf(request: string, context: IntentContext): AssetSection | IntentResult | null {
  const name = named(firstMatch(request, SECTIONS), 'section');
  if (!name) return null;
  const sections = stockSections(context.sections, context.assets);
  return (
    findSection(sections, name) ??
    answerOrAsk(
      `Не вижу раздел «${name}». Уточни название как в списке.`,
      oneOf(sections, (section) => [section.name]),
      context,
    )
  );
}

interface NewCard {
  name: string;
  unit: string;
  section: AssetSection | null;
  /** What there is to begin with, when it was said. */
  stock?: number | null;
  movement: { event_type: StockMoveType; quantity_change: number };
  places: SpokenPlaces;
}

/** A card that does not exist yet, with its first movement. */
export function cardWithMovement(
  text: string,
  context: IntentContext,
  { name, unit, section, stock, movement, places }: NewCard,
): IntentResult {
  const ref = `new-asset-${newUuid()}`;
  // What comes in is put where its card is made.
  const shelf = movement.event_type === 'received' ? section?.name : '';
  const event = withRoute(
    {
      asset_ref: ref,
      asset_name: name,
      ...movement,
      source_location: placeName(places.source, context.sections),
      target_location: placeName(places.target, context.sections) || shelf,
      note: places.note,
    },
    context,
  );
  if (isReply(event)) return event;
  const card = {
    client_ref: ref,
    name,
    category: 'material',
    // What leaves at once must have been there.
    quantity: stock ?? (movement.event_type === 'received' ? 0 : movement.quantity_change),
    unit,
    description: '',
    status: 'available',
    section_id: section?.id ?? null,
    section_name: section?.name ?? null,
  };
  return act(
    'Выполняю создание позиции и операцию по порядку.',
    text,
    context,
    ['CREATE_ASSET_DRAFT', card],
    ['CREATE_INVENTORY_EVENT_DRAFT', event],
  );
}
