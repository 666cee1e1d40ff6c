import { formatQuantity } from '../text/formatQuantity.ts';
import { normalizeUnit } from '../warehouse/stockVocabulary.ts';

/** «−1000.5 м · Кабель» as the reader writes it: cards travel with plain numbers and Russian units. */
export function readableQtyLine(qtyLine: string): string {
  return qtyLine.replace(
    /^([−+]?)(\d+(?:\.\d+)?) ([^·]+?)(?= ·|$)/,
    (_, sign: string, quantity: string, unit: string) =>
      `${sign}${formatQuantity(quantity)} ${normalizeUnit(unit, Number(quantity))}`,
  );
}
