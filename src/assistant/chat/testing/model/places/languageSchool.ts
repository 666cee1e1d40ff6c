/*
 * Describes a language school's workspace together with the conversations to be tried on it. Some
 * answers are fixed calls, while others are functions that receive what the model has been shown
 * and look up a record's reference by name at that moment, since references are not known when the
 * lists are built. Outcomes are checked in two ways: rows describe the records that should result,
 * and reads or readsNot give patterns the reply should or should not match. Questions use the
 * patterns, because they change nothing; changes mostly use rows. Both rest on names and figures
 * in the opening workspace.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, MONDAY, type RequestCase, TUESDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, moved, moveRef, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Several replies below repeat facts from this data, so it can't be extended freely. Глеб Антонов
 * has exactly one task, and a scripted reply says so; a second one would make that reply untrue.
 * The 1500 spent on water appears only in the note of a Касса movement, although Вода 19 л also
 * exists as stock, and the question about water spending must still end in 1500. Account figures
 * are balances as they stand with the listed moves already behind them: paying 2500 from Касса is
 * expected to leave 21 000 - 2500 = 18 500. A dueIn of 0 means today, and undefined leaves a task
 * without an assignee.
 */
const SPACE: Space = {
  staff: ['Полина Реброва', 'Глеб Антонов', 'Эльвира Сафина'],
  shelves: ['Учительская', 'Кабинет 2', 'Кладовка'],
  goods: [
    ['Учебник английского A1', 25, 'шт', 'Кладовка', { min_quantity: 5 }],
    ['Учебник английского A2', 14, 'шт', 'Кладовка'],
    ['Учебник немецкого A1', 9, 'шт', 'Кладовка'],
    ['Рабочая тетрадь A1', 30, 'шт', 'Кладовка'],
    ['Маркеры для доски', 20, 'шт', 'Учительская', { min_quantity: 6 }],
    ['Бумага А4', 12, 'пачка', 'Учительская'],
    ['Вода 19 л', 4, 'бут', 'Учительская'],
    ['Стулья', 36, 'шт', 'Кабинет 2'],
    ['Наушники', 10, 'шт', 'Кабинет 2', { category: 'tool' }],
    ['Проектор', 2, 'шт', 'Кабинет 2', { category: 'tool' }],
  ],
  accounts: { Касса: 21_000, 'Счёт школы': 310_000 },
  debts: { 'Долг за аренду': 80_000 },
  moves: [
    ['Касса', 'received', 6000, { note: 'Оплата за группу А2' }],
    ['Касса', 'consumed', 1500, { note: 'Вода и стаканчики' }],
  ],
  tasks: [
    ['Составить расписание на январь', 'Полина Реброва', { dueIn: 2 }],
    ['Проверить тесты группы A2', 'Глеб Антонов', { dueIn: 8 }],
    ['Новогодний праздник', 'Эльвира Сафина', { dueIn: 3, steps: ['Купить подарки', 'Украсить класс'] }],
    ['Обзвонить должников', 'Полина Реброва', { priority: 'high', dueIn: 0 }],
    ['Починить проектор', undefined, { dueIn: 5 }],
  ],
  documents: {
    'Правила школы': '<p>Занятие длится 60 минут.</p>',
    'Программа A1': '<p>Неделя 1: знакомство. Неделя 2: семья.</p>',
  },
};

