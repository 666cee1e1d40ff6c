/*
 * Sets up an escape-room venue with props, money, a debt, tasks and texts, then pairs things its
 * staff might say with scripted model answers and the outcome expected. Cases do not build on one
 * another: the bank account starts at 96 000 whether it ends at 104 500, 76 000 or 106 000.
 * Several answers take an id through a function that looks it up by name later, so no id has to be
 * written into this data. The outcome is stated as stored rows, as patterns for the reply, or as
 * both.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, spokenDay, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Stock and balances are the figures after the moves, not before them. One radio is already out,
 * so 4 is what remains and its return must make 5; the till likewise holds 24 000 with the pizza
 * and the game already counted. The pizza is the one spending from the till, which lets a
 * correction find it by the label Расход Касса; a second one would fit the same label. The lamp
 * task has undefined as its assignee because the options come third in the tuple. Фонарик also
 * begins a longer name, so partial matches can be ambiguous.
 */
const SPACE: Space = {
  staff: ['Денис Лукин', 'Алина Ветрова', 'Марк Зорин'],
  shelves: ['Подсобка', 'Бункер', 'Лаборатория'],
  goods: [
    ['Батарейки АА', 48, 'шт', 'Подсобка', { min_quantity: 20 }],
    ['Батарейки ААА', 30, 'шт', 'Подсобка'],
    ['Замок кодовый', 5, 'шт', 'Подсобка'],
    ['Замок навесной с ключом', 7, 'шт', 'Подсобка'],
    ['Жидкость для дым-машины', 5, 'л', 'Подсобка'],
    ['Подарочный сертификат', 15, 'шт', 'Подсобка'],
    ['Комбинезон L', 6, 'шт', 'Бункер'],
    ['Комбинезон XL', 4, 'шт', 'Бункер'],
    ['Фонарик', 6, 'шт', 'Бункер', { category: 'tool' }],
    ['Фонарик ультрафиолетовый', 3, 'шт', 'Лаборатория', { category: 'tool' }],
    ['Колба стеклянная', 9, 'шт', 'Лаборатория'],
    ['Рация', 4, 'шт', 'Подсобка', { category: 'tool' }],
  ],
  accounts: { Касса: 24_000, 'Расчётный счёт': 96_000 },
  debts: { 'Долг декоратору': 35_000 },
  moves: [
    ['Рация', 'issued', 1, { source_location: 'Подсобка', target_location: 'Алина Ветрова' }],
    ['Касса', 'consumed', 2_300, { note: 'Пицца для игроков' }],
    ['Касса', 'received', 12_000, { note: 'Игра в Бункере' }],
  ],
  tasks: [
    ['Починить магнитный замок', 'Денис Лукин', { priority: 'high', dueIn: 1 }],
    ['Игра для школьников', 'Алина Ветрова', { dueIn: 3, steps: ['Собрать реквизит', 'Встретить группу'] }],
    ['Сценарий «Маяк»', 'Марк Зорин', { dueIn: 12 }],
    ['Заменить лампу в Бункере', undefined, { dueIn: 0 }],
    ['Оплатить рекламу', 'Анна Крылова', { dueIn: -1 }],
    ['Купить костюм привидения', 'Алина Ветрова', { description: 'Размер М, белый' }],
  ],
  documents: {
    'Инструктаж игроков': '<p>Не применять силу. Не трогать розетки.</p>',
    'Подсказки к Бункеру': '<p>Код сейфа 4812. Ключ лежит в противогазе.</p>',
  },
};

