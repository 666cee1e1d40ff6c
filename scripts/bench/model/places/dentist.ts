/*
 * Describes a small dental clinic for the bench: the workspace it starts with, requests whose
 * played answers are right at once, and requests whose played answers slip first or arrive in a
 * loose form. Each case pairs what a user says with the scripted answer and with what must hold
 * afterwards, either changed rows or a pattern the reply has to match. Answers written as
 * functions receive what the model has seen, so ids are looked up at play time instead of being
 * fixed here. Every expected figure is worked out from SPACE, which the two lists share by name.
 */
import { dayIn } from '../company.ts';
import { call, type Seen, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, spokenDay, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, moved, movement, task } from '../usualAnswers.ts';
import { titled, written } from '../weakSlips.ts';

/**
 * Names serve as keys: the cases find items, accounts, shelves and tasks by these exact strings,
 * so renaming one here means renaming it in the cases too. Quantities are what is left after
 * `moves`: masks stand at 25 with an issue of 2 already on record, and receiving 10 is expected to
 * give 35, not 33. No task has a negative `dueIn`, which is what makes the "nothing is overdue"
 * answer true, and just one is due in 1 day, as the question about tomorrow expects. The licence
 * task belongs to someone outside `staff`, the same person the "remind me" case expects.
 */
const SPACE: Space = {
  staff: ['Ольга Рябинина', 'Денис Чалов'],
  shelves: ['Кабинет 1', 'Стерилизационная', 'Кладовка'],
  goods: [
    ['Перчатки нитриловые', 40, 'уп', 'Кладовка', { min_quantity: 15 }],
    ['Маски', 25, 'уп', 'Кладовка'],
    ['Анестетик', 120, 'амп', 'Кабинет 1', { min_quantity: 50 }],
    ['Пломбировочный материал', 18, 'шт', 'Кабинет 1'],
    ['Боры алмазные', 64, 'шт', 'Кабинет 1'],
    ['Крафт-пакеты', 500, 'шт', 'Стерилизационная'],
    ['Дезраствор', 11, 'л', 'Стерилизационная'],
    ['Зубные щётки', 90, 'шт', 'Кладовка'],
    ['Лампа полимеризационная', 2, 'шт', 'Кабинет 1', { category: 'tool' }],
  ],
  accounts: { Касса: 67_000, 'Счёт клиники': 520_000 },
  debts: { 'Долг лаборатории': 75_000 },
  moves: [['Маски', 'issued', 2, { source_location: 'Кладовка', note: 'в регистратуру' }]],
  tasks: [
    ['Обзвонить пациентов', 'Ольга Рябинина', { dueIn: 1 }],
    ['Поверить автоклав', 'Денис Чалов', { priority: 'high', dueIn: 7 }],
    ['Забрать коронки из лаборатории', 'Денис Чалов', { dueIn: 2 }],
    ['Продлить лицензию', 'Анна Крылова', { dueIn: 20, steps: ['Собрать справки', 'Оплатить пошлину'] }],
    ['Повесить новый прейскурант', undefined, {}],
  ],
  documents: { 'Памятка после удаления': '<p>Два часа не есть, сутки не полоскать.</p>' },
};

/** Only what the request shows can be repeated in an edit. */
const shown = (seen: Seen, ...steps: string[]) => steps.filter((text) => seen.text.includes(text));

