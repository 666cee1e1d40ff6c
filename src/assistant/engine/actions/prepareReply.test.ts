/*
 * Sends whole replies through prepareReply and looks at which actions end up joined, in what order
 * their steps run, and what their payloads then hold. Calls are written as pairs of type and
 * payload, and each resulting action is unfolded into its steps. One table covers grouping and
 * order, another the opening quantity of a new card; single tests check the binding of ids and the
 * flag that shows an action first.
 */
import { expect, test } from 'vitest';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { prepareReply } from './prepareReply.ts';
import { stepsOf } from './steps.ts';

type Call = [type: string, payload: Record<string, unknown>];

const [ITEM, MOVE, TASK] = ['CREATE_ASSET_DRAFT', 'CREATE_INVENTORY_EVENT_DRAFT', 'CREATE_TASK_DRAFT'];
/**
 * The defaults, 5 in and 2 out, are what the opening quantities below are reckoned from; a field
 * in the given payload overrides them.
 */
const received = (payload: object): Call => [MOVE, { event_type: 'received', quantity_change: 5, ...payload }];
const issued = (payload: object): Call => [MOVE, { event_type: 'issued', quantity_change: 2, ...payload }];

/**
 * One inner list per resulting action: joined actions give several steps in running order, and an
 * action left alone gives a list of one.
 */
const prepared = (...calls: Call[]): ProposedAction[][] =>
  prepareReply(calls.map(([type, payload]) => ({ type, payload }))).map(stepsOf);

/**
 * The ids are made afresh on each run, so their shape is checked and not their value.
 */
const ANY_ID = expect.stringMatching(/^[0-9a-f-]{36}$/);

// A joined group takes the place of its latest member, and its steps are sorted by need. In the
// renaming case the assignees of task «u» stay apart although the title matches, because an action
// that has an id is not looked up by name.
test.each<[story: string, calls: Call[], together: string[][]]>([
  [
    'a new item, by its link or its name in any case, and all that moves it',
    [received({ asset_name: 'каски' }), [ITEM, { name: 'Каска', client_ref: 'new' }], issued({ asset_ref: 'new' })],
    [[ITEM, MOVE, MOVE]],
  ],
  [
    'a new shelf and what is put there',
    [
      [ITEM, { name: 'Пиво', section_id: 'Бар' }],
      ['CREATE_ASSET_SECTION_DRAFT', { name: 'бар' }],
    ],
    [['CREATE_ASSET_SECTION_DRAFT', ITEM]],
  ],
  [
    'a shelf, a folder or a task that is renamed, and what speaks of it by its new name',
    [
      ['UPDATE_ASSET_DRAFT', { id: 'a', section_name: 'Бокс' }],
      ['UPDATE_ASSET_SECTION_DRAFT', { id: 's', name: 'Бокс' }],
      ['UPDATE_DOCUMENT_DRAFT', { id: 'd', parent_title: 'Бумаги' }],
      ['UPDATE_DOCUMENT_DRAFT', { id: 'f', title: 'Бумаги' }],
      ['UPDATE_TASK_DRAFT', { id: 't', title: 'Побелка' }],
      ['UPDATE_TASK_ASSIGNEES', { title_match: 'побелка', assignee_names: 'Пётр' }],
      ['UPDATE_TASK_ASSIGNEES', { id: 'u', title_match: 'побелка', assignee_names: 'Пётр' }],
    ],
    [
      ['UPDATE_ASSET_SECTION_DRAFT', 'UPDATE_ASSET_DRAFT'],
      ['UPDATE_DOCUMENT_DRAFT', 'UPDATE_DOCUMENT_DRAFT'],
      ['UPDATE_TASK_DRAFT', 'UPDATE_TASK_ASSIGNEES'],
      ['UPDATE_TASK_ASSIGNEES'],
    ],
  ],
  [
    'a movement that is deleted, and the one that takes its place',
    [issued({ asset_id: 'a' }), ['DELETE_INVENTORY_EVENT_DRAFT', { id: 'm' }]],
    [['DELETE_INVENTORY_EVENT_DRAFT', MOVE]],
  ],
  [
    'a new account and the money that comes there',
    [
      [ITEM, { name: 'Сейф', asset_kind: 'cash' }],
      ['TRANSFER_MONEY', { from_asset_id: 'till', to_asset_id: 'Сейф', quantity_change: 5 }],
    ],
    [[ITEM, 'TRANSFER_MONEY']],
  ],
  [
    'tasks of which one waits for the other',
    [
      [TASK, { title: 'Покрасить', depends_on: ['Купить краску'] }],
      [TASK, { title: 'Купить краску' }],
    ],
    [[TASK, TASK]],
  ],
  [
    'a task that closes, its outcome and what was used for it',
    [
      ['UPDATE_TASK_DRAFT', { id: 't', status: 'done' }],
      ['ADD_TASK_COMMENT', { id: 't', content: 'Сделали' }],
      ['UPDATE_TASK_RESOURCES', { id: 't', items: [{ asset_id: 'a', quantity: 2 }] }],
    ],
    [['ADD_TASK_COMMENT', 'UPDATE_TASK_RESOURCES', 'UPDATE_TASK_DRAFT']],
  ],
  [
    'what is about other records stays alone, in its order',
    [
      received({ asset_id: 'a' }),
      [ITEM, { name: 'Каска' }],
      issued({ asset_name: 'Касса' }),
      ['ADD_TASK_COMMENT', { id: 't', content: 'Ждём' }],
    ],
    [[MOVE], [ITEM], [MOVE], ['ADD_TASK_COMMENT']],
  ],
])('%s', (_, calls, together) =>
  expect(prepared(...calls).map((steps) => steps.map(({ type }) => type))).toEqual(together),
);

