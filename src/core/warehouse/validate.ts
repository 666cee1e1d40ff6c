import { pickAssetFields } from '../records/fieldLists.ts';
import { trimText } from '../text/normalizeText.ts';
import { checkEventRoute } from './eventRoute.ts';
import { WRITABLE_EVENT_TYPES } from './stockVocabulary.ts';
import type { Asset, InventoryEvent } from './warehouseTypes.ts';

export const SERIAL_NUMBERS_MAX = 10;

type Fields = object;

/** A new item as it may be written. What is missing or wrong is thrown as a question to the user. */
export function validateNewAsset(item: Fields): Partial<Asset> {
  const fields = item as Record<string, unknown>;
  const name = trimText(fields.name);
  if (!name) throw new Error('Уточни название новой позиции.');

  const quantity = numberOr(fields.quantity, 0);
  if (!(quantity >= 0)) throw new Error(`Уточни количество для «${name}».`);

  const category = trimText(fields.category) || trimText(fields.asset_type) || 'material';
  const serials = Array.isArray(fields.serial_numbers)
    ? fields.serial_numbers.map(trimText).filter(Boolean).slice(0, SERIAL_NUMBERS_MAX)
    : [];
  const minimum = numberOr(fields.min_quantity, Number.NaN);
  return pickAssetFields({
    ...fields,
    name,
    quantity,
    category,
    asset_type: category,
    serial_numbers: serials,
    serial_number: trimText(fields.serial_number) || serials[0] || null,
    min_quantity: Number.isFinite(minimum) ? minimum : null,
    unit: trimText(fields.unit) || 'шт',
    status: trimText(fields.status) || 'available',
    description: trimText(fields.description),
  });
}

/** A movement as it may be written, with its other fields unchanged; the same questions for what is missing. */
export function validateInventoryEvent<Event extends Fields>(event: Event): Event & Partial<InventoryEvent> {
  const fields = event as Record<string, unknown>;
  const eventType = trimText(fields.event_type);
  if (!WRITABLE_EVENT_TYPES.includes(eventType)) {
    throw new Error('Уточни тип операции: приход, выдача, перемещение или списание.');
  }
  const quantity = Math.abs(numberOr(fields.quantity_change, 0));
  if (!(quantity > 0)) throw new Error('Уточни количество для операции.');

  const assetId = trimText(fields.asset_id) || null;
  const assetName = trimText(fields.asset_name) || null;
  if (!assetId && !assetName) throw new Error('Уточни позицию склада для операции.');

  const valid = {
    ...event,
    event_type: eventType,
    quantity_change: quantity,
    asset_id: assetId,
    asset_name: assetName,
    source_location: textOf(fields.source_location),
    target_location: textOf(fields.target_location),
    note: textOf(fields.note),
    silent: fields.silent !== false,
  };
  const question = checkEventRoute(valid);
  if (question) throw new Error(question);
  return valid;
}

/** The number of a field, the fallback when it is empty, and NaN for what is no finite number. */
function numberOr(value: unknown, fallback: number): number {
  if (value === null || value === undefined || trimText(value) === '') return fallback;
  const number = Number(value);
  return Number.isFinite(number) ? number : Number.NaN;
}

const textOf = (value: unknown): string => (value === null || value === undefined ? '' : String(value));
