/*
 * Checks how asMeant treats calls about tasks that already exist: handing them over, titling them
 * after an answer, emptying fields, closing, deleting and moving them. The meant helper merges a
 * message with the shared people and tasks and returns plain pairs of type and payload. These are
 * compared in full, so a surplus field fails a case too.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { asMeant } from './asMeant.ts';

// The clock stands on a Monday, so «завтра» is 29 December and both «послезавтра» and «среда» are
// the 30th.
beforeAll(() => void vi.setSystemTime('2026-12-28T08:00:00Z'));
afterAll(() => void vi.useRealTimers());

const task = (id: string, title: string, assignee_name?: string) => ({ id, title, status: 'todo', assignee_name });
/**
 * The speaker holds the second task, which is what lets «не я» mean that this task is taken from
 * her.
 */
const known = {
  ...{ earlier: '', assets: [], sections: [], members: [], speaker: 'Анна Белая' },
  people: ['Анна Белая', 'Глеб Рой', 'Лиана Авакян', 'Данила Фокин'],
  tasks: [task('piano', 'Настроить рояль в школе', 'Глеб Рой'), task('guests', 'Встретить комиссию', 'Анна Белая')],
};
const NEW = 'CREATE_TASK_DRAFT';
const EDIT = 'UPDATE_TASK_DRAFT';

type Call = [type: string, payload: Record<string, unknown>];
/**
 * The last argument overrides the shared records, for instance to add an answer, a time zone or
 * more tasks.
 */
const meant = (text: string, calls: Call[], more = {}) =>
  asMeant(
    calls.map(([type, payload]) => ({ type, payload })),
    { ...known, text, heard: text, ...more },
  ).actions.map(({ type, payload }) => [type, payload]);

/**
 * A model often splits a handover into this removal and a new task; the two should end as one
 * change.
 */
const freed: Call = ['UPDATE_TASK_ASSIGNEES', { id: 'piano', assignee_names: 'Глеб Рой', mode: 'remove' }];
/**
 * The expected change has no title, so the task keeps its own, and it asks for confirmation
 * because the link to the task is inferred.
 */
const handed = (id: string, assignee_name: string): Call => [EDIT, { id, assignee_name, _to_confirm: true }];
const given = (title: string, assignee_name: string): Call => [NEW, { title, assignee_name }];

// Rows without a third column expect the calls back untouched. «Рояль» is fully covered by the
// title of the existing task, so the removal and the new task merge; «струны» is not, so buying
// strings stays work of its own.
test.each<[text: string, calls: Call[], expected?: Call[]]>([
  ['Рояль не на Глебе, им займётся Лиана', [freed, given('Рояль', 'Лиана Авакян')], [handed('piano', 'Лиана Авакян')]],
  ['в школу едет лиана, а не глеб', [given('Поехать в школу', 'Лиана Авакян')], [handed('piano', 'Лиана Авакян')]],
  ['Комиссию встречу не я, а Данила', [given('Встреча комиссии', 'Данила Фокин')], [handed('guests', 'Данила Фокин')]],
  ['Сними Глеба с рояля. Лиане купить струны для рояля', [freed, given('Купить струны для рояля', 'Лиана Авакян')]],
  ['Пусть Данила заберёт у Глеба ключи от школы', [given('Забрать ключи от школы', 'Данила Фокин')]],
  ['Данила покрасит забор', [given('Покрасить забор', 'Данила Фокин')]],
])('a task that changes hands is no new one, and other work is: «%s»', (text, calls, expected = calls) => {
  expect(meant(text, calls)).toEqual(expected);
});

