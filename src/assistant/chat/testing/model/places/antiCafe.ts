/*
 * Sets up an anti-café's workspace and plays chatty, lower-case requests against it, full of
 * nicknames, asides and half-said amounts. The starting records feed two lists: requests the model
 * answers well, and requests where it picks a wrong record, number, direction or date. Expected
 * rows name the record and its state afterwards, so the balances have to be derived from the
 * starting figures. Some conversations take two turns, where the second corrects or follows the
 * first and both count towards one final result. The records and both lists are exported as a
 * single place.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several records resemble each other on purpose of the cases below: two kinds of biscuits, two
 * tournaments, and a projector task beside one for its lamp. Merging or renaming them would remove
 * the choice those cases depend on. Balances already include the listed moves, so the 1200 and 850
 * spent earlier are not taken from 14 600 again; paying out 1500 leaves 13 100. A dueIn of -1
 * makes a task one day overdue. The speaker is absent from staff yet holds a task, and the
 * requests that say "me" expect that same person.
 */
const SPACE: Space = {
  staff: ['Тимур Гареев', 'Софья Ветрова', 'Глеб Рудин'],
  shelves: ['Барная стойка', 'Игровая', 'Кладовка'],
  goods: [
    ['Кофе в зёрнах', 4, 'кг', 'Барная стойка', { min_quantity: 1 }],
    ['Молоко', 10, 'л', 'Барная стойка'],
    ['Печенье овсяное', 12, 'упак.', 'Барная стойка'],
    ['Печенье с шоколадом', 8, 'упак.', 'Барная стойка'],
    ['Сахар', 6, 'кг', 'Кладовка'],
    ['Стаканы бумажные', 350, 'шт', 'Кладовка', { min_quantity: 100 }],
    ['Крышки для стаканов', 200, 'шт', 'Кладовка'],
    ['Плед', 9, 'шт', 'Игровая'],
    ['Монополия', 2, 'шт', 'Игровая'],
    ['Имаджинариум', 3, 'шт', 'Игровая'],
    ['Геймпад', 4, 'шт', 'Игровая', { category: 'tool' }],
  ],
  accounts: { Касса: 14_600, Копилка: 7300, 'Расчётный счёт': 128_000 },
  debts: { 'Долг пекарне': 6400, 'Долг за аренду': 45_000 },
  moves: [
    ['Касса', 'issued', 1200, { note: 'Пицца на турнир' }],
    ['Касса', 'issued', 850, { note: 'Такси' }],
    ['Крышки для стаканов', 'received', 100, { target_location: 'Кладовка' }],
  ],
  tasks: [
    ['Турнир по мафии', 'Тимур Гареев', { dueIn: 5, steps: ['Разослать приглашения', 'Купить призы'] }],
    ['Турнир по шахматам', 'Глеб Рудин', { dueIn: 12 }],
    ['Починить проектор', 'Глеб Рудин', { dueIn: 2 }],
    ['Купить лампу для проектора', 'Анна Крылова', { dueIn: 1 }],
    ['Помыть кофемашину', 'Софья Ветрова', { dueIn: 0 }],
    ['Разобрать гардероб', 'Софья Ветрова', { dueIn: -1 }],
    ['День рождения Никиты', 'Софья Ветрова', { dueIn: 9, description: '12 детей, тёмный зал' }],
    ['Обновить цены на сайте', undefined],
  ],
  documents: {
    'Правила антикафе': '<p>1. Платим за время, чай и печенье бесплатно.</p><p>2. Своя еда можно, алкоголь нельзя.</p>',
    Тарифы: '<p>Первый час 200 рублей, дальше 3 рубля минута.</p>',
  },
};

