import { isShallowText } from '../../supabase/functions/_shared/jsonBounds.ts';
import type { Filter } from './filter.ts';
import { tooIntricate } from './refusal.ts';

const MOST_CONDITIONS = 100;
/** Each of them unpacks the whole value anew. */
const MOST_JSON_CONDITIONS = 5;
/** What follows a wildcard is tried at every letter of a text, so its length multiplies the time of the search. */
const MOST_SEARCHED_LETTERS = 200;
/** Comparisons of letters that one text may cost: a tenth of a second on the embedded database. */
const MOST_STEPS = 50_000_000;
/** Unpacking a text and lowering its case cost as much as this many letters of a pattern. */
const STEPS_TO_READ = 25;

/** The embedded database serves nobody else during a statement, and can't break one off. */
export function boundFilters(filters: Filter[]): Filter[] {
  const conditions = filters.flatMap(conditionsOf);
  if (conditions.length > MOST_CONDITIONS) throw tooIntricate(`${MOST_CONDITIONS} conditions`);
  if (conditions.filter(looksIntoJson).length > MOST_JSON_CONDITIONS)
    throw tooIntricate(`${MOST_JSON_CONDITIONS} conditions on JSON values`);
  if (!conditions.flatMap(valuesOf).every(isShallowText)) throw tooIntricate('500 values within each other');
  const letters = conditions.reduce((sum, condition) => sum + searchedLetters(condition), 0);
  if (letters > MOST_SEARCHED_LETTERS) throw tooIntricate(`${MOST_SEARCHED_LETTERS} letters after wildcards`);
  return filters;
}

/** In bytes. Undefined for a condition that only compares the beginning of a text. */
export function longestSearchedText(filter: Filter): number | undefined {
  const letters = searchedLetters(filter);
  const readsAll = letters > 0 || (filter.kind === 'compare' && filter.operator === 'ilike');
  return readsAll ? Math.floor(MOST_STEPS / (letters + STEPS_TO_READ)) : undefined;
}

function conditionsOf(filter: Filter): Filter[] {
  return 'parts' in filter ? filter.parts.flatMap(conditionsOf) : [filter];
}

function valuesOf(filter: Filter): string[] {
  if (filter.kind === 'in') return filter.values;
  return filter.kind === 'compare' ? [filter.value] : [];
}

function looksIntoJson(filter: Filter): boolean {
  return 'column' in filter && filter.column.includes('->');
}

function searchedLetters(filter: Filter): number {
  if (filter.kind !== 'compare' || !filter.operator.endsWith('like')) return 0;
  const wildcard = filter.value.search(/[%*]/);
  return wildcard < 0 ? 0 : filter.value.length - wildcard - 1;
}
