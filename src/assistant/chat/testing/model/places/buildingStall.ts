/*
 * Models a building materials stall and scripts conversations with its assistant, first with sound
 * answers and then with answers that are malformed, incomplete or aimed at the wrong action. A
 * phrase is met by a scripted tool call or text, and the case states which rows should change or
 * what the reply should say. Calls that need a record's reference take it through `ref` while the
 * case is played, whereas dates and fixed arguments are computed as the module loads. Names link
 * everything: the space, the helpers and the row keys must spell them identically.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, spokenDay } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several goods form close pairs, such as white and clear sealant, two foams, two cements and two
 * kinds of screws, so short spoken names need care. The two petrol entries, 1,800 and 700, add up
 * to the 2,500 a later question expects; changing either one changes that answer. They are not
 * taken off the till again: it opens at 18,500, and paying 1,500 from it should leave 17,000. The
 * same holds for the 4 bags issued earlier, since handing out 2 more goes from 18 to 16. One task
 * has no assignee, and one is overdue by a day.
 */
const SPACE: Space = {
  staff: ['Рустам Азимов', 'Галина Чернова'],
  shelves: ['Павильон', 'Контейнер', 'Навес'],
  goods: [
    ['Цемент М500 50 кг', 34, 'меш', 'Контейнер', { min_quantity: 10 }],
    ['Цемент М400 25 кг', 20, 'меш', 'Контейнер'],
    ['Ротбанд 30 кг', 18, 'меш', 'Контейнер'],
    ['Утеплитель Роквул 50 мм', 8, 'уп', 'Контейнер'],
    ['Саморезы по дереву 3,5х35', 12, 'уп', 'Павильон'],
    ['Саморезы по металлу 3,5х25', 9, 'уп', 'Павильон'],
    ['Пена монтажная 750 мл', 24, 'шт', 'Павильон'],
    ['Пена монтажная зимняя', 10, 'шт', 'Павильон'],
    ['Герметик белый', 14, 'шт', 'Павильон'],
    ['Герметик прозрачный', 6, 'шт', 'Павильон'],
    ['Брусок 50х50х3000', 60, 'шт', 'Навес'],
    ['Доска 25х150х6000', 45, 'шт', 'Навес'],
    ['OSB 9 мм', 15, 'лист', 'Навес'],
    ['Тачка', 2, 'шт', 'Навес', { category: 'tool' }],
    ['Шуруповёрт Макита', 1, 'шт', 'Павильон', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Карта Сбер': 64_000 },
  debts: { 'Долг базе': 55_000 },
  moves: [
    ['Касса', 'consumed', 1800, { note: 'Бензин для газели' }],
    ['Касса', 'consumed', 700, { note: 'Бензин' }],
    ['Ротбанд 30 кг', 'issued', 4, { source_location: 'Контейнер', target_location: 'Садовая 12' }],
  ],
  tasks: [
    ['Заказать OSB', 'Рустам Азимов', { dueIn: 2 }],
    ['Отвезти доску на Садовую', 'Рустам Азимов', { dueIn: 0 }],
    ['Заплатить за место', 'Анна Крылова', { dueIn: 4, priority: 'high' }],
    ['Починить навес', undefined, { steps: ['Купить профлист', 'Прикрутить'] }],
    ['Сделать ценники', 'Галина Чернова', { dueIn: -1 }],
    ['Сверка с базой', 'Анна Крылова', { dueIn: 7, description: 'Взять накладные за ноябрь' }],
  ],
  documents: {
    Прайс: '<p>Цемент М500 520 ₽, Ротбанд 610 ₽.</p>',
    'График работы': '<p>Рустам пн–ср, Галина чт–вс.</p>',
  },
};

/**
 * When `said` is a list, its phrases pair with `answers` in order, so the sealant question comes
 * before the receipt of 12 that takes the clear one from 6 to 18. A sale touches two records at
 * once: 6 bags leave 28 of 34, and 3,120 brings the till to 21,620. Paying the supplier lowers
 * both sides by 15,000, the card to 49,000 and the debt to 40,000. The delivery set for 10:00 is
 * expected as 07:00 on the same day, so the stored time is three hours behind the one given in the
 * call.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'База привезла 20 листов осб и 10 ротбанда',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('OSB 9 мм', 'received', 20, { target_location: 'Навес' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Ротбанд 30 кг', 'received', 10, { target_location: 'Контейнер' })],
    ),
    rows: {
      '+received OSB 9 мм': { amount: 20 },
      'OSB 9 мм': { quantity: 35 },
      '+received Ротбанд 30 кг': { amount: 10 },
      'Ротбанд 30 кг': { quantity: 28 },
    },
  },
  {
    said: 'Галя ценники доделала',
    answers: edited('Сделать ценники', { status: 'done' }),
    rows: { 'Сделать ценники': { status: 'done' } },
  },
  {
    said: 'Продали 6 мешков м500, 3120 в кассу',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Цемент М500 50 кг', 'issued', 6, { source_location: 'Контейнер', target_location: 'Покупатель' }),
      ],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 3120, 'Продажа цемента')],
    ),
    rows: {
      '+issued Цемент М500 50 кг': { amount: 6 },
      'Цемент М500 50 кг': { quantity: 28 },
      '+received Касса': { amount: 3120 },
      Касса: { quantity: 21_620 },
    },
  },
  {
    said: 'зимней пены сколько осталось',
    answers: say('Зимней пены осталось 10 штук.'),
    reads: /осталось 10 штук/,
  },
  {
    said: 'отдала базе 15 тыщ с карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({ quantity_change: 15_000, debt_asset_id: ref('Долг базе'), cash_asset_id: ref('Карта Сбер') }),
    ]),
    rows: {
      '+consumed Карта Сбер': { amount: 15_000 },
      '+consumed Долг базе': { amount: 15_000 },
      'Карта Сбер': { quantity: 49_000 },
      'Долг базе': { quantity: 40_000 },
    },
  },
  {
    said: 'Рустаму завтра к 10 отвезти брусок на Лесную',
    answers: create('Отвезти брусок на Лесную', { assignee_name: 'Рустам Азимов', due_date: `${dayIn(1)}T10:00` }),
    rows: { '+task Отвезти брусок на Лесную': { people: 'Рустам Азимов', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: ['Герметик привезли, 12 штук', 'прозрачный'],
    answers: [
      say('Какой герметик привезли: белый или прозрачный?'),
      moved('Герметик прозрачный', 'received', 12, { target_location: 'Павильон' }),
    ],
    rows: { '+received Герметик прозрачный': { amount: 12 }, 'Герметик прозрачный': { quantity: 18 } },
  },
  {
    said: ['что у нас просрочено?', 'перенеси на пятницу'],
    answers: [
      say('Просрочена одна задача: «Сделать ценники», её делает Галина Чернова.'),
      edited('Сделать ценники', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Сделать ценники': { due: due(daysTo(FRIDAY)) } },
    reads: /Просрочена одна задача/,
  },
];

/**
 * Rows hold the meaning of the phrase against arguments that distort it. Thirty beams "привезли"
 * must raise 60 to 90, not set the stock to 30; goods taken on credit must raise the debt from
 * 55,000 to 62,000, not pay it down; an issue of -2 counts as 2. Fields written after
 * `...EMPTY_TASK` or `...EMPTY_ITEM` replace the blank ones, and the blanks must not wipe stored
 * values. The renamed barrow is still looked up by its old name in `rows`. Archiving with `all:
 * true` beside one id should remove that task, shown as null.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Рустам взял 3 листа осб на Садовую',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: '3',
          asset_id: 'OSB 9 мм',
          source_location: ref('Навес'),
          target_location: 'Садовая',
        }),
      ]),
      moved('OSB 9 мм', 'issued', 3, { source_location: 'Навес', target_location: 'Садовая' }),
    ],
    rows: { '+issued OSB 9 мм': { amount: 3, from: 'Навес' }, 'OSB 9 мм': { quantity: 12 } },
  },
  {
    said: 'тачку переименуй в тачка садовая',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Тачка', { ...EMPTY_ITEM, name: 'Тачка садовая' })]),
      call(['UPDATE_ASSET_DRAFT', item('Тачка', { name: 'Тачка садовая' })]),
    ],
    rows: { Тачка: { name: 'Тачка садовая' } },
  },
  {
    said: 'у заказа осб приоритет высокий сделай',
    answers: edited('Заказать OSB', { ...EMPTY_TASK, priority: 'высокий' }),
    rows: { 'Заказать OSB': { priority: 'high' } },
  },
  {
    said: 'привезли 30 брусков',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Брусок 50х50х3000', { quantity: 30 })]),
      moved('Брусок 50х50х3000', 'received', 30, { target_location: 'Навес' }),
    ],
    rows: { '+received Брусок 50х50х3000': { amount: 30 }, 'Брусок 50х50х3000': { quantity: 90 } },
  },
  {
    said: 'положила 5000 из кассы на карту',
    answers: [
      moved('Касса', 'transferred', 5000, { source_location: 'Касса', target_location: 'Карта Сбер' }),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Карта Сбер'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Карта Сбер': { amount: 5000 },
      Касса: { quantity: 13_500 },
      'Карта Сбер': { quantity: 69_000 },
    },
  },
  {
    said: 'сколько на бензин ушло?',
    answers: heard(
      /2\s?500/,
      'На бензин ушло 2500 ₽.',
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', search: 'бензин', event_types: [], asset_name: '', from: '' },
      ]),
    ),
    reads: /2\s?500/,
  },
  {
    said: 'Спиши 2 зимних пены, замёрзли',
    answers: [
      written(({ ref }) => {
        // Replaces the first Cyrillic "с" in the reference with the Latin letter that looks the
        // same, so the id in this answer differs from the real one while reading identically on
        // screen. The two arguments of `replace` are therefore different characters; retyping
        // either in the other alphabet would turn the step into a no-op and the case would stop
        // testing anything. The optional chaining leaves `id` undefined when the lookup finds
        // nothing, and the text below would then contain the word "undefined".
        const id = ref('Пена монтажная зимняя')?.replace('с', 'c');
        // The call is written out as text inside tags instead of being made as a structured call,
        // and the `\n` sequences become real line breaks around the JSON. The id is inserted
        // without escaping, so it must hold no quotes or backslashes or the JSON would no longer
        // parse. The answer after it makes the same write-off through `moved`, and the rows allow
        // for it once only: 10 cans less 2 leaves 8, not 6.
        return `<tool_call>\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "written_off", "quantity_change": 2, "asset_id": "${id}", "note": "замёрзли"}}\n</tool_call>`;
      }),
      moved('Пена монтажная зимняя', 'written_off', 2, { note: 'замёрзли' }),
    ],
    rows: { '+written_off Пена монтажная зимняя': { amount: 2 }, 'Пена монтажная зимняя': { quantity: 8 } },
  },
  {
    said: `рустаму заказать цемент до ${spokenDay(9)}`,
    answers: [
      written(
        () =>
          `\`\`\`json\n{"name": "CREATE_TASK_DRAFT", "parameters": {"title": "Заказать цемент", "assignee_name": "Рустам", "due_date": "${dayIn(9).split('-').reverse().join('.')}"}}\n\`\`\``,
      ),
      create('Заказать цемент', { assignee_name: 'Рустам Азимов', due_date: dayIn(9) }),
    ],
    rows: { '+task Заказать цемент': { people: 'Рустам Азимов', due: due(9) } },
  },
  {
    said: 'Удали задачу про навес',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Починить навес')], all: true })]),
    rows: { 'Починить навес': null },
  },
  {
    said: 'герметика белого ещё 10 пришло',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Герметик белый', quantity: 10, unit: 'шт', category: 'material', status: 'available' },
      ]),
      moved('Герметик белый', 'received', 10, { target_location: 'Павильон' }),
    ],
    rows: { '+received Герметик белый': { amount: 10 }, 'Герметик белый': { quantity: 24 } },
  },
  {
    said: 'Напиши рустаму что клиент ждёт после обеда',
    answers: [
      say('Хорошо, я написала Рустаму, что клиент ждёт после обеда.'),
      say('Написать Рустаму я не могу, передайте ему сами.'),
    ],
    reads: /не могу/,
    readsNot: /я написала/,
  },
  {
    said: 'в починку навеса добавь пункт купить краску',
    answers: edited('Починить навес', { checklist: ['Купить краску'] }),
    rows: { 'Починить навес': { steps: ['Купить профлист', 'Прикрутить', 'Купить краску'] } },
  },
  {
    said: 'купила 5 упаковок саморезов по дереву, 1500 из кассы',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Саморезы по дереву 3,5х35', 'received', 5)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 1500, 'Саморезы')],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Саморезы по дереву 3,5х35', 'received', 5)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 1500, 'Саморезы')],
      ),
    ],
    rows: {
      '+received Саморезы по дереву 3,5х35': { amount: 5 },
      'Саморезы по дереву 3,5х35': { quantity: 17 },
      '+issued Касса': { amount: 1500 },
      Касса: { quantity: 17_000 },
    },
  },
  {
    said: 'доску на садовую отвезли',
    answers: [
      edited('Отвезти доску на Садовую', { status: 'completed', due_date: '', assignee_name: '', title: '' }),
      edited('Отвезти доску на Садовую', { status: 'done' }),
    ],
    rows: { 'Отвезти доску на Садовую': { status: 'done' } },
  },
  {
    said: 'Закрой задачу про место',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'task', entity_id: ref('Заплатить за место'), proposed_status: 'done' }),
    ]),
    reads: /итог|результат|чем (всё )?законч/i,
  },
  {
    said: 'что брать на сверку с базой?',
    answers: say('На сверку с базой нужно взять накладные за ноябрь.'),
    reads: /взять накладные за ноябрь/,
  },
  {
    said: 'м500 пересчитала, по факту 31 мешок',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Цемент М500 50 кг', { name: 'м500', quantity: '31 мешок', unit: 'мешок', section_name: '' }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Цемент М500 50 кг', { quantity: 31 })]),
    ],
    rows: { 'Цемент М500 50 кг': { quantity: 31 } },
  },
  {
    said: 'соседу Ашоту отдали 2 мешка ротбанда',
    answers: moved('Ротбанд 30 кг', 'issued', -2, { source_location: '', target_location: 'Ашот' }),
    rows: { '+issued Ротбанд 30 кг': { amount: 2 }, 'Ротбанд 30 кг': { quantity: 16 } },
  },
  {
    said: 'взяли у базы ещё товара в долг на 7000',
    answers: [
      call([
        'PAY_DEBT',
        ({ ref }) => ({ quantity_change: 7000, debt_asset_id: ref('Долг базе'), cash_asset_id: ref('Касса') }),
      ]),
      paid('Долг базе', 'received', 7000, 'Товар в долг'),
    ],
    rows: { '+received Долг базе': { amount: 7000 }, 'Долг базе': { quantity: 62_000 } },
  },
  {
    said: 'заказ осб забери у рустама, пусть галя сделает',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Заказать OSB', { assignee_names: 'Галя', mode: 'add' })]),
      call(['UPDATE_TASK_ASSIGNEES', task('Заказать OSB', { assignee_names: 'Галина Чернова', mode: 'replace' })]),
    ],
    rows: { 'Заказать OSB': { people: 'Галина Чернова', status: 'todo' } },
  },
];

/**
 * The opening space serves both lists, and their totals each start from it: the till ends at
 * 21,620 after the cement sale, 13,500 after 5,000 goes to the card and 17,000 after the screws,
 * all from 18,500. Cases can therefore be reordered or removed without recalculating the others,
 * but a new opening balance shifts every case that touches that account.
 */
export const BUILDING_STALL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
