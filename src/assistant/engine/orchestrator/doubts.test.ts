import { expect, test } from 'vitest';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { card } from '../testing/shop.ts';
import { doubtsOf } from './doubts.ts';
import type { ProposedAction } from './requestTypes.ts';
import { type JudgedRecords, onlyAsks, peopleNamed } from './said.ts';

const assets: Asset[] = [
  card('drill', 'Дрель', 'шт', { quantity: 5 }),
  card('steel', 'Трос стальной', 'м', { quantity: 80 }),
  card('nylon', 'Трос капроновый', 'м', { quantity: 60 }),
  card('safe', 'Сейф', '₽', { quantity: 41_000 }),
  card('bank', 'Расчётный счёт', '₽', { quantity: 820_000 }),
  card('debt', 'Долг заводу', '₽', { quantity: 118_000, kind: 'debt' }),
  card('debts', 'Долги', '₽', { quantity: 900, kind: 'debt' }),
];
const tasks = [
  { id: 'launch', title: 'Спустить катер', assignee_name: 'Лиана Росс', due_date: null },
  { id: 'paint', title: 'Покрасить забор', assignee_name: null, due_date: null },
];
const records: JudgedRecords = {
  ...{ assets, tasks, events: [] },
  people: [
    { id: 'anna', full_name: 'Анна Крылова' },
    { id: 'liana', full_name: 'Лиана Росс' },
    { id: 'oleg', full_name: 'Олег Громов' },
  ],
  lines: new Map([
    ['launch', ['Заказать кран', 'Залить топливо']],
    ['paint', ['Цвет зелёный', 'Два слоя']],
  ]),
  named: [
    ...assets.map(({ id, name, kind }) => ({ id, name, kind: `assets ${kind}` })),
    ...tasks.map(({ id, title }) => ({ id, name: title, kind: 'tasks' })),
  ],
};

/** The checks that an answer meets on Wednesday, 30 December. */
function checksOf(text: string, ...calls: [type: string, payload: object][]): string[] {
  const actions = calls.map(([type, payload]) => ({ type, payload }) as ProposedAction);
  const people = peopleNamed(text, records, [], 'anna');
  const clock = { now: new Date('2026-12-30T07:00:00Z'), timeZone: 'Europe/Moscow' };
  const heard = { text, isQuestion: onlyAsks(text), spoken: text, read: text, people, isUnderstood: true };
  const said = { ...heard, currency: 'RUB' as const, ...clock };
  return actions.flatMap((action) => doubtsOf(action, { actions, said, records }).map(({ check }) => check));
}

const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
const issue = (asset_id: string, quantity_change: number) => ({ event_type: 'issued', asset_id, quantity_change });
const receive = (asset_id: string, quantity_change: number) => ({ event_type: 'received', asset_id, quantity_change });

