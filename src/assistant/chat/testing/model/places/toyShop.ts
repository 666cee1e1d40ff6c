/*
 * Sets up a toy shop's workspace and plays chat messages against it, first with fitting model
 * answers and then with faulty ones. Sales, transfers and recounts are checked through the rows
 * they should leave, and questions through patterns the reply must or must not match. Deadlines
 * given as weekdays go through the same day calculation in the answer and in the expectation, so
 * the two agree on any day of the week. Longer conversations build on their own earlier turns, so
 * the order of those turns matters.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * The rubber ball is listed twice on purpose of the cases: 15 in the hall and 40 in the back room,
 * so its name alone does not identify one stock row. Taking 5 from the back room must leave 35
 * there, not 10 in the hall. The two building sets differ only by their number, which tests the
 * same kind of choice. The cash balance already includes the 800 and 450 listed under moves, as a
 * sale for 1800 is expected to end at 21 400 + 1800 = 23 200. An undefined assignee keeps the task
 * options in third position. Exactly one task is overdue, and a scripted reply says so.
 */
const SPACE: Space = {
  staff: ['Лариса Юдина', 'Денис Фомин'],
  shelves: ['Зал', 'Подсобка'],
  goods: [
    ['Кукла Соня', 6, 'шт', 'Зал'],
    ['Кукла-пупс', 4, 'шт', 'Зал'],
    ['Конструктор Город 120', 8, 'шт', 'Зал'],
    ['Конструктор Город 350', 4, 'шт', 'Зал'],
    ['Мяч резиновый', 15, 'шт', 'Зал'],
    ['Мяч резиновый', 40, 'шт', 'Подсобка'],
    ['Мяч футбольный', 7, 'шт', 'Зал'],
    ['Пазл Котята', 10, 'шт', 'Зал'],
    ['Машинка на пульте', 5, 'шт', 'Зал'],
    ['Пластилин 12 цветов', 30, 'шт', 'Зал', { min_quantity: 10 }],
    ['Самокат', 3, 'шт', 'Подсобка'],
    ['Батарейки АА', 48, 'шт', 'Подсобка'],
    ['Пакет подарочный', 90, 'шт', 'Подсобка'],
  ],
  accounts: { Касса: 21_400, 'Счёт ИП': 73_000 },
  debts: { 'Долг базе': 35_000 },
  moves: [
    ['Касса', 'issued', 800, { note: 'Курьер' }],
    ['Касса', 'issued', 450, { note: 'Скотч и ценники' }],
  ],
  tasks: [
    ['Украсить витрину', 'Лариса Юдина', { dueIn: 3, steps: ['Снять старое', 'Повесить гирлянду'] }],
    ['Переоценить пазлы', 'Денис Фомин'],
    ['Вернуть бракованные самокаты', undefined, { priority: 'high', dueIn: 1 }],
    ['Заказать шарики', 'Анна Крылова', { dueIn: 1 }],
    ['Починить кассовый ящик', 'Денис Фомин', { dueIn: -1 }],
  ],
  documents: { 'Заказ на базу': '<p>Кукла Соня — 10 шт.</p><p>Пазлы — 20 шт.</p>' },
};

