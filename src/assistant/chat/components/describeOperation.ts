/*
 * Works out what the card of a stock or money movement shows. The card's text is always parsed,
 * and the stored row takes precedence where it is known. The item is then looked up among the
 * current assets, which decides the book, the unit and the balance. Stock amounts stay in their
 * own unit, while stored money is converted from roubles to the currency of the workspace's book.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { convertCurrency, getBookCurrency } from '../../../core/money/bookCurrency.ts';
import { isMoneyUnit, moneyUnitFor } from '../../../core/money/currencies.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import { isDebt, isMoneyAccount } from '../../../core/money/ledger.ts';
import { operationCardNote, parseOperationCard } from '../../../core/records/cardText.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { stripTaskNoteVudo } from '../../../core/tasks/materials/taskNote.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { normalizeNameKey } from '../../../core/text/normalizeText.ts';
import { deletedItemOf } from '../../../core/warehouse/deletedItem.ts';
import {
  formatQuantityChange,
  INVENTORY_EVENT_LABELS,
  isIncomingEventType,
  isOutgoingEventType,
  movedQuantityText,
  normalizeUnit,
} from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';

/**
 * The part of an event that a parsed card text can supply too, so that either source fits the same
 * code.
 */
type Movement = Pick<
  InventoryEvent,
  | 'asset_id'
  | 'asset_name'
  | 'deleted_item'
  | 'event_type'
  | 'quantity_change'
  | 'source_location'
  | 'target_location'
  | 'note'
>;

type OperationBook = 'stock' | 'cash' | 'debt';

export interface OperationView {
  item: string;
  type: string;
  book: OperationBook;
  amount: string;
  route: string;
  note: string;
  /** Empty when no record was found. */
  balance: string;
  /** The minimum, when the stock is at or below it. */
  lowMark: string;
}

/** What a movement's card shows: its row when that is known, else its text, and the item's balance by now. */
export function describeOperation(
  text: string,
  row: (Movement & { workspace_id: string }) | null | undefined,
  assets: readonly Asset[],
): OperationView {
  // Needed even when the row is known, as the row's type here has no unit and the text may give
  // one.
  const written = movementOfText(text);
  const movement = row ?? written;
  const item = movement.asset_name ?? '';
  const record = findRecord(movement, assets);
  // What the row keeps of a deleted item goes before the current record, and the spoken unit
  // decides only when neither exists.
  const book = bookOf((row && deletedItemOf(row)) ?? record, written.unit);
  const unit = record?.unit || written.unit || 'шт';
  const sign = isOutgoingEventType(movement.event_type) ? -1 : 1;
  // The sign comes from the type alone: an outgoing movement of 5 or of -5 gives -5 either way.
  const quantity = sign * Math.abs(movement.quantity_change);
  // Money is stored in roubles; the text has it as it was spoken.
  const currency = getBookCurrency(row?.workspace_id);
  const inBooks = (roubles: number) => convertCurrency(roubles, 'RUB', currency);
  const isMoney = book !== 'stock';
  // Money has no minimum, so `lowMark` stays empty for it.
  const minimum = isMoney ? null : record?.min_quantity;
  // Money is converted and rounded to hundredths only with a row; without one the amount is still
  // as spoken and keeps its own unit. A stock of 3 with a minimum of 5 gives the low mark "5", and
  // a minimum of zero or null gives none.
  return {
    item,
    type: movement.event_type,
    book,
    amount:
      isMoney && row
        ? formatQuantityChange(Math.round(inBooks(quantity) * 100) / 100, moneyUnitFor(currency))
        : movedQuantityText(
            movement.event_type,
            movement.quantity_change,
            isMoney ? written.unit || unit : normalizeUnit(unit, quantity),
          ),
    route: routeOf(movement, isMoney),
    note: stripTaskNoteVudo(movement.note),
    balance: !record
      ? ''
      : isMoney
        ? formatMoney(inBooks(record.quantity), currency)
        : `${formatQuantity(record.quantity)} ${normalizeUnit(unit, record.quantity)}`,
    lowMark: record && minimum && record.quantity <= minimum ? formatQuantity(minimum) : '',
  };
}

function movementOfText(text: string): Movement & { unit: string } {
  const { typeLabel = '', qtyLine = '', route = '' } = parseOperationCard(text) ?? {};
  // For «5,5 кг · Лак» the amount is «5,5 кг» and the item «Лак». A name that contains the
  // separator itself is joined again below.
  const [amount, ...item] = qtyLine.split(' · ');
  // Takes the digits without a sign, then the word after them as the unit: "5,5" and «кг». Without
  // a number the quantity is 0.
  const [, quantity = '0', unit = ''] = amount.match(/(\d+(?:[.,]\d+)?)\s*(\S*)/) ?? [];
  // Finds the type by its label, and takes an unknown label for 'issued'.
  const event_type = Object.entries(INVENTORY_EVENT_LABELS).find(([, label]) => label === typeLabel)?.[0] ?? 'issued';
  const places = route.split('→').map((place) => place.trim());
  // The text has only the places that are known: of an arrival, where it lies now.
  if (places.length === 1 && isIncomingEventType(event_type)) places.unshift('');
  const [source_location, target_location = ''] = places;
  // With a null id, `findRecord` has to go by the name. The decimal comma becomes a point because
  // `Number` can't read "5,5".
  return {
    asset_id: null,
    asset_name: (item.join(' · ') || amount).trim(),
    event_type,
    quantity_change: Number(quantity.replace(',', '.')),
    unit,
    source_location,
    target_location,
    note: operationCardNote(text),
  };
}

/** Every card of a thread looks for its item again whenever one of thousands changes. */
const recordsById = onceForEach((assets: readonly Asset[]) => new Map(assets.map((record) => [record.id, record])));
/**
 * Kept per asset, so a search by name doesn't normalise thousands of names again for each card.
 */
const nameKeyOf = onceForEach(({ name }: Asset) => normalizeNameKey(name));

/**
 * An id is final: if no asset has it, the name isn't tried. A name counts only when exactly one
 * asset bears it, so two items called «Лак» give no record and no balance instead of a wrong one.
 */
function findRecord({ asset_id, asset_name }: Movement, assets: readonly Asset[]): Asset | undefined {
  if (asset_id) return recordsById(assets).get(asset_id);
  const key = normalizeNameKey(asset_name);
  const named = assets.filter((record) => nameKeyOf(record) === key);
  return named.length === 1 ? named[0] : undefined;
}

/** The card of an operation whose row can't be read says only the unit. */
function bookOf(item: Pick<Asset, 'kind'> | undefined, unit: string): OperationBook {
  // Debt is tested first, so an item that passes both checks is put down as a debt.
  if (item) return isDebt(item) ? 'debt' : isMoneyAccount(item) ? 'cash' : 'stock';
  return isMoneyUnit(unit) ? 'cash' : 'stock';
}

/**
 * A write-off shows only where it was taken from. Other movements show both places if they differ;
 * with fewer, money shows nothing, while stock shows the target or, failing that, the source.
 */
function routeOf({ event_type, source_location: source, target_location: target }: Movement, isMoney: boolean): string {
  if (event_type === 'written_off') return source || (isMoney ? '' : tx('Склад'));
  if (source && target && source !== target) return `${source} → ${target}`;
  if (isMoney) return '';
  if (target) return `→ ${target}`;
  return source && tx('из {place}', { place: source });
}