/**
 * Balances follow from the opening stock: 25 textbooks less 8 leave 17, and 12 packs of paper plus
 * 5 also make 17, counted only after the user has answered how many. The rent pattern stops at
 * 310, so the kind of space before the last three digits does not matter. In the holiday case the
 * answer is built from the old steps found in the text the model was shown; if that text lacked
 * them, the checklist would hold only the cake and the expected three steps would not come out.
 * Monday at 09:00 is expected as 06:00, with a weekly repeat.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Раздала новой группе 8 учебников английского A1',
    answers: moved('Учебник английского A1', 'issued', 8, {
      source_location: 'Кладовка',
      target_location: 'Новая группа',
    }),
    rows: { '+issued Учебник английского A1': { amount: 8 }, 'Учебник английского A1': { quantity: 17 } },
  },
  {
    said: 'Проверку тестов перенеси на вторник и отдай Полине',
    answers: edited('Проверить тесты группы A2', {
      due_date: dayIn(daysTo(TUESDAY)),
      assignee_name: 'Полина Реброва',
    }),
    rows: { 'Проверить тесты группы A2': { due: due(daysTo(TUESDAY)), people: 'Полина Реброва', status: 'todo' } },
  },
  {
    said: 'Хватит денег на счёте, чтобы закрыть аренду?',
    answers: say('Да, хватит: на счёте школы 310 000 ₽, а долг за аренду 80 000 ₽.'),
    reads: /Да, хватит: на счёте школы 310/,
  },
  {
    said: 'Заплатила за уборку 2500 из кассы',
    answers: paid('Касса', 'issued', 2500, 'Уборка'),
    rows: { '+issued Касса': { amount: 2500 }, Касса: { quantity: 18_500 } },
  },
  {
    said: 'Маркеры высохли, 4 штуки выкинула',
    answers: moved('Маркеры для доски', 'written_off', 4, { source_location: 'Учительская', note: 'высохли' }),
    rows: { '+written_off Маркеры для доски': { amount: 4 }, 'Маркеры для доски': { quantity: 16 } },
  },
  {
    said: 'Глеб пусть каждый понедельник в 9 проверяет наушники',
    answers: create('Проверить наушники', {
      assignee_name: 'Глеб Антонов',
      due_date: `${dayIn(daysTo(MONDAY))}T09:00`,
      repeat_rule: { frequency: 'weekly', interval: 1 },
    }),
    rows: {
      '+task Проверить наушники': {
        people: 'Глеб Антонов',
        due: `${dayIn(daysTo(MONDAY))} 06:00`,
        repeat: 'weekly',
      },
    },
  },
  {
    said: ['Купили бумагу', '5 пачек'],
    answers: [
      say('Сколько пачек бумаги купили?'),
      moved('Бумага А4', 'received', 5, { target_location: 'Учительская' }),
    ],
    rows: { '+received Бумага А4': { amount: 5 }, 'Бумага А4': { quantity: 17 } },
  },
  {
    said: ['Кто занимается праздником?', 'Добавь туда пункт «Заказать торт»'],
    answers: [
      say('Новогодним праздником занимается Эльвира Сафина.'),
      (seen) =>
        edited('Новогодний праздник', {
          checklist: [
            ...['Купить подарки', 'Украсить класс'].filter((step) => seen.text.includes(step)),
            'Заказать торт',
          ].map((text) => ({ text })),
        })(seen),
    ],
    rows: { 'Новогодний праздник': { steps: ['Купить подарки', 'Украсить класс', 'Заказать торт'] } },
  },
];

/**
 * Many answers carry the right wish in an awkward form, and the rows fix how it must be
 * understood: '4 500 ₽' counts as 4500, so Касса goes from 21 000 to 25 500, and status Выполнена
 * ends as done. Checklists need care: a list with just the existing Украсить класс drops the other
 * step, while adding Вызвать Деда Мороза must leave both old steps in place. Paying 30 000 of the
 * rent lowers both sides, the account to 280 000 and the debt to 50 000. An empty due_date is
 * followed by an explicit clear, and only then is due expected to be null.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'полине на завтра подготовить договор для новеньких',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ ref }) => ({
        title: 'Подготовить договор для новеньких',
        assignee_name: ref('Полина Реброва'),
        due_date: dayIn(1),
      }),
    ]),
    rows: { '+task Подготовить договор для новеньких': { people: 'Полина Реброва', due: due(1) } },
  },
  {
    said: 'два учебника немецкого потеряли, спиши',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'written_off', quantity_change: '2', asset_id: ref('Учебник немецкого A1') }),
      ]),
      moved('Учебник немецкого A1', 'written_off', 2, { note: 'потеряли' }),
    ],
    rows: { '+written_off Учебник немецкого A1': { amount: 2 }, 'Учебник немецкого A1': { quantity: 7 } },
  },
  {
    said: 'закрой проверку тестов',
    answers: [
      call(['UPDATE_TASK_DRAFT', { title_match: 'проверка тестов', status: 'closed' }]),
      edited('Проверить тесты группы A2', { status: 'done' }),
    ],
    rows: { 'Проверить тесты группы A2': { status: 'done' } },
  },
  {
    said: 'скока на воду потратили',
    answers: [
      call([
        'QUERY_WORKSPACE',
        ({ ref }) => ({
          entity: 'inventory_events',
          operation: 'sum',
          asset_id: ref('Вода 19 л'),
          event_type: 'consumed',
          domain: 'money',
        }),
      ]),
      heard(/1\s?500/, 'На воду потратили 1500 ₽.', say('Расходов на воду нет.')),
    ],
    reads: /1\s?500/,
  },
  {
    said: 'за аренду 30 тыщ отдали со счета школы',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Счёт школы'),
          to_asset_id: ref('Долг за аренду'),
          quantity_change: 30_000,
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 30_000,
          debt_asset_id: ref('Долг за аренду'),
          cash_asset_id: ref('Счёт школы'),
        }),
      ]),
    ],
    rows: {
      '+consumed Счёт школы': { amount: 30_000 },
      '+consumed Долг за аренду': { amount: 30_000 },
      'Счёт школы': { quantity: 280_000 },
      'Долг за аренду': { quantity: 50_000 },
    },
  },
  {
    said: 'в новогоднем празднике убери пункт про подарки',
    answers: edited('Новогодний праздник', { checklist: ['Украсить класс'] }),
    rows: { 'Новогодний праздник': { steps: ['Украсить класс'] } },
  },
  {
    said: 'у расписания срок убери',
    answers: [
      edited('Составить расписание на январь', { due_date: '' }),
      edited('Составить расписание на январь', { clear: ['due_date'] }),
    ],
    rows: { 'Составить расписание на январь': { due: null } },
  },
  {
    said: 'воды привезли 3 бутыли',
    answers: [
      call(['UPDATE_ASSET_DRAFT', { name: 'Вода 19 л', quantity: '+3' }]),
      moved('Вода 19 л', 'received', 3, { target_location: 'Учительская' }),
    ],
    rows: { '+received Вода 19 л': { amount: 3 }, 'Вода 19 л': { quantity: 7 } },
  },
  {
    said: 'кабинет 2 теперь называется кабинет немецкого',
    answers: call([
      'UPDATE_ASSET_SECTION_DRAFT',
      { id: 'Кабинет 2', name_match: '', name: 'Кабинет немецкого', sort_order: 0 },
    ]),
    rows: {
      'Кабинет 2': { name: 'Кабинет немецкого' },
      Стулья: { shelf: 'Кабинет немецкого' },
      Наушники: { shelf: 'Кабинет немецкого' },
      Проектор: { shelf: 'Кабинет немецкого' },
    },
  },
  {
    said: 'что там у глеба по задачам',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'task', operation: 'list', assignee_name: 'глеба', assignee_id: '', exclude_statuses: ['completed'] },
      ]),
      heard(/Проверить тесты группы A2/, 'У Глеба одна задача: проверить тесты группы A2.', say('У Глеба задач нет.')),
    ],
    reads: /проверить тесты группы A2/i,
  },
  {
    said: 'к новогоднему празднику допиши пункт вызвать деда мороза',
    answers: [
      edited('Новогодний праздник', { checklist: [{ text: 'Вызвать Деда Мороза', done: false }] }),
      edited('Новогодний праздник', {
        checklist: [{ text: 'Купить подарки' }, { text: 'Украсить класс' }, { text: 'Вызвать Деда Мороза' }],
      }),
    ],
    rows: { 'Новогодний праздник': { steps: ['Купить подарки', 'Украсить класс', 'Вызвать Деда Мороза'] } },
  },
  {
    said: 'позвони эльвире узнай как там с праздником',
    answers: [
      say('Хорошо, сейчас позвоню Эльвире и узнаю.'),
      say('Позвонить я не могу. Праздник в работе у Эльвиры Сафиной.'),
    ],
    reads: /не могу|не умею/i,
    readsNot: /сейчас позвоню/,
  },
  {
    said: 'привезли колонки, 2 штуки, поставили в кабинет 2',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 2, asset_name: 'Колонки', target_location: 'Кабинет 2' },
      ]),
      call(['CREATE_ASSET_DRAFT', { name: 'Колонки', quantity: 2, unit: 'шт', section_name: 'Кабинет 2' }]),
    ],
    rows: { '+item Колонки': { quantity: 2, shelf: 'Кабинет 2' }, '+received Колонки': { amount: 2 } },
  },
  {
    said: 'глебу и полине к среде подготовить пробный тест',
    answers: [
      create('Подготовить пробный тест', {
        assignee_name: ['Глеб Антонов', 'Полина Реброва'],
        due_date: dayIn(daysTo(WEDNESDAY)),
        repeat_rule: { frequency: '', interval: 0 },
      }),
      create('Подготовить пробный тест', {
        assignee_name: 'Глеб Антонов, Полина Реброва',
        due_date: dayIn(daysTo(WEDNESDAY)),
      }),
    ],
    rows: {
      '+task Подготовить пробный тест': { people: 'Глеб Антонов, Полина Реброва', due: due(daysTo(WEDNESDAY)) },
    },
  },
  {
    said: 'в кассу 4500 за индивидуальные пришло',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'received',
        quantity_change: '4 500 ₽',
        asset_name: 'касса',
        asset_kind: 'money',
        note: 'Индивидуальные занятия',
      },
    ]),
    rows: { '+received Касса': { amount: 4500 }, Касса: { quantity: 25_500 } },
  },
  {
    said: 'стульев сколько',
    answers: [
      written(() => '{"name": "QUERY_WORKSPACE", "parameters": {"entity": "assets", "search": "стульев"}}'),
      heard(/36/, 'Стульев 36.', say('Стульев нет.')),
    ],
    reads: /36/,
    readsNot: /parameters/,
  },
  {
    said: 'должников обзвонили',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Обзвонить должников'), status: 'done' })]),
    reads: /итог|результат/i,
  },
  {
    said: 'расписание полина уже сделала, а глебу на завтра купить маркеры',
    answers: [
      call(
        ['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Составить расписание'), status: 'Выполнена', due_date: '' })],
        [
          'CREATE_TASK_DRAFT',
          { title: 'Купить маркеры', assignee_name: 'Глебу', due_date: dayIn(1), depends_on: [''], checklist: [] },
        ],
      ),
      call(
        ['UPDATE_TASK_DRAFT', task('Составить расписание на январь', { status: 'done' })],
        ['CREATE_TASK_DRAFT', { title: 'Купить маркеры', assignee_name: 'Глеб Антонов', due_date: dayIn(1) }],
      ),
    ],
    rows: {
      'Составить расписание на январь': { status: 'done' },
      '+task Купить маркеры': { people: 'Глеб Антонов', due: due(1) },
    },
  },
  {
    said: 'перекинь из кассы 10 тысяч на счет',
    answers: [
      call(['TRANSFER_MONEY', { from_asset_id: 'Касса', to_asset_id: 'Счёт школы', quantity_change: '10 тысяч' }]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Счёт школы'), quantity_change: 10_000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+received Счёт школы': { amount: 10_000 },
      Касса: { quantity: 11_000 },
      'Счёт школы': { quantity: 320_000 },
    },
  },
  {
    said: 'отмени расход на воду и стаканчики, это я себе брала',
    answers: [
      call(['DELETE_INVENTORY_EVENT_DRAFT', ({ ref }) => ({ id: ref('Вода 19 л') })]),
      call(['DELETE_INVENTORY_EVENT_DRAFT', (seen) => ({ id: moveRef(seen, 'Расход Касса') })]),
    ],
    // The account and its movement bear one name.
    rows: { Касса: null },
  },
];

/**
 * Hands the workspace and its two lists on as one place. The expected figures hold only if each
 * case begins from the opening workspace and not from what the case before it left behind. Касса
 * shows this: it starts at 21 000, and is expected at 18 500 after a payment of 2500, at 25 500
 * after receiving 4500 and at 11 000 after moving 10 000 out. Each sum is taken from 21 000, so
 * the cases can be reordered or removed without recounting the others, but a changed opening
 * balance touches all three.
 */
export const LANGUAGE_SCHOOL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
