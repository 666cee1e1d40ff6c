/*
 * Checks what the model gets to read: which records are picked for a message, how they are written
 * as numbered lines, how earlier turns become calls with their answers, and how all of it is
 * fitted into a limit of characters. Most tests run several of these steps in a row, so a failure
 * may come from any of them. Each test takes a new RecordNumbers, because the numbers in the
 * expected lines depend on what was numbered before.
 */
import { expect, test } from 'vitest';
import type { Asset } from '../../../src/core/warehouse/warehouseTypes.ts';
import { historyMessages, withSteadyStart } from './history.ts';
import { modelMessages } from './modelMessages.ts';
import { NO_RECORDS, neededRecords } from './neededRecords.ts';
import { recordLists, writeLists } from './recordLines.ts';
import { RecordNumbers } from './recordNumbers.ts';

const READER = { books: { currency: 'RUB', rate: 1 }, timeZone: 'Europe/Moscow' } as const;
const lines = (name: string, count: number) => Array.from({ length: count }, (_, index) => `${name}-${index}`);
const turn = (role: string, content: string) => ({ role, content });
/**
 * Without the lists and the history this takes 5028 characters: 5000 for the tools, 7 for the
 * rules, 15 for the situation and 6 for the question. Each earlier message adds 502, its text and
 * the two quotes that sizeOf counts where there are no calls.
 */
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
    new Map(),
  ),
  message: 'Вопрос',
  pictures: [],
};

// With 7500 the room is 2472. The lists take about 1300 of it, so two messages of 502 fit and a
// third does not. With 5800 the room is 772: the lists are cut to it, and what is left holds no
// message.
test.each([
  ['all fits', 60_000, 4, 'item-149'],
  ['the oldest messages go first', 7500, 2, 'item-149'],
  ['then the ends of the lists', 5800, 0, 'item-30'],
])('%s', (_what, limit, remembered, lastItem) => {
  const messages = modelMessages(input, limit);
  // The two beside the remembered ones are the rules at the start and the question at the end.
  expect(messages).toHaveLength(remembered + 2);
  const asked = messages.at(-1)?.content;
  expect(asked).toContain(lastItem);
  expect(asked).toContain('person-1');
  expect(asked).toMatch(/Вопрос$/);
  // The hundred above the limit covers the heading over the question and the blank lines between
  // the parts, which modelMessages does not subtract.
  expect(messages.reduce((size, { content }) => size + content.length, input.toolsSize)).toBeLessThan(limit + 100);
});

// The room is far below zero here, and only the lists and the history are measured against it, so
// the message itself is never cut.
test('the question goes whole, even when nothing else finds room', () => {
  const message = 'а'.repeat(5000);
  expect(modelMessages({ ...input, message }, 1000).at(-1)?.content).toContain(message);
});

test('a large stock costs no more than what is said of it', () => {
  const item = (name: string, at: number) =>
    ({ id: `${at}`, name: `${name} ${at}`, kind: 'goods', quantity: at, unit: 'шт', updated_at: `${at}` }) as Asset;
  // Items 0, 100 and 200 are «Цемент», the other 297 are «Болт». That is far above the 40 that are
  // listed whole.
  const assets = Array.from({ length: 300 }, (_, at) => item(at % 100 === 0 ? 'Цемент' : 'Болт', at));
  const written = (message: string, earlier = '') => {
    const needed = neededRecords({ ...NO_RECORDS, assets }, message, earlier);
    return writeLists(recordLists(needed, new Map(), new RecordNumbers(), READER), 60_000);
  };
  // Thanks that name no record give NO_RECORDS. «Да» on the next line is as short, but it answers
  // a question, so the stock is listed.
  expect(written('Спасибо, выручила!')).toBe('');
  expect(written('Да', 'Завести ещё одну полку?')).toMatch(/^Склад/);
  // Named items come before the newest ones, so the three of cement take the first three numbers.
  expect(written('сколько цемента осталось?')).toMatch(/^с1 Цемент 0: 0 шт\nс2 Цемент 100: 100 шт\nс3 Цемент 200/m);
  expect(written('сколько цемента осталось?').length).toBeLessThan(300);
});

