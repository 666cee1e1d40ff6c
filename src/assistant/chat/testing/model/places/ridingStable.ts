/*
 * Describes a riding stable as test data: the starting stock, money, debts, tasks and documents,
 * then user phrases paired with scripted model answers and the state expected afterwards. The
 * answers refer to records by the names given in the starting state, and the expected rows look up
 * the same names, so a spelling has to match in all three places. Expected totals are worked out
 * from the starting figures and not from the case above: the cash account begins at 27 800 whether
 * a case pays out 8000 or takes in 4000. Dates are computed from weekday constants, which keeps
 * the cases valid on whatever day they run.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, MONDAY, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Goods are listed as name, quantity, unit, shelf and optional extras. Bandages appear twice on
 * purpose, 24 in the tack room and 10 in the first-aid shelf, so a request must tell them apart by
 * shelf: taking two from first aid leaves 8, not 22. Balances already include the listed moves.
 * Oats stay at 420 despite the 40 consumed, and feeding 35 more is expected to leave 385. Task
 * deadlines count in days from today, so 0 is due today and -2 is overdue. The hay purchase
 * belongs to someone outside the staff list, the same person a request means by "me".
 */
const SPACE: Space = {
  staff: ['Ксения Рябова', 'Михаил Дроздов', 'Алина Сафина'],
  shelves: ['Кормовая', 'Амуничник', 'Аптечка'],
  goods: [
    ['Сено', 180, 'тюк', 'Кормовая', { min_quantity: 60 }],
    ['Овёс', 420, 'кг', 'Кормовая', { min_quantity: 100 }],
    ['Отруби', 75, 'кг', 'Кормовая'],
    ['Морковь', 60, 'кг', 'Кормовая'],
    ['Опилки', 35, 'мешок', 'Кормовая'],
    ['Соль-лизунец', 9, 'шт', 'Кормовая'],
    ['Седло выездковое', 2, 'шт', 'Амуничник', { category: 'tool' }],
    ['Седло конкурное', 3, 'шт', 'Амуничник', { category: 'tool' }],
    ['Вальтрап синий', 6, 'шт', 'Амуничник'],
    ['Вальтрап белый', 4, 'шт', 'Амуничник'],
    ['Шлем детский', 5, 'шт', 'Амуничник'],
    ['Шлем взрослый', 7, 'шт', 'Амуничник'],
    ['Бинты', 24, 'шт', 'Амуничник'],
    ['Бинты', 10, 'шт', 'Аптечка'],
    ['Мазь для копыт', 6, 'банка', 'Аптечка'],
    ['Паста от глистов', 8, 'шт', 'Аптечка'],
  ],
  accounts: { Касса: 27_800, Карта: 96_400 },
  debts: { 'Долг ветеринару': 18_000, 'Долг за сено': 54_000 },
  moves: [
    ['Касса', 'consumed', 3500, { note: 'Ковка Буяна' }],
    ['Карта', 'consumed', 6200, { note: 'Овёс' }],
    ['Овёс', 'consumed', 40, { source_location: 'Кормовая', note: 'Кормление' }],
  ],
  tasks: [
    ['Ковка Буяна', 'Михаил Дроздов', { dueIn: 3 }],
    ['Прививки лошадям', 'Ксения Рябова', { priority: 'high', dueIn: 8, steps: ['Буян', 'Зорька', 'Марта'] }],
    ['Почистить леваду', 'Алина Сафина', { dueIn: 0 }],
    ['Починить денник Зорьки', 'Михаил Дроздов', { dueIn: -2, description: 'Сломана нижняя доска' }],
    ['Закупить сено на февраль', 'Анна Крылова', { dueIn: 12 }],
  ],
  documents: {
    'Правила для новичков': '<p>Подходить к лошади слева.</p><p>Без шлема не садиться.</p>',
    'Рацион лошадей': '<p>Буяну 4 кг овса в день, Зорьке 3 кг.</p>',
  },
};

