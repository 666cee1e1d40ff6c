/*
 * Sets up a violin workshop as test data for the assistant: its stock, money, tasks and documents,
 * followed by two lists of chat requests with scripted model answers. The wording is chatty, and
 * the actual order often hides inside gossip, a joke or a remark that asks for nothing. In the
 * first list the answers match the expected outcome. In the second, many answers name the wrong
 * item, amount, direction or person, while `rows` keep to what the user asked for. Replaying such
 * an answer literally would therefore not give the expected rows. People appear by first name,
 * surname or short form in the requests and by full name in the expectations.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, MONDAY, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, money, moved, movement, moveRef, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Some entries exist to be confused with one another: two peg colours, two bridge sizes, and two
 * bow tasks that differ in the client's name. The varnish is kept in litres with a fraction, 3.5,
 * so that 200 ml can be taken off as 0.2. The stock and balances already include `moves`: the
 * black pegs stand at 40 after the 20 received, and a later case takes 4 from 40. An `undefined`
 * assignee leaves a task unowned, which the vent case relies on when it hands that task to
 * someone. Two people whom the cases expect are not listed in `staff`, so their names have to be
 * known from elsewhere.
 */
const SPACE: Space = {
  staff: ['Глеб Аронов', 'Тамара Лисина', 'Юрий Чернов'],
  shelves: ['Верстак', 'Сушильня', 'Витрина'],
  goods: [
    ['Струны Тоника', 18, 'комп.', 'Витрина', { min_quantity: 5 }],
    ['Струны Доминант', 7, 'комп.', 'Витрина'],
    ['Колки чёрные', 40, 'шт', 'Верстак'],
    ['Колки палисандровые', 24, 'шт', 'Верстак'],
    ['Подставка 4/4', 22, 'шт', 'Верстак'],
    ['Подставка 3/4', 10, 'шт', 'Верстак'],
    ['Канифоль', 12, 'шт', 'Витрина'],
    ['Подбородник', 9, 'шт', 'Витрина'],
    ['Волос конский', 30, 'шт', 'Верстак', { description: 'Пучки на один смычок' }],
    ['Лак масляный', 3.5, 'л', 'Сушильня'],
    ['Клей мездровый', 2, 'кг', 'Верстак'],
    ['Дека еловая', 14, 'шт', 'Сушильня'],
  ],
  accounts: { Касса: 23_000, 'Карта мастерской': 86_000 },
  debts: { 'Долг лесопилке': 42_000, 'Долг за аренду': 18_000 },
  moves: [
    ['Касса', 'issued', 1600, { note: 'Наждачка' }],
    ['Карта мастерской', 'issued', 5200, { note: 'Струны от поставщика' }],
    ['Колки чёрные', 'received', 20, { target_location: 'Верстак' }],
  ],
  tasks: [
    [
      'Отреставрировать виолончель',
      'Глеб Аронов',
      { priority: 'high', dueIn: 12, steps: ['Снять деку', 'Подклеить пружину'] },
    ],
    ['Перетянуть смычок Ланского', 'Тамара Лисина', { dueIn: 9 }],
    ['Перетянуть смычок Вербицкой', 'Тамара Лисина', { dueIn: 5 }],
    ['Заменить подставку на скрипке Рудина', 'Юрий Чернов', { dueIn: 1 }],
    ['Настроить скрипки для школы', 'Глеб Аронов', { dueIn: 8, description: 'Восемь штук' }],
    ['Заказать струны', undefined, { dueIn: 4 }],
    ['Починить вытяжку', undefined],
    ['Оплатить сайт', 'Анна Крылова', { dueIn: -1 }],
  ],
  documents: {
    'Прайс мастерской': '<p>Перетяжка смычка: 2500 ₽</p><p>Замена подставки: 3000 ₽</p>',
    'Уход за скрипкой': '<p>После игры протирать струны.</p>',
  },
};

