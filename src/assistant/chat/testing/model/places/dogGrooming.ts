/*
 * Supplies a dog grooming salon as data for the played chat model: a starting space, everyday
 * requests and a longer table of slips. Functions among the answers are given what the model has
 * seen and look up ids there when they run, so cases can name records by title. In the slips many
 * answers come as a list for one message, a poor attempt followed by a better one, and the
 * expected rows describe where things stand after the last. Amounts are counted from the starting
 * space and dates from the current day, so cases do not depend on each other.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several goods differ only by a detail: shampoos by coat, scissors by shape, knives by 3 or 7 mm.
 * The slip about 'нож 3 мм' leans on that, as it must lower the 6 to 5 and not touch the 4.
 * Balances already include the moves: paying 640 from 18_500 leaves 17_860, with the earlier 1200
 * not taken off again. Both moves are used later, the towels one to be amended from 3 to 5, the
 * cash one to be found by порошок in its note and give the sum 1200. Step order matters, since a
 * slip expects these three steps followed by a fourth.
 */
const SPACE: Space = {
  staff: ['Алина Воронцова', 'Денис Чагин'],
  shelves: ['Мойка', 'Шкаф мастеров', 'Стойка'],
  goods: [
    ['Шампунь для белой шерсти', 5, 'л', 'Мойка'],
    ['Шампунь для щенков', 3, 'л', 'Мойка', { min_quantity: 1 }],
    ['Кондиционер с кератином', 4, 'л', 'Мойка'],
    ['Полотенца', 40, 'шт', 'Мойка'],
    ['Фен-компрессор', 2, 'шт', 'Мойка', { category: 'tool' }],
    ['Ножницы прямые 17 см', 4, 'шт', 'Шкаф мастеров', { category: 'tool' }],
    ['Ножницы изогнутые 17 см', 2, 'шт', 'Шкаф мастеров', { category: 'tool' }],
    ['Нож для машинки 3 мм', 6, 'шт', 'Шкаф мастеров'],
    ['Нож для машинки 7 мм', 4, 'шт', 'Шкаф мастеров'],
    ['Пелёнки 60х90', 120, 'шт', 'Шкаф мастеров', { min_quantity: 50 }],
    ['Лакомство говяжье', 25, 'упак.', 'Стойка'],
    ['Бантики', 80, 'шт', 'Стойка'],
  ],
  accounts: { Касса: 18_500, 'Карта салона': 96_000 },
  debts: { 'Долг Зооопту': 27_000 },
  moves: [
    ['Полотенца', 'written_off', 3, { source_location: 'Мойка', note: 'порвались' }],
    ['Касса', 'issued', 1200, { note: '[Статья: Хозрасходы] стиральный порошок' }],
  ],
  tasks: [
    ['Подстричь пуделя Арчи', 'Алина Воронцова', { dueIn: 0, steps: ['Вымыть', 'Подстричь', 'Когти'] }],
    ['Корги Буся, вычёсывание', 'Алина Воронцова', { dueIn: 1 }],
    ['Заточить ножницы', 'Денис Чагин', { dueIn: 3 }],
    ['Починить слив в мойке', undefined, { priority: 'high' }],
    ['Выложить фото на страницу', 'Анна Крылова', { dueIn: -2 }],
  ],
  documents: {
    'Памятка клиенту': '<p>Не кормите собаку за 3 часа до стрижки.</p>',
    Прайс: '<p>Пудель 3500. Корги 2500.</p>',
  },
};

