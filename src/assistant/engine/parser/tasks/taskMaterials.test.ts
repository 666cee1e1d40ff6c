/*
 * Follows orders to prepare goods from their wording to the stock lines of a task, and through the
 * questions asked on the way. Single orders go straight to `parseLocalIntent`; where an answer is
 * needed, `converse` carries the dialogue from one `say` to the next, so the order of those calls
 * matters. Each test builds its own context, so no answer leaks into another test.
 */
import { expect, test } from 'vitest';
import { readTaskResourceLines } from '../../../../core/tasks/description/resourceLines.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { converse } from '../../testing/converse.ts';
import type { IntentContext } from '../intentTypes.ts';
import { parseLocalIntent } from '../parseLocalIntent.ts';
import { whichOf } from './whichCard.ts';

const card = (id: string, name: string, status = 'available', section_id: string | null = null) =>
  ({ id, name, status, section_id, unit: 'шт', category: 'material' }) as Asset;

/**
 * The cards are chosen to collide: two «Кабель ВВГ» differ by status, two «Розетка» by section,
 * while «Лампа» fits one card and raises no question of which. The fixed clock reads 10:00 in
 * Moscow, so «завтра» doesn't depend on the day of the run.
 */
const context = (): IntentContext => ({
  workspaceId: 'ws',
  now: new Date('2026-03-09T07:00:00Z'),
  timeZone: 'Europe/Moscow',
  sections: [{ id: 's1', name: 'Склад' } as AssetSection, { id: 's2', name: 'Гараж' } as AssetSection],
  assets: [
    card('k1', 'Кабель ВВГ'),
    card('k2', 'Кабель ВВГ', 'written_off'),
    card('r1', 'Розетка', 'available', 's1'),
    card('r2', 'Розетка', 'available', 's2'),
    card('l1', 'Лампа'),
  ],
  events: [],
});

// The lamp is settled at once, but the cable fits k1 and k2, so the task comes only after «из
// наличия» picks the available k1. The payload's own asset fields hold the first line; the full
// list is read back from the description.
test('a task that names what to prepare', () => {
  const order = 'Семёну завтра задачу подготовить 5 лампа и 3 кабель ввг со склада на объект';
  const say = converse(context());
  say(order);
  const task = say('из наличия')?.actions[0].payload;
  expect(task).toMatchObject({ title: 'Подготовить', assignee_name: 'Семёну', asset_id: 'l1', quantity: 5 });
  expect(readTaskResourceLines('', String(task?.description))).toMatchObject([
    { qty: 5, assetId: 'l1', op: 'issued' },
    { qty: 3, assetId: 'k1', op: 'issued' },
  ]);
  // The word «задаче» beside a stock name doesn't make an order out of a question.
  expect(parseLocalIntent('сколько кабеля осталось на складе по задаче', context())).toBeNull();
});

test.each([
  'создай задачу Семёну подготовить 5 ламп со склада на объект',
  'поставь Семёну задачу: подготовить 5 ламп со склада на объект',
  'создай задачу: Семёну подготовить 5 ламп со склада на объект',
  'задача Семёну подготовить 5 ламп со склада на объект',
  'Семёну завтра подготовить 5 ламп со склада на объект',
])('a task that names a single item goes to whom it was given: %s', (order) => {
  expect(parseLocalIntent(order, context())?.actions[0].payload).toMatchObject({
    title: 'Подготовить 5 ламп со склада на объект',
    assignee_name: 'Семёну',
    asset_id: 'l1',
    quantity: 5,
  });
});

// Lines are resolved in the order they are listed, so the cable's question comes before the
// socket's. The finished action keeps the original order as its message, not the last answer.
test('each name that fits several cards is asked about, then the task comes with the chosen ones', () => {
  const say = converse(context());
  const order = 'создай задачу: подготовить 5 кабель ввг и 3 розетка со склада на объект, приоритет высокий';
  expect(say(order)?.say).toBe('кабель ввг есть в наличии и в списанных. Какой брать?');
  expect(say('со склада из карточек')?.say).toBe('розетка в нескольких разделах. Какой брать?');
  const result = say('из гаража');
  expect(result?.say).toBe('Ставлю задачу «Подготовить».');
  expect(result?.actions[0]).toMatchObject({
    message: order,
    payload: { priority: 'high', asset_id: 'k1', asset_name: 'Кабель ВВГ', quantity: 5, event_type: 'issued' },
  });
  // The second line has no asset field of its own in the payload, so the chosen r2 shows only in
  // the description.
  expect(result?.actions[0].payload.description).toContain('"id":"r2"');
});

test('goods that are to be prepared behind another order make no task of both', () => {
  const result = parseLocalIntent('выдай 2 лампы со склада на объект и подготовь 3 лампы', context());
  expect(result?.actions ?? []).toEqual([]);
});

test('another order is no answer, and drops the question', () => {
  const say = converse(context());
  say('создай задачу: подготовить 5 кабель ввг и 3 лампа со склада на объект');
  const result = say('выдай 2 лампы со склада на объект');
  expect(result?.actions[0]).toMatchObject({ type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: { asset_id: 'l1' } });
});

test('without its places the task is asked about, not made', () => {
  expect(parseLocalIntent('создай задачу: подготовить 5 лампа', context())).toMatchObject({
    say: 'Откуда выдаём «Лампа» и куда/кому передаём?',
    actions: [],
  });
});

// Only the two cable cards are offered; an undefined id means that the answer settled nothing.
test.each([
  ['из списанных', 'k2'],
  ['в наличии', 'k1'],
  ['а что с отчётом', undefined],
  ['', undefined],
])('«%s» chooses %s', (answer, id) => {
  expect(whichOf(context().assets.slice(0, 2))(answer, false)?.id).toBe(id);
});
