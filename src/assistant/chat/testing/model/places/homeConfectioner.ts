/*
 * Plays the requests of a home confectioner who keeps ingredients, packaging, orders and two money
 * accounts. The cases join stock with money and tasks: one sentence may close an order and bring
 * in cash, or add goods and take their price from the card. Scripted answers run in order, and the
 * outcome is checked by rows, by text the reply must contain, or by text it must not contain.
 * Where several things are said in a row, they come as a list, and the later ones make sense only
 * with the earlier ones in mind.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, written } from '../weakSlips.ts';

/**
 * Amounts are kept in the unit of their row, so words about grams must be turned into kilograms
 * before they are booked. The two card payments, 2350 and 640, give the 2990 that the question
 * about today's spending expects; both are consumed events, so a sum over issued ones alone would
 * miss them. The box names hold numbers that can be mistaken for amounts. The cake and honey cake
 * orders already have steps, and the honey cake's two must survive when a third is added.
 */
const SPACE: Space = {
  staff: ['Надежда Рябинина', 'Артём Зыков'],
  shelves: ['Кухонный шкаф', 'Холодильник', 'Балкон'],
  goods: [
    ['Шоколад тёмный 54%', 3.5, 'кг', 'Кухонный шкаф', { min_quantity: 1 }],
    ['Шоколад белый', 2, 'кг', 'Кухонный шкаф'],
    ['Миндальная мука', 1.5, 'кг', 'Кухонный шкаф'],
    ['Сахарная пудра', 4, 'кг', 'Кухонный шкаф'],
    ['Краситель красный', 3, 'шт', 'Кухонный шкаф'],
    ['Краситель синий', 2, 'шт', 'Кухонный шкаф'],
    ['Сливки 33%', 6, 'л', 'Холодильник', { min_quantity: 2 }],
    ['Маскарпоне', 10, 'шт', 'Холодильник'],
    ['Творожный сыр', 2.4, 'кг', 'Холодильник'],
    ['Коробка 20х20', 35, 'шт', 'Балкон'],
    ['Коробка 30х30', 6, 'шт', 'Балкон'],
    ['Подложка 25 см', 12, 'шт', 'Балкон'],
    ['Форма 18 см', 2, 'шт', 'Кухонный шкаф', { category: 'tool' }],
  ],
  accounts: { Наличные: 8_200, Карта: 41_000 },
  debts: { 'Долг сестре': 15_000 },
  moves: [
    ['Карта', 'consumed', 2350, { note: 'сливки и маскарпоне' }],
    ['Карта', 'consumed', 640, { note: 'ленты, топперы' }],
  ],
  tasks: [
    ['Медовик для Оли', 'Анна Крылова', { dueIn: 1, description: '2 кг, без орехов', steps: ['Коржи', 'Крем'] }],
    ['Капкейки в школу', 'Анна Крылова', { dueIn: 9, description: '24 штуки, ванильные' }],
    ['Торт Соловьёвым', 'Анна Крылова', { dueIn: 5, priority: 'critical', steps: ['Бисквит', 'Мастика'] }],
    ['Отвезти эклеры в кофейню', 'Артём Зыков', { dueIn: 0 }],
    ['Продлить медкнижку', 'Анна Крылова', { dueIn: 12 }],
    ['Вымыть холодильник', 'Надежда Рябинина'],
  ],
  documents: {
    'Рецепт медовика': '<p>Мёд 100 г, мука 400 г, сметана 600 г.</p>',
    'Цены на торты': '<p>Медовик 1800 за кг, бисквитный 2200 за кг.</p>',
  },
};

