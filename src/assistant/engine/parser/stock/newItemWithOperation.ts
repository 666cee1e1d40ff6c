import { newUuid } from '../../../../core/records/ids.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { firstMatch, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { checkEventRoute } from '../../../../core/warehouse/eventRoute.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { stockSections } from '../../../../core/warehouse/stockSections.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { act, ask, type IntentContext, type IntentResult, PASS, type ParserStep } from '../intentTypes.ts';
import { named, quotedName } from '../namePattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { askOneByOne } from '../severalOrders.ts';
import { nameTakenReply } from './nameTaken.ts';
import { placeName, readPlaces } from './places.ts';
import { UNIT_WORD } from './units.ts';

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
const UNIT = russian`^ ?${UNIT_WORD}`;
/** «Кола 24 штуки»: the number is the stock to begin with, and no part of the name. */
const COUNTED_NAME = russian`^(?<name>.{2,60}?) ${AMOUNT} ?${UNIT_WORD}$`;

export const createCardWithMovement: ParserStep = ({ text }, context) =>
  parseNewPositionWithOperation(text, context) ?? PASS;

/** «создай позицию «Фитинг 20» и выдай 4 со склада на объект»: a new card together with its first movement. */
export function parseNewPositionWithOperation(text: string, context: IntentContext): IntentResult | null {
  const request = stripPersonaAddress(text);
  if (!says(request, NEW_ITEM) || !says(request, OPERATION) || isTaskCreationRequest(request)) return null;

  const said = named(firstMatch(request, NAMES), 'name');
  if (!said) return says(request, UNNAMED) ? ask('Как назвать новую позицию?') : null;
  const counted = said.match(COUNTED_NAME)?.groups;
  const name = counted?.name ?? said;

  const sectionName = named(firstMatch(request, SECTIONS), 'section');
  const section = sectionName ? findSection(stockSections(context.sections), sectionName) : null;
  if (sectionName && !section) return ask(`Не вижу раздел «${sectionName}». Уточни название как в списке.`);

  const taken = nameTakenReply(name, section?.id, context.assets);
  if (taken) return taken;

  const moved = request.match(QUANTITY);
  const quantity = readAmount(moved?.groups?.amount);
  if (!moved || !quantity) return ask(`Сколько единиц «${name}» провести?`);

  const type = TYPES.find(([, word]) => says(moved[0], word))?.[0] ?? 'issued';
  const places = readPlaces(textAfter(moved).replace(UNIT, ''), type, context.assets);
  if (!places) return askOneByOne();
  const ref = `new-asset-${newUuid()}`;
  const event = {
    asset_ref: ref,
    asset_name: name,
    event_type: type,
    quantity_change: quantity,
    source_location: placeName(places.source, context.sections),
    target_location: placeName(places.target, context.sections),
    note: places.note,
  };
  const question = checkEventRoute(event);
  if (question) return ask(question);
  const card = {
    client_ref: ref,
    name,
    category: 'material',
    // What leaves at once must have been there.
    quantity: readAmount(counted?.amount) ?? (type === 'received' ? 0 : quantity),
    unit: 'шт',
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
