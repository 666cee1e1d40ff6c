/*
 * Sets up a small nail studio and the conversations played in it, from a single phrase to two
 * turns where the second depends on the first. The phrase goes in, the played model gives its
 * scripted answers, and the case then compares the workspace with rows, the reply with reads, or
 * both. Some answers are functions of what the model has seen so far, which lets them use ids that
 * exist once the workspace or an earlier movement has been created. The starting figures in SPACE
 * feed both the expected rows and the sums spoken in replies, so these have to be changed
 * together.
 */
import { dayIn } from '../company.ts';
import { call, type Seen, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, written } from '../weakSlips.ts';

/**
 * Several replies are computed from these rows. Cash of 14 300 against a supplier debt of 12 600
 * gives the 1 700 promised as left over, and gloves at 3 and 5 packs give the 8 that the stock
 * question accepts as a total. The dueIn values count days from today: 1 is spoken of as tomorrow
 * and -3 as overdue, and the reply about one colleague's tasks counts on exactly two tasks under
 * that name. Balances already include moves, so nail files start at 60 after the earlier issue of
 * 10, and a delivery of 100 makes 160.
 */
const SPACE: Space = {
  staff: ['Алина Юсупова', 'Карина Мельник'],
  shelves: ['Подсобка', 'Витрина', 'Стол Алины'],
  goods: [
    ['Гель-лак красный 8 мл', 6, 'шт', 'Витрина'],
    ['Гель-лак нюд 8 мл', 4, 'шт', 'Витрина'],
    ['База каучуковая 30 мл', 5, 'шт', 'Подсобка'],
    ['Топ глянцевый', 4, 'шт', 'Подсобка'],
    ['Топ матовый', 3, 'шт', 'Подсобка'],
    ['Пилки 180/240', 60, 'шт', 'Подсобка', { min_quantity: 20 }],
    ['Перчатки нитриловые S', 3, 'пач', 'Подсобка'],
    ['Перчатки нитриловые M', 5, 'пач', 'Подсобка'],
    ['Салфетки безворсовые', 8, 'уп', 'Подсобка'],
    ['Крафт-пакеты', 200, 'шт', 'Подсобка'],
    ['Масло для кутикулы', 7, 'шт', 'Витрина'],
    ['Ацетон', 2.5, 'л', 'Подсобка'],
    ['Лампа для сушки', 3, 'шт', 'Стол Алины', { category: 'tool' }],
    ['Сухожар', 1, 'шт', 'Подсобка', { category: 'tool' }],
  ],
  accounts: { Наличка: 14_300, 'Карта Тинькофф': 41_000 },
  debts: { 'Долг поставщику': 12_600 },
  moves: [
    ['Карта Тинькофф', 'consumed', 3500, { note: 'Реклама у блогера' }],
    ['Пилки 180/240', 'issued', 10, { source_location: 'Подсобка', target_location: 'Карина Мельник' }],
  ],
  tasks: [
    ['Заказать гель-лаки', 'Карина Мельник', { dueIn: 1, description: 'Красный и нюд' }],
    ['Отдать кусачки на заточку', 'Алина Юсупова', { dueIn: 0 }],
    ['Продлить аренду кабинета', 'Анна Крылова', { dueIn: 6, priority: 'high' }],
    ['Снять ролик с дизайном', 'Карина Мельник', { dueIn: -3 }],
    ['Генеральная уборка', 'Алина Юсупова', { dueIn: 3, steps: ['Протереть столы', 'Промыть вытяжку'] }],
    ['Выбрать новую лампу', undefined],
  ],
  documents: {
    Прайс: '<p>Маникюр с покрытием 2200 ₽, педикюр 2600 ₽, снятие 400 ₽.</p>',
    'Памятка клиентке': '<p>Два часа не мочить руки.</p>',
  },
};

