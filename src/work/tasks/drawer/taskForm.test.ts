/*
 * Pins down how a stored task becomes an editable form, and how an edited form becomes a patch, a
 * fault message or history entries. The cases mostly start from one shared row, lay a few changed
 * fields over its form and compare the whole outcome, so an unexpected column in a patch fails
 * just as a missing one does. Later groups cover repeats, references within a workspace and the
 * merge of two people's edits. Nothing here renders a card or calls a server.
 */
import { describe, expect, test } from 'vitest';
import { carryOver } from '../../../core/records/carryOver.ts';
import {
  readResourceFailure,
  writeResourceFailure,
  writeTaskResourceLines,
} from '../../../core/tasks/description/resourceLines.ts';
import { writeTaskContext } from '../../../core/tasks/description/taskContext.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import type { RepeatRule, Task } from '../../../core/tasks/taskTypes.ts';
import { checkTaskForm } from './checkTaskForm.ts';
import { taskChanges } from './taskChanges.ts';
import { formOfTask, type TaskForm, taskPatch } from './taskForm.ts';

/**
 * Has no `key`, because keys are given when a form reads the line back. No list of assets below
 * contains 'cable', which the case of the vanished item relies on.
 */
const CABLE: ResourceLine = {
  qty: 2,
  assetName: 'Кабель',
  assetId: 'cable',
  op: 'issued',
  source: 'Склад',
  target: 'Лесная',
  reason: '',
};

/**
 * The description carries three hidden parts: a place, one material and a failure note. The due
 * date falls on the 31st, the same day as `month_day`, so a moved date can be seen to move the
 * rule or leave it alone.
 */
const TASK = {
  id: 'task',
  workspace_id: 'space',
  title: 'Собрать щиток',
  description: writeResourceFailure(
    writeTaskResourceLines(writeTaskContext('Проверить узо', { object: 'Лесная 12' }), [CABLE]),
    'нет сети',
  ),
  status: 'todo',
  due_date: '2026-01-31T15:00:00+00:00',
  estimated_hours: 1.5,
  checklist: [{ id: '1', text: 'Замер', done: false }],
  repeat_rule: { interval: 1, frequency: 'monthly', month_day: 31 },
  depends_on: [],
} as unknown as Task;

/**
 * The form opens without assignees, so a changed status counts as the task's own unless a case
 * adds people.
 */
const edited = (changes: Partial<TaskForm>, task = TASK): Partial<Task> =>
  taskPatch({ ...formOfTask(task, []), ...changes }, task);

// The absent columns are undefined here. The form fills them with defaults, and the patch must not
// send those defaults back.
test('a task that waits on the device has only the columns that were filled in', () => {
  const { id, workspace_id, title } = TASK;
  const waiting = { id, workspace_id, title, status: 'todo', description: '' } as Task;
  expect(edited({ title: 'Щиток' }, waiting)).toEqual({ title: 'Щиток' });
  expect(formOfTask(waiting, []).hours).toBe('');
});

describe('only what an edit has changed is written', () => {
  // Each row gives an edit and the patch expected from it. '1,5' is read as the stored 1.5, and
  // both spellings of the due date name the same minute, so neither is written. The rule chosen
  // anew lists its fields in another order, which is no change either.
  test.each<[string, Partial<TaskForm>, Partial<Task>]>([
    ['nothing', {}, {}],
    ['the same moment in other words', { dueDate: '2026-01-31T15:00:00.000Z', hours: '1,5' }, {}],
    ['blanks around the title', { title: ' Собрать щиток ' }, {}],
    [
      'the same rule, chosen anew',
      { repeat: { frequency: 'monthly', interval: 1, month_day: 31 }, title: 'Щиток' },
      { title: 'Щиток' },
    ],
    ['no hours', { hours: '' }, { estimated_hours: null }],
    ['a status', { status: 'in_progress' }, { status: 'in_progress' }],
    ['a status that follows the answers', { status: 'in_progress', assigneeIds: ['anna'] }, {}],
    ['a finished task, which has gates to pass', { status: 'done' }, {}],
  ])('%s', (_, changes, patch) => expect(edited(changes)).toEqual(patch));

  test('another text keeps place, materials and the note of a failure', () => {
    // The fallback only satisfies the optional type: if no description were patched, the empty
    // string would fail both expectations.
    const { description = '' } = edited({ description: 'Проверить УЗО' });
    const after = formOfTask({ ...TASK, description }, []);
    expect(after).toEqual({ ...formOfTask(TASK, []), description: 'Проверить УЗО' });
    // The note is no field of the form, so comparing forms cannot show its loss. It has to be read
    // from the raw description.
    expect(readResourceFailure(description)).toBe('нет сети');
  });

  test('materials that were guessed from its words can be removed for good', () => {
    const task = { ...TASK, title: 'Подготовить 3 договора', description: '' };
    // The empty list must leave a trace in the description, or the next reading would find the 3
    // contracts in the title again.
    const removed = { ...task, ...edited({ resLines: [] }, task) };
    // Starts from the row that the first edit produced, to show that rewriting the text keeps the
    // removal.
    const rewritten = { ...removed, ...edited({ description: 'До обеда' }, removed) };
    expect(formOfTask(rewritten, [])).toMatchObject({ description: 'До обеда', resLines: [] });
  });

  test('materials that stand in the words of a task stay there until they are changed', () => {
    const task = { ...TASK, title: 'Подготовь 5 досок', description: '' };
    expect(formOfTask(task, []).resLines).toHaveLength(1);
    // Form and baseline both take the line from the old title, so the lists are equal and no
    // description is written along with the new title.
    expect(edited({ title: 'Подготовь 5 досок!' }, task)).toEqual({ title: 'Подготовь 5 досок!' });
  });
});

