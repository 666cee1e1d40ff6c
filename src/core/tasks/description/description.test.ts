/*
 * Checks that visible text and hidden markers of a task description survive each other's writes,
 * that odd stored materials are read without an exception, and that object and client are found in
 * Russian requests. Several values contain "-->", which would end a marker early if it were stored
 * as it is. The last test bounds the running time of the marker search.
 */
import { describe, expect, test } from 'vitest';
import { replaceVisibleDescription, stripTaskMarkers } from './markers.ts';
import {
  readResourceFailure,
  readTaskResourceLines,
  writeResourceFailure,
  writeTaskResourceLines,
} from './resourceLines.ts';
import { extractTaskContext, readTaskContext, writeTaskContext } from './taskContext.ts';

const line = (assetName: string, more = {}) => ({
  qty: 2,
  assetName,
  assetId: null,
  op: 'issued' as const,
  source: 'Склад',
  target: 'Бригада',
  reason: '',
  ...more,
});

test('a description keeps everything that is written into it, in any order of writing', () => {
  const lines = [line('Кабель --> «ВВГ»', { reason: 'обрыв --> замена' }), line('Гвозди', { qty: 1.5 })];
  const context = { object: 'Ленина 5 --> подъезд', client: 'Иванов' };
  let description = writeResourceFailure('Поменять проводку\n', 'не хватило --> кабеля');
  description = writeTaskResourceLines(description, lines);
  description = writeTaskContext(description, context);
  description = writeTaskResourceLines(description, lines);

  // Materials and context come back unchanged because their ">" is stored encoded. The failure
  // note loses its "-->" on writing, and the double space left behind is collapsed.
  expect(stripTaskMarkers(description)).toBe('Поменять проводку\n');
  expect(readTaskResourceLines('', description)).toEqual(lines);
  expect(readTaskContext(description)).toEqual(context);
  expect(readResourceFailure(description)).toBe('не хватило кабеля');
  // Each write rebuilds the markers as materials, context, failure, so repeating it changes
  // nothing.
  expect(writeTaskResourceLines(description, lines)).toBe(description);

  // The marker inside the new text has to be stripped: materials are read from the first marker,
  // and this one would come before the kept one.
  const edited = replaceVisibleDescription(description, 'Новый текст<!--zv:{}-->');
  expect(stripTaskMarkers(edited)).toBe('Новый текст');
  expect(readTaskResourceLines('', edited)).toEqual(lines);
  expect(readTaskResourceLines('', writeTaskResourceLines(edited, []))).toEqual([]);
  expect(readTaskContext(writeTaskContext(edited, {}))).toEqual({ object: '', client: '' });
});

// An unknown operation falls back to "issued", the text "3" becomes a number, and a quantity of 0
// drops the line.
test.each([
  ['<!--zv:[{"op":"x","qty":"3","n":" Болт "}]-->', [{ qty: 3, assetName: 'Болт', op: 'issued' }]],
  ['<!--zv:{"op":"issued","qty":0,"n":"Болт"}-->', []],
  ['<!--zv:не json-->', []],
  ['<!--zv-fail:причина-->', []],
])('stored materials %s', (description, lines) => expect(readTaskResourceLines('', description)).toMatchObject(lines));

describe('object and client of a request', () => {
  test.each([
    ['Доставить на объект Ленина 5, клиент Иванов', 'Ленина 5', 'Иванов'],
    ['Клиент: ООО «Ромашка», срок завтра', '', 'ООО «Ромашка»'],
    ['по адресу «Мира 3, кв. 2» завтра', 'Мира 3, кв. 2', ''],
    ['объект Лесная создай задачу', 'Лесная', ''],
    ['на объекте Лесная для клиента Иванов', 'Лесная', 'Иванов'],
    ['позвонить клиентам', '', ''],
    ['Позвони клиенту по поводу оплаты', '', ''],
    ['Отвезти на объект в Химках', 'в Химках', ''],
    ['Встретить клиента завтра в 10:30', '', ''],
    ['Встретить клиента, взять ключи', '', ''],
  ])('%s', (text, object, client) => expect(extractTaskContext(text)).toEqual({ object, client }));
});

test('a description full of openings that nothing closes costs no more than another text', () => {
  // The single "-->" closes the first opening, so the first half is one marker. In the second half
  // the search must stop at the first failure, or each of 200,000 openings would scan up to 1.4
  // million characters.
  const openings = `${'<!--zv:'.repeat(200_000)}-->${'<!--zv:'.repeat(200_000)}`;
  const began = performance.now();
  expect(stripTaskMarkers(openings)).toBe('<!--zv:'.repeat(200_000));
  expect(performance.now() - began).toBeLessThan(2000);
});
