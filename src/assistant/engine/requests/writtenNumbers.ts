import type { SheetField } from '../../../core/files/text/sheetTable.ts';
import { roundQuantity } from '../../../core/text/formatQuantity.ts';
import { isWholeUnit } from '../../../core/text/unitWords.ts';

/** «1 200,5 кг»: a number with what is written behind it. */
export interface WrittenNumber {
  digits: string;
  unit: string;
  isPlain: boolean;
}

type Sign = ',' | '.';

const NUMBER = /^(\d[\d.,]*)\s*([^\d\s.,;:–-][^\d]*[23]?)?$/;
/** «2,5», «1.234.567», «1,200.50», but no date. */
const DIGITS = /^\d+(?:[.,]\d+)?$|^\d{1,3}([.,])\d{3}(?:\1\d{3})*(?:(?!\1)[.,]\d+)?$/;

/** Null for anything but one number and its unit. */
export function writtenNumber({ text, isPlain }: SheetField): WrittenNumber | null {
  const [, digits, unit = ''] = text.replace(/[ \u00a0\u202f](?=\d{3}(?!\d))/g, '').match(NUMBER) ?? [];
  if (!digits || !DIGITS.test(digits)) return null;
  return { digits, unit: unit.trim(), isPlain };
}

const other = (sign: Sign): Sign => (sign === ',' ? '.' : ',');
const signsOf = (digits: string): Sign[] => (digits.match(/[.,]/g) ?? []) as Sign[];

/** The sign that must stand before the fraction, as «2,5», «0,750» and «1,200.50» show; «1,200» shows nothing. */
function provenSign({ digits }: WrittenNumber): Sign | null {
  const signs = signsOf(digits);
  const [first] = signs;
  const last = signs.at(-1);
  if (!first || !last) return null;
  if (first !== last) return last;
  if (signs.length > 1) return other(first);
  return /^[1-9]\d{0,2}[.,]\d{3}$/.test(digits) ? null : first;
}

/** Nobody has 1.2 pieces; «12,000 шт» may still be twelve of them. */
function provenByPieces({ digits }: WrittenNumber): Sign | null {
  const [sign] = signsOf(digits);
  return sign && !digits.endsWith('000') ? other(sign) : null;
}

/**
 * The values of one column. What a single cell leaves open is decided by the others, and among pieces by their being
 * whole. Where these say nothing, or contradict each other, the value is null.
 */
export function valuesOf(column: readonly { number: WrittenNumber; unit: string }[]): (number | null)[] {
  const written = column.filter(({ number }) => !number.isPlain);
  const pieces = written.filter(({ unit }) => isWholeUnit(unit));
  const proven = new Set(written.map(({ number }) => provenSign(number)).filter(Boolean));
  const provenOfPieces = new Set(pieces.map(({ number }) => provenByPieces(number)).filter(Boolean));
  return column.map(({ number, unit }) => {
    const isWhole = !number.isPlain && isWholeUnit(unit);
    const signs = proven.size === 0 && isWhole ? provenOfPieces : proven;
    const sign = number.isPlain ? '.' : (provenSign(number) ?? (signs.size === 1 ? [...signs][0] : null));
    if (!sign) return signsOf(number.digits).length > 0 ? null : Number(number.digits);
    const value = roundQuantity(Number(number.digits.replaceAll(other(sign), '').replace(sign, '.')));
    return isWhole && !provenSign(number) && !Number.isInteger(value) ? null : value;
  });
}
