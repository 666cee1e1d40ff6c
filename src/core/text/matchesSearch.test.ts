/*
 * Row search needs every word, in whichever field; a blank query finds any row.
 */
import { expect, test } from 'vitest';
import { matchesSearch } from './matchesSearch.ts';

test.each([
  ['ёлка зел', ['Елка', null, 'зелёная'], true],
  ['ёлка зел', ['Елка'], false],
  ['  ', [], true],
  ['x', [undefined, ''], false],
])('«%s» in %j', (query, fields, found) => expect(matchesSearch(query, ...fields)).toBe(found));
