/*
 * Sets up the workspace of a kite school and two lists of chat cases to be played against it. A
 * case leads from the words a user says, through the scripted model answers, to the rows expected
 * afterwards. The first list holds answers that do what was asked, while the second mixes in
 * answers that miss what was meant. A plus sign at the start of a row key marks a record the case
 * adds; other keys name a record that already exists. Expected quantities are worked out from the
 * opening figures, so the workspace and both lists have to change together.
 */
import { dayIn } from '../company.ts';
import { call } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM } from '../weakSlips.ts';

/**
 * Goods read as name, quantity, unit, shelf and optional extras, and the cases find them by these
 * exact names, so renaming one means renaming it in the answers and row keys too. The quantities
 * are opening balances that already stand apart from the listed moves: one Насос is issued to Глеб
 * Ефимов, yet the count stays 3, and receiving 1 more is expected to give 4. Tasks may belong to
 * someone outside staff, as Анна Крылова does here.
 */
const SPACE: Space = {
  staff: ['Марат Юнусов', 'Дарья Климова', 'Глеб Ефимов'],
  shelves: ['Контейнер', 'Домик на пляже'],
  goods: [
    ['Кайт 9 м', 4, 'шт', 'Контейнер', { category: 'tool' }],
    ['Кайт 12 м', 3, 'шт', 'Контейнер', { category: 'tool' }],
    ['Насос', 3, 'шт', 'Контейнер', { category: 'tool' }],
    ['Трапеция', 8, 'шт', 'Домик на пляже'],
    ['Шлем', 10, 'шт', 'Домик на пляже'],
    ['Лайкра', 24, 'шт', 'Домик на пляже'],
    ['Вода питьевая', 60, 'шт', 'Домик на пляже'],
  ],
  accounts: { 'Касса школы': 41_000, 'Карта школы': 120_000 },
  debts: { 'Долг за катер': 90_000 },
  moves: [['Насос', 'issued', 1, { source_location: 'Контейнер', target_location: 'Глеб Ефимов' }]],
  tasks: [
    ['Починить стропы на девятке', 'Глеб Ефимов', { description: 'Лопнула левая передняя' }],
    ['Заказать лайкры', 'Анна Крылова'],
    ['Курс для новичков', 'Марат Юнусов', { dueIn: 3, steps: ['Теория на берегу', 'Пилотажный кайт', 'Бодидраг'] }],
    ['Встретить группу из Казани', 'Дарья Климова'],
    ['Собрать аптечку', 'Дарья Климова', { steps: ['Бинты', 'Перекись'] }],
    ['Проверить спасательный катер', 'Глеб Ефимов', { description: 'Мотор и рация' }],
    ['Снять ролик про школу', 'Марат Юнусов'],
  ],
  documents: {
    'Цены школы':
      '<ul><li>Индивидуальный урок — 5000 руб.</li><li>Групповой урок — 3000 руб.</li><li>Прокат доски — 1500 руб.</li></ul>',
  },
};

/**
 * Takes the four leading digits of today's date as the year and adds two, so a dayIn(0) of
 * 2030-05-10 gives 2032. The spoken request, the scripted due date and the expected row all use
 * this one number; that keeps the three equal and the explicit year ahead of the present, where a
 * year typed in by hand would in time fall into the past.
 */
const IN_TWO_YEARS = Number(dayIn(0).slice(0, 4)) + 2;

