/*
 * Sets up a drone photographer's business as test data, with small stocks, two money accounts, one
 * debt and a few tasks, and the chat cases played against it. Each case pairs the user's words
 * with scripted answers and with the records or reply expected at the end. The cases lean on SPACE
 * for names, starting balances and existing texts, and each counts from that starting state: cash
 * is 12,000 both before the 2,300 refund and before the 2,300 petrol payment.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, moved, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM } from '../weakSlips.ts';

/**
 * The building-site task passes undefined in the assignee position so that its options can follow;
 * one case later gives it a person, and another extends its description. The ND8 and ND16 filters
 * and the 128 and 256 GB cards differ only by number, which some cases rely on. Шкаф holds three
 * kinds of goods, and the case that renames the shelf lists all three, so an item added there
 * calls for another expected row. The 24 propellers are what is left after the two written off.
 */
const SPACE: Space = {
  staff: ['Кирилл Вершинин', 'Алиса Громова'],
  shelves: ['Кофр', 'Шкаф', 'Багажник'],
  goods: [
    ['Квадрокоптер', 1, 'шт', 'Кофр', { category: 'tool' }],
    ['Штатив', 1, 'шт', 'Багажник', { category: 'tool' }],
    ['Аккумулятор для дрона', 6, 'шт', 'Кофр', { min_quantity: 4 }],
    ['Фильтр ND8', 3, 'шт', 'Кофр'],
    ['Фильтр ND16', 2, 'шт', 'Кофр'],
    ['Карта памяти 128 ГБ', 8, 'шт', 'Шкаф'],
    ['Карта памяти 256 ГБ', 3, 'шт', 'Шкаф'],
    ['Пропеллеры', 24, 'шт', 'Шкаф'],
  ],
  accounts: { Наличные: 12_000, 'Счёт ИП': 88_000 },
  debts: { 'Долг за пульт': 30_000 },
  moves: [['Пропеллеры', 'written_off', 2, { source_location: 'Шкаф', note: 'сломались' }]],
  tasks: [
    [
      'Съёмка посёлка',
      'Кирилл Вершинин',
      { dueIn: 9, steps: ['Получить разрешение', 'Снять панораму', 'Смонтировать фильм'] },
    ],
    ['Облёт стройки', undefined, { dueIn: 11, description: 'Прораб просил снять крышу с севера' }],
    ['Продлить страховку дрона', 'Анна Крылова', { dueIn: 20 }],
    ['Отдать ролик гостинице', 'Алиса Громова', { dueIn: 12 }],
  ],
  documents: { 'Цены на съёмку': '<p>Час полёта: 6000 рублей.</p><p>Монтаж: 4000 рублей.</p>' },
};

