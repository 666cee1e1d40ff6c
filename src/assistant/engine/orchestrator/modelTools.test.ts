import { expect, test } from 'vitest';
import { ACTION_TYPES } from '../actions/table/actions.ts';
import { TOOL_CATALOG } from '../actions/toolCatalog.ts';
import { toolSpecForAction } from '../actions/toolName.ts';
import { modelTools, readModelAction } from './modelTools.ts';

const OWNER = { userId: 'u', workspaceId: 'w', isTeam: true, isOwner: true, canEdit: true, visibleTabs: null };
const names = (tools: ReturnType<typeof modelTools>) => tools.map((tool) => tool.function.name);

test('every action of the catalogue can be proposed', () => {
  const types = TOOL_CATALOG.map(({ actionType }) => actionType).filter((type) => type !== null);
  expect(names(modelTools(OWNER))).toEqual(ACTION_TYPES);
  expect(types.filter((type) => !ACTION_TYPES.includes(type))).toEqual([]);
  // Each names a row that says who may do it.
  const rowless = ACTION_TYPES.filter((type) => !toolSpecForAction(type, {}));
  expect(rowless).toEqual(['GENERATE_IMAGE']);
});

test('the model is offered only what the user may do and the client can carry out', () => {
  const reader = { ...OWNER, isOwner: false, canEdit: false, visibleTabs: ['tasks'] };
  const tools = modelTools(reader);
  expect(names(tools)).toEqual([
    'QUERY_WORKSPACE',
    'REMEMBER_FACT',
    'FORGET_FACT',
    'OPEN_APP_VIEW',
    'UPDATE_PROFILE_DRAFT',
  ]);
  expect(tools[0].function.parameters.properties?.entity.enum).toEqual(['tasks', 'comments']);
  expect(names(modelTools(OWNER, { contextType: 'card' }))).toEqual(['UPDATE_TASK_DRAFT', 'PROPOSE_STATUS_CHANGE']);
  expect(names(modelTools(OWNER, { actionMode: 'discuss' }))).toEqual(['GENERATE_IMAGE']);
  expect(names(modelTools(OWNER, { capabilities: [] }))).not.toContain('PAY_DEBT');
  expect(names(modelTools({ ...OWNER, isTeam: false }))).not.toContain('UPDATE_TEAM_ACCESS');
});

test('no tool has limits for which a server on one’s own machine refuses them all', () => {
  expect(JSON.stringify(modelTools(OWNER))).not.toMatch(/"(?:min|max)(?:Length|Items)"|"required":\[\]/);
});