test('of a large space the model is told what may be meant, and that there is more', () => {
  const document = (title: string) => ({ id: title, title, format: null, parent_id: null, is_folder: false });
  // Both lists are too long to be given whole: 50 items against 40, and 31 documents against 20.
  // Only items 0 and 1 are low, with a minimum of 1.
  const records = {
    ...NO_RECORDS,
    assets: Array.from({ length: 50 }, (_, at) => ({
      ...({ id: `${at}`, name: `Болт ${at}`, kind: 'goods', unit: 'шт', updated_at: `${at}` } as Asset),
      quantity: at,
      min_quantity: 1,
    })),
    documents: [...lines('Договор', 30), 'Договор с Лесторгом'].map(document),
  };
  const needed = neededRecords(records, 'что заканчивается и что в договоре с Лесторгом?', '');
  // «Чайник» stands first in the records, so «Чай» has to be lifted above it by the form of the
  // word that was said.
  const drinks = ['Чайник', 'Чай'].map((name) => ({ ...records.assets[0], id: name, name }));
  expect(neededRecords({ ...records, assets: drinks }, 'чая 3 пачки', '').assets[0].name).toBe('Чай');
  // «Договор» alone fits all 31 titles, more than the three that may be alike, so those hits are
  // dropped. The title that also has «Лесторгом» has no rival with both words.
  expect(needed.named.documents).toEqual(['Договор с Лесторгом']);
  expect(neededRecords(records, 'допиши в договор штраф', '').named.documents).toEqual([]);
  expect(writeLists(recordLists(needed, new Map(), new RecordNumbers(), READER), 60_000)).toMatch(
    /^Склад \(не весь\):.*Заканчивается на складе:\nс\d+ Болт 0: 0 шт, минимум 1\nс\d+ Болт 1: 1 шт, минимум 1\nДокументы/s,
  );
});

test('times stand as the user’s clock shows them, and notes without their marks', () => {
  const id = '7a1c9f0e-95b5-4a43-9d4e-6d1e6f7e2f10';
  const task = { id, title: 'Рынок', status: 'todo', priority: 'normal', assignee_name: null, updated_at: '' };
  const moved = {
    asset_name: 'Мёд',
    event_type: 'issued',
    quantity_change: 2,
    source_location: '',
    target_location: '',
  };
  // 22:30 in UTC is 01:30 of the next day in Moscow, so the first date moves on. A deadline at
  // exactly midnight UTC is written as a bare day. The year 2099 keeps the first two from being
  // overdue.
  const records = {
    ...NO_RECORDS,
    tasks: [
      { ...task, due_date: '2099-12-28T22:30:00+00:00' },
      { ...task, id: 'b', due_date: '2099-12-28T00:00:00+00:00' },
      { ...task, id: 'c', due_date: '2020-12-28T00:00:00+00:00' },
    ],
    events: [{ ...moved, id: 'e', note: `task:${id}:${id} на ярмарку`, created_at: '2099-12-28T22:30:00Z' }],
  };
  const lists = recordLists(records as never, new Map(), new RecordNumbers(), READER);
  expect(lists.flatMap((list) => list.lines)).toEqual([
    'т1 Рынок: Не в работе, срок 2099-12-29 01:30',
    'т2 Рынок: Не в работе, срок 2099-12-28',
    'т3 Рынок: Не в работе, срок 2020-12-28, просрочена',
    'о1 Выдача Мёд: 2, на ярмарку, 2099-12-29',
  ]);
});