/**
 * When `said` is a list, its lines are successive turns and the answers follow in the same order.
 * The glue case depends on that: the first turn records 3 kg, and the second finds that move
 * through `moveRef` and changes it to 2. `rows` then hold a single received move, and the stock is
 * 2 + 2 = 4, not 7. Weekday dates use `daysTo` in both the answer and the expectation, so they
 * agree on whatever day the case runs. An 11:00 appointment is expected as 08:00. The money
 * question must leave the debts out: 23,000 + 86,000 = 109,000.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'тамара утащила к себе 2 пучка волоса, говорит старый был как солома',
    answers: moved('Волос конский', 'issued', 2, { target_location: 'Тамара Лисина' }),
    rows: { '+issued Волос конский': { amount: 2, to: 'Тамара Лисина' }, 'Волос конский': { quantity: 28 } },
  },
  {
    said: 'рудин доволен как слон, подставку ему вчера поменяли',
    answers: edited('Заменить подставку на скрипке Рудина', { status: 'done' }),
    rows: { 'Заменить подставку на скрипке Рудина': { status: 'done' } },
  },
  {
    said: 'вербицкая раньше уезжает на гастроли, так что её смычок нужен уже послезавтра',
    answers: edited('Перетянуть смычок Вербицкой', { due_date: dayIn(2) }),
    rows: { 'Перетянуть смычок Вербицкой': { due: due(2) } },
  },
  {
    said: 'сколько у нас денег если всё сложить? долги не считай, не порть настроение',
    answers: say('Всего 109 000 ₽: в кассе 23 000 и на карте 86 000.'),
    reads: /109\s?000/,
  },
  {
    said: 'посылка пришла! 10 комплектов тоники и 5 доминанта, живём',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Струны Тоника', 'received', 10)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Струны Доминант', 'received', 5)],
    ),
    rows: {
      '+received Струны Тоника': { amount: 10 },
      'Струны Тоника': { quantity: 28 },
      '+received Струны Доминант': { amount: 5 },
      'Струны Доминант': { quantity: 12 },
    },
  },
  {
    said: 'отдала лесопилке 12 тысяч с карты, а то они уже косо смотрят',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 12_000,
        debt_asset_id: ref('Долг лесопилке'),
        cash_asset_id: ref('Карта мастерской'),
      }),
    ]),
    rows: {
      '+consumed Карта мастерской': { amount: 12_000 },
      '+consumed Долг лесопилке': { amount: 12_000 },
      'Карта мастерской': { quantity: 74_000 },
      'Долг лесопилке': { quantity: 30_000 },
    },
  },
  {
    said: 'юре в четверг к 11 съездить в консерваторию за контрабасом',
    answers: create('Съездить в консерваторию за контрабасом', {
      assignee_name: 'Юрий Чернов',
      due_date: `${dayIn(daysTo(THURSDAY))}T11:00`,
    }),
    rows: {
      '+task Съездить в консерваторию за контрабасом': {
        people: 'Юрий Чернов',
        due: `${dayIn(daysTo(THURSDAY))} 08:00`,
      },
    },
  },
  {
    said: 'в прайс добавь строчку: полировка 1500',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс мастерской', {
        content: '<p>Перетяжка смычка: 2500 ₽</p><p>Замена подставки: 3000 ₽</p><p>Полировка: 1500 ₽</p>',
      }),
    ]),
    rows: {
      'Прайс мастерской': {
        text: '<p>Перетяжка смычка: 2500 ₽</p><p>Замена подставки: 3000 ₽</p><p>Полировка: 1500 ₽</p>',
      },
    },
  },
  {
    said: ['привезли мездровый клей, 3 кило', 'стоп, вру, два'],
    answers: [
      moved('Клей мездровый', 'received', 3),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Приход Клей мездровый'), quantity_change: 2 }),
      ]),
    ],
    rows: { '+received Клей мездровый': { amount: 2 }, 'Клей мездровый': { quantity: 4 } },
  },
  {
    said: 'напомни в субботу поздравить глеба, у него сын родился',
    answers: create('Поздравить Глеба', { assignee_name: 'Анна Крылова', due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { '+task Поздравить Глеба': { people: 'Анна Крылова', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'вытяжку пусть петя чинит, он у нас рукастый',
    answers: edited('Починить вытяжку', { assignee_name: 'Пётр Соколов' }),
    rows: { 'Починить вытяжку': { people: 'Пётр Соколов' } },
  },
  {
    said: 'склероз. кто у нас виолончель реставрирует?',
    answers: say('Виолончель реставрирует Глеб Аронов.'),
    reads: /Глеб Аронов/,
  },
];

/**
 * Read `rows` as the user's intent and compare the answer with it. The pegs are played as rosewood
 * but expected as black, 40 - 4 = 36. Moving the school violins a week later counts from their own
 * due date, 8 + 7 = 15 days, while the answer counts 7 from today. The website answer closes the
 * task but leaves out the payment, and `rows` still want 86,000 - 2900 = 83,100 on the card. After
 * the thanks the model repeats the delivery, yet the spruce tops go from 14 to 20, not 26. The
 * varnish compliment and the strings question have no `rows`, as neither asks for a change.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'глеб забрал 4 черных колка',
    answers: moved('Колки палисандровые', 'issued', 4, { target_location: 'Глеб Аронов' }),
    rows: { '+issued Колки чёрные': { amount: 4, to: 'Глеб Аронов' }, 'Колки чёрные': { quantity: 36 } },
  },
  {
    said: 'смычок ланского готов',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Перетянуть смычок Ланского', { status: 'done' })],
      ['UPDATE_TASK_DRAFT', task('Перетянуть смычок Вербицкой', { status: 'done' })],
    ),
    rows: { 'Перетянуть смычок Ланского': { status: 'done' } },
  },
  {
    said: 'школьные скрипки сдвинь на неделю позже, у них карантин',
    answers: edited('Настроить скрипки для школы', { due_date: dayIn(7) }),
    rows: { 'Настроить скрипки для школы': { due: due(15) } },
  },
  {
    said: 'юра взял 200 мл лака на пробную дощечку',
    answers: [
      moved('Лак масляный', 'issued', 200, { target_location: 'Юрий Чернов' }),
      moved('Лак масляный', 'issued', 0.2, { target_location: 'Юрий Чернов' }),
    ],
    rows: { '+issued Лак масляный': { amount: 0.2 }, 'Лак масляный': { quantity: 3.3 } },
  },
  {
    said: 'юра болеет, скрипку рудина отдай тамаре',
    answers: edited('Заменить подставку на скрипке Рудина', { assignee_name: 'Юрий Чернов, Тамара Лисина' }),
    rows: { 'Заменить подставку на скрипке Рудина': { people: 'Тамара Лисина', status: 'todo' } },
  },
  {
    said: 'сайт оплатила, закрывай задачу. 2900 с карты ушло',
    answers: edited('Оплатить сайт', { status: 'done' }),
    rows: {
      'Оплатить сайт': { status: 'done' },
      '+issued Карта мастерской': { amount: 2900 },
      'Карта мастерской': { quantity: 83_100 },
    },
  },
  {
    said: 'а струны мы заказали или опять забыли?',
    answers: [edited('Заказать струны', { status: 'done' }), say('Ещё нет, задача «Заказать струны» открыта.')],
  },
  {
    said: 'как же красиво лак лёг на виолончель, аж плакать хочется',
    answers: moved('Лак масляный', 'issued', 1, { note: 'Виолончель' }),
  },
  {
    said: 'вычеркни из прайса замену подставки',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс мастерской', { content: '<p>Замена подставки: 3000 ₽</p>' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс мастерской', { content: '<p>Перетяжка смычка: 2500 ₽</p>' })]),
    ],
    rows: { 'Прайс мастерской': { text: '<p>Перетяжка смычка: 2500 ₽</p>' } },
  },
  {
    said: 'кассу пересчитала, там 21400',
    answers: call(['UPDATE_ASSET_DRAFT', item('Карта мастерской', { quantity: 21_400 })]),
    rows: { Касса: { quantity: 21_400 } },
  },
  {
    said: 'сняла с карты 15 тысяч, положила в кассу',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Карта мастерской'), quantity_change: 15_000 }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта мастерской'), to_asset_id: ref('Касса'), quantity_change: 15_000 }),
      ]),
    ],
    rows: {
      '+consumed Карта мастерской': { amount: 15_000 },
      '+received Касса': { amount: 15_000 },
      'Карта мастерской': { quantity: 71_000 },
      Касса: { quantity: 38_000 },
    },
  },
  {
    said: 'аронову подкинь задачку: подобрать струны на альт',
    answers: call([
      'CREATE_TASK_DRAFT',
      { ...EMPTY_TASK, title: 'Подобрать струны на альт', assignee_name: 'Аронов', repeat_rule: {}, quantity: 0 },
    ]),
    rows: { '+task Подобрать струны на альт': { people: 'Глеб Аронов' } },
  },
  {
    said: 'подставок 3/4 привезли 6 штук',
    answers: written(
      ({ ref }) =>
        `<tool_call>\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "received", "quantity_change": "6", "asset_id": "${ref('Подставка 3/4')}", "target_location": "Верстак"}}\n</tool_call>`,
    ),
    rows: { '+received Подставка 3/4': { amount: 6 }, 'Подставка 3/4': { quantity: 16 } },
    readsNot: /tool_call/,
  },
  {
    said: 'продали подбородник за 1800, деньги в кассе',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Подбородник', 'issued', 1)],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 1800, 'Подбородник')],
    ),
    rows: {
      '+issued Подбородник': { amount: 1 },
      Подбородник: { quantity: 8 },
      '+received Касса': { amount: 1800 },
      Касса: { quantity: 24_800 },
    },
  },
  {
    said: 'вытяжку починили, дышим',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Починить вытяжку')] })]),
      edited('Починить вытяжку', { status: 'in_progress' }),
    ],
    rows: { 'Починить вытяжку': { status: 'done' } },
  },
  {
    said: 'пете на субботу к 12 забрать клён с лесопилки',
    answers: [
      create('Забрать клён с лесопилки', { assignee_name: 'Пётр Соколов', due_date: dayIn(daysTo(SATURDAY)) }),
      create('Забрать клён с лесопилки', {
        assignee_name: 'Пётр Соколов',
        due_date: `${dayIn(daysTo(SATURDAY))}T12:00`,
      }),
    ],
    rows: {
      '+task Забрать клён с лесопилки': { people: 'Пётр Соколов', due: `${dayIn(daysTo(SATURDAY))} 09:00` },
    },
  },
  {
    ...talk(
      ['пришло 6 еловых дек', moved('Дека еловая', 'received', 6)],
      ['спасибо, солнце', moved('Дека еловая', 'received', 6)],
    ),
    rows: { '+received Дека еловая': { amount: 6 }, 'Дека еловая': { quantity: 20 } },
  },
  {
    said: 'виолончели поставь обычный приоритет, хозяин не торопит',
    answers: edited('Отреставрировать виолончель', { priority: 'normal', due_date: dayIn(0) }),
    rows: { 'Отреставрировать виолончель': { priority: 'normal' } },
  },
  {
    said: 'канифоли полтора десятка приехало',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'приход', quantity_change: '15 шт', asset_id: 'Канифоль', source_location: '', note: '' },
    ]),
    rows: { '+received Канифоль': { amount: 15 }, Канифоль: { quantity: 27 } },
  },
  {
    said: 'смычок ланского давай к понедельнику',
    answers: call(['UPDATE_TASK_DRAFT', { title_match: 'смычок Ланского', due_date: 'понедельник', status: '' }]),
    rows: { 'Перетянуть смычок Ланского': { due: due(daysTo(MONDAY)) } },
  },
];

/**
 * The cases are independent, which the price list shows: adding the polishing line expects both
 * old lines to be there, and striking out the bridge line expects no polishing line. Editing that
 * document in the space means updating both texts. The opening 23,000 in Касса lies behind 38,000
 * after the withdrawal and 24,800 after the sale. It also sits in the 109,000 total, which is
 * written out in a reply and again in its pattern. The recounted 21,400 is different: it is a new
 * absolute balance and does not depend on the opening one. The card's 86,000 leads to 74,000,
 * 83,100 and 71,000.
 */
export const VIOLIN_WORKSHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
