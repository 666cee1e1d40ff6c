/*
 * Checks how spoken edits of a task become the payload of one action, or a question when the order
 * is unclear. The first table knows no tasks, so a payload carries the title as it was said; the
 * second gives one known task and varies its old deadline; the last test covers the choice among
 * several. The dated tables share one fixed clock, without which «завтра» or «пятница» would
 * change with the day of the run.
 */
import { expect, test } from 'vitest';
import { outcomeOf } from '../intentTypes.ts';
import { parseTaskEditByTitle, type TaskEditOptions } from './taskEdits.ts';

/**
 * No expected payload holds the workspace id, so any string would do for it.
 */
const edit = (text: string, known: TaskEditOptions) => outcomeOf(() => parseTaskEditByTitle(text, 'ws', known));

/**
 * Monday, 10:00 in Moscow, which is three hours ahead of UTC: «завтра в 10» is therefore 07:00Z on
 * the 10th, and a bare «на пятницу» is the 13th at 18:00, written 15:00Z.
 */
const CLOCK = { now: new Date('2026-03-09T07:00:00Z'), timeZone: 'Europe/Moscow' };

// An object is the expected payload, a string the expected question, and null means that nothing
// is changed. Several rows guard the border of an unquoted title: in «купить билет на поезд на
// Анну Орлову» only the last «на» begins the assignee, and in «отвезти в ремонт в забрать из
// ремонта» the second «в» begins the new title. «Отложи» blocks a task when no date is given, but
// moves its deadline when there is one. «Клиент перенёс» must add no client.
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
  ['перенеси задачу отчёт на завтра в 10-00', { title_match: 'отчёт', due_date: '2026-03-10T07:00:00.000Z' }],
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
  const result = edit(text, CLOCK);
  // A reply without actions counts as null too, so a null row accepts either no result or a mere
  // question.
  expect(typeof expected === 'string' ? result?.say : (result?.actions[0]?.payload ?? null)).toEqual(expected);
});

/**
 * Wednesday, 15:00 in Moscow, nine days after the clock's now.
 */
const TIMED = '2026-03-18T12:00:00+00:00';

