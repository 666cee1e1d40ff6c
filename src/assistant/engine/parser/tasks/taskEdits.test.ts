import { expect, test } from 'vitest';
import { parseTaskEditByTitle } from './taskEdits.ts';

const CLOCK = { now: new Date('2026-03-09T07:00:00Z'), timeZone: 'Europe/Moscow' };

test.each([
  ['переименуй задачу «Купить гвозди» в «Купить шурупы»', { title_match: 'Купить гвозди', title: 'Купить шурупы' }],
  [
    'переименуй задачу отвезти в ремонт в забрать из ремонта',
    { title_match: 'отвезти в ремонт', title: 'забрать из ремонта' },
  ],
  ['в задаче «Отчёт» комментарий: проверить цифры', { title_match: 'Отчёт', content: 'проверить цифры' }],
  ['добавь комментарий к задаче отчёт: нет подписи', { title_match: 'отчёт', content: 'нет подписи' }],
  [
    'в задаче «Отчёт» примечание: проверить цифры',
    { title_match: 'Отчёт', description: 'проверить цифры', _adds_text: true },
  ],
  ['срок задачи «Отчёт» завтра в 10', { title_match: 'Отчёт', due_date: '2026-03-10T07:00:00.000Z' }],
  [
    'срок задачи отвезти в ремонт завтра в 10',
    { title_match: 'отвезти в ремонт', due_date: '2026-03-10T07:00:00.000Z' },
  ],
  ['перенеси срок задачи «Отчёт» на пятницу', { title_match: 'Отчёт', due_date: '2026-03-13T15:00:00.000Z' }],
  [
    'срок задачи «Отчёт» завтра в 10, объект Лесная 12, клиент: Орлов',
    {
      title_match: 'Отчёт',
      due_date: '2026-03-10T07:00:00.000Z',
      object_context: 'Лесная 12',
      client_context: 'Орлов',
    },
  ],
  ['срок задачи «Отчёт» завтра в 10, клиент перенёс', { title_match: 'Отчёт', due_date: '2026-03-10T07:00:00.000Z' }],
  ['срок задачи «Отчёт» потом', 'На какую дату поставить срок?'],
  ['срок задачи сдать отчёт завтра к обеду', 'На какую дату поставить срок?'],
  ['отметь выполненной задачу «Отчёт»', { title_match: 'Отчёт', status: 'done' }],
  ['закрой задачу отчёт, пожалуйста', { title_match: 'отчёт', status: 'done' }],
  ['поставь задачу «Отчёт» высокий приоритет', { title_match: 'Отчёт', priority: 'high' }],
  ['убери срок у задачи отчёт', { title_match: 'отчёт', due_date: '' }],
  ['закрой задачу про шторы', { title_match: 'шторы', status: 'done' }],
  ['отложи задачу насчёт доставки на пятницу', { title_match: 'доставки', due_date: expect.any(String) }],
  ['закрой задачу «Отчёт» завтра', null],
  ['отложи задачу Отчёт', { title_match: 'Отчёт', status: 'blocked' }],
  ['назначь задачу «Отчёт» на Семёнова', { title_match: 'Отчёт', assignee_name: 'Семёнова' }],
  [
    'назначь задачу купить билет на поезд на Анну Орлову',
    { title_match: 'купить билет на поезд', assignee_name: 'Анну Орлову' },
  ],
  ['добавь Орлову исполнителем в задачу «Отчёт»', { title_match: 'Отчёт', assignee_names: 'Орлову', mode: 'add' }],
  ['убери Орлову из исполнителей задачи «Отчёт»', { title_match: 'Отчёт', assignee_names: 'Орлову', mode: 'remove' }],
  ['добавь в задачу «Ремонт» товар кабель', null],
  ['создай задачу: поменять срок у поставщика', null],
  ['поставь Семёну задачу купить цемент, срок завтра', null],
  ['закрой задачу', null],
])('%s', (text, expected) => {
  const result = parseTaskEditByTitle(text, 'ws', CLOCK);
  expect(typeof expected === 'string' ? result?.say : (result?.actions[0]?.payload ?? null)).toEqual(expected);
});

test('a known task is edited by its id, and several are a question', () => {
  const tasks = [
    { id: 't1', title: 'Отчёт за март' },
    { id: 't2', title: 'Отчёт за апрель' },
    { id: 't3', title: 'Помыть окна' },
    { id: 't4', title: 'Веста: поменять масло' },
    { id: 't5', title: 'Позвонить по Весте' },
  ];
  const closed = parseTaskEditByTitle('закрой задачу окна', 'ws', { tasks });
  expect(closed?.actions[0].payload).toEqual({ id: 't3', title_match: 'Помыть окна', status: 'done' });
  expect(parseTaskEditByTitle('задача помыть окна не выполнена', 'ws', { tasks })).toBeNull();
  const question = parseTaskEditByTitle('закрой задачу отчёт', 'ws', { tasks });
  expect(question).toMatchObject({
    say: 'Какая задача: «Отчёт за апрель», «Отчёт за март»?',
    actions: [],
  });
  expect(parseTaskEditByTitle('закрой задачу веста', 'ws', { tasks })?.actions).toEqual([]);
});
