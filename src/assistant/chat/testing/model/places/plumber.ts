/*
 * Describes a small plumbing business and plays customer-style messages against it, comparing what
 * the assistant leaves behind with expected rows or wording. The values in SPACE are the starting
 * point for both lists: REQUESTS covers replies that do what was asked, and SLIPS covers replies
 * with bad arguments, repeats or wrong tools. Helpers such as moved, edited and create build whole
 * replies, while movement, item and task build arguments that are placed inside call, which lets
 * one reply carry several tool calls. No case relies on another: Наличные opens at 18,500 and
 * separately becomes 26,500, 22,000, 12,500 or 17,000.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several entries are near twins on purpose of the cases: pipe in 20 and 25, ball valves in 1/2
 * and 3/4, hoses of 60 and 80 см. Requests name them loosely, so removing one twin would take the
 * ambiguity out of the hose case, which has to ask which length is meant. Stock figures already
 * include the listed moves: Труба ПП 20 stays at 48 after the 12 metres issued, and taking 6 more
 * gives 42. The fuel payment of 1,800 is recorded against Наличные with the word only in its note,
 * so a fuel query has to find it there. The cable task has neither assignee nor deadline.
 */
const SPACE: Space = {
  staff: ['Николай Крылов'],
  shelves: ['Гараж', 'Машина'],
  goods: [
    ['Труба ПП 20', 48, 'м', 'Гараж', { min_quantity: 20 }],
    ['Труба ПП 25', 30, 'м', 'Гараж'],
    ['Кран шаровой 1/2', 14, 'шт', 'Машина', { min_quantity: 5 }],
    ['Кран шаровой 3/4', 6, 'шт', 'Машина'],
    ['Гибкая подводка 60 см', 12, 'шт', 'Машина'],
    ['Гибкая подводка 80 см', 9, 'шт', 'Машина'],
    ['Сифон для раковины', 5, 'шт', 'Гараж'],
    ['Фум-лента', 20, 'шт', 'Машина'],
    ['Герметик санитарный', 7, 'шт', 'Гараж'],
    ['Смеситель кухонный', 3, 'шт', 'Гараж'],
    ['Паяльник для труб', 1, 'шт', 'Машина', { category: 'tool' }],
    ['Ключ разводной', 4, 'шт', 'Машина', { category: 'tool' }],
  ],
  accounts: { Наличные: 18_500, Карта: 64_000 },
  debts: { 'Долг Сантехопту': 23_000 },
  moves: [
    ['Наличные', 'issued', 1800, { note: 'Бензин' }],
    ['Труба ПП 20', 'issued', 12, { source_location: 'Гараж', note: 'На Садовую' }],
  ],
  tasks: [
    ['Поменять стояк на Садовой 12', 'Николай Крылов', { dueIn: 2, steps: ['Перекрыть воду', 'Срезать старую трубу'] }],
    ['Установить бойлер Ефимовым', 'Анна Крылова', { dueIn: 4, priority: 'high', description: 'Бойлер на 80 литров' }],
    ['Прочистить засор в кафе', 'Николай Крылов', { dueIn: 0 }],
    ['Купить новый трос'],
    ['Забрать фитинги со склада', 'Анна Крылова', { dueIn: 1 }],
  ],
  documents: {
    'Прайс на работы': '<p>Замена крана 1500 руб.</p><p>Установка смесителя 2500 руб.</p>',
    'Смета Ефимовы': '<p>Бойлер 21 000 руб.</p>',
  },
};

