import { expect, test } from 'vitest';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { asMeant } from './asMeant.ts';
import { stillToDo } from './stillToDo.ts';

const card = (id: string, name: string, quantity: number, section_id: string | null, kind = 'goods') =>
  ({ id, name, quantity, section_id, kind, unit: 'шт', status: 'available' }) as Asset;
const assets = [
  card('flour', 'Мука ржаная', 40, 'pantry'),
  card('tray', 'Поднос', 6, 'pantry'),
  card('tray2', 'Поднос', 3, 'hall'),
  card('till', 'Касса', 1000, null, 'account'),
  card('safe', 'Сейф', 0, null, 'account'),
  card('debt', 'Долг мельнице', 500, null, 'debt'),
];
const sections = [
  { id: 'pantry', name: 'Кладовая' },
  { id: 'hall', name: 'Зал' },
] as AssetSection[];

const tasks = [{ id: 'oven', title: 'Вызвать мастера к печи', status: 'todo' }];

const EDIT = 'UPDATE_ASSET_DRAFT';
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
const CREATE = 'CREATE_ASSET_DRAFT';
const received = (asset_id: string, quantity_change: number) => [
  MOVE,
  expect.objectContaining({ event_type: 'received', asset_id, quantity_change }),
];

test.each<[text: string, type: string, payload: Record<string, unknown>, ...meant: unknown[]]>([
  ['Завезли пятнадцать мешков муки', EDIT, { id: 'flour', quantity: 15 }, received('flour', 15)],
  ['Подвезли ещё 10 муки', EDIT, { id: 'flour', quantity: 50 }, received('flour', 10)],
  ['Привезли муку, теперь её 55', EDIT, { id: 'flour', quantity: 55 }, [EDIT, { id: 'flour', quantity: 55 }]],
  ['Муки осталось 12', EDIT, { id: 'flour', quantity: 12 }, [EDIT, { id: 'flour', quantity: 12 }]],
  [
    'Забрали 5 кг муки в пекарню',
    EDIT,
    { id: 'flour', quantity: 35 },
    [
      MOVE,
      {
        event_type: 'issued',
        quantity_change: 5,
        asset_id: 'flour',
        source_location: 'Кладовая',
        target_location: 'пекарню',
      },
    ],
  ],
  [
    'Два мешка муки промокли, выбросили',
    EDIT,
    { id: 'flour', quantity: 38 },
    [MOVE, expect.objectContaining({ event_type: 'written_off', quantity_change: 2 })],
  ],
  [
    'Отдай Рустаму два подноса',
    MOVE,
    { event_type: 'received', asset_id: 'flour', quantity_change: 2 },
    [MOVE, expect.objectContaining({ _to_confirm: true })],
  ],
  [
    'Выдали Рустаму два подноса',
    MOVE,
    { event_type: 'received', asset_id: 'flour', quantity_change: 2, target_location: 'Рустам' },
    [MOVE, expect.objectContaining({ event_type: 'issued', target_location: 'Рустам', _to_confirm: true })],
  ],
  [
    'Привезли на стройку 2 мешка муки',
    MOVE,
    { event_type: 'issued', asset_id: 'flour', quantity_change: 2, target_location: 'Стройка' },
    [MOVE, expect.objectContaining({ event_type: 'issued', _to_confirm: true })],
  ],
  [
    'Спиши 2 кг муки, отсырела',
    MOVE,
    { event_type: 'issued', asset_id: 'flour', quantity_change: 2 },
    [MOVE, expect.objectContaining({ event_type: 'written_off', note: 'отсырела' })],
  ],
  [
    'Отдали мельнице 200',
    MOVE,
    { event_type: 'received', asset_id: 'debt', quantity_change: 200 },
    'С какого счёта: Касса, Сейф?',
  ],
  [
    'Заняли у мельницы ещё 200 в кассу',
    MOVE,
    { event_type: 'received', asset_id: 'debt', quantity_change: 200 },
    [MOVE, { event_type: 'received', asset_id: 'debt', quantity_change: 200 }],
  ],
  [
    'Мастера пока отложи',
    'CREATE_TASK_DRAFT',
    { title: 'Отложить вызов мастера' },
    ['UPDATE_TASK_DRAFT', { id: 'oven', status: 'blocked' }],
  ],
  [
    'Мастера пока не надо',
    'CREATE_TASK_DRAFT',
    { title: 'Отложить мастера' },
    'Задача «Вызвать мастера к печи» уже есть.',
  ],
  [
    'Мастера отмени',
    'CREATE_TASK_DRAFT',
    { title: 'Отменить вызов мастера' },
    'Задача «Вызвать мастера к печи» уже есть.',
  ],
  [
    'Печь передвинуть бы',
    'CREATE_TASK_DRAFT',
    { title: 'Передвинуть печь' },
    ['CREATE_TASK_DRAFT', { title: 'Передвинуть печь' }],
  ],
  [
    'Заплатили мельнице 200 из кассы',
    MOVE,
    { event_type: 'received', asset_id: 'debt', quantity_change: 200 },
    ['PAY_DEBT', { quantity_change: 200, debt_asset_id: 'debt', cash_asset_id: 'till' }],
  ],
  ['Купили 8 кг ржаной муки', CREATE, { name: 'мука ржаная', quantity: 8 }, received('flour', 8)],
  ['Заведи муку ржаную', CREATE, { name: 'Мука ржаная' }, 'Позиция «Мука ржаная» уже есть.'],
  [
    'Поступили подносы на веранду, 4',
    CREATE,
    { name: 'Скатерть', quantity: 4 },
    [CREATE, { name: 'Скатерть', quantity: 4 }],
  ],
  [
    'Спиши 1 поднос',
    MOVE,
    { event_type: 'written_off', asset_id: 'tray', quantity_change: 1 },
    'Какая позиция: Поднос',
  ],
  [
    'Спиши 1 поднос из зала',
    MOVE,
    { event_type: 'written_off', asset_id: 'tray', quantity_change: 1 },
    [MOVE, { event_type: 'written_off', asset_id: 'tray2', quantity_change: 1 }],
  ],
  [
    'Убери 300 из кассы в сейф',
    MOVE,
    {
      event_type: 'issued',
      asset_id: 'till',
      quantity_change: 300,
      source_location: 'Касса',
      target_location: 'Сейф',
    },
    ['TRANSFER_MONEY', { quantity_change: 300, from_asset_id: 'till', to_asset_id: 'safe' }],
  ],
  [
    'Отдали мельнице 200',
    'TRANSFER_MONEY',
    { quantity_change: 200, from_asset_id: 'till', to_asset_id: 'debt' },
    ['PAY_DEBT', { quantity_change: 200, debt_asset_id: 'debt', cash_asset_id: 'till' }],
  ],
  ['Удали эту задачу', 'ARCHIVE_TASKS_BATCH', { ids: ['t'], all: true }, ['ARCHIVE_TASKS_BATCH', { ids: ['t'] }]],
])('«%s» sent as %s', (text, type, payload, ...meant) => {
  const { actions, question } = asMeant([{ type, payload }], { text, earlier: '', assets, sections, tasks });
  const told = actions.map((action) => [action.type, action.payload]);
  if (typeof meant[0] === 'string') expect([told, question]).toEqual([[], expect.stringContaining(meant[0])]);
  else expect([told, question]).toEqual([meant, null]);
});

test('after «дальше» nothing is booked a second time, and a new order may repeat an old one', () => {
  const payload = { event_type: 'received', asset_id: 'flour', quantity_change: 5 };
  const done = [{ type: MOVE, payload: { ...payload, asset_name: 'Мука ржаная' } }];
  const again = [
    { type: MOVE, payload },
    { type: MOVE, payload: { ...payload, asset_id: 'tray' } },
  ];
  expect(stillToDo(again, 'дальше', done)).toEqual([again[1]]);
  expect(stillToDo(again, 'привезли ещё 5 муки', done)).toEqual(again);
});
