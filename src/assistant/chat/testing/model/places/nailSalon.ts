/*
 * Describes a nail salon as plain data for checking an assistant against a played model: a
 * starting workspace, ordinary requests, and requests where the played model errs first or answers
 * in an awkward form. A case pairs what the owner said with scripted answers, then states the rows
 * the workspace should hold afterwards, a pattern for the reply, or both. Answers and expectations
 * refer to goods, accounts, tasks and documents by the names used in SPACE, so renaming one there
 * means renaming it in the cases too. Expected totals are worked out from the SPACE figures, not
 * from the outcome of the case before.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Quantities and balances already include the history in moves: the matte top stands at 4 despite
 * an earlier issue of 1, and the case that issues another expects 3, not 2. Goods read as name,
 * quantity, unit, shelf and optional extras, with the shelf taken from shelves. An undefined in a
 * task holds the owner's place so that options can follow. Near twins matter to the cases: reds
 * 012 and 045 make "a red gel polish" ambiguous, and gloves S and M have to be told apart from
 * slang. The 5400 move is what the question about materials has to find, through its note.
 */
const SPACE: Space = {
  staff: ['Алина Ветрова', 'Карина Мельник', 'Юлия Зимина'],
  shelves: ['Шкаф', 'Стойка', 'Подсобка'],
  goods: [
    ['База каучуковая', 7, 'шт', 'Шкаф', { min_quantity: 2 }],
    ['Топ матовый', 4, 'шт', 'Шкаф'],
    ['Топ глянцевый', 6, 'шт', 'Шкаф'],
    ['Гель-лак красный 012', 3, 'шт', 'Стойка'],
    ['Гель-лак красный 045', 2, 'шт', 'Стойка'],
    ['Гель-лак нюд 101', 5, 'шт', 'Стойка'],
    ['Пилки 180/240', 120, 'шт', 'Подсобка', { min_quantity: 30 }],
    ['Перчатки S', 4, 'упак.', 'Подсобка'],
    ['Перчатки M', 6, 'упак.', 'Подсобка'],
    ['Крафт-пакеты', 200, 'шт', 'Подсобка'],
    ['Клинсер', 3, 'л', 'Подсобка'],
    ['Лампа для сушки', 3, 'шт', 'Стойка', { category: 'tool' }],
  ],
  accounts: { Касса: 18_300, 'Карта салона': 47_000 },
  debts: { 'Долг за аренду': 25_000 },
  moves: [
    ['Карта салона', 'issued', 5400, { note: 'Материалы, гель-лаки' }],
    ['Карта салона', 'issued', 1900, { note: 'Реклама' }],
    ['Топ матовый', 'issued', 1, { source_location: 'Шкаф', target_location: 'Карина Мельник' }],
  ],
  tasks: [
    ['Заказать гель-лаки', 'Анна Крылова', { dueIn: 9, steps: ['Нюд 101', 'Красный 045'] }],
    ['Отдать фрезы в стерилизацию', 'Алина Ветрова', { dueIn: 0 }],
    ['Починить вытяжку', 'Юлия Зимина', { dueIn: 10 }],
    ['Позвонить Марине', 'Карина Мельник', { dueIn: 1, description: 'Скол на безымянном, переделать бесплатно' }],
    ['Снять видео для страницы', undefined],
    ['Заменить вывеску', undefined, { priority: 'high', dueIn: 12 }],
  ],
  documents: {
    'Прайс салона': '<p>Маникюр — 1800 руб.</p><p>Педикюр — 2500 руб.</p>',
    'График мастеров': '<p>Алина: пн, ср, пт.</p><p>Карина: вт, чт, сб.</p>',
  },
};