const REQUESTS: RequestCase[] = [
  {
    said: 'Коле на завтра к 9 утра, поменять кран у Петровых',
    answers: create('Поменять кран у Петровых', { assignee_name: 'Николай Крылов', due_date: `${dayIn(1)}T09:00` }),
    rows: { '+task Поменять кран у Петровых': { people: 'Николай Крылов', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: 'взяла 6 метров двадцатой трубы на садовую',
    answers: moved('Труба ПП 20', 'issued', 6, { source_location: 'Гараж', target_location: 'Садовая 12' }),
    rows: { '+issued Труба ПП 20': { amount: 6 }, 'Труба ПП 20': { quantity: 42 } },
  },
  {
    said: 'Ефимовы рассчитались, 8 тысяч налом',
    answers: paid('Наличные', 'received', 8000, '[Контрагент: Ефимовы] Оплата работы'),
    rows: { '+received Наличные': { amount: 8000 }, Наличные: { quantity: 26_500 } },
  },
  { said: 'сколько мы ещё должны сантехопту?', answers: say('Сантехопту вы должны 23 000 ₽.'), reads: /23 000/ },
  {
    ...talk(
      ['Спиши одну подводку, потекла', say('Какую подводку списать: 60 или 80 см?')],
      ['60', moved('Гибкая подводка 60 см', 'written_off', 1, { note: 'Потекла' })],
    ),
    rows: { '+written_off Гибкая подводка 60 см': { amount: 1 }, 'Гибкая подводка 60 см': { quantity: 11 } },
  },
  {
    said: 'В прайс допиши прочистка засора 2000',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс на работы', ({ text }) => ({
        content: `${text.includes('Замена крана 1500') ? '<p>Замена крана 1500 руб.</p><p>Установка смесителя 2500 руб.</p>' : ''}<p>Прочистка засора 2000 руб.</p>`,
      })),
    ]),
    rows: {
      'Прайс на работы': {
        text: '<p>Замена крана 1500 руб.</p><p>Установка смесителя 2500 руб.</p><p>Прочистка засора 2000 руб.</p>',
      },
    },
  },
  {
    ...talk(
      ['Что у меня на завтра?', say('На завтра у вас одна задача: забрать фитинги со склада.')],
      ['Перенеси на послезавтра', edited('Забрать фитинги со склада', { due_date: dayIn(2) })],
      [
        'и пусть лучше Коля съездит',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Забрать фитинги со склада', ({ ref }) => ({ assignee_ids: [ref('Николай Крылов')], mode: 'replace' })),
        ]),
      ],
    ),
    rows: { 'Забрать фитинги со склада': { due: due(2), people: 'Николай Крылов', status: 'todo' } },
  },
  {
    said: 'Коля засор в кафе прочистил, взял с них 3500 наличкой',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Прочистить засор в кафе', { status: 'done' })],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Наличные', 'received', 3500, { asset_kind: 'cash', note: 'Прочистка засора в кафе' }),
      ],
    ),
    rows: {
      'Прочистить засор в кафе': { status: 'done' },
      '+received Наличные': { amount: 3500 },
      Наличные: { quantity: 22_000 },
    },
  },
];

