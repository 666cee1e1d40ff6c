/*
 * Closes tasks through planTaskMaterials and finishTask, then compares the server's stock and its
 * movement rows with what the task says. Each test starts from a new card with 10 in stock, writes
 * material lines into a task's description, opens one or more tabs and finishes the task there.
 * Finishing plans from the task row passed in, so a test that edits a task must pass on the row
 * that the update returns.
 */
import { beforeEach, expect, test } from 'vitest';
import { offlineScene } from '../../testing/offlineDevice.ts';
import { writeTaskResourceLines } from '../description/resourceLines.ts';
import type { ResourceLine } from './resourceLine.ts';

const scene = offlineScene();
let cable = '';

beforeEach(async () => {
  const { data } = await scene.tab.supabase
    .from('assets')
    .insert({ workspace_id: scene.workspaceId, name: 'Кабель', quantity: 10, unit: 'м' })
    .select('id')
    .single();
  cable = data?.id ?? '';
});

/**
 * Runs on call, so the default line carries the card id of the current test. A given field
 * replaces the default, even when it is null or an empty string.
 */
const described = (...lines: Partial<ResourceLine>[]) => {
  const full = { assetName: 'Кабель', assetId: cable, op: 'issued', source: 'Склад', target: 'Лесная', reason: '' };
  return writeTaskResourceLines(
    'Протянуть',
    lines.map((line) => ({ ...full, qty: 1, ...line }) as ResourceLine),
  );
};

async function taskWith(...lines: Partial<ResourceLine>[]) {
  const { data } = await scene.tab.supabase
    .from('tasks')
    .insert({ workspace_id: scene.workspaceId, title: 'Щиток', description: described(...lines) })
    .select()
    .single();
  if (!data) throw new Error('no task');
  return data;
}

async function openTab() {
  const tab = await scene.device.openTab();
  const { planTaskMaterials, loadMovedMaterials } = await import('./plannedMovements.ts');
  const { finishTask } = await import('../workItems/workflow.ts');
  const finish = async (task: Parameters<typeof planTaskMaterials>[0]) =>
    finishTask(task.id, { outcome: null, materials: (await planTaskMaterials(task)).movements });
  return { ...tab, finish, loadMovedMaterials };
}

/**
 * The casts make both values plain numbers, so that toEqual can compare them with literals. A
 * deleted card gives no row at all.
 */
async function stock(): Promise<{ left: number; movements: number }> {
  const { rows } = await scene.server.database.query<{ left: number; movements: number }>(
    `select quantity::float as left, (select count(*)::int from public.inventory_events where asset_id = a.id) as movements
     from public.assets a where id = $1`,
    [cable],
  );
  return rows[0];
}

test('two lines of one item leave the stock once, whoever closes the task and however often', async () => {
  const task = await taskWith({ qty: 2 }, { qty: 3 });
  const { finish } = await openTab();
  const { finish: finishElsewhere } = await openTab();
  // Both tabs derive the same movement ids from task, item and place (0 and 1), so four planned
  // movements must leave two rows: 10 - 2 - 3 = 5.
  const ends = await Promise.all([finish(task), finishElsewhere(task)]);
  expect(ends).toMatchObject([{ status: 'done' }, { status: 'done' }]);
  expect(await stock()).toEqual({ left: 5, movements: 2 });

  // A single comment is expected from two closings, with both lines summed: 2 + 3 = 5.
  const told = await scene.tab.supabase.from('comments').select('content').eq('entity_id', task.id);
  expect(told.data).toEqual([{ content: 'Ресурсы обновлены: 5 × Кабель · Выдача.' }]);
});

