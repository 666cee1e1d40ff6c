/*
 * Provides the pizzeria scenario for the bench: food stock, boxes, cash and card balances, tasks
 * and two short documents, followed by user phrases with played replies and expected results.
 * Questions are checked through patterns on the answer, changes through the rows they should leave
 * behind. Tool calls that need an entry's reference are callbacks, resolved through ref when
 * played, while others name the entry directly. Each expected figure follows from the opening
 * workspace, so the cases can be read in isolation. Weekday dates come from the helpers and move
 * with the day on which the module is loaded.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, moved, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * The mozzarella figure of 14 stands after the write-off of 2, so a delivery of 10 is expected to
 * give 24, not 22. Both cash expenses, 3200 and 1500, keep their purpose in the note alone, and a
 * question about petrol can be answered from there but not from any item name. Boxes come in two
 * sizes, which makes "больших" mean the 45 cm row with its 60 pieces. The dueIn values include 0
 * for today and -1 for yesterday. The winter menu starts with two steps, and a later case counts
 * on both surviving when a third is added.
 */
const SPACE: Space = {
  staff: ['Руслан Ахметов', 'Дарья Зимина', 'Никита Фролов'],
  shelves: ['Кухня', 'Холодильная камера', 'Бар'],
  goods: [
    ['Моцарелла', 14, 'кг', 'Холодильная камера', { min_quantity: 6 }],
    ['Пепперони', 5, 'кг', 'Холодильная камера'],
    ['Шампиньоны', 7, 'кг', 'Холодильная камера'],
    ['Мука для пиццы', 75, 'кг', 'Кухня', { min_quantity: 25 }],
    ['Томатный соус', 20, 'л', 'Кухня'],
    ['Оливковое масло', 8, 'л', 'Кухня'],
    ['Коробки 33 см', 150, 'шт', 'Кухня', { min_quantity: 100 }],
    ['Коробки 45 см', 60, 'шт', 'Кухня'],
    ['Лимонад', 48, 'шт', 'Бар'],
    ['Лопата для печи', 2, 'шт', 'Кухня', { category: 'tool' }],
  ],
  accounts: { Касса: 27_500, Карта: 96_000 },
  debts: { 'Долг сыроварне': 38_000 },
  moves: [
    ['Моцарелла', 'written_off', 2, { source_location: 'Холодильная камера', note: 'просрочена' }],
    ['Касса', 'consumed', 3200, { note: 'Бензин для скутера' }],
    ['Касса', 'consumed', 1500, { note: 'Такси повару' }],
  ],
  tasks: [
    ['Проверить вытяжку', 'Руслан Ахметов', { priority: 'high', dueIn: 2 }],
    [
      'Зимнее меню',
      'Дарья Зимина',
      { dueIn: 6, description: 'Пять новых пицц и суп', steps: ['Выбрать пиццы', 'Посчитать цены'] },
    ],
    ['Починить скутер', 'Никита Фролов', { dueIn: 1 }],
    ['Заказать коробки', 'Анна Крылова', { dueIn: 0 }],
    ['Найти второго повара', undefined, { dueIn: 10 }],
    ['Сдать отчёт по кассе', 'Дарья Зимина', { dueIn: -1 }],
  ],
  documents: {
    'Рецепт теста': '<p>Мука 1 кг, вода 600 г, соль 25 г.</p>',
    'Правила для курьеров': '<p>Проверять заказ перед выездом.</p>',
  },
};

