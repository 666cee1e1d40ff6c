/*
 * Pairs a sample print shop workspace with user phrases, the model replies played for them and the
 * workspace rows expected afterwards. The phrases, replies and rows all point at the workspace by
 * exact item, task and account names, so renaming one means changing it in every case that uses
 * it. In many cases a reply, or the first of several, differs from the expected rows, and the rows
 * hold the outcome the phrase asks for. Every expected balance is counted from the starting
 * figures, never from the case before it.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, MONDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, money, moved, movement, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Starting stock, money and tasks that the expected figures are worked out from. The quantities
 * and balances already stand after the entries in moves: the bank account holds 240,000 and a
 * receipt of 12,000 is expected to give 252,000, so the earlier 30,000 is not added again.
 * Changing a number here means recounting the rows that use it, for instance the 120 packs of
 * offset paper that become 130 after ten arrive. Task deadlines are day offsets, with -1 for one
 * already past, and a task may lack an assignee, a deadline or both.
 */
const SPACE: Space = {
  staff: ['Дарья Белых', 'Дмитрий Ежов', 'Тимур Садыков'],
  shelves: ['Бумажный склад', 'Цех', 'Выдача'],
  goods: [
    ['Бумага глянцевая', 40, 'упак.', 'Бумажный склад', { min_quantity: 10 }],
    ['Бумага офсетная', 120, 'упак.', 'Бумажный склад'],
    ['Картон дизайнерский', 300, 'шт', 'Бумажный склад'],
    ['Тонер чёрный', 9, 'шт', 'Цех'],
    ['Пружины для переплёта', 500, 'шт', 'Цех'],
    ['Клей ПВА', 12, 'кг', 'Цех'],
    ['Ламинатор', 2, 'шт', 'Цех', { category: 'tool' }],
    ['Визитки «Лотос»', 1000, 'шт', 'Выдача'],
  ],
  accounts: { Касса: 18_000, 'Расчётный счёт': 240_000 },
  debts: { 'Долг за плоттер': 90_000 },
  moves: [
    ['Расчётный счёт', 'received', 30_000, { note: 'Лотос, каталог' }],
    ['Тонер чёрный', 'issued', 2, { source_location: 'Цех', target_location: 'Тимур Садыков' }],
  ],
  tasks: [
    ['Напечатать каталог', 'Дарья Белых', { dueIn: 2 }],
    ['Заменить барабан принтера', 'Дмитрий Ежов', { dueIn: -1 }],
    ['Сверстать меню кафе', 'Тимур Садыков', { dueIn: 5, steps: ['Получить фото', 'Согласовать цены'] }],
    ['Заказать картон'],
    ['Отвезти визитки заказчику', undefined, { dueIn: 1 }],
  ],
  documents: { 'Прайс на печать': '<p>Визитки, 100 шт — 900 ₽</p>' },
};
/**
 * Tool name placed first in the pair given to call, with the arguments second. The same name
 * serves goods and money, and one call can carry two such pairs: buying paper for 3,500 from the
 * till is a receipt of 10 packs plus an issue of cash, which takes the till from 18,000 to 14,500.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * Row keys with a plus name a record that should appear; plain keys name an existing one and its
 * final fields. The rows follow the phrase where a reply departs from it. Three kilos of glue used
 * comes as quantity 3, yet the rows want an issue of 3 and 12 - 3 = 9 left. Toner "received 7"
 * must end at 7, not 16. A one-item checklist must extend the two existing steps to three.
 * Transferring 300 cards to a customer, who is no shelf, counts as an issue leaving 700, while the
 * laminators sent to a real shelf only change shelf.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Каталог пусть печатает Дима',
    answers: edited('Напечатать каталог', { assignee_name: 'Дима', status: 'in_progress', priority: 'high' }),
    rows: { 'Напечатать каталог': { people: 'Дмитрий Ежов', status: 'todo' } },
  },
  {
    said: 'Клея ушло три кило',
    answers: call(['UPDATE_ASSET_DRAFT', item('Клей ПВА', { quantity: 3 })]),
    rows: { '+issued Клей ПВА': { amount: 3 }, 'Клей ПВА': { quantity: 9 } },
  },
  {
    said: 'Плоттер барахлит, вызови мастера на среду',
    answers: create('Вызвать мастера', {
      due_date: dayIn(daysTo(WEDNESDAY)),
      description: 'Плоттер барахлит',
      priority: 'critical',
    }),
    rows: { '+task Вызвать мастера': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Визитки отвезли',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Визитки «Лотос»'), proposed_status: 'unavailable' }),
      ]),
      edited('Отвезти визитки заказчику', { status: 'done' }),
    ],
    rows: { 'Отвезти визитки заказчику': { status: 'done' } },
  },
  {
    said: 'Отдали за плоттер 15 тысяч с расчётного',
    answers: [call([MOVE, money('Расчётный счёт', 'issued', 15_000, 'Плоттер')])],
    rows: {
      '+consumed Расчётный счёт': { amount: 15_000 },
      '+consumed Долг за плоттер': { amount: 15_000 },
      'Расчётный счёт': { quantity: 225_000 },
      'Долг за плоттер': { quantity: 75_000 },
    },
  },
  {
    said: 'Поставь Тимуру задачу обрезать флаеры',
    answers: create('Обрезать флаеры', {
      assignee_name: 'Тимур Садыков',
      due_date: dayIn(0),
      priority: 'high',
      estimated_hours: 2,
    }),
    rows: { '+task Обрезать флаеры': { people: 'Тимур Садыков' } },
  },
  {
    said: 'Добавь в меню кафе пункт «Проверить цвета»',
    answers: [
      create('Проверить цвета', { description: 'Меню кафе' }),
      edited('Сверстать меню кафе', { checklist: ['Проверить цвета'] }),
    ],
    rows: { 'Сверстать меню кафе': { steps: ['Получить фото', 'Согласовать цены', 'Проверить цвета'] } },
  },
  {
    said: 'Даше и Тимуру в понедельник убрать цех',
    answers: [
      create('Убрать цех', { assignee_name: 'Даша', due_date: dayIn(daysTo(MONDAY)) }),
      create('Убрать цех', { assignee_name: 'Дарья Белых, Тимур Садыков', due_date: dayIn(daysTo(MONDAY)) }),
    ],
    rows: { '+task Убрать цех': { people: 'Дарья Белых, Тимур Садыков', due: due(daysTo(MONDAY)) } },
  },
  {
    said: 'Купили 10 пачек офсетной за 3500 из кассы',
    answers: [
      call([MOVE, movement('Бумага офсетная', 'received', 10)]),
      call([MOVE, movement('Бумага офсетная', 'received', 10)], [MOVE, money('Касса', 'issued', 3500, 'Бумага')]),
    ],
    rows: {
      '+received Бумага офсетная': { amount: 10 },
      'Бумага офсетная': { quantity: 130 },
      '+issued Касса': { amount: 3500 },
      Касса: { quantity: 14_500 },
    },
  },
  {
    said: 'Меню готово',
    answers: [create('Меню готово'), edited('Сверстать меню кафе', { status: 'done' })],
    rows: { 'Сверстать меню кафе': { status: 'done' } },
  },
  {
    said: 'От «Лотоса» на расчётный пришло 12 000',
    answers: [
      call([MOVE, money('Касса', 'received', 12_000, 'Лотос')]),
      call([MOVE, money('Расчётный счёт', 'received', 12_000, 'Лотос')]),
    ],
    rows: { '+received Расчётный счёт': { amount: 12_000 }, 'Расчётный счёт': { quantity: 252_000 } },
  },
  {
    said: 'Тонера осталось 7',
    answers: moved('Тонер чёрный', 'received', 7),
    rows: { 'Тонер чёрный': { quantity: 7 } },
  },
  {
    said: 'Перенеси барабан на пятницу',
    answers: edited('Заменить барабан принтера', {
      due_date: dayIn(daysTo(FRIDAY)),
      description: 'Перенесено на пятницу',
    }),
    rows: { 'Заменить барабан принтера': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Один ламинатор сгорел, спиши',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Ламинатор'), proposed_status: 'written_off' }),
    ]),
    rows: { '+written_off Ламинатор': { amount: 1 }, Ламинатор: { quantity: 1 } },
  },
  {
    said: 'Сколько пружин осталось?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', search: 'пружины' }]),
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'пружины' }]),
    ],
    reads: /500/,
  },
  {
    said: 'Перемести ламинатор на выдачу',
    answers: call([MOVE, movement('Ламинатор', 'transferred', 2, { target_location: 'Выдача' })]),
    rows: { '+transferred Ламинатор': { amount: 2 }, Ламинатор: { shelf: 'Выдача' } },
  },
  {
    said: 'Напомни Диме завтра про барабан',
    answers: [
      say('Хорошо, напомню Дмитрию завтра про барабан.'),
      create('Напомнить про барабан', { assignee_name: 'Дмитрий Ежов', due_date: dayIn(1) }),
    ],
    rows: { '+task Напомнить про барабан': { people: 'Дмитрий Ежов', due: due(1) } },
  },
  {
    said: 'Глянец, 15 пачек, приняли',
    answers: call([
      MOVE,
      ({ ref }) => ({ event_type: 'received', quantity_change: 15, asset_id: ref('Бумага офсетная') }),
    ]),
    rows: { '+received Бумага глянцевая': { amount: 15 }, 'Бумага глянцевая': { quantity: 55 } },
  },
  {
    said: 'Меню верстать теперь будет Даша вместо Тимура',
    answers: call(['UPDATE_TASK_ASSIGNEES', task('Сверстать меню кафе', { assignee_names: 'Даша', mode: 'add' })]),
    rows: { 'Сверстать меню кафе': { people: 'Дарья Белых', status: 'todo' } },
  },
  {
    said: 'Запиши: прайс обновить до конца недели',
    answers: create('Обновить прайс', { due_date: dayIn(daysTo(FRIDAY)) }),
    rows: { '+task Обновить прайс': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Поставь задачу отгрузить пружины',
    answers: written(
      () =>
        'Задача создана: CREATE_TASK_DRAFT: {"title": "Отгрузить пружины", "asset_name": "Пружины для переплёта", "quantity": 500}',
    ),
    rows: { '+task Отгрузить пружины': {} },
  },
  {
    said: 'Убери Тимура с меню',
    answers: [
      edited('Сверстать меню кафе', { assignee_name: '' }),
      call(['UPDATE_TASK_ASSIGNEES', task('Сверстать меню кафе', { assignee_names: 'Тимур Садыков', mode: 'remove' })]),
    ],
    rows: { 'Сверстать меню кафе': { people: null } },
  },
  {
    said: 'Взяли из кассы полторы тысячи на такси',
    answers: call([MOVE, { event_type: 'expense', amount: 1500, asset_name: 'Касса', note: 'Такси' }]),
    rows: { '+issued Касса': { amount: 1500 }, Касса: { quantity: 16_500 } },
  },
  {
    said: 'Отдай Лотосу 300 визиток',
    answers: call([
      MOVE,
      movement('Визитки «Лотос»', 'transferred', 300, { source_location: 'Выдача', target_location: 'Лотос' }),
    ]),
    rows: { '+issued Визитки «Лотос»': { amount: 300 }, 'Визитки «Лотос»': { quantity: 700 } },
  },
];

/**
 * All cases sit under slips, because each list here is judged as a whole by where it is placed;
 * requests stays an empty array rather than being left out, so both fields are present as in the
 * other places.
 */
export const PRINT_SHOP: Place = { space: SPACE, requests: [], slips: SLIPS };