// Ten in stock less the first 4 leaves 6. Saying 9 takes 5 more and leaves 1; saying 1 returns 3
// and leaves 9; another place costs a return and a new issue, so three movements with the stock
// still at 6; receiving 2 instead gives 6 + 4 + 2 = 12.
test.each<[string, Partial<ResourceLine>[], { left: number; movements: number }]>([
  ['more', [{ qty: 9 }], { left: 1, movements: 2 }],
  ['less', [{ qty: 1 }], { left: 9, movements: 2 }],
  ['the same in two lines', [{ qty: 3 }, { qty: 1 }], { left: 6, movements: 1 }],
  ['the same to another place', [{ qty: 4, target: 'Садовая' }], { left: 6, movements: 3 }],
  ['back instead of out', [{ qty: 2, op: 'received', source: 'Лесная', target: 'Склад' }], { left: 12, movements: 3 }],
  ['nothing', [], { left: 10, movements: 2 }],
])('a task that moved 4 and is closed again with %s has moved what it says', async (_, lines, expected) => {
  const task = await taskWith({ qty: 4 });
  const { finish, loadMovedMaterials, supabase } = await openTab();
  await finish(task);
  const change = { status: 'todo', description: lines.length > 0 ? described(...lines) : '' };
  const { data: again } = await supabase.from('tasks').update(change).eq('id', task.id).select().single();
  expect(await finish(again!)).toMatchObject({ status: 'done', refusal: null });
  expect(await stock()).toEqual(expected);

  // The net of what was moved must equal the quantities the task now names, however many movements
  // it took.
  const sum = (moved: readonly { qty?: number }[]) => moved.reduce((total, { qty = 0 }) => total + qty, 0);
  expect(sum(await loadMovedMaterials(task.id))).toBe(sum(lines));
});

test.each<[string, Partial<ResourceLine>, string | null]>([
  ['the same', { qty: 4 }, null],
  ['less', { qty: 1 }, null],
  ['more', { qty: 6 }, 'Не нашла «Кабель» на складе'],
  ['the same, named in words', { qty: 4, assetId: null }, null],
])('a task that moved 4 of an item that was deleted since is closed again with %s', async (_, line, refusal) => {
  const task = await taskWith({ qty: 4 });
  const { finish, supabase } = await openTab();
  await finish(task);
  await supabase.from('assets').delete().eq('id', cable);
  // A new card of that name is another item.
  if (line.assetId !== null && !refusal) {
    // Left out for the line named in words: the plan searches current cards by name before the
    // moved items, so this card would be taken for the deleted one.
    await supabase.from('assets').insert({ workspace_id: scene.workspaceId, name: 'Кабель', quantity: 10 });
  }
  const change = { status: 'todo', description: described(line) };
  const { data: again } = await supabase.from('tasks').update(change).eq('id', task.id).select().single();
  expect((await finish(again!)).refusal).toBe(refusal);
  // Counted by task, since stock() starts from the card, which is gone. The single row is the
  // first issue of 4: neither a refusal nor a smaller quantity adds one.
  const { count } = await supabase.from('inventory_events').select('id', { count: 'exact' }).eq('task_id', task.id);
  expect(count).toBe(1);
});

test('a movement that an older device still has in its queue is not written again', async () => {
  const task = await taskWith({ qty: 2 });
  const { finish, flush } = await openTab();
  const { addMovement } = await import('../../warehouse/movements.ts');
  const { uuidOfName } = await import('../../records/uuidOfName.ts');
  // Has to match the mark that planTaskMaterials builds, because the id derived from it with place
  // 0 is what makes both movements one.
  const mark = `task:${task.id}:${cable}`;
  const route = { source_location: 'Склад', target_location: 'Лесная' };
  const queued = {
    ...route,
    asset_id: cable,
    event_type: 'issued',
    quantity_change: 2,
    note: `${mark}\nПо задаче «Щиток»`,
  };
  scene.device.isOnline = false;
  await addMovement(scene.workspaceId, { id: await uuidOfName(`${mark}:0`), ...queued });
  scene.device.isOnline = true;
  await finish(task);
  await flush(scene.workspaceId);
  expect(await stock()).toEqual({ left: 8, movements: 1 });
});

test('an item deleted since is found by its name among all, and nothing is written when something is missing', async () => {
  const { finish } = await openTab();
  const close = async (...lines: Partial<ResourceLine>[]) => (await finish(await taskWith(...lines))).refusal;
  // Both lines count together, 1 + 40 = 41 against 10 in stock, and the line that would fit alone
  // is not written either.
  expect(await close({}, { qty: 40 })).toBe(
    'Нельзя уйти в минус: «Кабель» — на складе 10, пытаетесь списать 41. Уменьшите количество или оформите приход.',
  );
  expect(await close({}, { assetName: 'Труба', assetId: null })).toBe('Не нашла «Труба» на складе');
  expect(await close({}, { target: '' })).toBe('Уточните, откуда и куда идёт «Кабель».');
  expect(await stock()).toEqual({ left: 10, movements: 0 });
  // An id that no card has makes the plan's reader load all cards, and the name then finds the
  // cable.
  expect(await close({ assetId: crypto.randomUUID() })).toBeNull();
  expect(await stock()).toEqual({ left: 9, movements: 1 });
});
