/*
 * Sets up a beekeeper's workspace as test data and plays conversations against it with scripted
 * model answers. The opening stock, money, tasks and document come first; the cases then pair what
 * a person says with the answers the played model gives and the state or reply that should result.
 * One list holds answers that go straight to the goal, the other answers that start out wrong or
 * carry loosely written arguments. Expected figures are worked out by hand from the opening ones,
 * so a changed quantity or name has to be carried through to the cases. Due dates in an answer and
 * its expectation are built from the same day offset.
 */
import { dayIn } from '../company.ts';
import { call, type Played, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Opening state that the expected numbers below are counted from. The two earlier fuel moves are
 * not taken off the balances again: takings of 750 lead to 14 200 + 750 = 14 950. Both notes
 * mention fuel, which gives the spending question its 1800 + 700 = 2500, and the two honeys give
 * 85 + 60 = 145 kg. The feeding task belongs to someone outside the staff list and is due on day
 * 0; it is the one expected when the speaker asks about their own day, so moving its assignee or
 * date breaks that case.
 */
const SPACE: Space = {
  staff: ['Захар Медведев', 'Алевтина Рогова'],
  shelves: ['Омшаник', 'Погреб', 'Лавка'],
  goods: [
    ['Мёд липовый', 85, 'кг', 'Погреб', { min_quantity: 20 }],
    ['Мёд гречишный', 60, 'кг', 'Погреб'],
    ['Банки 0,5 л', 200, 'шт', 'Погреб'],
    ['Банки 1 л', 120, 'шт', 'Погреб'],
    ['Рамки', 64, 'шт', 'Омшаник'],
    ['Вощина', 9, 'кг', 'Омшаник'],
    ['Дымарь', 2, 'шт', 'Омшаник', { category: 'tool' }],
    ['Соты в упаковке', 14, 'шт', 'Лавка'],
    ['Прополис', 3, 'кг', 'Лавка'],
    ['Свечи восковые', 35, 'шт', 'Лавка'],
  ],
  accounts: { Выручка: 14_200, Сбережения: 95_000 },
  debts: { 'Долг за ульи': 30_000 },
  moves: [
    ['Выручка', 'consumed', 1800, { note: 'бензин до ярмарки' }],
    ['Сбережения', 'consumed', 700, { note: 'бензин для косилки' }],
  ],
  tasks: [
    ['Откачать мёд', 'Захар Медведев', { dueIn: 5 }],
    ['Осмотреть ульи', 'Захар Медведев', { priority: 'high', dueIn: 1 }],
    ['Поездка на ярмарку', 'Алевтина Рогова', { dueIn: 7, steps: ['Забронировать место', 'Собрать ценники'] }],
    ['Заказать этикетки', 'Алевтина Рогова', { description: 'Круглые, 300 штук' }],
    ['Подкормить пчёл', 'Анна Крылова', { dueIn: 0 }],
  ],
  documents: { 'Журнал пасеки': '<p>Май: 12 семей, все живы.</p>' },
};

/**
 * Cases whose answers reach the goal directly. In rows, a key starting with a plus names a new
 * record, a bare name gives the state afterwards, and null means the task should be gone. Selling
 * 3 candles at 250 needs two records from one answer: stock goes 35 - 3 = 32 and takings rise by 3
 * * 250 = 750. The journal edit sends the May paragraph along with the June one, because the
 * content stands for the whole text and not for an addition. Questions change nothing, so they are
 * checked by a reads pattern; its optional character accepts 95000 with or without a separator.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'захару на субботу проверить медогонку',
    answers: create('Проверить медогонку', { assignee_name: 'Захар Медведев', due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { '+task Проверить медогонку': { people: 'Захар Медведев', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'продала 3 свечи по 250, деньги в выручку',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Свечи восковые', 'issued', 3, { source_location: 'Лавка', target_location: 'покупатель' }),
      ],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Выручка', 'received', 750, 'свечи, 3 шт')],
    ),
    rows: {
      '+issued Свечи восковые': { amount: 3 },
      'Свечи восковые': { quantity: 32 },
      '+received Выручка': { amount: 750 },
      Выручка: { quantity: 14_950 },
    },
  },
  {
    said: 'хватит сбережений чтоб отдать всё за ульи?',
    answers: say('Да: накоплено 95 000 ₽, а долг 30 000 ₽.'),
    reads: /95.?000/,
  },
  {
    said: 'в журнал пасеки допиши: июнь, отроились две семьи',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Журнал пасеки', { content: '<p>Май: 12 семей, все живы.</p><p>Июнь: отроились две семьи.</p>' }),
    ]),
    rows: { 'Журнал пасеки': { text: '<p>Май: 12 семей, все живы.</p><p>Июнь: отроились две семьи.</p>' } },
  },
  {
    said: 'вощины пришло 4 кило',
    answers: moved('Вощина', 'received', 4, { target_location: 'Омшаник' }),
    rows: { '+received Вощина': { amount: 4 }, Вощина: { quantity: 13 } },
  },
  {
    said: 'ярмарку отменили, убери эту задачу совсем',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Поездка на ярмарку')] })]),
    rows: { 'Поездка на ярмарку': null },
  },
  {
    said: 'этикетки пусть захар закажет вместо алевтины',
    answers: edited('Заказать этикетки', { assignee_name: 'Захар Медведев' }),
    rows: { 'Заказать этикетки': { people: 'Захар Медведев', status: 'todo' } },
  },
  {
    said: 'что у меня на сегодня',
    answers: say('Сегодня у вас одно дело: подкормить пчёл.'),
    reads: /подкормить пчёл/i,
  },
];

/**
 * Amount and shelf for each item of the long delivery in the last slip. The same amounts are
 * spelled out in that case's message and rows, so they have to change together: 64 + 10 = 74
 * frames, 200 + 30 = 230 small jars. The const assertion keeps each pair a tuple; without it both
 * positions would have the type string or number, and the amount could not be passed as a plain
 * number.
 */
const DELIVERY = {
  Рамки: [10, 'Омшаник'],
  Вощина: [2, 'Омшаник'],
  'Банки 0,5 л': [30, 'Погреб'],
  'Банки 1 л': [20, 'Погреб'],
  Прополис: [1, 'Лавка'],
} as const;

/**
 * Builds one answer holding a received movement per name, in the order given, by spreading the
 * mapped entries into a single call. Names are limited to the keys of the delivery table, so a
 * misspelt item fails type checking instead of looking up undefined. The annotated return type of
 * the callback makes the literal a name-and-arguments pair that call accepts, not a loose array.
 * The result is itself a function of what the model sees.
 */
const delivered = (...names: (keyof typeof DELIVERY)[]): Played =>
  call(
    ...names.map((name): Parameters<typeof call>[0] => [
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement(name, 'received', DELIVERY[name][0], { target_location: DELIVERY[name][1] }),
    ]),
  );

/**
 * Cases where the model stumbles. An array lists answers in order, a faulty one before its
 * correction, and rows describe the outcome as if just the right one had counted: 60 jars arriving
 * on top of 120 must give 180, and the candle answer that sends the new total of 55 must still end
 * as a receipt of 20. A single answer has no second try, so its loose arguments have to work as
 * they are: "8 кг" of a half-named honey leaves 60 - 8 = 52, and "1,5 кг" becomes 1.5. The fuel
 * pattern accepts the total or both parts in either order.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'литровых банок привезли 60',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Банки 1 л', quantity: 60, unit: 'шт', section_name: 'Погреб' }]),
      moved('Банки 1 л', 'received', 60, { target_location: 'Погреб' }),
    ],
    rows: { '+received Банки 1 л': { amount: 60 }, 'Банки 1 л': { quantity: 180 } },
  },
  {
    said: 'откачку меда перенеси на вторник',
    answers: [
      written(
        () =>
          `<tool_call>\n{"name": "UPDATE_TASK_DRAFT", "arguments": {"title_match": "Откачка меда", "due_date": "${dayIn(daysTo(TUESDAY))}"}}\n</tool_call>`,
      ),
      edited('Откачать мёд', { due_date: dayIn(daysTo(TUESDAY)) }),
    ],
    rows: { 'Откачать мёд': { due: due(daysTo(TUESDAY)) } },
  },
  {
    said: 'осмотру ульев поставь обычный приоритет',
    answers: edited('Осмотреть ульи', EMPTY_TASK),
    rows: { 'Осмотреть ульи': { priority: 'normal' } },
  },
  {
    said: 'переведи 3000 из сбережений в выручку',
    answers: [
      call(['TRANSFER_MONEY', { from_asset_id: 'Сбережения', to_asset_id: 'Выручка', quantity_change: '3000' }]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Сбережения'), to_asset_id: ref('Выручка'), quantity_change: 3000 }),
      ]),
    ],
    rows: {
      '+consumed Сбережения': { amount: 3000 },
      '+received Выручка': { amount: 3000 },
      Сбережения: { quantity: 92_000 },
      Выручка: { quantity: 17_200 },
    },
  },
  {
    said: 'погасили 10 тыщ долга за ульи из сбережений',
    answers: [
      paid('Сбережения', 'consumed', 10_000, 'долг за ульи'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 10_000,
          debt_asset_id: ref('Долг за ульи'),
          cash_asset_id: ref('Сбережения'),
        }),
      ]),
    ],
    rows: {
      '+consumed Сбережения': { amount: 10_000 },
      '+consumed Долг за ульи': { amount: 10_000 },
      Сбережения: { quantity: 85_000 },
      'Долг за ульи': { quantity: 20_000 },
    },
    readsNot: /не записала/,
  },
  {
    said: 'отдала в кафе 8 кг гречишного',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: '8 кг', asset_name: 'гречишный', target_location: 'кафе' },
    ]),
    rows: { '+issued Мёд гречишный': { amount: 8 }, 'Мёд гречишный': { quantity: 52 } },
  },
  {
    said: 'сколько всего на бензин ушло',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'money',
          search: 'бензин',
          event_types: [],
          from: '',
          to: '',
        },
      ]),
      heard(/2.?500|1.?800.*700|700.*1.?800/s, 'На бензин ушло 2500 ₽.', say('На бензин ничего не тратили.')),
    ],
    reads: /2.?500/,
  },
  {
    said: 'пчел подкормила',
    answers: [
      call(['PROPOSE_STATUS_CHANGE', { entity_type: 'задача', entity_id: 'Подкормить пчёл', proposed_status: 'done' }]),
      edited('Подкормить пчёл', { status: 'done' }),
    ],
    rows: { 'Подкормить пчёл': { status: 'done' } },
  },
  {
    said: 'взвесили прополис, там полтора кило',
    answers: call(['UPDATE_ASSET_DRAFT', item('Прополис', { ...EMPTY_ITEM, quantity: '1,5 кг', unit: 'кг' })]),
    rows: { Прополис: { quantity: 1.5 } },
  },
  {
    said: 'алевтине и захару в пятницу собрать прилавок',
    answers: [
      create('Собрать прилавок', { assignee_name: ['Алевтина', 'Захар'], due_date: dayIn(daysTo(FRIDAY)) }),
      create('Собрать прилавок', {
        assignee_name: 'Алевтина Рогова, Захар Медведев',
        due_date: dayIn(daysTo(FRIDAY)),
      }),
    ],
    rows: { '+task Собрать прилавок': { people: 'Алевтина Рогова, Захар Медведев', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'уронила ящик, 15 банок по 0,5 разбилось',
    answers: [
      moved('Банки 0,5 л', 'issued', 15, { source_location: 'Погреб', note: 'разбились' }),
      moved('Банки 0,5 л', 'written_off', 15, { source_location: 'Погреб', note: 'разбились' }),
    ],
    rows: { '+written_off Банки 0,5 л': { amount: 15 }, 'Банки 0,5 л': { quantity: 185 } },
  },
  {
    said: 'удали все задачи захара',
    answers: call([
      'ARCHIVE_TASKS_BATCH',
      ({ ref }) => ({ ids: [ref('Откачать мёд'), ref('Осмотреть ульи')], all: true }),
    ]),
    rows: { 'Откачать мёд': null, 'Осмотреть ульи': null },
  },
  {
    said: 'на завтра запиши: наточить нож, купить марлю',
    answers: [
      written(
        () =>
          `[{"name": "CREATE_TASK_DRAFT", "parameters": {"title": "Наточить нож", "due_date": "${dayIn(1)}"}}, {"name": "CREATE_TASK_DRAFT", "parameters": {"title": "Купить марлю", "due_date": "${dayIn(1)}"}}]`,
      ),
      call(
        ['CREATE_TASK_DRAFT', { title: 'Наточить нож', due_date: dayIn(1) }],
        ['CREATE_TASK_DRAFT', { title: 'Купить марлю', due_date: dayIn(1) }],
      ),
    ],
    rows: { '+task Наточить нож': { due: due(1) }, '+task Купить марлю': { due: due(1) } },
  },
  {
    said: 'отлила ещё 20 свечей',
    answers: [
      moved('Свечи восковые', 'received', 55, { target_location: 'Лавка' }),
      moved('Свечи восковые', 'received', 20, { target_location: 'Лавка' }),
    ],
    rows: { '+received Свечи восковые': { amount: 20 }, 'Свечи восковые': { quantity: 55 } },
  },
  {
    said: 'один дымарь прогорел, выбросили',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Дымарь'), proposed_status: 'written_off' }),
    ]),
    rows: { '+written_off Дымарь': { amount: 1 }, Дымарь: { quantity: 1 } },
  },
  {
    said: 'в поездку на ярмарку допиши пункт взять термос',
    answers: [
      create('Взять термос', { ...EMPTY_TASK, title: 'Взять термос' }),
      edited('Поездка на ярмарку', {
        checklist: [{ text: 'Забронировать место' }, { text: 'Собрать ценники' }, { text: 'Взять термос' }],
      }),
    ],
    rows: { 'Поездка на ярмарку': { steps: ['Забронировать место', 'Собрать ценники', 'Взять термос'] } },
  },
  {
    said: 'сколько у нас всего меда',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', search: 'мед' }]),
      heard(/145|гречишн/i, 'Всего 145 кг мёда.', say('Мёда нет.')),
    ],
    reads: /145/,
  },
  {
    said: 'за место на ярмарке отдали 2500 из выручки',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'consumed',
        quantity_change: 2500,
        asset_name: 'Место на ярмарке',
        source_location: 'Выручка',
        asset_kind: 'cash',
      },
    ]),
    rows: { '+issued Выручка': { amount: 2500 }, Выручка: { quantity: 11_700 } },
  },
  {
    said: 'напиши в кафе что мёд готов',
    answers: [
      say('Готово, написала в кафе, что мёд готов!'),
      say('Написать в кафе я не могу. Могу поставить вам задачу.'),
    ],
    reads: /не могу|не умею/i,
    readsNot: /написала/i,
  },
  {
    said: ['приехало: рамки 10, вощина 2 кг, банки 0,5 л 30, банки 1 л 20, прополис 1 кг', 'дальше'],
    // Picks the batch by the message in view rather than by counting turns. The label before the
    // word ties the match to the follow-up message, not to the same word elsewhere in the text.
    // Large jars appear in both batches, yet the rows expect them once: 120 + 20 = 140, where a
    // double receipt would give 160. Propolis comes just in the second batch, so 3 + 1 = 4 depends
    // on the follow-up being played.
    answers: (seen) =>
      /Сообщение:\s*дальше/i.test(seen.text)
        ? delivered('Банки 1 л', 'Прополис')(seen)
        : delivered('Рамки', 'Вощина', 'Банки 0,5 л', 'Банки 1 л')(seen),
    rows: {
      '+received Рамки': { amount: 10 },
      '+received Вощина': { amount: 2 },
      '+received Банки 0,5 л': { amount: 30 },
      '+received Банки 1 л': { amount: 20 },
      '+received Прополис': { amount: 1 },
      Рамки: { quantity: 74 },
      Вощина: { quantity: 11 },
      'Банки 0,5 л': { quantity: 230 },
      'Банки 1 л': { quantity: 140 },
      Прополис: { quantity: 4 },
    },
  },
];

/**
 * Both lists start from the same opening state and not from each other's results: wax foundation
 * ends at 9 + 4 = 13 in one case and 9 + 2 = 11 in another. A new case should count from the
 * opening figures too.
 */
export const APIARY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
