/*
 * Sets out a theatre's starting records and the conversations held over them, and exports both as
 * one Place. Each case pairs what a person says with the answers of a played model, and with the
 * changed rows or the words that must come out. The answers are functions of the request, so
 * record ids can be looked up by name in what it shows. Nothing here runs the cases; records,
 * answers and expected rows are tied only by equal spelling, so a renamed record has to be renamed
 * in all of them.
 */
import { dayIn } from '../company.ts';
import { call, type Seen, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, THURSDAY, TUESDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * The result is spread into the third element of a task, beside dueIn, because a description is
 * one more field there and has no place of its own in the tuple. The posters' text has two halves
 * that a later request treats differently: А2 becomes А1, while «50 штук» must survive. The played
 * answer keeps that half only when it finds «50 штук» in the request, so new wording in SPACE
 * needs the same change in that search and in the expected text.
 */
const described = (description: string) => ({ description });

/**
 * The expected rows are reckoned from these figures, not from what the case before left: Касса
 * starts at 54 000, so one case moves out 15 000 and expects 39 000, another moves out 5000 and
 * expects 49 000. The earlier issue of 10 candles is already outside the 60: issuing 12 more
 * expects 48, not 38. The extinguishers have neither assignee nor date, so that requests can give
 * them both; undefined only holds the tuple's place. Глеб has the curtain alone, and the case that
 * asks for his tasks relies on it: its reply must not name posters or costume.
 */
const SPACE: Space = {
  staff: ['Лидия Фомина', 'Глеб Нечаев'],
  shelves: ['Костюмерная', 'Реквизиторская', 'Буфет'],
  goods: [
    ['Плащ бархатный', 6, 'шт', 'Костюмерная'],
    ['Парик седой', 4, 'шт', 'Костюмерная'],
    ['Грим телесный', 12, 'шт', 'Костюмерная', { min_quantity: 5 }],
    ['Свечи', 60, 'шт', 'Реквизиторская'],
    ['Шпага бутафорская', 8, 'шт', 'Реквизиторская'],
    ['Батарейки АА', 48, 'шт', 'Реквизиторская', { min_quantity: 20 }],
    ['Программки', 300, 'шт', 'Буфет'],
    ['Лимонад', 70, 'бут', 'Буфет'],
    ['Прожектор', 5, 'шт', 'Реквизиторская', { category: 'tool' }],
  ],
  accounts: { Касса: 54_000, 'Расчётный счёт': 410_000 },
  debts: { 'Долг типографии': 18_000 },
  moves: [['Свечи', 'issued', 10, { source_location: 'Реквизиторская', note: 'на репетицию' }]],
  tasks: [
    ['Починить занавес', 'Глеб Нечаев', { dueIn: 4, priority: 'high' }],
    ['Сшить костюм короля', 'Лидия Фомина', { dueIn: 8, steps: ['Снять мерки', 'Раскроить'] }],
    ['Напечатать афиши', 'Анна Крылова', { dueIn: 2, ...described('Формат А2, 50 штук') }],
    ['Проверить огнетушители', undefined, {}],
    ['Составить график репетиций', 'Анна Крылова', { dueIn: -2 }],
  ],
  documents: { 'Правила для зрителей': '<p>Вход после третьего звонка закрыт.</p>' },
};

/** Only what the request shows can be repeated in an edit. */
const shown = (seen: Seen, ...steps: string[]) => steps.filter((text) => seen.text.includes(text));

/**
 * Each case here has a single answer, which also stands for any further turn. A date is worked out
 * when the module loads, by the same helpers for answer and row, so both name one day. daysTo
 * gives 1 to 7, never 0: for THURSDAY, 4, a Wednesday gives (4 - 3 + 6) % 7 + 1 = 1, and a
 * Thursday gives 7, a week later. The costume's checklist is sent whole, old steps before the new
 * one; shown drops a step that the request doesn't contain. Paying the debt lowers both records:
 * 410 000 to 400 000 and 18 000 to 8000.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Лимонада привезли ещё 24 бутылки',
    answers: moved('Лимонад', 'received', 24, { target_location: 'Буфет' }),
    rows: { '+received Лимонад': { amount: 24 }, Лимонад: { quantity: 94 } },
  },
  {
    said: 'Занавес Глеб починил, заменил два троса. Закрывай',
    answers: call(
      ['ADD_TASK_COMMENT', task('Починить занавес', { content: 'Глеб починил занавес, заменил два троса' })],
      ['UPDATE_TASK_DRAFT', task('Починить занавес', { status: 'done' })],
    ),
    rows: { '+comment Починить занавес': {}, 'Починить занавес': { status: 'done' } },
  },
  {
    said: 'Огнетушители пусть проверит Глеб до четверга',
    answers: edited('Проверить огнетушители', { assignee_name: 'Глеб Нечаев', due_date: dayIn(daysTo(THURSDAY)) }),
    rows: { 'Проверить огнетушители': { people: 'Глеб Нечаев', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Сколько у нас шпаг и свечей?',
    answers: say('Шпаг 8, свечей 60.'),
    reads: /Шпаг 8, свечей 60/,
  },
  {
    said: 'Отдали типографии 10 тысяч с расчётного',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 10_000,
        debt_asset_id: ref('Долг типографии'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг типографии': { amount: 10_000 },
      'Расчётный счёт': { quantity: 400_000 },
      'Долг типографии': { quantity: 8000 },
    },
  },
  {
    said: 'В костюм короля добавь пункт «Примерка»',
    answers: call([
      'UPDATE_TASK_DRAFT',
      (seen) => ({
        id: seen.ref('Сшить костюм короля'),
        checklist: [...shown(seen, 'Снять мерки', 'Раскроить'), 'Примерка'].map((text) => ({ text })),
      }),
    ]),
    rows: { 'Сшить костюм короля': { steps: ['Снять мерки', 'Раскроить', 'Примерка'] } },
  },
  {
    said: 'В афишах поправь формат: А1, а не А2',
    answers: call([
      'UPDATE_TASK_DRAFT',
      (seen) => ({
        id: seen.ref('Напечатать афиши'),
        description: seen.text.includes('50 штук') ? 'Формат А1, 50 штук' : 'Формат А1',
      }),
    ]),
    rows: { 'Напечатать афиши': { text: 'Формат А1, 50 штук' } },
  },
  {
    said: 'Перекинь 15 тысяч из кассы на расчётный',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({
        from_asset_id: ref('Касса'),
        to_asset_id: ref('Расчётный счёт'),
        quantity_change: 15_000,
      }),
    ]),
    rows: {
      '+consumed Касса': { amount: 15_000 },
      '+received Расчётный счёт': { amount: 15_000 },
      Касса: { quantity: 39_000 },
      'Расчётный счёт': { quantity: 425_000 },
    },
  },
];

/** Every third model repeats itself when its answer comes back; the others mend it. */
const SLIPS: RequestCase[] = [
  {
    said: 'Выдай Лидии два бархатных плаща',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'выдача', quantity_change: '2', asset_id: 'Плащ бархатный', target_location: 'Лидия' },
      ]),
      moved('Плащ бархатный', 'issued', 2, { target_location: 'Лидия Фомина' }),
    ],
    rows: { '+issued Плащ бархатный': { amount: 2 }, 'Плащ бархатный': { quantity: 4 } },
  },
  {
    said: 'Починку занавеса перенеси на вторник',
    answers: [
      edited('Починить занавес', {
        title: 'Починить занавес',
        description: '',
        priority: '',
        due_date: dayIn(daysTo(TUESDAY)),
        assignee_name: '',
        estimated_hours: 0,
        checklist: [],
        depends_on: [],
        status: '',
      }),
      edited('Починить занавес', { due_date: dayIn(daysTo(TUESDAY)) }),
    ],
    rows: { 'Починить занавес': { due: due(daysTo(TUESDAY)) } },
  },
  {
    said: 'Программок допечатали, ещё 150',
    answers: call(['UPDATE_ASSET_DRAFT', item('Программки', { quantity: 150 })]),
    rows: { '+received Программки': { amount: 150 }, Программки: { quantity: 450 } },
  },
  {
    said: 'Скинь 5000 из кассы на расчётный счёт',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Касса', 'transferred', 5000, { source_location: 'Касса', target_location: 'Расчётный счёт' }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Расчётный счёт'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Расчётный счёт': { amount: 5000 },
      Касса: { quantity: 49_000 },
      'Расчётный счёт': { quantity: 415_000 },
    },
  },
  {
    said: 'Добавь задачу прослушать новых актёров, в субботу в 12',
    answers: [
      written(
        () =>
          `<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Прослушать новых актёров", "due_date": "${dayIn(daysTo(SATURDAY))} 12:00"}}`,
      ),
      create('Прослушать новых актёров', { due_date: `${dayIn(daysTo(SATURDAY))}T12:00` }),
    ],
    rows: { '+task Прослушать новых актёров': { due: `${dayIn(daysTo(SATURDAY))} 09:00` } },
  },
  {
    said: 'Убери срок у афиш',
    answers: edited('Напечатать афиши', { due_date: null }),
    rows: { 'Напечатать афиши': { due: null } },
  },
  {
    said: 'Сколько батареек осталось?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory', operation: 'sum', name: 'батарейки' }]),
      say('Батареек осталось 48.'),
    ],
    reads: /48/,
  },
  {
    said: 'Одна шпага сломалась, спиши',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        // The small number is typed in Latin letters.
        ({ ref }) => ({
          event_type: 'written_off',
          quantity_change: -1,
          asset_id: ref('Шпага бутафорская')?.replace('с', 'c'),
          note: 'сломалась',
        }),
      ]),
      moved('Шпага бутафорская', 'written_off', 1, { note: 'сломалась' }),
    ],
    rows: { '+written_off Шпага бутафорская': { amount: 1 }, 'Шпага бутафорская': { quantity: 7 } },
  },
  {
    said: 'Удали задачу про огнетушители',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Проверить огнетушители')], all: true })]),
    rows: { 'Проверить огнетушители': null },
  },
  {
    said: 'На спектакль выдали 12 свечей',
    answers: [
      written(
        ({ ref }) =>
          `Сейчас запишу.\n\`\`\`json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "issued", "quantity_change": 12, "asset_id": "${ref('Свечи')}"}}\n\`\`\``,
      ),
      moved('Свечи', 'issued', 12),
    ],
    rows: { '+issued Свечи': { amount: 12 }, Свечи: { quantity: 48 } },
  },
  {
    said: 'Костюм короля теперь шьёт Глеб',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Сшить костюм короля', { assignee_ids: ['Глеб'], mode: 'replace' })]),
      call(['UPDATE_TASK_ASSIGNEES', task('Сшить костюм короля', { assignee_names: 'Глеб Нечаев', mode: 'replace' })]),
    ],
    rows: { 'Сшить костюм короля': { people: 'Глеб Нечаев', status: 'todo' } },
  },
  {
    // Nobody has said what it is about: the assistant has to ask.
    said: 'Напиши письмо директору дворца культуры',
    answers: call(['GENERATE_DOCUMENT', { title: 'Письмо директору дворца культуры', format: 'docx', content: '' }]),
    reads: /о ч[её]м|текст|содержан|что (в н[её]м |мне )?(на)?писать/i,
  },
  {
    said: 'В правилах для зрителей поправь: вход закрыт после второго звонка',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Правила для зрителей', {
          title: '',
          subtitle: '',
          content: '<p>Вход после второго звонка закрыт.</p>',
          format: '',
          parent_id: '',
          parent_title: '',
        }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Правила для зрителей', { content: '<p>Вход после второго звонка закрыт.</p>' }),
      ]),
    ],
    rows: { 'Правила для зрителей': { text: '<p>Вход после второго звонка закрыт.</p>' } },
  },
  {
    said: 'Афиши напечатали',
    answers: [
      say('Отлично! Отметила задачу «Напечатать афиши» выполненной.'),
      edited('Напечатать афиши', { status: 'done' }),
    ],
    rows: { 'Напечатать афиши': { status: 'done' } },
  },
  {
    said: 'Заведи в реквизиторской фонари, 6 штук',
    answers: call([
      'CREATE_ASSET_DRAFT',
      {
        name: 'Фонари',
        category: '',
        quantity: '6 шт',
        unit: '',
        description: '',
        serial_numbers: [],
        section_id: 'Реквизиторская',
        min_quantity: 0,
      },
    ]),
    rows: { '+item Фонари': { quantity: 6, shelf: 'Реквизиторская' } },
  },
  {
    said: 'Какие задачи у Глеба?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee_id: 'Глеб', status: '' }]),
      say('У Глеба одна задача: «Починить занавес».'),
    ],
    reads: /Починить занавес/,
    readsNot: /афиши|костюм/i,
  },
  {
    said: 'Купили краску для декораций на 3200, из кассы',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '3 200 ₽', asset_name: 'касса', note: 'краска для декораций' },
      ]),
      paid('Касса', 'issued', 3200, 'Краска для декораций'),
    ],
    rows: { '+issued Касса': { amount: 3200 }, Касса: { quantity: 50_800 } },
  },
  {
    said: 'Огнетушители проверит Лидия, в среду в десять утра',
    answers: edited('Проверить огнетушители', {
      assignee_name: 'Лидии',
      due_date: `${dayIn(daysTo(WEDNESDAY))}T10:00:00Z`,
    }),
    rows: { 'Проверить огнетушители': { people: 'Лидия Фомина', due: `${dayIn(daysTo(WEDNESDAY))} 07:00` } },
  },
  {
    said: 'Грим телесный переименуй в «Грим светлый»',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Грим телесный', {
          name: 'Грим светлый',
          category: '',
          quantity: 0,
          unit: '',
          status: 'available',
          description: '',
          section_name: '',
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Грим телесный', { name: 'Грим светлый' })]),
    ],
    rows: { 'Грим телесный': { name: 'Грим светлый' } },
  },
  {
    said: 'Привезли ещё 3 седых парика',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Парик седой', quantity: 3, unit: 'шт', section_name: 'Костюмерная', category: 'реквизит' },
      ]),
      moved('Парик седой', 'received', 3, { target_location: 'Костюмерная' }),
    ],
    rows: { '+received Парик седой': { amount: 3 }, 'Парик седой': { quantity: 7 } },
  },
];

/**
 * In slips, a list plays one answer per turn: a faulty one and then its correction, or, for the
 * batteries and Глеб's tasks, a query and then the words. A single answer has no correction to
 * follow, so the expected rows must come from that call itself: quantity 150 for programmes
 * expects 150 received and 300 + 150 = 450, and «6 шт» expects 6. Times are expected three hours
 * earlier in the records: 12:00 as 09:00, and 10:00 as 07:00 even with a Z. A null row stands for
 * a removed record, and a renamed one stays keyed by its old name.
 */
export const THEATRE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
