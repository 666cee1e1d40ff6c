import type { Filter } from './filter.ts';
import { tooIntricate } from './refusal.ts';

const MOST_CONDITIONS = 100;
/** What follows a wildcard is tried at every letter of a text, so its length multiplies the time of the search. */
const MOST_SEARCHED_LETTERS = 200;

/** The embedded database serves nobody else during a statement, and can't break one off. */
export function boundFilters(filters: Filter[]): Filter[] {
  const conditions = filters.flatMap(conditionsOf);
  if (conditions.length > MOST_CONDITIONS) throw tooIntricate(`${MOST_CONDITIONS} conditions`);
  const letters = conditions.reduce((sum, condition) => sum + searchedLetters(condition), 0);
  if (letters > MOST_SEARCHED_LETTERS) throw tooIntricate(`${MOST_SEARCHED_LETTERS} letters after wildcards`);
  return filters;
}

function conditionsOf(filter: Filter): Filter[] {
  return 'parts' in filter ? filter.parts.flatMap(conditionsOf) : [filter];
}

function searchedLetters(filter: Filter): number {
  if (filter.kind !== 'compare' || !filter.operator.endsWith('like')) return 0;
  const wildcard = filter.value.search(/[%*]/);
  return wildcard < 0 ? 0 : filter.value.length - wildcard - 1;
}
