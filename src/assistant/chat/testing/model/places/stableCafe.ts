/*
 * Describes a riding stable with a café as test data, then lists what its owner might say and what
 * the assistant should do about it. SPACE holds the starting records; the cases quote them by
 * name, both in the scripted answers and in the expected rows. Several accounts and near-identical
 * goods make choosing the right record part of the task. A case states its outcome as rows, as a
 * pattern the reply must match, or as a pattern it must not match. Expected amounts start from
 * SPACE in every case, so one phrase never builds on the result of another, except for turns
 * joined by talk.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase, spokenDay } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Some goods differ by one word or number, such as the 250 and 400 ml cups, so a phrase has to be
 * matched to the exact name: six broken 400 ml cups leave 120 − 6 = 114 and leave the other size
 * alone. Debts are stored as positive amounts owed; borrowing 9000 more for hay raises 33_000 to
 * 42_000, and repaying the vet 3000 lowers 7500 to 4500. The oats figure of 400 already allows for
 * the earlier issue of 25. The coffee machine task passes undefined for its assignee to keep the
 * options in third place. Deadlines are day offsets, with 0 meaning today.
 */
const SPACE: Space = {
  staff: ['Нина Егорова', 'Прохор Ельцов'],
  shelves: ['Сарай', 'Амуничник', 'Кухня', 'Бар'],
  goods: [
    ['Сено', 180, 'тюк', 'Сарай'],
    ['Овёс', 400, 'кг', 'Сарай'],
    ['Опилки', 60, 'мешок', 'Сарай'],
    ['Морковь', 35, 'кг', 'Сарай'],
    ['Попона зимняя', 7, 'шт', 'Амуничник'],
    ['Попона летняя', 5, 'шт', 'Амуничник'],
    ['Седло детское', 3, 'шт', 'Амуничник', { category: 'tool' }],
    ['Седло взрослое', 6, 'шт', 'Амуничник', { category: 'tool' }],
    ['Сосиски', 40, 'шт', 'Кухня'],
    ['Молоко', 14, 'л', 'Кухня'],
    ['Кофе в зёрнах', 5, 'кг', 'Бар'],
    ['Стакан 250 мл', 200, 'шт', 'Бар'],
    ['Стакан 400 мл', 120, 'шт', 'Бар'],
  ],
  accounts: { 'Касса конюшни': 28_000, 'Касса кафе': 12_300, 'Банковский счёт': 96_000 },
  debts: { 'Долг за сено': 33_000, 'Долг ветеринару': 7500 },
  moves: [['Овёс', 'issued', 25, { source_location: 'Сарай', target_location: 'Денники' }]],
  tasks: [
    ['Расчистить копыта Буяну', 'Прохор Ельцов', { dueIn: 2 }],
    ['Привить лошадей', 'Нина Егорова', { dueIn: 6, steps: ['Буян', 'Заря', 'Марципан'] }],
    ['Фотосессия с Зарёй', 'Нина Егорова', { dueIn: 5, description: 'Нужны плед и белая попона' }],
    ['Починить кофемашину', undefined, { priority: 'high' }],
    ['Заказать сено', 'Анна Крылова', { dueIn: 8 }],
    ['Встретить ветеринара', 'Анна Крылова', { dueIn: 1 }],
    ['Убрать леваду', 'Прохор Ельцов', { dueIn: 0 }],
  ],
  documents: {
    'Правила катания': '<p>Без шлема в седло не садимся.</p><p>Детям до 7 лет — только шагом.</p>',
    'Меню кафе': '<p>Капучино — 180 руб.</p><p>Сосиска в тесте — 90 руб.</p>',
  },
};

