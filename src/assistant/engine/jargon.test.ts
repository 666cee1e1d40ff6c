/*
 * Checks the dictionary of local words: teaching a word, forgetting one or all of them, and
 * showing what is stored. Both parsers answer null for text that is not such a request, so near
 * misses matter as much as hits.
 */
import { expect, test } from 'vitest';
import { describeJargon, isShowJargonRequest, parseForgetJargon, parseJargonTeaching } from './jargon.ts';

// «Это» alone proves nothing: «синие это АКБ» teaches, «Передай это мастеру» and «цемент это
// дорого» do not. An amount after the sign is no meaning either, as in «сахар = 20».
test.each([
  ['синие это АКБ', { slang: 'синие', canonical: 'АКБ' }],
  ['Запомни: «птички» = Дроны большие.', { slang: 'птички', canonical: 'Дроны большие' }],
  ['синие=АКБ', { slang: 'синие', canonical: 'АКБ' }],
  ['пассатижи это плоскогубцы', { slang: 'пассатижи', canonical: 'плоскогубцы' }],
  ['Передай это мастеру', null],
  ['Отнеси это домой', null],
  ['Откуда этот товар', null],
  ['Закажи это завтра', null],
  ['цемент это дорого', null],
  ['сахар = 20', null],
  ['цемент — 5', null],
  ['цемент — 5 мешков', null],
  ['болгарка — это УШМ', { slang: 'болгарка', canonical: 'УШМ' }],
  ['Почему это сломалось', null],
  ['какие это АКБ', null],
  ['синие это', null],
])('«%s» teaches %j', (text, lesson) => expect(parseJargonTeaching(text)).toEqual(lesson));

// The word for the dictionary clears everything even in quotes, while a phrase of two other words
// is left alone.
test.each([
  ['забудь жаргон', { all: true }],
  ['сотри весь жаргон', { all: true }],
  ['забудь «жаргон»', { all: true }],
  ['забудь синие.', { slang: 'синие' }],
  ['забудь синие полки', null],
])('«%s» forgets %j', (text, what) => expect(parseForgetJargon(text)).toEqual(what));

test('the dictionary is shown on request, a few words at a time', () => {
  expect(['покажи наш жаргон', 'жаргон?', 'что ты помнишь.'].every(isShowJargonRequest)).toBe(true);
  expect(isShowJargonRequest('покажи жаргоны')).toBe(false);
  // Seven words against five shown leave «Ещё 2». Keys such as «а1» are not integers, so they keep
  // the order in which they were added.
  const words = Object.fromEntries(['а1', 'а2', 'а3', 'а4', 'а5', 'а6', 'а7'].map((word) => [word, 'АКБ']));
  expect(describeJargon(words)).toMatch(/^Помню: «а1» = «АКБ»; .*«а5» = «АКБ»\. Ещё 2\.$/);
  expect(describeJargon({})).toBe('Жаргона нет. Если слово = полка, скажи «синие это АКБ».');
});
