/*
 * Describes a sample recording studio and checks two kinds of conversation against it: replies
 * that do what was asked, and replies that go astray first or use loose names, amounts and dates.
 * Both lists share the same starting workspace, and each case counts from it afresh. A phrase may
 * be an array of successive messages, while an array of replies supplies them in order. Most
 * replies are fixed in advance, but some depend on what the model has been shown, either through
 * helpers that take a pattern or through a function that inspects the text itself.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Many goods come in near-identical pairs, such as two cable lengths, two string gauges and two
 * kinds of battery, so a vague phrase can fit more than one item and the cases lean on that. Asked
 * how many batteries are left, the right total is 40 + 12 = 52. Amounts already reflect the listed
 * moves: the card starts at 73,500 and a new payment of 45,000 must leave 28,500, regardless of
 * the earlier rent entry. The price text matters word for word, because one case searches for its
 * hourly rate.
 */
const SPACE: Space = {
  staff: ['Кирилл Дроздов', 'Вера Логинова'],
  shelves: ['Аппаратная', 'Тон-зал', 'Кладовка'],
  goods: [
    ['Микрофон Shure SM57', 4, 'шт', 'Тон-зал', { category: 'tool' }],
    ['Микрофон Shure SM58', 6, 'шт', 'Тон-зал', { category: 'tool' }],
    ['Кабель XLR 5 м', 14, 'шт', 'Кладовка'],
    ['Кабель XLR 10 м', 8, 'шт', 'Кладовка'],
    ['Струны Ernie Ball 10-46', 11, 'компл', 'Кладовка', { min_quantity: 5 }],
    ['Струны Ernie Ball 9-42', 7, 'компл', 'Кладовка'],
    ['Батарейки АА', 40, 'шт', 'Кладовка', { min_quantity: 16 }],
    ['Батарейки крона', 12, 'шт', 'Кладовка'],
    ['Барабанные палочки 5A', 9, 'пара', 'Тон-зал'],
    ['Поролон акустический', 30, 'шт', 'Кладовка'],
    ['Стойка микрофонная', 10, 'шт', 'Тон-зал', { category: 'tool' }],
    ['Кофе', 3, 'пачка', 'Аппаратная'],
  ],
  accounts: { Касса: 41_000, 'Карта Тинькофф': 73_500 },
  debts: { 'Долг за пульт': 120_000 },
  moves: [
    ['Батарейки крона', 'issued', 2, { source_location: 'Кладовка', target_location: 'Вера Логинова' }],
    ['Карта Тинькофф', 'consumed', 45_000, { note: 'Аренда' }],
  ],
  tasks: [
    ['Свести трек «Полярная ночь»', 'Кирилл Дроздов', { dueIn: 5, description: 'Вокал погромче.' }],
    ['Записать вокал для рекламы', 'Вера Логинова', { dueIn: 1, steps: ['Настроить микрофон', 'Три дубля'] }],
    ['Починить наушники', undefined, { dueIn: 7 }],
    ['Отдать мастер группе «Пломбир»', 'Кирилл Дроздов', { priority: 'critical', dueIn: 3 }],
    ['Настроить пианино', 'Анна Крылова', { dueIn: 10 }],
    ['Оплатить аренду', 'Анна Крылова', { dueIn: 8 }],
  ],
  documents: {
    Прайс: '<p>Час записи 1500 ₽.</p><p>Сведение трека 6000 ₽.</p>',
    'Договор с группой «Пломбир»': '<p>Альбом из 8 песен.</p><p>Срок: март.</p>',
  },
};

/**
 * Where a phrase has two messages, the replies pair with them by position, and the rows give the
 * state after both: a session is first put on Saturday, then gets its hour and assignee. Two
 * o'clock is sent as 14:00 and expected as 11:00, the same three-hour shift in the stored time.
 * The price question is answered only from the document: four hours at 1,500 make 6,000, and
 * mixing for 6,000 brings it to 12,000. Handing over the master needs a comment and a closed task,
 * so that reply makes two calls at once.
 */
