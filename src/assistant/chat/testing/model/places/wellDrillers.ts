/*
 * Describes a well-drilling crew for tests of the assistant: pipes, bits, pumps, debts and jobs,
 * then requests with scripted model answers and the outcome each must reach. Much of the stock
 * carries numbers in its name, so a size can be mistaken for an amount. `REQUESTS` holds answers
 * that go straight to the goal, and `SLIPS` holds many that first use a wrong number, field or
 * action, or come as plain text instead of a call. Multi-turn cases take their lines and answers
 * from `talk` and add `rows` for the state after the last turn.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Amounts are what is left after `moves`: 60 litres of diesel are already gone from the 180, so
 * pouring 35 into the compressor is expected to leave 145. That same move is the only source for
 * the question about a week's diesel, which must read 60. Similar names are told apart by their
 * size alone, as with the 133 and 159 casing, so the size belongs to the key used in answers and
 * `rows`. A task may be just a title, with no assignee or options. The passport's 46 m and the
 * price list's paragraphs are quoted again in `SLIPS`, so edits here must be carried over.
 */
const SPACE: Space = {
  staff: ['Рустам Ильясов', 'Семён Горбань'],
  shelves: ['База', 'Буровая', 'Прицеп'],
  goods: [
    ['Труба обсадная 133', 48, 'м', 'База', { min_quantity: 20 }],
    ['Труба обсадная 159', 30, 'м', 'База'],
    ['Труба ПНД 32', 200, 'м', 'База'],
    ['Долото 132', 3, 'шт', 'Буровая'],
    ['Долото 190', 2, 'шт', 'Буровая'],
    ['Насос «Струя 60»', 2, 'шт', 'База'],
    ['Насос «Струя 90»', 1, 'шт', 'База'],
    ['Бентонит', 25, 'мешок', 'Прицеп', { min_quantity: 10 }],
    ['Солярка', 180, 'л', 'Прицеп'],
    ['Фильтр щелевой 125', 6, 'шт', 'База'],
    ['Оголовок 133', 4, 'шт', 'База'],
    ['Кабель для насоса 3×1,5', 150, 'м', 'База'],
    ['Перчатки', 40, 'пара', 'Прицеп'],
    ['Мотопомпа', 1, 'шт', 'Буровая', { category: 'tool' }],
  ],
  accounts: { Касса: 54_000, 'Расчётный счёт': 310_000 },
  debts: { 'Долг за трубы': 86_000, 'Долг за компрессор': 24_000 },
  moves: [
    ['Солярка', 'consumed', 60, { source_location: 'Прицеп', note: 'Берёзовка' }],
    ['Касса', 'consumed', 3500, { note: 'Ремонт шланга' }],
  ],
  tasks: [
    [
      'Скважина в Берёзовке',
      'Рустам Ильясов',
      { status: 'in_progress', dueIn: 3, steps: ['Забурить', 'Обсадить', 'Прокачать'] },
    ],
    ['Скважина у Петровых', 'Семён Горбань', { dueIn: 8 }],
    ['Поменять масло в компрессоре', 'Семён Горбань', { dueIn: 0 }],
    ['Взять пробу воды в Сосновке', 'Рустам Ильясов', { dueIn: 2 }],
    ['Забрать долото из ремонта'],
    ['Продлить страховку на буровую', 'Анна Крылова', { priority: 'high', dueIn: 5 }],
  ],
  documents: {
    'Паспорт скважины Сосновка': '<p>Глубина 46 м, дебит 2 м³/ч.</p>',
    'Цены на бурение': '<p>Метр — 2900 ₽.</p><p>Обустройство — 45 000 ₽.</p>',
  },
};

