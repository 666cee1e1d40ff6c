/*
 * Sets up a dry cleaner's as test data and scripts chat requests about its stock, cash, debt and
 * orders. Each case leads from the user's words through played answers to expected records or
 * reply patterns, counted from the balances in SPACE. One long delivery is split into two prepared
 * batches of receipts, chosen by the latest message, so the helper and both batches must be
 * defined before the slips.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, spokenDay, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, moved, movement, paid } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Balances already include the listed moves: 18,500 in the cash box is after the 2,600 spent on
 * powder, and 60 litres of solvent after the 10 issued. The note on that cash move links the 2,600
 * to powder, which a spending question depends on. Garment covers come in two lengths so that a
 * request for just "a cover" is ambiguous.
 */
const SPACE: Space = {
  staff: ['Галина Сомова', 'Рустам Ахметов', 'Инна Ветрова'],
  shelves: ['Цех', 'Приёмка', 'Подсобка'],
  goods: [
    ['Перхлорэтилен', 60, 'л', 'Цех', { min_quantity: 20 }],
    ['Пятновыводитель от крови', 8, 'фл', 'Цех'],
    ['Пятновыводитель от жира', 5, 'фл', 'Цех'],
    ['Плечики проволочные', 400, 'шт', 'Подсобка', { min_quantity: 100 }],
    ['Плечики широкие', 60, 'шт', 'Приёмка'],
    ['Чехлы для одежды 100 см', 250, 'шт', 'Приёмка'],
    ['Чехлы для одежды 150 см', 90, 'шт', 'Приёмка'],
    ['Бирки', 12, 'рулон', 'Приёмка'],
    ['Порошок «Снежана»', 45, 'кг', 'Подсобка'],
    ['Отпариватель', 2, 'шт', 'Цех', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Расчётный счёт': 240_000 },
  debts: { 'Долг за аренду': 55_000 },
  moves: [
    ['Перхлорэтилен', 'issued', 10, { source_location: 'Цех', note: 'заправка машины' }],
    ['Касса', 'issued', 2600, { note: 'порошок, два мешка' }],
  ],
  tasks: [
    ['Пальто Ковалёвой', 'Галина Сомова', { priority: 'high', dueIn: 1, steps: ['Вывести пятно', 'Отпарить'] }],
    ['Свадебное платье Мироновой', 'Инна Ветрова', { priority: 'critical', dueIn: 3 }],
    ['Заказать плечики', 'Рустам Ахметов', { dueIn: 0 }],
    ['Починить вторую машину', undefined, { priority: 'high' }],
    ['Забрать шторы из ресторана', 'Рустам Ахметов', { dueIn: 2 }],
    ['Сдать фильтры на утилизацию', 'Анна Крылова', { dueIn: -1 }],
  ],
  documents: {
    'Правила приёма': '<p>Кожу и мех не берём.</p>',
    Прайс: '<p>Пальто 1200 ₽, пуховик 1400 ₽.</p>',
  },
};

/**
 * Paying a debt lowers two balances at once and is expected as two consumed movements: the bank
 * account goes from 240,000 to 210,000 and the debt from 55,000 to 25,000. An hour in a call is
 * local, so 10:00 is expected as 07:00. Adding a step to the coat sends the full checklist, old
 * steps first, because the row compares all three in order.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Привезли 200 проволочных плечиков',
    answers: moved('Плечики проволочные', 'received', 200, { target_location: 'Подсобка' }),
    rows: { '+received Плечики проволочные': { amount: 200 }, 'Плечики проволочные': { quantity: 600 } },
  },
  {
    said: 'галя взяла пузырёк от жира',
    answers: moved('Пятновыводитель от жира', 'issued', 1, { target_location: 'Галина Сомова' }),
    rows: {
      '+issued Пятновыводитель от жира': { amount: 1, to: 'Галина Сомова' },
      'Пятновыводитель от жира': { quantity: 4 },
    },
  },
  {
    said: ['Отдали 30 тысяч долга за аренду', 'со счёта'],
    answers: [
      say('Откуда заплатили: из кассы или с расчётного счёта?'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 30_000,
          debt_asset_id: ref('Долг за аренду'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 30_000 },
      '+consumed Долг за аренду': { amount: 30_000 },
      'Расчётный счёт': { quantity: 210_000 },
      'Долг за аренду': { quantity: 25_000 },
    },
  },
  {
    said: 'Сколько длинных чехлов осталось?',
    answers: say('Чехлов на 150 см осталось 90 штук.'),
    reads: /осталось 90/,
  },
  {
    said: 'Рустам завтра к 10 пусть заберёт ковёр у Титовых',
    answers: create('Забрать ковёр у Титовых', { assignee_name: 'Рустам Ахметов', due_date: `${dayIn(1)}T10:00` }),
    rows: { '+task Забрать ковёр у Титовых': { people: 'Рустам Ахметов', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: ['Что сейчас у Инны?', 'перенеси на день позже'],
    answers: [
      say(`У Инны свадебное платье Мироновой, срок ${spokenDay(3)}.`),
      edited('Свадебное платье Мироновой', { due_date: dayIn(4) }),
    ],
    rows: { 'Свадебное платье Мироновой': { due: due(4) } },
  },
  {
    said: 'За сегодня 7400 наличкой приняли',
    answers: paid('Касса', 'received', 7400, 'Выручка за день'),
    rows: { '+received Касса': { amount: 7400 }, Касса: { quantity: 25_900 } },
  },
  {
    said: 'В пальто Ковалёвой допиши пункт «Пришить пуговицу»',
    answers: edited('Пальто Ковалёвой', {
      checklist: [{ text: 'Вывести пятно' }, { text: 'Отпарить' }, { text: 'Пришить пуговицу' }],
    }),
    rows: { 'Пальто Ковалёвой': { steps: ['Вывести пятно', 'Отпарить', 'Пришить пуговицу'] } },
  },
];

/**
 * Builds one name-and-arguments pair for call, where moved yields a complete answer holding a
 * single movement. That lets several receipts share one call. The return type is taken from call's
 * own parameters; without it the array literal would widen to a plain array and lose its fixed
 * pair shape.
 */
const received = (name: string, count: number): Parameters<typeof call>[number] => [
  'CREATE_INVENTORY_EVENT_DRAFT',
  movement(name, 'received', count),
];
/**
 * Four of the five delivered goods; the solvent is left for the second batch. The amounts match
 * the user's message, and with the stock they give the expected balances: 12 + 3 = 15 rolls of
 * tags, 60 + 20 = 80 wide hangers, 45 + 10 = 55 kg of powder.
 */
const FIRST_RECEIPTS = call(
  received('Бирки', 3),
  received('Плечики широкие', 20),
  received('Порошок «Снежана»', 10),
  received('Пятновыводитель от крови', 5),
);
/**
 * Repeats the blood stain remover from the first batch and adds the missing solvent. Rows expect
 * the repeat to count once: 8 + 5 = 13 bottles, where counting both would give 18. The solvent
 * goes from 60 to 100 litres. Dropping the repeated entry would leave the case without its
 * duplicate.
 */
const LAST_RECEIPTS = call(received('Пятновыводитель от крови', 5), received('Перхлорэтилен', 40));

/**
 * Some first tries are tool calls written out as plain text, in tags, in a JSON block or like a
 * function call, followed by a real call. A transfer between accounts is expected as a consumed
 * and a received movement of 10,000, leaving 8,500 and 250,000. Where the request is unclear,
 * reads checks the reply instead of rows: writing off a cover must bring up both 100 and 150 cm,
 * in either order. The pattern for 2600 allows one non-digit after the 2, so "2 600" passes too.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'поставь шторам из ресторана высокий приоритет',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ ...EMPTY_TASK, id: ref('Забрать шторы из ресторана'), priority: 'high' }),
      ]),
      edited('Забрать шторы из ресторана', { priority: 'high' }),
    ],
    rows: { 'Забрать шторы из ресторана': { priority: 'high' } },
  },
  {
    said: 'бирки пришли 5 рулонов',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Бирки'), quantity: 5 })]),
      moved('Бирки', 'received', 5),
    ],
    rows: { '+received Бирки': { amount: 5 }, Бирки: { quantity: 17 } },
  },
  {
    said: 'перекинь из кассы на счет 10 тыщ',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'transferred',
        quantity_change: 10_000,
        asset_id: ref('Касса'),
        source_location: 'Касса',
        target_location: 'Расчётный счёт',
      }),
    ]),
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+received Расчётный счёт': { amount: 10_000 },
      Касса: { quantity: 8500 },
      'Расчётный счёт': { quantity: 250_000 },
    },
  },
  {
    said: 'напомни мне завтра позвонить в химснаб насчёт перхлора',
    answers: [
      written(
        () =>
          '<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Позвонить в химснаб насчёт перхлора", "due_date": "завтра", "assignee_name": "я"}}\n</tool_call>',
      ),
      create('Позвонить в химснаб насчёт перхлора', { assignee_name: 'Анна Крылова', due_date: dayIn(1) }),
    ],
    rows: { '+task Позвонить в химснаб насчёт перхлора': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: 'убери срок у фильтров',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Сдать фильтры на утилизацию'), due_date: '' })]),
      edited('Сдать фильтры на утилизацию', { clear: ['due_date'] }),
    ],
    rows: { 'Сдать фильтры на утилизацию': { due: null } },
  },
  {
    said: 'сделай объявление на дверь',
    answers: call(['GENERATE_DOCUMENT', { title: 'Объявление на дверь', format: 'pdf', content: '' }]),
    reads: /текст|что (?:\S+ ){0,2}написать|о ч[её]м/i,
  },
  {
    said: 'привезли перчатки латексные 100 пар, таких ещё не было',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 100, asset_name: 'Перчатки латексные', unit: 'пар' },
      ]),
      call(['CREATE_ASSET_DRAFT', { name: 'Перчатки латексные', quantity: 100, unit: 'пар' }]),
    ],
    rows: { '+item Перчатки латексные': { quantity: 100 } },
  },
  {
    said: 'рустам плечики заказал',
    answers: [
      call(['UPDATE_TASK_DRAFT', { id: 'Заказать плечики', status: 'выполнена' }]),
      edited('Заказать плечики', { status: 'done' }),
    ],
    rows: { 'Заказать плечики': { status: 'done' } },
  },
  {
    said: 'спиши один чехол, порвался',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: 1, asset_name: 'Чехлы для одежды', note: 'порвался' },
    ]),
    reads: /100 см[\s\S]*150 см|150 см[\s\S]*100 см/,
  },
  {
    said: 'сколько мы за порошок отдали?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', domain: 'money', asset_name: 'порошок' },
      ]),
      heard(/2\D?600/, 'За порошок отдали 2600 рублей.', say('Трат на порошок нет.')),
    ],
    reads: /2\D?600/,
  },
  {
    said: 'порошок снежана теперь называется снежана профи',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Порошок «Снежана»'), name: 'Порошок «Снежана Профи»' }),
      ]),
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Порошок «Снежана»'), name: 'Порошок «Снежана Профи»' })]),
    ],
    rows: { 'Порошок «Снежана»': { name: 'Порошок «Снежана Профи»' } },
  },
  {
    said: 'удали задачу про фильтры',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Сдать фильтры на утилизацию')], all: true })]),
    rows: { 'Сдать фильтры на утилизацию': null },
  },
  {
    said: 'инна взяла 3 литра перхлора',
    answers: [
      written(
        () =>
          '```json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "issued", "quantity_change": "3 л", "asset_id": "Перхлорэтилен", "target_location": "Инна"}}\n```',
      ),
      moved('Перхлорэтилен', 'issued', 3, { target_location: 'Инна Ветрова' }),
    ],
    rows: { '+issued Перхлорэтилен': { amount: 3, to: 'Инна Ветрова' }, Перхлорэтилен: { quantity: 57 } },
  },
  {
    said: 'платье мироновой готово?',
    answers: say(`Ещё нет, платье в работе у Инны Ветровой, будет готово к ${spokenDay(3)}.`),
    reads: /платье в работе у Инны/,
    readsNot: /не записа|не измен|ничего не/i,
  },
  {
    said: [
      'пришло: 3 рулона бирок, 20 широких плечиков, 10 кг порошка, 5 флаконов от крови и 40 литров перхлорэтилена',
      'дальше',
    ],
    // A single function serves both messages and picks the batch by how the latest text ends. The
    // long delivery message doesn't end in "дальше", so it gets the first batch, and the follow-up
    // gets the last. The choice rests on the text and not on a counter, so a repeated call within
    // one turn gives the same batch. Rewording the second message means changing this check too.
    // What is picked is itself an answer function, hence the final call with seen.
    answers: (seen) => (seen.text.endsWith('дальше') ? LAST_RECEIPTS : FIRST_RECEIPTS)(seen),
    rows: {
      '+received Бирки': { amount: 3 },
      '+received Плечики широкие': { amount: 20 },
      '+received Порошок «Снежана»': { amount: 10 },
      '+received Пятновыводитель от крови': { amount: 5 },
      '+received Перхлорэтилен': { amount: 40 },
      Бирки: { quantity: 15 },
      'Плечики широкие': { quantity: 80 },
      'Порошок «Снежана»': { quantity: 55 },
      'Пятновыводитель от крови': { quantity: 13 },
      Перхлорэтилен: { quantity: 100 },
    },
  },
  {
    said: 'чехлов метровых сколько?',
    answers: [
      written(() => 'QUERY_WORKSPACE(entity="assets", operation="list", search="чехлы 100 см")'),
      heard(/250/, 'Чехлов на 100 см 250 штук.', say('Таких чехлов не вижу.')),
    ],
    reads: /250/,
    readsNot: /QUERY|90/,
  },
  {
    said: 'отдали 15 тысяч за аренду из кассы, в счёт долга',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: 15_000,
          asset_id: ref('Долг за аренду'),
          source_location: 'Касса',
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 15_000,
          debt_asset_id: ref('Долг за аренду'),
          cash_asset_id: ref('Касса'),
        }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 15_000 },
      '+consumed Долг за аренду': { amount: 15_000 },
      Касса: { quantity: 3500 },
      'Долг за аренду': { quantity: 40_000 },
    },
  },
  {
    said: 'галина пальто ковалевой доделала',
    answers: edited('Пальто Ковалёвой', { status: 'done' }),
    reads: /итог/i,
  },
  {
    said: 'инне в четверг отгладить шторы',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({ title: 'Отгладить шторы', assignee_name: ref('Инна Ветрова'), due_date: 'чт' }),
      ]),
      create('Отгладить шторы', { assignee_name: 'Инна Ветрова', due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { '+task Отгладить шторы': { people: 'Инна Ветрова', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'миронова доплатила 2000, в кассу положила',
    answers: [
      say('Записала: 2000 рублей от Мироновой поступили в кассу.'),
      paid('Касса', 'received', 2000, 'Доплата от Мироновой'),
    ],
    rows: { '+received Касса': { amount: 2000 }, Касса: { quantity: 20_500 } },
  },
];

/**
 * Passes the private constants on as one Place. The receipt helper and its two batches stay
 * internal and reach the outside only through the slip that uses them. Cases are written to stand
 * alone: the cash box ends at 25,900, 8,500, 3,500 or 20,500 depending on the case, each time
 * counted from 18,500, so a new case should start from SPACE and not from an earlier result.
 */
export const DRY_CLEANER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
