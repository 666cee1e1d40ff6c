/*
 * Sets up a beauty studio and the chats that are played against it, from single messages to
 * conversations where a later turn builds on an earlier one. The starting space supplies names and
 * amounts, the cases turn them into tool calls or replies, and rows or patterns describe the
 * outcome after the whole chat. Conversations made with talk are spread into a case and rows is
 * added beside them. Most answers are fixed when the module loads, but some are functions that
 * look at what has been seen so far and choose their content then. Day offsets are relative, so
 * the spoken date, the sent date and the expected date must share one number.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase, spokenDay } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, money, moved, movement, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, written } from '../weakSlips.ts';

/**
 * Several goods differ by one word or number, such as the two serums, the SPF 30 and SPF 50 creams
 * and the S and M gloves, so a case can tell whether the right one was touched. Keep such pairs
 * distinct when editing. Quantities may become fractional: wax starts at 4 kg and is expected at
 * 3.5 after half a kilo is taken. The card balance of 91000 already allows for the 5600 spent on
 * advertising, since a later receipt of 4200 is expected to give 95200. The sign task has no
 * assignee or due date, which leaves both for a case to fill in.
 */
const SPACE: Space = {
  staff: ['Эвелина Горская', 'Милана Тагирова'],
  shelves: ['Кабинет 1', 'Кабинет 2', 'Кладовка'],
  goods: [
    ['Сыворотка с витамином C', 9, 'шт', 'Кабинет 1'],
    ['Сыворотка гиалуроновая', 6, 'шт', 'Кабинет 1', { min_quantity: 3 }],
    ['Маска альгинатная', 14, 'шт', 'Кабинет 1'],
    ['Пилинг миндальный', 350, 'мл', 'Кабинет 1'],
    ['Воск в гранулах', 4, 'кг', 'Кабинет 2'],
    ['Крем SPF 30', 11, 'шт', 'Кладовка'],
    ['Крем SPF 50', 17, 'шт', 'Кладовка'],
    ['Перчатки нитриловые S', 8, 'упак', 'Кладовка'],
    ['Перчатки нитриловые M', 5, 'упак', 'Кладовка', { min_quantity: 4 }],
    ['Простыни одноразовые', 12, 'рулон', 'Кладовка'],
    ['Лампа-лупа', 1, 'шт', 'Кабинет 2', { category: 'tool' }],
  ],
  accounts: { Касса: 23_700, 'Карта студии': 91_000 },
  debts: { 'Долг поставщику косметики': 28_000 },
  moves: [
    ['Крем SPF 50', 'issued', 1, { source_location: 'Кладовка', target_location: 'Милана Тагирова' }],
    ['Карта студии', 'consumed', 5600, { note: 'реклама в соцсетях' }],
  ],
  tasks: [
    ['Заказать перчатки', 'Милана Тагирова', { dueIn: 1 }],
    ['Обзвонить клиенток на декабрь', 'Эвелина Горская', { dueIn: 2 }],
    ['Поверка автоклава', 'Эвелина Горская', { priority: 'high', dueIn: 7 }],
    ['Сменить вывеску', undefined, { description: 'Размер 120 на 40' }],
    ['Генеральная уборка', 'Милана Тагирова', { dueIn: 3, steps: ['Кабинет 1', 'Кабинет 2'] }],
  ],
  documents: {
    Прайс: '<p>Чистка лица 2500 ₽. Пилинг 3000 ₽.</p>',
    'Памятка после пилинга': '<p>Три дня не загорать.</p>',
  },
};

/**
 * Repeats the price list text stored under documents in SPACE, and the two must be kept equal by
 * hand. SPACE cannot simply use this constant where it stands now, because a const read before its
 * declaration has run throws while the module loads. The text serves as the base for cases that
 * add lines to the price list: an update that carries the full document starts with it, and so
 * does the expected result. If only one copy changed, adding a massage price would also alter the
 * existing prices without the case noticing, because its expectation is built from the same
 * constant.
 */
const PRICES = '<p>Чистка лица 2500 ₽. Пилинг 3000 ₽.</p>';