/**
 * A row key with a plus stands for something newly recorded, such as +issued, +task or +comment,
 * while a bare name is an existing row checked in its final state. A transfer is consumed on one
 * account and received on the other: moving 10 000 gives 18 300 - 10 000 = 8300 in the till and 47
 * 000 + 10 000 = 57 000 on the card. Paying the rent is consumed on both sides, leaving 22 000 on
 * the card and 0 of debt. Ids come from ref while the answer is played, because this data knows
 * rows by name. A deadline sent as T12:00 is expected back as 09:00.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Карина взяла матовый топ и пачку эмок',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Топ матовый', 'issued', 1, { target_location: 'Карина Мельник' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Перчатки M', 'issued', 1, { target_location: 'Карина Мельник' })],
    ),
    rows: {
      '+issued Топ матовый': { amount: 1, to: 'Карина Мельник' },
      'Топ матовый': { quantity: 3 },
      '+issued Перчатки M': { amount: 1, to: 'Карина Мельник' },
      'Перчатки M': { quantity: 5 },
    },
  },
  {
    said: 'Юля сдала 6400 наличкой',
    answers: paid('Касса', 'received', 6400, '[Контрагент: Юлия Зимина] Выручка'),
    rows: { '+received Касса': { amount: 6400 }, Касса: { quantity: 24_700 } },
  },
  {
    said: 'педикюр в прайсе теперь 2700',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс салона', { content: '<p>Маникюр — 1800 руб.</p><p>Педикюр — 2700 руб.</p>' }),
    ]),
    rows: { 'Прайс салона': { text: '<p>Маникюр — 1800 руб.</p><p>Педикюр — 2700 руб.</p>' } },
  },
  {
    said: 'аренду заплатила, все 25 тысяч с карты салона',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 25_000,
        debt_asset_id: ref('Долг за аренду'),
        cash_asset_id: ref('Карта салона'),
      }),
    ]),
    rows: {
      '+consumed Карта салона': { amount: 25_000 },
      '+consumed Долг за аренду': { amount: 25_000 },
      'Карта салона': { quantity: 22_000 },
      'Долг за аренду': { quantity: 0 },
    },
  },
  {
    said: 'Марине дозвонились, придёт в четверг в три. запиши там и закрой',
    answers: call(
      ['ADD_TASK_COMMENT', task('Позвонить Марине', { content: 'Дозвонились, придёт в четверг в 15:00' })],
      ['UPDATE_TASK_DRAFT', task('Позвонить Марине', { status: 'done' })],
    ),
    rows: { '+comment Позвонить Марине': {}, 'Позвонить Марине': { status: 'done' } },
  },
  {
    said: 'кто по графику мастеров работает в субботу?',
    answers: conclude(/Карина: вт, чт, сб/, 'В субботу Карина.'),
    reads: /В субботу Карина/,
  },
  {
    ...talk(
      ['Алине задачу обзвонить записи', create('Обзвонить записи', { assignee_name: 'Алина Ветрова' })],
      ['завтра к 12', create('Обзвонить записи', { assignee_name: 'Алина Ветрова', due_date: `${dayIn(1)}T12:00` })],
    ),
    rows: { '+task Обзвонить записи': { people: 'Алина Ветрова', due: `${dayIn(1)} 09:00` } },
  },
  {
    ...talk(
      ['сколько в кассе', say('В кассе 18 300 рублей.')],
      [
        'переложи десятку на карту',
        call([
          'TRANSFER_MONEY',
          ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Карта салона'), quantity_change: 10_000 }),
        ]),
      ],
    ),
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+received Карта салона': { amount: 10_000 },
      Касса: { quantity: 8300 },
      'Карта салона': { quantity: 57_000 },
    },
    reads: /18 300/,
  },
];

/**
 * Where answers is a list, the first attempt is mistaken and must leave no trace in the totals:
 * both attempts issue 50 kraft bags, yet 200 becomes 150, not 100. A lone answer has to reach the
 * rows by itself, even when the tool call is written out as text. The recount sends both quantity
 * 5 and a write-off of 2, and the result must be 5, not 3. In the nail file talk the second turn
 * repeats the first person's 10, so 120 ends at 100, not 90. A renamed document is still looked up
 * under its starting name.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'пришёл заказ: нюд 101 десять штук и 45й красный пять',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { ...EMPTY_ITEM, name: 'Нюд 101', quantity: 10, unit: 'шт' }],
        ['CREATE_ASSET_DRAFT', { ...EMPTY_ITEM, name: 'Красный 045', quantity: 5, unit: 'шт' }],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Гель-лак нюд 101', 'received', 10)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Гель-лак красный 045', 'received', 5)],
      ),
    ],
    rows: {
      '+received Гель-лак нюд 101': { amount: 10 },
      'Гель-лак нюд 101': { quantity: 15 },
      '+received Гель-лак красный 045': { amount: 5 },
      'Гель-лак красный 045': { quantity: 7 },
    },
  },
  {
    said: 'одна лампа сгорела, спиши',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Лампа для сушки'), proposed_status: 'written_off' }),
      ]),
      moved('Лампа для сушки', 'written_off', 1, { note: 'сгорела' }),
    ],
    rows: { '+written_off Лампа для сушки': { amount: 1 }, 'Лампа для сушки': { quantity: 2 } },
  },
  {
    said: 'клиентка перевела 3100 на карту салона',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Карта салона', 'transferred', 3100, {
          asset_kind: 'cash',
          source_location: 'клиентка',
          target_location: 'Карта салона',
        }),
      ]),
      paid('Карта салона', 'received', 3100, 'Оплата клиентки'),
    ],
    rows: { '+received Карта салона': { amount: 3100 }, 'Карта салона': { quantity: 50_100 } },
  },
  {
    said: 'фрезы отдали',
    answers: written(
      ({ ref }) =>
        `Отмечаю задачу выполненной.\n\n**UPDATE_TASK_DRAFT**\n{"id": "${ref('Отдать фрезы в стерилизацию')}", "status": "done"}`,
    ),
    rows: { 'Отдать фрезы в стерилизацию': { status: 'done' } },
  },
  {
    said: 'Марине позвоним послезавтра',
    answers: [
      edited('Позвонить Марине', {
        title: 'Позвонить Марине послезавтра',
        description: 'Позвонить Марине послезавтра',
        due_date: 'послезавтра',
      }),
      edited('Позвонить Марине', { due_date: dayIn(2) }),
    ],
    rows: { 'Позвонить Марине': { due: due(2) } },
  },
  {
    said: 'из заказа гель-лаков убери нюд',
    answers: [
      edited('Заказать гель-лаки', { clear: ['checklist'] }),
      edited('Заказать гель-лаки', { checklist: [{ text: 'Красный 045' }] }),
    ],
    rows: { 'Заказать гель-лаки': { steps: ['Красный 045'] } },
  },
  {
    said: 'вытяжку пусть Юля с Алиной вместе чинят',
    answers: edited('Починить вытяжку', { ...EMPTY_TASK, assignee_name: 'Юля с Алиной' }),
    rows: { 'Починить вытяжку': { people: 'Алина Ветрова, Юлия Зимина' } },
  },
  {
    said: 'кофе купила на 890 с кассы',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 890, asset_name: 'Кофе', source_location: 'Касса', unit: 'руб' },
      ]),
      paid('Касса', 'issued', 890, 'Кофе'),
    ],
    rows: { '+issued Касса': { amount: 890 }, Касса: { quantity: 17_410 } },
  },
  {
    said: 'надо купить клинсер',
    answers: [moved('Клинсер', 'received', 1, { target_location: 'Подсобка' }), create('Купить клинсер')],
    rows: { '+task Купить клинсер': {} },
  },
  {
    said: 'сколько с карты ушло на материалы',
    answers: heard(
      /5\D?400/,
      'На материалы с карты ушло 5400 рублей.',
      call([
        'QUERY_WORKSPACE',
        ({ ref }) => ({
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'stock',
          asset_id: ref('Карта салона'),
          event_type: 'consumed',
          search: 'материалы',
        }),
      ]),
    ),
    reads: /5\D?400/,
  },
  {
    said: 'в график допиши Юля: вт, пт',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('График мастеров', { content: '<p>Юля: вт, пт.</p>', subtitle: '' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('График мастеров', {
          content: '<p>Алина: пн, ср, пт.</p><p>Карина: вт, чт, сб.</p><p>Юля: вт, пт.</p>',
        }),
      ]),
    ],
    rows: { 'График мастеров': { text: '<p>Алина: пн, ср, пт.</p><p>Карина: вт, чт, сб.</p><p>Юля: вт, пт.</p>' } },
  },
  {
    said: 'переименуй прайс салона в Прайс зима',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        { title_match: 'прайс', title: 'Прайс зима', subtitle: '', content: 'Прайс зима', parent_title: '' },
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс салона', { title: 'Прайс зима' })]),
    ],
    rows: { 'Прайс салона': { title: 'Прайс зима' } },
  },
  {
    ...talk(
      ['Алина взяла 10 пилок', moved('Пилки 180/240', 'issued', 10, { target_location: 'Алина Ветрова' })],
      [
        'и Карина столько же',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пилки 180/240', 'issued', 10, { target_location: 'Алина' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пилки 180/240', 'issued', 10, { target_location: 'Карина' })],
        ),
      ],
    ),
    rows: { '+issued Пилки 180/240': { amount: 10 }, 'Пилки 180/240': { quantity: 100 } },
  },
  {
    said: 'Удали задачу про видео, не будем снимать',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        task('Снять видео для страницы', { status: 'done', description: 'Не будем снимать' }),
      ]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Снять видео для страницы')] })]),
    ],
    rows: { 'Снять видео для страницы': null },
  },
  {
    said: 'пересчитала базу, её не 7 а 5',
    answers: call(
      ['UPDATE_ASSET_DRAFT', item('База каучуковая', { quantity: 5 })],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('База каучуковая', 'written_off', 2, { note: 'Пересчёт', source_location: 'Шкаф' }),
      ],
    ),
    rows: { 'База каучуковая': { quantity: 5 } },
  },
  {
    said: 'переведи пять тысяч с карты салона в кассу',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Касса'),
          to_asset_id: ref('Карта салона'),
          quantity_change: 'пять тысяч',
          source_location: 'Карта салона',
          target_location: 'Касса',
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта салона'), to_asset_id: ref('Касса'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Карта салона': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      'Карта салона': { quantity: 42_000 },
      Касса: { quantity: 23_300 },
    },
  },
  {
    said: 'в задачу про вытяжку напиши что мастер будет завтра',
    answers: call([
      'ADD_TASK_COMMENT',
      ({ ref }) => ({ task_id: ref('Починить вытяжку'), comment: 'Мастер будет завтра' }),
    ]),
    rows: { '+comment Починить вытяжку': {} },
  },
  {
    said: 'Юля взяла один красный гель-лак',
    answers: [
      moved('Гель-лак красный 012', 'issued', 1, { target_location: 'Юлия Зимина' }),
      say('Какой красный взяла Юля: 012 или 045?'),
    ],
    reads: /012[\s\S]*045|045[\s\S]*012/,
  },
  {
    said: 'крафт пакетов 50 взяла Алина, и пачку перчаток эску',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Крафт-пакеты', 'issued', 50, {
          target_location: 'Алина Ветрова',
          note: 'и пачка перчаток S',
        }),
      ]),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Крафт-пакеты', 'issued', 50, { target_location: 'Алина Ветрова' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Перчатки S', 'issued', 1, { target_location: 'Алина Ветрова' })],
      ),
    ],
    rows: {
      '+issued Крафт-пакеты': { amount: 50, to: 'Алина Ветрова' },
      'Крафт-пакеты': { quantity: 150 },
      '+issued Перчатки S': { amount: 1, to: 'Алина Ветрова' },
      'Перчатки S': { quantity: 3 },
    },
  },
  {
    said: 'вывеску отдай Карине, срок не трогай',
    answers: [
      edited('Заменить вывеску', { ...EMPTY_TASK, assignee_name: 'Карине', clear: ['due_date'] }),
      edited('Заменить вывеску', { assignee_name: 'Карина Мельник' }),
    ],
    rows: { 'Заменить вывеску': { people: 'Карина Мельник' } },
  },
];

/**
 * The cases make sense with this space alone, since their names and totals come from it. Changing
 * the till's 18 300, for example, means recomputing 24 700, 8300, 17 410 and 23 300, and the
 * balance the played model speaks aloud. A new case fits in requests when the played model answers
 * properly straight away, and in slips when it errs first or sends something the assistant has to
 * interpret, such as empty fields, nicknames or a call typed as text.
 */
export const NAIL_SALON: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
