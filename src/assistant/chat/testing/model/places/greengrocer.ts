/*
 * Models a greengrocer's shop and scripts the owner's chats about deliveries, sales, spoilage,
 * cash and staff. Goods, accounts, tasks and documents form the starting state; the case lists
 * replay assistant replies over it and check the rows left behind or the words of the final
 * answer. Short nicknames, near-identical product names and multi-turn clarifications make the
 * replies depend on choosing the right row. Every expected total is worked out from the opening
 * figures, so cases stay independent of one another, and dates move with the current day.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Two potatoes and two tomatoes share their first word, so a bare 'Картошка' or 'помидоров' does
 * not settle which row is meant; keep both pairs when editing the stock. Balances already include
 * the listed moves: bananas stand at 35 after 3 kg were written off, and writing off 4 more
 * expects 31. That same move is the whole answer to the weekly write-off question, so changing its
 * amount changes the expected wording. Dill is counted in bunches, not kilograms, which matters to
 * the case whose reply names another unit. The trip to the depot is due tomorrow, and one answer
 * relies on that.
 */
const SPACE: Space = {
  staff: ['Гульнара Ахметова', 'Степан Лосев'],
  shelves: ['Прилавок', 'Подсобка', 'Холодильник'],
  goods: [
    ['Картошка молодая', 60, 'кг', 'Прилавок'],
    ['Картошка мытая', 85, 'кг', 'Подсобка'],
    ['Помидоры черри', 12, 'кг', 'Прилавок'],
    ['Помидоры бакинские', 30, 'кг', 'Прилавок', { min_quantity: 10 }],
    ['Огурцы', 22, 'кг', 'Прилавок'],
    ['Яблоки Гала', 40, 'кг', 'Подсобка'],
    ['Бананы', 35, 'кг', 'Прилавок'],
    ['Укроп', 25, 'пучок', 'Холодильник'],
    ['Арбузы', 14, 'шт', 'Подсобка'],
    ['Пакеты майка', 900, 'шт', 'Подсобка'],
    ['Весы', 2, 'шт', 'Прилавок', { category: 'tool' }],
  ],
  accounts: { Касса: 21_300, 'Карта Анны': 48_000 },
  debts: { 'Долг Рустаму': 26_000 },
  moves: [
    ['Бананы', 'written_off', 3, { source_location: 'Прилавок', note: 'почернели' }],
    ['Касса', 'issued', 2500, { note: 'Грузчикам' }],
  ],
  tasks: [
    ['Съездить на овощебазу', 'Степан Лосев', { dueIn: 1, steps: ['Взять ящики', 'Заправить газель'] }],
    ['Поверить весы', 'Анна Крылова', { priority: 'high', dueIn: 8 }],
    ['Перебрать картошку', 'Гульнара Ахметова', { dueIn: 0 }],
    ['Обновить ценники', 'Гульнара Ахметова', { dueIn: -1 }],
    ['Починить холодильник', undefined, { description: 'Течёт снизу' }],
  ],
  documents: {
    'Список поставщиков': '<p>Рустам, картошка.</p><p>Ферма Заря, зелень.</p>',
    'График смен': '<p>Гульнара: пн, вт, ср.</p>',
  },
};