const REQUESTS: RequestCase[] = [
  {
    said: ['Группа Комета придёт на запись в субботу, поставь', 'в два часа, пишет Кирилл'],
    answers: [
      create('Запись группы Комета', { due_date: dayIn(daysTo(SATURDAY)) }),
      edited('Запись группы Комета', {
        due_date: `${dayIn(daysTo(SATURDAY))}T14:00`,
        assignee_name: 'Кирилл Дроздов',
      }),
    ],
    rows: {
      '+task Запись группы Комета': { people: 'Кирилл Дроздов', due: `${dayIn(daysTo(SATURDAY))} 11:00` },
    },
  },
  {
    said: ['Сколько у нас XLR?', 'возьму два длинных'],
    answers: [
      say('Кабелей по 5 метров 14, по 10 метров 8.'),
      moved('Кабель XLR 10 м', 'issued', 2, { target_location: 'Анна Крылова' }),
    ],
    rows: { '+issued Кабель XLR 10 м': { amount: 2, to: 'Анна Крылова' }, 'Кабель XLR 10 м': { quantity: 6 } },
  },
  {
    said: 'Пломбир перевёл 15000 на карту за альбом',
    answers: paid('Карта Тинькофф', 'received', 15_000, '[Контрагент: Пломбир] за альбом'),
    rows: { '+received Карта Тинькофф': { amount: 15_000 }, 'Карта Тинькофф': { quantity: 88_500 } },
  },
  {
    said: 'Вокал для рекламы записали',
    answers: edited('Записать вокал для рекламы', { status: 'done' }),
    rows: { 'Записать вокал для рекламы': { status: 'done' } },
  },
  {
    said: 'Один пятьдесят восьмой шур умер, спиши',
    answers: moved('Микрофон Shure SM58', 'written_off', 1, { note: 'сломался' }),
    rows: { '+written_off Микрофон Shure SM58': { amount: 1 }, 'Микрофон Shure SM58': { quantity: 5 } },
  },
  {
    said: 'Мастер Пломбиру отдали, они довольны',
    answers: call(
      ['ADD_TASK_COMMENT', task('Отдать мастер группе', { content: 'Мастер отдали, группа довольна.' })],
      ['UPDATE_TASK_DRAFT', task('Отдать мастер группе', { status: 'done' })],
    ),
    rows: {
      '+comment Отдать мастер группе «Пломбир»': { text: 'Мастер отдали, группа довольна.' },
      'Отдать мастер группе «Пломбир»': { status: 'done' },
    },
  },
  {
    said: 'Кофе мало, пусть Вера завтра купит пять пачек',
    answers: create('Купить пять пачек кофе', { assignee_name: 'Вера Логинова', due_date: dayIn(1) }),
    rows: { '+task Купить пять пачек кофе': { people: 'Вера Логинова', due: due(1) } },
  },
  {
    said: 'Сколько выйдет по прайсу: четыре часа записи и одно сведение?',
    answers: conclude(/Час записи 1500/, 'Выйдет 12 000 рублей: запись 6000 и сведение 6000.'),
    reads: /12 000/,
  },
];

