/*
 * Checks how a searched word grows into its variants and which words of a request are dropped.
 */
import { expect, test } from 'vitest';
import { expandSearchTerm, isReportStopWord, jargonSynonyms } from './searchTerms.ts';

/**
 * `constructor` is a real entry here, while `toString` and `hasOwnProperty` are merely inherited
 * by the object and must find nothing.
 */
const JARGON = { синие: 'АКБ', constructor: 'Конструктор' };

test.each([
  ['винты', {}, ['винты', 'винт']],
  ['акб', JARGON, ['акб', 'батар', 'аккумулятор', 'синие']],
  ['синие', JARGON, ['акб', 'батар', 'аккумулятор', 'синие']],
  ['toString', JARGON, ['tostring']],
  ['', JARGON, []],
])('%s is searched as its variants', (term, jargon, variants) => {
  expect(expandSearchTerm(term, jargon)).toEqual(variants);
});

test('slang leads both ways, and only through its own words', () => {
  expect(jargonSynonyms('акб', JARGON)).toEqual(['синие', 'акб']);
  expect(jargonSynonyms('hasOwnProperty', JARGON)).toEqual([]);
});

// «остатки» is caught by its beginning, «и» by its length.
test('words that narrow nothing', () => {
  expect(['отчёт', 'остатки', 'и', 'Наших'].every(isReportStopWord)).toBe(true);
  expect(['винтам', 'наушники', 'болт'].some(isReportStopWord)).toBe(false);
});
