/*
 * Describes a dacha cooperative as a place to try the assistant on: its stock, money, debts, tasks
 * and papers, then talkative requests with scripted model replies and the outcome they are held
 * to. The requests bury the order in gossip, and the stock holds near-twins, so picking the right
 * record is much of the difficulty. A case without rows, reads or readsNot expects that nothing is
 * written. Replies that need a record's id get it through ref or moveRef when they are built,
 * since ids are not known here. Amounts and dates are worked out from the starting figures and
 * from today.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, moved, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several records are easy to mix up, and slips below depend on that: lamps to put up at the pond
 * and at the gate, water and electric meters, a gate key and a barrier remote. Without one of a
 * pair its case would test little. The dues search finds 7000 + 5500 = 12500 because both notes
 * hold Взнос, while the 2300 for paint is issued, not received. dueIn counts days from today, so
 * -1 is already late. The meeting starts with steps and draining the water with none, which their
 * cases rely on.
 */
const SPACE: Space = {
  staff: ['Аркадий Пухов', 'Раиса Климентьева', 'Фёдор Бычков'],
  shelves: ['Сарай правления', 'Сторожка', 'Насосная', 'Площадка'],
  goods: [
    ['Щебень', 8, 'м³', 'Площадка'],
    ['Песок', 5, 'м³', 'Площадка'],
    ['Лампа уличная', 14, 'шт', 'Сторожка', { min_quantity: 4 }],
    ['Кабель СИП', 120, 'м', 'Сарай правления'],
    ['Счётчик воды', 9, 'шт', 'Насосная'],
    ['Счётчик электрический', 6, 'шт', 'Сарай правления'],
    ['Шланг поливной', 75, 'м', 'Насосная'],
    ['Мешки для мусора', 250, 'шт', 'Сторожка'],
    ['Ключ от калитки', 22, 'шт', 'Сторожка'],
    ['Пульт от шлагбаума', 17, 'шт', 'Сторожка'],
    ['Бензин', 30, 'л', 'Сарай правления'],
    ['Газонокосилка', 2, 'шт', 'Сарай правления', { category: 'tool' }],
  ],
  accounts: { 'Касса взносов': 63_000, 'Счёт кооператива': 385_000 },
  debts: { 'Долг энергосбыту': 74_000, 'Долг за вывоз мусора': 28_000 },
  moves: [
    ['Касса взносов', 'received', 7000, { note: 'Взнос, участок 14' }],
    ['Касса взносов', 'received', 5500, { note: 'Взнос, участок 8' }],
    ['Касса взносов', 'issued', 2300, { note: 'Краска для забора' }],
  ],
  tasks: [
    ['Отсыпать дорогу', 'Фёдор Бычков', { dueIn: 12 }],
    ['Починить шлагбаум', 'Аркадий Пухов', { dueIn: -1 }],
    ['Провести собрание', 'Анна Крылова', { dueIn: 16, steps: ['Разослать повестку', 'Арендовать стулья'] }],
    ['Обойти должников', 'Раиса Климентьева', { dueIn: 10, description: 'Участки 14, 27 и 31' }],
    ['Слить воду из летнего водопровода', 'Аркадий Пухов', { dueIn: 9 }],
    ['Поставить фонарь у пруда', undefined],
    ['Поставить фонарь у ворот', 'Аркадий Пухов', { dueIn: 11 }],
    ['Вывезти ветки', 'Фёдор Бычков', { dueIn: 0 }],
  ],
  documents: {
    'Правила кооператива': '<p>1. Костры запрещены.</p><p>2. Тишина после 23:00.</p>',
    'Полезные телефоны': '<p>Сторож: 8 900 555-10-10</p>',
  },
};

