/*
 * Pins the exact texts and result shapes that one executed action goes through: its description
 * before and during the run, the result it is turned into, the closing reply of a turn and the
 * payload kept for the log. One stored issue of bolts and two small result builders feed the
 * cases, so a case spells out only what differs. The expected strings are compared whole,
 * punctuation included, so rewording a reply means changing them here too.
 */
import { expect, test } from 'vitest';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { describeAction } from './describeAction.ts';
import {
  compactActionPayload,
  type OperationResult,
  savedResultsSummary,
  toOperationResult,
} from './operationResult.ts';
import { actionProgressText, stepProgressText } from './progressText.ts';
import { summarizeOperationResults } from './resultTexts.ts';

/**
 * Has to match UUID_PATTERN: uuidOf gives an empty text for anything else, and entity_id would
 * become null.
 */
const ID = '6f9619ff-8b86-4011-b42d-00c04fc964ff';
const issue: ProposedAction = {
  type: 'CREATE_INVENTORY_EVENT_DRAFT',
  payload: { event_type: 'issued', quantity_change: 5, asset_name: 'Болты' },
  result: { id: ID },
};

test('what became of an action', () => {
  expect(toOperationResult({ action: issue, ok: true })).toEqual({
    ok: true,
    operation: 'inventory.issue',
    entity_id: ID,
    summary: 'выдача 5 шт «Болты» проведена',
    data: { queued: false },
  });
  // An id that is no UUID does not turn success into failure; only entity_id is withheld.
  expect(toOperationResult({ action: { ...issue, result: { id: 'row-7' } }, ok: true }).entity_id).toBeNull();
  // A failure keeps the plain description, without «проведена», since nothing was booked.
  expect(toOperationResult({ action: issue, ok: false, error: 'duplicate key value' })).toMatchObject({
    error_code: 'conflict',
    user_message: 'Запись изменилась в другой сессии. Обновить данные?',
    summary: 'выдача 5 шт «Болты»',
  });
});

test.each([
  ['CREATE_ASSET_DRAFT', { name: 'Семёнов', category: 'Обязательство' }, 'долг «Семёнов»'],
  ['CREATE_ASSET_DRAFT', { name: 'Сбер', unit: '₽' }, 'счёт «Сбер»'],
  ['UPDATE_TASK_DRAFT', { title_match: 'Отчёт' }, 'задача «Отчёт»'],
  [
    issue.type,
    { event_type: 'received', quantity_change: 1.5, asset_name: 'Цемент', unit: 'кг', target_location: 'Склад' },
    'приход 1.5 кг «Цемент» → «Склад»',
  ],
  ['PREPARE_RESULT_SUMMARY', {}, 'действие'],
])('%s %j is «%s»', (type, payload, phrase) => expect(describeAction({ type, payload })).toBe(phrase));

/**
 * Confirmed by default through its entity_id; cases about unconfirmed or queued writes override
 * that with null.
 */
const done = (summary: string, more: Partial<OperationResult> = {}): OperationResult => ({
  ok: true,
  operation: 'task.create',
  summary,
  entity_id: ID,
  ...more,
});
const failed: OperationResult = { ok: false, operation: 'x', user_message: 'Не вижу «Б»', error_code: 'not_found' };

// Two steps precede the issue, but result.before holds an entry for the shelf only. The item
// therefore has no result and is left out, and the error of the whole action follows the stored
// shelf.
test('an action that failed is told behind the steps that are stored', () => {
  const shelf = { type: 'CREATE_ASSET_SECTION_DRAFT', payload: { name: 'Чердак' } };
  const item = { type: 'CREATE_ASSET_DRAFT', payload: { name: 'Болты' } };
  const action = { ...issue, payload: { ...issue.payload, _before: [shelf, item] }, result: { before: [{ id: ID }] } };
  expect(savedResultsSummary([{ action, ok: false, error: 'Откуда выдаём «Болты»?' }])).toBe(
    'Частично выполнено: раздел «Чердак» создан. Не выполнено: Откуда выдаём «Болты»?.',
  );
});

// The same failure given twice is told once. A null entity_id means an unconfirmed write unless
// queued is true, and answers to queries are joined by a blank line without «Готово».
test.each([
  [[], 'Ничего не сохраняла.'],
  [[done('задача «А» создана')], 'Готово: задача «А» создана.'],
  [[done('задача «А» создана'), failed, failed], 'Частично выполнено: задача «А» создана. Не выполнено: Не вижу «Б».'],
  [[failed], 'Ничего не сохранила. Не вижу «Б»'],
  [
    [done('ресурс «Б» создан', { entity_id: null })],
    'Результат не подтверждён. Сервер не подтвердил запись. Проверьте результат перед повтором операции.',
  ],
  [
    [done('задача «А» создана', { entity_id: null, data: { queued: true } })],
    'Сохранено локально: задача «А» создана. Отправлю в учёт после восстановления связи.',
  ],
  [
    [done('Задач: 3', { operation: 'workspace.query' }), done('Дрелей: 2', { operation: 'workspace.query' })],
    'Задач: 3\n\nДрелей: 2',
  ],
])('%j closes a turn', (results, text) => expect(summarizeOperationResults(results)).toBe(text));

// Ten of the 150 are spelled out, which leaves 150 - 10 = 140 for the tail.
test('a long list is told by its beginning', () => {
  const results = Array.from({ length: 150 }, (_, at) => done(`ресурс «${at + 1}» создан`));
  expect(summarizeOperationResults(results)).toMatch(/; ресурс «10» создан; и ещё 140\.$/);
});

test('the log keeps short plain values only', () => {
  const payload = {
    name: 'Дрель',
    title: 'а'.repeat(100),
    note: 'тайна',
    _validation_error: 'x',
    items: [1],
    unit: null,
  };
  // Each dropped field breaks another rule: title has 100 characters against a limit of 80, note
  // is a private text, the underscore marks an internal key, items is an object and unit is null.
  expect(compactActionPayload(payload)).toEqual({ name: 'Дрель' });
});

test('what is shown while an action runs', () => {
  expect(actionProgressText('CREATE_ASSET_SECTION_DRAFT', { name: 'Счёт · Наличные' })).toBe(
    'Выделяю счёт «Счёт · Наличные»…',
  );
  // «Счётчики» begins with the same letters as «Счёт» and must still count as an ordinary section.
  expect(actionProgressText('CREATE_ASSET_SECTION_DRAFT', { name: 'Счётчики' })).toBe('Создаю раздел «Счётчики»');
  // The counter appears only when there is more than one step.
  expect(stepProgressText(2, 5, 'GENERATE_IMAGE')).toBe('2/5. Рисую.');
  expect(stepProgressText(1, 1, 'GENERATE_IMAGE')).toBe('Рисую.');
});