// The answer supplies a person or a time and must not leak into the title. A name that belongs to
// the order itself stays, as in «отвезти ключи Глебу» answered with «Глебу».
test.each<[order: string, answer: string, title: string, expected: string]>([
  ['Поставь задачу подмести двор', 'пусть Глеб', 'Подмести двор - Глеб', 'Подмести двор'],
  ['Новая задача: уборка склада', 'глебу', 'Глебу', 'Уборка склада'],
  ['Запиши задачу отвезти ключи Лиане', 'на Глеба', 'Отвезти ключи Лиане на Глеба', 'Отвезти ключи Лиане'],
  ['Поставь задачу отвезти ключи Глебу', 'Глебу', 'Отвезти ключи Глебу', 'Отвезти ключи Глебу'],
  ['Поставь Глебу урок с Лианой', 'среда 18:30', 'Среда 18:30', 'Урок с Лианой'],
])('«%s», answered with «%s», keeps its own title', (order, answer, title, expected) => {
  expect(meant(`${order}, ${answer}`, [given(title, 'Глеб Рой')], { answer })).toEqual([given(expected, 'Глеб Рой')]);
});

// The same two emptied fields arrive each time, and only the words decide: a task no longer needed
// is archived after confirmation, while named fields are merely cleared.
test.each<[text: string, emptied: string[], isDeleted: boolean]>([
  ['Рояль уже не нужен, убери его совсем', ['due_date', 'assignee_name'], true],
  ['Удали у рояля срок и исполнителя, саму задачу оставь', ['due_date', 'assignee_name'], false],
  ['Убери у рояля дедлайн и Глеба', ['due_date', 'assignee_name'], false],
])('a task is emptied only of what was named: «%s»', (text, emptied, isDeleted) => {
  const edit: Call = [EDIT, { id: 'piano', ...Object.fromEntries(emptied.map((field) => [field, ''])) }];
  const deletion: Call = ['ARCHIVE_TASKS_BATCH', { ids: ['piano'], _to_confirm: true }];
  expect(meant(text, [edit])).toEqual([isDeleted ? deletion : edit]);
});

// In the row about rain the sent 29th is the day of the rain, so the 30th replaces it. Deleting
// everything of one person narrows to the single task assigned to him.
test.each<[text: string, call: Call, expected: Call]>([
  ['рояль настроили', ['ARCHIVE_TASKS_BATCH', { ids: ['piano'] }], [EDIT, { id: 'piano', status: 'done' }]],
  [
    'Рояль настроен, допиши: без чехла',
    [EDIT, { id: 'piano', status: 'done' }],
    [EDIT, { id: 'piano', status: 'done' }],
  ],
  [
    'Рояль настроили, задачу удали',
    ['ARCHIVE_TASKS_BATCH', { ids: ['piano'] }],
    ['ARCHIVE_TASKS_BATCH', { ids: ['piano'] }],
  ],
  [
    'удали все задачи глеба',
    ['ARCHIVE_TASKS_BATCH', { all: true }],
    ['ARCHIVE_TASKS_BATCH', { ids: ['piano'], _to_confirm: true }],
  ],
  [
    'Рояль настраиваем послезавтра, завтра дождь обещают',
    [EDIT, { id: 'piano', due_date: '2026-12-29' }],
    [EDIT, { id: 'piano', due_date: '2026-12-30' }],
  ],
  [
    'Рояль перенеси на среду и перекинь на Данилу',
    [EDIT, { id: 'piano', due_date: '2026-12-30' }],
    [EDIT, { id: 'piano', due_date: '2026-12-30', assignee_name: 'Данила Фокин' }],
  ],
  [
    'Новую гитару проверю я до среды',
    [NEW, { title: 'Проверить новую гитару Yamaha', due_date: '2026-12-30' }],
    [EDIT, { id: 'guitar', due_date: '2026-12-30', _to_confirm: true }],
  ],
])('«%s» is about the task that is there', (text, call, expected) => {
  // The extra task has no assignee, so it must stay out of the deletion by person.
  const tasks = [...known.tasks, task('guitar', 'Проверить новую гитару')];
  expect(meant(text, [call], { tasks, timeZone: 'Europe/Moscow' })).toEqual([expected]);
});
