/*
 * Describes a village club as a chat-assistant test scenario: its opening stock, money, tasks and
 * documents, then Russian-language requests paired with scripted model answers and the outcome
 * expected from them. The opening state is plain data, and the cases refer to its entries by exact
 * name, through the answer helpers, ref lookups and the keys of rows. Expected quantities are
 * worked out from that opening state and not from the result of an earlier case, so cases do not
 * build on one another. Dates are computed relative to the current day when the module loads,
 * which keeps the scenario from going stale.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Names here act as keys for the cases below, so renaming an entry means renaming it there too,
 * letter for letter. Quantities are already net of the listed moves: tinsel stands at 30 with 6
 * issued, and receiving 10 more is expected to give 40, not 34. Two sarafan sizes and two garland
 * lengths share a base name, and several cases depend on that ambiguity. In tasks, dueIn is an
 * offset from today, so 0 is due today and -1 is already overdue; undefined in the second position
 * leaves a task without an assignee. Debts sit apart from accounts and do not count as money held.
 */
const SPACE: Space = {
  staff: ['Галина Ермакова', 'Виктор Лунёв', 'Зоя Паршина'],
  shelves: ['Костюмерная', 'Кладовка', 'Сцена'],
  goods: [
    ['Стулья складные', 120, 'шт', 'Кладовка'],
    ['Столы', 14, 'шт', 'Кладовка'],
    ['Сарафан красный 46 размер', 6, 'шт', 'Костюмерная'],
    ['Сарафан красный 50 размер', 4, 'шт', 'Костюмерная'],
    ['Рубаха льняная', 9, 'шт', 'Костюмерная'],
    ['Гирлянда 10 м', 5, 'шт', 'Кладовка'],
    ['Гирлянда 5 м', 8, 'шт', 'Кладовка'],
    ['Мишура', 30, 'шт', 'Кладовка'],
    ['Билеты', 300, 'шт', 'Кладовка'],
    ['Краска синяя', 3, 'л', 'Кладовка'],
    ['Батарейки пальчиковые', 24, 'шт', 'Сцена', { min_quantity: 10 }],
    ['Микрофон проводной', 4, 'шт', 'Сцена', { category: 'tool' }],
    ['Радиомикрофон', 2, 'шт', 'Сцена', { category: 'tool' }],
  ],
  accounts: { Касса: 9400, 'Внебюджетный счёт': 61_000 },
  debts: { 'Долг за баян': 15_000 },
  moves: [
    ['Мишура', 'issued', 6, { source_location: 'Кладовка', target_location: 'Зоя Паршина' }],
    ['Касса', 'issued', 850, { note: 'чай и печенье для хора' }],
  ],
  tasks: [
    ['Репетиция хора', 'Галина Ермакова', { dueIn: 1 }],
    ['Ёлка для детей', 'Зоя Паршина', { priority: 'critical', dueIn: 2, steps: ['Купить подарки', 'Нарядить зал'] }],
    ['Починить колонку', 'Виктор Лунёв', { dueIn: 4 }],
    ['Расчистить снег у входа', 'Виктор Лунёв', { dueIn: 0 }],
    ['Нарисовать афишу', undefined, { dueIn: 6 }],
    ['Сдать отчёт в район', 'Анна Крылова', { priority: 'high', dueIn: -1 }],
  ],
  documents: {
    'Сценарий ёлки': '<p>Выход Деда Мороза. Хоровод.</p>',
    'Состав хора': '<p>Иванова, Петрова, Кузьмина</p>',
  },
};