/**
 * The banana question sums write-offs from seven days ago up to tomorrow and then answers through
 * heard, which holds a reply with the figure and a reply denying any write-offs. The reads pattern
 * accepts '3 кг' or ': 3', so only the first of those two satisfies it. Talk cases are judged on
 * their final state: bags go from 900 to 1400 although the number arrives only in the second turn,
 * and apples from 40 to 58 in the third. Paying 6000 of a debt lowers both sides, the till to 15
 * 300 and the debt to 20 000.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'бананы почернели, 4 кило выкинула',
    answers: moved('Бананы', 'written_off', 4, { note: 'почернели' }),
    rows: { '+written_off Бананы': { amount: 4 }, Бананы: { quantity: 31 } },
  },
  {
    said: 'Рустаму 6 тыс отдала из кассы',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({ quantity_change: 6000, debt_asset_id: ref('Долг Рустаму'), cash_asset_id: ref('Касса') }),
    ]),
    rows: {
      '+consumed Касса': { amount: 6000 },
      '+consumed Долг Рустаму': { amount: 6000 },
      Касса: { quantity: 15_300 },
      'Долг Рустаму': { quantity: 20_000 },
    },
  },
  {
    said: 'приехали бакинские 25 кг и огурцы 15',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Помидоры бакинские', 'received', 25)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Огурцы', 'received', 15)],
    ),
    rows: {
      '+received Помидоры бакинские': { amount: 25 },
      'Помидоры бакинские': { quantity: 55 },
      '+received Огурцы': { amount: 15 },
      Огурцы: { quantity: 37 },
    },
  },
  {
    said: 'запомни, Рустам возит по вторникам',
    answers: call(['REMEMBER_FACT', { title: 'Рустам возит по вторникам' }]),
    rows: { '+fact Рустам возит по вторникам': {} },
  },
  {
    said: 'холодильник пусть Стёпа завтра починит',
    answers: edited('Починить холодильник', { assignee_name: 'Степан Лосев', due_date: dayIn(1) }),
    rows: { 'Починить холодильник': { people: 'Степан Лосев', due: due(1) } },
  },
  {
    said: 'Сколько бананов списали за неделю?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        ({ ref }) => ({
          entity: 'inventory_events',
          operation: 'sum',
          event_type: 'written_off',
          asset_id: ref('Бананы'),
          from: dayIn(-7),
          to: dayIn(1),
        }),
      ]),
      heard(/3/, 'Списали 3 кг бананов.', say('Бананы не списывали.')),
    ],
    reads: /3 кг|: 3/,
  },
  {
    ...talk(
      ['Гуля ценники обновила?', say('Пока нет: задача открыта и просрочена.')],
      ['она говорит сделала, закрой', edited('Обновить ценники', { status: 'done' })],
    ),
    rows: { 'Обновить ценники': { status: 'done' } },
  },
  {
    ...talk(
      ['Пакеты привезли', say('Сколько пакетов?')],
      ['500', moved('Пакеты майка', 'received', 500)],
      ['и яблок 18 кило', moved('Яблоки Гала', 'received', 18)],
    ),
    rows: {
      '+received Пакеты майка': { amount: 500 },
      'Пакеты майка': { quantity: 1400 },
      '+received Яблоки Гала': { amount: 18 },
      'Яблоки Гала': { quantity: 58 },
    },
  },
];

/**
 * Expected rows follow the user's words even where a reply says otherwise. The canteen's 10 kg of
 * bananas are sent as received but expected as issued, 35 - 10 = 25. A recount of 20 900 is sent
 * as a receipt, yet the till must read 20 900, not 21 300 + 20 900. New pears are both created
 * with 20 and received with 20, and the stock must still be 20. The melon call opens a tool tag
 * and never closes it. In the last chat the tomato type is asked for only after a refusal, and the
 * write-off belongs to the Baku ones, 30 - 5 = 25.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'мешок мытой картошки продали, 30 кг',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'issued', quantity_change: 30, asset_name: 'Картошка' }]),
      moved('Картошка мытая', 'issued', 30),
    ],
    rows: { '+issued Картошка мытая': { amount: 30 }, 'Картошка мытая': { quantity: 55 } },
  },
  {
    said: 'картошки наторговали на 3400, положила в кассу',
    answers: [moved('Картошка молодая', 'issued', 3400), paid('Касса', 'received', 3400, 'Продажа картошки')],
    rows: { '+received Касса': { amount: 3400 }, Касса: { quantity: 24_700 } },
  },
  {
    said: 'Арбуз один разбили',
    answers: written(
      ({ ref }) =>
        `Записываю.\n<tool_call>\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "written_off", "quantity_change": 1, "asset_id": "${ref('Арбузы')}"}}`,
    ),
    rows: { '+written_off Арбузы': { amount: 1 }, Арбузы: { quantity: 13 } },
  },
  {
    said: 'на базу Степа не завтра поедет а в среду',
    answers: [
      create('Поехать на базу', { assignee_name: 'Степан Лосев', due_date: dayIn(daysTo(WEDNESDAY)) }),
      edited('Съездить на овощебазу', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    ],
    rows: { 'Съездить на овощебазу': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'картошку перебрали',
    answers: [
      call(['ADD_TASK_COMMENT', task('Перебрать картошку', { content: 'Картошку перебрали' })]),
      edited('Перебрать картошку', { status: 'done' }),
    ],
    rows: { 'Перебрать картошку': { status: 'done' } },
  },
  {
    said: 'укроп с фермы привезли, 30 пучков',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'received',
        quantity_change: '30 пучков',
        asset_id: 'Укроп',
        source_location: 'ферма',
        target_location: '',
        note: '',
        unit: 'кг',
      },
    ]),
    rows: { '+received Укроп': { amount: 30 }, Укроп: { quantity: 55 } },
  },
  {
    said: 'Гуле оставь доступ только к складу',
    answers: [
      call(['UPDATE_TEAM_ACCESS', { member_name: 'Гуля', visible_tabs: 'склад', mode: 'replace' }]),
      call(['UPDATE_TEAM_ACCESS', { member_name: 'Гульнара Ахметова', visible_tabs: ['resources'], mode: 'replace' }]),
    ],
    rows: { 'Гульнара Ахметова': { sees: ['resources'] } },
  },
  {
    said: 'сколько мы еще рустаму должны',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'debt', search: 'Рустам' }]),
      heard(/26\s?000/, 'Рустаму должны 26 000 рублей.', say('Рустаму вы ничего не должны.')),
    ],
    reads: /26\s?000/,
    readsNot: /ничего не должны/,
  },
  {
    said: 'Молодой картошки 10 кг унесли в подсобку',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'transferred',
        quantity_change: 10,
        asset_id: ref('Картошка молодая'),
        target_location: ref('Подсобка'),
      }),
    ]),
    rows: { '+transferred Картошка молодая': { amount: 10, to: 'Подсобка' } },
  },
  {
    said: 'черри 2 кг подгнили, списываем',
    answers: [
      call(['WRITE_OFF_ASSET', { name: 'Помидоры черри', quantity: 2, reason: 'подгнили' }]),
      moved('Помидоры черри', 'written_off', 2, { note: 'подгнили' }),
    ],
    rows: { '+written_off Помидоры черри': { amount: 2 }, 'Помидоры черри': { quantity: 10 } },
  },
  {
    said: 'Груши появились, 20 кило, в подсобке',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Груши', quantity: 20, unit: 'кг', section_name: 'Подсобка' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 20, asset_name: 'Груши' }],
      ),
      call(['CREATE_ASSET_DRAFT', { name: 'Груши', quantity: 20, unit: 'кг', section_name: 'Подсобка' }]),
    ],
    rows: { '+item Груши': { quantity: 20, shelf: 'Подсобка' }, '+received Груши': { amount: 20 } },
  },
  {
    said: 'огурцов 5 кг привезли, а бананов 10 забрала столовая',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Огурцы', 'received', 5)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бананы', 'received', 10)],
    ),
    rows: {
      '+received Огурцы': { amount: 5 },
      Огурцы: { quantity: 27 },
      '+issued Бананы': { amount: 10 },
      Бананы: { quantity: 25 },
    },
  },
  {
    said: 'допиши в график смен: Степан чт и пт',
    answers: [
      create('График смен: Степан чт и пт', { assignee_name: 'Степан Лосев' }),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('График смен', { content: '<p>Гульнара: пн, вт, ср.</p><p>Степан: чт, пт.</p>' }),
      ]),
    ],
    rows: { 'График смен': { text: '<p>Гульнара: пн, вт, ср.</p><p>Степан: чт, пт.</p>' } },
  },
  {
    said: 'грузчикам еще 1500 из кассы дала',
    answers: [
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Выдача Касса'), quantity_change: 1500, note: 'Грузчикам' }),
      ]),
      paid('Касса', 'issued', 1500, 'Грузчикам'),
    ],
    rows: { '+issued Касса': { amount: 1500 }, Касса: { quantity: 19_800 } },
  },
  {
    said: 'Яблоки Гала переименуй в Яблоки сербские',
    answers: call([
      'UPDATE_ASSETS_BATCH',
      ({ ref }) => ({
        items: [{ id: ref('Яблоки Гала'), name: 'Яблоки сербские', quantity: 0, unit: '', category: '' }],
        move_zero_stock: false,
        section_name: '',
      }),
    ]),
    rows: { 'Яблоки Гала': { name: 'Яблоки сербские' } },
  },
  {
    said: 'весы поверили, справку дали',
    answers: [
      edited('Поверить весы', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Поверить весы', { content: 'Справку дали' })],
        ['UPDATE_TASK_DRAFT', task('Поверить весы', { status: 'done' })],
      ),
    ],
    rows: { 'Поверить весы': { status: 'done' }, '+comment Поверить весы': {} },
  },
  {
    said: 'чем завтра Степан занят?',
    answers: say('Завтра Степан едет на овощебазу.'),
    reads: /едет на овощебазу/,
  },
  {
    said: 'Пересчитала кассу, там 20900',
    answers: paid('Касса', 'received', 20_900, 'Пересчёт'),
    rows: { Касса: { quantity: 20_900 } },
  },
  {
    said: 'удали все задачи Гули',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { all: true }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Перебрать картошку'), ref('Обновить ценники')] })]),
    ],
    rows: { 'Перебрать картошку': null, 'Обновить ценники': null },
  },
  {
    ...talk(
      [
        'Спиши 5 кг помидоров',
        (seen) => (seen.isRefused ? say('Каких помидоров?') : moved('Помидоры черри', 'written_off', 5))(seen),
      ],
      ['бакинских', moved('Помидоры бакинские', 'written_off', 5)],
    ),
    rows: { '+written_off Помидоры бакинские': { amount: 5 }, 'Помидоры бакинские': { quantity: 25 } },
  },
];

/**
 * To add a case, take names from SPACE exactly as written there, since ref and the row keys look
 * them up by title, and work out totals from its opening figures. Put it among the requests when
 * the replies go straight to the goal, and among the slips when a reply has to be corrected,
 * reread or refused on the way. A row keeps its starting title as the key even after a rename: the
 * apples are still listed under 'Яблоки Гала', with the new name as the expected value.
 */
export const GREENGROCER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
