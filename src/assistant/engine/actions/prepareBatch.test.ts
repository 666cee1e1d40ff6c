/*
 * Runs small replies through prepareActionBatch and checks the payloads that come back, in their
 * final order. Two short helpers build the cards and movements, and a fixed id generator makes new
 * ids predictable. The cases cover binding by link and by name, opening quantities, order, and
 * problems that are written into a payload instead of thrown.
 */
import { expect, test } from 'vitest';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { prepareActionBatch } from './prepareBatch.ts';

const ID = '6f9619ff-8b86-4011-b42d-00c04fc964ff';
const item = (payload: ActionPayload): ProposedAction => ({ type: 'CREATE_ASSET_DRAFT', payload });
const event = (payload: ActionPayload): ProposedAction => ({
  type: 'CREATE_INVENTORY_EVENT_DRAFT',
  payload: { event_type: 'issued', quantity_change: 1, ...payload },
});

/**
 * Cards without a valid id of their own all get this one, so two new cards in a case differ by
 * name or link, not by id.
 */
const prepare = (...actions: ProposedAction[]) => prepareActionBatch(actions, () => ID).map(({ payload }) => payload);

test('a new item comes first, with what leaves it at once as its quantity', () => {
  const given = [
    event({ asset_name: 'дрель', quantity_change: 2 }),
    item({ name: 'Дрель' }),
    event({ asset_ref: 'Дрель', quantity_change: 3 }),
  ];
  given[1].payload.client_ref = 'Дрель';
  const [card, first, second] = prepare(...given);
  // The card came without a quantity, so it takes what leaves: 2 + 3 = 5.
  expect(card).toMatchObject({ id: ID, name: 'Дрель', quantity: 5 });
  expect(first).toMatchObject({ asset_id: ID, asset_name: 'Дрель', _depends_on_asset_id: ID });
  expect(second).toMatchObject({ asset_id: ID, quantity_change: 3 });
  // Binding works on copied payloads, so the caller's actions must stay as they were.
  expect(given[0].payload.asset_id).toBeUndefined();
});

// The number is a position in the result, where a card stands before the movements bound to it.
test.each([
  [
    'a receipt starts from nothing',
    [item({ name: 'А' }), event({ event_type: 'received', asset_name: 'А' })],
    0,
    { quantity: 0 },
  ],
  [
    'a given id that is none becomes the link',
    [item({ name: 'А', id: 'new1' }), event({ asset_ref: 'new1' })],
    1,
    { asset_id: ID },
  ],
  [
    'two items of one name are a question',
    [item({ name: 'А' }), item({ name: 'а' }), event({ asset_name: 'А' })],
    2,
    { _dependency_error: 'Неясно, к какой новой позиции относится операция «А».' },
  ],
  [
    'a link to nothing is said',
    [event({ asset_ref: 'x' })],
    0,
    { _dependency_error: 'Не нашла создаваемую позицию по ссылке «x».' },
  ],
  [
    'a transfer is one operation',
    [item({ name: 'А' }), event({ asset_name: 'А', note: ' [перевод] Сбер' })],
    1,
    { _validation_error: expect.stringContaining('Перевод выполняется одной операцией') },
  ],
  [
    'a wrong quantity is said',
    [item({ name: 'А', quantity: -1 })],
    0,
    { name: 'А', id: ID, _validation_error: 'Уточни количество для «А».' },
  ],
])('%s', (_, actions, index, expected) => expect(prepare(...actions)[index]).toMatchObject(expected));

test('what depends on nothing keeps its order and its fields', () => {
  const events = [event({ asset_id: 'a1' }), event({ asset_id: 'a2' })];
  expect(prepareActionBatch(events)).toEqual(events);
});
