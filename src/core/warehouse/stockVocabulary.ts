import { tx } from '../i18n/translate.ts';
import { formatQuantity, roundQuantity } from '../text/formatQuantity.ts';
import { normalizeNameKey } from '../text/normalizeText.ts';
import { countedUnit, unitName } from '../text/unitWords.ts';
import type { InventoryEvent, ItemKind } from './warehouseTypes.ts';

export const ASSET_STATUSES = ['available', 'unavailable', 'in_use', 'maintenance', 'written_off'] as const;
export type AssetStatus = (typeof ASSET_STATUSES)[number];

export const ASSET_STATUS_LABELS: Record<AssetStatus, string> = {
  available: 'Доступен',
  unavailable: 'Нет в наличии',
  in_use: 'Недоступен',
  maintenance: 'Сломан',
  written_off: 'Списан',
};

/** The types that forms offer, in their order. */
export const ASSET_TYPES = ['equipment', 'tool', 'computer', 'vehicle', 'material', 'other'] as const;
export type AssetType = (typeof ASSET_TYPES)[number];

export const ASSET_TYPE_LABELS: Record<AssetType | 'furniture', string> = {
  computer: 'Компьютер',
  tool: 'Инструмент',
  vehicle: 'Транспорт',
  equipment: 'Оборудование',
  furniture: 'Мебель',
  material: 'Материал',
  other: 'Другое',
};

export const UNITS = ['шт', 'кг', 'л', 'м', 'м²', 'м³', 'комп.', 'упак.'] as const;
export type QuantityUnit = (typeof UNITS)[number];

export const UNIT_LABELS: Record<QuantityUnit, string> = {
  шт: 'шт',
  кг: 'кг',
  л: 'л',
  м: 'м (длина)',
  'м²': 'м²',
  'м³': 'м³',
  'комп.': 'комп.',
  'упак.': 'упак.',
};

/** The types that the movement form offers; rows also carry the others of the label table. */
export const INVENTORY_EVENT_TYPES = ['received', 'issued', 'transferred', 'written_off'] as const;

/** The types that may be booked. */
export const WRITABLE_EVENT_TYPES = ['received', 'issued', 'consumed', 'transferred', 'written_off'];

export const INVENTORY_EVENT_LABELS = {
  received: 'Приход',
  issued: 'Выдача',
  transferred: 'Перемещение',
  written_off: 'Списание',
  returned: 'Возврат',
  consumed: 'Расход',
  audited: 'Инвентаризация',
  log: 'Журнал',
  incoming: 'Приход',
  check_in: 'Приёмка',
  create_asset: 'Создание',
} as const;

export type InventoryEventType = keyof typeof INVENTORY_EVENT_LABELS;

const INCOMING_EVENT_TYPES: ReadonlySet<string> = new Set([
  'received',
  'incoming',
  'check_in',
  'returned',
  'поступление',
  'приход',
  'приемка',
  'возврат',
]);

const OUTGOING_EVENT_TYPES: ReadonlySet<string> = new Set([
  'issued',
  'written_off',
  'consumed',
  'выдача',
  'списание',
  'расход',
]);

type Text = string | null | undefined;

const numberOrZero = (value: unknown): number => {
  const number = Number(value ?? 0);
  return Number.isFinite(number) ? number : 0;
};

export const eventTypeLabel = (code: string): string =>
  tx(Object.hasOwn(INVENTORY_EVENT_LABELS, code) ? INVENTORY_EVENT_LABELS[code as InventoryEventType] : code);

/** A unit as the user reads it, behind a number in its form: «6 ящиков». */
export function normalizeUnit(unit: Text, quantity?: number): string {
  const shown = shownUnit(String(unit ?? '').trim());
  return quantity === undefined ? shown : countedUnit(quantity, shown);
}

function shownUnit(text: string): string {
  if (!text) return tx('шт');
  if (text === 'упак') return tx('упак.');
  if (text === 'компл' || text === 'комплект') return tx('комп.');
  // People write "меш", "меш." and "Меш.", and see in Russian what they wrote.
  const word = text.toLowerCase().replace(/\.$/, '');
  const name = tx(word) === word ? unitName(word) || word : word;
  const translated = tx(name);
  return translated === name ? tx(text) : translated;
}

/** The unit that an item is shown with: an account without one counts roubles. */
export const displayUnitOf = ({ unit, kind }: { name?: Text; unit?: Text; kind?: ItemKind }): string =>
  normalizeUnit(unit?.trim() || (kind === 'account' ? '₽' : ''));