test('what the assistant did before is told as calls and their outcomes, each once', () => {
  const numbers = new RecordNumbers();
  const id = '7a1c9f0e-95b5-4a43-9d4e-6d1e6f7e2f10';
  const gone = '7a1c9f0e-95b5-4a43-9d4e-6d1e6f7e2f11';
  // Of the first payload only the id and the status are expected to reach the model: the empty
  // note, the field with an underscore and the parent, whose id is not in the map of known
  // records, are left out.
  const results = [
    {
      type: 'UPDATE_TASK_DRAFT',
      status: 'done',
      payload: { id, parent_id: gone, status: 'done', note: '', _to_confirm: true },
    },
    { type: 'CREATE_TASK_DRAFT', status: 'failed', payload: { title: 'Крыша' }, result: { error: 'Нет связи.' } },
    { type: 'QUERY_WORKSPACE', status: 'done', payload: { entity: 'tasks' }, result: { summary: 'Задачи: 5.' } },
  ];
  const card = `Задача · Покрасить забор\n[[open:task:${id}]]`;
  const told = `Выполняю 3 действия по порядку…\n\n${card}\nРезультаты действий: ${JSON.stringify(results)}`;
  const history = [turn('assistant', told), turn('assistant', `Делаю.\n\nЗадачи: 5.\n\n${card}`)];
  // The map says that the id belongs to a task, and that is why the call can name it «т1».
  const [said, next] = historyMessages(history, numbers, new Map([[id, 'tasks']]));
  expect(said).toMatchObject([
    {
      role: 'assistant',
      content: '',
      tool_calls: [
        { id: 'call00000', function: { name: 'UPDATE_TASK_DRAFT', arguments: '{"id":"т1","status":"done"}' } },
        { id: 'call00001', function: { name: 'CREATE_TASK_DRAFT', arguments: '{"title":"Крыша"}' } },
        { id: 'call00002', function: { name: 'QUERY_WORKSPACE' } },
      ],
    },
    { role: 'tool', tool_call_id: 'call00000', content: 'Выполнено.' },
    { role: 'tool', tool_call_id: 'call00001', content: 'Не выполнено. Нет связи.' },
    { role: 'tool', tool_call_id: 'call00002', content: 'Выполнено.' },
  ]);
  // The mark that opens the card is gone from the text. The summary of the query stands here in
  // words, while its tool answer above says only that it was done.
  expect(next).toEqual([{ role: 'assistant', content: 'Делаю.\n\nЗадачи: 5.\n\nЗадача · Покрасить забор' }]);
  // Cut off on its way: what was said stays.
  expect(historyMessages([turn('assistant', told.slice(0, -20))], numbers, new Map())).toEqual([
    [{ role: 'assistant', content: expect.stringMatching(/^Выполняю 3 действия.*забор$/s) }],
  ]);
});

test('between two messages of the user stand calls with their answers, and one text', () => {
  const call = (id: string, content = '') => ({ role: 'assistant' as const, content, tool_calls: [{ id }] as never });
  const answer = (id: string) => ({ role: 'tool' as const, tool_call_id: id, content: 'Выполнено.' });
  const said = (role: 'user' | 'assistant', content: string) => ({ role, content });
  const history = [
    [said('user', 'Спиши')],
    [said('assistant', 'Сейчас.')],
    [call('a', 'Готовлю.'), answer('a')],
    [said('assistant', 'Списано.')],
    [said('user', 'Ещё')],
    [call('b'), answer('b')],
  ];
  // The first and last messages, the rules and the new question, are cut away. Words said before,
  // with and after a call are gathered into one text behind its answer. The second call came with
  // no words, so the content of its answer is repeated as the text.
  expect(modelMessages({ ...input, history }, 60_000).slice(1, -1)).toEqual([
    said('user', 'Спиши'),
    call('a'),
    answer('a'),
    said('assistant', 'Сейчас.\n\nГотовлю.\n\nСписано.'),
    said('user', 'Ещё'),
    call('b'),
    answer('b'),
    said('assistant', 'Выполнено.'),
  ]);
});

test('a long conversation begins with the same message for some turns', () => {
  const all = lines('message', 80).map((content, at) => turn(at % 2 ? 'assistant' : 'user', content));
  // Each window holds 40 messages and begins two later than the one before, as a conversation
  // moves on by a question and an answer.
  const starts = Array.from({ length: 20 }, (_, at) => withSteadyStart(all.slice(at * 2, at * 2 + 40)));
  // Fewer than ten beginnings for twenty windows means that one is kept for more than two turns on
  // average. At least 20 messages have to stay, so the start cannot be held steady by dropping
  // nearly everything.
  expect(new Set(starts.map(([{ content }]) => content)).size).toBeLessThan(10);
  expect(starts.every((kept) => kept.length >= 20)).toBe(true);
});
