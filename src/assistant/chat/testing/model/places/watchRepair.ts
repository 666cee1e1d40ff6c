/*
 * Provides a watch repair shop as test data for the assistant: a small workspace and two lists of
 * user requests with the model's scripted answers. The first list covers sales, clarifying
 * questions, reassignments and debt payments that the model handles as asked. The second plays
 * awkward tool calls, such as amounts written as text, several ids in one string, blank fields or
 * a call typed out as JSON. Expected `rows` state the result in clean form, with numbers, full
 * names and concrete dates, whatever shape the call had. Questions are judged by the text of the
 * reply through `reads`.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, heard, item, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * The moves serve later questions as well as filling the history. The 3500 for the chronograph
 * repair is the answer to one query, and the tea and biscuits expense is the one the user cancels.
 * That case looks up the move by the label «Расход Касса», so a second consumed move on Касса
 * would make the label ambiguous. The balances already include these moves, and the SR626 cells
 * stay at 40 although 3 were consumed. Two 20 mm straps share a size and differ in material, so a
 * question about the size has to name both. A `dueIn` of -3 makes the meter task three days
 * overdue.
 */
const SPACE: Space = {
  staff: ['Эдуард Минц', 'Зоя Пахомова'],
  shelves: ['Верстак', 'Шкаф', 'Витрина'],
  goods: [
    ['Батарейка SR626', 40, 'шт', 'Шкаф', { min_quantity: 15 }],
    ['Батарейка SR621', 25, 'шт', 'Шкаф'],
    ['Батарейка CR2032', 30, 'шт', 'Шкаф'],
    ['Ремешок кожаный 18 мм', 12, 'шт', 'Витрина'],
    ['Ремешок кожаный 20 мм', 9, 'шт', 'Витрина'],
    ['Ремешок силиконовый 20 мм', 6, 'шт', 'Витрина'],
    ['Стекло минеральное 30 мм', 10, 'шт', 'Шкаф'],
    ['Стекло сапфировое 30 мм', 3, 'шт', 'Шкаф'],
    ['Масло часовое', 4, 'флакон', 'Верстак'],
    ['Заводная головка', 22, 'шт', 'Шкаф'],
    ['Будильник', 5, 'шт', 'Витрина'],
    ['Лупа', 3, 'шт', 'Верстак', { category: 'tool' }],
  ],
  accounts: { Касса: 15_200, 'Карта мастерской': 70_000 },
  debts: { 'Долг за запчасти': 12_500 },
  moves: [
    ['Батарейка SR626', 'consumed', 3, { source_location: 'Шкаф' }],
    ['Касса', 'received', 3_500, { note: 'Ремонт хронографа' }],
    ['Касса', 'consumed', 640, { note: 'Чай и печенье' }],
  ],
  tasks: [
    ['Часы Павловой', 'Эдуард Минц', { dueIn: 2, steps: ['Почистить механизм', 'Заменить стекло'] }],
    ['Часы с кукушкой', 'Эдуард Минц', { dueIn: 7, description: 'Не кукует, цепь соскакивает' }],
    ['Заказать ремешки', 'Зоя Пахомова', { dueIn: 5 }],
    ['Хронограф Савельева', undefined, { priority: 'high', dueIn: 3 }],
    ['Снять показания счётчика', 'Анна Крылова', { dueIn: -3 }],
    ['Помыть витрину', 'Зоя Пахомова', { dueIn: 1 }],
  ],
  documents: {
    'Цены на ремонт': '<p>Замена батарейки 300 ₽. Чистка механизма 2500 ₽.</p>',
    Гарантия: '<p>Гарантия на ремонт 6 месяцев.</p>',
  },
};