test('every step names the new record by the id that it will have', () => {
  const [[item, receipt]] = prepared([ITEM, { name: 'Каска', client_ref: 'new' }], received({ asset_ref: 'new' }));
  // An exact match: client_ref has to be gone once the id is set, and the receipt of 5 leaves the
  // opening quantity at 0.
  expect(item.payload).toEqual({ name: 'Каска', id: ANY_ID, quantity: 0 });
  expect(receipt.payload).toMatchObject({ asset_id: item.payload.id, quantity_change: 5 });
  // Checked separately, since toMatchObject would let a leftover link pass.
  expect(receipt.payload).not.toHaveProperty('asset_ref');
});

// A stated quantity equal to what came is taken as the same goods: 5 - 5 = 0. Without one, the
// card opens with what leaves beyond what came: 2 out gives 2, but 5 in and 2 out gives 0. A
// different count, such as 12, is kept.
test.each<[story: string, quantity: number | undefined, moves: Call[], opening: number]>([
  ['what came is counted once', 5, [received({ asset_name: 'Каска' })], 0],
  ['what leaves was there', undefined, [issued({ asset_name: 'Каска' })], 2],
  ['what came first is enough', undefined, [received({ asset_name: 'Каска' }), issued({ asset_name: 'Каска' })], 0],
  [
    'so is money that came from another account',
    5,
    [['TRANSFER_MONEY', { to_asset_id: 'Каска', quantity_change: 5 }]],
    0,
  ],
  ['a count of its own holds', 12, [issued({ asset_name: 'Каска' })], 12],
])('%s', (_, quantity, moves, opening) => {
  // An undefined quantity leaves the field out altogether. The card is the first step of the first
  // action because the moves need it.
  const [[item]] = prepared([ITEM, { name: 'Каска', ...(quantity && { quantity }) }], ...moves);
  expect(item.payload.quantity).toBe(opening);
});

test('one doubtful step shows them all first', () => {
  const actions = [
    { type: ITEM, payload: { name: 'Каска' }, shown_first: true },
    { type: MOVE, payload: { event_type: 'received', quantity_change: 5, asset_name: 'Каска' } },
  ];
  // The joined action bears the type of its last step, the movement, yet keeps the flag that was
  // set on the card alone.
  expect(prepareReply(actions)).toMatchObject([{ type: MOVE, shown_first: true }]);
});
