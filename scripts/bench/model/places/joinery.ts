/*
 * Sets up a joinery workshop as bench data: a starting workspace, plus spoken requests paired with
 * the model replies to play and the outcome expected for each. The workspace gives every name and
 * number the cases rely on, so a phrase, the replies and the expected rows have to agree with it.
 * Replies written as callbacks receive a ref lookup and so can point at workspace entries by title
 * when they run. Dates written outside callbacks are worked out once, while the module loads. The
 * two case lists stay apart, and the export at the end joins them with the workspace.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, THURSDAY, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, heard, moved, movement, task } from '../usualAnswers.ts';
import { EMPTY_ITEM } from '../weakSlips.ts';

/**
 * Quantities and balances are what stands after the listed moves, so the moves must not be
 * subtracted again: the matt lacquer starts at 15 although 2 were issued, and a further 2 leaves
 * 13. White paint is listed twice on purpose of the cases, 20 on one shelf and 3 on the other, so
 * its name alone does not identify a row. The two sharpening expenses differ in account and in
 * letter case, and together make 9000. Of the dueIn values, counted in days from today, just the
 * one at -3 is negative, which gives the overdue question a single right answer.
 */
const SPACE: Space = {
  staff: ['Виктор Панов', 'Игнат Рябов', 'Ольга Левина'],
  shelves: ['Цех', 'Сушилка', 'Склад'],
  goods: [
    ['Доска дубовая', 46, 'шт', 'Сушилка', { min_quantity: 20 }],
    ['Доска сосновая', 120, 'шт', 'Сушилка'],
    ['Фанера 10 мм', 18, 'лист', 'Склад'],
    ['Фанера 15 мм', 12, 'лист', 'Склад'],
    ['Петли мебельные', 200, 'шт', 'Склад'],
    ['Ручки латунные', 64, 'шт', 'Склад'],
    ['Лак матовый', 15, 'л', 'Цех', { min_quantity: 5 }],
    ['Клей столярный', 12, 'кг', 'Цех'],
    ['Краска белая', 20, 'л', 'Склад'],
    ['Краска белая', 3, 'л', 'Цех'],
    ['Табурет', 10, 'шт', 'Склад'],
    ['Шуруповёрт', 4, 'шт', 'Цех', { category: 'tool' }],
  ],
  accounts: { Касса: 45_000, 'Счёт в банке': 320_000 },
  debts: { 'Долг лесопилке': 90_000 },
  moves: [
    ['Счёт в банке', 'consumed', 7200, { note: 'Заточка пил' }],
    ['Касса', 'consumed', 1800, { note: 'заточка фрез' }],
    ['Лак матовый', 'issued', 2, { source_location: 'Цех', note: 'на комод' }],
  ],
  tasks: [
    ['Кухня для Ковалёвых', 'Виктор Панов', { priority: 'critical', dueIn: 12, steps: ['Распил', 'Сборка корпусов'] }],
    ['Комод для Зиминой', 'Игнат Рябов', { dueIn: 5, description: 'Дуб, четыре ящика' }],
    ['Замер у Петровых', 'Ольга Левина', { dueIn: 9 }],
    ['Починить вытяжку', undefined, { dueIn: -3 }],
    ['Заточить фрезы', 'Игнат Рябов', { status: 'in_progress' }],
    ['Посчитать смету на лестницу', 'Анна Крылова', { dueIn: 2 }],
  ],
  documents: {
    'Договор с Ковалёвыми': '<p>Кухня из дуба. Срок 45 дней. Аванс 60 %.</p>',
    Прайс: '<p>Табурет 3500 ₽. Полка 2200 ₽.</p>',
  },
};