/**
 * Answers here carry out the request as spoken. When said is a list, each entry is a separate turn
 * with its own answer, and effects add up: two issues of 2 helmets take Шлем from 10 to 6, though
 * each movement still has amount 2. Checklists and document content are sent as the full remaining
 * text, so a step or price is removed by leaving it out: the beginners' course keeps two of three
 * steps because Пилотажный кайт is absent from the list.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Заведи в контейнере доски, 5 штук',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Доски', quantity: 5, unit: 'шт', section_name: 'Контейнер' }]),
    rows: { '+item Доски': { quantity: 5, shelf: 'Контейнер' } },
  },
  {
    said: 'В курсе для новичков оставь только пункты «Теория на берегу» и «Бодидраг»',
    answers: edited('Курс для новичков', { checklist: [{ text: 'Теория на берегу' }, { text: 'Бодидраг' }] }),
    rows: { 'Курс для новичков': { steps: ['Теория на берегу', 'Бодидраг'] } },
  },
  {
    said: 'Глеб заболел, проверку катера поставь на паузу',
    answers: edited('Проверить спасательный катер', { status: 'blocked' }),
    rows: { 'Проверить спасательный катер': { status: 'blocked' } },
  },
  {
    said: 'Марат взял 2 трапеции, себе и ученику',
    answers: moved('Трапеция', 'issued', 2, { target_location: 'Марат Юнусов' }),
    rows: { '+issued Трапеция': { amount: 2 }, Трапеция: { quantity: 6 } },
  },
  {
    said: ['Марат взял 2 шлема', 'Глеб взял ещё 2'],
    answers: [
      moved('Шлем', 'issued', 2, { target_location: 'Марат Юнусов' }),
      moved('Шлем', 'issued', 2, { target_location: 'Глеб Ефимов' }),
    ],
    rows: { '+issued Шлем': { amount: 2 }, Шлем: { quantity: 6 } },
  },
  {
    said: 'Убери из цен школы прокат доски',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Цены школы', {
        content: '<ul><li>Индивидуальный урок — 5000 руб.</li><li>Групповой урок — 3000 руб.</li></ul>',
      }),
    ]),
    rows: {
      'Цены школы': {
        text: '<ul><li>Индивидуальный урок — 5000 руб.</li><li>Групповой урок — 3000 руб.</li></ul>',
      },
    },
  },
  {
    said: `Марату на 1 июня ${IN_TWO_YEARS} года: продлить аренду пляжа`,
    answers: create('Продлить аренду пляжа', { assignee_name: 'Марат Юнусов', due_date: `${IN_TWO_YEARS}-06-01` }),
    rows: { '+task Продлить аренду пляжа': { people: 'Марат Юнусов', due: `${IN_TWO_YEARS}-06-01 00:00` } },
  },
  {
    said: 'Группу из Казани встречаем в субботу, их 14 человек',
    answers: edited('Встретить группу из Казани', { due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'Встретить группу из Казани': { due: due(daysTo(SATURDAY)) } },
  },
];

/** The next day whose date ends like this, as «-15» or «-03-05». */
const daysToDate = (ending: string): number =>
  Array.from({ length: 366 }, (_, day) => dayIn(day + 1)).findIndex((day) => day.endsWith(ending)) + 1;

/**
 * Lowers only the four leading digits and keeps the rest as text, so 2030-03-05 becomes
 * 2029-03-05; the input must start with a four-digit year, and 29 February has no counterpart a
 * year earlier. It turns the day found by daysToDate into a due date that has passed, while the
 * expected row keeps the coming 5 March. That search begins with tomorrow, so on 5 March itself it
 * finds next year's date, and an ending with no match would give 0.
 */
const yearBefore = (day: string): string => `${Number(day.slice(0, 4)) - 1}${day.slice(4)}`;

