/*
 * Supplies a dance school as data for exercising the chat assistant with a played model: the
 * starting stock, money, tasks and documents, and messages paired with scripted answers and the
 * state or reply expected afterwards. Usual answers and looser ones sit in two tables that share
 * the same starting space. Expected figures are written out by hand from that space, so a changed
 * starting number has to be carried into each case that uses it. Dates are counted from the
 * current day, which lets the cases hold whenever they are run.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, MONDAY, type RequestCase, SATURDAY, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { edited, item, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Goods read as name, quantity, unit, shelf and then options, with the shelf spelled as in
 * shelves. Account figures already include the listed moves: Абонементы counts from 84_000, as the
 * case expecting 93_000 after a payment of 9000 shows, so the 14_000 receipt is not added again.
 * dueIn counts days from today. The last task's assignee is absent from staff, so staff is not the
 * whole set of names a task can use.
 */
const SPACE: Space = {
  staff: ['Евгения Рыбак', 'Марат Юсупов'],
  shelves: ['Костюмерная', 'Склад', 'Буфет'],
  goods: [
    ['Платья бальные', 18, 'шт', 'Костюмерная'],
    ['Туфли', 40, 'шт', 'Костюмерная', { min_quantity: 10 }],
    ['Вода', 96, 'шт', 'Буфет'],
    ['Коврики', 25, 'шт', 'Склад'],
    ['Колонка', 2, 'шт', 'Склад', { category: 'tool' }],
    ['Канифоль', 9, 'шт', 'Склад'],
  ],
  accounts: { Абонементы: 84_000, 'Касса буфета': 11_000 },
  debts: { 'Долг за зал': 60_000 },
  moves: [['Абонементы', 'received', 14_000, { note: 'Группа А' }]],
  tasks: [
    ['Подготовить отчётный концерт', 'Евгения Рыбак', { priority: 'critical', dueIn: 20 }],
    ['Напечатать афиши', 'Марат Юсупов', { dueIn: 9 }],
    ['Заменить зеркало'],
    ['Собрать оплату', 'Анна Крылова', { dueIn: 1 }],
  ],
  documents: { Расписание: '<p>Понедельник 18:00, группа А</p>' },
};

