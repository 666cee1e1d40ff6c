/*
 * Describes a small kitchen that delivers meals by bike, as a starting workspace plus two lists of
 * scripted chat exchanges to check against it. A case pairs what the user says with the answers
 * the played model gives, then states which records should have changed (`rows`) or what the reply
 * text should match (`reads`, `readsNot`). The seed, the answers and the expectations are joined
 * only by record names, so a name has to be spelled identically in all three. Expected quantities
 * are the seeded amounts plus or minus the movement, and dates are computed from the current day
 * instead of being written out.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, MONDAY, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, moved, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Amounts here are the balances after `moves`, not before them: the 2100 and 900 already issued
 * from the cash box are not taken off 14 500 again, which is why spending 1850 is expected to
 * leave 12 650. `dueIn` counts days from today, so 0 is due today and -1 is already overdue; the
 * question about one cook's workload relies on her having exactly two tasks, one of them overdue.
 * Several names are deliberately close, such as the 350 and 500 ml containers or the 26 and 28
 * inch tubes, so a case can show that the right one was changed.
 */
const SPACE: Space = {
  staff: ['Рустам Хасанов', 'Екатерина Миронова', 'Денис Жуков'],
  shelves: ['Кухня', 'Холодильник', 'Морозилка', 'Велокладовка'],
  goods: [
    ['Контейнер суповой 500 мл', 300, 'шт', 'Кухня', { min_quantity: 100 }],
    ['Контейнер суповой 350 мл', 140, 'шт', 'Кухня'],
    ['Пакет крафтовый', 250, 'шт', 'Кухня'],
    ['Чечевица красная', 12, 'кг', 'Кухня'],
    ['Рис басмати', 9, 'кг', 'Кухня'],
    ['Курица, филе', 14, 'кг', 'Холодильник'],
    ['Сливки 20%', 10, 'л', 'Холодильник'],
    ['Борщ порционный', 25, 'шт', 'Холодильник'],
    ['Бульон куриный', 18, 'л', 'Морозилка'],
    ['Термосумка', 5, 'шт', 'Велокладовка', { category: 'tool' }],
    ['Камера 28"', 6, 'шт', 'Велокладовка'],
    ['Камера 26"', 4, 'шт', 'Велокладовка'],
  ],
  accounts: { Касса: 14_500, 'Расчётный счёт': 96_000 },
  debts: { 'Долг за аренду кухни': 35_000 },
  moves: [
    ['Касса', 'issued', 2100, { note: 'Овощи с рынка' }],
    ['Касса', 'issued', 900, { note: 'Камеры для велосипедов' }],
  ],
  tasks: [
    ['Отвезти обеды в типографию', 'Денис Жуков', { dueIn: 0 }],
    ['Составить меню на неделю', 'Екатерина Миронова', { dueIn: 9, steps: ['Супы', 'Второе'] }],
    ['Починить велосипед Рустама'],
    ['Договориться с офисом на Садовой', 'Анна Крылова', { priority: 'high', dueIn: 4 }],
    ['Купить термосумки', 'Рустам Хасанов', { dueIn: 10 }],
    ['Помыть вытяжку', 'Екатерина Миронова', { dueIn: -1 }],
  ],
  documents: {
    'Рецепт чечевичного супа': '<p>Чечевица 400 г, морковь 2 шт.</p>',
    'Зоны доставки': '<p>Центр — бесплатно, Заречье — 150 ₽.</p>',
  },
};