/**
 * One message can need several records, so the sale passes three calls in a single answer: one
 * cream leaves 17 - 1 = 16, one serum leaves 9 - 1 = 8, and the card grows from 91000 to 95200.
 * The recount of sheets sets the quantity to 9 directly and expects no movement row. In the shelf
 * conversation the order matters, since the second turn moves both pairs of gloves to a shelf the
 * first turn creates. For the sign, spokenDay(10), dayIn(10) and due(10) are three forms of one
 * day, and changing only one would set the request against its expected result.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Милана забрала 2 упаковки перчаток M',
    answers: moved('Перчатки нитриловые M', 'issued', 2, {
      source_location: 'Кладовка',
      target_location: 'Милана Тагирова',
    }),
    rows: {
      '+issued Перчатки нитриловые M': { amount: 2, to: 'Милана Тагирова' },
      'Перчатки нитриловые M': { quantity: 3 },
    },
  },
  {
    said: 'Клиентка купила крем SPF 50 и сыворотку с витамином С, 4200 на карту студии',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Крем SPF 50', 'issued', 1, { target_location: 'Клиентка' })],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Сыворотка с витамином C', 'issued', 1, { target_location: 'Клиентка' }),
      ],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта студии', 'received', 4200, '[Контрагент: Клиентка] Косметика')],
    ),
    rows: {
      '+issued Крем SPF 50': { amount: 1 },
      'Крем SPF 50': { quantity: 16 },
      '+issued Сыворотка с витамином C': { amount: 1 },
      'Сыворотка с витамином C': { quantity: 8 },
      '+received Карта студии': { amount: 4200 },
      'Карта студии': { quantity: 95_200 },
    },
  },
  {
    said: `вывеской займётся Эвелина, срок ${spokenDay(10)}`,
    answers: edited('Сменить вывеску', { assignee_name: 'Эвелина Горская', due_date: dayIn(10) }),
    rows: { 'Сменить вывеску': { people: 'Эвелина Горская', due: due(10) } },
  },
  {
    ...talk(
      ['Воска много ещё?', say('Воска 4 кг.')],
      [
        'Маловато. Поставь Милане на завтра заказать воск',
        create('Заказать воск', { assignee_name: 'Милана Тагирова', due_date: dayIn(1) }),
      ],
    ),
    rows: { '+task Заказать воск': { people: 'Милана Тагирова', due: due(1) } },
  },
  {
    said: 'В прайсе пилинг теперь 3300',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Прайс', { content: '<p>Чистка лица 2500 ₽. Пилинг 3300 ₽.</p>' })]),
    rows: { Прайс: { text: '<p>Чистка лица 2500 ₽. Пилинг 3300 ₽.</p>' } },
  },
  {
    said: 'пересчитала одноразовые простыни, их 9 рулонов',
    answers: call(['UPDATE_ASSET_DRAFT', item('Простыни одноразовые', { quantity: 9 })]),
    rows: { 'Простыни одноразовые': { quantity: 9 } },
  },
  {
    said: 'Сколько мы отдали за рекламу?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'реклама' },
    ]),
    reads: /5[\s,]?600/,
  },
  {
    ...talk(
      ['Заведи полку «Расходники»', call(['CREATE_ASSET_SECTION_DRAFT', { name: 'Расходники' }])],
      [
        'Перчатки S и M туда',
        call([
          'UPDATE_ASSETS_BATCH',
          ({ ref }) => ({
            items: [{ id: ref('Перчатки нитриловые S') }, { id: ref('Перчатки нитриловые M') }],
            section_name: 'Расходники',
          }),
        ]),
      ],
    ),
    rows: {
      '+shelf Расходники': {},
      'Перчатки нитриловые S': { shelf: 'Расходники' },
      'Перчатки нитриловые M': { shelf: 'Расходники' },
    },
  },
];

/**
 * A matching balance is not enough in these cases. Setting the peeling to 335 and issuing 15 ml
 * from 350 reach the same quantity, but only the second leaves the expected issued row. When the
 * first answer charges both water and courier to the card and the second splits them, the card
 * must end at 91000 - 2300 = 88700, so nothing from the first may remain; with both counted it
 * would be 85900. The last price list turn reads seen.isRefused and sends the full text after a
 * refusal, otherwise just the new paragraph. A task set for 10:00 is expected with a due time of
 * 07:00.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Миндального пилинга ушло 15 мл на клиентку',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Пилинг миндальный', { quantity: 335 })]),
      moved('Пилинг миндальный', 'issued', 15, { target_location: 'Клиентка' }),
    ],
    rows: { '+issued Пилинг миндальный': { amount: 15 }, 'Пилинг миндальный': { quantity: 335 } },
  },
  {
    said: 'Пришли гиалуроновые сыворотки, 5 штук',
    answers: [
      moved('Сыворотка с витамином C', 'received', 5, { target_location: 'Кабинет 1' }),
      moved('Сыворотка гиалуроновая', 'received', 5, { target_location: 'Кабинет 1' }),
    ],
    rows: { '+received Сыворотка гиалуроновая': { amount: 5 }, 'Сыворотка гиалуроновая': { quantity: 11 } },
  },
  {
    said: `генералку на ${spokenDay(9)} перенеси`,
    // Copied as the list shows them.
    answers: edited('Генеральная уборка', {
      title: 'Генеральная уборка',
      due_date: dayIn(9),
      assignee_name: 'Милана Тагирова',
      checklist: ['[ ] Кабинет 1', '[ ] Кабинет 2'],
    }),
    rows: { 'Генеральная уборка': { due: due(9) } },
  },
  {
    said: 'напомни мне завтра забрать халаты из химчистки',
    answers: [
      create('Забрать халаты из химчистки', { due_date: 'завтра', assignee_name: 'мне' }),
      create('Забрать халаты из химчистки', { due_date: dayIn(1), assignee_name: 'Анна Крылова' }),
    ],
    rows: { '+task Забрать халаты из химчистки': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: 'Поставщику косметики отдали 15 тысяч с карты студии',
    answers: [
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 15_000,
          debt_asset_id: ref('Карта студии'),
          cash_asset_id: ref('Долг поставщику косметики'),
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 15_000,
          debt_asset_id: ref('Долг поставщику косметики'),
          cash_asset_id: ref('Карта студии'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта студии': { amount: 15_000 },
      '+consumed Долг поставщику косметики': { amount: 15_000 },
      'Карта студии': { quantity: 76_000 },
      'Долг поставщику косметики': { quantity: 13_000 },
    },
  },
  {
    said: 'в кассу сегодня пришло 8400',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'income', amount: '8 400 ₽', asset_name: 'Касса', asset_kind: 'money', note: '' },
    ]),
    rows: { '+received Касса': { amount: 8400 }, Касса: { quantity: 32_100 } },
  },
  {
    said: 'Поверку автоклава сдвинь ещё на неделю',
    answers: [
      // A week from today, as it is.
      edited('Поверка автоклава', { due_date: dayIn(7) }),
      edited('Поверка автоклава', { due_date: dayIn(14) }),
    ],
    rows: { 'Поверка автоклава': { due: due(14) } },
  },
  {
    said: 'Задачу «Сменить вывеску» назови «Новая вывеска»',
    answers: [
      edited('Сменить вывеску', { title: 'Новая вывеска', description: 'Новая вывеска' }),
      edited('Сменить вывеску', { title: 'Новая вывеска' }),
    ],
    rows: { 'Сменить вывеску': { title: 'Новая вывеска' } },
  },
  {
    said: 'Эвелина взяла полкило воска',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: '0.5 кг',
        asset_name: 'воск',
        source_location: 'Кабинет 2',
        target_location: ref('Эвелина Горская'),
      }),
    ]),
    rows: { '+issued Воск в гранулах': { amount: 0.5, to: 'Эвелина Горская' }, 'Воск в гранулах': { quantity: 3.5 } },
  },
  {
    said: 'что сейчас на Милане из задач?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'tasks', operation: 'list', assignee_id: 'Милана', status: 'todo', date_field: 'created_at' },
      ]),
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee_name: 'Милана Тагирова' }]),
    ],
    reads: /Заказать перчатки/,
    readsNot: /Поверка автоклава/,
  },
  {
    said: 'Два крема SPF 30 просрочены, спиши',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Крем SPF 30', { status: 'written_off', description: 'просрочены' })]),
      moved('Крем SPF 30', 'written_off', 2, { note: 'просрочены' }),
    ],
    rows: { '+written_off Крем SPF 30': { amount: 2 }, 'Крем SPF 30': { quantity: 9 } },
  },
  {
    said: 'Вывеску из задач удали, передумали',
    answers: call([
      'ARCHIVE_TASKS_BATCH',
      ({ ref }) => ({ ids: `${ref('Сменить вывеску')} Сменить вывеску`, all: true }),
    ]),
    rows: { 'Сменить вывеску': null },
  },
  {
    ...talk(
      [
        'Добавь в прайс массаж лица 2000',
        call(['UPDATE_DOCUMENT_DRAFT', task('Прайс', { content: `${PRICES}<p>Массаж лица 2000 ₽.</p>` })]),
      ],
      [
        'и в прайс же чистку спины 3500',
        (seen) =>
          call([
            'UPDATE_DOCUMENT_DRAFT',
            task('Прайс', {
              content: `${seen.isRefused ? `${PRICES}<p>Массаж лица 2000 ₽.</p>` : ''}<p>Чистка спины 3500 ₽.</p>`,
            }),
          ])(seen),
      ],
    ),
    rows: { Прайс: { text: `${PRICES}<p>Массаж лица 2000 ₽.</p><p>Чистка спины 3500 ₽.</p>` } },
  },
  {
    said: 'Запомни: поставщик возит только по вторникам',
    answers: [
      create('Поставщик возит только по вторникам', { due_date: 'вторник' }),
      call(['REMEMBER_FACT', { title: 'Поставщик возит только по вторникам' }]),
    ],
    rows: { '+fact Поставщик возит только по вторникам': {} },
  },
  {
    said: 'кто SPF 50 забирал?',
    answers: say('Крем SPF 50 забрала Милана Тагирова, 1 шт.'),
    reads: /забрала Милана Тагирова/,
  },
  {
    said: 'За воду 2300 с карты студии, курьеру 500 из кассы',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта студии', 'issued', 2300, 'вода')],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта студии', 'issued', 500, 'курьер')],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта студии', 'issued', 2300, 'вода')],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 500, 'курьер')],
      ),
    ],
    rows: {
      '+issued Карта студии': { amount: 2300 },
      'Карта студии': { quantity: 88_700 },
      '+issued Касса': { amount: 500 },
      Касса: { quantity: 23_200 },
    },
  },
  {
    said: 'Лампа-лупа теперь в первом кабинете',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Лампа-лупа', { ...EMPTY_ITEM, section_id: 'Кабинет 1', status: 'in_use' })]),
      call(['UPDATE_ASSET_DRAFT', item('Лампа-лупа', { section_name: 'Кабинет 1' })]),
    ],
    rows: { 'Лампа-лупа': { shelf: 'Кабинет 1' } },
  },
  {
    said: 'милане завтра к десяти открыть студию',
    answers: create('Открыть студию', { due_date: `${dayIn(1)} 10:00`, assignee_name: 'Милане', status: 'todo' }),
    rows: { '+task Открыть студию': { people: 'Милана Тагирова', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: 'Добавь в команду Ингу, она с января выходит',
    answers: [call(['CREATE_TEAM_INVITE', { invite_code: 'Инга' }]), say('Пришлите личный код Инги из её профиля.')],
    reads: /код/i,
  },
  {
    said: 'перчатки заказали уже',
    answers: [
      written(({ ref }) => `{"action": "UPDATE_TASK_DRAFT", "id": "${ref('Заказать перчатки')}", "status": "done"}`),
      edited('Заказать перчатки', { status: 'done' }),
    ],
    rows: { 'Заказать перчатки': { status: 'done' } },
  },
];

/**
 * The cases lean on a fresh copy of the starting state, not on their order in the lists. The sign
 * task is assigned in one case, renamed in another and archived under its old name in a third, and
 * the last would not find that name if the rename had carried over. The till likewise starts at
 * 23700 both for the income that brings it to 32100 and for the courier fee that leaves 23200.
 * When changing an amount, search both lists, because some replies quote it as text: the wax
 * answer says 4 kg and would not follow a new quantity by itself.
 */
export const COSMETICS_STUDIO: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
