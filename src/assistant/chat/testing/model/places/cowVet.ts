/*
 * Sets up the workspace of a travelling cattle vet practice and the chat exchanges played against
 * it. The messages are chatty, mixing an order with gossip, reasons or a warning not to do
 * something, so the expectations pin down which part should have an effect. `REQUESTS` plays
 * answers that fit the words, while `SLIPS` plays mistaken or malformed ones and keeps the user's
 * meaning as the expected result. Both draw on the same seeded names and amounts, and both use
 * `payDebt` for paying off a debt from an account. Dates are worked out relative to the current
 * day, so the cases do not age.
 */
import { dayIn } from '../company.ts';
import { call, type Played, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * The lookalikes matter: two calf vaccinations differ only by place, and there are two vaccines,
 * two kinds of gloves, two accounts and two debts, so picking the wrong one shows up as a wrong
 * row. `Буханка` is a storage place and also part of a task title. The hoof task passes
 * `undefined` to hold the assignee position, because the options come third in the tuple. Listed
 * movements are already included in the amounts: after the 3 litres of creolin issued earlier
 * there are 12 left, and issuing 5 more is expected to leave 7, not 4.
 */
const SPACE: Space = {
  staff: ['Глеб Тарасов', 'Зинаида Рябова', 'Марат Хасанов'],
  shelves: ['Аптека', 'Холодильник', 'Буханка'],
  goods: [
    ['Кальция борглюконат', 36, 'шт', 'Аптека', { min_quantity: 10 }],
    ['Глюкоза 40%', 24, 'шт', 'Аптека'],
    ['Окситоцин', 9, 'шт', 'Холодильник'],
    ['Вакцина от лептоспироза', 40, 'шт', 'Холодильник'],
    ['Вакцина от лишая', 55, 'шт', 'Холодильник'],
    ['Перчатки по плечо', 120, 'шт', 'Аптека', { min_quantity: 30 }],
    ['Перчатки короткие', 200, 'шт', 'Аптека'],
    ['Бинт широкий', 45, 'шт', 'Аптека'],
    ['Креолин', 12, 'л', 'Буханка'],
    ['Бирки ушные', 180, 'шт', 'Буханка'],
    ['Акушерский набор', 2, 'шт', 'Буханка', { category: 'tool' }],
  ],
  accounts: { Касса: 23_400, 'Счёт в банке': 186_000 },
  debts: { 'Долг аптечной базе': 42_000, 'Долг за солярку': 9500 },
  moves: [
    ['Касса', 'consumed', 2600, { note: 'Запаска для машины' }],
    ['Счёт в банке', 'consumed', 7800, { note: 'Анализы крови' }],
    ['Креолин', 'issued', 3, { source_location: 'Буханка', note: 'ферма Лосева' }],
  ],
  tasks: [
    ['Привить телят у Лосева', 'Глеб Тарасов', { dueIn: 2, steps: ['Взять журнал', 'Пересчитать телят'] }],
    ['Привить телят в Берёзовке', 'Зинаида Рябова', { dueIn: 5 }],
    ['Осмотреть Зорьку после отёла', 'Глеб Тарасов', { dueIn: 0 }],
    ['Взять кровь у стада в Берёзовке', 'Зинаида Рябова', { dueIn: 9, description: 'Пробирки в холодильнике' }],
    ['Заказать азот', 'Анна Крылова', { dueIn: 1 }],
    ['Поменять аккумулятор в Буханке', 'Марат Хасанов'],
    ['Сдать отчёт в райветстанцию', 'Анна Крылова', { priority: 'high', dueIn: 10 }],
    ['Обработать копыта у Громовых', undefined, { dueIn: 4 }],
  ],
  documents: {
    'Прайс на выезд': '<p>Осмотр коровы: 900 ₽.</p><p>Приём отёла: 3500 ₽.</p>',
    'Договор с Лосевым': '<p>1. Выезд раз в месяц.</p><p>2. Оплата 12 000 рублей.</p>',
  },
};

/**
 * Names are turned into ids by `ref` inside the callback, so the lookup happens when the answer is
 * played and not while the lists are being built. Debt comes first and the paying account second;
 * both are strings, so swapping them would still compile. The amount is passed as a positive
 * number even though both balances go down. One call is expected to leave two `consumed`
 * movements: paying 10 000 to the pharmacy supplier takes the bank account from 186 000 to 176 000
 * and the debt from 42 000 to 32 000.
 */
const payDebt = (debt: string, account: string, quantity_change: number): Played =>
  call(['PAY_DEBT', ({ ref }) => ({ quantity_change, debt_asset_id: ref(debt), cash_asset_id: ref(account) })]);

const REQUESTS: RequestCase[] = [
  {
    said: 'глеб забрал 4 кальция, у громовых корова после отёла легла',
    answers: moved('Кальция борглюконат', 'issued', 4, { target_location: 'Глеб Тарасов', note: 'Корова Громовых' }),
    rows: { '+issued Кальция борглюконат': { amount: 4 }, 'Кальция борглюконат': { quantity: 32 } },
  },
  {
    said: 'зорька молодец, встала и ест! осмотр закрывай',
    answers: edited('Осмотреть Зорьку после отёла', { status: 'done' }),
    rows: { 'Осмотреть Зорьку после отёла': { status: 'done' } },
  },
  {
    said: 'марат на больничном, так что аккумулятор пусть петя поменяет',
    answers: edited('Поменять аккумулятор в Буханке', { assignee_name: 'Пётр Соколов' }),
    rows: { 'Поменять аккумулятор в Буханке': { people: 'Пётр Соколов', status: 'todo' } },
  },
  {
    said: 'заплатили аптечной базе десять тысяч со счёта, а то грозились не отгружать',
    answers: payDebt('Долг аптечной базе', 'Счёт в банке', 10_000),
    rows: {
      '+consumed Счёт в банке': { amount: 10_000 },
      '+consumed Долг аптечной базе': { amount: 10_000 },
      'Счёт в банке': { quantity: 176_000 },
      'Долг аптечной базе': { quantity: 32_000 },
    },
  },
  {
    said: 'напомни мне завтра в семь утра позвонить в Заречье, у них там дойка рано кончается',
    answers: create('Позвонить в Заречье', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T07:00` }),
    rows: { '+task Позвонить в Заречье': { people: 'Анна Крылова', due: `${dayIn(1)} 04:00` } },
  },
  {
    said: 'перчаток по плечо сколько у нас? а то в прошлый раз чуть голой рукой не полезли)',
    answers: say('Перчаток по плечо 120 штук, голой рукой не придётся.'),
    reads: /120/,
  },
  {
    said: ['привезли вакцину от лептоспироза, 25 флаконов', 'обсчиталась, 20 их'],
    answers: [
      moved('Вакцина от лептоспироза', 'received', 25, { target_location: 'Холодильник' }),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Приход Вакцина от лептоспироза'), quantity_change: 20 }),
      ]),
    ],
    rows: { '+received Вакцина от лептоспироза': { amount: 20 }, 'Вакцина от лептоспироза': { quantity: 60 } },
  },
  {
    said: 'громовы заплатили за копыта вперёд, 4500 в кассу. саму работу ещё не делали, не закрывай',
    answers: paid('Касса', 'received', 4500, 'Громовы, копыта, предоплата'),
    rows: { '+received Касса': { amount: 4500 }, Касса: { quantity: 27_900 } },
  },
  {
    said: 'в прайс допиши строчку: обрезка копыт 600 р',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс на выезд', {
        content: '<p>Осмотр коровы: 900 ₽.</p><p>Приём отёла: 3500 ₽.</p><p>Обрезка копыт: 600 ₽.</p>',
      }),
    ]),
    rows: {
      'Прайс на выезд': {
        text: '<p>Осмотр коровы: 900 ₽.</p><p>Приём отёла: 3500 ₽.</p><p>Обрезка копыт: 600 ₽.</p>',
      },
    },
  },
  {
    said: 'к телятам лосева добавь марата, там бычки здоровые, глеб один не удержит',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Привить телят у Лосева', { assignee_names: 'Марат Хасанов', mode: 'add' }),
    ]),
    rows: { 'Привить телят у Лосева': { people: 'Глеб Тарасов, Марат Хасанов' } },
  },
  {
    said: 'кровь в берёзовке давай послезавтра возьмём, лаборатория обещала без очереди принять',
    answers: edited('Взять кровь у стада в Берёзовке', { due_date: dayIn(2) }),
    rows: { 'Взять кровь у стада в Берёзовке': { due: due(2) } },
  },
  {
    said: 'бирок 50 штук ушло на лосевских телят, и ещё две сломали, эти спиши',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бирки ушные', 'issued', 50, { target_location: 'Ферма Лосева' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бирки ушные', 'written_off', 2, { note: 'Сломали' })],
    ),
    rows: {
      '+issued Бирки ушные': { amount: 50 },
      '+written_off Бирки ушные': { amount: 2 },
      'Бирки ушные': { quantity: 128 },
    },
  },
];

/**
 * Expected rows follow the message even when the played answer contradicts it: returned gloves are
 * played as issued but must be received, 120 + 6 = 126, and 24 tags must leave 156 although 12 is
 * played. For glucose, 36 is the new total, so the movement is 12, from 24 to 36. The lookarounds
 * in the oxytocin pattern accept a lone 9 but not the digit inside 19 or 90. In the two-turn case
 * the bandages are played twice, yet only 5 may go, leaving 40. The checklist case keeps its old
 * title as the key, so the played rename must not stick.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'берёзовских телят привили, закрывай',
    answers: edited('Привить телят у Лосева', { status: 'done' }),
    rows: { 'Привить телят в Берёзовке': { status: 'done' } },
  },
  {
    said: 'а окситоцин у нас ещё есть или глеб всё забрал?',
    answers: [
      moved('Окситоцин', 'issued', 9, { target_location: 'Глеб Тарасов' }),
      say('Есть, 9 штук в холодильнике.'),
    ],
    reads: /(?<!\d)9(?!\d)/,
  },
  {
    said: 'глюкозы пришло 12, теперь их 36',
    answers: [moved('Глюкоза 40%', 'received', 36), moved('Глюкоза 40%', 'received', 12)],
    rows: { '+received Глюкоза 40%': { amount: 12 }, 'Глюкоза 40%': { quantity: 36 } },
  },
  {
    said: 'зина вернула 6 перчаток по плечо, не пригодились',
    answers: moved('Перчатки по плечо', 'issued', 6, { target_location: 'Зинаида Рябова', note: 'Не пригодились' }),
    rows: { '+received Перчатки по плечо': { amount: 6 }, 'Перчатки по плечо': { quantity: 126 } },
  },
  {
    said: 'на 12 коров у лосева ушло 24 бирки',
    answers: moved('Бирки ушные', 'issued', 12, { target_location: 'Лосев' }),
    rows: { '+issued Бирки ушные': { amount: 24 }, 'Бирки ушные': { quantity: 156 } },
  },
  {
    said: 'ну и дорога к лосеву, думала в кювете заночуем',
    answers: [
      create('Проверить дорогу к Лосеву', { description: 'Плохая дорога, можно попасть в кювет' }),
      say('Хорошо, что доехали!'),
    ],
  },
  {
    said: 'креолина литров пять марат отвёз громовым',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issue', quantity_change: '5 л', asset_name: 'креолина', target_location: 'Громовы', note: '' },
    ]),
    rows: { '+issued Креолин': { amount: 5 }, Креолин: { quantity: 7 } },
  },
  {
    said: 'глебу выдала 2 бинта и 10 коротких перчаток',
    answers: [
      moved('Бинт широкий', 'issued', 2, { target_location: 'Глеб Тарасов' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бинт широкий', 'issued', 2, { target_location: 'Глеб Тарасов' })],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Перчатки короткие', 'issued', 10, { target_location: 'Глеб Тарасов' }),
        ],
      ),
    ],
    rows: {
      '+issued Бинт широкий': { amount: 2 },
      '+issued Перчатки короткие': { amount: 10 },
      'Бинт широкий': { quantity: 43 },
      'Перчатки короткие': { quantity: 190 },
    },
  },
  {
    said: 'долг за солярку закрыли, все 9500 из кассы',
    answers: payDebt('Долг за солярку', 'Счёт в банке', 9500),
    rows: {
      '+consumed Касса': { amount: 9500 },
      '+consumed Долг за солярку': { amount: 9500 },
      Касса: { quantity: 13_900 },
      'Долг за солярку': { quantity: 0 },
    },
  },
  {
    said: 'отчёт в райветстанцию сдвинь на пятницу, в четверг у них санитарный день',
    answers: [
      edited('Сдать отчёт в райветстанцию', { due_date: dayIn(daysTo(THURSDAY)) }),
      edited('Сдать отчёт в райветстанцию', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Сдать отчёт в райветстанцию': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'в договор с лосевым допиши третьим пунктом: ночной вызов вдвое дороже',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Договор с Лосевым', { content: '<p>3. Ночной вызов вдвое дороже.</p>', subtitle: '', format: '' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Договор с Лосевым', {
          content: '<p>1. Выезд раз в месяц.</p><p>2. Оплата 12 000 рублей.</p><p>3. Ночной вызов вдвое дороже.</p>',
        }),
      ]),
    ],
    rows: {
      'Договор с Лосевым': {
        text: '<p>1. Выезд раз в месяц.</p><p>2. Оплата 12 000 рублей.</p><p>3. Ночной вызов вдвое дороже.</p>',
      },
    },
  },
  {
    said: 'пусть зина обзвонит дачников с козами',
    answers: create('Обзвонить дачников с козами', { assignee_name: 'Анна Крылова' }),
    rows: { '+task Обзвонить дачников с козами': { people: 'Зинаида Рябова' } },
  },
  {
    said: 'задачу про азот не удаляй, баллон опять почти пустой',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Заказать азот')], all: false })]),
  },
  {
    said: 'громовы заплатили за отёл 3500 наличкой',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'received',
        quantity_change: '3500 ₽',
        asset_name: 'касса',
        asset_kind: 'cash',
        source_location: 'Громовы',
        target_location: 'Касса',
        note: '[Контрагент: Громовы] Приём отёла',
      },
    ]),
    rows: { '+received Касса': { amount: 3500 }, Касса: { quantity: 26_900 } },
  },
  {
    said: 'вакцины от лишая ещё 15 привезли',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Вакцина от лишая', quantity: 15, unit: 'шт', section_name: 'Холодильник', category: 'material' },
      ]),
      moved('Вакцина от лишая', 'received', 15),
    ],
    rows: { '+received Вакцина от лишая': { amount: 15 }, 'Вакцина от лишая': { quantity: 70 } },
  },
  {
    said: 'к копытам громовых добавь пункт взять станок',
    answers: edited('Обработать копыта у Громовых', {
      title: 'Обработать копыта у Громовых, взять станок',
      priority: 'high',
      checklist: [{ text: 'Взять станок' }],
    }),
    rows: { 'Обработать копыта у Громовых': { steps: ['Взять станок'] } },
  },
  {
    ...talk(
      ['зина забрала 5 бинтов', moved('Бинт широкий', 'issued', 5, { target_location: 'Зинаида Рябова' })],
      [
        'и марат 2 литра креолина',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бинт широкий', 'issued', 5, { target_location: 'Марат Хасанов' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Креолин', 'issued', 2, { target_location: 'Марат Хасанов' })],
        ),
      ],
    ),
    rows: {
      '+issued Бинт широкий': { amount: 5 },
      '+issued Креолин': { amount: 2 },
      'Бинт широкий': { quantity: 40 },
      Креолин: { quantity: 10 },
    },
  },
  {
    said: 'глебу на завтра: выписать справки на молоко',
    answers: written(
      () =>
        '<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Выписать справки на молоко", "assignee_name": "Глебу", "due_date": "завтра", "priority": ""}}\n</tool_call>',
    ),
    rows: { '+task Выписать справки на молоко': { people: 'Глеб Тарасов', due: due(1) } },
    readsNot: /tool_call/,
  },
  {
    said: 'напомни мне завтра в полшестого вечера забрать вакцину с вокзала',
    answers: [
      create('Забрать вакцину с вокзала', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T18:30` }),
      create('Забрать вакцину с вокзала', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T17:30` }),
    ],
    rows: { '+task Забрать вакцину с вокзала': { people: 'Анна Крылова', due: `${dayIn(1)} 14:30` } },
  },
  {
    said: 'осмотр зорьки отдай зине, у глеба завал',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ ...EMPTY_TASK, id: ref('Осмотреть Зорьку после отёла'), assignee_name: 'Зина' }),
    ]),
    rows: { 'Осмотреть Зорьку после отёла': { people: 'Зинаида Рябова', status: 'todo' } },
  },
];

/**
 * Cases are computed from the seed independently, so the cash box has three different endings: 23
 * 400 + 4500 = 27 900, 23 400 - 9500 = 13 900 and 23 400 + 3500 = 26 900. Editing that one balance
 * means correcting all three, and creolin, ear tags and bandages are likewise used by more than
 * one case. The remark about the road and the request not to delete the nitrogen task carry
 * neither `rows` nor a reply pattern, so those entries state no expected change of their own.
 * Paying a debt in full leaves its record with quantity 0 instead of removing it.
 */
export const COW_VET: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