/**
 * Grams are already converted here: 800 of chocolate is sent as 0.8 and leaves 3.5 − 0.8 = 2.7.
 * Paying the sister back is one call with two effects, the card going from 41 000 to 36 000 and
 * the debt from 15 000 to 10 000. The spending question asks for both issued and consumed events
 * from today to tomorrow; if the sum is not heard, the script says there were no expenses, and the
 * forbidden pattern catches that. In the biscuit cake case the inscription names no task, so the
 * second answer must edit the one created a moment before.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'ушло 800 грамм темного шоколада на капкейки',
    answers: moved('Шоколад тёмный 54%', 'consumed', 0.8, { target_location: 'Капкейки' }),
    rows: { '+consumed Шоколад тёмный 54%': { amount: 0.8 }, 'Шоколад тёмный 54%': { quantity: 2.7 } },
  },
  {
    said: 'Оля забрала медовик, отдала 3600 наличкой',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Медовик для Оли', { status: 'done' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Наличные', 'received', 3600, '[Контрагент: Оля] Медовик')],
    ),
    rows: {
      'Медовик для Оли': { status: 'done' },
      '+received Наличные': { amount: 3600 },
      Наличные: { quantity: 11_800 },
    },
  },
  {
    said: 'В школу теперь 30 капкейков, поправь в задаче',
    answers: edited('Капкейки в школу', { description: '30 штук, ванильные' }),
    rows: { 'Капкейки в школу': { text: '30 штук, ванильные' } },
  },
  {
    said: 'Купила 5 пачек маскарпоне, 1250 с карты',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Маскарпоне', 'received', 5, { target_location: 'Холодильник' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта', 'issued', 1250, 'Маскарпоне, 5 пачек')],
    ),
    rows: {
      '+received Маскарпоне': { amount: 5 },
      '+issued Карта': { amount: 1250 },
      Маскарпоне: { quantity: 15 },
      Карта: { quantity: 39_750 },
    },
  },
  {
    said: 'вернула сестре 5 тысяч с карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({ quantity_change: 5000, debt_asset_id: ref('Долг сестре'), cash_asset_id: ref('Карта') }),
    ]),
    rows: {
      '+consumed Карта': { amount: 5000 },
      '+consumed Долг сестре': { amount: 5000 },
      Карта: { quantity: 36_000 },
      'Долг сестре': { quantity: 10_000 },
    },
  },
  {
    said: 'Сколько я сегодня с карты потратила?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        ({ ref }) => ({
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'money',
          asset_id: ref('Карта'),
          event_types: ['issued', 'consumed'],
          from: dayIn(0),
          to: dayIn(1),
        }),
      ]),
      heard(/2\s?990/, 'Сегодня с карты ушло 2990 рублей.', say('Сегодня расходов с карты нет.')),
    ],
    reads: /2\s?990/,
    readsNot: /расходов с карты нет/,
  },
  {
    said: ['Заказали бисквитный торт на субботу, запиши', 'надпись «С юбилеем, папа»'],
    answers: [
      create('Бисквитный торт', { due_date: dayIn(daysTo(SATURDAY)) }),
      edited('Бисквитный торт', { description: 'Надпись «С юбилеем, папа»' }),
    ],
    rows: { '+task Бисквитный торт': { due: due(daysTo(SATURDAY)), text: 'Надпись «С юбилеем, папа»' } },
  },
  {
    said: ['Что там у Артёма на сегодня?', 'перенеси на завтра'],
    answers: [
      say('У Артёма на сегодня одна задача: отвезти эклеры в кофейню.'),
      edited('Отвезти эклеры в кофейню', { due_date: dayIn(1) }),
    ],
    rows: { 'Отвезти эклеры в кофейню': { due: due(1) } },
    reads: /эклеры в кофейню/i,
  },
];

/**
 * Wrong first tries are told apart by their numbers. Cream set to 4 would lose the 6 litres
 * already there, while receiving 4 gives 10. The box's 20 is its size, so 35 must become 34 and
 * not 15. Money from a sale is scripted as issued but must come in, 41 000 + 4400 = 45 400.
 * Setting both balances by hand gives the right 38 000 and 11 200, yet the rows also require the
 * two events of a transfer. The ribbons case has three answers to two phrases, so the lists need
 * not be equally long. An empty expected comment leaves its wording open.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'поставь на мытье холодильника срок пятница',
    answers: [
      call(['CREATE_TASK_DRAFT', { title: 'Вымыть холодильник', due_date: 'пятница', priority: 'normal' }]),
      edited('Вымыть холодильник', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Вымыть холодильник': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'сливок купила 4 литра',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Сливки 33%', { quantity: 4, unit: 'л' })]),
      moved('Сливки 33%', 'received', 4, { target_location: 'Холодильник' }),
    ],
    rows: { '+received Сливки 33%': { amount: 4 }, 'Сливки 33%': { quantity: 10 } },
  },
  {
    said: 'белый шоколад кончился, поставь ноль',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Шоколад белый') })]),
    rows: { 'Шоколад белый': { quantity: 0 } },
  },
  {
    said: 'В рецепт медовика допиши щепотку соли',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Рецепт медовика', { content: 'Щепотка соли' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Рецепт медовика', { content: '<p>Мёд 100 г, мука 400 г, сметана 600 г.</p><p>Щепотка соли</p>' }),
      ]),
    ],
    rows: { 'Рецепт медовика': { text: '<p>Мёд 100 г, мука 400 г, сметана 600 г.</p><p>Щепотка соли</p>' } },
  },
  {
    said: 'артем эклеры отвез',
    answers: [
      written(
        () =>
          '<tool_call>\n{"name": "UPDATE_TASK_DRAFT", "arguments": {"title_match": "эклеры", "status": "done"}}\n</tool_call>',
      ),
      edited('Отвезти эклеры в кофейню', { status: 'done' }),
    ],
    rows: { 'Отвезти эклеры в кофейню': { status: 'done' } },
  },
  {
    said: 'Продала торт за 4400, деньги на карту пришли',
    answers: paid('Карта', 'issued', 4400, 'Продажа торта'),
    rows: { '+received Карта': { amount: 4400 }, Карта: { quantity: 45_400 } },
  },
  {
    said: 'сняла с карты 3000, теперь они наличкой',
    answers: [
      call([
        'UPDATE_ASSETS_BATCH',
        ({ ref }) => ({
          items: [
            { id: ref('Карта'), quantity: 38_000 },
            { id: ref('Наличные'), quantity: 11_200 },
          ],
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        { from_asset_id: 'Карта', to_asset_id: 'Наличные', quantity_change: '3000', unit: 'руб' },
      ]),
    ],
    rows: {
      '+consumed Карта': { amount: 3000 },
      '+received Наличные': { amount: 3000 },
      Карта: { quantity: 38_000 },
      Наличные: { quantity: 11_200 },
    },
  },
  {
    said: 'Торт Соловьевым отдала, все довольны',
    answers: [
      edited('Торт Соловьёвым', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Торт Соловьёвым', { content: 'Торт отдан, все довольны' })],
        ['UPDATE_TASK_DRAFT', task('Торт Соловьёвым', { status: 'done' })],
      ),
    ],
    rows: { '+comment Торт Соловьёвым': {}, 'Торт Соловьёвым': { status: 'done' } },
  },
  {
    said: 'красителей сколько осталось',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'красителей', status: '' }]),
      heard(/Краситель красный/, 'Красного 3, синего 2.', say('Красителей на складе нет.')),
    ],
    reads: /(?:Красного|красный)\D*3/,
    readsNot: /на складе нет/,
  },
  {
    said: 'взяла коробку 20 на 20 под торт Соловьёвым',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: 20,
          asset_id: ref('Коробка 20х20'),
          target_location: 'Торт Соловьёвым',
        }),
      ]),
      moved('Коробка 20х20', 'issued', 1, { target_location: 'Торт Соловьёвым' }),
    ],
    rows: { '+issued Коробка 20х20': { amount: 1 }, 'Коробка 20х20': { quantity: 34 } },
  },
  {
    said: 'Я сливки записывала?',
    answers: say('Да, сливки и маскарпоне записаны: 2350 рублей с карты.'),
    reads: /записаны: 2350/,
  },
  {
    said: 'Заведи мерные стаканы, 2 штуки, в кухонном шкафу',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { ...EMPTY_ITEM, name: 'Мерные стаканы', quantity: '2 штуки', section_id: 'Кухонный шкаф' },
    ]),
    rows: { '+item Мерные стаканы': { quantity: 2, shelf: 'Кухонный шкаф' } },
  },
  {
    said: 'медовику добавь пункт упаковать',
    answers: [
      call(['UPDATE_TASK_DRAFT', task('Медовик для Оли', { checklist: ['Упаковать'] })]),
      edited('Медовик для Оли', { checklist: [{ text: 'Коржи' }, { text: 'Крем' }, { text: 'Упаковать' }] }),
    ],
    rows: { 'Медовик для Оли': { steps: ['Коржи', 'Крем', 'Упаковать'] } },
  },
  {
    said: 'Срок у капкейков убери, ещё не решили',
    answers: [
      call(['UPDATE_TASK_DRAFT', task('Капкейки в школу', { due_date: null, clear: 'due_date' })]),
      edited('Капкейки в школу', { clear: ['due_date'] }),
    ],
    rows: { 'Капкейки в школу': { due: null } },
  },
  {
    said: 'Наде на завтра помыть формы',
    answers: call(['CREATE_TASK_DRAFT', { name: 'Помыть формы', assignee: 'Надя', deadline: 'завтра' }]),
    rows: { '+task Помыть формы': { people: 'Надежда Рябинина', due: due(1) } },
  },
  {
    said: 'творожный сыр весь скис, списывай',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'written_off',
          quantity_change: 'весь',
          asset_id: ref('Творожный сыр'),
          note: 'скис',
        }),
      ]),
      moved('Творожный сыр', 'written_off', 2.4, { note: 'скис' }),
    ],
    rows: { '+written_off Творожный сыр': { amount: 2.4 }, 'Творожный сыр': { quantity: 0 } },
  },
  {
    said: ['Потратила 900 на ленты', 'с карты'],
    answers: [
      say('С какого счёта?'),
      call(['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'issued', quantity_change: 900, asset_name: 'Ленты' }]),
      paid('Карта', 'issued', 900, 'Ленты'),
    ],
    rows: { '+issued Карта': { amount: 900 }, Карта: { quantity: 40_100 } },
  },
  {
    said: 'Подложек осталось 8, пересчитала',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({ event_type: 'received', quantity_change: 8, asset_id: ref('Подложка 25 см') }),
    ]),
    rows: { 'Подложка 25 см': { quantity: 8 } },
  },
  {
    said: 'Сахарной пудры 500 грамм на глазурь ушло',
    answers: [
      moved('Сахарная пудра', 'consumed', 500, { target_location: 'глазурь' }),
      moved('Сахарная пудра', 'consumed', 0.5, { target_location: 'глазурь' }),
    ],
    rows: { '+consumed Сахарная пудра': { amount: 0.5 }, 'Сахарная пудра': { quantity: 3.5 } },
  },
  {
    said: 'спасибо, выручила!',
    answers: [call(['REMEMBER_FACT', { title: 'Анна благодарит за помощь' }]), say('Пожалуйста!')],
    readsNot: /Запомнила/i,
  },
];

/**
 * The card shows how the cases stay apart: it ends at 39 750, 36 000, 45 400, 38 000 or 40 100,
 * and each figure is counted from the starting 41 000. Running cases one after another on the same
 * data would break these numbers, so a case needs the space in its starting state. The same holds
 * for tasks, since the honey cake is closed in one case and still gets a new step in another. When
 * a starting amount changes, the scripted answers that carry finished totals, such as 38 000 and
 * 11 200, must change with the expected rows.
 */
export const HOME_CONFECTIONER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