/**
 * In `rows`, a key with a plus sign names something new, such as a movement or a task, while a
 * bare name is an existing row with its new values. Paying 25 000 to the laboratory is one call
 * but four rows: two movements, the account going from 520 000 to 495 000 and the debt from 75 000
 * to 50 000. The licence edit sends the whole checklist, so the old steps pass through `shown`; a
 * step absent from the seen text is dropped and the expected three steps no longer match. Renaming
 * the shelf must show on all four goods kept there.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Привезли 20 упаковок перчаток и 10 упаковок масок',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Перчатки нитриловые', 'received', 20)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Маски', 'received', 10)],
    ),
    rows: {
      '+received Перчатки нитриловые': { amount: 20 },
      'Перчатки нитриловые': { quantity: 60 },
      '+received Маски': { amount: 10 },
      Маски: { quantity: 35 },
    },
  },
  {
    said: 'Запиши Ольге на среду: обзвонить должников',
    answers: create('Обзвонить должников', { assignee_name: 'Ольга Рябинина', due_date: dayIn(daysTo(WEDNESDAY)) }),
    rows: { '+task Обзвонить должников': { people: 'Ольга Рябинина', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Коронки забрали',
    answers: edited('Забрать коронки из лаборатории', { status: 'done' }),
    rows: { 'Забрать коронки из лаборатории': { status: 'done' } },
  },
  {
    said: 'Что у нас просрочено?',
    answers: say('Просроченных задач нет.'),
    reads: /нет/i,
  },
  {
    said: 'Сколько всего денег у клиники?',
    answers: say('Всего 587 000 ₽: 67 000 в кассе и 520 000 на счёте.'),
    reads: /587/,
  },
  {
    said: 'К продлению лицензии добавь пункт «Подать заявление»',
    answers: call([
      'UPDATE_TASK_DRAFT',
      (seen) => ({
        id: seen.ref('Продлить лицензию'),
        checklist: [...shown(seen, 'Собрать справки', 'Оплатить пошлину'), 'Подать заявление'].map((text) => ({
          text,
        })),
      }),
    ]),
    rows: { 'Продлить лицензию': { steps: ['Собрать справки', 'Оплатить пошлину', 'Подать заявление'] } },
  },
  {
    said: 'Лаборатории заплатили 25 тысяч со счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 25_000,
        debt_asset_id: ref('Долг лаборатории'),
        cash_asset_id: ref('Счёт клиники'),
      }),
    ]),
    rows: {
      '+consumed Счёт клиники': { amount: 25_000 },
      '+consumed Долг лаборатории': { amount: 25_000 },
      'Счёт клиники': { quantity: 495_000 },
      'Долг лаборатории': { quantity: 50_000 },
    },
  },
  {
    said: 'Полку «Кабинет 1» переименуй в «Хирургия»',
    answers: call(['UPDATE_ASSET_SECTION_DRAFT', ({ ref }) => ({ id: ref('Кабинет 1'), name: 'Хирургия' })]),
    rows: {
      'Кабинет 1': { name: 'Хирургия' },
      Анестетик: { shelf: 'Хирургия' },
      'Пломбировочный материал': { shelf: 'Хирургия' },
      'Боры алмазные': { shelf: 'Хирургия' },
      'Лампа полимеризационная': { shelf: 'Хирургия' },
    },
  },
];

/** Every third model repeats itself when its answer comes back; the others mend it. */
const SLIPS: RequestCase[] = [
  {
    said: 'Спиши 15 ампул анестетика, вышел срок',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ type: 'written_off', asset_id: ref('Анестетик'), quantity: 15, comment: 'вышел срок' }),
      ]),
      moved('Анестетик', 'written_off', 15, { note: 'вышел срок' }),
    ],
    rows: { '+written_off Анестетик': { amount: 15 }, Анестетик: { quantity: 105 } },
  },
  {
    said: `Поверку автоклава перенеси на ${spokenDay(19)}`,
    answers: [
      edited('Поверить автоклав', { due_date: spokenDay(19), priority: '', assignee_name: '' }),
      edited('Поверить автоклав', { due_date: dayIn(19) }),
    ],
    rows: { 'Поверить автоклав': { due: due(19) } },
  },
  {
    said: 'Прейскурант пусть повесит Денис',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      { title_match: 'прейскурант', assignee_ids: [], assignee_names: 'Денис', mode: '' },
    ]),
    rows: { 'Повесить новый прейскурант': { people: 'Денис Чалов' } },
  },
  {
    said: 'Что у нас на завтра?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'tasks', operation: 'list', date_field: 'due_date', from: 'завтра', to: 'завтра' },
      ]),
      say('На завтра одна задача: «Обзвонить пациентов», её делает Ольга.'),
    ],
    reads: /Обзвонить пациентов/,
  },
  {
    said: 'Крафт-пакетов пришло 1000',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Крафт-пакеты', { quantity: 1000 })]),
      moved('Крафт-пакеты', 'received', 1000),
    ],
    rows: { '+received Крафт-пакеты': { amount: 1000 }, 'Крафт-пакеты': { quantity: 1500 } },
  },
  {
    said: 'Дезраствора осталось 8 литров',
    answers: moved('Дезраствор', 'issued', 8),
    rows: { Дезраствор: { quantity: 8 } },
  },
  {
    said: 'Заведи задачу заказать воду',
    answers: [
      // The day is an invention.
      create('Заказать воду', {
        description: '',
        priority: 'normal',
        due_date: dayIn(1),
        assignee_name: '',
        estimated_hours: 0,
        checklist: [],
      }),
      create('Заказать воду'),
    ],
    rows: { '+task Заказать воду': {} },
  },
  {
    said: 'Раздали в школе 30 зубных щёток',
    answers: [
      written(
        ({ ref }) =>
          `[{"type": "function", "function": {"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": "{\\"event_type\\": \\"issued\\", \\"quantity_change\\": 30, \\"asset_id\\": \\"${ref('Зубные щётки')}\\"}"}}]`,
      ),
      moved('Зубные щётки', 'issued', 30, { target_location: 'школа' }),
    ],
    rows: { '+issued Зубные щётки': { amount: 30 }, 'Зубные щётки': { quantity: 60 } },
  },
  {
    said: 'Алмазных боров не 64, а 46, исправь',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      item('Боры алмазные', { quantity: '46 шт', status: '', section_id: '', serial_numbers: [] }),
    ]),
    rows: { 'Боры алмазные': { quantity: 46 } },
  },
  {
    // True, though it sounds like work that was done just now.
    said: 'Кто занимается лицензией?',
    answers: say('Задача «Продлить лицензию» назначена Анне Крыловой.'),
    reads: /назначена Анне Крыловой/,
  },
  {
    said: 'Напомни мне завтра в 9 утра позвонить в лабораторию',
    answers: [
      create('Позвонить в лабораторию', { assignee_name: 'я', due_date: `${dayIn(1)}T9:00` }),
      create('Позвонить в лабораторию', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T09:00` }),
    ],
    rows: { '+task Позвонить в лабораторию': { people: 'Анна Крылова', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: 'Воду для кулера оплатили, 1500 со счёта',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: 1500,
        asset_id: '',
        asset_name: 'Счёт',
        asset_kind: 'cash',
        unit: 'руб',
        note: 'Вода для кулера',
      },
    ]),
    rows: { '+issued Счёт клиники': { amount: 1500 }, 'Счёт клиники': { quantity: 518_500 } },
  },
  {
    said: 'Задачу про прейскурант удали',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: ['Повесить новый прейскурант'], all: false }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Повесить новый прейскурант')] })]),
    ],
    rows: { 'Повесить новый прейскурант': null },
  },
  {
    said: 'Памятку после удаления назови «Памятка пациенту»',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Памятка после удаления', { ...titled('Памятка пациенту'), subtitle: '', content: '', parent_id: '' }),
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Памятка после удаления', titled('Памятка пациенту'))]),
    ],
    rows: { 'Памятка после удаления': titled('Памятка пациенту') },
  },
  {
    said: 'Коронки пусть заберёт Ольга, а не Денис',
    answers: edited('Забрать коронки из лаборатории', {
      assignee_name: 'Ольга Рябинина',
      status: 'in_progress',
      due_date: '',
      priority: 'normal',
      description: '',
    }),
    rows: { 'Забрать коронки из лаборатории': { people: 'Ольга Рябинина', status: 'todo' } },
  },
  {
    said: 'Отмени последнюю выдачу масок, её не было',
    answers: [
      call(['DELETE_INVENTORY_EVENT_DRAFT', { id: 'Выдача Маски' }]),
      call(['DELETE_INVENTORY_EVENT_DRAFT', ({ text }) => ({ id: /(о\d+) Выдача Маски/.exec(text)?.[1] })]),
    ],
    // The movement bears the name of its item.
    rows: { Маски: null },
  },
  {
    said: 'Поставь Денису срочную задачу вызвать мастера к креслу',
    answers: [
      create('Вызвать мастера к креслу', { assignee_name: 'Денису', priority: 'срочно' }),
      create('Вызвать мастера к креслу', { assignee_name: 'Денис Чалов', priority: 'high' }),
    ],
    rows: { '+task Вызвать мастера к креслу': { people: 'Денис Чалов', priority: 'high' } },
  },
  {
    said: 'Привезли 20 алмазных боров и новую позицию: слепочная масса, 12 штук',
    answers: call(
      ['CREATE_ASSET_DRAFT', { name: 'Боры алмазные', quantity: 20, unit: 'шт' }],
      ['CREATE_ASSET_DRAFT', { name: 'Слепочная масса', quantity: 12, unit: 'шт' }],
    ),
    rows: {
      '+received Боры алмазные': { amount: 20 },
      'Боры алмазные': { quantity: 84 },
      '+item Слепочная масса': { quantity: 12 },
    },
  },
  {
    said: 'Переведи со счёта в кассу 12 500',
    answers: [
      call([
        'TRANSFER_MONEY',
        {
          from_asset_id: '',
          to_asset_id: '',
          quantity_change: '12 500',
          source_location: 'Счёт клиники',
          target_location: 'Касса',
        },
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Счёт клиники'), to_asset_id: ref('Касса'), quantity_change: 12_500 }),
      ]),
    ],
    rows: {
      '+consumed Счёт клиники': { amount: 12_500 },
      '+received Касса': { amount: 12_500 },
      'Счёт клиники': { quantity: 507_500 },
      Касса: { quantity: 79_500 },
    },
  },
  {
    said: 'Сколько нельзя есть по памятке после удаления?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'documents', operation: 'read', search: 'Памятка после удаления' }]),
      conclude(/Два часа не есть/, 'Два часа.'),
    ],
    reads: /Два часа/i,
  },
];

/**
 * Cases do not build on each other, so each sum starts again from `space`: the clinic account ends
 * at 495 000, 518 500 or 507 500 depending on the case. In `slips`, a pair of answers is the slip
 * and its mended form, while a single answer is expected to come out right as it stands. For
 * instance, "8 litres left" is played as an issue of 8, yet the row wants 8 remaining, not 11 - 8
 * = 3. Creating burs that already exist must become a receipt, 64 + 20 = 84. A reminder for 09:00
 * is expected as 06:00, three hours earlier.
 */
export const DENTIST: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
