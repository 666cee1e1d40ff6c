/*
 * Sets up one small business as test data for a chat assistant: its opening stock, money, tasks
 * and documents, then scripted chats run against it. Each case pairs what a person says with the
 * answers a played model gives, and with what must hold afterwards, as changed rows or as patterns
 * the reply must match. The cases find their goods, accounts and tasks by the exact names in the
 * opening state. Expected totals are worked out from the opening numbers and never from an earlier
 * case, so each case needs a fresh copy of that state. Both lists leave through the single
 * exported object.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Goods are tuples of name, quantity, unit, shelf and optional extras, so the order of the
 * elements matters. Quantities and balances are already the figures after the listed moves: 12
 * bottles of water were issued, yet the water question expects 72, and the cash desk still counts
 * from 14_500 despite the 1800 lunch. That lunch note is what the question about spending on
 * lunches must find. A negative dueIn puts a deadline in the past, as with the insurance task. Two
 * task assignees are absent from staff, so that list is not everyone a task can belong to.
 */
const SPACE: Space = {
  staff: ['Кирилл Зуев', 'Дарья Мельник'],
  shelves: ['Велопарковка', 'Контора', 'Мастерская'],
  goods: [
    ['Велосипед городской', 12, 'шт', 'Велопарковка', { category: 'tool' }],
    ['Велосипед горный', 5, 'шт', 'Велопарковка', { category: 'tool' }],
    ['Шлем взрослый', 18, 'шт', 'Контора', { category: 'tool' }],
    ['Шлем детский', 7, 'шт', 'Контора', { category: 'tool' }],
    ['Камера 26', 14, 'шт', 'Мастерская', { min_quantity: 5 }],
    ['Камера 28', 9, 'шт', 'Мастерская'],
    ['Смазка для цепи', 4, 'шт', 'Мастерская'],
    ['Вода 0,5', 72, 'шт', 'Контора'],
    ['Дождевики', 30, 'шт', 'Контора'],
    ['Карты города', 150, 'шт', 'Контора'],
  ],
  accounts: { Касса: 14_500, 'Карта Сбер': 96_000 },
  debts: { 'Долг за аренду': 35_000 },
  moves: [
    ['Касса', 'issued', 1800, { note: 'Обед для группы' }],
    ['Вода 0,5', 'issued', 12, { source_location: 'Контора', note: 'группа из Казани' }],
  ],
  tasks: [
    ['Экскурсия по набережной', 'Кирилл Зуев', { dueIn: 2, steps: ['Проверить тормоза', 'Взять аптечку'] }],
    ['Ночной маршрут', 'Дарья Мельник', { dueIn: 6, description: 'Старт от фонтана, 18 км' }],
    ['Починить горный велосипед', 'Пётр Соколов', { priority: 'high' }],
    ['Продлить страховку', 'Анна Крылова', { dueIn: -3 }],
    ['Напечатать листовки'],
  ],
  documents: {
    'Памятка туристу': '<p>Наденьте шлем.</p><p>Держитесь за гидом.</p>',
    'Прайс экскурсий': '<p>Набережная 1500 руб.</p>',
  },
};

