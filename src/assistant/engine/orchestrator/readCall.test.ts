/*
 * Runs raw calls, as a model might write them, through `readCalls` with the real tools of an
 * owner, and compares the resulting payload and the faults told to the model. The table covers
 * names of tools and fields, wrappers, amounts, dates, clearing and refusals. A separate case
 * covers the time zone of reports.
 */
import { expect, test } from 'vitest';
import { toMoscowDate } from '../../../core/time/moscowDays.ts';
import { modelTools } from './modelTools.ts';
import { readCalls } from './readCall.ts';

const OWNER = { userId: 'u', workspaceId: 'w', isTeam: true, isOwner: true, canEdit: true, visibleTabs: null };

// Each row holds the tool's name, the arguments, the expected payload and the expected faults;
// `expect.anything()` stands where only the fault matters. Sums are worked out: «3*1 200 + 40,5
// руб.» is 3600 + 40.5 = 3640.5. Times are Moscow's, three hours ahead of UTC, so 18:00 is kept as
// 15:00Z. Empty values in an edit are filler and vanish unless `clear` names the field; a
// `quantity` of 0 is dropped beside a new name, but kept when the other fields are empty.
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
  // A text is added to what is there, unless the same call clears it.
  ['UPDATE_TASK_DRAFT', { id: 'т1', description: 'Код 7' }, { id: 'т1', description: 'Код 7', _adds_text: true }, []],
  ['UPDATE_DOCUMENT_DRAFT', { id: 'д1', content: 'Новый', clear: ['content'] }, { id: 'д1', content: 'Новый' }, []],
  [
    'UPDATE_TASK_DRAFT',
    { id: 'т1', due_date: '' },
    { id: 'т1' },
    ['UPDATE_TASK_DRAFT: в вызове нет ни одного изменения. Чтобы очистить поле, назови его в clear'],
  ],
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
    {
      id: 'т1',
      status: 'done',
      assignee_name: 'Анна',
      checklist: [{ text: 'Мыть' }, { text: 'Сушить' }],
      _adds_steps: true,
    },
    [],
  ],
  [
    'UPDATE_TASK_DRAFT',
    { id: 'т1', status: 'cancelled' },
    { id: 'т1', status: 'cancelled' },
    ['UPDATE_TASK_DRAFT: status должно быть одним из todo, in_progress, review, done, blocked'],
  ],
  [
    'UPDATE_ASSET_DRAFT',
    { id: 'с1', name: 'Мочалка', min_quantity: 5, certainty: 'high' },
    { id: 'с1', name: 'Мочалка' },
    [expect.stringContaining('поля min_quantity нет')],
  ],
  ['DROP_TABLE', {}, undefined, ['DROP_TABLE: такого инструмента нет']],
  ['REMEMBER_FACT', 'текст', undefined, ['REMEMBER_FACT: аргументы должны быть объектом']],
])('the call %s %j', (type, given, payload, faults) => {
  // The reader has neither `withIds` nor `dueOf`, so identifiers like «т1» pass unchanged and no
  // earlier deadline plays a part.
  const [read] = readCalls([{ type, given }], modelTools(OWNER), { timeZone: 'Europe/Moscow' });
  // Without an action, as for a tool that was not offered, this is undefined, unlike the payload
  // `{}` of a known tool.
  expect(read.action?.payload).toEqual(payload);
  // Only the words for the model are compared, in order; the `question` for the user is not
  // covered here.
  expect(read.faults.map(({ told }) => told)).toEqual(faults);
});

test('a report is about the day that was named, wherever its reader lives', () => {
  const report = { type: 'GENERATE_DOCUMENT', given: { report: 'money', from: '2026-12-29', to: '2026-12-29' } };
  // Vladivostok is seven hours ahead of Moscow: its midnight of 29 December is still 17:00 of the
  // 28th there. Read by the user's own clock, `from` would therefore come back as 2026-12-28.
  const [{ action }] = readCalls([report], modelTools(OWNER), { timeZone: 'Asia/Vladivostok' });
  expect([action?.payload.from, action?.payload.to].map((day) => toMoscowDate(String(day)))).toEqual([
    '2026-12-29',
    '2026-12-29',
  ]);
});