/**
 * When said is a list, it is a conversation: for the flash drive task the first answer asks who
 * will do it, and the second creates the task once the name is given. The speaker's own name isn't
 * in staff, yet "me" in the trip request resolves to it beside the colleague's. Adding to a
 * description means sending the old text, a line break and the new sentence, as the expected text
 * holds both. The new item with zero stock must still appear, with quantity 0 rather than nothing.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Квадрокоптер поцарапан снизу, отметь в его карточке',
    answers: call(['UPDATE_ASSET_DRAFT', item('Квадрокоптер', { description: 'Поцарапан снизу' })]),
    rows: { Квадрокоптер: { text: 'Поцарапан снизу' } },
  },
  {
    said: 'облёт стройки поручи Кириллу, срок оставь тот же',
    answers: edited('Облёт стройки', { assignee_name: 'Кирилл Вершинин' }),
    rows: { 'Облёт стройки': { people: 'Кирилл Вершинин' } },
  },
  {
    said: ['Задача: передать флешку Алисе', 'Сделает Кирилл'],
    answers: [say('Кто это сделает?'), create('Передать флешку Алисе', { assignee_name: 'Кирилл Вершинин' })],
    rows: { '+task Передать флешку Алисе': { people: 'Кирилл Вершинин' } },
  },
  {
    said: 'поставь мне и Кириллу на субботу выезд в горы',
    answers: create('Выезд в горы', {
      assignee_name: 'Анна Крылова, Кирилл Вершинин',
      due_date: dayIn(daysTo(SATURDAY)),
    }),
    rows: { '+task Выезд в горы': { people: 'Анна Крылова, Кирилл Вершинин', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'добавь на склад новую позицию «Ветромер», остаток ноль',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Ветромер', quantity: 0, unit: 'шт' }]),
    rows: { '+item Ветромер': { quantity: 0 } },
  },
  {
    said: 'в описание облёта стройки добавь: пропуск на проходной',
    answers: edited('Облёт стройки', { description: 'Прораб просил снять крышу с севера\nПропуск на проходной' }),
    rows: { 'Облёт стройки': { text: 'Прораб просил снять крышу с севера\nПропуск на проходной' } },
  },
  {
    said: 'клиент вернул нам 2300 за бензин, наличными',
    answers: paid('Наличные', 'received', 2300, 'Клиент вернул за бензин'),
    rows: { '+received Наличные': { amount: 2300 }, Наличные: { quantity: 14_300 } },
  },
  {
    said: 'карты памяти на 256 теперь лежат в кофре',
    answers: call(['UPDATE_ASSET_DRAFT', item('Карта памяти 256 ГБ', { section_name: 'Кофр' })]),
    rows: { 'Карта памяти 256 ГБ': { shelf: 'Кофр' } },
  },
];

/**
 * Empty rows name no record change, even where the scripted answer drafts one: asking how many
 * propellers there are, or how the roof was to be filmed, is a question and not a new task.
 * Elsewhere rows ask for more or less than the answer gives. The compass call leaves out the
 * repeat that rows expect as weekly, and the test flight call names two people where rows want
 * one. A renamed shelf keeps its old name as the key and shows the new one in name. Comment rows
 * with empty braces list no fields, only that a comment was added.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Алиса взяла штатив на свадьбу к подруге',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Штатив', { quantity: 0, status: 'in_use', description: 'У Алисы на свадьбе' }),
      ]),
      moved('Штатив', 'issued', 1, { target_location: 'Алиса Громова' }),
    ],
    rows: { '+issued Штатив': { amount: 1 }, Штатив: { quantity: 0 } },
  },
  {
    said: 'отдала прорабу одну карту памяти на 128',
    answers: [
      moved('Карта памяти 128 ГБ', 'transferred', 1, { source_location: 'Шкаф', target_location: 'Прораб' }),
      moved('Карта памяти 128 ГБ', 'issued', 1, { target_location: 'Прораб' }),
    ],
    rows: { '+issued Карта памяти 128 ГБ': { amount: 1 }, 'Карта памяти 128 ГБ': { quantity: 7 } },
  },
  {
    said: 'Кириллу еженедельно по субботам калибровать компас',
    answers: create('Калибровать компас', { assignee_name: 'Кирилл Вершинин', due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { '+task Калибровать компас': { people: 'Кирилл Вершинин', due: due(daysTo(SATURDAY)), repeat: 'weekly' } },
  },
  {
    said: ['запиши задачу: почистить объективы', 'это Алисе'],
    answers: [
      say('Кому её поручить?'),
      create('Почистить объективы Алисе', { assignee_name: 'Алиса Громова' }),
      create('Почистить объективы', { assignee_name: 'Алиса Громова' }),
    ],
    rows: { '+task Почистить объективы': { people: 'Алиса Громова' } },
  },
  {
    said: 'нам ветромер купить надо',
    answers: [call(['CREATE_ASSET_DRAFT', { ...EMPTY_ITEM, name: 'Ветромер', unit: 'шт' }]), create('Купить ветромер')],
    rows: { '+task Купить ветромер': {} },
  },
  {
    said: 'напомни, как прораб просил снять крышу на облёте стройки',
    answers: create('Напомнить, как снимать крышу', { assignee_name: 'Анна Крылова' }),
    rows: {},
  },
  {
    said: 'фильтры эн-дэ шестнадцать пришли, 4 штуки',
    answers: [
      moved('Фильтр ND8', 'received', 4, { target_location: 'Кофр' }),
      moved('Фильтр ND16', 'received', 4, { target_location: 'Кофр' }),
    ],
    rows: { '+received Фильтр ND16': { amount: 4 }, 'Фильтр ND16': { quantity: 6 } },
  },
  {
    said: 'комментарий к ролику для гостиницы: ждём музыку',
    answers: [
      edited('Отдать ролик гостинице', { comments: ['Ждём музыку'] }),
      call(['ADD_TASK_COMMENT', task('Отдать ролик гостинице', { content: 'Ждём музыку' })]),
    ],
    rows: { '+comment Отдать ролик гостинице': {} },
  },
  {
    said: 'Съёмка посёлка: разрешение получили, отметь этот пункт',
    answers: edited('Съёмка посёлка', { status: 'done' }),
    rows: {},
  },
  {
    said: 'залила бензина на 2300 рублей, платила наличными',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 2300, asset_name: 'Бензин', target_location: 'Багажник' },
      ]),
      paid('Наличные', 'issued', 2300, 'Бензин'),
    ],
    rows: { '+issued Наличные': { amount: 2300 }, Наличные: { quantity: 9700 } },
  },
  {
    said: 'монтаж теперь 5000, поправь в ценах на съёмку',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Цены на съёмку', { content: 'Монтаж: 5000 рублей.' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Цены на съёмку', { content: '<p>Час полёта: 6000 рублей.</p><p>Монтаж: 5000 рублей.</p>' }),
      ]),
    ],
    rows: { 'Цены на съёмку': { text: '<p>Час полёта: 6000 рублей.</p><p>Монтаж: 5000 рублей.</p>' } },
  },
  {
    said: 'назначь Кириллу на четверг пробный полёт',
    answers: create('Пробный полёт', {
      assignee_name: 'Анна Крылова, Кирилл Вершинин',
      due_date: dayIn(daysTo(THURSDAY)),
    }),
    rows: { '+task Пробный полёт': { people: 'Кирилл Вершинин', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'полку Шкаф назови Стеллаж',
    answers: [
      call(['UPDATE_ASSET_DRAFT', { id: '', name_match: 'Шкаф', name: 'Стеллаж', create_if_missing: true }]),
      call(['UPDATE_ASSET_SECTION_DRAFT', ({ ref }) => ({ id: ref('Шкаф'), name: 'Стеллаж' })]),
    ],
    rows: {
      Шкаф: { name: 'Стеллаж' },
      'Карта памяти 128 ГБ': { shelf: 'Стеллаж' },
      'Карта памяти 256 ГБ': { shelf: 'Стеллаж' },
      Пропеллеры: { shelf: 'Стеллаж' },
    },
  },
  {
    said: 'облёт стройки поставь на пятницу и поручи Кириллу',
    answers: [
      edited('Облёт стройки', { due_date: dayIn(daysTo(FRIDAY)) }),
      edited('Облёт стройки', { due_date: dayIn(daysTo(FRIDAY)), assignee_name: 'Кирилл Вершинин' }),
    ],
    rows: { 'Облёт стройки': { due: due(daysTo(FRIDAY)), people: 'Кирилл Вершинин' } },
  },
  {
    said: 'глянь-ка в шкафу, сколько там пропеллеров',
    answers: create('Посмотреть, сколько пропеллеров в шкафу', { asset_name: 'Пропеллеры' }),
    rows: {},
  },
  {
    said: 'страховка дрона, комментарий: агент перезвонит',
    answers: [
      edited('Продлить страховку дрона', { description: 'Агент перезвонит' }),
      call(['ADD_TASK_COMMENT', task('Продлить страховку дрона', { content: 'Агент перезвонит' })]),
    ],
    rows: { '+comment Продлить страховку дрона': {} },
  },
];

/**
 * Gives the fixture its only exported name, since SPACE, REQUESTS and SLIPS are private to the
 * module and can reuse the same names in the neighbouring places. The Place annotation makes the
 * compiler check the three parts' shapes, but not that a name in a case exists in SPACE or that
 * the sums agree. Those links are kept by hand: with 2 ND16 filters in stock and 4 received, the
 * row must say 6, and a changed starting count makes that figure wrong.
 */
export const DRONE_PHOTOGRAPHER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