/**
 * A sale touches two entries at once, so the battery case needs two calls in one answer: the stock
 * goes from 40 to 39, and Касса from 15,200 to 15,500. With the glass the model asks first and
 * records nothing until the user says which kind; then 10 + 5 = 15 falls on the mineral one. The
 * strap-order dialogue checks both sides: `reads` matches the name given in the first reply, and
 * `rows` the comment added in the second turn. In the last case the pattern passed to `conclude`
 * has the balance without a space, 15200, while the reply and `reads` write 15 200.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'поставила клиенту батарейку 626, взяла 300 рублей наличными',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Батарейка SR626', 'issued', 1, { target_location: 'клиент' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'received', 300, { note: 'Замена батарейки' })],
    ),
    rows: {
      '+issued Батарейка SR626': { amount: 1 },
      'Батарейка SR626': { quantity: 39 },
      '+received Касса': { amount: 300 },
      Касса: { quantity: 15_500 },
    },
  },
  {
    said: 'какие ремешки на 20 есть?',
    answers: say('Кожаный 20 мм, 9 штук, и силиконовый 20 мм, 6 штук.'),
    reads: /9 штук, и силиконовый 20 мм, 6 штук/,
  },
  {
    said: 'Зоя витрину помыла',
    answers: edited('Помыть витрину', { status: 'done' }),
    rows: { 'Помыть витрину': { status: 'done' } },
  },
  {
    said: ['привезли стёкла 30 мм, 5 штук', 'минеральные'],
    answers: [
      say('Какие стёкла: минеральные или сапфировые?'),
      moved('Стекло минеральное 30 мм', 'received', 5, { target_location: 'Шкаф' }),
    ],
    rows: { '+received Стекло минеральное 30 мм': { amount: 5 }, 'Стекло минеральное 30 мм': { quantity: 15 } },
  },
  {
    said: 'хронограф Савельева отдай Эдуарду, пусть до среды сделает',
    answers: edited('Хронограф Савельева', { assignee_name: 'Эдуард Минц', due_date: dayIn(daysTo(WEDNESDAY)) }),
    rows: { 'Хронограф Савельева': { people: 'Эдуард Минц', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: ['кто у нас ремешки заказывает?', 'напиши ей в задаче, чтобы взяла ещё силиконовые 22 мм'],
    answers: [
      say('Зоя Пахомова.'),
      call(['ADD_TASK_COMMENT', task('Заказать ремешки', { content: 'Возьми ещё силиконовые 22 мм' })]),
    ],
    rows: { '+comment Заказать ремешки': { text: 'Возьми ещё силиконовые 22 мм' } },
    reads: /Зоя Пахомова/,
  },
  {
    said: 'с карты 4 тысячи отдала за запчасти, в счёт долга',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 4000,
        debt_asset_id: ref('Долг за запчасти'),
        cash_asset_id: ref('Карта мастерской'),
      }),
    ]),
    rows: {
      '+consumed Карта мастерской': { amount: 4000 },
      '+consumed Долг за запчасти': { amount: 4000 },
      'Карта мастерской': { quantity: 66_000 },
      'Долг за запчасти': { quantity: 8500 },
    },
  },
  {
    said: 'хватит денег в кассе закрыть долг за запчасти?',
    answers: conclude(/Касса: 15200/, 'Хватит: в кассе 15 200 ₽, а долг 12 500 ₽.'),
    reads: /Хватит: в кассе 15 200/,
  },
];

/**
 * The CR2032 case shows why the added move is listed beside the stock. Setting the quantity to 50
 * and receiving 20 on top of 30 give the same total, and the `+received` row tells them apart.
 * `item` returns a function, so inside the batch it is called with `seen` by hand to fill the
 * array. Text amounts are expected as numbers: «20 тысяч» becomes 20,000 and «11 шт» becomes 11.
 * The checklist answer sends the new step alone, but `rows` keep the two old steps ahead of it.
 * The taxi dialogue has three answers for two turns, since the second turn takes two attempts.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'батареек 2032 привезли 20',
    answers: [
      call(['UPDATE_ASSETS_BATCH', (seen) => ({ items: [item('Батарейка CR2032', { quantity: 50 })(seen)] })]),
      moved('Батарейка CR2032', 'received', 20),
    ],
    rows: { '+received Батарейка CR2032': { amount: 20 }, 'Батарейка CR2032': { quantity: 50 } },
  },
  {
    said: 'часы с кукушкой готовы',
    answers: [
      call(['UPDATE_TASK_DRAFT', task('Часы с кукушкой', { ...EMPTY_TASK, status: 'completed' })]),
      edited('Часы с кукушкой', { status: 'done' }),
    ],
    rows: { 'Часы с кукушкой': { status: 'done' } },
  },
  {
    said: 'сколько пришло за ремонт хронографа?',
    answers: heard(
      /3\s?500/,
      'За ремонт хронографа пришло 3 500 ₽.',
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'total', event_type: 'income', search: 'ремонт хронографа' },
      ]),
    ),
    reads: /3\s?500/,
  },
  {
    said: 'хронограф Савельева нужен завтра',
    answers: [
      create('Хронограф Савельева', { due_date: 'завтра', priority: 'high', description: '' }),
      edited('Хронограф Савельева', { due_date: dayIn(1) }),
    ],
    rows: { 'Хронограф Савельева': { due: due(1) } },
  },
  {
    said: 'эдуард взял лупу',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Лупа'), proposed_status: 'in_use' }),
      ]),
      moved('Лупа', 'issued', 1, { target_location: 'Эдуард Минц' }),
    ],
    rows: { '+issued Лупа': { amount: 1 }, Лупа: { quantity: 2 } },
  },
  {
    said: 'ремешков кожаных 18 мм пересчитала, их 11',
    answers: call(['UPDATE_ASSET_DRAFT', { name_match: 'ремешки кожаные 18 мм', quantity: '11 шт', section_id: null }]),
    rows: { 'Ремешок кожаный 18 мм': { quantity: 11 } },
  },
  {
    said: 'заведи счёт Сейф, там 20 тысяч',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Сейф', quantity: '20 тысяч', unit: 'руб', category: 'account' }]),
      call(['CREATE_ASSET_DRAFT', { name: 'Сейф', quantity: 20_000, unit: '₽', category: 'Касса' }]),
    ],
    rows: { '+account Сейф': { quantity: 20_000 } },
  },
  {
    said: 'сапфировое стекло треснуло, спиши одно',
    answers: [
      moved('Стекло сапфировое 30 мм', 'written_off', 1, { note: '', source_location: '', target_location: '' }),
      moved('Стекло сапфировое 30 мм', 'written_off', 1, { note: 'треснуло' }),
    ],
    rows: { '+written_off Стекло сапфировое 30 мм': { amount: 1 }, 'Стекло сапфировое 30 мм': { quantity: 2 } },
  },
  {
    said: 'удали задачу про счётчик',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: ref('Снять показания счётчика'), all: false })]),
    rows: { 'Снять показания счётчика': null },
  },
  {
    said: 'купила чай за 500 из кассы',
    answers: [paid('Касса', 'received', 500, 'Покупка чая'), paid('Касса', 'issued', 500, 'Чай')],
    rows: { '+issued Касса': { amount: 500 }, Касса: { quantity: 14_700 } },
  },
  {
    said: 'в гарантии поменяй 6 месяцев на 12',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({
          id: ref('Гарантия'),
          title: '',
          subtitle: '',
          content: '<p>Гарантия на ремонт 12 месяцев.</p>',
          format: '',
          parent_id: '',
        }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({ id: ref('Гарантия'), content: '<p>Гарантия на ремонт 12 месяцев.</p>' }),
      ]),
    ],
    rows: { Гарантия: { text: '<p>Гарантия на ремонт 12 месяцев.</p>' } },
  },
  {
    said: 'в часы павловой добавь пункт отполировать корпус',
    answers: edited('Часы Павловой', { checklist: ['Отполировать корпус'] }),
    rows: { 'Часы Павловой': { steps: ['Почистить механизм', 'Заменить стекло', 'Отполировать корпус'] } },
  },
  {
    said: 'пришли заводные головки, 10 шт',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'received',
          quantity_change: '10 шт.',
          asset_name: 'заводные головки',
          source_location: 'поставщик',
          target_location: 'склад',
        },
      ]),
      moved('Заводная головка', 'received', 10, { target_location: 'Шкаф' }),
    ],
    rows: { '+received Заводная головка': { amount: 10 }, 'Заводная головка': { quantity: 32 } },
  },
  {
    said: 'сапфировое стекло на 28 есть?',
    answers: say('Нет, сапфировое есть только 30 мм, 3 штуки.'),
    reads: /только 30 мм, 3 штуки/,
  },
  {
    said: 'эдику на завтра к 11 проверить маятник',
    answers: written(
      () =>
        `\`\`\`json\n{"tool": "CREATE_TASK_DRAFT", "args": {"title": "Проверить маятник", "assignee_name": "Эдик", "due_date": "${dayIn(1)} 11:00"}}\n\`\`\``,
    ),
    rows: { '+task Проверить маятник': { people: 'Эдуард Минц', due: `${dayIn(1)} 08:00` } },
  },
  {
    said: 'показания счётчика сняла, и витрину зоя помыла',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ id: `${ref('Снять показания счётчика')}, ${ref('Помыть витрину')}`, status: 'done' }),
      ]),
      call(
        ['UPDATE_TASK_DRAFT', task('Снять показания счётчика', { status: 'done' })],
        ['UPDATE_TASK_DRAFT', task('Помыть витрину', { status: 'done' })],
      ),
    ],
    rows: { 'Снять показания счётчика': { status: 'done' }, 'Помыть витрину': { status: 'done' } },
  },
  {
    said: ['запиши такси 1200', 'с карты'],
    answers: [
      say('С какого счёта?'),
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'consumed', quantity_change: '1200 руб', asset_name: 'карта', note: 'Такси' },
      ]),
      paid('Карта мастерской', 'consumed', 1200, 'Такси'),
    ],
    rows: { '+consumed Карта мастерской': { amount: 1200 }, 'Карта мастерской': { quantity: 68_800 } },
  },
  {
    said: 'кто делает кукушку?',
    answers: heard(
      /Минц/,
      'Часы с кукушкой делает Эдуард Минц.',
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', search: 'кукушку', status: 'в работе' }]),
    ),
    reads: /Минц/,
  },
  {
    said: 'отмени расход на чай с печеньем',
    answers: [
      call(['DELETE_INVENTORY_EVENT_DRAFT', { id: 'Чай и печенье' }]),
      call(['DELETE_INVENTORY_EVENT_DRAFT', (seen) => ({ id: moveRef(seen, 'Расход Касса') })]),
    ],
    rows: { Касса: null },
  },
  {
    said: 'зое каждую среду протирать часы на витрине',
    answers: [
      create('Протирать часы на витрине', {
        assignee_name: 'Зоя',
        due_date: dayIn(daysTo(WEDNESDAY)),
        repeat_rule: 'weekly',
      }),
      create('Протирать часы на витрине', {
        assignee_name: 'Зоя Пахомова',
        due_date: dayIn(daysTo(WEDNESDAY)),
        repeat_rule: { frequency: 'weekly', interval: 1 },
      }),
    ],
    rows: {
      '+task Протирать часы на витрине': {
        people: 'Зоя Пахомова',
        due: due(daysTo(WEDNESDAY)),
        repeat: 'weekly',
      },
    },
  },
];

/**
 * Keep the space and both lists in step when a figure changes. The 15,200 in Касса gives 15,500
 * after the battery sale and 14,700 after the tea, and it is also spelled out in the reply about
 * covering the debt. That reply names the 12,500 owed too, which becomes 8500 in the payment case.
 * The card's 70,000 leads to 66,000 and 68,800. No case relies on an earlier one: the
 * window-cleaning task is closed in both lists, and the chronograph gets a different due date in
 * each, always starting from the task as the space defines it.
 */
export const WATCH_REPAIR: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