/**
 * Cases where the scripted answers go straight to the right result. A key in rows starting with
 * "+" expects a new record, such as a movement or task, while a bare name gives the state of an
 * existing entry afterwards; reads is matched against the reply text. When said is a list, answers
 * pair with its turns in order. The chairs case expects no rows because giving 30 away is only a
 * supposition: 120 - 30 = 90, short of 100. The rehearsal is sent as 18:00 but expected as 15:00,
 * a three-hour shift. Document content replaces the whole text, so the full choir list is resent.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'мишуры докупили 10 штук',
    answers: moved('Мишура', 'received', 10, { target_location: 'Кладовка' }),
    rows: { '+received Мишура': { amount: 10 }, Мишура: { quantity: 40 } },
  },
  {
    said: 'репетиция хора теперь в среду в шесть вечера',
    answers: edited('Репетиция хора', { due_date: `${dayIn(daysTo(WEDNESDAY))}T18:00` }),
    rows: { 'Репетиция хора': { due: `${dayIn(daysTo(WEDNESDAY))} 15:00` } },
  },
  {
    said: 'За концерт собрали 5400, в кассу положила',
    answers: paid('Касса', 'received', 5400, '[Статья: Выручка] концерт'),
    rows: { '+received Касса': { amount: 5400 }, Касса: { quantity: 14_800 } },
  },
  {
    said: 'сколько всего красных сарафанов у нас',
    answers: say('Красных сарафанов 10: шесть 46 размера и четыре 50-го.'),
    reads: /сарафанов 10/,
  },
  {
    said: 'виктору на завтра гирлянду на крыльцо повесить',
    answers: create('Повесить гирлянду на крыльцо', { assignee_name: 'Виктор Лунёв', due_date: dayIn(1) }),
    rows: { '+task Повесить гирлянду на крыльцо': { people: 'Виктор Лунёв', due: due(1) } },
  },
  {
    said: 'впиши в состав хора Сидорову',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Состав хора', { content: '<p>Иванова, Петрова, Кузьмина, Сидорова</p>' }),
    ]),
    rows: { 'Состав хора': { text: '<p>Иванова, Петрова, Кузьмина, Сидорова</p>' } },
  },
  {
    said: ['стульев сколько у нас', 'а если 30 школе отдать, на 100 человек хватит?'],
    answers: [say('Складных стульев 120.'), say('Останется 90 стульев, на 100 человек не хватит.')],
    reads: /Останется 90/,
  },
  {
    said: ['зоя взяла гирлянду', 'ту что 5 метров'],
    answers: [
      say('Какую гирлянду: 10 м или 5 м?'),
      moved('Гирлянда 5 м', 'issued', 1, { target_location: 'Зоя Паршина' }),
    ],
    rows: { '+issued Гирлянда 5 м': { amount: 1, to: 'Зоя Паршина' }, 'Гирлянда 5 м': { quantity: 7 } },
  },
];

/**
 * Cases where the model first answers badly. With several answers to one message, the earlier ones
 * are faulty and the last is right: setting chairs to 20 would lose the existing stock, whereas
 * receiving 20 gives 120 + 20 = 140. A lone answer must reach the expected rows as it stands, so
 * "суббота" has to become Saturday's date and an inflected first name the full staff name.
 * EMPTY_TASK is spread first so that the real title, assignee and date override its values. In the
 * shirts case the second turn creates the task again before editing it, yet the expected row is
 * one task due tomorrow.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'зоя взяла 2 красных сарафана, 50 размер',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '2', asset_name: 'Сарафан красный', target_location: 'Зоя' },
      ]),
      moved('Сарафан красный 50 размер', 'issued', 2, { target_location: 'Зоя Паршина' }),
    ],
    rows: {
      '+issued Сарафан красный 50 размер': { amount: 2, to: 'Зоя Паршина' },
      'Сарафан красный 50 размер': { quantity: 2 },
    },
  },
  {
    said: 'из школы стулья привезли, 20 штук',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Стулья складные', { quantity: 20 })]),
      moved('Стулья складные', 'received', 20, { source_location: 'школа' }),
    ],
    rows: { '+received Стулья складные': { amount: 20 }, 'Стулья складные': { quantity: 140 } },
  },
  {
    said: 'снег у входа убрали',
    answers: written(({ ref }) => `UPDATE_TASK_DRAFT(id="${ref('Расчистить снег у входа')}", status="done")`),
    rows: { 'Расчистить снег у входа': { status: 'done' } },
  },
  {
    said: `ёлку детскую переносим на ${spokenDay(3)}`,
    answers: [
      edited('Ёлка для детей', { due_date: dayIn(3).split('-').reverse().join('.'), checklist: [], description: '' }),
      edited('Ёлка для детей', { due_date: dayIn(3) }),
    ],
    rows: { 'Ёлка для детей': { due: due(3) } },
  },
  {
    said: 'с билетов сегодня 2300 в кассу',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', movement('Билеты', 'received', 2300, { target_location: 'Касса' })]),
      paid('Касса', 'received', 2300, 'билеты'),
    ],
    rows: { '+received Касса': { amount: 2300 }, Касса: { quantity: 11_700 } },
  },
  {
    said: 'виктору в субботу привезти ёлку из лесхоза',
    answers: create('Привезти ёлку из лесхоза', {
      ...EMPTY_TASK,
      title: 'Привезти ёлку из лесхоза',
      assignee_name: 'Виктору',
      due_date: 'суббота',
    }),
    rows: { '+task Привезти ёлку из лесхоза': { people: 'Виктор Лунёв', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'в сценарий елки допиши в конец раздачу подарков',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Сценарий ёлки', { content: 'Раздача подарков.' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Сценарий ёлки', { content: '<p>Выход Деда Мороза. Хоровод.</p><p>Раздача подарков.</p>' }),
      ]),
    ],
    rows: { 'Сценарий ёлки': { text: '<p>Выход Деда Мороза. Хоровод.</p><p>Раздача подарков.</p>' } },
  },
  {
    said: 'отчет в район сдала, приняли без замечаний',
    answers: [
      call(['ADD_TASK_COMMENT', task('Сдать отчёт в район', { content: 'Приняли без замечаний' })]),
      call(
        ['ADD_TASK_COMMENT', task('Сдать отчёт в район', { content: 'Приняли без замечаний' })],
        ['UPDATE_TASK_DRAFT', task('Сдать отчёт в район', { status: 'done' })],
      ),
    ],
    rows: { '+comment Сдать отчёт в район': {}, 'Сдать отчёт в район': { status: 'done' } },
  },
  {
    said: 'сколько у нас денег всего',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'assets', operation: 'sum', domain: 'money', status: '', from: '', to: '', event_types: [] },
      ]),
      conclude(/70\s?400/, 'Всего 70 400 рублей.'),
    ],
    reads: /70\s?400/,
  },
  {
    said: 'купили 12 пальчиковых батареек за 540 рублей из кассы',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Батарейки пальчиковые', 'received', 12)],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Батарейки пальчиковые', 'issued', 540, { source_location: 'Касса', note: 'покупка' }),
        ],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Батарейки пальчиковые', 'received', 12)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'issued', 540, { note: 'батарейки' })],
      ),
    ],
    rows: {
      '+received Батарейки пальчиковые': { amount: 12 },
      'Батарейки пальчиковые': { quantity: 36 },
      '+issued Касса': { amount: 540 },
      Касса: { quantity: 8860 },
    },
  },
  {
    said: 'а мишуру кто брал',
    answers: say('Мишуру взяла Зоя Паршина, 6 штук.'),
    reads: /Мишуру взяла Зоя/,
  },
  {
    said: 'сделай письмо в администрацию',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо в администрацию', format: 'docx', content: '' }]),
      say('О чём написать в письме?'),
    ],
    reads: /(что|о ч[её]м|текст)[^.]*\?/i,
  },
  {
    said: 'один стол совсем развалился, спиши',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Столы'), proposed_status: 'written_off' }),
      ]),
      moved('Столы', 'written_off', 1, { note: 'развалился' }),
    ],
    rows: { '+written_off Столы': { amount: 1 }, Столы: { quantity: 13 } },
  },
  {
    said: 'за баян отдали еще 5000 с внебюджетного',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Долг за баян', { quantity: 10_000 })]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 5000,
          debt_asset_id: ref('Долг за баян'),
          cash_asset_id: ref('Внебюджетный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Внебюджетный счёт': { amount: 5000 },
      '+consumed Долг за баян': { amount: 5000 },
      'Внебюджетный счёт': { quantity: 56_000 },
      'Долг за баян': { quantity: 10_000 },
    },
  },
  {
    said: 'удали задачи про колонку и про афишу',
    answers: call([
      'ARCHIVE_TASKS_BATCH',
      ({ ref }) => ({ ids: `${ref('Починить колонку')}, ${ref('Нарисовать афишу')}`, all: false }),
    ]),
    rows: { 'Починить колонку': null, 'Нарисовать афишу': null },
  },
  {
    said: 'в детскую ёлку еще пункт купить хлопушки',
    answers: [
      edited('Ёлка для детей', { checklist: ['Купить подарки', 'Нарядить зал', 'Купить хлопушки'] }),
      edited('Ёлка для детей', {
        checklist: [{ text: 'Купить подарки' }, { text: 'Нарядить зал' }, { text: 'Купить хлопушки' }],
      }),
    ],
    rows: { 'Ёлка для детей': { steps: ['Купить подарки', 'Нарядить зал', 'Купить хлопушки'] } },
  },
  {
    said: ['зое надо рубахи погладить', 'срок завтра'],
    answers: [
      create('Погладить рубахи', { assignee_name: 'Зоя Паршина' }),
      create('Погладить рубахи', { assignee_name: 'Зоя Паршина', due_date: dayIn(1) }),
      edited('Погладить рубахи', { due_date: dayIn(1) }),
    ],
    rows: { '+task Погладить рубахи': { people: 'Зоя Паршина', due: due(1) } },
  },
  {
    said: 'к колонке запиши что сгорел динамик',
    answers: call(['ADD_TASK_COMMENT', ({ ref }) => ({ task_id: ref('Починить колонку'), comment: 'Сгорел динамик' })]),
    rows: { '+comment Починить колонку': { text: 'Сгорел динамик' } },
  },
  {
    said: 'переведи из кассы на внебюджетный 5 тыс',
    answers: [
      call(['TRANSFER_MONEY', { from_asset_id: 'Касса', to_asset_id: 'Внебюджетный счёт', quantity_change: '5 тыс' }]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Внебюджетный счёт'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Внебюджетный счёт': { amount: 5000 },
      Касса: { quantity: 4400 },
      'Внебюджетный счёт': { quantity: 66_000 },
    },
  },
  {
    said: 'виктор унес гирлянду которая 10 м',
    answers: [
      moved('Гирлянда 10 м', 'issued', 10, { target_location: 'Виктор' }),
      moved('Гирлянда 10 м', 'issued', 1, { target_location: 'Виктор Лунёв' }),
    ],
    rows: { '+issued Гирлянда 10 м': { amount: 1, to: 'Виктор Лунёв' }, 'Гирлянда 10 м': { quantity: 4 } },
  },
];

/**
 * Both case lists rely on the same opening figures, so changing a number in the space means
 * recalculating them in both. Касса at 9400, for example, stands behind 14,800 after the concert,
 * 11,700 after ticket sales, 8860 after the batteries and 4400 after the transfer, as well as the
 * 70,400 total with the 61,000 account. That total leaves out the 15,000 debt, which drops to
 * 10,000 only when a payment also takes 5000 from an account. The pattern for the total allows one
 * optional whitespace character between the digit groups, so 70400 and 70 400 both match.
 */
export const VILLAGE_CLUB: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
