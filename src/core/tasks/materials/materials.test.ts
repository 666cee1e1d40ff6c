import { describe, expect, test } from 'vitest';
import { planCompletionStockWrites } from './completionPlan.ts';
import { parsePrepareList, parseResourceLine } from './parseLines.ts';
import type { ResourceLine } from './resourceLine.ts';
import { keepTaskNoteVudo, stripTaskNoteVudo, taskAssetNoteVudo, taskIdFromNoteVudo } from './taskNote.ts';

const TASK = '11111111-1111-4111-8111-111111111111';
const CABLE = { id: '22222222-2222-4222-8222-222222222222', name: 'Кабель ВВГ', quantity: 5 };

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

describe('stock writes of a completed task', () => {
  const plan = (lines: Partial<ResourceLine>[], existingNotes: string[] = []) =>
    planCompletionStockWrites({
      taskId: TASK,
      existingNotes,
      assets: [CABLE],
      lines: lines.map((line) => ({
        qty: 3,
        assetName: 'кабель ввг',
        assetId: null,
        op: 'issued',
        source: 'Склад',
        target: 'Бригада',
        reason: '',
        ...line,
      })),
    });
  const mark = taskAssetNoteVudo(TASK, CABLE.id);

  test('each line becomes a movement of its item', () =>
    expect(plan([{}])).toMatchObject({
      skip: false,
      writes: [{ assetId: CABLE.id, assetName: 'Кабель ВВГ', qty: 3 }],
    }));
  test('decimal lines may use up the stock exactly', () => {
    const assets = [{ ...CABLE, quantity: 0.3 }];
    const line = {
      assetName: CABLE.name,
      assetId: CABLE.id,
      op: 'issued',
      source: 'А',
      target: 'Б',
      reason: '',
    } as const;
    const lines = [0.1, 0.2].map((qty) => ({ ...line, qty }));
    expect(planCompletionStockWrites({ taskId: TASK, existingNotes: [], assets, lines })).toMatchObject({ ok: true });
  });
  test('two lines can’t take more than there is', () => expect(plan([{}, {}])).toMatchObject({ ok: false }));
  test('a second line of the same item is not taken for written', () =>
    expect(plan([{}, { qty: 2 }], [`${mark}\nПо задаче`])).toMatchObject({ writes: [{ qty: 2 }] }));
  test('nothing is written twice', () => expect(plan([{}], [mark])).toEqual({ ok: true, skip: true }));
  test('a missing place is asked for', () =>
    expect(plan([{ target: '' }])).toEqual({ ok: false, error: 'Куда или кому выдать «кабель ввг»?' }));
  test('an unknown item stops the plan', () =>
    expect(plan([{ assetName: 'Труба' }])).toEqual({ ok: false, error: 'Не нашла «Труба» на складе' }));
});

test('a movement stays with its task when its note is edited', () => {
  const note = `${taskAssetNoteVudo(TASK, CABLE.id)}\nсрочно`;
  expect(stripTaskNoteVudo(note)).toBe('срочно');
  expect(taskIdFromNoteVudo(keepTaskNoteVudo(note, 'не срочно'))).toBe(TASK);
  expect(stripTaskNoteVudo(keepTaskNoteVudo(note, 'не срочно'))).toBe('не срочно');
});
