/*
 * Runs describeRefusedEdit on a table of refused writes and compares the whole sentence, so
 * labels, separators and the order of the parts are all pinned.
 */
import { expect, test } from 'vitest';
import { writeTaskContext } from '../tasks/description/taskContext.ts';
import { describeRefusedEdit } from './refusedEdit.ts';

/**
 * Built with the application's own writer, so that the description carries place and client in the
 * form that readTaskContext finds; the expected text shows them as two parts of their own.
 */
const VISIT = writeTaskContext('Позвонить за час', { object: 'Садовая 4', client: 'Кравцова' });
/**
 * One step done and one open: only the first may get the tick.
 */
const STEPS = [
  { id: '1', text: 'Снять мерки', done: true },
  { id: '2', text: 'Выбрать ткань', done: false },
];

// Named `fields` are told in their given order, even when empty: a cleared description gives «—».
// Without them only a final refusal tells anything, and just the filled entries of ENTERED_FIELDS:
// `checklist: []` and `priority` drop out, while a bare payload gives an empty string.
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
  [
    { fields: ['description', 'checklist'], payload: { description: VISIT, checklist: STEPS } },
    'Ваш вариант: Описание — Позвонить за час; Объект/адрес — Садовая 4; Клиент/контакт — Кравцова; Шаги задачи — ✓ Снять мерки; Выбрать ткань',
  ],
  [{ fields: ['is_archived'], payload: { is_archived: true } }, 'Ваш вариант: В архиве — Да'],
  [{ fields: ['description'], payload: { description: '' } }, 'Ваш вариант: Описание — —'],
  [
    {
      payload: { title: 'Замер штор', description: 'Взять рулетку', checklist: [], priority: 'normal' },
      isFinal: true,
    },
    'Ваш вариант: Название — Замер штор; Описание — Взять рулетку',
  ],
  [
    { payload: { asset_name: 'Касса', quantity_change: 300, note: '[Статья: Ткани] тюль' }, isFinal: true },
    'Ваш вариант: Позиция / счёт — Касса; Количество / сумма — 300; Комментарий — Ткани · тюль',
  ],
  [
    { fields: ['serial_number', 'serial_numbers'], payload: { serial_number: 'A1', serial_numbers: ['A1', 'B2'] } },
    'Ваш вариант: Серийные номера — A1, B2',
  ],
])('%j', (conflict, text) => expect(describeRefusedEdit(conflict)).toBe(text));