const REQUESTS: RequestCase[] = [
  {
    said: 'Алина взяла пачку перчаток эски',
    answers: moved('Перчатки нитриловые S', 'issued', 1, {
      source_location: 'Подсобка',
      target_location: 'Алина Юсупова',
    }),
    rows: {
      '+issued Перчатки нитриловые S': { amount: 1, to: 'Алина Юсупова' },
      'Перчатки нитриловые S': { quantity: 2 },
    },
  },
  {
    said: 'клиентка за маникюр 2200 на карту скинула',
    answers: paid('Карта Тинькофф', 'received', 2200, 'Маникюр'),
    rows: { '+received Карта Тинькофф': { amount: 2200 }, 'Карта Тинькофф': { quantity: 43_200 } },
  },
  {
    said: 'в прайсе снятие теперь 500',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс', { content: '<p>Маникюр с покрытием 2200 ₽, педикюр 2600 ₽, снятие 500 ₽.</p>' }),
    ]),
    rows: { Прайс: { text: '<p>Маникюр с покрытием 2200 ₽, педикюр 2600 ₽, снятие 500 ₽.</p>' } },
  },
  {
    said: 'Хватит налички с поставщиком рассчитаться?',
    answers: say('Да, хватит: в наличке 14 300 ₽, долг 12 600 ₽, останется 1 700 ₽.'),
    reads: /останется 1 700 ₽/,
  },
  {
    said: 'сухожар в ремонт отдали',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Сухожар'), proposed_status: 'maintenance' }),
    ]),
    rows: { Сухожар: { status: 'maintenance' } },
  },
  {
    said: 'Алине с завтрашнего дня каждый день дезинфекция инструментов',
    answers: create('Дезинфекция инструментов', {
      assignee_name: 'Алина Юсупова',
      due_date: dayIn(1),
      repeat_rule: { frequency: 'daily' },
    }),
    rows: { '+task Дезинфекция инструментов': { people: 'Алина Юсупова', due: due(1), repeat: 'daily' } },
  },
  {
    said: ['потратила 900 на такси', 'наличка'],
    answers: [say('С какого счёта: «Наличка» или «Карта Тинькофф»?'), paid('Наличка', 'issued', 900, 'Такси')],
    rows: { '+issued Наличка': { amount: 900 }, Наличка: { quantity: 13_400 } },
  },
  {
    said: ['что там у карины по задачам', 'ролик отдай алине'],
    answers: [
      say('У Карины две задачи: «Заказать гель-лаки» до завтра и просроченная «Снять ролик с дизайном».'),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Снять ролик с дизайном', ({ ref }: Seen) => ({ assignee_ids: [ref('Алина Юсупова')], mode: 'replace' })),
      ]),
    ],
    rows: { 'Снять ролик с дизайном': { people: 'Алина Юсупова', status: 'todo' } },
    reads: /У Карины две задачи/,
  },
];

