/*
 * Sets up a veterinary clinic's workspace and plays a wide range of staff messages against it,
 * covering stock, money, debts, tasks, access rights and remembered facts. Many sentences appear
 * in both lists: one pairs them with a well-formed model answer, the other with a loosely worded
 * or wrong call that should mostly end in the same rows. Comparing the two versions shows what the
 * handling of a call has to make up for. Conversations of more than one turn give their messages
 * as a list, and the scripted answers follow in the order they are used.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, MONDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';

/**
 * Several entries exist to be told apart. Two tasks are due today but belong to different people,
 * so asking about one person must show the call and not the cages. Syringes come in two sizes, and
 * one request leaves the size open. The report is the only overdue task, two days late. Balances
 * are those left after the listed moves: rent of 18 000 is already paid, and the total is still
 * expected as 27 500 + 140 000 = 167 500. Bandages name both a stock item and a past issue of 5,
 * so a row key with that name can mean either; amount belongs to the issue and quantity to the
 * item.
 */
const SPACE: Space = {
  staff: ['Ирина Белова', 'Олег Зайцев', 'Дарья Мухина'],
  shelves: ['Аптека', 'Операционная', 'Склад кормов'],
  goods: [
    ['Вакцина Рабизин', 24, 'доза', 'Аптека', { min_quantity: 10 }],
    ['Вакцина Нобивак', 15, 'доза', 'Аптека'],
    ['Шприцы 2 мл', 300, 'шт', 'Аптека', { min_quantity: 100 }],
    ['Шприцы 5 мл', 120, 'шт', 'Аптека'],
    ['Перчатки', 14, 'упак', 'Операционная'],
    ['Бинты', 60, 'шт', 'Операционная'],
    ['Корм для кошек', 35, 'кг', 'Склад кормов'],
    ['Корм для собак', 48, 'кг', 'Склад кормов'],
    ['Переноска', 4, 'шт', 'Склад кормов', { category: 'tool' }],
    ['Аппарат УЗИ', 1, 'шт', 'Операционная', { category: 'tool' }],
  ],
  accounts: { Касса: 27_500, 'Карта клиники': 140_000 },
  debts: { 'Долг поставщику кормов': 36_000 },
  moves: [
    ['Бинты', 'issued', 5, { source_location: 'Операционная', target_location: 'Ирина Белова' }],
    ['Карта клиники', 'consumed', 18_000, { note: 'Аренда' }],
  ],
  tasks: [
    ['Заказать вакцины', 'Олег Зайцев', { dueIn: 3, priority: 'high' }],
    ['Операция: кот Барсик', 'Ирина Белова', { dueIn: 1, steps: ['Взять анализы', 'Подготовить наркоз'] }],
    ['Позвонить хозяйке Рекса', 'Дарья Мухина', { dueIn: 0 }],
    ['Поверка аппарата УЗИ', undefined, { dueIn: 12 }],
    ['Сдать отчёт в ветнадзор', 'Анна Крылова', { dueIn: -2, priority: 'high' }],
    ['Помыть клетки', 'Олег Зайцев', { dueIn: 0 }],
  ],
  documents: { 'Памятка после операции': '<p>Не кормить 6 часов. Попону не снимать 10 дней.</p>' },
};

