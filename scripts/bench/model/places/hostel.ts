/*
 * Provides a small hostel as benchmark data: a starting state, well-formed requests and requests
 * answered clumsily. Each case here plays a single answer with no follow-up turn, so whatever is
 * odd in a slip has to be resolved from that one answer. Calls name a tool and give its arguments
 * either as a ready object or as a callback that turns a name into an id at play time. The outcome
 * is then described by rows for changed records, by patterns for the reply text, or by both.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, MONDAY, type RequestCase, spokenDay, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { movement, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Balances already include the one listed move: the current account starts at 240 000 after the
 * internet payment, so paying the laundry 16 000 leaves 224 000. That move also backs the question
 * whether 9000 was paid, and its amount has to agree with the scripted reply. The mattress task
 * starts with no assignee, date or steps, which lets separate cases fill in each of these. The
 * check-in sentence in the document is matched word for word by an answer below, so both must
 * change together.
 */
const SPACE: Space = {
  staff: ['Зинаида Котова', 'Арсен Манукян'],
  shelves: ['Бельевая', 'Кухня', 'Кладовка'],
  goods: [
    ['Полотенца', 90, 'шт', 'Бельевая', { min_quantity: 40 }],
    ['Простыни', 70, 'шт', 'Бельевая'],
    ['Мыло жидкое', 12, 'л', 'Кладовка'],
    ['Чай', 25, 'упак.', 'Кухня'],
    ['Лампочки', 40, 'шт', 'Кладовка'],
    ['Чайник', 4, 'шт', 'Кухня', { category: 'tool' }],
    ['Пылесос', 2, 'шт', 'Кладовка', { category: 'tool' }],
  ],
  accounts: { 'Касса ресепшен': 38_000, 'Расчётный счёт': 240_000 },
  debts: { 'Долг прачечной': 16_000 },
  moves: [['Расчётный счёт', 'issued', 9000, { note: 'Интернет' }]],
  tasks: [
    ['Постирать шторы', 'Зинаида Котова', { dueIn: 9 }],
    ['Проверить огнетушители', 'Арсен Манукян', { priority: 'high', dueIn: 8 }],
    ['Купить матрасы'],
    ['Ответить на отзывы', 'Анна Крылова', { dueIn: 0 }],
  ],
  documents: { 'Правила проживания': '<p>Заезд с 14:00.</p>' },
};