export const absQuantity = (value: unknown): number => Math.abs(numberOrZero(value));

export const isIncomingEventType = (type: Text): boolean => INCOMING_EVENT_TYPES.has(normalizeNameKey(type ?? ''));

export const isOutgoingEventType = (type: Text): boolean => OUTGOING_EVENT_TYPES.has(normalizeNameKey(type ?? ''));

/**
 * A movement's quantity with its direction. Types that move no stock (a transfer, an audit) keep their quantity:
 * never add those to a balance, ask `stockChange` instead.
 */
export function signedQuantity(eventType: Text, quantity: unknown): number {
  if (isOutgoingEventType(eventType)) return 0 - absQuantity(quantity);
  if (isIncomingEventType(eventType)) return absQuantity(quantity);
  return numberOrZero(quantity);
}

/** What a movement adds to the stock of its item: 0 for types that move none. */
export const stockChange = (eventType: Text, quantity: unknown): number =>
  isOutgoingEventType(eventType) || isIncomingEventType(eventType) ? signedQuantity(eventType, quantity) : 0;

export type EventTone = 'success' | 'warning' | 'error' | 'accent' | 'text' | 'muted' | 'neutral';

export interface InventoryEventStyle {
  text: EventTone;
  dot: EventTone;
  chip: EventTone;
}

const EVENT_TONES: Record<string, EventTone> = {
  received: 'success',
  returned: 'success',
  incoming: 'success',
  inbound: 'success',
  check_in: 'success',
  поступление: 'success',
  приход: 'success',
  приемка: 'success',
  возврат: 'success',
  issued: 'warning',
  outbound: 'warning',
  выдача: 'warning',
  audited: 'warning',
  written_off: 'error',
  списание: 'error',
  consumed: 'error',
  расход: 'error',
  create_asset: 'accent',
  transferred: 'text',
  transfer: 'text',
  перемещение: 'text',
  log: 'muted',
};

export function inventoryEventStyle(type: Text): InventoryEventStyle {
  const key = normalizeNameKey(type ?? '');
  if (!Object.hasOwn(EVENT_TONES, key)) return { text: 'muted', dot: 'muted', chip: 'neutral' };
  const tone = EVENT_TONES[key];
  return { text: tone, dot: tone, chip: tone };
}

/** «↑ +5 шт», «↓ −2,5 кг», «0 шт». */
export function formatQuantityChange(value: unknown, unit = 'шт'): string {
  const quantity = numberOrZero(value);
  const size = formatQuantity(Math.abs(quantity));
  const [arrow, sign] = quantity > 0 ? ['↑', '+'] : quantity < 0 ? ['↓', '−'] : ['', ''];
  return [arrow, sign + size, unit].filter(Boolean).join(' ');
}

const CANCELLED_NOTE = /^(отменено|отмена|удалено|удалена|удалить|cancelled|canceled)([.!…]|$)/;

/** Whether a proposed movement was called off, by a flag, a zero quantity or its note. */
export function isCancelledInventoryEvent(
  event: Partial<Pick<InventoryEvent, 'note'>> & Record<string, unknown>,
): boolean {
  if ([event.delete, event.cancelled, event.cancel, event.void].includes(true)) return true;
  if (event.quantity_change === 0 || event.quantity_change === '0') return true;
  return CANCELLED_NOTE.test(normalizeNameKey(event.note ?? ''));
}

/** Why a movement can't be booked: it takes more than there is. Null when it can. */
export function negativeStockMessage(onHand: unknown, eventType: Text, quantity: unknown, name: Text): string | null {
  if (!isOutgoingEventType(eventType)) return null;
  const need = roundQuantity(absQuantity(quantity));
  const have = roundQuantity(onHand);
  if (need === 0 || have >= need) return null;
  return tx(
    'Нельзя уйти в минус: «{name}» — на складе {have}, пытаетесь списать {need}. Уменьшите количество или оформите приход.',
    { name: name?.trim() || tx('позиция'), have: formatQuantity(have), need: formatQuantity(need) },
  );
}

/** A movement's quantity as it is shown. A transfer leaves as much in stock as there was, and bears no sign. */
export const movedQuantityText = (type: string, quantity: unknown, unit: string): string =>
  type === 'transferred'
    ? `${formatQuantity(absQuantity(quantity))} ${unit}`
    : formatQuantityChange(signedQuantity(type, quantity), unit);
