import { anyUnitOfWord } from '../../../src/assistant/engine/parser/stock/units.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';

/** A number in a text, as it is written there. */
export interface Value {
  number: string;
  /** The word behind it with its space: «мл», but also «до» in «с 6 до 14 лет». */
  unit: string;
  written: string;
  at: number;
  /** The word that it belongs to: «раф» of both numbers in «Раф 350 мл — 290 руб.» */
  behind: string;
}

/** «R16» is a name, and «50х150», «8-900-11» and «215/75» one value each. */
const VALUE = /(?<![\p{L}\d])(\d[\d\u00a0]*(?: \d{3}(?!\d))*(?:[.,:/–хx×-]\d+)*)(\s?(?:₽|%|\p{L}{1,12}))?/gu;

const KINDS: readonly [kind: string, units: RegExp][] = [
  ['money', /^(?:₽|р$|руб)/i],
  ['share', /^(?:%|процент)/i],
  ['time', /^(?:год|лет|месяц|недел|дн|день|час|мин|сек|сут)/i],
  ['count', /^раз/i],
];

export const LINKS = new Set(
  'и а в во с со к ко у о об на до за по из от для или то же про при без под над'.split(' '),
);

/** What is counted in this unit: money is no amount of milk. */
function kindOf(unit: string): string | null {
  const word = unit.trim();
  return KINDS.find(([, units]) => units.test(word))?.[0] ?? (anyUnitOfWord(word) && 'amount');
}

const isUnit = (word: string): boolean => kindOf(word) !== null;

/** The text with its numbers and their units in another form. */
export const replaceValues = (text: string, write: (word: string) => string): string =>
  text.replace(VALUE, (_found, _number, unit = '') => write(isUnit(unit) ? '' : unit));

export function valuesOf(text: string): Value[] {
  let behind = '';
  let end = 0;
  return [...text.matchAll(VALUE)].map(({ 0: written, 1: number, 2: unit = '', index }) => {
    behind = lastWord(text.slice(end, index)) || behind;
    end = index + written.length - (isUnit(unit) ? 0 : unit.length);
    return { number: number.replace(/\s/g, ''), unit, written, at: index, behind };
  });
}

const lastWord = (text: string): string => nameStems(text).split(' ').at(-1) ?? '';

const isAlike = (one: Value, other: Value): boolean =>
  one.unit !== '' && (isUnit(one.unit) ? isUnit(other.unit) : nameStems(one.unit) === nameStems(other.unit));

const isOtherKind = (old: Value, fresh: Value): boolean => {
  const [own, kind] = [old, fresh].map(({ number, unit }) => (number.includes(':') ? 'hour' : kindOf(unit)));
  // «2 капли» are no 100 ml.
  const isThing = kind === null && fresh.unit.length > 2 && !LINKS.has(fresh.unit.trim());
  return own !== null && (isThing || (kind !== null && kind !== own));
};

/** The old value that a new one takes the place of; none where neither the words nor the units tell which. */
export function valueMeant<Old extends Value>(fresh: Value, olds: readonly Old[], said: string): Old | undefined {
  const spoken = valuesOf(numeralsToDigits(said));
  const asSaid = spoken.find(({ number, unit }) => number === fresh.number && isUnit(unit));
  const value = isUnit(fresh.unit) ? fresh : { ...fresh, unit: asSaid?.unit ?? fresh.unit };
  const signs: ((old: Old) => boolean)[] = [
    (old) => spoken.some(({ number }) => number === old.number),
    (old) => old.behind === value.behind,
    // Only prices are told without their unit.
    (old) => (value.unit ? nameStems(old.unit) === nameStems(value.unit) : kindOf(old.unit) === 'money'),
  ];
  const fitting = olds.filter((old) => !isOtherKind(old, value));
  const [old, ...others] = signs.reduce((left, isMeant) => {
    const meant = left.filter(isMeant);
    return meant.length > 0 ? meant : left;
  }, fitting);
  return others.length === 0 ? old : undefined;
}

/** «1 пакет» becomes «2 пакета», and «2000 ₽» with «3000» stays in roubles. */
export function withValue(text: string, old: Value, fresh: Value): string {
  const number = fresh.written.slice(0, fresh.written.length - fresh.unit.length);
  const unit = isAlike(old, fresh) || !old.unit ? fresh.unit : old.unit;
  return text.slice(0, old.at) + number + unit + text.slice(old.at + old.written.length);
}
