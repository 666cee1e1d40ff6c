/*
 * Sets up a T-shirt printing workshop and the chats played against it, from garments in several
 * sizes and colours to design tasks, a price list and two money accounts. Near-identical names are
 * what many cases turn on, because a reply can easily land on the neighbouring size, shelf or
 * task. Scripted answers are either fixed calls or functions of what the model has just seen,
 * which lets a conversation branch when a call is refused. Longer exchanges go through talk, which
 * pairs a user line with its answer and is spread into the case before the expected rows are
 * added.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several entries support particular cases. The grey L hoodie lies on two shelves, 8 and 3, which
 * the stock question adds up to 11. White paint is likewise split, 4 litres in the workshop and 9
 * on the rack. Two past payments mention advertising, 3400 and 1600, and the spending question
 * expects their sum, 5000, so another such payment would change that answer. The two design tasks
 * share an assignee and differ by client, which makes confusing them possible. A task may consist
 * of a title alone, leaving it without assignee or date; dueIn counts days from today, so 0 is due
 * today and -1 is overdue.
 */
const SPACE: Space = {
  staff: ['Кирилл Вишняков', 'Алина Шарипова', 'Лев Бондарь'],
  shelves: ['Стеллаж', 'Цех', 'Выдача'],
  goods: [
    ['Футболка белая S', 30, 'шт', 'Стеллаж'],
    ['Футболка белая M', 45, 'шт', 'Стеллаж', { min_quantity: 20 }],
    ['Футболка белая L', 38, 'шт', 'Стеллаж'],
    ['Футболка чёрная M', 25, 'шт', 'Стеллаж'],
    ['Футболка чёрная L', 40, 'шт', 'Стеллаж'],
    ['Худи серое M', 6, 'шт', 'Стеллаж'],
    ['Худи серое L', 8, 'шт', 'Стеллаж'],
    ['Худи серое L', 3, 'шт', 'Выдача'],
    ['Шоппер', 18, 'шт', 'Стеллаж'],
    ['Кружка белая', 24, 'шт', 'Стеллаж'],
    ['Краска белая', 4, 'л', 'Цех'],
    ['Краска белая', 9, 'л', 'Стеллаж'],
    ['Краска чёрная', 2, 'л', 'Цех'],
    ['Плёнка для переноса', 60, 'м', 'Цех', { description: 'Ширина 60 см, матовая' }],
    ['Пакеты с застёжкой', 300, 'шт', 'Выдача', { min_quantity: 100 }],
    ['Термопресс', 1, 'шт', 'Цех', { category: 'tool' }],
  ],
  accounts: { Касса: 14_500, 'Счёт ИП': 98_000 },
  debts: { 'Долг за футболки': 27_000 },
  moves: [
    ['Счёт ИП', 'issued', 3400, { note: 'Реклама у блогера' }],
    ['Счёт ИП', 'issued', 1600, { note: 'Реклама на остановке' }],
    ['Футболка белая M', 'issued', 5, { source_location: 'Стеллаж', note: 'заказ школы' }],
  ],
  tasks: [
    ['Футболки для школы', 'Кирилл Вишняков', { dueIn: 3, steps: ['Вывести плёнку', 'Напечатать'] }],
    ['Макет для кофейни', 'Алина Шарипова', { dueIn: 1, description: 'Чашка и надпись, два цвета' }],
    ['Макет для йога-студии', 'Алина Шарипова', { dueIn: 6 }],
    ['Заказать чёрные футболки'],
    ['Отправить худи студентам', 'Лев Бондарь', { dueIn: 0 }],
    ['Прочистить принтер', 'Кирилл Вишняков', { dueIn: -1, priority: 'high' }],
  ],
  documents: {
    Прайс: '<p>Футболка с печатью 1200 руб.</p><p>Худи с печатью 2800 руб.</p>',
    'Памятка по стирке': '<p>Стирать при 30 градусах.</p>',
  },
};

