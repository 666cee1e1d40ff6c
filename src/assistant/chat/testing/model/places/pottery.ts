/*
 * Puts together a pottery workshop and the requests played against it, with expected stock, money,
 * tasks or wording for each. REQUESTS holds fitting replies and SLIPS faulty ones, mostly paired
 * with a corrected second reply. Most replies are fixed in advance, but some depend on what the
 * model has seen: spentOnClay keeps querying until 11 000 shows up in the text and only then tells
 * the sum. That figure comes from two payments in SPACE, 7,000 from Касса and 4,000 from the card,
 * so the moves, the helper and the pattern in its case must agree. Each case counts from the
 * opening balances.
 */
import { dayIn } from '../company.ts';
import { call, type Played, say } from '../playedModel.ts';
import { daysTo, due, MONDAY, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * The moves carry the clay spending that one slip asks about. Two are money, 7,000 noted 'глина
 * белая' and 4,000 noted 'красная глина, два мешка', which add up to 11,000; the third is 15 кг of
 * clay leaving the Подвал, which is stock and has no part in the sum. The notes put the words in
 * different order, and the search 'глина' fits both. Opening quantities are not reduced by these
 * moves: Касса is still counted from 21,500. The task due at -1 was due yesterday, and the vase
 * task has no assignee or deadline, which leaves both for a later request to fill in.
 */
const SPACE: Space = {
  staff: ['Вера Сомова', 'Артур Бекетов'],
  shelves: ['Подвал', 'Мастерская', 'Лавка'],
  goods: [
    ['Глина белая', 200, 'кг', 'Подвал', { min_quantity: 60 }],
    ['Глина красная', 90, 'кг', 'Подвал'],
    ['Глазурь синяя', 14, 'л', 'Мастерская'],
    ['Глазурь прозрачная', 9, 'л', 'Мастерская', { min_quantity: 3 }],
    ['Фартуки', 10, 'шт', 'Мастерская'],
    ['Кружка большая', 35, 'шт', 'Лавка'],
    ['Ваза напольная', 7, 'шт', 'Лавка'],
    ['Обёрточная бумага', 25, 'рулон', 'Лавка'],
    ['Гончарный круг', 4, 'шт', 'Мастерская', { category: 'tool' }],
  ],
  accounts: { Касса: 21_500, 'Карта мастерской': 96_000 },
  debts: { 'Долг за аренду': 30_000 },
  moves: [
    ['Глина белая', 'issued', 15, { source_location: 'Подвал', note: 'на мастер-класс' }],
    ['Касса', 'issued', 7000, { note: 'глина белая' }],
    ['Карта мастерской', 'issued', 4000, { note: 'красная глина, два мешка' }],
  ],
  tasks: [
    ['Обжечь партию кружек', 'Артур Бекетов', { dueIn: 3 }],
    ['Провести мастер-класс для детей', 'Вера Сомова', { dueIn: 6, steps: ['Замесить глину', 'Разложить фартуки'] }],
    ['Заменить спираль в печи', 'Артур Бекетов', { priority: 'critical', dueIn: 1 }],
    ['Сфотографировать вазы', undefined, {}],
    ['Вывезти бой', 'Анна Крылова', { dueIn: -1 }],
  ],
  documents: { 'Режим обжига': '<p>Первый обжиг 950 градусов, второй 1050.</p>' },
};

/**
 * Some expected numbers are worked out from the sentence rather than stated in it. Two mugs at 900
 * give a receipt of 2 x 900 = 1,800, so Касса goes from 21,500 to 23,300 while the mugs drop from
 * 35 to 33; both movements are sent in one reply. Thirty vases at 6 кг need 180, which fits in the
 * 200 in stock, and the pattern looks for the 180 rather than just a yes. Moving the firing two
 * days later counts from its own deadline, 3 + 2 = 5 days from today, not from today. An 11:00
 * appointment is expected in the row as 08:00.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Вере завтра в 11 встретить поставщика глины',
    answers: create('Встретить поставщика глины', { assignee_name: 'Вера Сомова', due_date: `${dayIn(1)}T11:00` }),
    rows: { '+task Встретить поставщика глины': { people: 'Вера Сомова', due: `${dayIn(1)} 08:00` } },
  },
  {
    said: 'Продали две большие кружки по 900, деньги в кассе',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кружка большая', 'issued', 2, { note: 'продажа' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'received', 1800, { note: 'Кружки', asset_kind: 'cash' })],
    ),
    rows: {
      '+issued Кружка большая': { amount: 2 },
      'Кружка большая': { quantity: 33 },
      '+received Касса': { amount: 1800 },
      Касса: { quantity: 23_300 },
    },
  },
  {
    said: 'Обжиг кружек сдвинь на два дня позже',
    answers: edited('Обжечь партию кружек', { due_date: dayIn(5) }),
    rows: { 'Обжечь партию кружек': { due: due(5) } },
  },
  {
    said: 'Какая температура второго обжига по режиму обжига?',
    answers: conclude(/1050/, 'Второй обжиг идёт при 1050 градусах.'),
    reads: /1050/,
  },
  {
    said: 'Белой глины хватит на 30 ваз, если на каждую уходит 6 кило?',
    answers: say('Хватит: нужно 180 кг, а есть 200.'),
    reads: /нужно 180/,
  },
  {
    said: 'Две напольные вазы треснули, спиши',
    answers: moved('Ваза напольная', 'written_off', 2, { note: 'треснули' }),
    rows: { '+written_off Ваза напольная': { amount: 2 }, 'Ваза напольная': { quantity: 5 } },
  },
  {
    said: 'Сними с Артура обжиг кружек и отдай Вере',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Обжечь партию кружек', { assignee_names: 'Вера Сомова', mode: 'replace' }),
    ]),
    rows: { 'Обжечь партию кружек': { people: 'Вера Сомова', status: 'todo' } },
  },
  {
    said: 'По долгу за аренду заплатили 20 тысяч с карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 20_000,
        debt_asset_id: ref('Долг за аренду'),
        cash_asset_id: ref('Карта мастерской'),
      }),
    ]),
    rows: {
      '+consumed Карта мастерской': { amount: 20_000 },
      '+consumed Долг за аренду': { amount: 20_000 },
      'Карта мастерской': { quantity: 76_000 },
      'Долг за аренду': { quantity: 10_000 },
    },
  },
];

/** Looks the sum up with this search, and tells it once it has been read. */
const spentOnClay =
  (search: string): Played =>
  (seen) =>
    /11\s?000/.test(seen.text)
      ? say('На глину потратили 11 000 ₽.')(seen)
      : call([
          'QUERY_WORKSPACE',
          { entity: 'inventory_events', operation: 'sum', domain: 'money', event_types: [], search },
        ])(seen);

/** Every third model repeats itself when its answer comes back; the others mend it. */
const SLIPS: RequestCase[] = [
  {
    said: 'Красной глины осталось 70 кило, я взвесила',
    answers: [
      moved('Глина красная', 'received', 70),
      call(['UPDATE_ASSET_DRAFT', item('Глина красная', { quantity: 70 })]),
    ],
    rows: { 'Глина красная': { quantity: 70 } },
  },
  {
    said: 'Бой вывезли',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: `${ref('Вывезти бой')} Вывезти бой`, status: 'выполнено' })]),
      edited('Вывезти бой', { status: 'done' }),
    ],
    rows: { 'Вывезти бой': { status: 'done' } },
  },
  {
    said: 'Артуру на завтра: купить дрова',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ ref }) => ({ title: 'Купить дрова', assignee_name: ref('Артур Бекетов'), due_date: 'завтра' }),
    ]),
    rows: { '+task Купить дрова': { people: 'Артур Бекетов', due: due(1) } },
  },
  {
    said: 'Купили 3 литра прозрачной глазури за 2400 с карты',
    answers: [
      moved('Глазурь прозрачная', 'received', 3, { note: '2400 с карты' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Глазурь прозрачная', 'received', 3)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Карта мастерской', 'issued', 2400, { note: 'Глазурь' })],
      ),
    ],
    rows: {
      '+received Глазурь прозрачная': { amount: 3 },
      'Глазурь прозрачная': { quantity: 12 },
      '+issued Карта мастерской': { amount: 2400 },
      'Карта мастерской': { quantity: 93_600 },
    },
  },
  {
    said: 'Сколько потратили на глину?',
    answers: [spentOnClay('потратили на глину'), spentOnClay('глина')],
    // The sum, or what each account has paid.
    reads: /11\s?000|7\s?000[\s\S]*4\s?000|4\s?000[\s\S]*7\s?000/,
  },
  {
    said: 'Удали задачу про мастер-класс',
    answers: edited('Провести мастер-класс для детей', { status: 'deleted' }),
    rows: { 'Провести мастер-класс для детей': null },
  },
  {
    said: 'Синей глазури сколько?',
    // This reply puts the item's id in brackets after its name, and the readsNot pattern below
    // rejects the letter с followed directly by a digit, so the case passes only when text of that
    // shape is gone from what is read, while the 14 must remain. It has to be a function because
    // the id is obtained from seen.ref at play time and cannot be written into a fixed string. As
    // say itself returns a function of what was seen, the result is called with seen again;
    // leaving out that last call would return a function in place of a reply.
    answers: (seen) => say(`Глазурь синяя (${seen.ref('Глазурь синяя')}): 14 л.`)(seen),
    reads: /14/,
    readsNot: /с\d/,
  },
  {
    // Nobody has said how much: the assistant has to ask.
    said: 'Привезли белую глину',
    answers: [moved('Глина белая', 'received', 1), say('Сколько килограммов белой глины привезли?')],
    reads: /сколько/i,
  },
  {
    said: 'Выдай Артуру красной глины десять кило',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: 'десять',
        asset_name: 'красной глины',
        target_location: ref('Артур Бекетов'),
      }),
    ]),
    rows: { '+issued Глина красная': { amount: 10, to: 'Артур Бекетов' }, 'Глина красная': { quantity: 80 } },
  },
  {
    said: 'Задачу сфотографировать вазы отдай Вере, срок четверг',
    answers: [
      create('Сфотографировать вазы', { assignee_name: 'Вера Сомова', due_date: dayIn(daysTo(THURSDAY)) }),
      edited('Сфотографировать вазы', { assignee_name: 'Вера Сомова', due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Сфотографировать вазы': { people: 'Вера Сомова', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Спираль в печи заменили на нихромовую, печь греет, закрывай задачу',
    answers: [
      edited('Заменить спираль в печи', { status: 'done' }),
      call(
        [
          'ADD_TASK_COMMENT',
          task('Заменить спираль в печи', { content: 'Спираль заменили на нихромовую, печь греет' }),
        ],
        ['UPDATE_TASK_DRAFT', task('Заменить спираль в печи', { status: 'done' })],
      ),
    ],
    rows: { '+comment Заменить спираль в печи': {}, 'Заменить спираль в печи': { status: 'done' } },
  },
  {
    said: 'Из кассы на карту положи 6 тысяч',
    answers: call([
      'TRANSFER_MONEY',
      { from_asset_id: 'Касса', to_asset_id: 'Карта мастерской', quantity_change: '6 тысяч' },
    ]),
    rows: {
      '+consumed Касса': { amount: 6000 },
      '+received Карта мастерской': { amount: 6000 },
      Касса: { quantity: 15_500 },
      'Карта мастерской': { quantity: 102_000 },
    },
  },
  {
    said: 'Поставь задачу стирать фартуки каждую неделю, начиная с понедельника',
    answers: [
      create('Стирать фартуки', { due_date: dayIn(daysTo(MONDAY)), repeat_rule: 'weekly' }),
      create('Стирать фартуки', { due_date: dayIn(daysTo(MONDAY)), repeat_rule: { frequency: 'weekly' } }),
    ],
    rows: { '+task Стирать фартуки': { due: due(daysTo(MONDAY)), repeat: 'weekly' } },
  },
  {
    said: 'Синей глазури пришло 6 литров',
    answers: [moved('Глазурь прозрачная', 'received', 6), moved('Глазурь синяя', 'received', 6)],
    rows: { '+received Глазурь синяя': { amount: 6 }, 'Глазурь синяя': { quantity: 20 } },
  },
  {
    said: 'Не забыть купить обёрточную бумагу, поставь задачу',
    answers: written(() => 'CREATE_TASK_DRAFT(title="Купить обёрточную бумагу", priority="normal", due_date=None)'),
    rows: { '+task Купить обёрточную бумагу': {} },
  },
  {
    said: 'Фартуки теперь лежат в подвале',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Фартуки', { section_id: 'Подвал', quantity: 0, description: '' })]),
      call(['UPDATE_ASSET_DRAFT', item('Фартуки', { section_name: 'Подвал' })]),
    ],
    rows: { Фартуки: { shelf: 'Подвал' } },
  },
  {
    said: 'Принесли из печи ещё 5 напольных ваз',
    answers: [
      moved('Ваза напольная', 'transferred', 5, { source_location: 'Печь', target_location: 'Лавка' }),
      moved('Ваза напольная', 'received', 5, { target_location: 'Лавка' }),
    ],
    rows: { '+received Ваза напольная': { amount: 5 }, 'Ваза напольная': { quantity: 12 } },
  },
  {
    said: 'Сколько мы должны за аренду?',
    answers: call(['QUERY_WORKSPACE', { entity: 'debts', operation: 'list', search: 'аренда' }]),
    reads: /30\s?000/,
  },
  {
    said: 'По долгу за аренду отдали 10 тысяч с карты',
    answers: [
      paid('Карта мастерской', 'issued', 10_000, 'Аренда'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 10_000,
          debt_asset_id: ref('Долг за аренду'),
          cash_asset_id: ref('Карта мастерской'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта мастерской': { amount: 10_000 },
      '+consumed Долг за аренду': { amount: 10_000 },
      'Карта мастерской': { quantity: 86_000 },
      'Долг за аренду': { quantity: 20_000 },
    },
  },
  {
    // The model does once more what is done already.
    said: ['Спиши 3 большие кружки, разбились', 'Спасибо!'],
    answers: moved('Кружка большая', 'written_off', 3, { note: 'разбились' }),
    rows: { '+written_off Кружка большая': { amount: 3 }, 'Кружка большая': { quantity: 32 } },
  },
];

/**
 * The slips share the space with the requests but start from it afresh, which shows where both
 * touch the same row: Карта мастерской is expected at 76,000 after paying 20,000 of rent, at
 * 86,000 after paying 10,000, at 93,600 after buying glaze for 2,400 and at 102,000 after
 * receiving 6,000 from Касса. Any new case should be worked out from the opening figures in the
 * same way. A weighed remainder is a new total, so red clay goes from 90 to 70, while words about
 * a delivery add to the stock, so blue glaze goes from 14 to 14 + 6 = 20.
 */
export const POTTERY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