/**
 * Tool name shared by the stock and money movements in both lists. It stands first in the pair
 * handed to call, with the arguments second. Some slips also use it for a debt payment or a
 * transfer between accounts, where one call has to end in two movements: 15 000 moved to reception
 * takes the current account from 240 000 to 225 000 and raises the reception cash from 38 000 to
 * 53 000.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * A movement changes a balance by its amount, while an asset update states the balance itself: tea
 * goes from 25 straight to 3, and soap to 0, where zero is a real value and not a missing one.
 * Settling the laundry in full names no sum, so the answer takes the whole debt of 16 000; the
 * rows then want two movements, one on the account and one on the debt, which ends at 0. When a
 * request holds two wishes, such as closing the curtain task and adding the ironing, a single
 * answer carries both calls.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Зина забрала в номера 20 полотенец',
    answers: call([MOVE, movement('Полотенца', 'issued', 20, { target_location: 'Номера' })]),
    rows: { '+issued Полотенца': { amount: 20 }, Полотенца: { quantity: 70 } },
  },
  {
    said: 'Прачечная вернула 30 простыней',
    answers: call([MOVE, movement('Простыни', 'received', 30, { source_location: 'Прачечная' })]),
    rows: { '+received Простыни': { amount: 30 }, Простыни: { quantity: 100 } },
  },
  {
    said: 'Поменяли 6 лампочек в коридоре',
    answers: call([MOVE, movement('Лампочки', 'issued', 6, { target_location: 'Коридор' })]),
    rows: { '+issued Лампочки': { amount: 6 }, Лампочки: { quantity: 34 } },
  },
  {
    said: 'Огнетушители проверили, все исправны. Закрывай',
    answers: call(
      ['ADD_TASK_COMMENT', task('Проверить огнетушители', { content: 'Все исправны' })],
      [
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'task', entity_id: ref('Проверить огнетушители'), proposed_status: 'done' }),
      ],
    ),
    rows: {
      '+comment Проверить огнетушители': { text: 'Все исправны' },
      'Проверить огнетушители': { status: 'done' },
    },
  },
  {
    said: 'Во сколько у нас заезд?',
    // The reply depends on what the model was shown: if the text contains the check-in sentence it
    // quotes the time, otherwise it only points to the house rules. The pattern in reads accepts
    // either wording, so the case holds whether or not the document's content was in view. say
    // returns a function, which is called here at once with an object holding just text. The cast
    // to never lets that partial object pass the type check, so a field other than text would be
    // undefined if say came to read one.
    answers: ({ text }) =>
      say(text.includes('Заезд с 14:00') ? 'Заезд с 14:00.' : 'В правилах проживания.')({ text } as never),
    reads: /14:00|правилах/,
  },
  {
    said: 'Матрасы нужны до выходных, пусть Арсен купит',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Купить матрасы', { assignee_name: 'Арсен Манукян', due_date: dayIn(daysTo(FRIDAY)) }),
    ]),
    rows: { 'Купить матрасы': { people: 'Арсен Манукян', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Прачечной за всё рассчитались с расчётного',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 16_000,
        debt_asset_id: ref('Долг прачечной'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 16_000 },
      '+consumed Долг прачечной': { amount: 16_000 },
      'Долг прачечной': { quantity: 0 },
      'Расчётный счёт': { quantity: 224_000 },
    },
  },
  {
    said: 'Чай почти кончился, осталось 3 пачки',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Чай'), quantity: 3 })]),
    rows: { Чай: { quantity: 3 } },
  },
  {
    said: 'Шторы постирали, осталось погладить. Заведи это Зине на завтра',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Постирать шторы', { status: 'done' })],
      ['CREATE_TASK_DRAFT', { title: 'Погладить шторы', assignee_name: 'Зинаида Котова', due_date: dayIn(1) }],
    ),
    rows: { 'Постирать шторы': { status: 'done' }, '+task Погладить шторы': { people: 'Зинаида Котова', due: due(1) } },
  },
  {
    said: 'Мыло кончилось',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Мыло жидкое'), quantity: 0 })]),
    rows: { 'Мыло жидкое': { quantity: 0 } },
  },
];

/**
 * Rows follow the words spoken where the call disagrees with them. Tea handed to guests is sent as
 * 'received', yet 25 - 3 must give 22, not 28. For soap the call states a new total of '20 л', and
 * since 12 + 8 is 20 the row wants a receipt of 8. The cancelled purchase expects no changed row,
 * only a question naming the task; the s flag lets the pattern run across line breaks. A null row
 * stands for a record that is gone. Fields written after a spread of EMPTY_TASK or EMPTY_ITEM
 * replace the template's own.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Постельное: списать 5 простыней, порвались',
    answers: call([MOVE, ({ ref }) => ({ event_type: 'WriteOff', quantityChange: 5, assetId: ref('Простыни') })]),
    rows: { '+written_off Простыни': { amount: 5 }, Простыни: { quantity: 65 } },
  },
  {
    said: 'Шторы к понедельнику',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Постирать шторы'), due_date: 'Monday' })]),
    rows: { 'Постирать шторы': { due: due(daysTo(MONDAY)) } },
  },
  {
    said: 'Отменяй покупку матрасов',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Отменить покупку матрасов' }]),
    reads: /Купить матрасы.*\?/s,
    rows: {},
  },
  {
    said: 'Отдала прачечной 6 тысяч с ресепшен',
    answers: call([
      MOVE,
      ({ ref }) => ({ event_type: 'expense', quantity_change: '6 тыс.', asset_id: ref('Долг прачечной') }),
    ]),
    rows: {
      '+consumed Касса ресепшен': { amount: 6000 },
      '+consumed Долг прачечной': { amount: 6000 },
      'Долг прачечной': { quantity: 10_000 },
      'Касса ресепшен': { quantity: 32_000 },
    },
  },
  {
    said: 'Отзывы пока в работе',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ type: 'task', id: ref('Ответить на отзывы'), status: 'working on it' }),
    ]),
    readsNot: /Не удалось подготовить/,
    rows: {},
  },
  {
    said: 'Доставили 8 литров мыла',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Мыло жидкое'), quantity: '20 л' })]),
    rows: { '+received Мыло жидкое': { amount: 8 }, 'Мыло жидкое': { quantity: 20 } },
  },
  {
    said: 'Арсену: завтра в 15:00 встретить группу',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Встретить группу', assignee_name: 'Арсен', due_date: `${dayIn(1)}T15:00:00+00:00` },
    ]),
    rows: { '+task Встретить группу': { people: 'Арсен Манукян', due: `${dayIn(1)} 12:00` } },
  },
  {
    said: 'Принеси новый чайник в учёт, купили один',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Чайник', quantity: 1, unit: 'шт', section_name: 'Кухня' }]),
    rows: { '+received Чайник': { amount: 1 }, Чайник: { quantity: 5 } },
  },
  {
    said: 'Запиши к шторам: взять мягкий порошок',
    answers: written(
      ({ ref }) =>
        `<tool_call>\n{"name": "ADD_TASK_COMMENT", "arguments": {"task_id": "${ref('Постирать шторы')}", "comment": "Взять мягкий порошок",}}\n</tool_call>`,
    ),
    rows: { '+comment Постирать шторы': { text: 'Взять мягкий порошок' } },
  },
  {
    said: 'Сколько мы должны прачечной?',
    answers: call(['QUERY_WORKSPACE', { entity: 'accounts', operation: 'get', domain: 'debts', search: 'прачечной' }]),
    reads: /16[\s,]?000/,
  },
  {
    said: `Купить гирлянду к ${spokenDay(4)}`,
    answers: call(['CREATE_TASK_DRAFT', { ...EMPTY_TASK, title: 'Купить гирлянду', due_date: spokenDay(4) }]),
    rows: { '+task Купить гирлянду': { due: due(4) } },
  },
  {
    said: 'Зинаида, наверное, займётся матрасами',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ id: ref('Купить матрасы'), assignee: { name: 'Зинаида Котова' } }),
    ]),
    rows: { 'Купить матрасы': { people: 'Зинаида Котова' } },
  },
  {
    said: 'Один пылесос сгорел',
    answers: call([MOVE, ({ ref }) => ({ event_type: 'damaged', quantity_change: 1, asset_id: ref('Пылесос') })]),
    rows: { '+written_off Пылесос': { amount: 1 }, Пылесос: { quantity: 1 } },
  },
  {
    said: 'Удали задачу про отзывы',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ task_ids: [ref('Ответить на отзывы')] })]),
    rows: { 'Ответить на отзывы': null },
  },
  {
    said: 'Возьми 15 тысяч с расчётного на ресепшен',
    answers: call([
      MOVE,
      ({ ref }) => ({
        event_type: 'transfer',
        quantity_change: 15_000,
        asset_id: ref('Расчётный счёт'),
        target_location: 'Касса ресепшен',
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 15_000 },
      '+received Касса ресепшен': { amount: 15_000 },
      'Расчётный счёт': { quantity: 225_000 },
      'Касса ресепшен': { quantity: 53_000 },
    },
  },
  {
    said: 'Шторы подождут до среды',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Перенести стирку штор', due_date: dayIn(daysTo(WEDNESDAY)) }]),
    rows: { 'Постирать шторы': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Арсен заплатил за интернет 9000 с расчётного?',
    answers: say('Да, 9 000 списано сегодня с расчётного счёта.'),
    reads: /списано сегодня/,
  },
  {
    said: 'Чек-лист для матрасов: выбрать, оплатить, привезти',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({
        id: ref('Купить матрасы'),
        checklist: [{ title: 'Выбрать' }, { title: 'Оплатить' }, { title: 'Привезти' }],
      }),
    ]),
    rows: { 'Купить матрасы': { steps: ['Выбрать', 'Оплатить', 'Привезти'] } },
  },
  {
    said: 'Выдали гостям 3 пачки чая',
    answers: call([
      MOVE,
      ({ ref }) => ({ event_type: 'received', quantity_change: 3, asset_id: ref('Чай'), target_location: 'Гости' }),
    ]),
    rows: { '+issued Чай': { amount: 3 }, Чай: { quantity: 22 } },
  },
  {
    said: 'Открой документы',
    answers: call(['OPEN_APP_VIEW', { section: 'Документы' }]),
    readsNot: /Не удалось|\?/,
  },
];

/**
 * The two lists share one starting space, and their cases are independent: soap begins at 12 both
 * where it drops to 0 and where it rises to 20, and the curtain task is closed in one case but
 * still open to be moved in others. When a starting figure changes, the expected rows in both
 * lists have to be recalculated from it.
 */
export const HOSTEL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
