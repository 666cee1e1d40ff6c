/*
 * Checks the text that describeRefusedEdit builds from a refused write, with fields named, with a
 * final refusal, and with neither.
 */
import { expect, test } from 'vitest';
import { describeRefusedEdit } from './refusedEdit.ts';

// The section_id has no label and drops out; the empty note is filtered away.
test.each([
  [
    { fields: ['name', 'quantity', 'section_id'], payload: { name: 'Цемент М500', quantity: 7, section_id: 'a1' } },
    'Ваш вариант: Название — Цемент М500; Остаток — 7',
  ],
  [{ fields: ['status'], payload: { status: 'maintenance' } }, 'Ваш вариант: Статус — Сломан'],
  [
    { payload: { id: 'a1', event_type: 'issued', asset_name: 'Цемент', quantity_change: 3, note: '' }, isFinal: true },
    'Ваш вариант: Операция — Выдача; Позиция / счёт — Цемент; Количество / сумма — 3',
  ],
  [{ payload: { name: 'Новая позиция' } }, ''],
])('%j', (conflict, text) => expect(describeRefusedEdit(conflict)).toBe(text));
