/*
 * Pins how `normalizeUnit` words a unit: as written in Russian, translated in English, and in the
 * form that a number before it asks for.
 */
import { expect, test } from 'vitest';
import { loadEnglishTexts } from '../i18n/englishTexts.ts';
import { setLanguage } from '../i18n/language.ts';
import { normalizeUnit } from './stockVocabulary.ts';

// «меш.» is looked up without its dot; «жмени» has no translation and stays as it is.
test.each([
  ['пар', 'pairs'],
  ['Пара', 'pairs'],
  ['бутылок', 'bottles'],
  ['вёдер', 'buckets'],
  ['коробки', 'boxes'],
  ['меш.', 'bags'],
  ['л', 'l'],
  ['жмени', 'жмени'],
])('«%s» stands as it was written, and in English as %s', async (unit, english) => {
  setLanguage('ru');
  expect(normalizeUnit(unit)).toBe(unit);
  await loadEnglishTexts();
  setLanguage('en');
  expect(normalizeUnit(unit)).toBe(english);
});

// The last digits decide: 21 takes the form of 1, but 11 that of many. An abbreviation doesn't
// bend.
test.each([
  ['ящик', 6, 'ящиков'],
  ['мешок', 2, 'мешка'],
  ['пачка', 21, 'пачка'],
  ['банка', 5, 'банок'],
  ['бухта', 3, 'бухты'],
  ['вёдра', 11, 'вёдер'],
  ['рулон', 2.5, 'рулона'],
  ['упак.', 6, 'упак.'],
])('«%s» behind %d is «%s»', (unit, quantity, shown) => {
  setLanguage('ru');
  expect(normalizeUnit(unit, quantity)).toBe(shown);
});

// 21 is singular in Russian but plural in English.
test.each([
  ['мешок', 1, 'bag'],
  ['коробка', 1, 'box'],
  ['ящик', 1, 'crate'],
  ['упак', 1, 'pack'],
  ['шт', 1, 'pcs'],
  ['мешок', 21, 'bags'],
])('in English «%s» behind %d is "%s"', async (unit, quantity, shown) => {
  await loadEnglishTexts();
  setLanguage('en');
  expect(normalizeUnit(unit, quantity)).toBe(shown);
});
