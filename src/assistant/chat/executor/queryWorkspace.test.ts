/*
 * Runs workspace questions against a seeded scene and compares counts and wording with figures
 * that can be worked out by hand. The first test is about exact totals and search over many rows,
 * the second about the two halves of a shelf transfer, the last about deadlines seen from several
 * time zones. Each inserts its own rows on top of what `chatScene` provides, so the expected
 * numbers contain both.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { otherHalfId } from '../../../core/records/ids.ts';
import { isTaskOverdue } from '../../../core/tasks/taskFocus.ts';
import { dueAt } from '../../../core/time/dueDates.ts';
import { runWorkspaceQuery } from '../../engine/actions/runQuery.ts';
import { readWorkspaceQuery } from '../../engine/actions/workspaceQuery.ts';
import { momentOf, wallTimeAt } from '../../engine/dates/localTime.ts';
import { chatScene, ids } from '../testing/chatScene.ts';

const scene = await chatScene();
const many = <Row>(count: number, row: (at: number) => Row) => Array.from({ length: count }, (_, at) => row(at));
const MAY = { from: '2025-05-01T00:00:00+03:00', to: '2025-06-01T00:00:00+03:00' };

test('Figures are exact over more rows than a page holds, and more ids than an address', async () => {
  const bolts = many(1100, (at) => ({ id: randomUUID(), name: `Болт ${at}`, quantity: 1, unit: 'кг' }));
  await scene.insert('assets', [
    ...bolts,
    { id: randomUUID(), name: 'Кабель 3х2,5 чёрный со скидкой 5%', quantity: 0, unit: 'м' },
  ]);
  // Each bolt loses 0.1 of its 1 kg, and 1100 × 0.9 gives the 990 kg asked for below. The till
  // receives 1203 × 0.07 = 84.21, of which 1200 × 0.07 = 84 falls in May: the last three rows lie
  // exactly on `MAY.to`, which is no longer part of the period.
  await scene.insert('inventory_events', [
    ...bolts.map(({ id, name }) => ({
      asset_id: id,
      asset_name: name,
      event_type: 'issued',
      quantity_change: 0.1,
      created_at: MAY.from,
    })),
    ...many(1203, (at) => ({
      asset_id: ids.till,
      asset_name: 'Касса',
      event_type: 'received',
      quantity_change: 0.07,
      created_at: at < 1200 ? MAY.from : MAY.to,
    })),
  ]);
  // Of 510 tasks in progress the first is archived, which leaves 509. With the 110 done, Пётр has
  // 619.
  await scene.insert(
    'tasks',
    many(620, (at) => ({
      title: `Дело ${at}`,
      assignee_id: scene.petr.id,
      status: at < 510 ? 'in_progress' : 'done',
      is_archived: at === 0,
    })),
  );

  // The searches have reasons of their own: `%` must match as a plain character, `3*2` must find
  // «3х2,5», and «черный» must find «чёрный». «БОЛТ 10» finds 10, 100 to 109 and 1000 to 1099,
  // which is 1 + 10 + 100 = 111.
  const questions: [Record<string, unknown>, count: number, words: string][] = [
    [{ entity: 'tasks', status: 'in_progress' }, 509, 'Задачи · статус: В работе · за всё время: 509.'],
    [{ entity: 'tasks', assignee_name: 'Пётр', exclude_statuses: ['in_progress'] }, 110, ': 110.'],
    [{ entity: 'tasks', assignee_name: 'Пётр', operation: 'list' }, 619, '• Дело 619'],
    [{ entity: 'tasks', assignee_name: 'Анна' }, 0, 'У этого исполнителя задач'],
    [{ entity: 'assets', domain: 'stock', operation: 'sum' }, 1104, '\n990 кг'],
    [{ entity: 'assets', domain: 'money', operation: 'sum' }, 2, '10084.21 руб (учётная сумма)'],
    [{ entity: 'assets', domain: 'debt', operation: 'list' }, 1, '• Долг Лесторгу · остаток 3000 ₽'],
    [{ entity: 'assets', search: '%' }, 1, ': 1.'],
    [{ entity: 'assets', search: 'я'.repeat(198) }, 0, ''],
    [{ entity: 'assets', search: '3*2' }, 1, ': 1.'],
    [{ entity: 'assets', search: 'черный' }, 1, ': 1.'],
    [{ entity: 'assets', search: 'БОЛТ 10' }, 111, ': 111.'],
    [{ entity: 'inventory_events', domain: 'money', operation: 'sum', ...MAY }, 1200, 'Касса · Приход: 84'],
    [{ entity: 'inventory_events', domain: 'stock', event_types: ['issued'] }, 1101, ': 1101.'],
    [{ entity: 'documents' }, 2, 'Документы · за всё время: 2.'],
    [{ entity: 'comments', id: ids.fence, operation: 'list' }, 0, 'записей нет'],
  ];
  const chat = await scene.openChat();
  for (const [query, count, words] of questions) {
    const result = await chat.execute('QUERY_WORKSPACE', query);
    // Soft, so that one wrong figure doesn't hide the questions after it.
    expect
      .soft([result?.count, result?.summary], JSON.stringify(query))
      .toEqual([count, expect.stringContaining(words)]);
  }

  // A model can't open the records.
  const asked = readWorkspaceQuery({ entity: 'tasks', search: 'Дело 619', operation: 'list' });
  const { summary } = await runWorkspaceQuery(asked, {
    backend: chat.supabase,
    workspaceId: scene.teamId,
    books: { currency: 'RUB', rate: 1 },
    isForModel: true,
    readPeople: async () => [{ id: scene.petr.id, label: 'Пётр Соколов' }],
  });
  expect(summary).toContain('делает Пётр Соколов');

  // With the card deleted, a question limited to money is refused instead of being answered with a
  // total.
  await scene.rows('delete from assets where id = $1', ids.cement);
  await expect(chat.execute('QUERY_WORKSPACE', { entity: 'inventory_events', domain: 'money' })).rejects.toThrow(
    'удалённых позиций',
  );
});

test('What went from shelf to shelf is summed up as one transfer', async () => {
  const [shelf, cement, id] = [randomUUID(), randomUUID(), randomUUID()];
  await scene.insert('asset_sections', [{ id: shelf, name: 'Двор' }]);
  await scene.insert('assets', [{ id: cement, name: 'Цемент М500', quantity: 0, unit: 'шт', section_id: shelf }]);
  const half = { user_id: scene.userId, asset_name: 'Цемент М500', quantity_change: 3 };
  // The halves are paired through `otherHalfId`, so 3 issued and 3 received make one line of 3.
  await scene.insert('inventory_events', [
    { ...half, id, asset_id: ids.cement, event_type: 'issued' },
    { ...half, id: otherHalfId(id), asset_id: cement, event_type: 'received' },
  ]);
  const chat = await scene.openChat();
  const result = await chat.execute('QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum' });
  const sums = String(result?.summary).split('\n').slice(1);
  // The other line, 2 issued, comes from the scene. The bolts of the first test would add lines
  // here, so the match needs those rows gone.
  expect(sums.sort()).toEqual(['Цемент М500 · Выдача: 2', 'Цемент М500 · Перемещение: 3']);
});

test.each(['America/New_York', 'Europe/Berlin', 'Europe/Moscow', 'Asia/Kamchatka'])(
  'In %s the same tasks are late for a question as on their screen',
  async (timeZone) => {
    // 96 hours, from 3 March 00:00 to 6 March 23:00 UTC, each stored in two forms of deadline.
    const hours = many(24 * 4, (at) => new Date(Date.UTC(2026, 2, 3, at)));
    // Each hour has a deadline that is exact; some hours also mean a whole day.
    const dues = hours.flatMap((hour) => [dueAt(hour), hour.toISOString()]);
    await scene.insert(
      'tasks',
      dues.map((due_date) => ({ title: due_date, due_date })),
    );
    const now = new Date('2026-03-05T15:00:00Z');
    // Local midnight differs by zone: in New York it is 5 March 05:00 UTC, while in Kamchatka it
    // is already 6 March, which began on the 5th at 12:00 UTC.
    const today = momentOf({ ...wallTimeAt(now, timeZone), hour: 0, minute: 0 }, timeZone).toISOString();
    const place = {
      backend: (await scene.openChat()).supabase,
      workspaceId: scene.teamId,
      books: { currency: 'RUB', rate: 1 } as const,
      timeZone,
      readPeople: async () => [],
    };
    const titles = async (period: object) => {
      const query = readWorkspaceQuery({ entity: 'tasks', operation: 'list', date_field: 'due_date', ...period });
      return ((await runWorkspaceQuery(query, place)).rows as { title: string }[]).map(({ title }) => title).sort();
    };
    const dayOf = (moment: Date) => moment.toLocaleDateString('sv', { timeZone });
    const isLate = (due: string) => isTaskOverdue(due, 'todo', now, dayOf);
    // The two periods meet at `today`, so each deadline must turn up in just one of them: late
    // before it, not late from it on.
    expect(await titles({ to: today })).toEqual(dues.filter(isLate).sort());
    expect(await titles({ from: today })).toEqual(dues.filter((due) => !isLate(due)).sort());
  },
);