test.each([
  [
    'UPDATE_TASK_DRAFT',
    { title_match: 'Отчёт', status: 'done', workspace_id: 'x', extra: 1 },
    { title_match: 'Отчёт', status: 'done' },
    [],
  ],
  ['CREATE_TASK_DRAFT', { title: '' }, {}, ['CREATE_TASK_DRAFT: не хватает title']],
  ['QUERY_WORKSPACE', { entity: 'tasks', overdue: true }, { entity: 'tasks' }, ['QUERY_WORKSPACE: поля overdue нет']],
  [
    'OPEN_APP_VIEW',
    { view: 'moon' },
    { view: 'moon' },
    [expect.stringContaining('OPEN_APP_VIEW: view должно быть одним из chat')],
  ],
  [
    'PAY_DEBT',
    { quantity_change: 'немного', debt_name: 'А', cash_name: 'Б' },
    expect.anything(),
    ['PAY_DEBT: quantity_change должно быть number'],
  ],
  [
    'CREATE_TASK_DRAFT',
    { title: 'Бетон', due_date: '31 февраля' },
    expect.anything(),
    ['CREATE_TASK_DRAFT: due_date пиши как ГГГГ-ММ-ДД или ГГГГ-ММ-ДДTчч:мм'],
  ],
  [
    'QUERY_WORKSPACE',
    { entity: 'tasks', from: '2026-12-20', to: 'на днях' },
    { entity: 'tasks', from: '2026-12-19T21:00:00.000Z', to: 'на днях' },
    ['QUERY_WORKSPACE: Укажите точные границы периода с часовым поясом.'],
  ],
  [
    'UPDATE_TASK_DRAFT',
    { id: 'т1', title: '', due_date: '', estimated_hours: 0, checklist: [], priority: 'Высокий' },
    { id: 'т1', priority: 'high' },
    [],
  ],
  ['UPDATE_TASK_DRAFT', { id: 'т1', clear: ['due_date', 'checklist'] }, { id: 'т1', due_date: '', checklist: [] }, []],
  ['UPDATE_ASSET_DRAFT', { id: 'с1', name: 'Грунт', quantity: 0, unit: '' }, { id: 'с1', name: 'Грунт' }, []],
  ['UPDATE_ASSET_DRAFT', { id: 'с1', name: '', quantity: 0, unit: '' }, { id: 'с1', quantity: 0 }, []],
  [
    'create_task_draft',
    { payload: { title: 'Вода', checklist: 'Купить; Привезти' } },
    { title: 'Вода', checklist: [{ text: 'Купить' }, { text: 'Привезти' }] },
    [],
  ],
  [
    'PAY_DEBT',
    { quantity_change: '2 500 руб.', debt_name: 'А', cash_name: 'Б' },
    { quantity_change: 2500, debt_name: 'А', cash_name: 'Б' },
    [],
  ],
  [
    'PAY_DEBT',
    { quantity_change: '3*1 200 + 40,5 руб.', debt_name: 'А', cash_name: 'Б' },
    { quantity_change: 3640.5, debt_name: 'А', cash_name: 'Б' },
    [],
  ],
  [
    'CREATE_TASK_DRAFT',
    { title: 'Ключи', due_date: '2026-12-28T18:00' },
    { title: 'Ключи', due_date: '2026-12-28T15:00:00.000Z' },
    [],
  ],
  [
    'UPDATE_TASK',
    { taskId: 'т1', new_status: 'Completed', assignee: { name: 'Анна' }, steps: '- Мыть\n- Сушить' },
    { id: 'т1', status: 'done', assignee_name: 'Анна', checklist: [{ text: 'Мыть' }, { text: 'Сушить' }] },
    [],
  ],
  [
    'UPDATE_TASK_ASSIGNEES',
    { id: 'т1', assignee_names: 'Анна', mode: 'change' },
    { id: 'т1', assignee_names: 'Анна' },
    [],
  ],
  [
    'PROPOSE_STATUS_CHANGE',
    { entity_type: 'task', entity_id: 'т1', proposed_status: 'high' },
    { id: 'т1', priority: 'high' },
    [],
  ],
  ['UPDATE_TASK_DRAFT', { id: 'т1', status: 'оплачено' }, { id: 'т1', status: 'done', _to_confirm: true }, []],
  [
    'UPDATE_TASK_DRAFT',
    { id: 'т1', status: 'cancelled' },
    { id: 'т1', status: 'cancelled' },
    ['UPDATE_TASK_DRAFT: status должно быть одним из todo, in_progress, review, done, blocked'],
  ],
  [
    'QUERY_WORKSPACE',
    { entity: 'debts', operation: 'total' },
    { entity: 'assets', domain: 'debt', operation: 'sum' },
    [],
  ],
  ['DROP_TABLE', {}, undefined, ['DROP_TABLE: такого инструмента нет']],
  ['REMEMBER_FACT', 'текст', undefined, ['REMEMBER_FACT: аргументы должны быть объектом']],
])('the call %s %j', (type, given, payload, problems) => {
  const read = readModelAction(type, given, modelTools(OWNER), { timeZone: 'Europe/Moscow' });
  expect(read.action?.payload).toEqual(payload);
  expect(read.problems).toEqual(problems);
});