/**
 * Many of these pin down how loose arguments should end up. Setting the siphon quantity to 10
 * after a delivery of ten more is expected as a receipt, 5 + 10 = 15, not as a stock of 10. A
 * consumed event of '1 500 ₽' from 'наличка' becomes an issue of 1,500 from Наличные, and 'urgent'
 * becomes high. The flood talk repeats the mixer and the tape in its second batch, yet each of the
 * five items drops by one only: the mixer goes 3 to 2, the tape 20 to 19. Adding a checklist step
 * requires resending the old steps, as the second reply does.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'бойлер ефимовым давай через неделю',
    answers: [
      edited('Установить бойлер Ефимовым', { ...EMPTY_TASK, due_date: dayIn(7) }),
      edited('Установить бойлер Ефимовым', { due_date: dayIn(7) }),
    ],
    rows: { 'Установить бойлер Ефимовым': { due: due(7) } },
  },
  {
    said: 'взяла 2 крана на полдюйма',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'issue', quantity_change: '2 шт', asset_name: 'кран 1/2' }]),
      moved('Кран шаровой 1/2', 'issued', 2),
    ],
    rows: { '+issued Кран шаровой 1/2': { amount: 2 }, 'Кран шаровой 1/2': { quantity: 12 } },
    readsNot: /→ «?полдюйма/,
  },
  {
    said: 'привезли ещё 10 сифонов',
    answers: call(['UPDATE_ASSET_DRAFT', item('Сифон для раковины', { quantity: 10 })]),
    rows: { '+received Сифон для раковины': { amount: 10 }, 'Сифон для раковины': { quantity: 15 } },
  },
  {
    said: 'сантехопту отдали 5 тыщ с карты',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Карта:', 'issued', 5000, { asset_kind: 'cash', target_location: 'Сантехопт' }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 5000,
          debt_asset_id: ref('Долг Сантехопту'),
          cash_asset_id: ref('Карта:'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта': { amount: 5000 },
      '+consumed Долг Сантехопту': { amount: 5000 },
      Карта: { quantity: 59_000 },
      'Долг Сантехопту': { quantity: 18_000 },
    },
  },
  {
    said: 'Закинула 6000 с налички на карту',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'transferred',
          quantity_change: 6000,
          asset_name: 'Наличные',
          source_location: 'Наличные',
          target_location: 'Карта',
        },
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Наличные:'), to_asset_id: ref('Карта:'), quantity_change: 6000 }),
      ]),
    ],
    rows: {
      '+consumed Наличные': { amount: 6000 },
      '+received Карта': { amount: 6000 },
      Наличные: { quantity: 12_500 },
      Карта: { quantity: 70_000 },
    },
  },
  {
    said: 'трос пусть коля купит, срочно надо',
    answers: call([
      'UPDATE_TASK_DRAFT',
      { title_match: 'Купить новый трос', assignee_name: 'Коля', priority: 'urgent' },
    ]),
    rows: { 'Купить новый трос': { people: 'Николай Крылов', priority: 'high' } },
  },
  {
    said: 'задача докупить фумку',
    answers: [
      written(
        () => '<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Докупить фум-ленту"}}\n</tool_call>',
      ),
      create('Докупить фум-ленту'),
    ],
    rows: { '+task Докупить фум-ленту': {} },
  },
  {
    said: 'с засором в кафе всё, готово',
    answers: [
      call(['UPDATE_TASK_DRAFT', { id: 'Прочистить засор в кафе', status: 'готово' }]),
      edited('Прочистить засор в кафе', { status: 'done' }),
    ],
    rows: { 'Прочистить засор в кафе': { status: 'done' } },
  },
  {
    said: 'скока осталось двадцать пятой трубы',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', search: 'труба 25 мм', from: '', to: '' }]),
      conclude(/Труба ПП 25: 30 м/, 'Осталось 30 метров.'),
    ],
    reads: /30/,
    readsNot: /позиций: 0/,
  },
  {
    said: 'у стояка на садовой убери срок, пока не ясно когда пустят',
    answers: [
      edited('Поменять стояк на Садовой 12', { due_date: '' }),
      edited('Поменять стояк на Садовой 12', { clear: ['due_date'] }),
    ],
    rows: { 'Поменять стояк на Садовой 12': { due: null } },
  },
  {
    said: 'в стояк на садовой добавь пункт заказать муфты',
    answers: [
      edited('Поменять стояк на Садовой 12', { checklist: ['Заказать муфты'] }),
      edited('Поменять стояк на Садовой 12', {
        checklist: [{ text: 'Перекрыть воду' }, { text: 'Срезать старую трубу' }, { text: 'Заказать муфты' }],
      }),
    ],
    rows: { 'Поменять стояк на Садовой 12': { steps: ['Перекрыть воду', 'Срезать старую трубу', 'Заказать муфты'] } },
  },
  {
    said: 'Заправилась на 1500 наличкой',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'consumed', quantity_change: '1 500 ₽', asset_name: 'наличка', asset_kind: 'cash', note: 'Бензин' },
    ]),
    rows: { '+issued Наличные': { amount: 1500 }, Наличные: { quantity: 17_000 } },
  },
  {
    said: 'сколько на бензин ушло за неделю',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', asset_name: 'Бензин', from: dayIn(-7), to: dayIn(0) },
      ]),
      heard(/1\s?800/, 'На бензин ушло 1800 ₽.', say('Расходов на бензин за неделю нет.')),
    ],
    reads: /1\s?800/,
    readsNot: /расходов на бензин за неделю нет/i,
  },
  {
    ...talk(
      [
        'гараж затопило, спиши по одной штуке: сифон, герметик, смеситель, фумку и кран на 3/4',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Сифон для раковины', 'written_off', 1, { note: 'Затопило' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Герметик санитарный', 'written_off', 1, { note: 'Затопило' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Смеситель кухонный', 'written_off', 1, { note: 'Затопило' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Фум-лента', 'written_off', 1, { note: 'Затопило' })],
        ),
      ],
      [
        'дальше',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Смеситель кухонный', 'written_off', 1, { note: 'Затопило' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Фум-лента', 'written_off', 1, { note: 'Затопило' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кран шаровой 3/4', 'written_off', 1, { note: 'Затопило' })],
        ),
      ],
    ),
    rows: {
      '+written_off Сифон для раковины': { amount: 1 },
      '+written_off Герметик санитарный': { amount: 1 },
      '+written_off Смеситель кухонный': { amount: 1 },
      '+written_off Фум-лента': { amount: 1 },
      '+written_off Кран шаровой 3/4': { amount: 1 },
      'Сифон для раковины': { quantity: 4 },
      'Герметик санитарный': { quantity: 6 },
      'Смеситель кухонный': { quantity: 2 },
      'Фум-лента': { quantity: 19 },
      'Кран шаровой 3/4': { quantity: 5 },
    },
  },
  {
    said: 'Коля забрал один разводной ключ',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Ключ разводной', 'transferred', 1, { source_location: 'Машина', target_location: 'Коля' }),
    ]),
    rows: { '+issued Ключ разводной': { amount: 1 }, 'Ключ разводной': { quantity: 3 } },
  },
  {
    said: 'удали задачу про трос, уже не надо',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Купить новый трос')], all: true })]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Купить новый трос')] })]),
    ],
    rows: { 'Купить новый трос': null },
  },
  {
    said: 'смету ефимовых назови Смета на бойлер',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Смета Ефимовы', { title: 'Смета на бойлер', subtitle: '', content: '', format: '', parent_id: '' }),
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Смета Ефимовы', { title: 'Смета на бойлер' })]),
    ],
    rows: { 'Смета Ефимовы': { title: 'Смета на бойлер' } },
  },
  {
    said: 'что коля сегодня делает',
    answers: say('Сегодня Николай прочищает засор в кафе.'),
    reads: /засор в кафе/,
  },
  {
    said: 'привезли 3 бура по бетону, новые, положила в гараж',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Бур по бетону', quantity: 0, unit: 'шт', section_name: 'гараж', category: '' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: '3', asset_name: 'Бур по бетону' }],
      ),
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Бур по бетону', unit: 'шт', section_name: 'Гараж', client_ref: 'бур' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 3, asset_ref: 'бур' }],
      ),
    ],
    rows: { '+item Бур по бетону': { quantity: 3, shelf: 'Гараж' }, '+received Бур по бетону': { amount: 3 } },
  },
  {
    said: 'напиши клиенту письмо что приедем в четверг к десяти',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо клиенту', format: 'docx', content: '' }]),
      say('Здравствуйте! Приедем к вам в четверг к десяти утра. До встречи!'),
    ],
    reads: /Приедем к вам в четверг/,
  },
];

/**
 * Both lists read their numbers from this space, so the figures have to move together. Raising the
 * opening card balance of 64,000, for instance, would shift the 59,000 expected after paying 5,000
 * of debt and the 70,000 expected after moving 6,000 over from cash. A few slips also check
 * wording that must not appear: the fuel case accepts 1800 or 1 800 and rejects the reply claiming
 * there were no such expenses. The drill bit case depends on order within one reply, because the
 * item is created with client_ref 'бур' before the receipt names it through asset_ref, ending with
 * 3 on the Гараж shelf.
 */
export const PLUMBER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