describe('a repeat that moves', () => {
  const dueDate = '2026-02-05T15:00:00.000Z';
  const rule = { interval: 1, frequency: 'monthly' } as const;

  test('takes its series along, or goes alone', () => {
    // The series follows the new date: the 31st becomes the 5th.
    expect(edited({ dueDate }).repeat_rule).toEqual({ ...rule, month_day: 5 });
    // The series stays on the 31st, and `scheduled_due` keeps the date from which this one repeat
    // was moved.
    expect(edited({ dueDate, moveOnly: true }).repeat_rule).toEqual({
      ...rule,
      month_day: 31,
      scheduled_due: TASK.due_date,
    });
  });

  test('moved alone a second time, it still counts from the series', () => {
    // One day before the stored due date, so this repeat was already moved once and its form opens
    // with `moveOnly` set.
    const scheduled_due = '2026-01-30T15:00:00+00:00';
    const moved = { ...TASK, repeat_rule: { ...rule, scheduled_due } };
    // `scheduled_due` must stay on the 30th. Replacing it with the 31st, the date of the first
    // move, would put a `repeat_rule` into the patch.
    expect(edited({ dueDate }, moved)).toEqual({ due_date: dueDate });
    expect(edited({ moveOnly: false }, moved)).toEqual({ repeat_rule: rule });
  });
});

describe('what a task refers to lies in its space', () => {
  const around = { workspaceId: 'space', tasks: [TASK], assets: [], peopleOptions: [{ id: 'anna' }], canAssign: true };
  // `assets` is empty, so the cable would make the valid rows fail as well.
  const form = { ...formOfTask(TASK, []), resLines: [] };

  // A null means that the form may be saved. The cable of the last row is missing from the assets
  // too, so that row also fixes an order: the quantity is reported before the vanished item.
  test.each<[string, Partial<TaskForm>, string | null]>([
    ['a member', { assigneeIds: ['anna'] }, null],
    ['a stranger', { assigneeIds: ['zoe'] }, 'Выберите участников этого пространства'],
    ['another task', { dependencies: ['task'] }, null],
    ['a task elsewhere', { dependencies: ['other'] }, 'Связанная задача недоступна в этом пространстве.'],
    ['no number of hours', { hours: 'час' }, 'Укажите длительность от 0 до 168 часов.'],
    [
      'an item that is gone',
      { resLines: [CABLE] },
      'Выбранная позиция недоступна в этом пространстве. Выберите её заново.',
    ],
    ['material without a quantity', { resLines: [{ ...CABLE, qty: 0 }] }, 'Укажите количество каждого материала'],
  ])('%s', (_, changes, fault) => expect(checkTaskForm('new', { ...form, ...changes }, around)).toBe(fault));

  test('nobody is asked to clear up what they did not touch', () => {
    // Each of these three values is a fault in the table above. Passed both as the form and as its
    // opening state, they count as untouched.
    const old = { ...form, assigneeIds: ['zoe'], dependencies: ['other'], resLines: [CABLE] };
    expect(checkTaskForm('task', old, { ...around, canAssign: false }, old)).toBeNull();
  });
});