/**
 * The number of answers need not match the number of phrases: after "oops, 20" the played model
 * first issues 20 more, then edits the earlier issue. Expected stock is 200 - 20 = 180, where
 * adding the second movement to the first would give 170. The supplier case has one plain cash
 * movement as its answer, yet both cash and debt must drop by 5000, to 9300 and 7600. In the
 * purchase of bases the money leaves as issued but is checked as +consumed, so a row prefix can't
 * simply be copied from the answer. A null row, as for the forgotten fact, means it must be gone.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'пришли пилки 100 шт',
    answers: [create('Пришли пилки 100 шт'), moved('Пилки 180/240', 'received', 100, { target_location: 'Подсобка' })],
    rows: { '+received Пилки 180/240': { amount: 100 }, 'Пилки 180/240': { quantity: 160 } },
  },
  {
    said: 'Заточку кусачек перенеси на завтра',
    answers: [
      create('Отдать кусачки на заточку', { due_date: dayIn(1) }),
      edited('Отдать кусачки на заточку', { due_date: dayIn(1) }),
    ],
    rows: { 'Отдать кусачки на заточку': { due: due(1) } },
  },
  {
    said: 'вернула поставщику 5000 долга наличкой',
    answers: moved('Наличка', 'issued', 5000, { target_location: 'Поставщик', note: 'Возврат долга' }),
    rows: {
      '+consumed Наличка': { amount: 5000 },
      '+consumed Долг поставщику': { amount: 5000 },
      Наличка: { quantity: 9300 },
      'Долг поставщику': { quantity: 7600 },
    },
  },
  {
    said: 'два масла для кутикулы разбились',
    answers: [
      moved('Масло для кутикулы', 'written_off', 2, { source_location: 'Витрина', target_location: '', note: '' }),
      moved('Масло для кутикулы', 'written_off', 2, { note: 'Разбились' }),
    ],
    rows: { '+written_off Масло для кутикулы': { amount: 2 }, 'Масло для кутикулы': { quantity: 5 } },
  },
  {
    said: 'у генеральной уборки поставь высокий приоритет',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'task', entity_id: ref('Генеральная уборка'), proposed_status: 'high' }),
      ]),
      edited('Генеральная уборка', { priority: 'high' }),
    ],
    rows: { 'Генеральная уборка': { priority: 'high' } },
  },
  {
    said: 'гель-лак нюд теперь лежит в подсобке',
    answers: call(['UPDATE_ASSET_DRAFT', item('Гель-лак нюд 8 мл', { ...EMPTY_ITEM, section_id: 'Подсобка' })]),
    rows: { 'Гель-лак нюд 8 мл': { shelf: 'Подсобка' } },
  },
  {
    said: 'Аренду кабинета продлили до июня, закрывай задачу',
    answers: [
      edited('Продлить аренду кабинета', { status: 'done', description: 'Продлили до июня' }),
      call(
        ['ADD_TASK_COMMENT', task('Продлить аренду кабинета', { content: 'Продлили до июня' })],
        ['UPDATE_TASK_DRAFT', task('Продлить аренду кабинета', { status: 'done' })],
      ),
    ],
    rows: { 'Продлить аренду кабинета': { status: 'done' }, '+comment Продлить аренду кабинета': {} },
  },
  {
    said: 'сколько в прайсе педикюр?',
    answers: conclude(/педикюр 2600/, 'Педикюр стоит 2600 ₽.'),
    reads: /Педикюр стоит 2600/,
  },
  {
    said: 'Сделай письмо арендодателю',
    answers: call(['GENERATE_DOCUMENT', { title: 'Письмо арендодателю', format: 'docx', content: '', filename: '' }]),
    reads: /текст|о ч[её]м|что (в н[её]м )?(на)?писать/i,
  },
  {
    said: 'минимум пилок поставь 30',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Пилки 180/240', { min_quantity: 30 })]),
      say('Минимум можете сменить только вы сами, в карточке позиции.'),
    ],
    reads: /только вы|сами|не могу|не умею/i,
  },
  {
    said: 'ролик перенеси на четверг',
    answers: [
      edited('Снять ролик с дизайном', { due_date: dayIn(daysTo(THURSDAY)), assignee_name: 'Анна Крылова' }),
      edited('Снять ролик с дизайном', { due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Снять ролик с дизайном': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'из уборки убери пункт про вытяжку',
    answers: edited('Генеральная уборка', { checklist: '[{"text": "Протереть столы", "done": "false"}]' }),
    rows: { 'Генеральная уборка': { steps: ['Протереть столы'] } },
  },
  {
    said: 'Купила 3 каучуковые базы, 2550 с карты',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('База каучуковая 30 мл', 'received', 3)],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Карта Тинькофф', 'transferred', 2550, {
            source_location: 'Карта Тинькофф',
            target_location: 'Магазин',
          }),
        ],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('База каучуковая 30 мл', 'received', 3)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта Тинькофф', 'issued', 2550, 'Каучуковые базы')],
      ),
    ],
    rows: {
      '+received База каучуковая 30 мл': { amount: 3 },
      'База каучуковая 30 мл': { quantity: 8 },
      '+consumed Карта Тинькофф': { amount: 2550 },
      'Карта Тинькофф': { quantity: 38_450 },
    },
  },
  {
    said: 'заведи на склад блёстки, 12 баночек',
    answers: [
      call(['CREATE_ASSET_DRAFT', { ...EMPTY_ITEM, name: 'Блёстки', quantity: '12 баночек' }]),
      call(['CREATE_ASSET_DRAFT', { name: 'Блёстки', quantity: 12, unit: 'шт' }]),
    ],
    rows: { '+item Блёстки': { quantity: 12 } },
  },
  {
    said: 'сколько перчаток осталось?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'assets', operation: 'list', search: 'перчаток', status: '', from: '' },
    ]),
    reads: /5 пач|8 пач|M[^\n]* 5/,
  },
  {
    said: 'ацетона остался литр',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Ацетон', { quantity: '1 л', unit: 'литр', name: 'ацетон', status: '' })]),
      call(['UPDATE_ASSET_DRAFT', item('Ацетон', { quantity: 1 })]),
    ],
    rows: { Ацетон: { quantity: 1 } },
  },
  {
    said: ['Карина взяла 10 крафт-пакетов', 'ой, 20'],
    answers: [
      moved('Крафт-пакеты', 'issued', 10, { source_location: 'Подсобка', target_location: 'Карина Мельник' }),
      moved('Крафт-пакеты', 'issued', 20, { source_location: 'Подсобка', target_location: 'Карина Мельник' }),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Выдача Крафт-пакеты'), quantity_change: 20 }),
      ]),
    ],
    rows: { '+issued Крафт-пакеты': { amount: 20 }, 'Крафт-пакеты': { quantity: 180 } },
  },
  {
    said: 'забудь про чай',
    answers: call(['FORGET_FACT', { id: 'Люблю чай' }]),
    rows: { 'Люблю чай': null },
  },
  {
    said: 'карине зарплата 15 тыщ с карты',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: '15 тыщ',
          asset_id: ref('Карта Тинькофф'),
          note: 'Зарплата Карине',
        }),
      ]),
      paid('Карта Тинькофф', 'issued', 15_000, 'Зарплата Карине'),
    ],
    rows: { '+issued Карта Тинькофф': { amount: 15_000 }, 'Карта Тинькофф': { quantity: 26_000 } },
  },
  {
    said: 'выбор лампы на алину повесь',
    answers: [
      written(
        ({ ref }) =>
          `Конечно! Назначаю Алину.\n<tool_call>{"name": "UPDATE_TASK_ASSIGNEES", "arguments": {"id": "${ref('Выбрать новую лампу')}", "assignee_names": ["Алина"], "mode": "replace"}}</tool_call>`,
      ),
      call(['UPDATE_TASK_ASSIGNEES', task('Выбрать новую лампу', { assignee_names: 'Алина Юсупова' })]),
    ],
    rows: { 'Выбрать новую лампу': { people: 'Алина Юсупова' } },
  },
];

/**
 * Hands over the studio as one Place, with its requests and slips bound to the space they were
 * calculated from. The constants keep the same short names as in the other places, and just this
 * one is exported, so a case can't accidentally be run against another place's stock. Editing a
 * balance here touches more than one list: the card's 41 000 lies behind 43 200 in the requests,
 * and behind 38 450 and 26 000 in the slips.
 */
export const NAIL_STUDIO: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