test.each([
  [
    'Каждую пятницу считать жилеты',
    { title: 'Жилеты', repeat_rule: 'friday' },
    { repeat_rule: { frequency: 'weekly', interval: 1 }, due_date: '2027-01-01' },
  ],
  [
    'Каждую пятницу к 18 считать жилеты',
    { title: 'Жилеты', due_date: '18:00', repeat_rule: 'weekly' },
    { due_date: '2027-01-01T15:00:00.000Z' },
  ],
  [
    'Жилеты считаем регулярно',
    { title: 'Жилеты', due_date: 'каждый четверг', repeat_rule: 'weekly' },
    { due_date: '2026-12-31' },
  ],
  ['Каждую пятницу считать жилеты', { title: 'Жилеты', due_date: 'каждую пятницу' }, { due_date: '2027-01-01' }],
  ['Мыть пол ежедневно', { title: 'Пол', repeat_rule: 'daily' }, { due_date: '2026-12-27' }],
  ['Привезти жилеты завтра', { title: 'Привезти жилеты завтра' }, { title: 'Привезти жилеты', due_date: '2026-12-28' }],
  ['Купить билеты на субботу', { title: 'Купить билеты на субботу' }, { title: 'Купить билеты на субботу' }],
  ['Напомни завтра в 9 вечера дать коту витамин', { title: '' }, { title: 'Дать коту витамин' }],
  ['Запиши «Купить жилеты»', { title: 'Задача «Купить жилеты»' }, { title: 'Купить жилеты' }],
])('«%s» says what a task is, and when it is due', (said, given, payload) => {
  const clock = { timeZone: 'Europe/Moscow', now: new Date('2026-12-27T10:00:00Z') };
  const { action } = readModelAction('CREATE_TASK_DRAFT', given, modelTools(OWNER), { ...clock, said });
  expect(action?.payload).toMatchObject(payload);
});

test('of several works none is the title that the model has left out', () => {
  const clock = { timeZone: 'UTC', said: 'Мыть пол и стирать жилеты' };
  const { problems } = readModelAction('CREATE_TASK_DRAFT', { title: '' }, modelTools(OWNER), clock);
  expect(problems).toEqual(['CREATE_TASK_DRAFT: не хватает title']);
});

test.each([
  [{ due_date: null, clear: 'due_date' }, { due_date: '' }],
  [{ due_date: 'без даты' }, { due_date: '' }],
  [{ due_date: '' }, { due_date: '', _to_confirm: true }],
])('«убери срок, приоритет низкий» sent with %j says both', (given, cleared) => {
  const clock = { timeZone: 'UTC', said: 'У жилетов убери срок, приоритет низкий' };
  const payload = { id: 'т1', priority: 'низкий', ...given };
  const { action } = readModelAction('UPDATE_TASK_DRAFT', payload, modelTools(OWNER), clock);
  expect(action?.payload).toMatchObject({ id: 'т1', priority: 'low', ...cleared });
});

test('«10 кило» of something new are kept in kilograms', () => {
  const given = { name: 'Корм', quantity: 10, unit: 'шт' };
  const { action } = readModelAction('CREATE_ASSET_DRAFT', given, modelTools(OWNER), {
    timeZone: 'UTC',
    said: 'Заведи корм, 10 кило',
  });
  expect(action?.payload.unit).toBe('кг');
});

test.each([
  ['Сколько ушло вчера?', '2026-12-26', '2026-12-27T00:00:00.000Z'],
  ['Сколько ушло с 20 по 26 декабря?', '2026-12-20', '2026-12-27T00:00:00.000Z'],
  ['Сколько ушло за неделю?', '2026-12-20', '2026-12-28T00:00:00.000Z'],
])('«%s» ends where the user said', (said, from, to) => {
  const clock = { timeZone: 'UTC', now: new Date('2026-12-27T10:00:00Z') };
  const given = { entity: 'inventory_events', operation: 'sum', from, to: '2026-12-27' };
  const { action } = readModelAction('QUERY_WORKSPACE', given, modelTools(OWNER), { ...clock, said });
  expect(action?.payload.to).toBe(to);
});