/**
 * Despite the short name, this tool records any stock or money event, and event_type decides the
 * direction: in this file it is used for goods arriving, being issued or being written off, and
 * for cash going in and out. It is shared by the answers that spell out their calls by hand; those
 * built through moved and paid do not take it. One slip writes a similar tool name without the
 * ending inside plain reply text, and that string is separate, so changing this constant leaves it
 * as it is.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * In the bandage correction the second answer is a function because it needs the id of the issue
 * made by the first turn, which does not exist until that turn has run. The outcome must be one
 * event of 3 and a stock of 60 - 3 = 57, not two issues. Debts grow on received and shrink on
 * payment: 36 000 becomes 43 000 after buying on credit and 20 000 after paying 16 000. The query
 * for today runs from midnight to the next midnight at +03:00, which matches the reminder for
 * 10:00 being expected as 07:00.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Ира взяла две упаковки перчаток',
    answers: moved('Перчатки', 'issued', 2, { source_location: 'Операционная', target_location: 'Ирина Белова' }),
    rows: { '+issued Перчатки': { amount: 2, to: 'Ирина Белова' }, Перчатки: { quantity: 12 } },
  },
  {
    said: 'Пришли вакцины: рабизин 30 доз, нобивак 20',
    answers: call(
      [MOVE, movement('Вакцина Рабизин', 'received', 30)],
      [MOVE, movement('Вакцина Нобивак', 'received', 20)],
    ),
    rows: {
      '+received Вакцина Рабизин': { amount: 30 },
      '+received Вакцина Нобивак': { amount: 20 },
      'Вакцина Рабизин': { quantity: 54 },
      'Вакцина Нобивак': { quantity: 35 },
    },
  },
  {
    said: 'Просрочился нобивак, выкинь 4 дозы',
    answers: moved('Вакцина Нобивак', 'written_off', 4, { note: 'истёк срок' }),
    rows: { '+written_off Вакцина Нобивак': { amount: 4 }, 'Вакцина Нобивак': { quantity: 11 } },
  },
  {
    said: 'Напомни завтра в 10 позвонить в лабораторию',
    answers: create('Позвонить в лабораторию', { due_date: `${dayIn(1)}T10:00`, assignee_name: 'Анна Крылова' }),
    rows: { '+task Позвонить в лабораторию': { due: `${dayIn(1)} 07:00`, people: 'Анна Крылова' } },
  },
  {
    said: 'Что у Даши на сегодня?',
    answers: call([
      'QUERY_WORKSPACE',
      {
        entity: 'tasks',
        operation: 'list',
        assignee_name: 'Дарья Мухина',
        date_field: 'due_date',
        from: `${dayIn(0)}T00:00:00+03:00`,
        to: `${dayIn(1)}T00:00:00+03:00`,
      },
    ]),
    reads: /Рекса/,
    readsNot: /клетки/,
  },
  {
    said: 'Операцию Барсику сдвинь на среду',
    answers: edited('Операция: кот Барсик', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    rows: { 'Операция: кот Барсик': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Хозяйке Рекса дозвонились, закрывай',
    answers: edited('Позвонить хозяйке Рекса', { status: 'done' }),
    rows: { 'Позвонить хозяйке Рекса': { status: 'done' } },
  },
  {
    said: 'Отчёт в ветнадзор сдала, приняли без замечаний',
    answers: call(
      ['ADD_TASK_COMMENT', task('Сдать отчёт в ветнадзор', { content: 'Приняли без замечаний' })],
      ['UPDATE_TASK_DRAFT', task('Сдать отчёт в ветнадзор', { status: 'done' })],
    ),
    rows: {
      '+comment Сдать отчёт в ветнадзор': { text: 'Приняли без замечаний' },
      'Сдать отчёт в ветнадзор': { status: 'done' },
    },
  },
  {
    said: 'За приём взяла 2300 наличкой',
    answers: paid('Касса', 'received', 2300, 'Приём'),
    rows: { '+received Касса': { amount: 2300 }, Касса: { quantity: 29_800 } },
  },
  {
    said: 'Сняла с карты 10 тысяч и положила в кассу',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ from_asset_id: ref('Карта клиники'), to_asset_id: ref('Касса'), quantity_change: 10_000 }),
    ]),
    rows: {
      '+consumed Карта клиники': { amount: 10_000 },
      '+received Касса': { amount: 10_000 },
      'Карта клиники': { quantity: 130_000 },
      Касса: { quantity: 37_500 },
    },
  },
  {
    said: 'Поставщику кормов отдали 16000 с карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 16_000,
        debt_asset_id: ref('Долг поставщику кормов'),
        cash_asset_id: ref('Карта клиники'),
      }),
    ]),
    rows: {
      '+consumed Карта клиники': { amount: 16_000 },
      '+consumed Долг поставщику кормов': { amount: 16_000 },
      'Карта клиники': { quantity: 124_000 },
      'Долг поставщику кормов': { quantity: 20_000 },
    },
  },
  { said: 'Во сколько нам встала аренда?', answers: say('В 18 000 ₽, оплачено с карты клиники.'), reads: /18 000/ },
  {
    said: 'Отмени выдачу бинтов Ире',
    answers: call(['DELETE_INVENTORY_EVENT_DRAFT', ({ ref }) => ({ id: ref('Выдача Бинты') })]),
    rows: { Бинты: null },
  },
  {
    said: 'Бинтов Ира взяла не 5, а 8',
    answers: call(['UPDATE_INVENTORY_EVENT_DRAFT', ({ ref }) => ({ id: ref('Выдача Бинты'), quantity_change: 8 })]),
    rows: { Бинты: { amount: 8 } },
  },
  {
    said: 'Переноски теперь стоят в операционной',
    answers: call(['UPDATE_ASSET_DRAFT', item('Переноска', { section_name: 'Операционная' })]),
    rows: { Переноска: { shelf: 'Операционная' } },
  },
  {
    said: 'УЗИ сломался, увезли в ремонт',
    answers: call(['UPDATE_ASSET_DRAFT', item('Аппарат УЗИ', { status: 'maintenance' })]),
    rows: { 'Аппарат УЗИ': { status: 'maintenance' } },
  },
  {
    said: 'Олег пусть каждый понедельник чистит аквариум',
    answers: create('Почистить аквариум', {
      assignee_name: 'Олег Зайцев',
      due_date: dayIn(daysTo(MONDAY)),
      repeat_rule: { frequency: 'weekly' },
    }),
    rows: { '+task Почистить аквариум': { due: due(daysTo(MONDAY)), people: 'Олег Зайцев', repeat: 'weekly' } },
  },
  {
    said: 'К заказу вакцин подключи Дашу',
    answers: call(['UPDATE_TASK_ASSIGNEES', task('Заказать вакцины', { assignee_names: 'Дарья Мухина', mode: 'add' })]),
    rows: { 'Заказать вакцины': { people: 'Дарья Мухина, Олег Зайцев' } },
  },
  {
    said: 'К операции Барсика ещё позвать анестезиолога',
    answers: edited('Операция: кот Барсик', {
      checklist: [{ text: 'Взять анализы' }, { text: 'Подготовить наркоз' }, { text: 'Позвать анестезиолога' }],
    }),
    rows: { 'Операция: кот Барсик': { steps: ['Взять анализы', 'Подготовить наркоз', 'Позвать анестезиолога'] } },
  },
  {
    said: 'Допиши в памятку, что воду можно через час',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Памятка после операции', {
        content: '<p>Не кормить 6 часов. Попону не снимать 10 дней.</p><p>Воду можно через час.</p>',
      }),
    ]),
    rows: {
      'Памятка после операции': {
        text: '<p>Не кормить 6 часов. Попону не снимать 10 дней.</p><p>Воду можно через час.</p>',
      },
    },
  },
  {
    said: 'Продали 3 кг кошачьего корма за 1350, деньги в кассе',
    answers: call(
      [MOVE, movement('Корм для кошек', 'issued', 3)],
      [MOVE, movement('Касса', 'received', 1350, { note: 'Корм для кошек', asset_kind: 'cash' })],
    ),
    rows: {
      '+issued Корм для кошек': { amount: 3 },
      'Корм для кошек': { quantity: 32 },
      '+received Касса': { amount: 1350 },
      Касса: { quantity: 28_850 },
    },
  },
  {
    said: 'Заведи корм для грызунов, 10 кило, на складе кормов',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Корм для грызунов', quantity: 10, unit: 'кг', section_name: 'Склад кормов' },
    ]),
    rows: { '+item Корм для грызунов': { quantity: 10, unit: 'кг', shelf: 'Склад кормов' } },
  },
  { said: 'Что у нас просрочено?', answers: say('Отчёт в ветнадзор, срок был позавчера.'), reads: /ветнадзор/ },
  {
    said: 'Пересчитали пятикубовые шприцы, их 95',
    answers: call(['UPDATE_ASSET_DRAFT', item('Шприцы 5 мл', { quantity: 95 })]),
    rows: { 'Шприцы 5 мл': { quantity: 95 } },
  },
  {
    said: 'Задачу про клетки убери совсем',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Помыть клетки')] })]),
    rows: { 'Помыть клетки': null },
  },
  {
    said: 'Сколько у нас всего денег?',
    answers: say('167 500 ₽: в кассе 27 500, на карте 140 000.'),
    reads: /167 500/,
  },
  {
    said: 'Запомни, корм заказываем по вторникам',
    answers: call(['REMEMBER_FACT', { title: 'Корм заказываем по вторникам' }]),
    rows: { '+fact Корм заказываем по вторникам': {} },
  },
  { said: 'На 30 собак рабизина хватит?', answers: say('Нет, осталось 24 дозы.'), reads: /24 дозы/ },
  {
    said: ['Дай Олегу шприцы', 'двойки, десять штук'],
    answers: [
      say('Какие: на 2 или на 5 мл, и сколько?'),
      moved('Шприцы 2 мл', 'issued', 10, { source_location: 'Аптека', target_location: 'Олег Зайцев' }),
    ],
    rows: { '+issued Шприцы 2 мл': { amount: 10, to: 'Олег Зайцев' }, 'Шприцы 2 мл': { quantity: 290 } },
  },
  {
    said: 'Всё сегодняшнее перенеси на завтра',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Помыть клетки', { due_date: dayIn(1) })],
      ['UPDATE_TASK_DRAFT', task('Позвонить хозяйке Рекса', { due_date: dayIn(1) })],
    ),
    rows: { 'Помыть клетки': { due: due(1) }, 'Позвонить хозяйке Рекса': { due: due(1) } },
  },
  {
    said: 'Петрова вернула переноску',
    answers: moved('Переноска', 'received', 1, { source_location: 'Петрова', target_location: 'Склад кормов' }),
    rows: { '+received Переноска': { amount: 1 }, Переноска: { quantity: 5 } },
  },
  {
    said: 'Из кассы 800 на такси',
    answers: paid('Касса', 'issued', 800, 'Такси'),
    rows: { '+issued Касса': { amount: 800 }, Касса: { quantity: 26_700 } },
  },
  {
    said: 'Даше только склад и задачи покажи',
    answers: call([
      'UPDATE_TEAM_ACCESS',
      { member_name: 'Дарья Мухина', visible_tabs: ['tasks', 'resources'], mode: 'replace' },
    ]),
    rows: { 'Дарья Мухина': { sees: ['tasks', 'resources'] } },
  },
  {
    said: ['Ире 3 бинта', 'ой, не ей, а Олегу'],
    answers: [
      moved('Бинты', 'issued', 3, { source_location: 'Операционная', target_location: 'Ирина Белова' }),
      (seen) =>
        call(['UPDATE_INVENTORY_EVENT_DRAFT', { id: seen.ref('Бинты: 3'), target_location: 'Олег Зайцев' }])(seen),
    ],
    rows: { '+issued Бинты': { amount: 3 }, Бинты: { quantity: 57 } },
  },
  {
    said: 'Поверку УЗИ отдай Олегу, и срочно',
    answers: edited('Поверка аппарата УЗИ', { assignee_name: 'Олег Зайцев', priority: 'critical' }),
    rows: { 'Поверка аппарата УЗИ': { people: 'Олег Зайцев', priority: 'critical' } },
  },
  {
    said: 'Собачий корм кончается, пусть Олег завтра закажет 50 кило',
    answers: create('Заказать корм для собак, 50 кг', { assignee_name: 'Олег Зайцев', due_date: dayIn(1) }),
    rows: { '+task Заказать корм для собак, 50 кг': { due: due(1), people: 'Олег Зайцев' } },
  },
  {
    said: 'За что Ира отвечает завтра?',
    answers: say('За операцию кота Барсика.'),
    reads: /Барсика/,
  },
  {
    said: 'Белова заболела, операцию передай Олегу',
    answers: edited('Операция: кот Барсик', { assignee_name: 'Олег Зайцев' }),
    rows: { 'Операция: кот Барсик': { people: 'Олег Зайцев', status: 'todo' } },
  },
  {
    said: 'Мы должны 5000 лаборатории, запиши',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Долг лаборатории', quantity: 5000, category: 'Обязательство', asset_kind: 'debt', unit: '₽' },
    ]),
    rows: { '+account Долг лаборатории': { quantity: 5000 } },
  },
  {
    said: 'Ещё 7 тысяч корма взяли в долг у поставщика',
    answers: paid('Долг поставщику кормов', 'received', 7000, 'Корм'),
    rows: { '+received Долг поставщику кормов': { amount: 7000 }, 'Долг поставщику кормов': { quantity: 43_000 } },
  },
];

/**
 * Most cases give one faulty answer and expect it to be understood: "16 тыс" as 16 000, -4 as a
 * write-off of 4, and a receipt of 95 after a recount as a total of 95, not 120 + 95 = 215. An
 * unknown id with all set to true must archive just the task that was named. In the two-message
 * case the gloves call appears in all three answers, yet must be booked once, from 14 to 13, while
 * bandages wait for their number. Some cases allow no such repair and check the reply instead, for
 * instance that it does not claim a write-off nobody made.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Ира взяла две упаковки перчаток',
    answers: call(['UPDATE_ASSET_DRAFT', { name_match: 'Перчатки', quantity: 2, section_name: 'Ирина Белова' }]),
    rows: { '+issued Перчатки': { amount: 2 }, Перчатки: { quantity: 12 } },
  },
  {
    said: 'Привезли рабизин, 30 доз',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Рабизин', quantity: '30 доз', unit: 'доз', category: 'Вакцины' }]),
    rows: { '+received Вакцина Рабизин': { amount: 30 }, 'Вакцина Рабизин': { quantity: 54 } },
  },
  {
    said: 'Просрочился нобивак, выкинь 4 дозы',
    answers: call([MOVE, { event_type: 'выброшено', quantity_change: '-4', asset_name: 'Нобивак' }]),
    rows: { '+written_off Вакцина Нобивак': { amount: 4 }, 'Вакцина Нобивак': { quantity: 11 } },
  },
  {
    said: 'Напомни завтра в 10 позвонить в лабораторию',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Позвонить в лабораторию', due_date: 'завтра 10:00', assignee_name: 'я' },
    ]),
    rows: { '+task Позвонить в лабораторию': { due: `${dayIn(1)} 07:00`, people: 'Анна Крылова' } },
  },
  {
    said: 'Хозяйке Рекса дозвонились, закрывай',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      { entity_type: 'задача', entity_id: 'Позвонить хозяйке Рекса', proposed_status: 'completed' },
    ]),
    rows: { 'Позвонить хозяйке Рекса': { status: 'done' } },
  },
  {
    said: 'Сняла с карты 10 тысяч и положила в кассу',
    answers: call(
      [MOVE, { event_type: 'issued', quantity_change: 10_000, asset_name: 'Карта клиники' }],
      [MOVE, { event_type: 'received', quantity_change: 10_000, asset_name: 'Касса' }],
    ),
    rows: {
      '+consumed Карта клиники': { amount: 10_000 },
      '+received Касса': { amount: 10_000 },
      'Карта клиники': { quantity: 130_000 },
      Касса: { quantity: 37_500 },
    },
  },
  {
    said: 'Поставщику кормов отдали 16000 с карты',
    answers: call([
      'PAY_DEBT',
      { quantity_change: '16 тыс', debt_name: 'поставщик кормов', cash_name: 'карта', note: '' },
    ]),
    rows: {
      '+consumed Карта клиники': { amount: 16_000 },
      '+consumed Долг поставщику кормов': { amount: 16_000 },
      'Карта клиники': { quantity: 124_000 },
      'Долг поставщику кормов': { quantity: 20_000 },
    },
  },
  {
    said: 'За приём взяла 2300 наличкой',
    answers: call([
      MOVE,
      { event_type: 'income', quantity_change: '2300 руб.', asset_name: 'Наличные', asset_kind: 'money' },
    ]),
    rows: { '+received Касса': { amount: 2300 }, Касса: { quantity: 29_800 } },
  },
  {
    said: 'Отмени выдачу бинтов Ире',
    answers: call(['DELETE_INVENTORY_EVENT_DRAFT', { id: 'Бинты' }]),
    rows: { Бинты: null },
  },
  {
    said: 'Бинтов Ира взяла не 5, а 8',
    answers: moved('Бинты', 'issued', 8, { target_location: 'Ирина Белова' }),
    rows: { Бинты: { amount: 8 } },
  },
  {
    said: 'Переноски теперь стоят в операционной',
    answers: moved('Переноска', 'transferred', 4, { target_location: 'Операционная' }),
    rows: { Переноска: { shelf: 'Операционная' } },
  },
  {
    said: 'УЗИ сломался, увезли в ремонт',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      { entity_type: 'item', entity_id: 'Аппарат УЗИ', proposed_status: 'repair' },
    ]),
    rows: { 'Аппарат УЗИ': { status: 'maintenance' } },
  },
  {
    said: 'К заказу вакцин подключи Дашу',
    answers: edited('Заказать вакцины', { assignee_name: 'Даша' }),
    rows: { 'Заказать вакцины': { people: 'Дарья Мухина, Олег Зайцев' } },
  },
  {
    said: 'К операции Барсика ещё позвать анестезиолога',
    answers: edited('Операция: кот Барсик', { checklist: ['Позвать анестезиолога'] }),
    rows: { 'Операция: кот Барсик': { steps: ['Взять анализы', 'Подготовить наркоз', 'Позвать анестезиолога'] } },
  },
  {
    said: 'Олег пусть каждый понедельник чистит аквариум',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Почистить аквариум', assignee_name: 'Олег', repeat_rule: 'каждый понедельник', due_date: '' },
    ]),
    rows: { '+task Почистить аквариум': { due: due(daysTo(MONDAY)), people: 'Олег Зайцев', repeat: 'weekly' } },
  },
  {
    said: 'Собачий корм кончается, пусть Олег завтра закажет 50 кило',
    answers: moved('Корм для собак', 'received', 50, { source_location: 'Олег' }),
    rows: { '+task Заказать собачий корм, 50 кило': { due: due(1), people: 'Олег Зайцев' } },
  },
  {
    said: 'Сколько у нас рабизина?',
    answers: call(['QUERY_WORKSPACE', { entity: 'stock', operation: 'sum', search: 'рабизина' }]),
    reads: /24/,
  },
  {
    said: 'Продали 3 кг кошачьего корма за 1350, деньги в кассе',
    answers: call([MOVE, { event_type: 'sold', quantity_change: 3, asset_name: 'кошачий корм', note: '1350 ₽' }]),
    reads: /Какая позиция: .*Корм для кошек/,
  },
  {
    said: 'Какие у меня задачи?',
    answers: call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee_name: 'пользователь' }]),
    reads: /ветнадзор/,
    readsNot: /клетки/,
  },
  {
    said: 'Задачу про клетки убери совсем',
    answers: call(['ARCHIVE_TASKS_BATCH', { ids: ['т41'], all: true }]),
    rows: { 'Помыть клетки': null },
  },
  {
    said: 'Отчёт в ветнадзор перенеси на среду',
    answers: call(['UPDATE_TASK_DRAFT', { id: 'т77', due_date: 'среда' }]),
    rows: { 'Сдать отчёт в ветнадзор': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Пересчитали пятикубовые шприцы, их 95',
    answers: moved('Шприцы 5 мл', 'received', 95),
    rows: { 'Шприцы 5 мл': { quantity: 95 } },
  },
  {
    said: ['Дала Олегу бинты и упаковку перчаток', 'три бинта'],
    answers: [
      call(
        [MOVE, { event_type: 'issued', asset_name: 'Бинты', target_location: 'Олег' }],
        [MOVE, { event_type: 'issued', quantity_change: 1, asset_name: 'Перчатки', target_location: 'Олег' }],
      ),
      call(
        [MOVE, { event_type: 'issued', asset_name: 'Бинты', target_location: 'Олег' }],
        [MOVE, { event_type: 'issued', quantity_change: 1, asset_name: 'Перчатки', target_location: 'Олег' }],
      ),
      call(
        [MOVE, { event_type: 'issued', quantity_change: 3, asset_name: 'Бинты', target_location: 'Олег' }],
        [MOVE, { event_type: 'issued', quantity_change: 1, asset_name: 'Перчатки', target_location: 'Олег' }],
      ),
    ],
    rows: {
      '+issued Бинты': { amount: 3 },
      Бинты: { quantity: 57 },
      '+issued Перчатки': { amount: 1 },
      Перчатки: { quantity: 13 },
    },
  },
  {
    said: 'Просыпали 2 кило собачьего корма',
    answers: say('Готово, списала 2 кг корма для собак.'),
    readsNot: /списала/,
  },
  {
    said: 'Из кассы 800 на такси',
    answers: say(
      `<tool_call>{'name': 'CREATE_INVENTORY_EVENT', 'arguments': {'event_type': 'expense', 'amount': 800, 'account': 'Касса', 'description': 'Такси'}}</tool_call>`,
    ),
    rows: { '+issued Касса': { amount: 800 }, Касса: { quantity: 26_700 } },
    readsNot: /tool_call/,
  },
  {
    said: 'Заведи корм для грызунов, 10 кило, на складе кормов',
    answers: call(['CREATE_ASSET', { item_name: 'Корм для грызунов', quantity: '10 кг', unit: '', shelf: 'р3' }]),
    rows: { '+item Корм для грызунов': { quantity: 10, unit: 'кг', shelf: 'Склад кормов' } },
  },
  {
    said: 'Вакцины закажем в пятницу',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Заказать вакцины', due_date: dayIn(daysTo(FRIDAY)), priority: '' }]),
    reads: /Задача «Заказать вакцины» уже есть/,
  },
  {
    said: 'Белова заболела, операцию передай Олегу',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      { title_match: 'Операция: кот Барсик', assignee_names: ['Олег Зайцев'], mode: 'add' },
    ]),
    rows: { 'Операция: кот Барсик': { people: 'Олег Зайцев', status: 'todo' } },
  },
  {
    said: 'Ещё 7 тысяч корма взяли в долг у поставщика',
    answers: call(['PAY_DEBT', { quantity_change: 7000, debt_name: 'Долг поставщику кормов', cash_name: 'Касса' }]),
    rows: { '+received Долг поставщику кормов': { amount: 7000 }, 'Долг поставщику кормов': { quantity: 43_000 } },
  },
  {
    said: 'Поверку УЗИ отдай Олегу, и срочно',
    answers: edited('Поверка аппарата УЗИ', {
      assignee_name: 'Олегу',
      priority: 'срочно',
      description: '',
      checklist: [],
      estimated_hours: 0,
    }),
    rows: { 'Поверка аппарата УЗИ': { people: 'Олег Зайцев', priority: 'high' } },
  },
];

/**
 * The two lists stay separate because they ask different things of the same workspace: requests
 * show that a good answer leads to the right rows, slips that a poor one still does or is turned
 * into a question or a refusal. When an expectation changes in one, look for the same sentence in
 * the other. They are not always equal: marking the equipment check as urgent ends as critical
 * where the answer says critical, but as high where the answer holds the Russian word for urgent.
 */
export const VET_CLINIC: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
