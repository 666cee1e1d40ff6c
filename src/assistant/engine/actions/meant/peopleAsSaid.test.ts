import { expect, test } from 'vitest';
import { accessAsSaid } from './accessAsSaid.ts';
import { peopleAsSaid } from './peopleAsSaid.ts';

const people = ['Вера Сомова', 'Роман Ким', 'Анна Белая', 'Сергей Лось'];
const tasks = [{ id: 'oven', title: 'Почистить печь', status: 'todo', assignee_name: 'Вера Сомова' }];

const meant = (text: string, type: string, payload: Record<string, unknown>) =>
  peopleAsSaid(
    { type, payload },
    { text, heard: text, people, speaker: 'Анна Белая', members: [], tasks, isOnlyCall: true },
  ).map((action) => [action.type, action.payload]);

const NEW = 'CREATE_TASK_DRAFT';
const EDIT = 'UPDATE_TASK_DRAFT';
const GIVE = 'UPDATE_TASK_ASSIGNEES';
const asked = { _to_confirm: true, _hint: expect.any(String) };

test.each<[text: string, given: string | undefined, assignee: Record<string, unknown>]>([
  ['Серому вымыть зал', 'Сергей Лось', { assignee_name: 'Сергей Лось' }],
  ['Пусть Рыжий вымоет зал', 'Роман Ким', { assignee_name: 'Роман Ким' }],
  ['напомни мне вымыть зал', undefined, { assignee_name: 'Анна Белая' }],
  ['Надо вымыть зал', 'Роман Ким', { assignee_name: 'Роман Ким', ...asked }],
  ['ромке вымыть зал', 'Анна Белая', { assignee_name: 'Роман Ким', ...asked }],
  ['лосю вымыть зал', undefined, { assignee_name: 'Сергей Лось', ...asked }],
  ['вымыть зал', undefined, {}],
  ['Веры завтра не будет, зал Роману', 'Вера Сомова, Роман Ким', { assignee_name: 'Роман Ким', ...asked }],
])('a new task of «%s», given to %s', (text, assignee_name, assignee) => {
  const title = 'Вымыть зал';
  expect(meant(text, NEW, { title, ...(assignee_name && { assignee_name }) })).toEqual([[NEW, { title, ...assignee }]]);
});

const give = (assignee_names: string, mode?: string) => ({ id: 'oven', assignee_names, ...(mode && { mode }) });

test.each<[text: string, type: string, payload: Record<string, unknown>, ...expected: unknown[]]>([
  ['К печи подключи Романа', EDIT, { id: 'oven', assignee_name: 'Роман Ким' }, [GIVE, give('Роман Ким', 'add')]],
  [
    'Добавь Романа к печи, Вера одна не успеет',
    EDIT,
    { id: 'oven', assignee_name: 'Роман Ким' },
    [GIVE, give('Роман Ким', 'add')],
  ],
  ['Печь Роману', EDIT, { id: 'oven', assignee_name: 'Роман Ким' }, [EDIT, { id: 'oven', assignee_name: 'Роман Ким' }]],
  [
    'Печь срочно',
    EDIT,
    { id: 'oven', assignee_name: 'Вера', priority: 'high' },
    [EDIT, { id: 'oven', priority: 'high' }],
  ],
  ['Вера заболела, печь на Романа', GIVE, give('Роман Ким'), [GIVE, give('Роман Ким', 'replace')]],
  [
    'печь забери у веры, пусть рома',
    GIVE,
    give('Роман Ким', 'add'),
    [GIVE, { ...give('Роман Ким', 'replace'), ...asked }],
  ],
  ['Печь делает Роман, Вера в отпуске', GIVE, give('Роман Ким', 'replace'), [GIVE, give('Роман Ким', 'replace')]],
  ['Печь вместо Веры Роман', GIVE, give('Вера Сомова, Роман Ким', 'replace'), [GIVE, give('Роман Ким', 'replace')]],
  ['Печь вместо Веры Роман', GIVE, give('Вера Сомова', 'remove'), [GIVE, give('Роман Ким', 'replace')]],
  [
    'Печь делает Роман, Вере некогда',
    EDIT,
    { id: 'oven', assignee_name: 'Вера, Роман' },
    [EDIT, { id: 'oven', assignee_name: 'Роман' }],
  ],
  ['Сними с Веры печь, отдай Роме', GIVE, give('Роман Ким', 'remove'), [GIVE, give('Роман Ким', 'replace')]],
  ['Печь пусть делают Вера и Роман', GIVE, give('Роман Ким'), [GIVE, give('Роман Ким', 'add')]],
  ['На печь Романа', GIVE, give('Роман Ким', 'add'), [GIVE, { ...give('Роман Ким', 'add'), ...asked }]],
])('those who do a task: «%s» sent as %s %j', (text, type, payload, ...expected) => {
  expect(meant(text, type, payload)).toEqual(expected);
});

const open = ['tasks', 'resources', 'documents', 'analytics'];
const members = [
  { id: 'vera', full_name: 'Вера Сомова', visible_tabs: null },
  { id: 'roman', full_name: 'Роман Ким', visible_tabs: ['tasks'] },
];

const only = (mode: string, ...visible_tabs: string[]) => ({ visible_tabs, mode });
const closed = open.slice(1);

test.each<[text: string, payload: Record<string, unknown>, ...expected: Record<string, unknown>[]]>([
  ['Убери у Веры документы', { visible_tabs: ['documents'] }, only('remove', 'documents')],
  ['Убери у Веры документы', only('remove', 'tasks', 'analytics'), only('remove', 'documents')],
  ['Вере оставь склад', { visible_tabs: ['resources'], can_edit: false }, only('replace', 'resources')],
  ['Закрой Вере всё, кроме задач', only('remove', ...closed), only('remove', ...closed)],
  ['Закрой Вере склад и открой отчёты', only('remove', 'resources'), only('remove', 'resources')],
  ['Вере склад не видеть', { visible_tabs: ['resources'] }, only('remove', 'resources')],
  ['Вере оставь склад, остальное закрой', only('remove', 'resources'), only('replace', 'resources')],
  ['Вере склад, а не документы', only('replace', 'resources'), only('replace', 'resources')],
  ['Вера пусть только смотрит', { visible_tabs: open, can_edit: false }, { can_edit: false }],
  [
    'Вера видит только склад и ничего не меняет',
    { visible_tabs: ['resources'], can_edit: false },
    { can_edit: false },
    only('replace', 'resources'),
  ],
  [
    'Роме открой документы',
    { member_id: 'roman', ...only('replace', 'documents') },
    { member_id: 'roman', ...only('add', 'documents') },
  ],
])('access: «%s» sent as %j', (text, payload, ...expected) => {
  const action = { type: 'UPDATE_TEAM_ACCESS', payload: { member_id: 'vera', ...payload } };
  const rights = expected.map((one) => ({ ...action, payload: { member_id: 'vera', ...one } }));
  expect(accessAsSaid(action, text, members)).toEqual(rights);
});

test('access that would stay as it is needs another word', () => {
  const payload = { member_id: 'vera', visible_tabs: ['documents'] };
  const doubt = accessAsSaid({ type: 'UPDATE_TEAM_ACCESS', payload }, 'Вере документы', members);
  expect(doubt).toMatchObject({ ask: expect.stringContaining('уже такой') });
});