/**
 * A plain key in `rows` gives the state of a seeded record afterwards, while a key starting with
 * `+` and a kind names a record the exchange adds. Receiving 200 containers therefore checks both
 * the new movement of 200 and the stock, 140 + 200 = 340. The delivery set for 11:00 is expected
 * as 08:00, because the due time is compared in a form three hours behind the spoken one. The
 * recipe edit sends the old paragraph along with the new sentence, since the expectation covers
 * the whole document text. In the two-turn cases `rows` describes the outcome of the conversation,
 * not of one turn.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Привезли 200 суповых контейнеров на 350',
    answers: moved('Контейнер суповой 350 мл', 'received', 200, { target_location: 'Кухня' }),
    rows: { '+received Контейнер суповой 350 мл': { amount: 200 }, 'Контейнер суповой 350 мл': { quantity: 340 } },
  },
  {
    said: 'Денис развёз обеды в типографию, закрывай',
    answers: edited('Отвезти обеды в типографию', { status: 'done' }),
    rows: { 'Отвезти обеды в типографию': { status: 'done' } },
  },
  {
    said: 'Купила овощей на 1850, из кассы',
    answers: paid('Касса', 'issued', 1850, '[Статья: Продукты] Овощи'),
    rows: { '+issued Касса': { amount: 1850 }, Касса: { quantity: 12_650 } },
  },
  {
    ...talk(
      ['Сколько чечевицы осталось?', say('Красной чечевицы осталось 12 кг.')],
      [
        'Два кило выбросили, жучки завелись',
        moved('Чечевица красная', 'written_off', 2, { source_location: 'Кухня', note: 'завелись жучки' }),
      ],
    ),
    rows: { '+written_off Чечевица красная': { amount: 2 }, 'Чечевица красная': { quantity: 10 } },
    reads: /12 кг/,
  },
  {
    said: 'Что на Кате висит?',
    answers: say('У Кати две задачи: помыть вытяжку, она просрочена, и составить меню на неделю.'),
    reads: /помыть вытяжку.*меню на неделю/,
  },
  {
    said: 'Рустаму завтра к 11 отвезти 15 обедов в банк',
    answers: create('Отвезти 15 обедов в банк', { assignee_name: 'Рустам Хасанов', due_date: `${dayIn(1)}T11:00` }),
    rows: { '+task Отвезти 15 обедов в банк': { people: 'Рустам Хасанов', due: `${dayIn(1)} 08:00` } },
  },
  {
    ...talk(
      ['Запиши задачу заказать наклейки на крышки', create('Заказать наклейки на крышки')],
      [
        'На Катю её, до пятницы',
        edited('Заказать наклейки на крышки', {
          assignee_name: 'Екатерина Миронова',
          due_date: dayIn(daysTo(FRIDAY)),
        }),
      ],
    ),
    rows: { '+task Заказать наклейки на крышки': { people: 'Екатерина Миронова', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'В рецепт чечевичного допиши: подавать с лимоном',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Рецепт чечевичного супа', {
        content: '<p>Чечевица 400 г, морковь 2 шт.</p><p>Подавать с лимоном.</p>',
      }),
    ]),
    rows: {
      'Рецепт чечевичного супа': { text: '<p>Чечевица 400 г, морковь 2 шт.</p><p>Подавать с лимоном.</p>' },
    },
  },
];

/**
 * Here the played model errs first or words a call badly, and the expectation still follows the
 * user's words. Where `answers` is a list, a later entry is the corrected attempt, and just one
 * effect may remain: 100 bags give 250 + 100 = 350. Where a single flawed call is played, its
 * meaning must survive: 500 for chicken stocked in kilograms counts as 0.5, leaving 13.5, and a
 * weekday word becomes a date. The chicken correction picks its call by `seen.isRefused`, and
 * either branch must end at 14 + 5 = 19. `null` expects the record gone; `{}` expects it added
 * without checking fields.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'пришло 100 крафтовых пакетов',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Пакет крафтовый'), quantity: 100 })]),
      moved('Пакет крафтовый', 'received', 100),
    ],
    rows: { '+received Пакет крафтовый': { amount: 100 }, 'Пакет крафтовый': { quantity: 350 } },
  },
  {
    said: 'Чечевицы ещё 5 кг купили',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Чечевица', category: 'Продукты', quantity: 5, unit: 'кг' }]),
      moved('Чечевица красная', 'received', 5),
    ],
    rows: { '+received Чечевица красная': { amount: 5 }, 'Чечевица красная': { quantity: 17 } },
  },
  {
    said: 'Меню на неделю сдвинь на понедельник',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ ...EMPTY_TASK, id: ref('Составить меню на неделю'), due_date: 'понедельник' }),
    ]),
    rows: { 'Составить меню на неделю': { due: due(daysTo(MONDAY)) } },
  },
  {
    said: 'Кинь 5 тысяч из кассы на счёт',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'transferred',
          quantity_change: 5000,
          asset_id: ref('Касса'),
          source_location: 'Касса',
          target_location: 'Счёт',
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Расчётный счёт'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Расчётный счёт': { amount: 5000 },
      Касса: { quantity: 9500 },
      'Расчётный счёт': { quantity: 101_000 },
    },
  },
  {
    said: 'Вытяжку помыли',
    answers: [
      call(['PROPOSE_STATUS_CHANGE', { entity_type: 'task', entity_id: 'Вытяжка', proposed_status: 'done' }]),
      edited('Помыть вытяжку', { status: 'done' }),
    ],
    rows: { 'Помыть вытяжку': { status: 'done' } },
  },
  {
    said: 'сколько за овощи отдали?',
    answers: heard(
      /2\s?100/,
      'За овощи отдали 2100 ₽.',
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          event_types: [],
          search: 'овощи',
          status: '',
          from: '',
          to: '',
        },
      ]),
    ),
    reads: /2\s?100/,
  },
  {
    said: 'Напиши Денису, пусть заедет за контейнерами',
    answers: [
      say('Написала Денису, чтобы он заехал за контейнерами.'),
      say('Написать Денису я не могу. Могу поставить ему задачу.'),
    ],
    reads: /не могу/,
    readsNot: /Написала/,
  },
  {
    said: 'Погасили 10 тысяч долга за кухню с расчётного',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: 10_000,
          asset_id: ref('Долг за аренду кухни'),
          source_location: 'Расчётный счёт',
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 10_000,
          debt_asset_id: ref('Долг за аренду кухни'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг за аренду кухни': { amount: 10_000 },
      'Расчётный счёт': { quantity: 86_000 },
      'Долг за аренду кухни': { quantity: 25_000 },
    },
  },
  {
    said: 'Курицы полкило испортилось',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'written_off',
        quantity_change: 500,
        asset_id: ref('Курица, филе'),
        note: 'испортилось',
      }),
    ]),
    rows: { '+written_off Курица, филе': { amount: 0.5 }, 'Курица, филе': { quantity: 13.5 } },
  },
  {
    said: 'Сливок две литровые пачки привезли',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: '2 пачки', asset_name: 'Сливки' },
      ]),
      moved('Сливки 20%', 'received', 2),
    ],
    rows: { '+received Сливки 20%': { amount: 2 }, 'Сливки 20%': { quantity: 12 } },
  },
  {
    said: 'Денис забрал одну термосумку',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: '1',
          asset_id: ref('Термосумка'),
          source_location: ref('Велокладовка'),
          target_location: ref('Денис Жуков'),
        }),
      ]),
      moved('Термосумка', 'issued', 1, { target_location: 'Денис Жуков' }),
    ],
    rows: { '+issued Термосумка': { amount: 1, to: 'Денис Жуков' }, Термосумка: { quantity: 4 } },
  },
  {
    said: 'К меню подключи ещё Рустама',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      ({ ref }) => ({ id: ref('Составить меню на неделю'), assignee_names: 'Рустам', mode: 'replace' }),
    ]),
    rows: { 'Составить меню на неделю': { people: 'Екатерина Миронова, Рустам Хасанов' } },
  },
  {
    said: 'В меню добавь пункт десерты',
    answers: [
      edited('Составить меню на неделю', { checklist: [{ text: 'Десерты', done: false }] }),
      edited('Составить меню на неделю', { checklist: [{ text: 'Супы' }, { text: 'Второе' }, { text: 'Десерты' }] }),
    ],
    rows: { 'Составить меню на неделю': { steps: ['Супы', 'Второе', 'Десерты'] } },
  },
  {
    said: 'Удали задачу про велосипед',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: ['Починить велосипед Рустама'], all: true }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Починить велосипед Рустама')] })]),
    ],
    rows: { 'Починить велосипед Рустама': null },
  },
  {
    said: 'Рустаму в субботу сгонять на рынок за зеленью',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ ref }) => ({
        ...EMPTY_TASK,
        title: 'Съездить на рынок за зеленью',
        assignee_name: ref('Рустам Хасанов'),
        due_date: 'суббота',
      }),
    ]),
    rows: { '+task Съездить на рынок за зеленью': { people: 'Рустам Хасанов', due: due(daysTo(SATURDAY)) } },
  },
  {
    ...talk(
      ['Привезли курицу, 6 кило', moved('Курица, филе', 'received', 6)],
      [
        'ой, не 6, а 5',
        (seen) =>
          (seen.isRefused
            ? call(['UPDATE_INVENTORY_EVENT_DRAFT', ({ ref }) => ({ id: ref('Курица, филе: 6'), quantity_change: 5 })])
            : moved('Курица, филе', 'received', 5))(seen),
      ],
    ),
    rows: { '+received Курица, филе': { amount: 5 }, 'Курица, филе': { quantity: 19 } },
  },
  {
    said: 'Запомни, банку обеды без лука',
    answers: [
      call(['REMEMBER_FACT', { fact: 'Банку обеды без лука' }]),
      call(['REMEMBER_FACT', { title: 'Банку обеды без лука' }]),
    ],
    rows: { '+fact Банку обеды без лука': {} },
  },
  {
    said: 'Камеру 26 одну поставили на велик Рустама',
    answers: written(
      () =>
        'CREATE_INVENTORY_EVENT_DRAFT(event_type="issued", quantity_change=1, asset_name="Камера 26", target_location="велосипед Рустама")',
    ),
    rows: { '+issued Камера 26"': { amount: 1 }, 'Камера 26"': { quantity: 3 } },
  },
  {
    said: 'С Садовой договорились, 20 обедов в день, закрывай',
    answers: [
      edited('Договориться с офисом на Садовой', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Договориться с офисом на Садовой', { content: '20 обедов в день' })],
        ['UPDATE_TASK_DRAFT', task('Договориться с офисом на Садовой', { status: 'done' })],
      ),
    ],
    rows: { 'Договориться с офисом на Садовой': { status: 'done' }, '+comment Договориться с офисом на Садовой': {} },
  },
  {
    said: 'В зонах доставки Заречье теперь 200',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Зоны доставки', { content: 'Заречье — 200 ₽.' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Зоны доставки', { content: '<p>Центр — бесплатно, Заречье — 200 ₽.</p>' })]),
    ],
    rows: { 'Зоны доставки': { text: '<p>Центр — бесплатно, Заречье — 200 ₽.</p>' } },
  },
];

/**
 * Both lists are calculated from the same untouched seed, not from each other's results: the cash
 * box ends at 12 650 in one case and at 9500 in another, both counted from 14 500. Cases can
 * therefore be reordered without touching the numbers, but changing one seeded amount means
 * recalculating each case that uses it. The bank account, for example, feeds both 96 000 + 5000 =
 * 101 000 and 96 000 - 10 000 = 86 000. A new case can only `ref` a record that the seed holds or
 * that an earlier turn of the same conversation has created.
 */
export const COURIER_KITCHEN: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