test('the history tells each change with both values, also what the description hides', () => {
  const before = formOfTask(TASK, []);
  const after = { ...before, objectContext: 'Садовая 3', resLines: [{ ...CABLE, qty: 10 }], title: 'Щиток' };
  // The order of the entries is part of the expectation, and does not follow the order in which
  // the fields were set.
  expect(taskChanges(before, after, [])).toEqual([
    { field: 'title', old_value: 'Собрать щиток', value: 'Щиток' },
    { field: 'object', old_value: 'Лесная 12', value: 'Садовая 3' },
    {
      field: 'materials',
      old_value: '2 × Кабель · Выдача (Склад → Лесная)',
      value: '10 × Кабель · Выдача (Склад → Лесная)',
    },
  ]);
  // Words that only sound like materials are none.
  const guessed = formOfTask({ ...TASK, description: '', title: 'Подготовить 3 договора' }, []);
  // The patch does store such a removal, as tested above, but the history has no entry for it.
  expect(taskChanges(guessed, { ...guessed, resLines: [] }, [])).toEqual([]);
});

// Each part is laid over a monthly rule on the 31st. The weekly rule still carries that
// `month_day`, and its text has to leave it out.
test.each<[string, Partial<RepeatRule> | null, string]>([
  ['how often', { interval: 2 }, 'Раз в 2 месяца, 31-го числа'],
  ['on which day', { month_day: 5 }, 'Каждый месяц, 5-го числа'],
  ['in other steps', { frequency: 'weekly', interval: 5 }, 'Раз в 5 недель'],
  ['until when', { until: '2026-12-31' }, 'Каждый месяц, 31-го числа, до 31.12.2026'],
  ['this time alone', { scheduled_due: '2026-03-31' }, 'Каждый месяц, 31-го числа, этот раз перенесён с 31.03.2026'],
  ['no more', null, 'Не повторять'],
])('the history tells what of a repetition has changed: %s', (_, changed, value) => {
  const before = formOfTask(TASK, []);
  // A null passes through `&&` unchanged and stands for a repeat that was removed.
  const repeat = changed && { ...before.repeat!, ...changed };
  expect(taskChanges(before, { ...before, repeat }, [])).toEqual([
    { field: 'repeat_rule', old_value: 'Каждый месяц, 31-го числа', value },
  ]);
});

test('two people who change, replace and remove materials of one task change the same lines', () => {
  const SAND: ResourceLine = { ...CABLE, assetId: 'sand', assetName: 'Песок' };
  // Two lines share the asset 'cable', with quantities 2 and 5, so the asset alone cannot tell
  // which line somebody changed.
  const before = { ...TASK, description: writeTaskResourceLines('', [CABLE, { ...CABLE, qty: 5 }, SAND]) };
  // The row as the other person leaves it, made through the same form and patch as an ordinary
  // save.
  const saved = (change: (lines: readonly ResourceLine[]) => ResourceLine[]): Task => {
    const form = formOfTask(before, []);
    return { ...before, ...taskPatch({ ...form, resLines: change(form.resLines) }, before) };
  };
  const form = formOfTask(before, []);
  // The unsaved side: quantities 2, 5 and 2 become 3, 6 and 3.
  const typed = form.resLines.map((line) => ({ ...line, qty: line.qty + 1 }));
  const after = (change: Parameters<typeof saved>[0]) => {
    const edit = carryOver({ baseline: before, form: { ...form, resLines: typed } }, saved(change), (task) =>
      formOfTask(task, []),
    );
    return [edit.form.resLines.map(({ qty, assetName }) => `${qty} ${assetName}`).join(), edit.replacesOthers === true];
  };
  // Both changed the same quantity, to 4 there and to 3 here. The typed 3 stays, and the flag
  // tells that it replaces another's value.
  expect(after(([first, ...rest]) => [{ ...first, qty: 4 }, ...rest])).toEqual(['3 Кабель,6 Кабель,3 Песок', true]);
  // Different fields of one line merge, their asset with the typed quantity, so nothing is
  // replaced.
  expect(after(([first, ...rest]) => [{ ...first, assetId: 'pipe', assetName: 'Труба' }, ...rest])).toEqual([
    '3 Труба,6 Кабель,3 Песок',
    false,
  ]);
  // A line removed there but changed here comes back at the end, and is flagged.
  expect(after(([, ...rest]) => rest)).toEqual(['6 Кабель,3 Песок,3 Кабель', true]);
  // The added sand has a key of its own, so it stays apart from the typed one and keeps its
  // quantity of 2.
  expect(after((lines) => [...lines, { ...SAND, key: 'new:1' }])).toEqual(['3 Кабель,6 Кабель,3 Песок,2 Песок', false]);
});