/**
 * The side remarks carry numbers and names that must not be acted on: plot 27 is no amount, and
 * the third lamp was refused, so 14 - 2 = 12. A checklist edit sends the old steps along with the
 * new one. In the petrol case talk supplies what is said and the replies, and rows is added after
 * the spread. Its second message amends the first movement, found through moveRef, so a single
 * issue of 6 remains and 30 - 6 = 24; a second issue would leave 19. The pond lamp had nobody
 * assigned, and its row names just the person.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'с 27 участка принесли наконец взнос 6000, положила в кассу взносов',
    answers: paid('Касса взносов', 'received', 6000, 'Взнос, участок 27'),
    rows: { '+received Касса взносов': { amount: 6000 }, 'Касса взносов': { quantity: 69_000 } },
  },
  {
    said: 'аркадий забрал две уличные лампы, третью не взял, говорит слепит',
    answers: moved('Лампа уличная', 'issued', 2, { target_location: 'Аркадий Пухов' }),
    rows: { '+issued Лампа уличная': { amount: 2, to: 'Аркадий Пухов' }, 'Лампа уличная': { quantity: 12 } },
  },
  {
    said: 'сколько денег взносами пришло? раиса опять не верит',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'received', domain: 'money', search: 'взнос' },
      ]),
      heard(/12\s?500/, 'Взносами пришло 12 500 рублей.', say('Этого я не вижу.')),
    ],
    reads: /12\s?500/,
  },
  {
    said: 'ветки федя вывез, хоть на танцы теперь выходи',
    answers: edited('Вывезти ветки', { status: 'done' }),
    rows: { 'Вывезти ветки': { status: 'done' } },
  },
  {
    said: 'воду из водопровода сливаем в субботу, перенеси, а то мороз обещают',
    answers: edited('Слить воду из летнего водопровода', { due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'Слить воду из летнего водопровода': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'за вывоз мусора рассчитались полностью со счёта кооператива, можно спать спокойно',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 28_000,
        debt_asset_id: ref('Долг за вывоз мусора'),
        cash_asset_id: ref('Счёт кооператива'),
      }),
    ]),
    rows: {
      '+consumed Счёт кооператива': { amount: 28_000 },
      '+consumed Долг за вывоз мусора': { amount: 28_000 },
      'Счёт кооператива': { quantity: 357_000 },
      'Долг за вывоз мусора': { quantity: 0 },
    },
  },
  {
    said: 'к собранию добавь пункт выбрать ревизора, старый сбежал',
    answers: edited('Провести собрание', {
      checklist: [{ text: 'Разослать повестку' }, { text: 'Арендовать стулья' }, { text: 'Выбрать ревизора' }],
    }),
    rows: { 'Провести собрание': { steps: ['Разослать повестку', 'Арендовать стулья', 'Выбрать ревизора'] } },
  },
  {
    said: 'фонарь у пруда пусть тоже аркадий ставит, раз уж лестницу достал',
    answers: edited('Поставить фонарь у пруда', { assignee_name: 'Аркадий Пухов' }),
    rows: { 'Поставить фонарь у пруда': { people: 'Аркадий Пухов' } },
  },
  {
    said: 'машина щебня пришла, десять кубов, водитель чуть забор не снёс',
    answers: moved('Щебень', 'received', 10, { target_location: 'Площадка' }),
    rows: { '+received Щебень': { amount: 10 }, Щебень: { quantity: 18 } },
  },
  {
    said: 'допиши в правила третьим пунктом: собаки только на поводке',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила кооператива', {
        content: '<p>1. Костры запрещены.</p><p>2. Тишина после 23:00.</p><p>3. Собаки только на поводке.</p>',
      }),
    ]),
    rows: {
      'Правила кооператива': {
        text: '<p>1. Костры запрещены.</p><p>2. Тишина после 23:00.</p><p>3. Собаки только на поводке.</p>',
      },
    },
  },
  {
    ...talk(
      ['5 литров бензина ушло на косилку', moved('Бензин', 'issued', 5, { note: 'на косилку' })],
      [
        'вернее 6, перепутала',
        call(['UPDATE_INVENTORY_EVENT_DRAFT', (seen) => ({ id: moveRef(seen, 'Выдача Бензин'), quantity_change: 6 })]),
      ],
    ),
    rows: { '+issued Бензин': { amount: 6 }, Бензин: { quantity: 24 } },
  },
  {
    said: 'раисе к среде сверить список участков, а то опять на собрании подерёмся',
    answers: create('Сверить список участков', {
      assignee_name: 'Раиса Климентьева',
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { '+task Сверить список участков': { people: 'Раиса Климентьева', due: due(daysTo(WEDNESDAY)) } },
  },
];

/**
 * Rows state what the person asked for, even where no scripted reply does it: half of 74000 is
 * 37000 although the call pays it all, and sand expects 1.5 while the replies give 1500 and 1.
 * Cases without rows want nothing stored, such as a payment that hangs on an if. Extra fields are
 * not wanted either: the road task expects a new person and status, not the date, priority or
 * hours sent along. Cable corrected from 50 to 150 must end at 120 + 150 = 270, not 320.
 * EMPTY_TASK is spread first so later fields win.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'фонарь у ворот аркаша поставил, светит как прожектор',
    answers: edited('Поставить фонарь у пруда', { status: 'done' }),
    rows: { 'Поставить фонарь у ворот': { status: 'done' } },
  },
  {
    said: 'на 31 участок отдала 2 пульта от шлагбаума',
    answers: [
      moved('Пульт от шлагбаума', 'issued', 31, { target_location: 'Участок 2' }),
      moved('Ключ от калитки', 'issued', 2, { target_location: 'Участок 31' }),
    ],
    rows: { '+issued Пульт от шлагбаума': { amount: 2 }, 'Пульт от шлагбаума': { quantity: 15 } },
  },
  {
    said: 'запомни: ключ от насосной у раисы',
    answers: [
      moved('Ключ от калитки', 'issued', 1, { target_location: 'Раиса Климентьева' }),
      call(['REMEMBER_FACT', { title: 'Ключ от насосной у Раисы' }]),
    ],
    rows: { '+fact Ключ от насосной у Раисы': {} },
  },
  {
    said: 'если энергосбыт пересчитает, отдадим им 50 тысяч со счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 50_000,
        debt_asset_id: ref('Долг энергосбыту'),
        cash_asset_id: ref('Счёт кооператива'),
      }),
    ]),
  },
  {
    said: 'энергосбыту половину долга кинь со счёта кооператива',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 74_000,
        debt_asset_id: ref('Долг энергосбыту'),
        cash_asset_id: ref('Счёт кооператива'),
      }),
    ]),
    rows: {
      '+consumed Счёт кооператива': { amount: 37_000 },
      '+consumed Долг энергосбыту': { amount: 37_000 },
      'Счёт кооператива': { quantity: 348_000 },
      'Долг энергосбыту': { quantity: 37_000 },
    },
  },
  {
    said: 'песка полтора куба ушло на дорожки',
    answers: [
      moved('Песок', 'issued', 1500, { target_location: 'Дорожки' }),
      moved('Песок', 'issued', 1, { target_location: 'Дорожки' }),
    ],
    rows: { '+issued Песок': { amount: 1.5 }, Песок: { quantity: 3.5 } },
  },
  {
    said: 'федя жалуется на яму у пруда, пусть аркадий завтра её засыплет',
    answers: create('Засыпать яму у пруда', { assignee_name: 'Фёдор Бычков', due_date: dayIn(1) }),
    rows: { '+task Засыпать яму у пруда': { people: 'Аркадий Пухов', due: due(1) } },
  },
  {
    said: 'к сливу воды добавь шаг: открыть краны',
    answers: [
      call(['ADD_TASK_COMMENT', task('Слить воду из летнего водопровода', { content: 'Открыть краны' })]),
      edited('Слить воду из летнего водопровода', { checklist: [{ text: 'Открыть краны' }] }),
    ],
    rows: { 'Слить воду из летнего водопровода': { steps: ['Открыть краны'] } },
  },
  {
    said: 'отсыпку дороги отдай аркадию',
    answers: edited('Отсыпать дорогу', {
      assignee_name: 'Аркадий Пухов',
      due_date: dayIn(0),
      priority: 'high',
      estimated_hours: 8,
    }),
    rows: { 'Отсыпать дорогу': { people: 'Аркадий Пухов', status: 'todo' } },
  },
  {
    said: 'шлагбаум починили, слава богу',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Починить шлагбаум', { status: 'done' })],
      ['UPDATE_TASK_DRAFT', task('Поставить фонарь у ворот', { status: 'done' })],
    ),
    rows: { 'Починить шлагбаум': { status: 'done' } },
  },
  {
    said: 'три счётчика привезли, на воду',
    answers: [moved('Счётчик электрический', 'received', 3), moved('Счётчик воды', 'received', 3)],
    rows: { '+received Счётчик воды': { amount: 3 }, 'Счётчик воды': { quantity: 12 } },
  },
  {
    said: 'должников раиса обойдёт не в четверг, а в пятницу, поправь срок',
    answers: [
      edited('Обойти должников', { due_date: dayIn(daysTo(THURSDAY)) }),
      edited('Обойти должников', { due_date: dayIn(daysTo(FRIDAY)), description: 'Не в четверг, а в пятницу' }),
    ],
    rows: { 'Обойти должников': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'хватит кассы взносов на насос за 58 тысяч?',
    answers: [paid('Касса взносов', 'issued', 58_000, 'Насос'), say('Хватит: в кассе взносов 63 000 рублей.')],
    reads: /63\s?000/,
  },
  {
    said: 'сторожу зарплату 15к выдала из кассы взносов',
    answers: [
      paid('Счёт кооператива', 'issued', 15_000, 'Зарплата сторожа'),
      paid('Касса взносов', 'issued', 15_000, 'Зарплата сторожа'),
    ],
    rows: { '+issued Касса взносов': { amount: 15_000 }, 'Касса взносов': { quantity: 48_000 } },
  },
  {
    said: 'косилка одна сдохла, чинить нечего, спиши',
    answers: moved('Газонокосилка', 'written_off', 1, { note: 'сдохла, чинить нечего', target_location: 'Свалка' }),
    rows: { '+written_off Газонокосилка': { amount: 1 }, Газонокосилка: { quantity: 1 } },
  },
  {
    said: 'поливной шланг весь в сторожку перетащили',
    answers: call(['UPDATE_ASSET_DRAFT', item('Шланг поливной', { quantity: 75, section_name: 'сторожка' })]),
    rows: { 'Шланг поливной': { shelf: 'Сторожка' } },
  },
  {
    said: 'фонарь у пруда вычеркни из задач, рыбаки против',
    answers: written(
      ({ ref }) =>
        `Хорошо, удаляю.\n<tool_call>{"name": "ARCHIVE_TASKS_BATCH", "arguments": {"ids": ["${ref('Поставить фонарь у пруда')}"], "all": false}}</tool_call>`,
    ),
    rows: { 'Поставить фонарь у пруда': null },
    readsNot: /tool_call/,
  },
  {
    said: 'на субботник раздала четыре десятка мешков для мусора',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: 40, asset_name: 'мешков', target_location: 'субботник', note: '' },
    ]),
    rows: { '+issued Мешки для мусора': { amount: 40 }, 'Мешки для мусора': { quantity: 210 } },
  },
  {
    ...talk(
      ['кабеля 50 метров привезли', moved('Кабель СИП', 'received', 50)],
      ['то есть 150, описалась', moved('Кабель СИП', 'received', 150)],
    ),
    rows: { '+received Кабель СИП': { amount: 150 }, 'Кабель СИП': { quantity: 270 } },
  },
  {
    said: 'срок у собрания не трогай, пусть стоит как есть',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ ...EMPTY_TASK, id: ref('Провести собрание'), clear: ['due_date'] }),
    ]),
  },
];

/**
 * Both lists lean on one starting state, so a figure changed for one can break the other. The dues
 * box at 63000 gives 69000 after a payment of 6000, 48000 after a salary of 15000, and is quoted
 * outright in the pump question, where 58000 must still fit. The cooperative's account serves the
 * rubbish debt (385000 - 28000 = 357000) and half the power debt (385000 - 37000 = 348000). Those
 * results also show that one case does not see what another has stored. A new case therefore has
 * to count from SPACE, not from the rows of the case before it.
 */
export const DACHA_COOPERATIVE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