/**
 * Rows settle what counts as right when a reply reaches only part of it. Writing foam down to 22
 * gives the correct stock, but the rows also want an issue of 8, since 30 - 8 = 22 should leave a
 * record. New strings must add 12 to 7 and reach 19, not be set to 12. Buying two more microphones
 * under a shortened name must raise the existing item from 4 to 6. A recount is the opposite: the
 * till simply becomes 39,500. The battery pattern accepts either the total 52 or both counts, in
 * either order.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Вера взяла две кроны',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: 2, asset_name: 'Батарейки', target_location: 'Вера' },
    ]),
    rows: { '+issued Батарейки крона': { amount: 2 }, 'Батарейки крона': { quantity: 10 } },
  },
  {
    said: 'пришли струны 9-42, 12 комплектов',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Струны Ernie Ball 9-42', { quantity: 12 })]),
      moved('Струны Ernie Ball 9-42', 'received', 12),
    ],
    rows: { '+received Струны Ernie Ball 9-42': { amount: 12 }, 'Струны Ernie Ball 9-42': { quantity: 19 } },
  },
  {
    said: `полярную ночь сведём к ${spokenDay(20)}`,
    answers: [
      edited('Свести трек', { title: '', description: '', due_date: spokenDay(20), assignee_name: '' }),
      edited('Свести трек', { due_date: dayIn(20) }),
    ],
    rows: { 'Свести трек «Полярная ночь»': { due: due(20) } },
  },
  {
    said: 'купили еще два sm57',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Shure SM57', category: 'Микрофоны', quantity: 2, unit: 'шт', section_name: 'Тон-зал' },
    ]),
    rows: { '+received Микрофон Shure SM57': { amount: 2 }, 'Микрофон Shure SM57': { quantity: 6 } },
  },
  {
    said: 'ремонт наушников повесь на Кирилла',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Починить наушники', { assignee_ids: ['Кирилл Дроздов'], mode: '' })]),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Починить наушники', ({ ref }) => ({ assignee_ids: [ref('Кирилл Дроздов')], mode: 'add' })),
      ]),
    ],
    rows: { 'Починить наушники': { people: 'Кирилл Дроздов' } },
  },
  {
    said: 'аренду оплатила, 45 тысяч с карты',
    answers: [
      call(
        ['UPDATE_TASK_DRAFT', task('Оплатить аренду', { status: 'done' })],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'issued', quantity_change: '45 000 ₽', asset_name: 'карта', note: 'Аренда' },
        ],
      ),
      call(
        ['UPDATE_TASK_DRAFT', task('Оплатить аренду', { status: 'done' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Карта Тинькофф', 'issued', 45_000, { note: 'Аренда' })],
      ),
    ],
    rows: {
      'Оплатить аренду': { status: 'done' },
      '+issued Карта Тинькофф': { amount: 45_000 },
      'Карта Тинькофф': { quantity: 28_500 },
    },
  },
  {
    said: 'батареек сколько осталось',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', search: 'батареек', from: '', to: '' }]),
      heard(
        /52|40/,
        'Осталось 52 батарейки.',
        call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', search: 'батареек', from: '', to: '' }]),
      ),
    ],
    reads: /52|40[\s\S]*12|12[\s\S]*40/,
  },
  {
    said: 'взяла комплект струн 10-46 на замену',
    answers: [
      written(
        () =>
          '[{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "issue", "quantity_change": "1 комплект", "asset_name": "струны 10-46", "target_location": ""}}]',
      ),
      moved('Струны Ernie Ball 10-46', 'issued', 1),
    ],
    rows: { '+issued Струны Ernie Ball 10-46': { amount: 1 }, 'Струны Ernie Ball 10-46': { quantity: 10 } },
  },
  {
    said: '10 метровые кабели теперь лежат в тон зале',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Кабель XLR 10 м', { section_name: 'тон зал', quantity: 10 })]),
      call(['UPDATE_ASSET_DRAFT', item('Кабель XLR 10 м', { section_name: 'Тон-зал' })]),
    ],
    rows: { 'Кабель XLR 10 м': { shelf: 'Тон-зал' } },
  },
  {
    said: 'вокал для рекламы сдвинь на послезавтра',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Записать вокал', { ...EMPTY_TASK, title: 'Записать вокал для рекламы', due_date: 'послезавтра' }),
    ]),
    rows: { 'Записать вокал для рекламы': { due: due(2) } },
  },
  {
    said: 'допиши в договор с пломбиром: предоплата 50%',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Договор с группой', { content: '<p>Предоплата 50%.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Договор с группой', {
          content: '<p>Альбом из 8 песен.</p><p>Срок: март.</p><p>Предоплата 50%.</p>',
        }),
      ]),
    ],
    rows: {
      'Договор с группой «Пломбир»': {
        text: '<p>Альбом из 8 песен.</p><p>Срок: март.</p><p>Предоплата 50%.</p>',
      },
    },
  },
  {
    said: 'запиши расход 1200 на провода из кассы',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'расход', quantity_change: 1200, asset_name: 'провода', source_location: 'касса' },
      ]),
      paid('Касса', 'issued', 1200, 'Провода'),
    ],
    rows: { '+issued Касса': { amount: 1200 }, Касса: { quantity: 39_800 } },
  },
  {
    said: 'кассу пересчитала, там 39500',
    answers: call(['UPDATE_ASSET_DRAFT', { name_match: 'касса', quantity: '39 500', unit: '', category: '' }]),
    rows: { Касса: { quantity: 39_500 } },
  },
  {
    said: 'спиши две пары палочек, сломались',
    answers: [
      moved('Барабанные палочки 5A', 'issued', 2, { note: 'сломались' }),
      moved('Барабанные палочки 5A', 'written_off', 2, { note: 'сломались' }),
    ],
    rows: { '+written_off Барабанные палочки 5A': { amount: 2 }, 'Барабанные палочки 5A': { quantity: 7 } },
  },
  {
    said: 'наушники и пианино готовы, закрывай',
    answers: [
      call(['UPDATE_TASK_DRAFT', { title_match: 'Починить наушники, Настроить пианино', status: 'done' }]),
      call(
        ['UPDATE_TASK_DRAFT', task('Починить наушники', { status: 'done' })],
        ['UPDATE_TASK_DRAFT', task('Настроить пианино', { status: 'done' })],
      ),
    ],
    rows: { 'Починить наушники': { status: 'done' }, 'Настроить пианино': { status: 'done' } },
  },
  {
    said: ['Кирилл взял 2 кабеля по 5 метров', 'и одну стойку'],
    // One function replies to both messages, because the second reply repeats the first issue
    // along with the new one. The rows fix what that repeat may do: the cables must show an issue
    // of 2 and 14 - 2 = 12 in stock, whereas counting the repeated issue again would leave 10. The
    // stand is issued once, taking its stock from 10 to 9.
    answers: (seen) => {
      // Sent with every reply, so its amount and receiver must stay the same across both messages
      // for the second one to be a plain repeat of the first.
      const cables = movement('Кабель XLR 5 м', 'issued', 2, { target_location: 'Кирилл Дроздов' });
      // Built on each run but sent only after the second message; it is declared up here so that
      // its type can also be used in the cast below.
      const stand = movement('Стойка микрофонная', 'issued', 1, { target_location: 'Кирилл Дроздов' });
      // Recognises the second message by its exact wording, so this string must be changed
      // together with the phrase in said. If they drift apart, the stand is never issued and the
      // expected drop from 10 to 9 cannot come from this reply.
      const isSecond = seen.text.includes('и одну стойку');
      // The conditional spread adds either one more pair or nothing, so the first reply holds a
      // single call and the second holds two. The cast keeps the pair a tuple, which TypeScript
      // would otherwise widen to an array of mixed elements. What call returns is itself a
      // function of seen, so it is invoked at once; returning it uninvoked would hand back a
      // function instead of a reply.
      return call(
        ['CREATE_INVENTORY_EVENT_DRAFT', cables],
        ...(isSecond ? [['CREATE_INVENTORY_EVENT_DRAFT', stand] as [string, typeof stand]] : []),
      )(seen);
    },
    rows: {
      '+issued Кабель XLR 5 м': { amount: 2 },
      'Кабель XLR 5 м': { quantity: 12 },
      '+issued Стойка микрофонная': { amount: 1 },
      'Стойка микрофонная': { quantity: 9 },
    },
  },
  {
    said: 'ушло 8 листов поролона на ремонт',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Поролон акустический', { quantity: 22 })]),
      moved('Поролон акустический', 'issued', 8, { note: 'ремонт' }),
    ],
    rows: { '+issued Поролон акустический': { amount: 8 }, 'Поролон акустический': { quantity: 22 } },
  },
  {
    said: 'сделай полку Усилители',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Полка Усилители', quantity: 0, unit: 'шт' }]),
      call(['CREATE_ASSET_SECTION_DRAFT', { name: 'Усилители' }]),
    ],
    rows: { '+shelf Усилители': {} },
  },
  {
    said: 'что по задачам на завтра',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'tasks', operation: 'list', date_field: 'due_date', from: dayIn(1), to: dayIn(1) },
      ]),
      heard(
        /Записать вокал/,
        'Завтра Вера записывает вокал для рекламы.',
        call([
          'QUERY_WORKSPACE',
          { entity: 'tasks', operation: 'list', date_field: 'due_date', from: dayIn(1), to: dayIn(1) },
        ]),
      ),
    ],
    reads: /вокал для рекламы/,
  },
  {
    said: 'поставь на стойки минимум 4',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Стойка микрофонная', { min_quantity: 4 })]),
      say('Минимум можно сменить только вручную, в карточке позиции.'),
    ],
    reads: /сам|вручную|карточк/i,
  },
];

/**
 * Both lists are filled here, and which one a case sits in matters: requests takes replies that
 * match the phrase from the start, slips those whose rows must hold in spite of a reply that
 * strays.
 */
export const RECORDING_STUDIO: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
