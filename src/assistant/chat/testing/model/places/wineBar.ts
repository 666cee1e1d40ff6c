/*
 * Provides a wine bar as a test place, with bottles, cheese sold by weight, glassware, debts and
 * small jobs. Its stock brings in cases the numbers must survive: fractions of a kilogram, grams
 * against kilograms, and two kinds of prosecco where one name begins with the other. Requests are
 * played through scripted answers, some of which depend on what the model has been shown by then.
 * The outcome is compared through `rows` for data and through `reads` and `readsNot` for the
 * reply. The three constants come together in one `Place` at the end.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Figures stand as they are after `moves`: half a kilo of brie has already gone to a tasting, and
 * writing off another half is expected to take 3.5 to 3. The 2200 for flowers is likewise outside
 * the till's 27 300, and the question about flower spending has to find it through the note. One
 * assignee is not listed in `staff`: this is the person speaking, which is why the rent is
 * answered with 'это на вас' and a reminder for 'мне' is expected under that name. The fridge task
 * has no assignee, so a later case can give it one.
 */
const SPACE: Space = {
  staff: ['Инна Воронова', 'Глеб Титов'],
  shelves: ['Погреб', 'Бар', 'Холодильник'],
  goods: [
    ['Рислинг', 18, 'бут', 'Погреб', { min_quantity: 6 }],
    ['Киндзмараули', 11, 'бут', 'Погреб'],
    ['Просекко', 24, 'бут', 'Погреб', { min_quantity: 12 }],
    ['Просекко розовое', 7, 'бут', 'Погреб'],
    ['Бри', 3.5, 'кг', 'Холодильник'],
    ['Пармезан', 6, 'кг', 'Холодильник'],
    ['Горгонзола', 2, 'кг', 'Холодильник'],
    ['Оливки', 10, 'банка', 'Бар'],
    ['Крекеры', 25, 'пачка', 'Бар'],
    ['Бокалы для красного', 48, 'шт', 'Бар'],
    ['Бокалы для игристого', 36, 'шт', 'Бар'],
    ['Штопор', 3, 'шт', 'Бар', { category: 'tool' }],
  ],
  accounts: { Касса: 27_300, 'Расчётный счёт': 142_000 },
  debts: { 'Долг винотеке': 38_000, 'Долг сыроварне': 9_500 },
  moves: [
    ['Касса', 'issued', 2200, { note: 'Цветы на столы' }],
    ['Бри', 'issued', 0.5, { source_location: 'Холодильник', note: 'На дегустацию' }],
  ],
  tasks: [
    [
      'Дегустация грузинских вин',
      'Инна Воронова',
      { dueIn: 5, priority: 'high', steps: ['Выбрать вина', 'Позвать гостей'] },
    ],
    ['Заказать пармезан', 'Глеб Титов', { dueIn: 1 }],
    ['Починить холодильник', undefined, { description: 'Течёт снизу' }],
    ['Обновить винную карту', 'Анна Крылова', { dueIn: 3 }],
    ['Оплатить аренду', 'Анна Крылова', { dueIn: 0 }],
  ],
  documents: {
    'Винная карта': '<p>Рислинг 450 руб.</p><p>Киндзмараули 520 руб.</p>',
    'Правила для официантов': '<p>1. Улыбаться гостям.</p>',
  },
};

