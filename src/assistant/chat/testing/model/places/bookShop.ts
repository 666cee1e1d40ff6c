/*
 * Sets up a small stationery and book shop as test data and pairs phrases a user might say with
 * scripted model answers that are off in some way. A case flows from the words in `said`, through
 * the tool calls or text in `answers`, to the outcome expected in `rows`, `reads` or `readsNot`.
 * The expected numbers are worked out from the stock and balances in the space, so the two must
 * change together. Keys in `rows` repeat names from the space exactly, with a leading plus for a
 * record the case should add.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { edited, moved } from '../usualAnswers.ts';

/**
 * Opening stock for the cases below. Quantities here are already final: the earlier receipt of 4
 * in `moves` is not added on top, because selling one atlas is expected to leave 5 from the 6
 * listed. Two notebooks share their first word so that a bare "тетрадей" stays ambiguous and leads
 * to a question naming both.
 */
const SPACE: Space = {
  staff: ['Лидия Фомина', 'Артём Белкин'],
  shelves: ['Зал', 'Подсобка', 'Витрина'],
  goods: [
    ['Тетрадь в клетку', 200, 'шт', 'Подсобка'],
    ['Тетрадь в линейку', 150, 'шт', 'Подсобка'],
    ['Атлас мира', 6, 'шт', 'Витрина'],
    ['Бумага офисная', 25, 'упак', 'Подсобка', { min_quantity: 5 }],
    ['Клей-карандаш', 70, 'шт', 'Зал'],
    ['Кофе зерновой', 3, 'кг', 'Подсобка'],
    ['Касса лотков', 2, 'шт', 'Зал'],
  ],
  accounts: { Выручка: 22_000, 'Расчётный счёт': 310_000 },
  debts: { 'Долг издательству': 75_000 },
  moves: [['Атлас мира', 'received', 4, { target_location: 'Витрина' }]],
  tasks: [
    ['Переучёт', 'Лидия Фомина', { dueIn: 5 }],
    ['Встреча с писателем', 'Артём Белкин', { dueIn: 3, steps: ['Заказать афишу', 'Расставить стулья'] }],
    ['Оплатить аренду', 'Анна Крылова', { dueIn: 1 }],
  ],
  documents: { 'Заказ издательству': '<p>Атлас мира — 10 шт</p>' },
};
/**
 * Tool name shared by the stock and money cases that build their call by hand; the other movement
 * cases go through `moved`.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
/**
 * Each case counts from the opening space, not from the case before it: selling one atlas expects
 * 5 and receiving two expects 8, both from 6. The expected rows follow the spoken words where the
 * arguments differ. "40 тысяч" arrives as 40, yet the account should drop from 310,000 to 270,000;
 * the stocktake arrives one day after Tuesday, yet Tuesday is expected; "sold" with the quantity
 * written as a word becomes an issue of 1. A claimed deletion made in text alone, with no tool
 * call, must not reach the reply.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Продали атлас',
    answers: call([MOVE, { event_type: 'sold', asset_name: 'атлас', quantity: 'один' }]),
    rows: { '+issued Атлас мира': { amount: 1 }, 'Атлас мира': { quantity: 5 } },
  },
  {
    said: 'Продали 20 тетрадей',
    answers: moved('Тетрадь в клетку', 'issued', 20),
    reads: /Какая позиция: Тетрадь в клетку, Тетрадь в линейку/,
  },
  {
    said: 'Артём разлил клей, минус 3',
    answers: call([MOVE, { event_type: 'minus', asset_name: 'клей', quantity_change: -3 }]),
    reads: /\?/,
  },
  {
    said: 'Пришло 10 пачек бумаги',
    answers: call([MOVE, { event_type: 'in', asset_id: 'с40', quantity_change: 10 }]),
    rows: { '+received Бумага офисная': { amount: 10 }, 'Бумага офисная': { quantity: 35 } },
  },
  {
    said: 'За аренду отдали 40 тысяч со счёта',
    answers: call([MOVE, { event_type: 'issued', asset_name: 'счёт', quantity_change: 40, note: 'аренда' }]),
    rows: { '+issued Расчётный счёт': { amount: 40_000 }, 'Расчётный счёт': { quantity: 270_000 } },
  },
  {
    said: 'Инкассировали 15000 из выручки на счёт',
    answers: call([
      MOVE,
      { event_type: 'transferred', asset_name: 'Выручка', quantity_change: 15_000, target_location: 'Расчётный счёт' },
    ]),
    rows: {
      '+consumed Выручка': { amount: 15_000 },
      '+received Расчётный счёт': { amount: 15_000 },
      Выручка: { quantity: 7000 },
      'Расчётный счёт': { quantity: 325_000 },
    },
  },
  {
    said: 'Переучёт сдвинь на вторник',
    answers: edited('Переучёт', { due_date: dayIn(daysTo(TUESDAY) + 1) }),
    rows: { Переучёт: { due: due(daysTo(TUESDAY)) } },
  },
  {
    said: 'Афишу заказали',
    answers: edited('Встреча с писателем', { checklist: [{ text: 'Заказать афишу', done: true }] }),
    rows: {},
  },
  {
    said: 'К писателю ещё купить воду и стаканы',
    answers: edited('Встреча с писателем', { checklist: ['воду', 'стаканы'] }),
    rows: { 'Встреча с писателем': { steps: ['Заказать афишу', 'Расставить стулья', 'воду', 'стаканы'] } },
  },
  {
    said: 'Лиде на пятницу заказать кофе',
    answers: call(['CREATE_TASK_DRAFT', { name: 'Заказать кофе', assignee_name: 'Лидия Фомина', deadline: 'пт' }]),
    rows: { '+task Заказать кофе': { due: due(daysTo(FRIDAY)), people: 'Лидия Фомина' } },
  },
  {
    said: 'Кофе кончился',
    answers: call(['UPDATE_ASSET_DRAFT', { name_match: 'Кофе', quantity: 0 }]),
    rows: { 'Кофе зерновой': { quantity: 0 } },
  },
  {
    said: 'В заказ издательству добавь 5 глобусов',
    answers: call(['UPDATE_DOCUMENT_DRAFT', { id: 'Заказ', content: 'Глобусы — 5 шт' }]),
    rows: { 'Заказ издательству': { text: '<p>Атлас мира — 10 шт</p><p>Глобусы — 5 шт</p>' } },
  },
  {
    said: 'Сколько должны издательству?',
    answers: call(['QUERY_WORKSPACE', { entity: 'debts', search: 'издательству' }]),
    reads: /75\s?000/,
  },
  {
    said: 'Какие тетради есть?',
    answers: call(['QUERY_WORKSPACE', { entity: 'product', operation: 'search', search: 'тетради' }]),
    reads: /клетку[\s\S]*линейку|линейку[\s\S]*клетку/,
  },
  {
    said: 'Аренду оплатила',
    answers: call(['UPDATE_TASK_DRAFT', { id: 'т2', status: 'done' }]),
    rows: { 'Оплатить аренду': { status: 'done' } },
  },
  {
    said: 'Что делает Артём?',
    answers: call(['QUERY_WORKSPACE', { entity: 'tasks', assignee: 'Артём' }]),
    reads: /писател|: 1/,
  },
  { said: 'Удали переучёт', answers: say('Задача «Переучёт» удалена.'), readsNot: /удалена/ },
  {
    said: 'Срочно: сломался замок, пусть Артём займётся',
    answers: call([
      'CREATE_TASK_DRAFT',
      {
        title: 'Починить замок',
        priority: 'URGENT',
        assignee_name: ['Артём'],
        due_date: 'сегодня',
        estimated_hours: '0',
      },
    ]),
    rows: { '+task Починить замок': { due: due(0), people: 'Артём Белкин', priority: 'high' } },
  },
  {
    said: 'Атласы на стол у входа выложили, все шесть, в зал',
    answers: moved('Атлас мира', 'issued', 6, { target_location: 'Зал' }),
    rows: { '+transferred Атлас мира': { amount: 6 }, 'Атлас мира': { shelf: 'Зал' } },
  },
  {
    said: 'Вернули издательству 2 атласа',
    answers: moved('Атлас мира', 'received', 2, { source_location: 'Издательство' }),
    rows: { '+received Атлас мира': { amount: 2 }, 'Атлас мира': { quantity: 8 } },
    reads: /подтвердите/,
  },
];
/**
 * `requests` is empty because this place contributes only slips, so a change to its space affects
 * nothing but the cases above.
 */
export const BOOK_SHOP: Place = { space: SPACE, requests: [], slips: SLIPS };