/**
 * Row fields have their own names: a checklist is compared as steps, an assignee as people, and
 * text covers a description, a comment or a document body. An empty object, as for the coffee
 * machine comment, expects the record without naming any field of it. The hay deadline uses the
 * same offset three times, in spokenDay(3), dayIn(3) and due(3), and these have to change
 * together. The cup question has no query call of its own; its answer is tied to the stock line
 * for the 250 ml cup. For corrected oats the balance is 400 − 20 = 380, so the first 30 must not
 * be counted as well.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Прохор увёз 12 тюков сена в дальнюю леваду',
    answers: moved('Сено', 'issued', 12, { target_location: 'Дальняя левада' }),
    rows: { '+issued Сено': { amount: 12 }, Сено: { quantity: 168 } },
  },
  {
    said: 'кафе сегодня 7350 наличными',
    answers: paid('Касса кафе', 'received', 7350, 'выручка'),
    rows: { '+received Касса кафе': { amount: 7350 }, 'Касса кафе': { quantity: 19_650 } },
  },
  {
    said: 'В прививки добавь Звёздочку',
    answers: edited('Привить лошадей', {
      checklist: [{ text: 'Буян' }, { text: 'Заря' }, { text: 'Марципан' }, { text: 'Звёздочка' }],
    }),
    rows: { 'Привить лошадей': { steps: ['Буян', 'Заря', 'Марципан', 'Звёздочка'] } },
  },
  {
    said: 'Кофемашину починили, поменяли помпу',
    answers: call(
      ['ADD_TASK_COMMENT', task('Починить кофемашину', { content: 'Поменяли помпу' })],
      ['UPDATE_TASK_DRAFT', task('Починить кофемашину', { status: 'done' })],
    ),
    rows: { '+comment Починить кофемашину': {}, 'Починить кофемашину': { status: 'done' } },
  },
  {
    said: `Сено надо заказать до ${spokenDay(3)}`,
    answers: edited('Заказать сено', { due_date: dayIn(3) }),
    rows: { 'Заказать сено': { due: due(3) } },
  },
  {
    said: 'Стаканов каких сколько осталось?',
    answers: conclude(/Стакан 250 мл: 200 шт/, 'На 250 мл осталось 200, на 400 мл — 120.'),
    reads: /осталось 200.*120/,
  },
  {
    ...talk(
      ['Прохор взял 30 кг овса', moved('Овёс', 'issued', 30, { target_location: 'Прохор Ельцов' })],
      [
        'ой, 20',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Выдача Овёс: 30'), quantity_change: 20 }),
        ]),
      ],
    ),
    rows: { '+issued Овёс': { amount: 20 }, Овёс: { quantity: 380 } },
  },
  {
    ...talk(
      ['Ветеринару отдали 3000 долга', say('С какого счёта?')],
      [
        'касса конюшни',
        call([
          'PAY_DEBT',
          ({ ref }) => ({
            quantity_change: 3000,
            debt_asset_id: ref('Долг ветеринару'),
            cash_asset_id: ref('Касса конюшни'),
          }),
        ]),
      ],
    ),
    rows: {
      '+consumed Касса конюшни': { amount: 3000 },
      '+consumed Долг ветеринару': { amount: 3000 },
      'Касса конюшни': { quantity: 25_000 },
      'Долг ветеринару': { quantity: 4500 },
    },
  },
];

/**
 * Paired answers run from a wrong reading to the right one: three sacks of 40 kg are first booked
 * as 3, then as 120, giving 400 + 120 = 520. Other cases have one flawed answer and rows that
 * follow the phrase instead. Riding income names the café till, yet 8400 is expected in the stable
 * till (36_400). A quantity of −3500 must be recorded as 3500. The sold blanket's money is sent as
 * issued but expected as received, 28_000 + 2500 = 30_500. For the expired sausages, item and
 * reason are swapped, and the write-off must still reach Сосиски, 40 − 10 = 30.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Привезли 20 тюков сена, 9 тысяч записали нам в долг',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Сено', 'received', 20, { target_location: 'Сарай' })],
        [
          'PAY_DEBT',
          ({ ref }) => ({
            quantity_change: 9000,
            debt_asset_id: ref('Долг за сено'),
            cash_asset_id: ref('Касса конюшни'),
          }),
        ],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Сено', 'received', 20, { target_location: 'Сарай' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Долг за сено', 'received', 9000, { asset_kind: 'debt' })],
      ),
    ],
    rows: {
      '+received Сено': { amount: 20 },
      '+received Долг за сено': { amount: 9000 },
      Сено: { quantity: 200 },
      'Долг за сено': { quantity: 42_000 },
    },
  },
  {
    said: 'молоко привезли в кафе, 10 литров',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Молоко', quantity: 10, unit: 'л', section_name: 'Кафе' }]),
      moved('Молоко', 'received', 10, { target_location: 'Кухня' }),
    ],
    rows: { '+received Молоко': { amount: 10 }, Молоко: { quantity: 24 } },
  },
  {
    said: 'За катания сегодня 8400, в кассу конюшни',
    answers: paid('Касса кафе', 'received', 8400, 'катания'),
    rows: { '+received Касса конюшни': { amount: 8400 }, 'Касса конюшни': { quantity: 36_400 } },
  },
  {
    said: 'Марципана продали, убери его из прививок',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Привить лошадей')] })]),
      edited('Привить лошадей', { checklist: [{ text: 'Буян' }, { text: 'Заря' }] }),
    ],
    rows: { 'Привить лошадей': { steps: ['Буян', 'Заря'] } },
  },
  {
    said: 'леваду Прохор не успевает, пусть завтра Нина уберёт',
    answers: [
      create('Убрать леваду', { assignee_name: 'Нина', due_date: 'завтра' }),
      edited('Убрать леваду', { assignee_name: 'Нина Егорова', due_date: dayIn(1) }),
    ],
    rows: { 'Убрать леваду': { people: 'Нина Егорова', due: due(1), status: 'todo' } },
  },
  {
    said: 'Буяну копыта сделали, кузнецу 3500 из кассы конюшни',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Расчистить копыта Буяну', { status: 'completed', assignee_name: '', due_date: '' })],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: -3500, asset_name: 'касса конюшни', target_location: 'кузнец' },
      ],
    ),
    rows: {
      'Расчистить копыта Буяну': { status: 'done' },
      '+issued Касса конюшни': { amount: 3500 },
      'Касса конюшни': { quantity: 24_500 },
    },
  },
  {
    said: 'к фотосессии допиши: взять морковку',
    answers: [
      edited('Фотосессия с Зарёй', { description: 'Взять морковку' }),
      edited('Фотосессия с Зарёй', { description: 'Нужны плед и белая попона\nВзять морковку' }),
    ],
    rows: { 'Фотосессия с Зарёй': { text: 'Нужны плед и белая попона\nВзять морковку' } },
  },
  {
    said: 'что у меня на завтра?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', from: dayIn(1), to: dayIn(1) }]),
      conclude(/Встретить ветеринара/, 'На завтра у вас: встретить ветеринара.'),
    ],
    reads: /встретить ветеринара/i,
    readsNot: /фотосессия/i,
  },
  {
    said: 'Опилок 15 мешков в денники',
    answers: moved('Опилки', 'issued', 15, { source_location: 'Денники', target_location: 'Сарай' }),
    rows: { '+issued Опилки': { amount: 15 }, Опилки: { quantity: 45 } },
  },
  {
    said: 'Сделай счёт на аренду манежа, 15 тысяч за январь',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Аренда манежа', category: 'Касса', quantity: 15_000, unit: '₽' }]),
      call([
        'GENERATE_DOCUMENT',
        {
          title: 'Счёт на аренду манежа',
          format: 'pdf',
          content: 'Счёт на оплату. Аренда манежа за январь. Итого: 15 000 руб.',
        },
      ]),
    ],
    rows: { '+document Счёт на аренду манежа': {} },
  },
  {
    said: 'капучино в меню теперь 200',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Меню кафе', { content: 'Капучино — 200 руб.' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Меню кафе', { content: '<p>Капучино — 200 руб.</p><p>Сосиска в тесте — 90 руб.</p>' }),
      ]),
    ],
    rows: { 'Меню кафе': { text: '<p>Капучино — 200 руб.</p><p>Сосиска в тесте — 90 руб.</p>' } },
  },
  {
    said: 'моркови 4 кило Буяну',
    answers: written(
      () =>
        'CREATE_INVENTORY_EVENT_DRAFT(event_type="issued", quantity_change=4, asset_name="Морковь", target_location="Буян")',
    ),
    rows: { '+issued Морковь': { amount: 4 }, Морковь: { quantity: 31 } },
  },
  {
    said: 'Нина разбила 6 стаканов на 400',
    answers: [
      moved('Стакан 400 мл', 'issued', 6, { target_location: 'Нина Егорова', note: 'разбила' }),
      moved('Стакан 400 мл', 'written_off', 6, { note: 'разбила' }),
    ],
    rows: { '+written_off Стакан 400 мл': { amount: 6 }, 'Стакан 400 мл': { quantity: 114 } },
  },
  {
    said: 'Удали все задачи Прохора',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { all: true }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Расчистить копыта Буяну'), ref('Убрать леваду')] })]),
    ],
    rows: { 'Расчистить копыта Буяну': null, 'Убрать леваду': null },
  },
  {
    said: 'продали зимнюю попону, 2500 легли в кассу конюшни',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Попона зимняя', 'issued', 1, { target_location: 'Покупатель' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса конюшни', 'issued', 2500, 'продали зимнюю попону')],
    ),
    rows: {
      '+issued Попона зимняя': { amount: 1 },
      '+received Касса конюшни': { amount: 2500 },
      'Попона зимняя': { quantity: 6 },
      'Касса конюшни': { quantity: 30_500 },
    },
  },
  {
    said: 'кофемашиной пусть Нина займётся',
    answers: [
      edited('Починить кофемашину', {
        title: 'Починить кофемашину',
        assignee_name: 'Нина',
        priority: 'normal',
        status: 'todo',
        estimated_hours: 0,
      }),
      edited('Починить кофемашину', { assignee_name: 'Нина Егорова' }),
    ],
    rows: { 'Починить кофемашину': { people: 'Нина Егорова' } },
  },
  {
    said: 'Овса три мешка по 40 кило привезли',
    answers: [
      moved('Овёс', 'received', 3, { target_location: 'Сарай' }),
      moved('Овёс', 'received', 120, { target_location: 'Сарай' }),
    ],
    rows: { '+received Овёс': { amount: 120 }, Овёс: { quantity: 520 } },
  },
  {
    ...talk(
      ['сосиски списать надо', say('Сколько списать и по какой причине?')],
      [
        '10, просрочка',
        call([
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'written_off', quantity_change: '10', asset_name: 'просрочка', note: 'сосиски' },
        ]),
      ],
    ),
    rows: { '+written_off Сосиски': { amount: 10 }, Сосиски: { quantity: 30 } },
  },
  {
    said: 'Купили 3 кг кофе в зёрнах, 4200 с банковского',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кофе в зёрнах', 'issued', 3, { target_location: 'Бар' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Банковский счёт', 'issued', 4200, 'кофе')],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кофе в зёрнах', 'received', 3, { target_location: 'Бар' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Банковский счёт', 'issued', 4200, 'кофе')],
      ),
    ],
    rows: {
      '+received Кофе в зёрнах': { amount: 3 },
      '+issued Банковский счёт': { amount: 4200 },
      'Кофе в зёрнах': { quantity: 8 },
      'Банковский счёт': { quantity: 91_800 },
    },
  },
  {
    said: 'В правилах катания шагом теперь до 8 лет',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Правила катания', { content: '<p>Детям до 8 лет — только шагом.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Правила катания', {
          content: '<p>Без шлема в седло не садимся.</p><p>Детям до 8 лет — только шагом.</p>',
        }),
      ]),
    ],
    rows: {
      'Правила катания': { text: '<p>Без шлема в седло не садимся.</p><p>Детям до 8 лет — только шагом.</p>' },
    },
  },
];

/**
 * The three parts have to be edited as one set, since rows repeat figures and texts from the
 * space. A new task due tomorrow, for example, would belong in the reply to «что у меня на
 * завтра?» if it were the speaker's own, although the present pattern asks just for the vet and
 * rules out the photo session, which is five days away. Replaced texts need the same care: updates
 * to the menu and riding rules send all paragraphs, so a paragraph added to the starting document
 * must also be added to the last answer and to the expected text, or the case would expect it to
 * be lost.
 */
export const STABLE_CAFE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