/**
 * Declared above both tables because their call(...) arguments are evaluated while the module
 * loads, and a const read before its declaration has run throws. The action name says nothing
 * about direction: event_type does that, and one message may need the action twice, as the water
 * sale does for stock and for cash.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * Nothing carries over between cases: 18 dresses become 12 when six go out, and the next case
 * expects 24 when six come in, not 18. A key with a plus names a record the answer adds, such as a
 * movement; a bare key gives the state of an existing record. The water sale needs both movements,
 * 96 - 12 = 84 bottles and 11_000 + 720 = 11_720 in cash. There movement(...) returns a function,
 * so it is called with seen before the spread; spreading the function itself would copy no
 * arguments.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Женя выдала группе 6 платьев',
    answers: call([MOVE, movement('Платья бальные', 'issued', 6, { target_location: 'Группа' })]),
    rows: { '+issued Платья бальные': { amount: 6 }, 'Платья бальные': { quantity: 12 } },
  },
  {
    said: 'Платья вернули все шесть',
    answers: call([MOVE, movement('Платья бальные', 'received', 6)]),
    rows: { '+received Платья бальные': { amount: 6 }, 'Платья бальные': { quantity: 24 } },
  },
  {
    said: 'В буфете продали 12 бутылок воды на 720 рублей',
    answers: call(
      [MOVE, movement('Вода', 'issued', 12)],
      [MOVE, (seen) => ({ ...movement('Касса буфета', 'received', 720, { note: 'Вода' })(seen), asset_kind: 'cash' })],
    ),
    rows: {
      '+issued Вода': { amount: 12 },
      '+received Касса буфета': { amount: 720 },
      Вода: { quantity: 84 },
      'Касса буфета': { quantity: 11_720 },
    },
  },
  {
    said: 'Зеркало пусть заменит Марат, до субботы',
    answers: edited('Заменить зеркало', { assignee_name: 'Марат Юсупов', due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'Заменить зеркало': { people: 'Марат Юсупов', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'Продали два абонемента, 9000',
    answers: paid('Абонементы', 'received', 9000, 'Два абонемента'),
    rows: { '+received Абонементы': { amount: 9000 }, Абонементы: { quantity: 93_000 } },
  },
  {
    said: 'Одна колонка хрипит, отдали в ремонт',
    answers: call([MOVE, movement('Колонка', 'issued', 1, { target_location: 'Ремонт' })]),
    rows: { '+issued Колонка': { amount: 1 }, Колонка: { quantity: 1 } },
  },
  {
    said: 'Афиши готовы и висят',
    answers: edited('Напечатать афиши', { status: 'done' }),
    rows: { 'Напечатать афиши': { status: 'done' } },
  },
  {
    said: 'Коврики переехали в костюмерную',
    answers: call(['UPDATE_ASSET_DRAFT', item('Коврики', { section_name: 'Костюмерная' })]),
    rows: { Коврики: { shelf: 'Костюмерная' } },
  },
];

/**
 * Rows state what the message meant, even where the arguments say it loosely: '30к' has to count
 * as 30_000, taking Абонементы from 84_000 to 54_000 and the debt from 60_000 to 30_000. Setting
 * Коврики to 22 has to leave a written_off movement of 25 - 22 = 3, while the Канифоль audit
 * expects 2 and no movement row. The concert was due in 20 days, so a week later is 27. Opening at
 * 09:00 is expected as 06:00, matching the +03:00 offset in the concert case. EMPTY_TASK and
 * EMPTY_ITEM are spread first so that values written after them win.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Концерт готовит ещё и Марат',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Подготовить отчётный концерт', { assignees: ['Марат'], mode: 'append' }),
    ]),
    rows: { 'Подготовить отчётный концерт': { people: 'Евгения Рыбак, Марат Юсупов' } },
  },
  {
    said: 'Купили 24 бутылки воды',
    answers: call([MOVE, ({ ref }) => ({ event_type: 'purchased', quantity: 24, item: ref('Вода') })]),
    rows: { '+received Вода': { amount: 24 }, Вода: { quantity: 120 } },
  },
  {
    said: 'Афиши нужны ко вторнику',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Напечатать афиши'), due_date: 'next Tuesday' })]),
    rows: { 'Напечатать афиши': { due: due(daysTo(TUESDAY)) } },
  },
  {
    said: 'Внесла за зал 30 тысяч из абонементов',
    answers: call([
      'TRANSFER_MONEY',
      { from_account: 'Абонементы', to_account: 'Долг за зал', quantity_change: '30к' },
    ]),
    rows: {
      '+consumed Абонементы': { amount: 30_000 },
      '+consumed Долг за зал': { amount: 30_000 },
      Абонементы: { quantity: 54_000 },
      'Долг за зал': { quantity: 30_000 },
    },
  },
  {
    said: 'Замену зеркала отложим',
    answers: call(['CREATE_TASK_DRAFT', { ...EMPTY_TASK, title: 'Отложить замену зеркала' }]),
    rows: { 'Заменить зеркало': { status: 'blocked' } },
  },
  {
    said: 'Три коврика порвались, выбросили',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Коврики'), quantity: 22 })]),
    rows: { '+written_off Коврики': { amount: 3 }, Коврики: { quantity: 22 } },
  },
  {
    said: 'Сбор оплаты закончен',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ task: { id: ref('Собрать оплату') }, status: { value: 'done' } }),
    ]),
    rows: { 'Собрать оплату': { status: 'done' } },
  },
  {
    said: 'Марату на понедельник в 9 утра открыть зал',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Открыть зал', assignee_name: 'Марат', due_date: dayIn(daysTo(MONDAY)), due_time: '09:00' },
    ]),
    rows: { '+task Открыть зал': { people: 'Марат Юсупов', due: `${dayIn(daysTo(MONDAY))} 06:00` } },
  },
  {
    said: 'Сколько стоит аренда, сколько мы должны за зал?',
    answers: call(['QUERY_WORKSPACE', { entity: 'debts', operation: 'sum' }]),
    reads: /60[\s,]?000/,
  },
  {
    said: 'Привезли 10 пар туфель',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'туфли', quantity: '10 пар', category: 'Обувь', section_name: 'Костюмерная' },
    ]),
    rows: { '+received Туфли': { amount: 10 }, Туфли: { quantity: 50 } },
  },
  {
    said: 'Запомни: Марат не работает по средам',
    answers: call(['REMEMBER_FACT', { fact: 'Марат не работает по средам' }]),
    rows: { '+fact Марат не работает по средам': {} },
  },
  {
    said: 'Убери у афиш исполнителя',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Напечатать афиши'), clear: ['assignee'] })]),
    rows: { 'Напечатать афиши': { people: null } },
  },
  {
    said: 'Поставь всем по задаче: Жене — костюмы, Марату — свет',
    answers: written(
      () =>
        'CREATE_TASK_DRAFT(title="Костюмы", assignee_name="Женя")\nCREATE_TASK_DRAFT(title="Свет", assignee_name="Марат")',
    ),
    rows: { '+task Костюмы': { people: 'Евгения Рыбак' }, '+task Свет': { people: 'Марат Юсупов' } },
  },
  {
    said: 'Канифоль кончается, осталось две',
    answers: call([MOVE, ({ ref }) => ({ event_type: 'audit', quantity_change: 2, asset_id: ref('Канифоль') })]),
    // Counted, not moved.
    rows: { Канифоль: { quantity: 2 } },
  },
  {
    said: 'Перекинь 4 тысячи из буфета в абонементы',
    answers: call([
      MOVE,
      ({ ref }) => ({
        event_type: 'received',
        quantity_change: 4000,
        asset_id: ref('Абонементы'),
        source_location: 'Касса буфета',
      }),
    ]),
    rows: {
      '+consumed Касса буфета': { amount: 4000 },
      '+received Абонементы': { amount: 4000 },
      'Касса буфета': { quantity: 7000 },
      Абонементы: { quantity: 88_000 },
    },
  },
  {
    said: 'Концерт переносим на неделю позже',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ id: ref('Подготовить отчётный концерт'), due_date: `${dayIn(27)}T00:00:00+03:00` }),
    ]),
    rows: { 'Подготовить отчётный концерт': { due: due(27) } },
  },
  {
    said: 'Ты уже записала туфли?',
    answers: say('Туфель сейчас 40, новых приходов сегодня нет.'),
    reads: /новых приходов сегодня нет/,
  },
  {
    said: 'Заведи в буфете печенье, 30 пачек',
    answers: call(['CREATE_ASSET_DRAFT', { item: { name: 'Печенье', quantity: 30, unit: 'пачек', section: 'Буфет' } }]),
    rows: { '+item Печенье': { quantity: 30, shelf: 'Буфет' } },
  },
  {
    said: 'Зеркало — это важно, подними',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Заменить зеркало'), priority: 3 })]),
    rows: { 'Заменить зеркало': { priority: 'high' } },
  },
  {
    said: 'Под концертом напиши, что зал забронирован',
    answers: call(['ADD_TASK_COMMENT', { title: 'Подготовить отчётный концерт', content: 'Зал забронирован' }]),
    rows: { '+comment Подготовить отчётный концерт': { text: 'Зал забронирован' } },
  },
];

/**
 * Both tables leave the module together with the space their sums were worked out from, and none
 * of the three is exported by itself. A case whose answer needs interpreting before it gives the
 * expected rows belongs in slips, one that can be taken as written in requests.
 */
export const DANCE_SCHOOL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
