import { newUuid } from '../../../../core/records/ids.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { russian, textAfter } from '../../../../core/text/russianPattern.ts';
import { checkEventRoute } from '../../../../core/warehouse/eventRoute.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { says } from '../../../../reports/requests/requestWords.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { act, ask, type IntentContext, type IntentResult } from '../intentTypes.ts';
import { named, quotedName } from '../namePattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { cleanPlaceName } from './places.ts';
import { UNIT_WORD } from './units.ts';

const CREATE = '(?:созда|добав|завед|завод|постав)[а-яё]{0,6}';
const ITEM = '(?:актив|позици[а-яё]{0,3}|товар|материал|инструмент|ресурс)';
const OPERATE = '(?:сразу )?(?:провод|провед|выда|спиш|оформ|прим|оприход)';
const OPERATION = russian`выдач|выдай|выдат|выдал|списан|спиш|приход|прими|примем|принят|приня|оприход`;

const NEW_ITEM = russian`${CREATE}.{0,120}(?:${ITEM}|[«"])`;
const NAMES = [
  russian`${CREATE} (?:${ITEM} ?)?${quotedName('name')}`,
  russian`${CREATE} ${ITEM} (?<name>.{2,80}?) (?:в раздел|и ${OPERATE})`,
];
const UNNAMED = russian`${CREATE} (?:нов[а-яё]{2} )?${ITEM}\>`;
const SECTIONS = [
  russian`(?:в|на) раздел ${quotedName('section')}`,
  russian`(?:в|на) раздел (?<section>.{2,80}?) и ${OPERATE}`,
];
const TYPES = [
  ['written_off', russian`списан|спиш`],
  ['received', russian`приход|прими|примем|принят|приня|оприход`],
] as const;
const QUANTITY = russian`\<(?:выдач|выда|списан|спиш|приход|прим|приня|оприход)[а-яё]{0,6} ${AMOUNT}`;
const UNIT = `(?: ?${UNIT_WORD})?`;
const PLACE_END = '(?=,| с (?:помет|примеч)|[.!?]|$)';
const ROUTES = [
  russian`^${UNIT} ?(?:со?|из) (?<source>.{1,80}?) (?:на|в|для) (?<target>.{1,80}?)${PLACE_END}`,
  russian`^${UNIT} ?(?:на|в|для) (?<target>.{1,80}?)${PLACE_END}`,
  russian`^${UNIT} ?(?:со?|из) (?<source>.{1,80}?)${PLACE_END}`,
];
const REASON = russian`,(?!\d) ?(?<note>.{2,240}?)[.!?]{0,5}$`;
const NOTE = russian`(?:с пометкой|с примечанием|причина) ?:? ?[«"]?(?<note>.{1,240}?)[»"]?(?:[.!?]|$)`;

/** «создай позицию «Фитинг 20» и выдай 4 со склада на объект»: a new card together with its first movement. */
export function parseNewPositionWithOperation(text: string, context: IntentContext): IntentResult | null {
  const request = stripPersonaAddress(text);
  if (!says(request, NEW_ITEM) || !says(request, OPERATION) || isTaskCreationRequest(request)) return null;

  const name = NAMES.map((wording) => named(request.match(wording), 'name')).find(Boolean);
  if (!name) return says(request, UNNAMED) ? ask('Как назвать новую позицию?') : null;

  const sectionName = SECTIONS.map((wording) => named(request.match(wording), 'section')).find(Boolean);
  const section = sectionName ? findSection(context.sections, sectionName) : null;
  if (sectionName && !section) return ask(`Не вижу раздел «${sectionName}». Уточни название как в списке.`);

  const counted = request.match(QUANTITY);
  const quantity = readAmount(counted?.groups?.amount);
  if (!counted || !quantity) return ask(`Сколько единиц «${name}» провести?`);

  const type = TYPES.find(([, word]) => says(request, word))?.[0] ?? 'issued';
  const places = textAfter(counted);
  const route = ROUTES.map((wording) => places.match(wording)?.groups).find(Boolean);
  const ref = `new-asset-${newUuid()}`;
  const event = {
    asset_ref: ref,
    asset_name: name,
    event_type: type,
    quantity_change: quantity,
    source_location: cleanPlaceName(route?.source ?? ''),
    target_location: cleanPlaceName(route?.target ?? ''),
    note: (request.match(NOTE) ?? (type === 'written_off' ? places.match(REASON) : null))?.groups?.note.trim() ?? '',
  };
  const question = checkEventRoute(event);
  if (question) return ask(question);
  const card = {
    client_ref: ref,
    name,
    category: 'material',
    // What leaves at once must have been there.
    quantity: type === 'received' ? 0 : quantity,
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