/**
 * Here the model answers properly, sometimes after a query or a question. A row key with a plus
 * stands for something newly recorded, a key without it for the state of a named thing: two tubes
 * taken give an issued row of 2 and leave 14 - 2 = 12. Weekdays go through daysTo in both the
 * answer and the expected row, so the cases hold on whatever day they run. The document case puts
 * the old paragraphs back only if the text handed to it contains them; otherwise only the new
 * paragraph is sent and the expected text fails to match.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Кирилл взял две камеры 26',
    answers: moved('Камера 26', 'issued', 2, { target_location: 'Кирилл Зуев' }),
    rows: { '+issued Камера 26': { amount: 2, to: 'Кирилл Зуев' }, 'Камера 26': { quantity: 12 } },
  },
  {
    said: 'даше на четверг забрать дождевики из химчистки',
    answers: create('Забрать дождевики из химчистки', {
      assignee_name: 'Дарья Мельник',
      due_date: dayIn(daysTo(THURSDAY)),
    }),
    rows: { '+task Забрать дождевики из химчистки': { people: 'Дарья Мельник', due: due(daysTo(THURSDAY)) } },
  },
  { said: 'воды сколько осталось', answers: say('Осталось 72 бутылки.'), reads: /Осталось 72 бутылки/ },
  {
    said: 'Группа расплатилась, 9 тысяч наличкой, в кассе',
    answers: paid('Касса', 'received', 9000, 'Оплата экскурсии'),
    rows: { '+received Касса': { amount: 9000 }, Касса: { quantity: 23_500 } },
  },
  {
    said: 'Допиши в памятку туристу чтоб брали с собой воду',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Памятка туристу', ({ text }) => ({
        content: `${text.includes('Наденьте шлем') ? '<p>Наденьте шлем.</p><p>Держитесь за гидом.</p>' : ''}<p>Возьмите с собой воду.</p>`,
      })),
    ]),
    rows: {
      'Памятка туристу': {
        text: '<p>Наденьте шлем.</p><p>Держитесь за гидом.</p><p>Возьмите с собой воду.</p>',
      },
    },
  },
  {
    said: 'Сколько мы на обеды группам потратили?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'обед' }]),
      heard(/1\s?800/, 'На обеды ушло 1800 рублей.', say('Трат на обеды не нашла.')),
    ],
    reads: /1\s?800/,
  },
  {
    ...talk(
      ['Ночной маршрут переносим', say('На какой день перенести?')],
      ['на субботу', edited('Ночной маршрут', { due_date: dayIn(daysTo(SATURDAY)) })],
    ),
    rows: { 'Ночной маршрут': { due: due(daysTo(SATURDAY)) } },
  },
  {
    ...talk(
      ['Петя горный починил', say('Что записать в итог?')],
      [
        'трос поменял',
        call(
          ['ADD_TASK_COMMENT', task('Починить горный велосипед', { content: 'Поменял трос' })],
          ['UPDATE_TASK_DRAFT', task('Починить горный велосипед', { status: 'done' })],
        ),
      ],
      [
        'пусть завтра остальные велики проверит',
        create('Проверить остальные велосипеды', { assignee_name: 'Пётр Соколов', due_date: dayIn(1) }),
      ],
    ),
    rows: {
      'Починить горный велосипед': { status: 'done' },
      '+comment Починить горный велосипед': { text: 'Поменял трос' },
      '+task Проверить остальные велосипеды': { people: 'Пётр Соколов', due: due(1) },
    },
  },
];

/**
 * Mostly clumsy or wrong answers whose outcome must still be right. In an array the later answer
 * is usually the corrected try, and the earlier one must leave no trace: setting tube 28 to 10 and
 * then receiving 10 must end at 9 + 10 = 19. Where a faulty answer stands alone, the right rows
 * must come from it: a change of -2 on a vague helmet name must become 2 written off the
 * children's helmets, 7 - 2 = 5. In the raincoat talk a guessed write-off of 1 has to be refused,
 * since 30 - 5 = 25 leaves no room for it.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Даше поставь на пятницу встретить группу на вокзале',
    answers: [
      create('Встретить группу на вокзале', {
        ...EMPTY_TASK,
        title: 'Встретить группу на вокзале',
        assignee_name: 'Даша',
        due_date: dayIn(daysTo(FRIDAY)),
      }),
      create('Встретить группу на вокзале', { assignee_name: 'Дарья Мельник', due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { '+task Встретить группу на вокзале': { people: 'Дарья Мельник', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'камеры на 28 приехали, 10 шт',
    answers: [call(['UPDATE_ASSET_DRAFT', item('Камера 28', { quantity: 10 })]), moved('Камера 28', 'received', 10)],
    rows: { '+received Камера 28': { amount: 10 }, 'Камера 28': { quantity: 19 } },
  },
  {
    said: '2 шлема детских треснули, спиши',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: -2, asset_name: 'шлем', note: 'треснули' },
    ]),
    rows: { '+written_off Шлем детский': { amount: 2 }, 'Шлем детский': { quantity: 5 } },
  },
  {
    said: 'Страховку продлила',
    answers: [say('Отлично, страховка продлена!'), edited('Продлить страховку', { status: 'done' })],
    rows: { 'Продлить страховку': { status: 'done' } },
  },
  {
    said: 'кто у нас набережную ведет?',
    answers: say('Экскурсию по набережной ведёт Кирилл Зуев.'),
    reads: /ведёт Кирилл Зуев/,
  },
  {
    said: 'Закинула 3000 с кассы на карту',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'transferred',
        quantity_change: 3000,
        asset_id: ref('Касса'),
        target_location: 'карта',
      }),
    ]),
    rows: {
      '+consumed Касса': { amount: 3000 },
      '+received Карта Сбер': { amount: 3000 },
      Касса: { quantity: 11_500 },
      'Карта Сбер': { quantity: 99_000 },
    },
  },
  {
    said: 'погаси долг за аренду на десять тысяч с карты',
    answers: [
      call(['PAY_DEBT', { quantity_change: '10 тысяч', debt_name: 'аренда', cash_name: 'карта' }]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 10_000,
          debt_asset_id: ref('Долг за аренду'),
          cash_asset_id: ref('Карта Сбер'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта Сбер': { amount: 10_000 },
      '+consumed Долг за аренду': { amount: 10_000 },
      'Карта Сбер': { quantity: 86_000 },
      'Долг за аренду': { quantity: 25_000 },
    },
  },
  {
    said: 'Ночной маршрут пусть Кирилл ведёт вместо Даши',
    answers: [
      edited('Ночной маршрут', { ...EMPTY_TASK, title: 'Ночной маршрут', assignee_name: 'Кирилл' }),
      edited('Ночной маршрут', { assignee_name: 'Кирилл Зуев' }),
    ],
    rows: { 'Ночной маршрут': { people: 'Кирилл Зуев', status: 'todo' } },
  },
  {
    said: 'в набережную еще пунктом взять насос',
    answers: edited('Экскурсия по набережной', { checklist: ['Взять насос'] }),
    rows: { 'Экскурсия по набережной': { steps: ['Проверить тормоза', 'Взять аптечку', 'Взять насос'] } },
  },
  {
    said: 'надо воды купить, 4 упаковки',
    answers: [moved('Вода 0,5', 'received', 4), create('Купить 4 упаковки воды')],
    rows: { '+task Купить 4 упаковки воды': {} },
  },
  {
    said: 'листовки напечатали',
    answers: [
      create('Напечатать листовки', { ...EMPTY_TASK, title: 'Напечатать листовки' }),
      edited('Напечатать листовки', { status: 'done' }),
    ],
    rows: { 'Напечатать листовки': { status: 'done' } },
  },
  {
    said: '40 карт города отдали в отель',
    answers: written(
      () =>
        '```json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "issued", "quantity_change": "40 шт", "asset_id": "Карты города", "target_location": "отель"}}\n```',
    ),
    rows: { '+issued Карты города': { amount: 40 }, 'Карты города': { quantity: 110 } },
  },
  {
    said: 'Сколько у нас всего шлемов',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', search: 'шлемов' }]),
      heard(/25|18[\s\S]*7|7[\s\S]*18/, 'Всего 25 шлемов.', say('Шлемов нет.')),
    ],
    reads: /25/,
    readsNot: /Шлемов нет/,
  },
  {
    said: 'Кирилл 8 дождевиков вернул',
    answers: [moved('Дождевики', 'returned', 8, { source_location: 'Кирилл' }), moved('Дождевики', 'received', 8)],
    rows: { '+received Дождевики': { amount: 8 }, Дождевики: { quantity: 38 } },
  },
  {
    said: 'ночной маршрут отменился, удали',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Ночной маршрут')], all: true })]),
    rows: { 'Ночной маршрут': null },
  },
  {
    said: 'в прайсе экскурсий набережная теперь 1800',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Прайс экскурсий', {
          title: '',
          subtitle: '',
          content: '<p>Набережная 1800 руб.</p>',
          format: '',
          parent_id: '',
        }),
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс экскурсий', { content: '<p>Набережная 1800 руб.</p>' })]),
    ],
    rows: { 'Прайс экскурсий': { text: '<p>Набережная 1800 руб.</p>' } },
  },
  {
    said: 'напомни мне в среду позвонить в отель',
    answers: [
      create('Позвонить в отель', { due_date: 'среда', assignee_name: 'мне' }),
      create('Позвонить в отель', { due_date: dayIn(daysTo(WEDNESDAY)), assignee_name: 'Анна Крылова' }),
    ],
    rows: { '+task Позвонить в отель': { people: 'Анна Крылова', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'одну камеру 28 поставили на городской',
    answers: moved('Камера 26', 'issued', 1, { target_location: 'Велосипед городской' }),
    rows: { '+issued Камера 28': { amount: 1 }, 'Камера 28': { quantity: 8 } },
  },
  {
    said: 'Купили смазку, 6 штук, 2400 из кассы',
    answers: [
      moved('Смазка для цепи', 'received', 6),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Смазка для цепи', 'received', 6)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 2400, 'Смазка')],
      ),
    ],
    rows: {
      '+received Смазка для цепи': { amount: 6 },
      'Смазка для цепи': { quantity: 10 },
      '+issued Касса': { amount: 2400 },
      Касса: { quantity: 12_100 },
    },
  },
  {
    ...talk(
      [
        'спиши дождевики',
        (seen) => (seen.isRefused ? say('Сколько дождевиков списать?') : moved('Дождевики', 'written_off', 1))(seen),
      ],
      ['пять, порвались', moved('Дождевики', 'written_off', 5, { note: 'порвались' })],
    ),
    rows: { '+written_off Дождевики': { amount: 5 }, Дождевики: { quantity: 25 } },
  },
];

/**
 * Both lists share one opening state, so a changed number there must be carried into each expected
 * row built on it. The cash desk's 14_500, for example, stands behind 23_500 after a payment of
 * 9000, 11_500 after 3000 moves to the card, and 12_100 after 2400 is spent on lubricant. Names
 * need the same care, because ref, item and task are given them literally and the row keys repeat
 * them. The helmet total of 25 is likewise 18 adult plus 7 children's helmets, so changing either
 * stock also changes the reply that case looks for.
 */
export const BICYCLE_TOURS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
