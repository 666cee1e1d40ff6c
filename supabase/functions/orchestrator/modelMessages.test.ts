import { expect, test } from 'vitest';
import type { Asset } from '../../../src/core/warehouse/warehouseTypes.ts';
import { historyMessages } from './history.ts';
import { modelMessages } from './modelMessages.ts';
import { NO_RECORDS, neededRecords, recordLists, writeLists } from './recordLines.ts';
import { RecordNumbers } from './recordNumbers.ts';

const lines = (name: string, count: number) => Array.from({ length: count }, (_, index) => `${name}-${index}`);
const turn = (role: string, content: string) => ({ role, content });
const input = {
  instructions: 'Правила',
  toolsSize: 5000,
  situation: 'Сейчас полдень.',
  lists: [
    { title: 'Люди', lines: lines('person', 2) },
    { title: 'Склад', lines: lines('item', 150) },
  ],
  history: historyMessages(
    ['user', 'assistant', 'user', 'assistant'].map((role, index) => turn(role, `${index}`.repeat(500))),
    new RecordNumbers(),
  ),
  message: 'Вопрос',
  pictures: [],
};

test.each([
  ['all fits', 60_000, 4, 'item-149'],
  ['the oldest messages go first', 7500, 2, 'item-149'],
  ['then the ends of the lists', 5800, 0, 'item-30'],
])('%s', (_what, limit, remembered, lastItem) => {
  const messages = modelMessages(input, limit);
  expect(messages).toHaveLength(remembered + 2);
  const asked = messages.at(-1)?.content;
  expect(asked).toContain(lastItem);
  expect(asked).toContain('person-1');
  expect(asked).toMatch(/Вопрос$/);
  expect(messages.reduce((size, { content }) => size + content.length, input.toolsSize)).toBeLessThan(limit + 100);
});

test('the question goes whole, even when nothing else finds room', () => {
  const message = 'а'.repeat(5000);
  expect(modelMessages({ ...input, message }, 1000).at(-1)?.content).toContain(message);
});

test('a large stock costs no more than what is said of it', () => {
  const item = (name: string, at: number) =>
    ({ id: `${at}`, name: `${name} ${at}`, kind: 'goods', quantity: at, unit: 'шт', updated_at: `${at}` }) as Asset;
  const assets = Array.from({ length: 300 }, (_, at) => item(at % 100 === 0 ? 'Цемент' : 'Болт', at));
  const written = (message: string) => {
    const needed = neededRecords({ ...NO_RECORDS, assets }, message, '');
    return writeLists(recordLists(needed, new Map(), new RecordNumbers(), { currency: 'RUB', rate: 1 }), 60_000);
  };
  expect(written('Спасибо, выручила!')).toBe('');
  expect(written('сколько цемента осталось?')).toMatch(/^с1 Цемент 0: 0 шт\nс2 Цемент 100: 100 шт\nс3 Цемент 200/m);
  expect(written('сколько цемента осталось?').length).toBeLessThan(300);
});

test('what the assistant did before is told as calls and their outcomes', () => {
  const numbers = new RecordNumbers();
  const id = '7a1c9f0e-95b5-4a43-9d4e-6d1e6f7e2f10';
  const gone = '7a1c9f0e-95b5-4a43-9d4e-6d1e6f7e2f11';
  numbers.numberOf('tasks', id);
  const results = [
    { type: 'UPDATE_TASK_DRAFT', status: 'done', payload: { id, parent_id: gone, status: 'done' } },
    { type: 'CREATE_TASK_DRAFT', status: 'failed', payload: { title: 'Крыша' }, result: { error: 'Нет связи.' } },
  ];
  const told = `Делаю.\nРезультаты действий: ${JSON.stringify(results)}`;
  const [said] = historyMessages([turn('assistant', told)], numbers);
  expect(said).toMatchObject([
    {
      role: 'assistant',
      content: 'Делаю.',
      tool_calls: [
        { id: 'call00000', function: { name: 'UPDATE_TASK_DRAFT', arguments: '{"id":"т1","status":"done"}' } },
        { id: 'call00001', function: { name: 'CREATE_TASK_DRAFT', arguments: '{"title":"Крыша"}' } },
      ],
    },
    { role: 'tool', tool_call_id: 'call00000', content: 'Выполнено.' },
    { role: 'tool', tool_call_id: 'call00001', content: 'Не выполнено. Нет связи.' },
  ]);
  // Cut off on its way: it is still told, as text.
  expect(historyMessages([turn('assistant', told.slice(0, -20))], numbers)[0]).toHaveLength(1);
});