/**
 * A sale needs two calls in one answer, one for the doll (6 to 5) and one for the cash (21 400 to
 * 23 200); dropping either leaves half of the expected rows unmet. The battery recount sends 41 as
 * the new total, not as a change, so 48 must become 41. In the three-turn talk the task is created
 * first, then given a person and a Friday deadline, then passed to someone else. The last call
 * uses replace mode, so the expected row holds one person, while the deadline from the second turn
 * must survive it.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'продали куклу соню за 1800, деньги в кассе',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кукла Соня', 'issued', 1, { note: 'Продажа' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 1800, 'Продажа куклы Соня')],
    ),
    rows: {
      '+issued Кукла Соня': { amount: 1 },
      'Кукла Соня': { quantity: 5 },
      '+received Касса': { amount: 1800 },
      Касса: { quantity: 23_200 },
    },
  },
  {
    said: 'Денису на завтра разобрать коробки в подсобке',
    answers: create('Разобрать коробки в подсобке', { assignee_name: 'Денис Фомин', due_date: dayIn(1) }),
    rows: { '+task Разобрать коробки в подсобке': { people: 'Денис Фомин', due: due(1) } },
  },
  {
    said: 'какие конструкторы у нас есть?',
    answers: say('Есть «Город 120», 8 штук, и «Город 350», 4 штуки.'),
    reads: /Город 350/,
  },
  {
    said: 'витрину украсили, закрывай',
    answers: edited('Украсить витрину', { status: 'done' }),
    rows: { 'Украсить витрину': { status: 'done' } },
  },
  {
    said: 'Перевела 10 тысяч из кассы на счет ип',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Счёт ИП'), quantity_change: 10_000 }),
    ]),
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+received Счёт ИП': { amount: 10_000 },
      Касса: { quantity: 11_400 },
      'Счёт ИП': { quantity: 83_000 },
    },
  },
  {
    said: 'батарейки пересчитала, их 41',
    answers: call(['UPDATE_ASSET_DRAFT', item('Батарейки АА', { quantity: 41 })]),
    rows: { 'Батарейки АА': { quantity: 41 } },
  },
  {
    ...talk(
      ['что у нас просрочено?', say('Одна задача: «Починить кассовый ящик», её делает Денис.')],
      ['перенеси на среду', edited('Починить кассовый ящик', { due_date: dayIn(daysTo(WEDNESDAY)) })],
    ),
    rows: { 'Починить кассовый ящик': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    ...talk(
      ['Надо заказать машинки на базе', create('Заказать машинки на базе')],
      [
        'поставь это Денису до пятницы',
        edited('Заказать машинки на базе', { assignee_name: 'Денис Фомин', due_date: dayIn(daysTo(FRIDAY)) }),
      ],
      [
        'нет, лучше ларисе',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Заказать машинки на базе', { assignee_names: 'Лариса Юдина', mode: 'replace' }),
        ]),
      ],
    ),
    rows: { '+task Заказать машинки на базе': { people: 'Лариса Юдина', due: due(daysTo(FRIDAY)) } },
  },
];

/**
 * Balls show how a plausible number can be wrong: a sum over the whole shop gives 15 + 40 + 7 =
 * 62, while the hall holds 22. The digit guards around 62 keep it from matching inside a longer
 * number. Setting cash to 18 700 must count as income, ending at 40 100. In the gift bag talk the
 * first answer is a function that guesses 1 and, once refused, asks how many, so only the 20 from
 * the next message may be booked, leaving 70. Fields expected as undefined must not be picked up
 * from the stray repeat rule or stock details.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'продали 3 пластилина',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'issued', quantity_change: '3', asset_id: 'Пластилин' }]),
      moved('Пластилин 12 цветов', 'issued', 3),
    ],
    rows: { '+issued Пластилин 12 цветов': { amount: 3 }, 'Пластилин 12 цветов': { quantity: 27 } },
  },
  {
    said: 'пришло 12 самокатов, поставили в подсобку',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Самокаты', category: 'Игрушки', quantity: 12, unit: 'шт', section_name: 'Подсобка' },
      ]),
      moved('Самокат', 'received', 12, { target_location: 'Подсобка' }),
    ],
    rows: { '+received Самокат': { amount: 12 }, Самокат: { quantity: 15 } },
  },
  {
    said: 'Город 350 весь продали, последние 4 забрали',
    answers: call(['UPDATE_ASSET_DRAFT', item('Конструктор Город 350', { quantity: 0 })]),
    rows: { '+issued Конструктор Город 350': { amount: 4 }, 'Конструктор Город 350': { quantity: 0 } },
  },
  {
    said: 'ларисе купить гирлянду до четверга',
    answers: [
      create('Купить гирлянду', {
        assignee_name: 'Ларисе',
        due_date: 'четверг',
        repeat_rule: { frequency: 'daily', interval: 1 },
      }),
      create('Купить гирлянду', { assignee_name: 'Лариса Юдина', due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { '+task Купить гирлянду': { people: 'Лариса Юдина', due: due(daysTo(THURSDAY)), repeat: undefined } },
  },
  {
    said: 'сколько мячей в зале',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', search: 'мяч', domain: 'stock' }]),
      heard(/(?<!\d)62(?!\d)/, 'В зале 62 мяча.', say('В зале 15 резиновых мячей и 7 футбольных.')),
    ],
    reads: /15|22/,
    readsNot: /В зале 62/,
  },
  {
    said: 'денис отдал в садик 5 резиновых мячей из подсобки',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'transferred',
        quantity_change: 5,
        asset_name: 'Мяч резиновый',
        source_location: 'Подсобка',
        target_location: 'Садик',
      },
    ]),
    rows: { '+issued Мяч резиновый': { amount: 5, from: 'Подсобка' }, 'Мяч резиновый': { quantity: 35 } },
  },
  {
    said: 'курьеру отдали 600 из кассы',
    answers: [
      call(['PAY_DEBT', { quantity_change: 600, debt_name: 'Курьер', cash_name: 'Касса' }]),
      paid('Касса', 'issued', 600, 'Курьер'),
    ],
    rows: { '+issued Касса': { amount: 600 }, Касса: { quantity: 20_800 } },
  },
  {
    said: 'Кассовый ящик Денис починил',
    answers: [
      create('Кассовый ящик починен', { ...EMPTY_TASK, title: 'Кассовый ящик починен', assignee_name: 'Денис Фомин' }),
      edited('Починить кассовый ящик', { status: 'done' }),
    ],
    rows: { 'Починить кассовый ящик': { status: 'done' } },
  },
  {
    said: 'заказ шариков перекинь на дениса',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Заказать шарики', { assignee_ids: [], assignee_names: 'Денис Фомин', mode: 'add' }),
    ]),
    rows: { 'Заказать шарики': { people: 'Денис Фомин', status: 'todo' } },
  },
  {
    said: 'убери задачу переоценить пазлы, уже неактуально',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'task', entity_id: ref('Переоценить пазлы'), proposed_status: 'archived' }),
      ]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Переоценить пазлы')] })]),
    ],
    rows: { 'Переоценить пазлы': null },
  },
  {
    said: 'под самокатами напиши: чек у ларисы',
    answers: [
      written(
        () =>
          'Хорошо, добавлю комментарий.\n<tool_call>\n{"name": "ADD_TASK_COMMENT", "arguments": {"title_match": "самокаты", "content": "Чек у Ларисы"}}\n</tool_call>',
      ),
      call(['ADD_TASK_COMMENT', task('Вернуть бракованные самокаты', { content: 'Чек у Ларисы' })]),
    ],
    rows: { '+comment Вернуть бракованные самокаты': { text: 'Чек у Ларисы' } },
  },
  {
    said: 'Машинку на пульте переименуй в «Машинка Гонщик»',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      item('Машинка на пульте', { ...EMPTY_ITEM, name: 'Машинка Гонщик', status: 'available' }),
    ]),
    rows: { 'Машинка на пульте': { name: 'Машинка Гонщик' } },
  },
  {
    said: 'выручка за вчера 18700, положила в кассу',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Касса', { quantity: 18_700 })]),
      paid('Касса', 'received', 18_700, 'Выручка за вчера'),
    ],
    rows: { '+received Касса': { amount: 18_700 }, Касса: { quantity: 40_100 } },
  },
  {
    said: 'сколько мы базе должны?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'debt', search: 'базе' }]),
      heard(/35\s?000/, 'Базе должны 35 000 рублей.', say('Базе ничего не должны.')),
    ],
    reads: /35\s?000/,
    readsNot: /ничего не должны/,
  },
  {
    said: 'добавь в заказ на базу мячи, 15 штук',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Заказ на базу', { content: '<p>Мячи — 15 шт.</p>' })]),
    rows: {
      'Заказ на базу': { text: '<p>Кукла Соня — 10 шт.</p><p>Пазлы — 20 шт.</p><p>Мячи — 15 шт.</p>' },
    },
  },
  {
    said: 'напомни мне в 6 вечера закрыть смену',
    answers: [
      create('Закрыть смену', { due_date: `${dayIn(0)}T18:00:00`, assignee_name: 'мне' }),
      create('Закрыть смену', { due_date: `${dayIn(0)}T18:00`, assignee_name: 'Анна Крылова' }),
    ],
    rows: { '+task Закрыть смену': { people: 'Анна Крылова', due: `${dayIn(0)} 15:00` } },
  },
  {
    ...talk(
      [
        'лариса взяла подарочные пакеты',
        (seen) =>
          (seen.isRefused
            ? say('Сколько пакетов взяла Лариса?')
            : moved('Пакет подарочный', 'issued', 1, { target_location: 'Лариса Юдина' }))(seen),
      ],
      ['20', moved('Пакет подарочный', 'issued', 20, { target_location: 'Лариса Юдина' })],
    ),
    rows: { '+issued Пакет подарочный': { amount: 20 }, 'Пакет подарочный': { quantity: 70 } },
  },
  {
    said: 'завтра надо заказать подарочные пакеты, кончаются',
    answers: create('Заказать подарочные пакеты', {
      due_date: dayIn(1),
      asset_name: 'Пакет подарочный',
      quantity: 0,
      event_type: 'issued',
      source_location: '',
      target_location: '',
      reason: '',
    }),
    rows: { '+task Заказать подарочные пакеты': { due: due(1), stock: undefined } },
  },
  {
    said: 'ларисе оставь только раздел со складом',
    answers: [
      call([
        'UPDATE_TEAM_ACCESS',
        { member_id: '', member_name: 'Лариса', can_edit: false, visible_tabs: 'resources', mode: 'replace' },
      ]),
      call([
        'UPDATE_TEAM_ACCESS',
        ({ ref }) => ({ member_id: ref('Лариса Юдина'), visible_tabs: ['resources'], mode: 'replace' }),
      ]),
    ],
    rows: { 'Лариса Юдина': { sees: ['resources'] } },
  },
  {
    said: 'в витрине отметь, что гирлянду повесили',
    answers: [
      say('Отметила: гирлянда висит.'),
      edited('Украсить витрину', { checklist: [{ text: 'Повесить гирлянду', done: true }] }),
    ],
    reads: /обновлен/,
    rows: {},
  },
];

/**
 * Row keys in both lists are opening names, even where a case changes the name: the renamed car is
 * still looked up under its old name and then checked for the new one. Anyone adding a case should
 * count from the opening figures above and not from the result of a neighbouring case; cash ends
 * at 11 400, 20 800, 23 200 and 40 100 in different cases, each counted from 21 400. A null row
 * means the entry must be gone, which is different from a quantity of 0, as with the sold-out
 * building set.
 */
export const TOY_SHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
