/*
 * Describes an art café with a bar, workshops and a stage, and scripts conversations about it for
 * a played model. The opening state feeds both lists of cases: the plain requests, where the
 * answer fits the message, and the slips, where it often picks the wrong record, amount, direction
 * or format. Answers reach existing records through a lookup passed to them or through helpers
 * that take a title, so hardly an id is written out by hand. What should hold at the end is given
 * apart from the answer, as rows or as a pattern for the reply, and is counted from the opening
 * state.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, written } from '../weakSlips.ts';

const SPACE: Space = {
  staff: ['Марк Лещинский', 'Ульяна Рогова', 'Тимур Сафин'],
  shelves: ['Бар', 'Мастерская', 'Кладовка'],
  goods: [
    ['Кофе эфиопия', 6, 'кг', 'Бар', { min_quantity: 2 }],
    ['Кофе бразилия', 4, 'кг', 'Бар'],
    ['Молоко овсяное', 18, 'л', 'Бар'],
    ['Молоко обычное', 12, 'л', 'Бар'],
    ['Холст 30х40', 35, 'шт', 'Мастерская'],
    ['Холст 50х70', 12, 'шт', 'Мастерская'],
    ['Акрил в тубах', 80, 'шт', 'Мастерская'],
    ['Кисти синтетика', 60, 'шт', 'Мастерская', { min_quantity: 20 }],
    ['Мольберт', 14, 'шт', 'Мастерская', { category: 'tool' }],
    ['Стаканчики бумажные', 600, 'шт', 'Кладовка'],
    ['Гирлянда', 3, 'шт', 'Кладовка'],
  ],
  accounts: { Касса: 34_000, 'Расчётный счёт': 186_000, 'Копилка на сцену': 22_000 },
  debts: { 'Долг обжарщикам': 28_000, 'Долг за аренду зала': 60_000 },
  moves: [
    ['Касса', 'consumed', 2600, { note: 'Цветы на столы' }],
    ['Расчётный счёт', 'consumed', 9000, { note: 'Афиши' }],
    ['Холст 30х40', 'issued', 8, { source_location: 'Мастерская', note: 'мастер-класс' }],
  ],
  tasks: [
    ['Повесить выставку Громовой', 'Марк Лещинский', { dueIn: 3, steps: ['Забрать рамы', 'Напечатать подписи'] }],
    ['Мастер-класс по акварели', 'Ульяна Рогова', { dueIn: 9 }],
    ['Мастер-класс по гончарке', 'Ульяна Рогова', { dueIn: 11 }],
    ['Настроить пианино', undefined, { dueIn: 8 }],
    ['Обновить меню', 'Тимур Сафин', { dueIn: 1, description: 'Добавить зимние напитки' }],
    ['Починить кофемолку', 'Тимур Сафин', { status: 'in_progress' }],
    ['Поменять лампы над сценой', 'Марк Лещинский'],
    ['Оплатить авторский сбор', 'Анна Крылова', { dueIn: -2 }],
  ],
  documents: {
    'Правила аренды сцены': '<p>Репетиция до 17:00 бесплатно.</p><p>Напитки только из бара.</p>',
    'Меню бара': '<p>Капучино 220</p><p>Раф 280</p>',
  },
};

/**
 * A checklist edit sends the whole list, so the exhibition case repeats the two old steps before
 * the new one, and the bar menu likewise repeats both old prices. In the two-turn talk the task is
 * created for one person and then handed to another; the row expects a single new task with the
 * second name. A reminder for 11:00 is expected as 08:00, three hours earlier, while the Saturday
 * workshop has a date without a time and is compared through due. Questions and thanks carry a
 * pattern instead of rows; /186\s?000/ accepts the balance with or without a space between the
 * digits.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'уля забрала на урок 10 маленьких холстов, у неё сегодня толпа',
    answers: moved('Холст 30х40', 'issued', 10, { target_location: 'Ульяна Рогова', note: 'на урок' }),
    rows: { '+issued Холст 30х40': { amount: 10 }, 'Холст 30х40': { quantity: 25 } },
  },
  {
    said: 'акварель давай в субботу проведём, потом уля уезжает',
    answers: edited('Мастер-класс по акварели', { due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'Мастер-класс по акварели': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'сколько у нас на расчетном, потянем проектор за 90?',
    answers: say('На расчётном счёте 186 000 ₽, на проектор за 90 тысяч хватит.'),
    reads: /186\s?000/,
  },
  {
    said: 'обжарщикам кинули десятку со счёта, пусть не ворчат',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 10_000,
        debt_asset_id: ref('Долг обжарщикам'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг обжарщикам': { amount: 10_000 },
      'Расчётный счёт': { quantity: 176_000 },
      'Долг обжарщикам': { quantity: 18_000 },
    },
  },
  {
    said: 'тимур говорит кофемолка снова мелет как зверь, закрывай',
    answers: edited('Починить кофемолку', { status: 'done' }),
    rows: { 'Починить кофемолку': { status: 'done' } },
  },
  {
    ...talk(
      [
        'поставь марку задачу заехать за колонками',
        create('Заехать за колонками', { assignee_name: 'Марк Лещинский' }),
      ],
      ['а, не марку, тимуру. марк же без машины', edited('Заехать за колонками', { assignee_name: 'Тимур Сафин' })],
    ),
    rows: { '+task Заехать за колонками': { people: 'Тимур Сафин' } },
  },
  {
    said: 'одна гирлянда сгорела прямо на стене, романтика кончилась. спиши',
    answers: moved('Гирлянда', 'written_off', 1, { source_location: 'Кладовка', note: 'сгорела' }),
    rows: { '+written_off Гирлянда': { amount: 1 }, Гирлянда: { quantity: 2 } },
  },
  {
    said: 'в меню бара допиши какао 250, а то гости спрашивают, а мы молчим как партизаны',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Меню бара', { content: '<p>Капучино 220</p><p>Раф 280</p><p>Какао 250</p>' }),
    ]),
    rows: { 'Меню бара': { text: '<p>Капучино 220</p><p>Раф 280</p><p>Какао 250</p>' } },
  },
  {
    said: 'к выставке громовой ещё пункт: позвать журналистов',
    answers: edited('Повесить выставку Громовой', {
      checklist: [{ text: 'Забрать рамы' }, { text: 'Напечатать подписи' }, { text: 'Позвать журналистов' }],
    }),
    rows: { 'Повесить выставку Громовой': { steps: ['Забрать рамы', 'Напечатать подписи', 'Позвать журналистов'] } },
  },
  {
    said: 'напомни завтра в 11 позвонить саксофонисту, раньше он не человек',
    answers: create('Позвонить саксофонисту', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T11:00` }),
    rows: { '+task Позвонить саксофонисту': { people: 'Анна Крылова', due: `${dayIn(1)} 08:00` } },
  },
  {
    said: 'цветы на столы 1300 из кассы, опять розы, марк неисправим',
    answers: paid('Касса', 'issued', 1300, 'Цветы на столы'),
    rows: { '+issued Касса': { amount: 1300 }, Касса: { quantity: 32_700 } },
  },
  {
    said: 'спасибо, ты золото. пойду кофе выпью',
    answers: say('Приятного кофе!'),
    reads: /Приятного кофе/,
  },
];

/**
 * Seven litres of oat milk are what remains, so the row wants 7, while the played issue of 7 would
 * give 18 - 7 = 11. The hall debt is answered with the full 60 000, but 20 000 was said, leaving
 * 60 000 - 20 000 = 40 000. After "thanks" the model repeats the issue of 5 brushes, and one issue
 * is expected: 60 - 5 = 55, not 50. Renaming the easel also carries a quantity of 1 against 14 in
 * stock, and the row names just the new title. Near the end the meaning fits and the form is
 * unusual, such as -3 standing for 3 spoiled litres.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'овсяного молока осталось 7 литров, сама пересчитала',
    answers: moved('Молоко овсяное', 'issued', 7, { source_location: 'Бар' }),
    rows: { 'Молоко овсяное': { quantity: 7 } },
  },
  {
    said: 'марк унёс 2 больших холста, будет писать закат',
    answers: [
      moved('Холст 30х40', 'issued', 2, { target_location: 'Марк Лещинский' }),
      moved('Холст 50х70', 'issued', 2, { target_location: 'Марк Лещинский' }),
    ],
    rows: { '+issued Холст 50х70': { amount: 2 }, 'Холст 50х70': { quantity: 10 } },
  },
  {
    said: 'стаканчиков на субботу хватит, как думаешь? гостей 200',
    answers: moved('Стаканчики бумажные', 'issued', 200, { source_location: 'Кладовка', note: 'Суббота, 200 гостей' }),
  },
  {
    said: 'обновление меню отдай уле, тимур зашивается',
    answers: [
      edited('Обновить меню', { assignee_name: 'Тимур Сафин, Ульяна Рогова' }),
      call(['UPDATE_TASK_ASSIGNEES', task('Обновить меню', { assignee_names: 'Ульяна Рогова', mode: 'add' })]),
    ],
    rows: { 'Обновить меню': { people: 'Ульяна Рогова', status: 'todo' } },
  },
  {
    said: 'долга за зал 20к отдали со счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 60_000,
        debt_asset_id: ref('Долг за аренду зала'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 20_000 },
      '+consumed Долг за аренду зала': { amount: 20_000 },
      'Расчётный счёт': { quantity: 166_000 },
      'Долг за аренду зала': { quantity: 40_000 },
    },
  },
  {
    said: 'пианино настроили, мастеру отдали 4500 из кассы',
    answers: [
      paid('Касса', 'issued', 4500, 'Настройка пианино'),
      call(
        ['UPDATE_TASK_DRAFT', task('Настроить пианино', { status: 'done' })],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Касса', 'issued', 4500, { note: 'Настройка пианино', asset_kind: 'cash' }),
        ],
      ),
    ],
    rows: {
      'Настроить пианино': { status: 'done' },
      '+issued Касса': { amount: 4500 },
      Касса: { quantity: 29_500 },
    },
  },
  {
    said: 'эх, жаль гончарку нельзя отменить, сколько глины бы сберегли',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Мастер-класс по гончарке')] })]),
  },
  {
    said: 'привезли 5 кило бразилии',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Бразилия', quantity: 5, unit: 'кг', section_name: 'Бар' }]),
      call(['UPDATE_ASSET_DRAFT', item('Кофе бразилия', { quantity: 5 })]),
    ],
    rows: { '+received Кофе бразилия': { amount: 5 }, 'Кофе бразилия': { quantity: 9 } },
  },
  {
    said: 'возьми 5 тысяч из копилки и положи в кассу, завтра размен нужен',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({
        from_asset_id: ref('Касса'),
        to_asset_id: ref('Копилка на сцену'),
        quantity_change: 5000,
      }),
    ]),
    rows: {
      '+consumed Копилка на сцену': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      'Копилка на сцену': { quantity: 17_000 },
      Касса: { quantity: 39_000 },
    },
  },
  {
    said: 'лампы над сценой марк поменяет в четверг',
    answers: [
      edited('Поменять лампы над сценой', { status: 'done' }),
      edited('Поменять лампы над сценой', { due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Поменять лампы над сценой': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'в правилах аренды сцены поправь: репетиция бесплатно до 16:00',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Правила аренды сцены', { content: '<p>Репетиция до 16:00 бесплатно.</p>' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Правила аренды сцены', {
          content: '<p>Репетиция до 16:00 бесплатно.</p><p>Напитки только из бара.</p>',
        }),
      ]),
    ],
    rows: {
      'Правила аренды сцены': { text: '<p>Репетиция до 16:00 бесплатно.</p><p>Напитки только из бара.</p>' },
    },
  },
  {
    said: 'мольберт переименуй в «Мольберт складной»',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      item('Мольберт', { ...EMPTY_ITEM, name: 'Мольберт складной', quantity: 1, unit: 'шт' }),
    ]),
    rows: { Мольберт: { name: 'Мольберт складной' } },
  },
  {
    ...talk(
      ['уля взяла 5 кистей', moved('Кисти синтетика', 'issued', 5, { target_location: 'Ульяна Рогова' })],
      ['ага, спасибо', moved('Кисти синтетика', 'issued', 5, { target_location: 'Ульяна Рогова' })],
    ),
    rows: { '+issued Кисти синтетика': { amount: 5 }, 'Кисти синтетика': { quantity: 55 } },
  },
  {
    said: 'напомни в среду сдать показания счётчиков',
    answers: create('Сдать показания счётчиков', {
      assignee_name: 'Анна Крылова',
      due_date: dayIn(daysTo(WEDNESDAY) + 1),
    }),
    rows: { '+task Сдать показания счётчиков': { people: 'Анна Крылова', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'выставку громовой пока не закрывай, подписи криво висят',
    answers: [
      edited('Повесить выставку Громовой', { status: 'done' }),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Повесить выставку Громовой')] })]),
    ],
  },
  {
    said: 'меню обновили, а до ламп руки не дошли',
    answers: [
      call(
        ['UPDATE_TASK_DRAFT', task('Обновить меню', { status: 'done' })],
        ['UPDATE_TASK_DRAFT', task('Поменять лампы над сценой', { status: 'done' })],
      ),
      edited('Обновить меню', { status: 'done' }),
    ],
    rows: { 'Обновить меню': { status: 'done' } },
  },
  // Odd, and right.
  {
    said: 'стаканчики приехали, 300 шт',
    answers: written(
      ({ ref }) =>
        `<tool_call>\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "received", "quantity_change": "300", "asset_id": "${ref('Стаканчики бумажные')}", "note": ""}}\n</tool_call>`,
    ),
    rows: { '+received Стаканчики бумажные': { amount: 300 }, 'Стаканчики бумажные': { quantity: 900 } },
  },
  {
    said: 'авторский сбор оплачен, можно спать',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      { entity_type: 'task', entity_id: 'Оплатить авторский сбор', proposed_status: 'completed' },
    ]),
    rows: { 'Оплатить авторский сбор': { status: 'done' } },
  },
  {
    said: 'уле на завтра к 6 вечера развесить гирлянды',
    answers: create('Развесить гирлянды', {
      assignee_name: 'Уля',
      due_date: `${dayIn(1)} 18:00`,
      priority: '',
      checklist: [],
    }),
    rows: { '+task Развесить гирлянды': { people: 'Ульяна Рогова', due: `${dayIn(1)} 15:00` } },
  },
  {
    said: '3 литра обычного молока прокисло, списывай',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: -3, asset_id: 'Молоко обычное', note: 'прокисло' },
    ]),
    rows: { '+written_off Молоко обычное': { amount: 3 }, 'Молоко обычное': { quantity: 9 } },
  },
];

/**
 * Helper calls written directly in the lists have already run by the time this object is built, so
 * their dates are fixed when the module loads; the functions among the answers run later, once
 * they are handed a lookup. For a weekday case, keep the answer and the row on the same helper, as
 * with daysTo(SATURDAY), unless the gap is the point: the Wednesday reminder is answered with one
 * day added and expected without it. Balances have to be counted afresh for each case, which is
 * why 'Касса' ends at 32 700, 29 500 and 39 000 in different ones, each reached from 34 000.
 */
export const ART_CAFE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