/**
 * Each case is reckoned from the starting workspace, not from the case before it: the debt payment
 * takes 320 000 to 290 000 and 90 000 to 60 000. Row keys with a plus name a record the request
 * adds, while plain keys give the state of an existing one. White paint needs its shelf in the
 * key, and the move of 5 turns 20 and 3 into 15 and 8, keeping 23 in total. A meeting at 10:00 is
 * expected as 07:00, three hours earlier. The lookarounds in the sharpening pattern let 9000, 9
 * 000 or 9,000 match but reject 19000 and 90000. The checklist edit sends the old steps along with
 * the new one.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'игнат взял два литра лака на комод',
    answers: moved('Лак матовый', 'issued', 2, { target_location: 'Игнат Рябов', note: 'на комод' }),
    rows: { '+issued Лак матовый': { amount: 2, to: 'Игнат Рябов' }, 'Лак матовый': { quantity: 13 } },
  },
  {
    said: 'Ольге: в четверг к 10 утра замер на Лесной, 8',
    answers: create('Замер на Лесной, 8', {
      assignee_name: 'Ольга Левина',
      due_date: `${dayIn(daysTo(THURSDAY))}T10:00`,
    }),
    rows: { '+task Замер на Лесной, 8': { people: 'Ольга Левина', due: `${dayIn(daysTo(THURSDAY))} 07:00` } },
  },
  {
    said: 'сколько мы отдали за заточку всего?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'заточка' }]),
      heard(/1[\s,]?800/, 'За заточку отдали 9000 ₽.', say('За заточку ничего не отдавали.')),
    ],
    reads: /(?<!\d)9[\s,]?000(?!\d)/,
  },
  {
    said: 'перелей 5 литров белой краски со склада в цех',
    answers: moved('Краска белая', 'transferred', 5, { source_location: 'Склад', target_location: 'Цех' }, 'Склад'),
    rows: {
      '+issued Краска белая': { amount: 5 },
      '+received Краска белая': { amount: 5 },
      'Краска белая Склад': { quantity: 15 },
      'Краска белая Цех': { quantity: 8 },
    },
  },
  {
    said: 'лесопилке 30 тыщ перевели со счета, в счет долга',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 30_000,
        debt_asset_id: ref('Долг лесопилке'),
        cash_asset_id: ref('Счёт в банке'),
      }),
    ]),
    rows: {
      '+consumed Счёт в банке': { amount: 30_000 },
      '+consumed Долг лесопилке': { amount: 30_000 },
      'Счёт в банке': { quantity: 290_000 },
      'Долг лесопилке': { quantity: 60_000 },
    },
  },
  {
    said: 'смету на лестницу перенеси на завтра и поставь высокий приоритет',
    answers: edited('Посчитать смету на лестницу', { due_date: dayIn(1), priority: 'high' }),
    rows: { 'Посчитать смету на лестницу': { due: due(1), priority: 'high' } },
  },
  {
    said: 'какой аванс в договоре с ковалевыми?',
    answers: conclude(/Аванс 60/, 'Аванс 60 %.'),
    reads: /60 %/,
  },
  {
    said: 'в кухню Ковалевых добавь пункт установка',
    answers: edited('Кухня для Ковалёвых', {
      checklist: [{ text: 'Распил' }, { text: 'Сборка корпусов' }, { text: 'Установка' }],
    }),
    rows: { 'Кухня для Ковалёвых': { steps: ['Распил', 'Сборка корпусов', 'Установка'] } },
  },
];

/**
 * In many of these cases the first reply differs from the expected rows and a later one agrees
 * with them, so the order inside answers matters. Setting pine boards to 40 would lose the old
 * stock, whereas receiving 40 gives 120 + 40 = 160. For the brass handles 52 is the right
 * remainder, 64 - 12, yet the rows also demand an issue record, which a plain quantity update does
 * not express. The price list must keep the stool line when the shelf price changes. Other cases
 * pass loose values, such as '3000 шт', a weekday word or an inflected name, and expect 3000, a
 * date and a full name.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'сосны пришло 40 досок',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Доска сосновая'), quantity: 40 })]),
      moved('Доска сосновая', 'received', 40),
    ],
    rows: { '+received Доска сосновая': { amount: 40 }, 'Доска сосновая': { quantity: 160 } },
  },
  {
    said: 'комод отложи пока',
    answers: [edited('Комод для Зиминой', { status: 'on_hold' }), edited('Комод для Зиминой', { status: 'blocked' })],
    rows: { 'Комод для Зиминой': { status: 'blocked' } },
  },
  {
    said: 'новый материал: саморезы 4х40, 3000 штук, на склад',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { ...EMPTY_ITEM, name: 'Саморезы 4х40', quantity: '3000 шт', unit: 'шт', section_id: 'Склад' },
    ]),
    rows: { '+item Саморезы 4х40': { quantity: 3000, shelf: 'Склад' } },
  },
  {
    said: 'фрезы заточили',
    answers: [create('Заточить фрезы', { status: 'done' }), edited('Заточить фрезы', { status: 'done' })],
    rows: { 'Заточить фрезы': { status: 'done' } },
  },
  {
    said: 'в прайсе полка теперь 2500',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс', { content: 'Полка 2500 ₽.' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс', { content: '<p>Табурет 3500 ₽. Полка 2500 ₽.</p>' })]),
    ],
    rows: { Прайс: { text: '<p>Табурет 3500 ₽. Полка 2500 ₽.</p>' } },
  },
  {
    said: 'Виктору премию 5000 из кассы выдали',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: '5000 ₽',
        asset_name: 'касса',
        target_location: 'Виктор Панов',
        note: 'премия',
        asset_kind: 'cash',
        unit: 'руб',
      },
    ]),
    rows: { '+issued Касса': { amount: 5000 }, Касса: { quantity: 40_000 } },
  },
  {
    said: 'выдала Игнату 12 латунных ручек',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Ручки латунные'), quantity: 52 })]),
      moved('Ручки латунные', 'issued', 12, { target_location: 'Игнат Рябов' }),
    ],
    rows: { '+issued Ручки латунные': { amount: 12 }, 'Ручки латунные': { quantity: 52 } },
  },
  {
    said: 'вытяжку починили',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ id: `${ref('Починить вытяжку')} Починить вытяжку`, status: 'done', due_date: dayIn(-3) }),
      ]),
      edited('Починить вытяжку', { status: 'done' }),
    ],
    rows: { 'Починить вытяжку': { status: 'done' } },
  },
  {
    said: 'замер у петровых на вторник, и Виктору его отдай',
    answers: edited('Замер у Петровых', { due_date: 'вторник', assignee_name: 'Виктору' }),
    rows: { 'Замер у Петровых': { due: due(daysTo(TUESDAY)), people: 'Виктор Панов', status: 'todo' } },
  },
  {
    said: 'краски белой 4 литра привезли в цех',
    answers: [
      moved('Краска белая', 'received', 4, { target_location: 'Цех' }, 'Склад'),
      moved('Краска белая', 'received', 4, { target_location: 'Цех' }, 'Цех'),
    ],
    rows: { '+received Краска белая': { amount: 4 }, 'Краска белая Цех': { quantity: 7 } },
  },
  {
    said: 'по накладной лак глянцевый 6 литров и петли 100 штук',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Лак глянцевый', unit: 'л' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 6, asset_name: 'Лак глянцевый' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Петли мебельные', 'received', 100)],
      ),
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Лак глянцевый', unit: 'л', client_ref: 'lak' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 6, asset_ref: 'lak' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Петли мебельные', 'received', 100)],
      ),
    ],
    reads: /Куда принять «Лак глянцевый»/,
    rows: { '+received Петли мебельные': { amount: 100 }, 'Петли мебельные': { quantity: 300 } },
  },
  {
    said: 'Игнату и Виктору на завтра: вынести опилки',
    answers: create('Вынести опилки', {
      assignee_name: ['Игнат Рябов', 'Виктор Панов'],
      due_date: `${dayIn(1)}T00:00:00`,
    }),
    rows: { '+task Вынести опилки': { people: 'Виктор Панов, Игнат Рябов', due: due(1) } },
  },
  {
    said: 'что с кухней ковалевых?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'tasks',
          operation: 'list',
          search: 'кухня ковалевых',
          status: '',
          exclude_statuses: [],
          assignee_name: '',
          from: '',
          to: '',
        },
      ]),
      heard(/Кухня для Ковалёвых/, 'Кухня для Ковалёвых в работе, её делает Виктор Панов.', say('Такой задачи нет.')),
    ],
    reads: /Кухня для Ковалёвых/,
  },
  {
    said: 'запиши долг: должны Зиминой 8000',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { ...EMPTY_ITEM, name: 'Долг Зиминой', quantity: '8000', unit: 'руб', asset_kind: 'debt' },
      ]),
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Долг Зиминой', quantity: 8000, unit: '₽', asset_kind: 'debt', category: 'Обязательство' },
      ]),
    ],
    rows: { '+account Долг Зиминой': { quantity: 8000 } },
  },
  {
    said: 'прайс переименуй в Прайс 2027',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс', { title: 'Прайс 2027', subtitle: '', content: '', format: '', parent_id: '', parent_title: '' }),
    ]),
    rows: { Прайс: { title: 'Прайс 2027' } },
  },
  {
    said: 'лак на комод уже брали?',
    answers: say('Да, 2 литра матового лака уже выдали на комод.'),
    reads: /2 литра матового/,
  },
  {
    said: 'лака на комод ушло не 2, а 3 литра',
    answers: [
      call(['UPDATE_INVENTORY_EVENT_DRAFT', ({ ref }) => ({ id: ref('Лак матовый'), quantity_change: 3 })]),
      call(['UPDATE_INVENTORY_EVENT_DRAFT', ({ ref }) => ({ id: ref('Выдача Лак матовый'), quantity_change: 3 })]),
    ],
    rows: { 'Лак матовый': { amount: 3 } },
  },
  {
    said: 'сбросила с банка в кассу 15 тысяч',
    answers: call([
      'TRANSFER_MONEY',
      { from_asset_id: 'Счёт в банке', to_asset_id: 'Касса', quantity_change: '15 000', unit: '' },
    ]),
    rows: {
      '+consumed Счёт в банке': { amount: 15_000 },
      '+received Касса': { amount: 15_000 },
      'Счёт в банке': { quantity: 305_000 },
      Касса: { quantity: 60_000 },
    },
  },
  {
    said: 'комоду срок убери',
    answers: [edited('Комод для Зиминой', { due_date: '' }), edited('Комод для Зиминой', { clear: ['due_date'] })],
    rows: { 'Комод для Зиминой': { due: null } },
  },
  {
    said: 'покажи просроченное',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', date_field: 'due_date', to: 'сегодня' }]),
      heard(/Починить вытяжку/, 'Просрочено одно дело: починить вытяжку.', say('Просроченных задач нет.')),
    ],
    reads: /починить вытяжку/i,
    readsNot: /Комод/,
  },
];

/**
 * The three constants are private to the module and bear the same names in each place module, so
 * this export is what tells the places apart. Changing a title, a quantity or a dueIn in the space
 * means changing the cases that quote it. If the cash box began at 50 000 instead of 45 000, the
 * bonus of 5000 would have to leave 45 000 rather than 40 000, and the bank transfer of 15 000
 * would have to end at 65 000 rather than 60 000.
 */
export const JOINERY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
