/*
 * Fixes the border between JSON that is mended and JSON that is given up: other quotes, Python
 * words, comments and missing closing braces are repaired, but text that ends within a string or
 * after a bare number gives null.
 */
import { expect, test } from 'vitest';
import { parseLooseJson } from './looseJson.ts';

test.each([
  [`{'title': 'Купить "соль"', 'done': True, 'due': None,}`, { title: 'Купить "соль"', done: true, due: null }],
  ['{"title": "Ключ \\"на 13\\"", "items": [{"text": "Найти"', { title: 'Ключ "на 13"', items: [{ text: 'Найти' }] }],
  ['{title: "Соль", // на зиму\n quantity: 5}', { title: 'Соль', quantity: 5 }],
  [`{'name': 'Кран 1/2"', 'quantity': 3}`, { name: 'Кран 1/2"', quantity: 3 }],
  // Broken off: 6 may have been 60, and «Купить с» a longer title.
  ['{"quantity_change": 6', null],
  ['{"title": "Купить с', null],
  ['{"id": "т1", "title": "', null],
  ['Купить соль', null],
])('%s', (written, value) => expect(parseLooseJson(written)).toEqual(value));
