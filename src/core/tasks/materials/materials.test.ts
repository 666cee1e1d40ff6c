/*
 * Checks the parts of task materials that need no stock or network: words are read into quantity,
 * item and movement, planned lines are matched with stock items, and the mark in a movement's note
 * survives editing. The parser tables pair a Russian phrase with its exact result, while the plan
 * table overrides one complete line and compares only the fields it names.
 */
import { describe, expect, test } from 'vitest';
import { planCompletionStockWrites } from './completionPlan.ts';
import { parsePrepareList, parseResourceLine } from './parseLines.ts';
import type { ResourceLine } from './resourceLine.ts';
import { keepTaskNoteVudo, stripTaskNoteVudo, taskAssetNoteVudo, taskIdFromNoteVudo } from './taskNote.ts';

const TASK = '11111111-1111-4111-8111-111111111111';
const CABLE = { id: '22222222-2222-4222-8222-222222222222', name: 'Кабель ВВГ' };

describe('one line of materials', () => {
  test.each([
    ['перевези 5 досок на склад', 5, 'досок', 'transferred'],
    ['подготовь 10 гвоздей', 10, 'гвоздей', 'issued'],
    ['2 × Кабель · Выдача', 2, 'Кабель', 'issued'],
    ['подготовь 5 досок на перемещение', 5, 'досок', 'transferred'],
    ['подготовь 5 штук досок на выдачу', 5, 'досок', 'issued'],
    ['подготовь 1 000 шт саморезов на списание', 1000, 'саморезов', 'written_off'],
    ['Завтра 2,5 «Клей ПВА» на приход', 2.5, 'Клей ПВА', 'received'],
  ])('%s', (text, qty, assetName, op) => expect(parseResourceLine(text)).toEqual({ qty, assetName, op }));

  test.each(['позвонить в 5 утра', 'подготовь отчёт', ''])('none in «%s»', (text) =>
    expect(parseResourceLine(text)).toBeNull(),
  );
});

// In the second phrase «скотч» has no number and is dropped, the text before the first digit
// becomes the heading, and the comma in «2,5 мм» does not split the name.
test.each([
  [
    'подготовь 2,5 кг гвоздей и 3 доски на списание',
    '',
    [
      [2.5, 'кг гвоздей', 'written_off'],
      [3, 'доски', 'written_off'],
    ],
  ],
  [
    'Подготовить для Лесной 2 щётки, 10 труб 2,5 мм, скотч',
    'для Лесной',
    [
      [2, 'щётки', 'issued'],
      [10, 'труб 2,5 мм', 'issued'],
    ],
  ],
])('%s', (text, heading, lines) => {
  const expected = lines.map(([qty, assetName, op]) => ({ qty, assetName, op }));
  expect(parsePrepareList(text)).toEqual({ heading, lines: expected });
});

// The full line has no item id, so «кабель ввг» is found by name and comes back as the card spells
// it, yet the question quotes the line's own lower-case wording.
test.each<[string, Partial<ResourceLine>, object]>([
  ['is found by its name', {}, { assetId: CABLE.id, assetName: 'Кабель ВВГ', qty: 3, question: null }],
  ['that is unknown stays without an item', { assetName: 'Труба' }, { assetId: null, assetName: 'Труба' }],
  ['asks for a missing place', { target: '' }, { question: 'Куда или кому выдать «кабель ввг»?' }],
])('a material of a completed task %s', (_, line, expected) => {
  const full = {
    qty: 3,
    assetName: 'кабель ввг',
    assetId: null,
    op: 'issued',
    source: 'Склад',
    target: 'Бригада',
  } as const;
  expect(planCompletionStockWrites([{ ...full, reason: '', ...line }], [CABLE])).toMatchObject([expected]);
});

test('a movement stays with its task when its note is edited', () => {
  // Mark and text sit on separate lines; stripping cuts the mark and trims the line break left
  // after it.
  const note = `${taskAssetNoteVudo(TASK, CABLE.id)}\nсрочно`;
  expect(stripTaskNoteVudo(note)).toBe('срочно');
  expect(taskIdFromNoteVudo(keepTaskNoteVudo(note, 'не срочно'))).toBe(TASK);
  expect(stripTaskNoteVudo(keepTaskNoteVudo(note, 'не срочно'))).toBe('не срочно');
});