/**
 * The cash question asks for a list of two event types because money may leave an account as
 * either issued or consumed; both seeded expenses happen to be consumed. Its pattern accepts
 * petrol and taxi in either order, and its flags ignore letter case and let the dot cross line
 * breaks, so an answer set out as a list also passes. Paying the dairy 15 000 lowers two balances
 * at once, the card from 96 000 to 81 000 and the debt from 38 000 to 23 000. The courier rules
 * are sent with the old paragraph first, since the expected text contains it together with the new
 * one.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'приехала моцарелла 10 кг',
    answers: moved('Моцарелла', 'received', 10, { target_location: 'Холодильная камера' }),
    rows: { '+received Моцарелла': { amount: 10 }, Моцарелла: { quantity: 24 } },
  },
  {
    said: 'Никите на завтра забрать вывеску из типографии',
    answers: create('Забрать вывеску из типографии', { assignee_name: 'Никита Фролов', due_date: dayIn(1) }),
    rows: { '+task Забрать вывеску из типографии': { people: 'Никита Фролов', due: due(1) } },
  },
  {
    said: 'больших коробок сколько осталось?',
    answers: say('Больших коробок, 45 см, осталось 60 штук.'),
    reads: /60/,
  },
  {
    said: 'зимнее меню перенеси на пятницу',
    answers: edited('Зимнее меню', { due_date: dayIn(daysTo(FRIDAY)) }),
    rows: { 'Зимнее меню': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'вернули сыроварне 15 тысяч с карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({ quantity_change: 15_000, debt_asset_id: ref('Долг сыроварне'), cash_asset_id: ref('Карта') }),
    ]),
    rows: {
      '+consumed Карта': { amount: 15_000 },
      '+consumed Долг сыроварне': { amount: 15_000 },
      Карта: { quantity: 81_000 },
      'Долг сыроварне': { quantity: 23_000 },
    },
  },
  {
    said: 'в правила для курьеров допиши: звонить клиенту за 10 минут',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила для курьеров', {
        content: '<p>Проверять заказ перед выездом.</p><p>Звонить клиенту за 10 минут.</p>',
      }),
    ]),
    rows: {
      'Правила для курьеров': {
        text: '<p>Проверять заказ перед выездом.</p><p>Звонить клиенту за 10 минут.</p>',
      },
    },
  },
  {
    said: 'скутер починили!',
    answers: edited('Починить скутер', { status: 'done' }),
    rows: { 'Починить скутер': { status: 'done' } },
  },
  {
    said: 'на что из кассы уходили деньги?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        ({ ref }) => ({
          entity: 'inventory_events',
          operation: 'list',
          asset_id: ref('Касса'),
          event_types: ['issued', 'consumed'],
        }),
      ]),
      conclude(/Бензин для скутера/, 'На бензин для скутера 3200 ₽ и на такси повару 1500 ₽.'),
    ],
    reads: /бензин.*такси|такси.*бензин/is,
  },
];

/**
 * Many first replies here would change the wrong thing, and the rows show what must hold in the
 * end. Setting the sauce to 12 would drop the 20 already there, where 32 is wanted. Mode 'add'
 * would leave two people on the hood task, and the row names one. The amount '-3' must become a
 * write-off of 3, taking 7 to 4. The lemonade case asks for a new shelf, with quantity 0 sent
 * among blank fields. For the winter menu a single new step is sent and three are expected. A
 * spoken "done" with no call has to be followed by the update that brings flour from 75 to 60.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'привизли томатный соус 12 литров',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Томатный соус', {
          name: 'Томатный соус',
          category: '',
          quantity: 12,
          unit: 'л',
          status: 'available',
          description: '',
          serial_number: '',
          section_name: 'Кухня',
        }),
      ]),
      moved('Томатный соус', 'received', 12),
    ],
    rows: { '+received Томатный соус': { amount: 12 }, 'Томатный соус': { quantity: 32 } },
  },
  {
    said: 'вытяжку пусть Дарья проверит а не Руслан',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Проверить вытяжку', { assignee_names: 'Дарья Зимина', mode: 'add' })]),
      call(['UPDATE_TASK_ASSIGNEES', task('Проверить вытяжку', { assignee_names: 'Дарья Зимина', mode: 'replace' })]),
    ],
    rows: { 'Проверить вытяжку': { people: 'Дарья Зимина', status: 'todo' } },
  },
  {
    said: 'выкинули три кило шампиньонов, заплесневели',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'written_off',
        quantity_change: '-3',
        asset_id: ref('Шампиньоны'),
        source_location: '',
        target_location: '',
        note: 'заплесневели',
      }),
    ]),
    rows: { '+written_off Шампиньоны': { amount: 3 }, Шампиньоны: { quantity: 4 } },
  },
  {
    said: 'напомни мне в четверг позвонить в санэпидстанцию',
    answers: [
      create('Позвонить в санэпидстанцию', { assignee_name: 'мне', due_date: 'четверг' }),
      create('Позвонить в санэпидстанцию', { assignee_name: 'Анна Крылова', due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { '+task Позвонить в санэпидстанцию': { people: 'Анна Крылова', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'так, коробки я заказала',
    answers: [
      written(
        ({ ref }) =>
          `Отлично! Отмечаю задачу выполненной.\n<tool_call>\n{"name": "UPDATE_TASK_DRAFT", "arguments": {"id": "${ref('Заказать коробки')}", "status": "completed"}}\n</tool_call>`,
      ),
      edited('Заказать коробки', { status: 'done' }),
    ],
    rows: { 'Заказать коробки': { status: 'done' } },
  },
  {
    said: 'с кассы на карту 15 тысяч перекинь',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'transferred',
        quantity_change: 15_000,
        asset_id: ref('Касса'),
        source_location: 'Касса',
        target_location: 'Карта',
      }),
    ]),
    rows: {
      '+consumed Касса': { amount: 15_000 },
      '+received Карта': { amount: 15_000 },
      Касса: { quantity: 12_500 },
      Карта: { quantity: 111_000 },
    },
  },
  {
    said: 'сколько ушло на бензин?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          date_field: '',
          from: '',
          to: '',
          event_type: 'consumed',
          event_types: [],
          asset_name: 'бензин',
        },
      ]),
      conclude(/на бензин\?.*3\s?200/s, 'На бензин ушло 3200 рублей.'),
    ],
    reads: /3\s?200/,
  },
  {
    said: 'в рецепт теста добавь: дрожжи 7 г',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Рецепт теста', { title: '', subtitle: '', content: 'Дрожжи 7 г', format: '', parent_id: '' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Рецепт теста', { content: '<p>Мука 1 кг, вода 600 г, соль 25 г.</p><p>Дрожжи 7 г</p>' }),
      ]),
    ],
    rows: { 'Рецепт теста': { text: '<p>Мука 1 кг, вода 600 г, соль 25 г.</p><p>Дрожжи 7 г</p>' } },
  },
  {
    said: 'заведи ещё охотничьи колбаски, 4 кг, лежат в холодильной камере',
    answers: call([
      'CREATE_ASSET_DRAFT',
      {
        name: 'Охотничьи колбаски',
        category: '',
        quantity: '4 кг',
        unit: '',
        status: '',
        description: '',
        serial_numbers: [],
        section_id: 'холодильная камера',
        min_quantity: 0,
      },
    ]),
    rows: { '+item Охотничьи колбаски': { quantity: 4, unit: 'кг', shelf: 'Холодильная камера' } },
  },
  {
    said: 'а моцареллу мы списывали?',
    answers: [
      moved('Моцарелла', 'written_off', 2, { note: 'просрочена' }),
      say('Да, списали 2 кг моцареллы: просрочена.'),
    ],
    reads: /просроч/i,
  },
  {
    said: 'Руслану собрать заявку на продукты. пункты мука, сыр, томаты',
    answers: [
      create('Собрать заявку на продукты', { assignee_name: 'Руслану', checklist: ['Мука', 'Сыр', 'Томаты'] }),
      create('Собрать заявку на продукты', {
        assignee_name: 'Руслан Ахметов',
        checklist: [{ text: 'Мука' }, { text: 'Сыр' }, { text: 'Томаты' }],
      }),
    ],
    rows: { '+task Собрать заявку на продукты': { people: 'Руслан Ахметов', steps: ['Мука', 'Сыр', 'Томаты'] } },
  },
  {
    said: 'отчёт по кассе Даша сдала, закрывай',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Сдать отчёт по кассе', { ...EMPTY_TASK, title: 'Сдать отчёт по кассе', status: 'done' }),
    ]),
    rows: { 'Сдать отчёт по кассе': { status: 'done' } },
  },
  {
    said: 'удали задачу про второго повара',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: ['Найти второго повара'], all: true }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Найти второго повара')] })]),
    ],
    rows: { 'Найти второго повара': null },
  },
  {
    said: 'сколько соли в рецепте теста?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'documents', operation: 'count', search: 'соль' }]),
      conclude(/соль 25 г/, 'В рецепте 25 г соли.'),
    ],
    reads: /25/,
  },
  {
    said: 'поставь задачу купить огнетушитель, приоритет высокий',
    answers: written(() => 'CREATE_TASK_DRAFT(title="Купить огнетушитель", priority="high", due_date="")'),
    rows: { '+task Купить огнетушитель': { priority: 'high' } },
  },
  {
    said: 'отдали 9 тыщ за уборку из кассы',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'issued',
          quantity_change: '9 000 ₽',
          asset_id: 'Касса',
          note: '[Статья: Уборка] [Контрагент: ] за уборку',
          asset_kind: '',
          unit: '',
        },
      ]),
      paid('Касса', 'issued', 9000, 'За уборку'),
    ],
    rows: { '+issued Касса': { amount: 9000 }, Касса: { quantity: 18_500 } },
  },
  {
    said: 'лимонад теперь лежит в холодильной камере',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Лимонад', { name: '', quantity: 0, unit: '', description: '', section_id: 'Холодильная камера' }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Лимонад', { section_name: 'Холодильная камера' })]),
    ],
    rows: { Лимонад: { shelf: 'Холодильная камера' } },
  },
  {
    said: 'в зимнее меню добавь пункт сфотографировать блюда',
    answers: edited('Зимнее меню', { checklist: [{ text: 'Сфотографировать блюда', done: false }] }),
    rows: { 'Зимнее меню': { steps: ['Выбрать пиццы', 'Посчитать цены', 'Сфотографировать блюда'] } },
  },
  {
    said: 'вернули сыроварне 8 тысяч долга, с карты',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: 8000,
          asset_id: ref('Карта'),
          target_location: 'Сыроварня',
          note: 'Возврат долга',
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({ quantity_change: 8000, debt_asset_id: ref('Долг сыроварне'), cash_asset_id: ref('Карта') }),
      ]),
    ],
    rows: {
      '+consumed Карта': { amount: 8000 },
      '+consumed Долг сыроварне': { amount: 8000 },
      Карта: { quantity: 88_000 },
      'Долг сыроварне': { quantity: 30_000 },
    },
  },
  {
    said: 'пересчитали муку, её 60 кг',
    answers: [
      say('Готово, обновила остаток: муки для пиццы 60 кг.'),
      call(['UPDATE_ASSET_DRAFT', item('Мука для пиццы', { quantity: 60 })]),
    ],
    rows: { 'Мука для пиццы': { quantity: 60 } },
  },
];

/**
 * Both lists reuse the card, the cash box and the dairy debt, and each case restarts from the
 * space: repaying 15 000 leaves a debt of 23 000 in the first list, and repaying 8000 leaves 30
 * 000 in the second, each from 38 000. Were the results carried over, the second debt would be 15
 * 000 and its card balance would not be 88 000. Titles act as keys throughout, so renaming an
 * item, account, task or document here has to be repeated in ref calls, in replies that name it
 * directly and in row keys.
 */
export const PIZZERIA: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
