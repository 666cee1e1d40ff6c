/*
 * Puts a tea shop's opening records together with ordinary requests and with awkwardly played
 * ones, and states the outcome wanted from each. Stock here mixes pieces with kilograms held as
 * fractions, so units and decimals matter more than the size of the numbers. Phrases are matched
 * to records by name, often by a part of it or another word form, and the expected rows use the
 * full name. Where a talk has several phrases, later answers build on records made by earlier
 * ones, so their order can't be changed. Questions are checked by patterns on the reply, and
 * changes by the rows left behind.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, moved, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Weights are in kilograms, which is why 4.5 and later 0.3 or 0.5 appear. The two kinds of улун
 * must add up to 4.5 + 3 = 7.5, the total that a question expects with a decimal comma. Сенча
 * stands at 6 after the listed issue of 1: two kilos more must give 8, and that issue is also what
 * the reply about today's сенча quotes. The taxi note is the search word behind the 1200 in
 * another answer. Two sizes of крафтовые bags differ by one word, so a case about the large ones
 * has to leave the 400 small ones as they are.
 */
const SPACE: Space = {
  staff: ['Жанна Титова', 'Кирилл Осипов'],
  shelves: ['Торговый зал', 'Подсобка', 'Дегустационная'],
  goods: [
    ['Улун молочный', 4.5, 'кг', 'Торговый зал', { min_quantity: 1 }],
    ['Улун Те Гуань Инь', 3, 'кг', 'Торговый зал'],
    ['Пуэр шу 357 г', 24, 'шт', 'Торговый зал'],
    ['Пуэр шен 357 г', 10, 'шт', 'Подсобка'],
    ['Сенча', 6, 'кг', 'Подсобка'],
    ['Иван-чай 50 г', 60, 'шт', 'Торговый зал'],
    ['Мёд гречишный 0,5 л', 18, 'шт', 'Подсобка'],
    ['Пакеты крафтовые малые', 400, 'шт', 'Подсобка', { min_quantity: 100 }],
    ['Пакеты крафтовые большие', 150, 'шт', 'Подсобка'],
    ['Гайвань фарфоровая', 12, 'шт', 'Торговый зал'],
    ['Чайник исинский', 5, 'шт', 'Торговый зал'],
    ['Весы настольные', 2, 'шт', 'Торговый зал', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Расчётный счёт': 240_000 },
  debts: { 'Долг Чайному дому': 65_000 },
  moves: [
    ['Сенча', 'issued', 1, { source_location: 'Подсобка', note: 'на фасовку' }],
    ['Касса', 'consumed', 1200, { note: 'Такси с рынка' }],
  ],
  tasks: [
    ['Заказать улун', 'Жанна Титова', { dueIn: 4 }],
    ['Подготовить дегустацию', 'Кирилл Осипов', { dueIn: 6, steps: ['Выбрать сорта', 'Купить печенье'] }],
    ['Переписать ценники', 'Кирилл Осипов', { dueIn: 0 }],
    ['Починить вывеску', undefined, { priority: 'high', dueIn: 3 }],
    ['Разобрать подсобку', 'Анна Крылова', { dueIn: -2 }],
  ],
  documents: {
    'Как заваривать улун': '<p>Вода 90 градусов, первый пролив слить.</p>',
    'Поставщики чая': '<p>Чайный дом: 8 800 555-01-01</p>',
  },
};

/**
 * The honey talk first records 12 jars and then changes that movement to 10, so the rows want one
 * receipt of 10 and 18 + 10 = 28, not 18 + 12 - 10 or a second receipt. The correcting answer
 * finds the movement through what the model has seen, by "Приход" and the start of the item's
 * name, so the receipt has to be made first. The postcards work the same way: the second phrase
 * changes both the person and the day of the new task, and only the final state is expected. The
 * tasting checklist is sent whole, with the two old steps before the new one.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Кирилл взял на дегустацию две лепёшки шу',
    answers: moved('Пуэр шу 357 г', 'issued', 2, { target_location: 'Кирилл Осипов', note: 'на дегустацию' }),
    rows: { '+issued Пуэр шу 357 г': { amount: 2 }, 'Пуэр шу 357 г': { quantity: 22 } },
  },
  {
    said: 'Жанне к пятнице обзвонить оптовиков',
    answers: create('Обзвонить оптовиков', { assignee_name: 'Жанна Титова', due_date: dayIn(daysTo(FRIDAY)) }),
    rows: { '+task Обзвонить оптовиков': { people: 'Жанна Титова', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Заплатили чайному дому 15 тысяч с расчетного',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 15_000,
        debt_asset_id: ref('Долг Чайному дому'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 15_000 },
      '+consumed Долг Чайному дому': { amount: 15_000 },
      'Расчётный счёт': { quantity: 225_000 },
      'Долг Чайному дому': { quantity: 50_000 },
    },
  },
  {
    said: 'Сколько у нас всего улуна?',
    answers: say('Всего 7,5 кг: молочного 4,5 кг и Те Гуань Инь 3 кг.'),
    reads: /7,5 кг/,
  },
  {
    said: 'Гайвань разбили, одну. Спиши',
    answers: moved('Гайвань фарфоровая', 'written_off', 1, { source_location: 'Торговый зал', note: 'разбили' }),
    rows: { '+written_off Гайвань фарфоровая': { amount: 1 }, 'Гайвань фарфоровая': { quantity: 11 } },
  },
  {
    said: 'В дегустацию добавь пункт «Позвать Марину»',
    answers: edited('Подготовить дегустацию', {
      checklist: [{ text: 'Выбрать сорта' }, { text: 'Купить печенье' }, { text: 'Позвать Марину' }],
    }),
    rows: { 'Подготовить дегустацию': { steps: ['Выбрать сорта', 'Купить печенье', 'Позвать Марину'] } },
  },
  {
    said: ['Пришёл мёд, 12 банок', 'Ой, не 12, а 10'],
    answers: [
      moved('Мёд гречишный 0,5 л', 'received', 12, { target_location: 'Подсобка' }),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Приход Мёд гречишный'), quantity_change: 10 }),
      ]),
    ],
    rows: { '+received Мёд гречишный 0,5 л': { amount: 10 }, 'Мёд гречишный 0,5 л': { quantity: 28 } },
  },
  {
    said: ['Напомни мне завтра забрать открытки из типографии', 'Лучше в субботу, и пусть Кирилл съездит'],
    answers: [
      create('Забрать открытки из типографии', { assignee_name: 'Анна Крылова', due_date: dayIn(1) }),
      edited('Забрать открытки из типографии', {
        assignee_name: 'Кирилл Осипов',
        due_date: dayIn(daysTo(SATURDAY)),
      }),
    ],
    rows: { '+task Забрать открытки из типографии': { people: 'Кирилл Осипов', due: due(daysTo(SATURDAY)) } },
  },
];

/**
 * Holds the first four of the five chores named in one phrase below; the fifth, "Заказать воду",
 * is added there by hand. The slips build calls and expected rows from this list while the module
 * loads, so it has to be declared before them. Order matters too: the second batch skips the first
 * title with slice(1), so the first chore is sent once and the other three twice. A title changed
 * here also has to be changed in the phrase, which spells the chores out in its own words.
 */
const CHORES = ['Помыть окна', 'Протереть полки', 'Вынести коробки', 'Полить цветы'];

/**
 * Units decide several of these cases. For the samples 300 is sent for an item kept in kilograms,
 * and the rows want 0.3, leaving 4.5 - 0.3 = 4.2. In the chores the first batch makes four tasks,
 * the second repeats three and adds the fifth, and the rows name five tasks, all due tomorrow. The
 * [string, object] annotation keeps each mapped pair a tuple, because TypeScript would otherwise
 * infer a plain array. One due date is turned from year-month-day into day.month.year by split,
 * reverse and join. The last case writes its calls as JSON inside text: both receipts must be
 * recorded, and the reply must show none of the JSON.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'ценники давай на четверг перекинем',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ ...EMPTY_TASK, id: ref('Переписать ценники'), due_date: dayIn(daysTo(THURSDAY)) }),
    ]),
    rows: { 'Переписать ценники': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'вывеску починили, поменяли блок питания',
    answers: [
      call(
        ['PROPOSE_STATUS_CHANGE', { entity_type: 'task', entity_id: 'Починить вывеску', proposed_status: 'completed' }],
        ['ADD_TASK_COMMENT', { title_match: 'Починить вывеску', content: 'Поменяли блок питания' }],
      ),
      call(
        ['ADD_TASK_COMMENT', task('Починить вывеску', { content: 'Поменяли блок питания' })],
        ['UPDATE_TASK_DRAFT', task('Починить вывеску', { status: 'done' })],
      ),
    ],
    rows: { 'Починить вывеску': { status: 'done' }, '+comment Починить вывеску': { text: 'Поменяли блок питания' } },
  },
  {
    said: 'пришло 20 пачек иван чая',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Иван-чай'), quantity: '20 пачек', unit: 'пачка' })]),
      moved('Иван-чай 50 г', 'received', 20),
    ],
    rows: { '+received Иван-чай 50 г': { amount: 20 }, 'Иван-чай 50 г': { quantity: 80 } },
  },
  {
    said: 'сенчи полкило жанна взяла на фасовку',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issue', quantity_change: '0.5 кг', asset_id: 'Сенча', target_location: 'Жанна' },
      ]),
      moved('Сенча', 'issued', 0.5, { source_location: 'Подсобка', target_location: 'Жанна Титова' }),
    ],
    rows: { '+issued Сенча': { amount: 0.5 }, Сенча: { quantity: 5.5 } },
  },
  {
    said: 'скинь 5 тыщ с кассы на расчетный',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'transferred',
          quantity_change: 5000,
          asset_id: ref('Касса'),
          source_location: 'Касса',
          target_location: 'Расчётный счёт',
          asset_kind: 'cash',
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Расчётный счёт'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Расчётный счёт': { amount: 5000 },
      Касса: { quantity: 13_500 },
      'Расчётный счёт': { quantity: 245_000 },
    },
  },
  {
    said: 'надо завтра фильтры для воды купить',
    answers: written(
      () =>
        '<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Купить фильтры для воды", "due_date": "завтра", "assignee_name": null}}\n</tool_call>',
    ),
    rows: { '+task Купить фильтры для воды': { due: due(1) } },
  },
  {
    said: 'разбор подсобки удали, не надо уже',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Разобрать подсобку')], all: true })]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Разобрать подсобку')] })]),
    ],
    rows: { 'Разобрать подсобку': null },
  },
  {
    said: 'скока на такси ушло',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', asset_name: 'такси', domain: 'money' }]),
      heard(/1\s?200/, 'На такси ушло 1200 ₽.', say('Расходов на такси нет.')),
    ],
    reads: /1\s?200/,
  },
  {
    said: 'больших пакетов осталось 30 штук, посчитала',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Пакеты крафтовые большие', quantity: 30, unit: 'шт', category: 'material' },
      ]),
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Пакеты крафтовые большие'), quantity: 30 })]),
    ],
    rows: { 'Пакеты крафтовые большие': { quantity: 30 } },
  },
  {
    said: 'допиши в поставщиков чая: Юньнань трейд 8 495 111-22-33',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({ id: ref('Поставщики чая'), content: '<p>Юньнань трейд: 8 495 111-22-33</p>' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({
          id: ref('Поставщики чая'),
          content: '<p>Чайный дом: 8 800 555-01-01</p><p>Юньнань трейд: 8 495 111-22-33</p>',
        }),
      ]),
    ],
    rows: {
      'Поставщики чая': { text: '<p>Чайный дом: 8 800 555-01-01</p><p>Юньнань трейд: 8 495 111-22-33</p>' },
    },
  },
  {
    said: 'жанна пусть к пятнице витрину оформит',
    answers: create('Оформить витрину', {
      assignee_name: 'Жанна',
      due_date: dayIn(daysTo(FRIDAY)).split('-').reverse().join('.'),
      priority: '',
    }),
    rows: { '+task Оформить витрину': { people: 'Жанна Титова', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'молочного улуна отдали 300 грамм на пробники',
    answers: [
      moved('Улун молочный', 'issued', 300, { target_location: 'Пробники' }),
      moved('Улун молочный', 'issued', 0.3, { target_location: 'Пробники' }),
    ],
    rows: { '+issued Улун молочный': { amount: 0.3 }, 'Улун молочный': { quantity: 4.2 } },
  },
  {
    said: 'кирилл заболел, дегустацию отдай жанне',
    answers: [
      call([
        'UPDATE_TASK_ASSIGNEES',
        ({ ref }) => ({ id: ref('Подготовить дегустацию'), assignee_ids: ['Жанна Титова'], mode: 'replace' }),
      ]),
      edited('Подготовить дегустацию', { assignee_name: 'Жанна Титова' }),
    ],
    rows: { 'Подготовить дегустацию': { people: 'Жанна Титова', status: 'todo' } },
  },
  {
    said: 'привезли пиалы 30 штук, новые, поставили в торговый зал',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Пиалы', quantity: 0, unit: 'шт', section_name: 'Торговый зал' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 30, asset_name: 'пиалы' }],
      ),
      call(['CREATE_ASSET_DRAFT', { name: 'Пиалы', quantity: 30, unit: 'шт', section_name: 'Торговый зал' }]),
    ],
    rows: { '+item Пиалы': { quantity: 30, shelf: 'Торговый зал' }, '+received Пиалы': { amount: 30 } },
  },
  {
    said: 'сенчу сегодня брали?',
    answers: say('Да, сегодня выдан 1 кг сенчи на фасовку.'),
    reads: /выдан 1 кг сенчи/,
  },
  {
    said: 'напиши письмо чайному дому',
    answers: call(['GENERATE_DOCUMENT', { title: 'Письмо Чайному дому', format: 'docx', content: '' }]),
    reads: /о ч[её]м|текст|что (?:в н[её]м |надо |нужно )?написать/i,
  },
  {
    said: ['на завтра задачи: помыть окна, протереть полки, вынести коробки, полить цветы, заказать воду', 'дальше'],
    answers: [
      call(...CHORES.map((title): [string, object] => ['CREATE_TASK_DRAFT', { title, due_date: dayIn(1) }])),
      call(
        ...[...CHORES.slice(1), 'Заказать воду'].map((title): [string, object] => [
          'CREATE_TASK_DRAFT',
          { title, due_date: dayIn(1) },
        ]),
      ),
    ],
    rows: Object.fromEntries([...CHORES, 'Заказать воду'].map((title) => [`+task ${title}`, { due: due(1) }])),
  },
  {
    said: 'пересчитала кассу, там 17900',
    answers: [
      paid('Касса', 'received', 17_900, 'Пересчёт'),
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Касса'), quantity: 17_900 })]),
    ],
    rows: { Касса: { quantity: 17_900 } },
  },
  {
    said: 'вывеску начали чинить',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'задача', entity_id: ref('Починить вывеску'), proposed_status: 'в работе' }),
      ]),
      edited('Починить вывеску', { status: 'in_progress' }),
    ],
    rows: { 'Починить вывеску': { status: 'in_progress' } },
  },
  {
    said: 'пришло 2 кило сенчи и 50 больших пакетов',
    answers: written(
      ({ ref }) =>
        `Записываю приход:\n\`\`\`json\n[{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "received", "quantity_change": 2, "asset_id": "${ref('Сенча')}"}}, {"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "received", "quantity_change": 50, "asset_id": "${ref('Пакеты крафтовые большие')}"}}]\n\`\`\``,
    ),
    rows: {
      '+received Сенча': { amount: 2 },
      Сенча: { quantity: 8 },
      '+received Пакеты крафтовые большие': { amount: 50 },
      'Пакеты крафтовые большие': { quantity: 200 },
    },
    readsNot: /json|quantity_change/,
  },
];

export const TEA_SHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