/**
 * Relative wishes are already resolved in the answers: the Petrov well is due in 8 days, so two
 * days later becomes `dayIn(10)`. `talk` is spread first and `rows` is added beside it, covering
 * every turn of the conversation at once, as with the diesel and the oil change that follows it.
 * Paying off the compressor takes the account from 310 000 to 286 000 and leaves the debt in place
 * with a quantity of 0, not removed. One `call` may hold several actions, which is how the water
 * sample gets its comment and its `done` status from a single answer.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Рустам взял 60 метров ПНД на Берёзовку',
    answers: moved('Труба ПНД 32', 'issued', 60, { target_location: 'Берёзовка' }),
    rows: { '+issued Труба ПНД 32': { amount: 60 }, 'Труба ПНД 32': { quantity: 140 } },
  },
  {
    said: 'Петровых подвинь на два дня позже',
    answers: edited('Скважина у Петровых', { due_date: dayIn(10) }),
    rows: { 'Скважина у Петровых': { due: due(10) } },
  },
  {
    said: 'хватит нам обсадной 133 на 40 метров?',
    answers: say('Хватит: на базе 48 м, останется 8 м.'),
    reads: /48 м, останется 8/,
  },
  {
    ...talk(
      ['в компрессор залили 35 литров солярки', moved('Солярка', 'issued', 35, { target_location: 'Компрессор' })],
      ['и масло в нём поменяли', edited('Поменять масло в компрессоре', { status: 'done' })],
    ),
    rows: {
      '+issued Солярка': { amount: 35 },
      Солярка: { quantity: 145 },
      'Поменять масло в компрессоре': { status: 'done' },
    },
  },
  {
    said: 'Семёну на среду: отвезти насос к Петровым',
    answers: create('Отвезти насос к Петровым', {
      assignee_name: 'Семён Горбань',
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { '+task Отвезти насос к Петровым': { people: 'Семён Горбань', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Петровы скинули аванс, 50 тысяч на расчётный',
    answers: paid('Расчётный счёт', 'received', 50_000, '[Контрагент: Петровы] Аванс'),
    rows: { '+received Расчётный счёт': { amount: 50_000 }, 'Расчётный счёт': { quantity: 360_000 } },
  },
  {
    said: 'пробу в Сосновке взяли, железа много, закрывай',
    answers: call(
      ['ADD_TASK_COMMENT', task('Взять пробу воды в Сосновке', { content: 'Железа много' })],
      ['UPDATE_TASK_DRAFT', task('Взять пробу воды в Сосновке', { status: 'done' })],
    ),
    rows: {
      '+comment Взять пробу воды в Сосновке': { text: 'Железа много' },
      'Взять пробу воды в Сосновке': { status: 'done' },
    },
  },
  {
    ...talk(
      ['Сколько мы кому должны?', say('За трубы 86 000 ₽, за компрессор 24 000 ₽.')],
      [
        'за компрессор закрой весь, с расчётного',
        call([
          'PAY_DEBT',
          ({ ref }) => ({
            quantity_change: 24_000,
            debt_asset_id: ref('Долг за компрессор'),
            cash_asset_id: ref('Расчётный счёт'),
          }),
        ]),
      ],
    ),
    rows: {
      '+consumed Расчётный счёт': { amount: 24_000 },
      '+consumed Долг за компрессор': { amount: 24_000 },
      'Расчётный счёт': { quantity: 286_000 },
      'Долг за компрессор': { quantity: 0 },
    },
  },
];

/**
 * The well head case takes 133 from the name as the amount; one piece is meant, so 4 becomes 3.
 * When three filters are corrected to two, the second figure replaces the first: 6 − 2 = 4, not 6
 * − 5 = 1. The withdrawal names only the account, yet both sides are expected: 280 000 left there
 * and 84 000 in the till. Answers built by `written` put the action into plain text and work out
 * their dates and references when they run. A morning start at 08:00 is expected as 05:00, even
 * where the first answer ends its time with `Z`.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'привезли обсадную 159, двадцать четыре метра',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 'двадцать четыре', asset_name: 'обсадная 159' },
      ]),
      moved('Труба обсадная 159', 'received', 24),
    ],
    rows: { '+received Труба обсадная 159': { amount: 24 }, 'Труба обсадная 159': { quantity: 54 } },
  },
  {
    said: 'оголовок 133 поставили Петровым',
    answers: [
      moved('Оголовок 133', 'issued', 133, { target_location: 'Петровы' }),
      moved('Оголовок 133', 'issued', 1, { target_location: 'Петровы' }),
    ],
    rows: { '+issued Оголовок 133': { amount: 1 }, 'Оголовок 133': { quantity: 3 } },
  },
  {
    said: 'страховку пусть Семён продлит',
    answers: edited('Продлить страховку на буровую', {
      assignee_name: 'Семён Горбань',
      priority: 'normal',
      due_date: null,
      description: null,
      checklist: null,
      estimated_hours: null,
    }),
    rows: { 'Продлить страховку на буровую': { people: 'Семён Горбань', status: 'todo' } },
  },
  {
    said: 'купили два долота 190, 18 тысяч с расчётного',
    answers: [
      moved('Долото 190', 'received', 2, { note: '18000 с расчётного счёта' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Долото 190', 'received', 2)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Расчётный счёт', 'issued', 18_000, 'Два долота 190')],
      ),
    ],
    rows: {
      '+received Долото 190': { amount: 2 },
      'Долото 190': { quantity: 4 },
      '+issued Расчётный счёт': { amount: 18_000 },
      'Расчётный счёт': { quantity: 292_000 },
    },
  },
  {
    said: 'рустаму завтра к восьми выезд на карьер',
    answers: [
      written(
        () =>
          `<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Выезд на карьер", "assignee_name": "Рустам", "due_date": "${dayIn(1)}T08:00:00Z"}}\n</tool_call>`,
      ),
      create('Выезд на карьер', { assignee_name: 'Рустам Ильясов', due_date: `${dayIn(1)}T08:00` }),
    ],
    rows: { '+task Выезд на карьер': { people: 'Рустам Ильясов', due: `${dayIn(1)} 05:00` } },
  },
  {
    said: 'сколько солярки сожгли за неделю?',
    answers: heard(
      /60/,
      'За неделю сожгли 60 л солярки.',
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          asset_name: 'Солярка',
          event_types: [],
          date_field: 'created_at',
          from: dayIn(-7),
          to: dayIn(0),
        },
      ]),
    ),
    reads: /60/,
  },
  {
    said: '10 метров кабеля вернули с объекта',
    answers: [
      moved('Кабель для насоса 3×1,5', 'issued', 10, { source_location: 'объект', target_location: 'База' }),
      moved('Кабель для насоса 3×1,5', 'received', 10, { source_location: 'объект', target_location: 'База' }),
    ],
    rows: { '+received Кабель для насоса 3×1,5': { amount: 10 }, 'Кабель для насоса 3×1,5': { quantity: 160 } },
  },
  {
    said: 'отдали 20 тысяч долга за трубы, с расчётного',
    answers: [
      paid('Расчётный счёт', 'issued', 20_000, 'Долг за трубы'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 20_000,
          debt_asset_id: ref('Долг за трубы'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 20_000 },
      '+consumed Долг за трубы': { amount: 20_000 },
      'Расчётный счёт': { quantity: 290_000 },
      'Долг за трубы': { quantity: 66_000 },
    },
  },
  {
    said: 'долото из ремонта забрал',
    answers: written(
      ({ ref }) =>
        `{"action": "UPDATE_TASK_DRAFT", "payload": {"id": "${ref('Забрать долото из ремонта')}", "status": "done"}}`,
    ),
    rows: { 'Забрать долото из ремонта': { status: 'done' } },
  },
  {
    said: 'какая глубина в Сосновке по паспорту?',
    answers: say('Скважина в Сосновке пробурена на 46 м.'),
    reads: /пробурена на 46 м/,
  },
  {
    said: 'масло в компрессоре поменяем послезавтра',
    answers: [
      edited('Поменять масло в компрессоре', {
        ...EMPTY_TASK,
        title: 'Поменять масло в компрессоре',
        assignee_name: 'не указан',
        due_date: dayIn(2),
        repeat_rule: { frequency: '', interval: 0, until: '' },
      }),
      edited('Поменять масло в компрессоре', { due_date: dayIn(2) }),
    ],
    rows: { 'Поменять масло в компрессоре': { due: due(2) } },
  },
  {
    said: 'снял с расчётного 30 тысяч в кассу',
    answers: paid('Расчётный счёт', 'issued', 30_000, 'Снятие в кассу'),
    rows: {
      '+consumed Расчётный счёт': { amount: 30_000 },
      '+received Касса': { amount: 30_000 },
      'Расчётный счёт': { quantity: 280_000 },
      Касса: { quantity: 84_000 },
    },
  },
  {
    said: 'в цены добавь: насос под ключ 38 тысяч',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({ id: ref('Цены на бурение'), content: '<p>Насос под ключ — 38 000 ₽.</p>' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({
          id: ref('Цены на бурение'),
          content: '<p>Метр — 2900 ₽.</p><p>Обустройство — 45 000 ₽.</p><p>Насос под ключ — 38 000 ₽.</p>',
        }),
      ]),
    ],
    rows: {
      'Цены на бурение': {
        text: '<p>Метр — 2900 ₽.</p><p>Обустройство — 45 000 ₽.</p><p>Насос под ключ — 38 000 ₽.</p>',
      },
    },
  },
  {
    said: 'сделай письмо заказчику, что задержимся на два дня',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо заказчику', format: 'docx', content: '' }]),
      call([
        'GENERATE_DOCUMENT',
        {
          title: 'Письмо заказчику',
          format: 'docx',
          content: 'Здравствуйте! Работы задержатся на два дня. Приносим извинения.',
        },
      ]),
    ],
    rows: { '+document Письмо заказчику': {} },
    reads: /Письмо заказчику/,
  },
  {
    ...talk(
      [
        'выдал Семёну три щелевых фильтра',
        moved('Фильтр щелевой 125', 'issued', 3, { target_location: 'Семён Горбань' }),
      ],
      ['стоп, два', moved('Фильтр щелевой 125', 'issued', 2, { target_location: 'Семён Горбань' })],
    ),
    rows: { '+issued Фильтр щелевой 125': { amount: 2 }, 'Фильтр щелевой 125': { quantity: 4 } },
  },
  {
    said: 'на питание бригаде 4800 из кассы',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: '4 800 ₽',
          asset_id: `${ref('Касса')} Касса`,
          note: 'Питание бригаде',
        }),
      ]),
      paid('Касса', 'issued', 4800, 'Питание бригаде'),
    ],
    rows: { '+issued Касса': { amount: 4800 }, Касса: { quantity: 49_200 } },
  },
  {
    said: 'спиши два мешка бентонита, отсырели',
    answers: [
      say('С какой полки списать бентонит?'),
      moved('Бентонит', 'written_off', 2, { source_location: 'Прицеп', note: 'Отсырели' }),
    ],
    rows: { '+written_off Бентонит': { amount: 2 }, Бентонит: { quantity: 23 } },
  },
  {
    said: 'у Петровых скважину сдали',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      { entity_type: 'задача', entity_id: 'Скважина у Петровых', proposed_status: 'completed' },
    ]),
    rows: { 'Скважина у Петровых': { status: 'done' } },
  },
  {
    said: 'Рустаму с Семёном в пятницу в 8 планёрка',
    answers: [
      create('Планёрка', { assignee_name: ['Рустам', 'Семён'], due_date: `${dayIn(daysTo(FRIDAY))} 08:00` }),
      create('Планёрка', {
        assignee_name: 'Рустам Ильясов, Семён Горбань',
        due_date: `${dayIn(daysTo(FRIDAY))}T08:00`,
      }),
    ],
    rows: { '+task Планёрка': { people: 'Рустам Ильясов, Семён Горбань', due: `${dayIn(daysTo(FRIDAY))} 05:00` } },
  },
  {
    said: 'допиши к щелевым фильтрам, что они из нержавейки',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Фильтр щелевой 125', {
          ...EMPTY_ITEM,
          description: 'Из нержавейки',
          clear: ['serial_number', 'section_id'],
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Фильтр щелевой 125', { description: 'Из нержавейки' })]),
    ],
    rows: { 'Фильтр щелевой 125': { text: 'Из нержавейки' } },
  },
];

/**
 * The constants inside are private to the module, so other places can use the same three names
 * without a clash, and this object is the way in. Every case counts from the same starting
 * figures, which makes them independent of order but ties them to `SPACE`. The account's 310 000
 * alone stands behind five expected balances: 360 000 and 286 000 in `REQUESTS`, then 292 000, 290
 * 000 and 280 000 in `SLIPS`. A new case should take its sums from the starting stock in the same
 * way, and name its entries exactly as they are written there.
 */
export const WELL_DRILLERS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