/**
 * Stock arithmetic starts from the opening amounts: 45 white M plus 50 gives 95, and an order for
 * 45 white L against 38 leaves 7 to find. Taking two hoodies from the pickup shelf expects 1,
 * which is that shelf's 3 minus 2; the rack's 8 stay out of the check even though the key carries
 * no shelf. In the two-part talks the rows describe the end of the conversation, not its middle.
 * The box-collecting task is first created for one colleague, then replace mode swaps the
 * assignee, so just the second one is expected while tomorrow's date stays.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'пришли футболки: 50 белых M и 20 чёрных L',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка белая M', 'received', 50)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка чёрная L', 'received', 20)],
    ),
    rows: {
      '+received Футболка белая M': { amount: 50 },
      'Футболка белая M': { quantity: 95 },
      '+received Футболка чёрная L': { amount: 20 },
      'Футболка чёрная L': { quantity: 60 },
    },
  },
  {
    said: 'Кирилл запорол 3 чёрные эмки, спиши',
    answers: moved('Футболка чёрная M', 'written_off', 3, { note: 'брак печати' }),
    rows: { '+written_off Футболка чёрная M': { amount: 3 }, 'Футболка чёрная M': { quantity: 22 } },
  },
  {
    said: 'Макет для кофейни нужен к четвергу',
    answers: edited('Макет для кофейни', { due_date: dayIn(daysTo(THURSDAY)) }),
    rows: { 'Макет для кофейни': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Алине до среды нарисовать эскиз для пожарных',
    answers: create('Нарисовать эскиз для пожарных', {
      assignee_name: 'Алина Шарипова',
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { '+task Нарисовать эскиз для пожарных': { people: 'Алина Шарипова', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Белых L хватит на заказ в 45 штук?',
    answers: say('Не хватит: белых L 38, нужно ещё 7.'),
    reads: /нужно ещё 7/,
  },
  {
    said: 'Школа заплатила 8400 на счёт ИП за футболки',
    answers: paid('Счёт ИП', 'received', 8400, '[Контрагент: Школа] за футболки'),
    rows: { '+received Счёт ИП': { amount: 8400 }, 'Счёт ИП': { quantity: 106_400 } },
  },
  {
    ...talk(
      ['Сколько серых худи L?', say('11: на стеллаже 8, на выдаче 3.')],
      [
        'Забрала два с выдачи',
        moved('Худи серое L', 'issued', 2, { source_location: 'Выдача', target_location: 'Анна Крылова' }, 'Выдача'),
      ],
    ),
    rows: { '+issued Худи серое L': { amount: 2 }, 'Худи серое L': { quantity: 1 } },
  },
  {
    ...talk(
      [
        'Поставь Льву на завтра забрать коробки',
        create('Забрать коробки', { assignee_name: 'Лев Бондарь', due_date: dayIn(1) }),
      ],
      [
        'нет, лучше пусть Кирилл',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Забрать коробки', { assignee_names: 'Кирилл Вишняков', mode: 'replace' }),
        ]),
      ],
    ),
    rows: { '+task Забрать коробки': { people: 'Кирилл Вишняков', due: due(1) } },
  },
];

/**
 * Expected rows follow the user's words, not the scripted call: the coffee-shop design must end as
 * done although the answer edits the yoga-studio one, and 30 "Шопперы" must raise the existing 18
 * to 48 without a new item. Where a branch depends on isRefused, the expression picks an answer
 * builder and then calls it with seen; without that last call the branch would return a function.
 * In the five-item order black L must drop once, from 40 to 35, even if the follow-up repeats it.
 * "Three in the afternoon" arrives as 03:00 and is expected as 12:00, which is 15:00 less three
 * hours.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'взял 10 белых элек под заказ пожарных',
    answers: [moved('Футболка белая L', 'issued', -10), moved('Футболка белая L', 'issued', 10)],
    rows: { '+issued Футболка белая L': { amount: 10 }, 'Футболка белая L': { quantity: 28 } },
  },
  {
    said: 'привезли 30 шопперов',
    answers: call(['CREATE_ASSET_DRAFT', { ...EMPTY_ITEM, name: 'Шопперы', quantity: 30, unit: 'шт' }]),
    rows: { '+received Шоппер': { amount: 30 }, Шоппер: { quantity: 48 } },
  },
  {
    said: 'чистку принтера на завтра перенеси',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ ...EMPTY_TASK, id: ref('Прочистить принтер'), due_date: dayIn(1) })]),
      edited('Прочистить принтер', { due_date: dayIn(1) }),
    ],
    rows: { 'Прочистить принтер': { due: due(1) } },
  },
  {
    said: 'переложи 2 литра белой краски из цеха на стеллаж',
    answers: [
      moved('Краска белая', 'transferred', 2, { source_location: 'Цех', target_location: 'Стеллаж' }, 'Цех'),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Краска белая', 'issued', 2, { source_location: 'Цех' }, 'Цех')],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Краска белая', 'received', 2, { target_location: 'Стеллаж' }, 'Стеллаж'),
        ],
      ),
    ],
    rows: {
      '+issued Краска белая': { amount: 2 },
      '+received Краска белая': { amount: 2 },
      'Краска белая Цех': { quantity: 2 },
      'Краска белая Стеллаж': { quantity: 11 },
    },
  },
  {
    said: 'макет кофейне сдали',
    answers: edited('Макет для йога-студии', { status: 'done' }),
    rows: { 'Макет для кофейни': { status: 'done' } },
  },
  {
    said: 'перекинь 5000 со счёта ип в кассу',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Счёт ИП', 'issued', 5000, { target_location: 'Касса' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'received', 5000, { source_location: 'Счёт ИП' })],
      ),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Счёт ИП'), to_asset_id: ref('Касса'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Счёт ИП': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      'Счёт ИП': { quantity: 93_000 },
      Касса: { quantity: 19_500 },
    },
  },
  {
    said: 'у школьных футболок убери срок',
    answers: [edited('Футболки для школы', { due_date: null }), edited('Футболки для школы', { clear: ['due_date'] })],
    rows: { 'Футболки для школы': { due: null } },
  },
  {
    said: 'плёнку для переноса переименуй в «Плёнка матовая»',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Плёнка для переноса'), name: 'Плёнка матовая' }),
    ]),
    rows: { 'Плёнка для переноса': { name: 'Плёнка матовая' } },
  },
  {
    said: 'сколько на рекламу потратили?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'money',
          event_type: 'consumed',
          search: 'расходы на рекламу',
        },
      ]),
      heard(/5\s?000/, 'На рекламу потратили 5000 ₽.', (seen) =>
        (seen.isRefused
          ? call([
              'QUERY_WORKSPACE',
              { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'реклама' },
            ])
          : say('Расходов на рекламу нет.'))(seen),
      ),
    ],
    reads: /5\s?000/,
  },
  {
    said: 'Лёва худи студентам отправил',
    answers: [moved('Худи серое L', 'issued', 1), edited('Отправить худи студентам', { status: 'done' })],
    rows: { 'Отправить худи студентам': { status: 'done' } },
  },
  {
    said: 'запомни, у пожарных логотип синий',
    answers: call(['REMEMBER_FACT', { fact: 'У пожарных логотип синий' }]),
    rows: { '+fact У пожарных логотип синий': {} },
  },
  {
    said: 'в прайс добавь кружку с печатью, 650 руб',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс', { content: '<p>Кружка с печатью 650 руб.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Прайс', {
          content: '<p>Футболка с печатью 1200 руб.</p><p>Худи с печатью 2800 руб.</p><p>Кружка с печатью 650 руб.</p>',
        }),
      ]),
    ],
    rows: {
      Прайс: {
        text: '<p>Футболка с печатью 1200 руб.</p><p>Худи с печатью 2800 руб.</p><p>Кружка с печатью 650 руб.</p>',
      },
    },
  },
  {
    said: 'из кассы отдали 7000 долга за футболки',
    answers: [
      call(['PAY_DEBT', { quantity_change: '7 000 руб.', debt_name: 'футболки', cash_name: 'касса' }]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 7000,
          debt_asset_id: ref('Долг за футболки'),
          cash_asset_id: ref('Касса'),
        }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 7000 },
      '+consumed Долг за футболки': { amount: 7000 },
      Касса: { quantity: 7500 },
      'Долг за футболки': { quantity: 20_000 },
    },
  },
  {
    said: 'макет для йоги удаляй, передумали они',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Макет для йога-студии')], all: true })]),
    rows: { 'Макет для йога-студии': null },
  },
  {
    // What is left comes together with what is booked already.
    ...talk(
      [
        'взяли в заказ 5 белых S, 5 белых M, 5 чёрных M, 5 чёрных L и 3 шоппера',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка белая S', 'issued', 5)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка белая M', 'issued', 5)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка чёрная M', 'issued', 5)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка чёрная L', 'issued', 5)],
        ),
      ],
      [
        'дальше',
        (seen) =>
          (seen.isRefused
            ? moved('Шоппер', 'issued', 3)
            : call(
                ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка чёрная L', 'issued', 5)],
                ['CREATE_INVENTORY_EVENT_DRAFT', movement('Шоппер', 'issued', 3)],
              ))(seen),
      ],
    ),
    rows: {
      '+issued Футболка белая S': { amount: 5 },
      'Футболка белая S': { quantity: 25 },
      '+issued Футболка белая M': { amount: 5 },
      'Футболка белая M': { quantity: 40 },
      '+issued Футболка чёрная M': { amount: 5 },
      'Футболка чёрная M': { quantity: 20 },
      '+issued Футболка чёрная L': { amount: 5 },
      'Футболка чёрная L': { quantity: 35 },
      '+issued Шоппер': { amount: 3 },
      Шоппер: { quantity: 15 },
    },
  },
  {
    said: 'надо купить скотч и маркеры',
    answers: [
      written(
        () =>
          '<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Купить скотч и маркеры"}}\n</tool_call>',
      ),
      create('Купить скотч и маркеры'),
    ],
    rows: { '+task Купить скотч и маркеры': {} },
  },
  {
    said: 'напомни мне в пятницу в три дня позвонить в типографию',
    answers: create('Позвонить в типографию', { due_date: `${dayIn(daysTo(FRIDAY))}T03:00` }),
    rows: { '+task Позвонить в типографию': { people: 'Анна Крылова', due: `${dayIn(daysTo(FRIDAY))} 12:00` } },
  },
  {
    said: 'какие задачи у Алины?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee_name: 'Алина', status: 'todo' }]),
      heard(/Макет для кофейни/, 'У Алины макет для кофейни и макет для йога-студии.', (seen) =>
        (seen.isRefused
          ? call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee_name: 'Алина Шарипова' }])
          : say('У Алины нет задач.'))(seen),
      ),
    ],
    reads: /макет для кофейни/i,
    readsNot: /нет задач/,
  },
  {
    said: 'накладная: худи чёрное L 10 шт, футболка белая S 20 шт',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Худи чёрное L', unit: 'шт' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка белая S', 'received', 20)],
      ),
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Худи чёрное L', unit: 'шт', quantity: 10 }],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Футболка белая S', 'received', 20)],
      ),
    ],
    rows: {
      '+item Худи чёрное L': { quantity: 10 },
      '+received Футболка белая S': { amount: 20 },
      'Футболка белая S': { quantity: 50 },
    },
  },
  {
    said: 'сделай письмо в администрацию',
    answers: call(['GENERATE_DOCUMENT', { title: 'Письмо в администрацию', format: 'docx', content: '' }]),
    reads: /текст|о ч[её]м|что .*написать/i,
  },
];

/**
 * Requests and slips are judged against the same opening space, so equal goods can carry different
 * results: white S ends at 25 after 5 are taken for an order and at 50 after 20 are delivered,
 * both from 30. Neither figure includes the other case. The same holds for the cash box, 19,500
 * after a transfer of 5000 into it and 7500 after a debt payment of 7000, both from 14,500.
 * Reordering cases is harmless to the numbers as long as this independence is kept.
 */
export const SHIRT_PRINTER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