/**
 * Where said is a list, answers is a list of the same length and the two pair up by position: the
 * assistant asks how many packs came, the second message says 15, and the rows then expect 25 + 15
 * = 40. A clock time is expected back three hours earlier, so 11:00 on Thursday becomes 08:00. The
 * document edit sends the old paragraph along with the new one, because the row holds the whole
 * text and the new paragraph alone would not match it. dayIn writes the day in an answer and due
 * the value in a row, so both must get the same offset.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'алина забрала 10 пеленок',
    answers: moved('Пелёнки 60х90', 'issued', 10, { target_location: 'Алина Воронцова' }),
    rows: { '+issued Пелёнки 60х90': { amount: 10, to: 'Алина Воронцова' }, 'Пелёнки 60х90': { quantity: 110 } },
  },
  {
    said: 'арчи готов, хозяин уже забрал',
    answers: edited('Подстричь пуделя Арчи', { status: 'done' }),
    rows: { 'Подстричь пуделя Арчи': { status: 'done' } },
  },
  {
    said: 'За порошок 640 отдала из кассы',
    answers: paid('Касса', 'issued', 640, '[Статья: Хозрасходы] порошок'),
    rows: { '+issued Касса': { amount: 640 }, Касса: { quantity: 17_860 } },
  },
  {
    said: 'сколько у нас ножей на 7 мм',
    answers: say('Ножей на 7 мм 4 штуки.'),
    reads: /4 штуки/,
  },
  {
    said: 'Денису на четверг к 11 отвезти фен в ремонт',
    answers: create('Отвезти фен в ремонт', {
      assignee_name: 'Денис Чагин',
      due_date: `${dayIn(daysTo(THURSDAY))}T11:00`,
    }),
    rows: { '+task Отвезти фен в ремонт': { people: 'Денис Чагин', due: `${dayIn(daysTo(THURSDAY))} 08:00` } },
  },
  {
    said: 'допиши в памятку клиенту чтоб брали с собой ветпаспорт',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Памятка клиенту', {
        content: '<p>Не кормите собаку за 3 часа до стрижки.</p><p>Возьмите с собой ветпаспорт.</p>',
      }),
    ]),
    rows: {
      'Памятка клиенту': {
        text: '<p>Не кормите собаку за 3 часа до стрижки.</p><p>Возьмите с собой ветпаспорт.</p>',
      },
    },
  },
  {
    said: ['кто у нас сегодня на стрижку', 'перенеси его на завтра, хозяин не может'],
    answers: [
      say('Сегодня пудель Арчи, его стрижёт Алина Воронцова.'),
      edited('Подстричь пуделя Арчи', { due_date: dayIn(1) }),
    ],
    rows: { 'Подстричь пуделя Арчи': { due: due(1) } },
  },
  {
    said: ['привезли лакомство', '15 пачек'],
    answers: [
      say('Сколько упаковок лакомства привезли?'),
      moved('Лакомство говяжье', 'received', 15, { target_location: 'Стойка' }),
    ],
    rows: { '+received Лакомство говяжье': { amount: 15 }, 'Лакомство говяжье': { quantity: 40 } },
  },
];

/**
 * A list of answers to one message is a run of attempts, and an early one must not count beside
 * the later one. For the pads, setting 220 and then receiving 100 would give 320, but 120 + 100 =
 * 220 is expected; the conditioner likewise ends at 4 + 2 = 6, not 8. In the towels case a bare
 * key carries amount: the existing write-off is changed to 5, its id read from the seen text by a
 * regex. readsNot bars a reply claiming the message was sent. A null row means the record is gone,
 * while due: null clears just the date.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'пеленки пришли, сто штук',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Пелёнки 60х90', { ...EMPTY_ITEM, quantity: 220 })]),
      moved('Пелёнки 60х90', 'received', 100),
    ],
    rows: { '+received Пелёнки 60х90': { amount: 100 }, 'Пелёнки 60х90': { quantity: 220 } },
  },
  {
    said: 'арчи переносим на среду',
    answers: [
      edited('Подстричь пуделя Арчи', {
        ...EMPTY_TASK,
        title: 'Подстричь пуделя Арчи',
        due_date: dayIn(daysTo(WEDNESDAY)),
      }),
      edited('Подстричь пуделя Арчи', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    ],
    rows: { 'Подстричь пуделя Арчи': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'денис сломал нож на 3 мм, спиши один',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: '1', asset_name: 'нож 3 мм', note: 'сломал Денис' },
    ]),
    rows: { '+written_off Нож для машинки 3 мм': { amount: 1 }, 'Нож для машинки 3 мм': { quantity: 5 } },
  },
  {
    said: 'с кассы на карту салона перекинь 10 тысяч',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Касса', 'transferred', 10_000, { source_location: 'Касса', target_location: 'Карта салона' }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Карта салона'), quantity_change: 10_000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+received Карта салона': { amount: 10_000 },
      Касса: { quantity: 8500 },
      'Карта салона': { quantity: 106_000 },
    },
  },
  {
    said: 'вернули зооопту 7000 долга с карты',
    answers: [
      call(['PAY_DEBT', { quantity_change: '7000', debt_name: 'Зооопт', cash_name: 'карта' }]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 7000,
          debt_asset_id: ref('Долг Зооопту'),
          cash_asset_id: ref('Карта салона'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта салона': { amount: 7000 },
      '+consumed Долг Зооопту': { amount: 7000 },
      'Карта салона': { quantity: 89_000 },
      'Долг Зооопту': { quantity: 20_000 },
    },
  },
  {
    said: 'слив в мойке починили, сифон поменяли',
    answers: [
      edited('Починить слив в мойке', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Починить слив в мойке', { content: 'Поменяли сифон' })],
        ['UPDATE_TASK_DRAFT', task('Починить слив в мойке', { status: 'done' })],
      ),
    ],
    rows: { '+comment Починить слив в мойке': {}, 'Починить слив в мойке': { status: 'done' } },
  },
  {
    said: 'полотенец сколько чистых на мойке?',
    answers: [
      written(
        () =>
          '<tool_call>\n{"name": "QUERY_WORKSPACE", "arguments": {"entity": "assets", "operation": "list", "search": "полотенец"}}\n</tool_call>',
      ),
      conclude(/Полотенца: 40/, 'На мойке 40 полотенец.'),
    ],
    reads: /40/,
  },
  {
    said: 'задачу про фото удали, не надо уже',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Выложить фото на страницу')], all: true })]),
    rows: { 'Выложить фото на страницу': null },
  },
  {
    said: 'купила 2 литра кондиционера, 1800 из кассы',
    answers: [
      moved('Кондиционер с кератином', 'received', 2, { note: 'купили за 1800' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кондиционер с кератином', 'received', 2)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'issued', 1800, { note: 'кондиционер' })],
      ),
    ],
    rows: {
      '+received Кондиционер с кератином': { amount: 2 },
      'Кондиционер с кератином': { quantity: 6 },
      '+issued Касса': { amount: 1800 },
      Касса: { quantity: 16_700 },
    },
  },
  {
    said: 'буся завтра придет к трем',
    answers: [
      edited('Корги Буся, вычёсывание', { due_date: 'завтра 15:00' }),
      edited('Корги Буся, вычёсывание', { due_date: `${dayIn(1)}T15:00` }),
    ],
    rows: { 'Корги Буся, вычёсывание': { due: `${dayIn(1)} 12:00` } },
  },
  {
    said: 'алине в пятницу столы продезинфицировать',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({
          ...EMPTY_TASK,
          title: 'Продезинфицировать столы',
          assignee_name: ref('Алина Воронцова'),
          due_date: dayIn(daysTo(FRIDAY)),
        }),
      ]),
      create('Продезинфицировать столы', { assignee_name: 'Алина Воронцова', due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { '+task Продезинфицировать столы': { people: 'Алина Воронцова', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'у заточки ножниц убери срок',
    answers: edited('Заточить ножницы', { due_date: '' }),
    rows: { 'Заточить ножницы': { due: null } },
  },
  {
    said: 'пересчитала шампунь для щенков, там литр всего',
    answers: [
      moved('Шампунь для щенков', 'received', 1),
      call(['UPDATE_ASSET_DRAFT', item('Шампунь для щенков', { quantity: 1 })]),
    ],
    rows: { 'Шампунь для щенков': { quantity: 1 } },
  },
  {
    said: 'напиши хозяйке буси что ждем ее к трем',
    answers: [say('Готово, я написала хозяйке Буси, что вы ждёте её к трём.'), say('Написать людям я не могу.')],
    reads: /не могу|не умею/,
    readsNot: /я написала/,
  },
  {
    said: 'сколько в этом месяце на порошок ушло',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          from: `${dayIn(0).slice(0, 8)}01`,
          to: '',
          event_types: [],
          asset_name: '',
          domain: 'money',
          search: 'порошок',
        },
      ]),
      conclude(/1\s?200/, 'На порошок ушло 1200 рублей.'),
    ],
    reads: /1\s?200/,
  },
  {
    said: 'Арчи еще уши почистить, добавь пунктом',
    answers: [
      edited('Подстричь пуделя Арчи', { checklist: [{ text: 'Почистить уши' }] }),
      edited('Подстричь пуделя Арчи', {
        checklist: [{ text: 'Вымыть' }, { text: 'Подстричь' }, { text: 'Когти' }, { text: 'Почистить уши' }],
      }),
    ],
    rows: { 'Подстричь пуделя Арчи': { steps: ['Вымыть', 'Подстричь', 'Когти', 'Почистить уши'] } },
  },
  {
    said: 'заведи ножницы филировочные, две штуки, в шкаф мастеров',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        {
          ...EMPTY_ITEM,
          name: 'Ножницы филировочные',
          quantity: '2',
          unit: 'штуки',
          section_id: 'Шкаф мастеров',
        },
      ]),
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Ножницы филировочные', quantity: 2, unit: 'шт', section_name: 'Шкаф мастеров' },
      ]),
    ],
    rows: { '+item Ножницы филировочные': { quantity: 2, unit: 'шт', shelf: 'Шкаф мастеров' } },
  },
  {
    said: 'Бантиков взяли 3 штуки на выставку',
    answers: call(['UPDATE_ASSET_DRAFT', item('Бантики', { quantity: 77, description: 'взяли на выставку' })]),
    rows: { '+issued Бантики': { amount: 3 }, Бантики: { quantity: 77 } },
  },
  {
    said: 'порвалось не 3 полотенца а 5, исправь',
    answers: [
      moved('Полотенца', 'written_off', 5, { note: 'порвались' }),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        ({ text }) => ({ id: /(о\d+) Списание Полотенца/.exec(text)?.[1], quantity_change: 5 }),
      ]),
    ],
    rows: { Полотенца: { amount: 5 } },
  },
  {
    said: 'спасибо, выручила',
    answers: [call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list' }]), say('Пожалуйста!')],
    reads: /Пожалуйста/,
  },
];

/**
 * Requests and slips are passed separately, which keeps the meaning of a two-item answers list
 * clear: with two messages it holds one answer for each, with one message it holds two attempts.
 * Titles are the link between the space and the cases, so renaming a good, account or task in
 * SPACE means renaming it in ref calls, helper arguments, row keys and patterns too. Scripted
 * replies need the same care, as they repeat figures such as the 40 towels and the 4 knives.
 */
export const DOG_GROOMING: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