// What the order leaves unsaid comes from the old deadline: «в 17:00» keeps the 18th, «на 20
// марта» keeps 15:00, and a deadline without an hour stays a bare date unless an hour is said. A
// shift counts from the old deadline, so two days after the 18th is the 20th, but from today once
// that has passed: a month after January 31 gives April 9. Moving a bare date by an hour changes
// nothing, and neither does a repetition that no single series can hold, such as «в 8 и в 20».
test.each([
  ['срок задачи отчёт в 17:00', TIMED, { due_date: '2026-03-18T14:00:00.000Z' }],
  ['срок отчёта за март в 17:00', '2026-03-18', { due_date: '2026-03-18T14:00:00.000Z' }],
  ['перенеси отчёт за март на 20 марта', TIMED, { due_date: '2026-03-20T12:00:00.000Z' }],
  ['перенеси отчёт за март на 17:00', TIMED, { due_date: '2026-03-18T14:00:00.000Z' }],
  ['поставь задаче отчёт срок 9 утра', TIMED, { due_date: '2026-03-18T06:00:00.000Z' }],
  ['перенеси задачу отчёт с 18 на 20 марта', TIMED, { due_date: '2026-03-20T12:00:00.000Z' }],
  ['перенеси отчёт за март с 15:00 на 17:00', TIMED, { due_date: '2026-03-18T14:00:00.000Z' }],
  ['перенеси задачу отчёт со среды на пятницу', '2026-03-18', { due_date: '2026-03-13' }],
  ['перенеси задачу отчёт на 20 марта', null, { due_date: '2026-03-20T15:00:00.000Z' }],
  ['у задачи «Отчёт» срок пятница', '2026-03-18', { due_date: '2026-03-13' }],
  ['отложи задачу отчёт на 2 дня', TIMED, { due_date: '2026-03-20T12:00:00.000Z' }],
  ['отложи задачу отчёт на неделю', TIMED, { due_date: '2026-03-25T12:00:00.000Z' }],
  ['отложи задачу отчёт на день', '2026-03-01T12:00:00+00:00', { due_date: '2026-03-10T12:00:00.000Z' }],
  ['перенеси отчёт за март на день позже', '2026-03-18', { due_date: '2026-03-19' }],
  ['сдвинь отчёт за март на час раньше', TIMED, { due_date: '2026-03-18T11:00:00.000Z' }],
  ['перенеси срок задачи отчёт на два часа позже', TIMED, { due_date: '2026-03-18T14:00:00.000Z' }],
  ['перенеси отчёт за март на месяц', '2026-01-31', { due_date: '2026-04-09' }],
  ['перенеси отчёт за март на час раньше', '2026-03-18', undefined],
  ['перенеси отчёт за март на следующую неделю', TIMED, { due_date: '2026-03-22T12:00:00.000Z' }],
  ['срок отчёта за март до конца месяца', '2026-03-18', { due_date: '2026-03-31' }],
  ['срок задачи отчёт по будням в 8', TIMED, undefined],
  ['срок задачи отчёт каждый день в 8 и в 20', TIMED, undefined],
  ['срок задачи отчёт каждый день в 8', TIMED, { due_date: '2026-03-18T05:00:00.000Z', repeat_rule: daily() }],
  ['повторяй задачу отчёт каждый день', TIMED, { repeat_rule: daily() }],
  ['повторяй задачу отчёт каждый день', null, { due_date: '2026-03-09T15:00:00.000Z', repeat_rule: daily() }],
  [
    'перенеси задачу отчёт на каждый понедельник в 18',
    null,
    { due_date: '2026-03-09T15:00:00.000Z', repeat_rule: { frequency: 'weekly', interval: 1 } },
  ],
])('%s, for a deadline of %s', (text, due_date, changes) => {
  // The orders say only «отчёт» or «отчёта за март», yet the payload must bring the stored title
  // and the id.
  const tasks = [{ id: 't1', title: 'Отчёт за март', due_date }];
  const payload = edit(text, { ...CLOCK, tasks })?.actions[0]?.payload;
  // Undefined changes make the whole expectation undefined: the order must yield no action at all.
  expect(payload).toEqual(changes && { id: 't1', title_match: 'Отчёт за март', ...changes });
});

/**
 * It has to stay a function declaration: the table above calls it while the module loads, and a
 * const defined here would not be initialised yet.
 */
function daily() {
  return { frequency: 'daily', interval: 1 };
}

test('a known task is edited by its id, and several are a question', () => {
  const tasks = [
    { id: 't1', title: 'Отчёт за март' },
    { id: 't2', title: 'Отчёт за апрель' },
    { id: 't3', title: 'Помыть окна' },
    { id: 't4', title: 'Веста: поменять масло' },
    { id: 't5', title: 'Позвонить по Весте' },
  ];
  // One word of the title is enough when a single task has it.
  const closed = edit('закрой задачу окна', { tasks });
  expect(closed?.actions[0].payload).toEqual({ id: 't3', title_match: 'Помыть окна', status: 'done' });
  // «Не выполнена» contains the word that closes a task, and must not close it.
  expect(edit('задача помыть окна не выполнена', { tasks })).toBeNull();
  const question = edit('закрой задачу отчёт', { tasks });
  // The question names April before March, the reverse of the order in the list.
  expect(question).toMatchObject({
    say: 'Какая задача: «Отчёт за апрель», «Отчёт за март»?',
    actions: [],
  });
  // What follows «задачу» here is only a time, which must not be searched for as a title.
  for (const unnamed of [
    'срок задачи сегодня в пять',
    'перенеси задачу на завтра',
    'отложи задачу на день',
    'перенеси задачу со среды на четверг',
  ]) {
    expect(edit(unnamed, { tasks })?.say).toMatch(/^Какая задача: /);
  }
  // «Веста» fits «Позвонить по Весте» as well, in another case, so neither task may be closed. A
  // null result would fail here, since the actions must be an empty list.
  expect(edit('закрой задачу веста', { tasks })?.actions).toEqual([]);
  // The device may not know all of them.
  expect(edit('закрой задачу', { tasks: tasks.slice(0, 1) })?.say).toBe('Какая задача: «Отчёт за март»?');
});
