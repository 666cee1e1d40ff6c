import { getLanguage } from '../i18n/language.ts';
import { tx } from '../i18n/translate.ts';

/** The Russian word form for a count: 1 позиция, 3 позиции, 5 позиций. */
export function pluralRu(count: number, one: string, few: string, many: string): string {
  const tens = Math.abs(count) % 100;
  const units = tens % 10;
  if (units === 1 && tens !== 11) return one;
  if (units >= 2 && units <= 4 && (tens < 10 || tens >= 20)) return few;
  return many;
}

/** The word form for a count in the user's language. */
export function pluralForm(count: number, one: string, few: string, many: string): string {
  if (getLanguage() === 'en') return tx(count === 1 ? one : many);
  return pluralRu(count, one, few, many);
}