/**
 * A trailing colon in lookups such as 'Просекко:' keeps the plain prosecco apart from 'Просекко
 * розовое', which does not contain that fragment; `rows` use the name without it. The tasting
 * grows over three turns: the hour is set, a second person joins with mode `add` so the first one
 * stays, and the checklist is sent whole with bread at the end. The waiters' rules answer repeats
 * the first rule only if the document's text was in `seen`; otherwise the old rule is left out and
 * the expected text does not match.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Продали 3 бутылки рислинга',
    answers: moved('Рислинг', 'issued', 3, { note: 'Продажа' }),
    rows: { '+issued Рислинг': { amount: 3 }, Рислинг: { quantity: 15 } },
  },
  {
    said: 'Приехало просекко, 12 обычных и 6 розовых',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Просекко:', 'received', 12, { target_location: 'Погреб' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Просекко розовое', 'received', 6, { target_location: 'Погреб' })],
    ),
    rows: {
      '+received Просекко': { amount: 12 },
      '+received Просекко розовое': { amount: 6 },
      Просекко: { quantity: 36 },
      'Просекко розовое': { quantity: 13 },
    },
  },
  { said: 'что там с арендой?', answers: say('Оплатить аренду нужно сегодня, это на вас.'), reads: /нужно сегодня/ },
  {
    said: 'Рассчитались с сыроварней полностью, из кассы',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({ quantity_change: 9500, debt_asset_id: ref('Долг сыроварне'), cash_asset_id: ref('Касса:') }),
    ]),
    rows: {
      '+consumed Касса': { amount: 9500 },
      '+consumed Долг сыроварне': { amount: 9500 },
      Касса: { quantity: 17_800 },
      'Долг сыроварне': { quantity: 0 },
    },
  },
  {
    ...talk(
      ['Сколько у нас бри?', say('Бри осталось 3,5 кг.')],
      ['спиши полкило, заветрился', moved('Бри:', 'written_off', 0.5, { note: 'Заветрился' })],
    ),
    rows: { '+written_off Бри': { amount: 0.5 }, Бри: { quantity: 3 } },
  },
  {
    said: 'Мастер возьмёт за холодильник 4000, допиши комментом к задаче',
    answers: call(['ADD_TASK_COMMENT', task('Починить холодильник', { content: 'Мастер возьмёт 4000' })]),
    rows: { '+comment Починить холодильник': { text: 'Мастер возьмёт 4000' } },
  },
  {
    ...talk(
      ['Дегустация начнётся в 19:00', edited('Дегустация грузинских вин', { due_date: `${dayIn(5)}T19:00` })],
      [
        'Добавь туда Глеба',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Дегустация грузинских вин', ({ ref }) => ({ assignee_ids: [ref('Глеб Титов')], mode: 'add' })),
        ]),
      ],
      [
        'и пункт купить хлеб',
        edited('Дегустация грузинских вин', {
          checklist: [{ text: 'Выбрать вина' }, { text: 'Позвать гостей' }, { text: 'Купить хлеб' }],
        }),
      ],
    ),
    rows: {
      'Дегустация грузинских вин': {
        due: `${dayIn(5)} 16:00`,
        people: 'Глеб Титов, Инна Воронова',
        steps: ['Выбрать вина', 'Позвать гостей', 'Купить хлеб'],
      },
    },
  },
  {
    said: 'В правила для официантов: не садиться с гостями за стол',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила для официантов', ({ text }) => ({
        content: `${text.includes('Улыбаться гостям') ? '<p>1. Улыбаться гостям.</p>' : ''}<p>2. Не садиться с гостями за стол.</p>`,
      })),
    ]),
    rows: {
      'Правила для официантов': { text: '<p>1. Улыбаться гостям.</p><p>2. Не садиться с гостями за стол.</p>' },
    },
  },
];

/**
 * Lone answers must still reach the right result: the olives' 1500 is marked `received` on the
 * till, yet `rows` expect it issued, 27 300 − 1500 = 25 800. A single movement with a source
 * account has to change both balances, to 127 000 and 42 300. For gorgonzola, 300 g is to count as
 * 0.3 kg, leaving 1.7. A key with `{}` expects an added entry without checking its fields, whereas
 * the cancelled crackers have no keys at all. The flower question also uses `readsNot`, so that a
 * reply denying the expense fails. The last case needs its second answer for the comment, which
 * the first one lacks.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'разбили 4 бокала для красного',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', movement('Бокалы для красного', 'issued', 4, { note: 'разбили' })]),
      moved('Бокалы для красного', 'written_off', 4, { note: 'разбили' }),
    ],
    rows: { '+written_off Бокалы для красного': { amount: 4 }, 'Бокалы для красного': { quantity: 44 } },
  },
  {
    said: 'пришло 6 рислинга',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Рислинг', quantity: 6, unit: 'бут', section_name: 'Погреб', category: 'вино' },
      ]),
      moved('Рислинг', 'received', 6),
    ],
    rows: { '+received Рислинг': { amount: 6 }, Рислинг: { quantity: 24 } },
  },
  {
    said: 'пармезан глеб заказал',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Заказать пармезан'), proposed_status: 'done' }),
    ]),
    rows: { 'Заказать пармезан': { status: 'done' } },
  },
  {
    said: 'внеси в кассу выручку 18400',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'income',
          quantity_change: '18 400,00',
          asset_name: 'касса',
          source_location: '',
          note: 'выручка',
        },
      ]),
      paid('Касса:', 'received', 18_400, 'Выручка'),
    ],
    rows: { '+received Касса': { amount: 18_400 }, Касса: { quantity: 45_700 } },
  },
  {
    said: 'винотеке вернули 10 тысяч с расчетного',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Расчётный счёт'),
          to_asset_id: ref('Долг винотеке'),
          quantity_change: 10_000,
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 10_000,
          debt_asset_id: ref('Долг винотеке'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг винотеке': { amount: 10_000 },
      'Расчётный счёт': { quantity: 132_000 },
      'Долг винотеке': { quantity: 28_000 },
    },
  },
  {
    said: 'киндзмараули много осталось?',
    answers: [
      say('Сейчас посмотрю, сколько осталось Киндзмараули.'),
      conclude(/Киндзмараули: 11/, 'Осталось 11 бутылок.'),
    ],
    reads: /11/,
  },
  {
    said: 'инне купить свечи, завтра к 18',
    answers: [
      written(
        () =>
          '<tool_call>{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Купить свечи", "assignee_name": "Инна", "due_date": "завтра 18:00", "checklist": []}}</tool_call>',
      ),
      create('Купить свечи', { assignee_name: 'Инна Воронова', due_date: `${dayIn(1)}T18:00` }),
    ],
    rows: { '+task Купить свечи': { people: 'Инна Воронова', due: `${dayIn(1)} 15:00` } },
  },
  {
    said: 'починку холодильника на глеба',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Починить холодильник', { assignee_ids: ['Глеб'], mode: '' })]),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Починить холодильник', ({ ref }) => ({ assignee_ids: [ref('Глеб Титов')], mode: 'add' })),
      ]),
    ],
    rows: { 'Починить холодильник': { people: 'Глеб Титов' } },
  },
  {
    said: 'купили 5 банок оливок, 1500 из кассы',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Оливки', 'received', 5)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса:', 'received', 1500, { note: 'оливки' })],
    ),
    rows: {
      '+received Оливки': { amount: 5 },
      Оливки: { quantity: 15 },
      '+issued Касса': { amount: 1500 },
      Касса: { quantity: 25_800 },
    },
  },
  {
    said: 'добавь в документ винная карта просекко 480',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', { id: 'Винная карта', content: '<p>Просекко 480 руб.</p>' }]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Винная карта', {
          content: '<p>Рислинг 450 руб.</p><p>Киндзмараули 520 руб.</p><p>Просекко 480 руб.</p>',
        }),
      ]),
    ],
    rows: {
      'Винная карта': { text: '<p>Рислинг 450 руб.</p><p>Киндзмараули 520 руб.</p><p>Просекко 480 руб.</p>' },
    },
  },
  {
    said: 'аренду завтра оплачу, сдвинь',
    answers: [
      edited('Оплатить аренду', { due_date: 'завтра', clear: ['due_date'] }),
      edited('Оплатить аренду', { due_date: dayIn(1) }),
    ],
    rows: { 'Оплатить аренду': { due: due(1) } },
  },
  {
    ...talk(
      ['привезли 10 пачек крекеров', moved('Крекеры', 'received', 10)],
      ['ой это не нам, отмени', call(['DELETE_INVENTORY_EVENT_DRAFT', ({ ref }) => ({ id: ref('Крекеры') })])],
    ),
    rows: {},
  },
  {
    said: 'сколько мы на цветы потратили',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money', search: 'цветы' }]),
      heard(/2\s?200/, 'На цветы потратили 2200 ₽.', say('На цветы ничего не потратили.')),
    ],
    reads: /2\s?200/,
    readsNot: /ничего не потратили/,
  },
  {
    said: 'взяли 300 грамм горгонзолы на кухню',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Горгонзола', 'issued', 300, { unit: 'г', target_location: 'кухня' }),
      ]),
      moved('Горгонзола', 'issued', 0.3, { target_location: 'кухня' }),
    ],
    rows: { '+issued Горгонзола': { amount: 0.3 }, Горгонзола: { quantity: 1.7 } },
  },
  {
    said: 'напомни мне завтра в 8 вечера закрыть погреб',
    answers: create('Закрыть погреб', { assignee_name: 'Анна', due_date: `${dayIn(1)}T20:00:00Z` }),
    rows: { '+task Закрыть погреб': { people: 'Анна Крылова', due: `${dayIn(1)} 17:00` } },
  },
  {
    said: 'дегустации поставь обычный приоритет',
    answers: [
      edited('Дегустация грузинских вин', { priority: 'обычный', description: '', due_date: '', checklist: [] }),
      edited('Дегустация грузинских вин', { priority: 'normal' }),
    ],
    rows: { 'Дегустация грузинских вин': { priority: 'normal' } },
  },
  {
    said: 'розовое просекко теперь стоит в холодильнике',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Просекко розовое', {
          name: '',
          category: '',
          quantity: 0,
          unit: '',
          description: '',
          section_id: 'Холодильник',
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Просекко розовое', { section_name: 'Холодильник' })]),
    ],
    rows: { 'Просекко розовое': { shelf: 'Холодильник' } },
  },
  {
    said: 'сняла со счета 15000 и положила в кассу',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Касса:', 'received', 15_000, { source_location: 'Расчётный счёт', target_location: 'Касса' }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 15_000 },
      '+received Касса': { amount: 15_000 },
      'Расчётный счёт': { quantity: 127_000 },
      Касса: { quantity: 42_300 },
    },
  },
  {
    said: 'два киндзмараули ушли на пятый столик',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: 'два', asset_id: 'Киндзмараули', target_location: 'столик 5' },
      ]),
      moved('Киндзмараули', 'issued', 2, { target_location: 'столик 5' }),
    ],
    rows: { '+issued Киндзмараули': { amount: 2 }, Киндзмараули: { quantity: 9 } },
  },
  {
    said: 'дегустацию провели, все остались довольны',
    answers: [
      edited('Дегустация грузинских вин', { status: 'completed' }),
      call(
        ['ADD_TASK_COMMENT', task('Дегустация грузинских вин', { content: 'Провели, все остались довольны' })],
        ['UPDATE_TASK_DRAFT', task('Дегустация грузинских вин', { status: 'done' })],
      ),
    ],
    rows: { 'Дегустация грузинских вин': { status: 'done' }, '+comment Дегустация грузинских вин': {} },
  },
];

/**
 * Holds the same `SPACE` for both lists, so one changed figure can touch expectations in each. The
 * till's 27 300 leads to 17 800 after the dairy is paid in `REQUESTS`, and to 45 700, 25 800 and
 * 42 300 in `SLIPS`; the account's 142 000 leads to 132 000 and 127 000. Document texts are tied
 * in the same way: an edit sends the full new content, so the wine list's two paragraphs are
 * written out again in the answer and in the expected text. Changing a price above means changing
 * it in both of those spots as well.
 */
export const WINE_BAR: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