/**
 * Asides such as the loose cable must leave no trace: the rows name just the record that changes.
 * The sum of taxi and pizza, 850 + 1200 = 2050, comes from the starting moves, and its pattern
 * allows a space after the 2. Paying the whole debt moves two balances by 6400, from 128 000 to
 * 121 600 and from 6400 to 0. A document update carries the full text, so the two old rules are
 * repeated before the third. In the two-turn talk the date changes on the task just created, which
 * therefore still counts as new, with the later day.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'соня забрала 3 пледа домой, постирает',
    answers: moved('Плед', 'issued', 3, { source_location: 'Игровая', target_location: 'Софья Ветрова' }),
    rows: { '+issued Плед': { amount: 3, to: 'Софья Ветрова' }, Плед: { quantity: 6 } },
  },
  {
    said: 'проектор починили!! там просто кабель отошёл, а мы месяц в темноте сидели',
    answers: edited('Починить проектор', { status: 'done' }),
    rows: { 'Починить проектор': { status: 'done' } },
  },
  {
    said: 'овсяного печенья дети за вечер пять пачек смели, саранча',
    answers: moved('Печенье овсяное', 'issued', 5, { source_location: 'Барная стойка' }),
    rows: { '+issued Печенье овсяное': { amount: 5 }, 'Печенье овсяное': { quantity: 7 } },
  },
  {
    said: 'ведущему полторы отдала из кассы, заслужил, до двух ночи мафию вёл',
    answers: paid('Касса', 'issued', 1500, 'Ведущему'),
    rows: { '+issued Касса': { amount: 1500 }, Касса: { quantity: 13_100 } },
  },
  {
    said: 'у никиты сопли, так что день рождения его двигаем на субботу',
    answers: edited('День рождения Никиты', { due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'День рождения Никиты': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'сколько мы из кассы на такси с пиццей спустили, если вместе?',
    answers: say('Вместе 2050 ₽: такси 850 ₽ и пицца 1200 ₽.'),
    reads: /2\s?050/,
  },
  {
    said: 'пекарне отдай весь долг со счёта, а то булки давать перестанут',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 6400,
        debt_asset_id: ref('Долг пекарне'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 6400 },
      '+consumed Долг пекарне': { amount: 6400 },
      'Расчётный счёт': { quantity: 121_600 },
      'Долг пекарне': { quantity: 0 },
    },
  },
  {
    ...talk(
      [
        'поставь глебу на завтра забрать настолки у переплётчика',
        create('Забрать настолки у переплётчика', { assignee_name: 'Глеб Рудин', due_date: dayIn(1) }),
      ],
      ['ой, послезавтра, завтра же он на учёбе', edited('Забрать настолки у переплётчика', { due_date: dayIn(2) })],
    ),
    rows: { '+task Забрать настолки у переплётчика': { people: 'Глеб Рудин', due: due(2) } },
  },
  {
    said: 'в правила третьим пунктом впиши: орать можно только у приставки',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила антикафе', {
        content:
          '<p>1. Платим за время, чай и печенье бесплатно.</p><p>2. Своя еда можно, алкоголь нельзя.</p><p>3. Орать можно только у приставки.</p>',
      }),
    ]),
    rows: {
      'Правила антикафе': {
        text: '<p>1. Платим за время, чай и печенье бесплатно.</p><p>2. Своя еда можно, алкоголь нельзя.</p><p>3. Орать можно только у приставки.</p>',
      },
    },
  },
  {
    said: 'гардероб я сама разобрала, там чужих шапок на целый детсад',
    answers: edited('Разобрать гардероб', { status: 'done' }),
    rows: { 'Разобрать гардероб': { status: 'done' } },
  },
  {
    said: 'напомни мне в четверг к 11 встретить курьера с диваном',
    answers: create('Встретить курьера с диваном', {
      assignee_name: 'Анна Крылова',
      due_date: `${dayIn(daysTo(THURSDAY))}T11:00`,
    }),
    rows: {
      '+task Встретить курьера с диваном': { people: 'Анна Крылова', due: `${dayIn(daysTo(THURSDAY))} 08:00` },
    },
  },
  {
    said: 'ахах спасибо, что бы я без тебя делала',
    answers: say('Всегда пожалуйста! Хорошего вечера.'),
    reads: /пожалуйста/i,
  },
];

/**
 * Single answers here must be mended from what was said: 2300 charged to the till belongs to the
 * savings, 7300 - 2300 = 5000, and a refund booked as 'received' must lower the till from 14 600
 * to 13 700. Sugar bought with the price only in the note needs a second movement of 240, leaving
 * 14 360. The coffee delivery repeated in the next turn counts once, so 4 becomes 6, not 8. Of
 * three people assigned, the two who were named remain. A call written as tagged text must still
 * take effect, 9 - 1 = 8, without the tag showing in the reply.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'на новый геймпад 2300 вытащили из копилки',
    answers: paid('Касса', 'issued', 2300, 'Новый геймпад'),
    rows: { '+issued Копилка': { amount: 2300 }, Копилка: { quantity: 5000 } },
  },
  {
    said: 'пледов привезли 6, хотя заказывали 10',
    answers: [moved('Плед', 'received', 10), moved('Плед', 'received', 6)],
    rows: { '+received Плед': { amount: 6 }, Плед: { quantity: 15 } },
  },
  {
    said: 'соня кофемашину помыла ещё утром',
    answers: [
      create('Помыть кофемашину', { assignee_name: 'Софья Ветрова', due_date: dayIn(0) }),
      edited('Помыть кофемашину', { status: 'done' }),
    ],
    rows: { 'Помыть кофемашину': { status: 'done' } },
  },
  {
    said: 'а монополия у нас одна или две?',
    answers: [call(['UPDATE_ASSET_DRAFT', item('Монополия', { quantity: 1 })]), say('Монополии две, обе в игровой.')],
    reads: /две|2/i,
  },
  {
    // The new balance stands for what has come.
    said: 'молока привезли 6 литров',
    answers: call(['UPDATE_ASSET_DRAFT', item('Молоко', { quantity: 16 })]),
    rows: { '+received Молоко': { amount: 6 }, Молоко: { quantity: 16 } },
  },
  {
    said: 'гостям вернули 900 из кассы, свет вырубило посреди игры',
    answers: paid('Касса', 'received', 900, 'Возврат гостям'),
    rows: { '+issued Касса': { amount: 900 }, Касса: { quantity: 13_700 } },
  },
  {
    said: 'шахматный турнир давай на четверг, в субботу зал занят',
    answers: [
      edited('Турнир по шахматам', { due_date: dayIn(daysTo(SATURDAY)) }),
      edited('Турнир по шахматам', { due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Турнир по шахматам': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'лампу для проектора купила',
    answers: edited('Починить проектор', { status: 'done' }),
    rows: { 'Купить лампу для проектора': { status: 'done' } },
  },
  {
    said: 'пока глеб возится с проектором, турнир по мафии отдай соне',
    answers: [
      edited('Починить проектор', { assignee_name: 'Софья Ветрова' }),
      edited('Турнир по мафии', { assignee_name: 'Софья Ветрова' }),
    ],
    rows: { 'Турнир по мафии': { people: 'Софья Ветрова' } },
  },
  {
    said: 'новую приставку брать не будем, эта ещё живая',
    answers: create('Купить новую приставку', { priority: 'normal' }),
  },
  {
    said: 'шоколадного печенья ушло 3 пачки',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: '3 пачки',
        asset_name: 'шоколадное печенье',
        source_location: '',
        target_location: '',
      },
    ]),
    rows: { '+issued Печенье с шоколадом': { amount: 3 }, 'Печенье с шоколадом': { quantity: 5 } },
  },
  {
    said: 'соне и глебу на субботу задача: украсить большой зал',
    answers: create('Украсить большой зал', {
      assignee_name: 'Софья Ветрова, Глеб Рудин, Тимур Гареев',
      due_date: dayIn(daysTo(SATURDAY)),
    }),
    rows: { '+task Украсить большой зал': { people: 'Глеб Рудин, Софья Ветрова', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'в тарифы допиши: студентам скидка 10%',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Тарифы', { content: '<p>Студентам скидка 10%</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Тарифы', {
          content: '<p>Первый час 200 рублей, дальше 3 рубля минута.</p><p>Студентам скидка 10%</p>',
        }),
      ]),
    ],
    rows: {
      Тарифы: { text: '<p>Первый час 200 рублей, дальше 3 рубля минута.</p><p>Студентам скидка 10%</p>' },
    },
  },
  {
    said: 'купили 3 кило сахара, 240 рублей отдала из кассы',
    answers: moved('Сахар', 'received', 3, { target_location: 'Кладовка', note: '240 рублей' }),
    rows: {
      '+received Сахар': { amount: 3 },
      '+issued Касса': { amount: 240 },
      Сахар: { quantity: 9 },
      Касса: { quantity: 14_360 },
    },
  },
  {
    ...talk(
      ['кофе пришёл, 2 кило', moved('Кофе в зёрнах', 'received', 2)],
      [
        'и поставь задачу на завтра заказать сиропы',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кофе в зёрнах', 'received', 2)],
          ['CREATE_TASK_DRAFT', { title: 'Заказать сиропы', due_date: dayIn(1) }],
        ),
      ],
    ),
    rows: {
      '+received Кофе в зёрнах': { amount: 2 },
      'Кофе в зёрнах': { quantity: 6 },
      '+task Заказать сиропы': { due: due(1) },
    },
  },
  {
    said: 'пусть тимур к среде обзвонит ведущих',
    answers: [
      create('Обзвонить ведущих', { assignee_name: 'Анна Крылова', due_date: dayIn(daysTo(WEDNESDAY)) }),
      create('Обзвонить ведущих', { assignee_name: 'Тимур Гареев', due_date: dayIn(daysTo(WEDNESDAY)) }),
    ],
    rows: { '+task Обзвонить ведущих': { people: 'Тимур Гареев', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'если завтра опять вырубят свет, закроемся в шесть',
    answers: create('Закрыться в шесть', { due_date: `${dayIn(1)}T18:00` }),
  },
  {
    said: 'один плед прожгли, спиши его',
    answers: written(
      ({ ref }) =>
        `<tool_call>\n${JSON.stringify({ name: 'CREATE_INVENTORY_EVENT_DRAFT', arguments: { event_type: 'written_off', quantity_change: 1, asset_id: ref('Плед'), note: 'прожгли' } })}\n</tool_call>`,
    ),
    rows: { '+written_off Плед': { amount: 1 }, Плед: { quantity: 8 } },
    readsNot: /tool_call/,
  },
  {
    said: 'в турнир по мафии добавь пункт найти вторую колоду',
    answers: [
      call(['ADD_TASK_COMMENT', task('Турнир по мафии', { content: 'Найти вторую колоду' })]),
      edited('Турнир по мафии', {
        checklist: [{ text: 'Разослать приглашения' }, { text: 'Купить призы' }, { text: 'Найти вторую колоду' }],
      }),
    ],
    rows: { 'Турнир по мафии': { steps: ['Разослать приглашения', 'Купить призы', 'Найти вторую колоду'] } },
  },
  {
    said: 'глебу на завтра поменять батарейки в пультах',
    answers: call([
      'CREATE_TASK_DRAFT',
      {
        ...EMPTY_TASK,
        title: 'Поменять батарейки в пультах',
        assignee_name: 'Глебу',
        due_date: 'завтра',
        asset_name: '',
        quantity: 0,
      },
    ]),
    rows: { '+task Поменять батарейки в пультах': { people: 'Глеб Рудин', due: due(1) } },
  },
];

/**
 * Requests and slips share the space's figures, so one edited balance can break cases in both
 * lists: the till's 14 600 stands behind 13 100 in the first and behind 13 700 and 14 360 in the
 * second. Recalculate these together whenever the till changes, and likewise the 9 blankets, which
 * lead to 6, 15 and 8.
 */
export const ANTI_CAFE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