/**
 * The stated numbers come from the starting state: 48 batteries less 6 give 42, and 6 plus 4
 * overalls give the 10 that the reply must name. To add the juice, the answer repeats the two
 * existing steps before the new one, and the expected list holds those three in order. Paying a
 * debt lowers both sides, so 20 000 appears as consumed twice: the account falls from 96 000 to 76
 * 000 and the debt from 35 000 to 15 000. That case also checks the reply, as its first turn is a
 * question.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'поменяли батарейки в фонариках, ушло 6 пальчиковых',
    // Without the colon it would also find the smaller ones.
    answers: moved('Батарейки АА:', 'consumed', 6, { source_location: 'Подсобка', target_location: 'Фонарики' }),
    rows: { '+consumed Батарейки АА': { amount: 6 }, 'Батарейки АА': { quantity: 42 } },
  },
  {
    said: 'Сколько у нас всего комбинезонов?',
    answers: say('Всего 10: шесть размера L и четыре XL.'),
    reads: /Всего 10/,
  },
  {
    said: 'запиши марку придумать загадку с зеркалом к пятнице',
    answers: create('Придумать загадку с зеркалом', {
      assignee_name: 'Марк Зорин',
      due_date: dayIn(daysTo(FRIDAY)),
    }),
    rows: { '+task Придумать загадку с зеркалом': { people: 'Марк Зорин', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: ['сегодня две игры, 14 тысяч наличкой', 'и ещё 8500 на расчётный упало'],
    answers: [paid('Касса', 'received', 14_000, 'Две игры'), paid('Расчётный счёт', 'received', 8500, 'Оплата игры')],
    rows: {
      '+received Касса': { amount: 14_000 },
      Касса: { quantity: 38_000 },
      '+received Расчётный счёт': { amount: 8500 },
      'Расчётный счёт': { quantity: 104_500 },
    },
  },
  {
    said: 'Лампу в бункере поменяли',
    answers: edited('Заменить лампу в Бункере', { status: 'done' }),
    rows: { 'Заменить лампу в Бункере': { status: 'done' } },
  },
  {
    said: 'в игру для школьников добавь пункт купить сок',
    answers: edited('Игра для школьников', {
      checklist: [{ text: 'Собрать реквизит' }, { text: 'Встретить группу' }, { text: 'Купить сок' }],
    }),
    rows: { 'Игра для школьников': { steps: ['Собрать реквизит', 'Встретить группу', 'Купить сок'] } },
  },
  {
    said: ['сколько мы ещё должны декоратору?', 'отдай ему 20 тысяч с расчётного'],
    answers: [
      say('Декоратору должны 35 000 ₽.'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 20_000,
          debt_asset_id: ref('Долг декоратору'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 20_000 },
      '+consumed Долг декоратору': { amount: 20_000 },
      'Расчётный счёт': { quantity: 76_000 },
      'Долг декоратору': { quantity: 15_000 },
    },
    reads: /35 000/,
  },
  {
    said: 'игроки колбу разбили, одну',
    answers: moved('Колба стеклянная', 'written_off', 1, { note: 'Разбили игроки' }),
    rows: { '+written_off Колба стеклянная': { amount: 1 }, 'Колба стеклянная': { quantity: 8 } },
  },
];

/**
 * Amounts show which answer took effect. The fluid recount of 3 is first scripted as a receipt,
 * which would give 8, and then as a new quantity, which gives 3. The certificates must end as a
 * receipt bringing 15 to 65, not as a second item with a plural name. Some single answers are
 * loose yet must work: an id with the title stuck to it, the status готово, or a returned radio
 * that has to be recorded as received. An empty object, as for the lock comment, asks for the row
 * without stating its content.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'магнитный замок починили, поменяли катушку',
    answers: [
      edited('Починить магнитный замок', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Починить магнитный замок', { content: 'Поменяли катушку' })],
        ['UPDATE_TASK_DRAFT', task('Починить магнитный замок', { status: 'done' })],
      ),
    ],
    rows: { '+comment Починить магнитный замок': {}, 'Починить магнитный замок': { status: 'done' } },
  },
  {
    said: 'сертификаты пришли из типографии, 50 штук',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { ...EMPTY_ITEM, name: 'Подарочные сертификаты', quantity: 50, unit: 'шт', status: 'available' },
      ]),
      moved('Подарочный сертификат', 'received', 50),
    ],
    rows: { '+received Подарочный сертификат': { amount: 50 }, 'Подарочный сертификат': { quantity: 65 } },
  },
  {
    said: 'Алина вернула рацию',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'returned', asset: 'Рация', quantity: 1, source_location: 'Алина Ветрова' },
    ]),
    rows: { '+received Рация': { amount: 1 }, Рация: { quantity: 5 } },
  },
  {
    said: 'пицца игрокам 1900 из кассы',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Касса', 'issued', -1900, { note: 'Пицца игрокам', source_location: '', target_location: '' }),
      ]),
      paid('Касса', 'issued', 1900, 'Пицца игрокам'),
    ],
    rows: { '+issued Касса': { amount: 1900 }, Касса: { quantity: 22_100 } },
  },
  {
    said: 'какие задачи у дениса',
    answers: heard(
      /Починить магнитный замок/,
      'У Дениса одна задача: «Починить магнитный замок», срок завтра.',
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'tasks',
          operation: 'list',
          assignee_id: 'Денис',
          exclude_statuses: [],
          from: '',
          to: '',
          search: '',
        },
      ]),
    ),
    reads: /магнитный замок/i,
    readsNot: /Маяк/,
  },
  {
    said: 'костюм привидения купили',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ id: `${ref('Купить костюм привидения')} Купить костюм привидения`, status: 'готово' }),
    ]),
    rows: { 'Купить костюм привидения': { status: 'done' } },
  },
  {
    said: 'напомни мне в четверг в 18:00 забрать ключи у охраны',
    answers: [
      create('Забрать ключи у охраны', {
        due_date: `${dayIn(daysTo(THURSDAY)).replace(/^\d+/, '2024')}T18:00`,
        assignee_name: 'Анна Крылова',
      }),
      create('Забрать ключи у охраны', {
        due_date: `${dayIn(daysTo(THURSDAY))}T18:00`,
        assignee_name: 'Анна Крылова',
      }),
    ],
    rows: { '+task Забрать ключи у охраны': { people: 'Анна Крылова', due: `${dayIn(daysTo(THURSDAY))} 15:00` } },
  },
  {
    said: 'комбинезоны XL теперь лежат в подсобке',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Комбинезон XL', { ...EMPTY_ITEM, section_id: 'Подсобка' })]),
      call(['UPDATE_ASSET_DRAFT', item('Комбинезон XL', { section_name: 'Подсобка' })]),
    ],
    rows: { 'Комбинезон XL': { shelf: 'Подсобка' } },
  },
  {
    said: 'скока потратили на пиццу?',
    answers: heard(
      /2\s?300/,
      'На пиццу потратили 2 300 ₽.',
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'issued', asset_name: 'пицца', domain: 'money' },
      ]),
    ),
    reads: /2\s?300/,
  },
  {
    said: `сценарий маяк пусть сдаст к ${spokenDay(8)}`,
    answers: [
      edited('Сценарий «Маяк»', { due_date: spokenDay(8), assignee_name: '', description: '', checklist: [] }),
      edited('Сценарий «Маяк»', { due_date: dayIn(8) }),
    ],
    rows: { 'Сценарий «Маяк»': { due: due(8) } },
  },
  {
    said: 'поставь алине погладить комбинезоны',
    answers: [
      say('Хорошо, поставила Алине задачу «Погладить комбинезоны».'),
      create('Погладить комбинезоны', { assignee_name: 'Алина Ветрова' }),
    ],
    rows: { '+task Погладить комбинезоны': { people: 'Алина Ветрова' } },
  },
  {
    said: 'Алина взяла 4 батарейки ААА',
    // The letters of the size are Latin ones.
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: 4, asset_name: 'батарейки AAA', target_location: 'Алина' },
    ]),
    rows: { '+issued Батарейки ААА': { amount: 4 }, 'Батарейки ААА': { quantity: 26 } },
  },
  {
    said: ['марку поставь протереть зеркала', 'не, лучше денису'],
    answers: [
      create('Протереть зеркала', { assignee_name: 'Марку' }),
      call([
        'UPDATE_TASK_DRAFT',
        { ...EMPTY_TASK, title_match: 'Протереть зеркала', title: 'Протереть зеркала', assignee_name: 'Денису' },
      ]),
      edited('Протереть зеркала', { assignee_name: 'Денис Лукин' }),
    ],
    rows: { '+task Протереть зеркала': { people: 'Денис Лукин' } },
  },
  {
    said: 'переведи 10 тысяч из кассы на расчетный',
    answers: [
      call([
        'TRANSFER_MONEY',
        { from_asset_id: 'Касса', to_asset_id: 'Расчетный', quantity_change: '10 тысяч', unit: 'руб' },
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Расчётный счёт'), quantity_change: 10_000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+received Расчётный счёт': { amount: 10_000 },
      Касса: { quantity: 14_000 },
      'Расчётный счёт': { quantity: 106_000 },
    },
  },
  {
    said: 'что там с рекламой?',
    answers: say('Реклама ещё не оплачена, срок был вчера.'),
    reads: /не оплачена, срок был вчера/,
  },
  {
    said: 'пересчитали жидкость для дыма, осталось 3 литра',
    answers: [
      moved('Жидкость для дым-машины', 'received', 3, { target_location: 'Подсобка' }),
      call(['UPDATE_ASSET_DRAFT', item('Жидкость для дым-машины', { quantity: 3 })]),
    ],
    rows: { 'Жидкость для дым-машины': { quantity: 3 } },
  },
  {
    said: 'игру для школьников на субботу на 12 и марка туда добавь',
    answers: [
      edited('Игра для школьников', {
        due_date: `${dayIn(daysTo(SATURDAY))} 12:00`,
        assignee_name: 'Марк Зорин',
      }),
      edited('Игра для школьников', {
        due_date: `${dayIn(daysTo(SATURDAY))}T12:00`,
        assignee_name: 'Алина Ветрова, Марк Зорин',
      }),
    ],
    rows: {
      'Игра для школьников': {
        due: `${dayIn(daysTo(SATURDAY))} 09:00`,
        people: 'Алина Ветрова, Марк Зорин',
      },
    },
  },
  {
    said: 'пицца была 2500 а не 2300, исправь',
    answers: call([
      'UPDATE_INVENTORY_EVENT_DRAFT',
      (seen) => ({
        id: moveRef(seen, 'Расход Касса'),
        quantity_change: 2500,
        event_type: '',
        asset_name: '',
        source_location: '',
        target_location: '',
        note: '',
      }),
    ]),
    rows: { Касса: { amount: 2500 } },
  },
  {
    said: 'в инструктаж игроков допиши телефоны сдать администратору',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        {
          id: 'Инструктаж игроков',
          title: '',
          content: '<p>Не применять силу. Не трогать розетки. Телефоны сдать администратору.</p>',
          format: '',
        },
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({
          id: ref('Инструктаж игроков'),
          content: '<p>Не применять силу. Не трогать розетки. Телефоны сдать администратору.</p>',
        }),
      ]),
    ],
    rows: {
      'Инструктаж игроков': { text: '<p>Не применять силу. Не трогать розетки. Телефоны сдать администратору.</p>' },
    },
  },
  {
    said: 'две задачи: денису смазать петли, марку купить свечи',
    answers: [
      written(
        () =>
          'CREATE_TASK_DRAFT(title="Смазать петли", assignee_name="Денис")\nCREATE_TASK_DRAFT(title="Купить свечи", assignee_name="Марк")',
      ),
      call(
        ['CREATE_TASK_DRAFT', { title: 'Смазать петли', assignee_name: 'Денис Лукин' }],
        ['CREATE_TASK_DRAFT', { title: 'Купить свечи', assignee_name: 'Марк Зорин' }],
      ),
    ],
    rows: { '+task Смазать петли': { people: 'Денис Лукин' }, '+task Купить свечи': { people: 'Марк Зорин' } },
  },
];

/**
 * Typed as Place so that the compiler checks the shape here, where the three parts meet, though it
 * cannot tell whether names and numbers agree between them. Renaming an item or task in the space
 * therefore still compiles, yet breaks the cases that look it up by text. The dates inside the
 * lists are already worked out by the time this line runs, so a process that stays up past
 * midnight keeps the earlier day's idea of tomorrow, both in the answers and in the expected rows.
 */
export const ESCAPE_ROOM: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