/**
 * Rows state what the user meant, even where an answer differs. Where a turn has a second answer,
 * that one is the corrected try: 3000 for seven lessons becomes 21 000, and Карта школы goes from
 * 120 000 to 141 000. With a single faulty answer the right rows are expected without another try,
 * as when the price list is sent with one line but must keep all three. A corrected movement is
 * changed in place, so Шлем ends at 8, not 6. Times are spoken three hours ahead of the stored
 * ones: 14:30 is expected as 11:30.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'глеб починил стропы на девятке',
    answers: [
      edited('Починить стропы на девятке', { status: 'done', description: 'Глеб починил стропы' }),
      edited('Починить стропы на девятке', { status: 'done' }),
    ],
    rows: { 'Починить стропы на девятке': { status: 'done' } },
  },
  {
    said: 'прокат доски подняли до 1800, поправь в ценах',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Цены школы', { content: '<ul><li>Прокат доски — 1800 руб.</li></ul>' }),
    ]),
    rows: {
      'Цены школы': {
        text: '<ul><li>Индивидуальный урок — 5000 руб.</li><li>Групповой урок — 3000 руб.</li><li>Прокат доски — 1800 руб.</li></ul>',
      },
    },
  },
  {
    said: 'я заказала 20 лайкр',
    answers: [moved('Лайкра', 'received', 20), edited('Заказать лайкры', { status: 'done' })],
    rows: { 'Заказать лайкры': { status: 'done' } },
  },
  {
    said: 'раздала ученикам 6 бутылок питьевой воды',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Вода питьевая', { quantity: 6, description: 'роздано ученикам' })]),
      moved('Вода питьевая', 'issued', 6, { target_location: 'Ученики' }),
    ],
    rows: { '+issued Вода питьевая': { amount: 6 }, 'Вода питьевая': { quantity: 54 } },
  },
  {
    said: 'в курсе новичков пилотажный кайт назови управление кайтом',
    answers: edited('Курс для новичков', { checklist: [{ text: 'Управление кайтом' }] }),
    rows: { 'Курс для новичков': { steps: ['Теория на берегу', 'Управление кайтом', 'Бодидраг'] } },
  },
  {
    said: 'марат взял одну трапецию, и даша взяла одну',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Трапеция', 'issued', 1, { target_location: 'Марат Юнусов' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Трапеция', 'issued', 1, { target_location: 'Дарья Климова' })],
    ),
    rows: { '+issued Трапеция': { amount: 1 }, Трапеция: { quantity: 6 } },
  },
  {
    said: 'группу из казани встречаем в субботу в 14:30',
    answers: [
      edited('Встретить группу из Казани', { due_date: dayIn(daysTo(SATURDAY)) }),
      edited('Встретить группу из Казани', { due_date: `${dayIn(daysTo(SATURDAY))}T14:30` }),
    ],
    rows: { 'Встретить группу из Казани': { due: `${dayIn(daysTo(SATURDAY))} 11:30` } },
  },
  {
    said: 'марату к 5 марта обновить сайт школы',
    answers: create('Обновить сайт школы', {
      assignee_name: 'Марат Юнусов',
      due_date: yearBefore(dayIn(daysToDate('-03-05'))),
    }),
    rows: { '+task Обновить сайт школы': { people: 'Марат Юнусов', due: due(daysToDate('-03-05')) } },
  },
  {
    said: ['Глебу завтра в 7 утра накачать кайты', 'даша пусть тоже качает'],
    answers: [
      create('Накачать кайты', { assignee_name: 'Глеб Ефимов', due_date: `${dayIn(1)}T07:00` }),
      create('Накачать кайты', { assignee_name: 'Дарья Климова', due_date: `${dayIn(1)}T07:00` }),
      call(['UPDATE_TASK_ASSIGNEES', task('Накачать кайты', { assignee_names: 'Дарья Климова', mode: 'add' })]),
    ],
    rows: { '+task Накачать кайты': { people: 'Глеб Ефимов, Дарья Климова', due: `${dayIn(1)} 04:00` } },
  },
  {
    said: ['марат взял 2 шлема', 'ошиблась, это глеб их взял'],
    answers: [
      moved('Шлем', 'issued', 2, { target_location: 'Марат Юнусов' }),
      moved('Шлем', 'issued', 2, { target_location: 'Глеб Ефимов' }),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Выдача Шлем'), target_location: 'Глеб Ефимов' }),
      ]),
    ],
    rows: { '+issued Шлем': { amount: 2, to: 'Глеб Ефимов' }, Шлем: { quantity: 8 } },
  },
  {
    said: 'пункт пластырь в сбор аптечки добавь',
    answers: edited('Собрать аптечку', { description: 'Пластырь' }),
    rows: { 'Собрать аптечку': { steps: ['Бинты', 'Перекись', 'Пластырь'] } },
  },
  {
    said: 'глеб на сборах до пятницы, катер вместо него проверит марат',
    answers: [
      edited('Проверить спасательный катер', {
        assignee_name: 'Марат',
        due_date: dayIn(daysTo(FRIDAY)),
        description: 'Глеб на сборах до пятницы',
      }),
      edited('Проверить спасательный катер', { assignee_name: 'Марат Юнусов' }),
    ],
    rows: { 'Проверить спасательный катер': { people: 'Марат Юнусов', status: 'todo' } },
  },
  {
    said: '7 групповых уроков по 3000, деньги пришли на карту школы',
    answers: [
      paid('Карта школы', 'received', 3000, '7 групповых уроков'),
      paid('Карта школы', 'received', 21_000, '7 групповых уроков'),
    ],
    rows: { '+received Карта школы': { amount: 21_000 }, 'Карта школы': { quantity: 141_000 } },
  },
  {
    said: 'нужно заказать ремкомплект',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Ремкомплект', category: 'material', quantity: 0, unit: 'шт', section_name: 'Контейнер' },
    ]),
    rows: { '+task Заказать ремкомплект': {} },
  },
  {
    said: 'в контейнер приехали 2 кайта 12 м, 1 насос и доски, досок раньше не было, их 5 штук',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { ...EMPTY_ITEM, name: 'Доски', unit: 'шт', section_name: 'Контейнер' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кайт 12 м', 'received', 2)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Насос', 'received', 1)],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 5, asset_ref: 'доски' }],
      ),
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Доски', unit: 'шт', section_name: 'Контейнер', client_ref: 'доски' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кайт 12 м', 'received', 2)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Насос', 'received', 1)],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 5, asset_ref: 'доски' }],
      ),
    ],
    rows: {
      '+item Доски': { quantity: 5, shelf: 'Контейнер' },
      '+received Доски': { amount: 5 },
      '+received Кайт 12 м': { amount: 2 },
      'Кайт 12 м': { quantity: 5 },
      '+received Насос': { amount: 1 },
      Насос: { quantity: 4 },
    },
  },
  {
    said: 'ролик марат снимет во вторник, до этого ветра не будет',
    answers: [
      edited('Снять ролик про школу', { due_date: dayIn(daysTo(TUESDAY)).replace(/^\d+/, '2023') }),
      edited('Снять ролик про школу', { due_date: dayIn(daysTo(TUESDAY)) }),
    ],
    rows: { 'Снять ролик про школу': { due: due(daysTo(TUESDAY)) } },
  },
];

/**
 * Joins the opening workspace with its cases, and is the only value other modules can import from
 * here. Requests and slips stay in separate fields because their answers mean different things: in
 * requests the scripted calls match the wish, while in slips an answer may contradict the rows
 * beside it. A new case belongs in the list that fits its answers.
 */
export const KITE_SCHOOL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