test.each<[said: string, ...calls: [string, object][]]>([
  ['в сейфе 39 300', ['UPDATE_ASSET_DRAFT', { id: 'safe', quantity: 39_300 }]],
  ['завод простил нам 5000', [MOVE, { ...issue('debt', 5000), event_type: 'written_off' }]],
  ['катер спустили, дрелей теперь 7', ['UPDATE_ASSET_DRAFT', { id: 'drill', quantity: 7 }]],
  ['забор красит Олег, ладно?', ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Олег Громов' }]],
  ['сколько у нас дрелей? Две сгорели', [MOVE, { ...issue('drill', 2), event_type: 'written_off' }]],
  ['дрелей насчитали 7', ['UPDATE_ASSET_DRAFT', { id: 'drill', quantity: 7 }]],
  [
    'продали 2 дрели по 4000 и 10 метров стального по 90, деньги в сейфе',
    ...[issue('drill', 2), issue('steel', 10), receive('safe', 8900)].map((move): [string, object] => [MOVE, move]),
  ],
  ['завод заплатил 118 тысяч', [MOVE, receive('bank', 118_000)]],
  [
    'Лиане в пятницу съездить в инспекцию, а мне напомни в 9 позвонить крановщику',
    ['CREATE_TASK_DRAFT', { title: 'Съездить в инспекцию', assignee_name: 'Лиана Росс', due_date: '2027-01-01' }],
    [
      'CREATE_TASK_DRAFT',
      { title: 'Позвонить крановщику', assignee_name: 'Анна Крылова', due_date: '2026-12-31T06:00:00Z' },
    ],
  ],
  ['продали 12 метров стального, сварили 2 новые дрели', [MOVE, issue('steel', 12)], [MOVE, receive('drill', 2)]],
  ['Олег взял дрель, 900 рублей положил в сейф', [MOVE, issue('drill', 1)], [MOVE, receive('safe', 900)]],
  ['завод привёз трос, доставка 2 тысячи из сейфа', [MOVE, issue('safe', 2000)]],
  ['Олег, спиши дрель', ['CREATE_TASK_DRAFT', { title: 'Списать дрель', assignee_name: 'Олег Громов' }]],
  ['теперь отдай Олегу дрель', [MOVE, { ...issue('drill', 1), target_location: 'Олег Громов' }]],
  ['забор нужен к концу января', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-31' }]],
  ['верни половину дрелей', [MOVE, issue('drill', 2.5)]],
  ['забор в три слоя', ['UPDATE_TASK_DRAFT', { id: 'paint', replace: [{ old: 'Два слоя', new: 'Три слоя' }] }]],
  ['зови дрель «Дрель ударная»', ['UPDATE_ASSET_DRAFT', { id: 'drill', name: 'Дрель ударная' }]],
])('«%s»: a right answer is carried out', (text, ...calls) => expect(checksOf(text, ...calls)).toEqual([]));

test.each<[check: string, said: string, ...calls: [string, object][]]>([
  ['question', 'катер спустили?', ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }]],
  ['number', 'Олег взял дрели', [MOVE, { ...issue('drill', 3), target_location: 'Олег Громов' }]],
  ['number', 'крановщик доволен', ['ADD_TASK_COMMENT', { id: 'launch', content: 'Крановщик доволен, взял 45 000' }]],
  ['unit', 'в сейф положили 100 евро', [MOVE, { ...receive('safe', 100), unit: '₽' }]],
  ['unit', 'заведи воск, 5 кг', ['CREATE_ASSET_DRAFT', { name: 'Воск', quantity: 5 }]],
  ['day', 'забор в пятницу', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-04' }]],
  ['person', 'забор красит Лиана', ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Олег Громов' }]],
  ['record', 'ушло 10 метров капронового троса', [MOVE, issue('steel', 10)]],
  ['record', 'катер спустили', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  [
    'record',
    'катер спустили',
    ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }],
    ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }],
  ],
  ['debt', 'заводу 10 тысяч из сейфа', [MOVE, issue('safe', 10_000)]],
  ['debt', 'вернули 5 тысяч', [MOVE, issue('debt', 5000)]],
  ['account', 'трос продали, 3 тысячи в сейф', [MOVE, issue('safe', 3000)]],
  ['account', '5 тысяч со счёта в сейф', [MOVE, issue('bank', 5000)]],
  ['step', 'заказать кран — сделано', ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }]],
  ['direction', 'привезли 2 дрели', ['UPDATE_ASSET_DRAFT', { id: 'drill', quantity: 2 }]],
  ['direction', 'сожгли 2 дрели', ['UPDATE_ASSET_DRAFT', { id: 'drill', quantity: 2 }]],
  ['needless task', 'спиши дрель', ['CREATE_TASK_DRAFT', { title: 'Списать дрель' }]],
  ['direction', 'дрелей осталось 2', [MOVE, issue('drill', 2)]],
  ['passage', 'к забору допиши: снять краску', ['UPDATE_TASK_DRAFT', { id: 'paint', replace: [{ old: 'Два слоя' }] }]],
  ['loss', 'забор срочно', ['UPDATE_TASK_DRAFT', { id: 'paint', title: 'Забор', priority: 'high' }]],
  ['loss', 'забор зелёный', ['UPDATE_TASK_DRAFT', { id: 'paint', description: 'Зелёный' }]],
])('%s: «%s»', (check, text, ...calls) => expect(checksOf(text, ...calls)).toEqual([check]));