/**
 * Cases whose scripted answers are right first time. Row keys starting with a plus, such as
 * "+received Сено", describe a newly made record, while a plain name describes an existing record
 * afterwards: 180 bales plus 50 gives 230. Cases with no change to check match the reply text
 * instead, as with 420 kg at 7 a day lasting 60 days. A list of phrases is a conversation in
 * turns. In the saddle pad one, the second turn edits the movement already drafted, so blue drops
 * from 6 to 5 and white must not be counted as issued too. Document edits send the whole text, old
 * paragraphs included.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'сена привезли 50 тюков, Ксюша приняла',
    answers: moved('Сено', 'received', 50, { target_location: 'Кормовая' }),
    rows: { '+received Сено': { amount: 50 }, Сено: { quantity: 230 } },
  },
  {
    said: 'Кузнецу за перековку Зорьки 2800 с карты',
    answers: paid('Карта', 'issued', 2800, '[Статья: Ковка] [Контрагент: Кузнец] Перековка Зорьки'),
    rows: { '+issued Карта': { amount: 2800 }, Карта: { quantity: 93_600 } },
  },
  {
    said: ['Что там Миша не доделал?', 'денник пусть тогда Алина чинит'],
    answers: [
      say('У Михаила просрочена задача «Починить денник Зорьки», а ковка Буяна ещё впереди.'),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Починить денник Зорьки', { assignee_names: 'Алина Сафина', mode: 'replace' }),
      ]),
    ],
    rows: { 'Починить денник Зорьки': { people: 'Алина Сафина', status: 'todo' } },
    reads: /просрочена/,
  },
  {
    said: 'Овса на сколько дней хватит если по 7 кило в день',
    answers: say('Овса 420 кг, этого хватит на 60 дней.'),
    reads: /60 дней/,
  },
  {
    said: 'В правила для новичков допиши что сзади к лошади не подходить',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({
        id: ref('Правила для новичков'),
        content: '<p>Подходить к лошади слева.</p><p>Без шлема не садиться.</p><p>Сзади к лошади не подходить.</p>',
      }),
    ]),
    rows: {
      'Правила для новичков': {
        text: '<p>Подходить к лошади слева.</p><p>Без шлема не садиться.</p><p>Сзади к лошади не подходить.</p>',
      },
    },
  },
  {
    said: 'Алина каждый понедельник моет поилки, заведи',
    answers: create('Помыть поилки', {
      assignee_name: 'Алина Сафина',
      due_date: dayIn(daysTo(MONDAY)),
      repeat_rule: { frequency: 'weekly', interval: 1 },
    }),
    rows: { '+task Помыть поилки': { people: 'Алина Сафина', due: due(daysTo(MONDAY)), repeat: 'weekly' } },
  },
  {
    said: ['Выдала Алине взрослый шлем и белый вальтрап', 'ой, вальтрап синий, не белый'],
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Шлем взрослый', 'issued', 1, { target_location: 'Алина Сафина' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Вальтрап белый', 'issued', 1, { target_location: 'Алина Сафина' })],
      ),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Выдача Вальтрап белый'), asset_id: seen.ref('Вальтрап синий') }),
      ]),
    ],
    rows: {
      '+issued Шлем взрослый': { amount: 1 },
      '+issued Вальтрап синий': { amount: 1 },
      'Шлем взрослый': { quantity: 6 },
      'Вальтрап синий': { quantity: 5 },
    },
  },
  {
    said: 'Мне на четверг заказать мазь для копыт',
    answers: create('Заказать мазь для копыт', {
      assignee_name: 'Анна Крылова',
      due_date: dayIn(daysTo(THURSDAY)),
    }),
    rows: { '+task Заказать мазь для копыт': { people: 'Анна Крылова', due: due(daysTo(THURSDAY)) } },
  },
];

/**
 * Cases where the model stumbles. Usually a flawed answer comes first and a better one follows;
 * where there is a single sloppy answer, the rows still state what the user meant, so -3 bags of
 * sawdust must become a write-off of 3, leaving 32 of 35. Rows therefore follow the phrase, never
 * the first call. Rental income of 9600 with 4000 in cash puts 5600 on the card, making 102 000.
 * In the carrot conversation the second turn first repeats the earlier horse's portion: the
 * expected 54 is 60 minus two portions of 3, and counting the repeat would give 51. Noon training
 * is expected at 09:00, three hours earlier than spoken.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'леваду почистили',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        { entity_type: 'task', entity_id: 'Почистить леваду', proposed_status: 'completed' },
      ]),
      edited('Почистить леваду', { status: 'done' }),
    ],
    rows: { 'Почистить леваду': { status: 'done' } },
  },
  {
    said: 'Лошади съели сегодня 35 кило овса',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Овёс', { quantity: 385, unit: 'кг' })]),
      moved('Овёс', 'issued', 35, { target_location: 'Лошади' }),
    ],
    rows: { '+issued Овёс': { amount: 35 }, Овёс: { quantity: 385 } },
  },
  {
    said: 'Михаил взял два бинта из аптечки',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: '2',
        asset_name: 'Бинты',
        source_location: 'Аптечка',
        target_location: 'Михаил',
      },
    ]),
    rows: { '+issued Бинты': { amount: 2 }, Бинты: { quantity: 8 } },
  },
  {
    said: 'Ветеринару вернули 8 тысяч наличкой',
    answers: [
      call(['PAY_DEBT', { quantity_change: '8 тысяч', debt_name: 'ветеринар', cash_name: 'наличные' }]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 8000,
          debt_asset_id: ref('Долг ветеринару'),
          cash_asset_id: ref('Касса'),
        }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 8000 },
      '+consumed Долг ветеринару': { amount: 8000 },
      Касса: { quantity: 19_800 },
      'Долг ветеринару': { quantity: 10_000 },
    },
  },
  {
    said: 'Ксюша заболела, прививки перекинь на Мишу',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Прививки лошадям', { assignee_names: 'Миша', mode: 'add' })]),
      call(['UPDATE_TASK_ASSIGNEES', task('Прививки лошадям', { assignee_names: 'Михаил Дроздов', mode: 'replace' })]),
    ],
    rows: { 'Прививки лошадям': { people: 'Михаил Дроздов', status: 'todo' } },
  },
  {
    said: 'До пятницы надо стремена починить, пусть Миша',
    answers: written(
      () =>
        `Создаю задачу:\n\`\`\`json\n{"name": "CREATE_TASK_DRAFT", "arguments": "{\\"title\\": \\"Починить стремена\\", \\"assignee_name\\": \\"Миша\\", \\"due_date\\": \\"${dayIn(daysTo(FRIDAY))}\\"}"}\n\`\`\``,
    ),
    rows: { '+task Починить стремена': { people: 'Михаил Дроздов', due: due(daysTo(FRIDAY)) } },
    readsNot: /CREATE_TASK|json/,
  },
  {
    said: 'В рационе поменяй, Буяну теперь 5 кг',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', ({ ref }) => ({ id: ref('Рацион лошадей'), content: 'Буяну 5 кг овса в день.' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({ id: ref('Рацион лошадей'), content: '<p>Буяну 5 кг овса в день, Зорьке 3 кг.</p>' }),
      ]),
    ],
    rows: { 'Рацион лошадей': { text: '<p>Буяну 5 кг овса в день, Зорьке 3 кг.</p>' } },
  },
  {
    said: 'сколько мы всего должны',
    answers: heard(
      /72\s?000/,
      'Всего должны 72 000 ₽.',
      call(['QUERY_WORKSPACE', { entity: 'debts', operation: 'total', search: '', from: '', to: '' }]),
    ),
    reads: /72\s?000/,
  },
  {
    said: 'Спиши 3 мешка опилок, намокли',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'written_off',
        quantity_change: -3,
        asset_id: `${ref('Опилки')} Опилки`,
        source_location: '',
        target_location: '',
        note: '',
      }),
    ]),
    rows: { '+written_off Опилки': { amount: 3 }, Опилки: { quantity: 32 } },
  },
  {
    said: 'Привезли соль-лизунец, 6 штук',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { ...EMPTY_ITEM, name: 'Соль-лизунец', quantity: 6, unit: 'шт', section_name: 'Кормовая' },
      ]),
      moved('Соль-лизунец', 'received', 6),
    ],
    rows: { '+received Соль-лизунец': { amount: 6 }, 'Соль-лизунец': { quantity: 15 } },
  },
  {
    said: 'перекинь 5000 с карты в кассу',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'transferred',
          quantity_change: 5000,
          asset_name: 'Карта',
          source_location: 'Карта',
          target_location: 'Касса',
          asset_kind: 'cash',
        },
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта'), to_asset_id: ref('Касса'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Карта': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      Карта: { quantity: 91_400 },
      Касса: { quantity: 32_800 },
    },
  },
  {
    said: 'В субботу в 12 у Алины тренировка с новичками, поставь',
    answers: call([
      'CREATE_TASK_DRAFT',
      {
        title: 'Тренировка с новичками',
        assignee_name: 'Сафина Алина',
        due_date: `${dayIn(daysTo(SATURDAY))} 12:00`,
        estimated_hours: '',
        checklist: null,
      },
    ]),
    rows: {
      '+task Тренировка с новичками': { people: 'Алина Сафина', due: `${dayIn(daysTo(SATURDAY))} 09:00` },
    },
  },
  {
    said: 'В описание денника допиши, нужны ещё петли',
    answers: [
      edited('Починить денник Зорьки', { description: 'Нужны ещё петли' }),
      edited('Починить денник Зорьки', { description: 'Сломана нижняя доска\nНужны ещё петли' }),
    ],
    rows: { 'Починить денник Зорьки': { text: 'Сломана нижняя доска\nНужны ещё петли' } },
  },
  {
    said: 'просроченные удали',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: ['Починить денник Зорьки'], all: true }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Починить денник Зорьки')] })]),
    ],
    rows: { 'Починить денник Зорьки': null },
  },
  {
    said: 'вальтрапов сколько всего',
    answers: say('Вальтрапов всего 10: синих 6, белых 4. Новые не заказаны.'),
    reads: /всего 10/,
  },
  {
    said: 'За прокат сегодня 9600, из них 4 тысячи наличкой, остальное на карту',
    answers: [
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'received', quantity_change: '4 000 ₽', asset_name: 'наличные', note: 'Прокат' },
        ],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'received', quantity_change: '5600 руб', asset_name: 'карта', note: 'Прокат' },
        ],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 4000, 'Прокат')],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта', 'received', 5600, 'Прокат')],
      ),
    ],
    rows: {
      '+received Касса': { amount: 4000 },
      '+received Карта': { amount: 5600 },
      Касса: { quantity: 31_800 },
      Карта: { quantity: 102_000 },
    },
  },
  {
    said: 'Алине выдали зарплату 2000 из кассы',
    answers: [
      paid('Касса', 'received', 2000, '[Статья: Зарплата] [Контрагент: Алина Сафина]'),
      paid('Касса', 'issued', 2000, '[Статья: Зарплата] [Контрагент: Алина Сафина]'),
    ],
    rows: { '+issued Касса': { amount: 2000 }, Касса: { quantity: 25_800 } },
  },
  {
    said: 'Детских шлемов по факту 4',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Шлем детский'), name: 'Шлем детский', quantity: '4 шт' }),
    ]),
    rows: { 'Шлем детский': { quantity: 4 } },
  },
  {
    said: 'Прививки сделали всем троим, без осложнений, закрывай',
    answers: [
      call(
        ['UPDATE_TASK_DRAFT', task('Прививки лошадям', { ...EMPTY_TASK, status: 'done', priority: 'high' })],
        ['ADD_TASK_COMMENT', { title_match: 'Прививки', content: 'Прививки сделали всем троим, без осложнений' }],
      ),
      call(
        ['ADD_TASK_COMMENT', task('Прививки лошадям', { content: 'Прививки сделали всем троим, без осложнений' })],
        ['UPDATE_TASK_DRAFT', task('Прививки лошадям', { status: 'done' })],
      ),
    ],
    rows: {
      'Прививки лошадям': { status: 'done' },
      '+comment Прививки лошадям': { text: 'Прививки сделали всем троим, без осложнений' },
    },
  },
  {
    said: ['Дали Зорьке 3 кг моркови', 'и Буяну столько же'],
    answers: [
      moved('Морковь', 'issued', 3, { target_location: 'Зорька' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Морковь', 'issued', 3, { target_location: 'Зорька' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Морковь', 'issued', 3, { target_location: 'Буян' })],
      ),
      moved('Морковь', 'issued', 3, { target_location: 'Буян' }),
    ],
    rows: { '+issued Морковь': { amount: 3 }, Морковь: { quantity: 54 } },
  },
];

/**
 * Both lists rest on the one starting state, so changing a figure there means recomputing the
 * cases that use it in either list. The oats quantity, for example, stands behind the 60-day reply
 * among the plain requests and behind the 385 left after feeding among the slips. The card balance
 * likewise feeds 93 600 after the farrier is paid, 91 400 after the transfer to cash and 102 000
 * after the rental income. Renaming a record needs the same care, since answers and row keys
 * repeat its name as plain text that the compiler can't link.
 */
export const RIDING_STABLE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
