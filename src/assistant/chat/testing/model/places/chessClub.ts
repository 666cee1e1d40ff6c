/*
 * Gives the played-model tests a chess club to run in: a starting workspace plus two lists of
 * conversations about it. A story pairs what the user says with the answers the scripted model
 * plays and with the outcome expected, as workspace rows, a pattern for the reply, or both.
 * Answers come from shared builders; those that need an id take a callback with ref, since ids are
 * looked up by name only when the answer is played. Dates and the spoken day are worked out once,
 * when the module loads. Item names, opening quantities and expected rows depend on one another,
 * so they have to change together.
 */
import { dayIn } from '../company.ts';
import { call, type Seen, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Goods are tuples of name, quantity, unit, shelf and optional extras, and the shelf has to be
 * spelled as in shelves. Quantities and balances already include the listed moves: the bank starts
 * at 73 000 although 5600 was consumed, and a later 3000 transfer is expected to leave 70 000, not
 * 64 400. The 5600 move also feeds the question about prize spending, which searches for "призы",
 * so its note and amount matter. Stories look up goods, accounts, debts, tasks and documents by
 * bare name, so a name has to be unique across all of them. The dueIn values are days from today,
 * negative when overdue.
 */
const SPACE: Space = {
  staff: ['Леонид Фадеев', 'Полина Рощина'],
  shelves: ['Шкаф', 'Кладовка', 'Турнирный зал'],
  goods: [
    ['Шахматы деревянные', 16, 'компл', 'Шкаф'],
    ['Шахматы дорожные', 6, 'компл', 'Шкаф'],
    ['Доска виниловая', 20, 'шт', 'Шкаф'],
    ['Часы DGT', 10, 'шт', 'Шкаф'],
    ['Часы механические', 7, 'шт', 'Шкаф'],
    ['Бланки партий', 400, 'шт', 'Кладовка', { min_quantity: 100 }],
    ['Батарейки АА', 30, 'шт', 'Кладовка'],
    ['Вода 0,5 л', 48, 'бут', 'Кладовка'],
    ['Кубок малый', 5, 'шт', 'Кладовка'],
    ['Кубок большой', 2, 'шт', 'Кладовка'],
    ['Медали', 24, 'шт', 'Кладовка'],
    ['Стол складной', 12, 'шт', 'Турнирный зал', { category: 'tool' }],
    ['Доска демонстрационная', 2, 'шт', 'Турнирный зал', { category: 'tool' }],
  ],
  accounts: { 'Касса клуба': 9200, 'Счёт в банке': 73_000 },
  debts: { 'Долг за аренду зала': 24_000 },
  moves: [
    ['Счёт в банке', 'consumed', 5600, { note: 'Призы на осенний кубок' }],
    ['Медали', 'issued', 6, { source_location: 'Кладовка', note: 'детский турнир' }],
  ],
  tasks: [
    [
      'Турнир выходного дня',
      'Леонид Фадеев',
      { dueIn: 5, priority: 'high', steps: ['Жеребьёвка', 'Расставить столы'] },
    ],
    ['Заказать кубки', 'Полина Рощина', { dueIn: 8 }],
    ['Сдать списки в федерацию', 'Леонид Фадеев', { dueIn: -2 }],
    ['Позвонить родителям новичков', 'Анна Крылова', { dueIn: 1 }],
    ['Починить часы', undefined, { description: 'У двух не работает кнопка' }],
    ['Сеанс одновременной игры', 'Полина Рощина', { dueIn: 12 }],
  ],
  documents: {
    'Положение о турнире': '<p>Семь туров, контроль 15 минут.</p>',
    'Группа новичков': '<p>Миша, Даша, Артём.</p>',
  },
};

/**
 * Here the scripted answers are already right, one per user message: a string in said goes with a
 * single answer, and a two-message said with an array of two, played in order. In rows, a bare
 * name gives the final state of an existing record, while a plus sign with a kind marks a new one.
 * Amounts start from the opening stock: half of the 24 000 debt is 12 000, so the bank falls from
 * 73 000 to 61 000 and the debt to 12 000. The reminder is created for day 2 and then edited to
 * day 1, so only due(1) is expected.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Бланков осталось 80, поправь',
    answers: call(['UPDATE_ASSET_DRAFT', item('Бланки партий', { quantity: 80 })]),
    rows: { 'Бланки партий': { quantity: 80 } },
  },
  {
    said: 'Полина взяла домой двое часов dgt',
    answers: moved('Часы DGT', 'issued', 2, { source_location: 'Шкаф', target_location: 'Полина Рощина' }),
    rows: { '+issued Часы DGT': { amount: 2, to: 'Полина Рощина' }, 'Часы DGT': { quantity: 8 } },
  },
  {
    said: 'взносы собрали, 6400 наличкой',
    answers: paid('Касса клуба', 'received', 6400, 'Взносы'),
    rows: { '+received Касса клуба': { amount: 6400 }, 'Касса клуба': { quantity: 15_600 } },
  },
  {
    said: 'Допиши в положение о турнире что опоздание больше 15 минут это поражение',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Положение о турнире', {
        content: '<p>Семь туров, контроль 15 минут.</p><p>Опоздание больше 15 минут — поражение.</p>',
      }),
    ]),
    rows: {
      'Положение о турнире': {
        text: '<p>Семь туров, контроль 15 минут.</p><p>Опоздание больше 15 минут — поражение.</p>',
      },
    },
  },
  {
    said: 'когда у нас турнир',
    answers: say(`Турнир выходного дня ${spokenDay(5)}, его ведёт Леонид Фадеев.`),
    reads: new RegExp(`Турнир выходного дня ${spokenDay(5)}`),
  },
  {
    said: 'в турнир ещё пункт распечатать бланки',
    answers: edited('Турнир выходного дня', {
      checklist: [{ text: 'Жеребьёвка' }, { text: 'Расставить столы' }, { text: 'Распечатать бланки' }],
    }),
    rows: { 'Турнир выходного дня': { steps: ['Жеребьёвка', 'Расставить столы', 'Распечатать бланки'] } },
  },
  {
    said: ['Напомни мне послезавтра купить воду', 'а лучше завтра'],
    answers: [
      create('Купить воду', { assignee_name: 'Анна Крылова', due_date: dayIn(2) }),
      edited('Купить воду', { due_date: dayIn(1) }),
    ],
    rows: { '+task Купить воду': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: ['сколько мы должны за зал?', 'заплати половину со счёта'],
    answers: [
      say('За аренду зала клуб должен 24 000 ₽.'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 12_000,
          debt_asset_id: ref('Долг за аренду зала'),
          cash_asset_id: ref('Счёт в банке'),
        }),
      ]),
    ],
    rows: {
      '+consumed Счёт в банке': { amount: 12_000 },
      '+consumed Долг за аренду зала': { amount: 12_000 },
      'Счёт в банке': { quantity: 61_000 },
      'Долг за аренду зала': { quantity: 12_000 },
    },
    reads: /24\s000/,
  },
];

/**
 * These stories feed in flawed answers, and rows state what the user asked for, not what the first
 * answer would do. Where said is one message and answers is an array, a later entry is the next
 * attempt in the same turn. With a single answer the outcome has to differ from its literal
 * reading: issuing 12 bottles out of 48 would leave 36, yet 12 is expected because the user named
 * the remainder. Overrides must follow the EMPTY_TASK spread, since later keys win. A null row
 * means the task is gone, while null under due means only its date is cleared.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'списки в федерацию сдали',
    answers: [
      edited('Сдать списки в федерацию', { ...EMPTY_TASK, status: 'done' }),
      edited('Сдать списки в федерацию', { status: 'done' }),
    ],
    rows: { 'Сдать списки в федерацию': { status: 'done' } },
  },
  {
    said: 'Сеанс перенеси на завтра',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ id: ref('Сеанс одновременной игры')?.toUpperCase(), due_date: `${dayIn(1)} 00:00:00` }),
      ]),
      edited('Сеанс одновременной игры', { due_date: dayIn(1) }),
    ],
    rows: { 'Сеанс одновременной игры': { due: due(1) } },
  },
  {
    said: 'воды осталось 12 бутылок',
    answers: moved('Вода 0,5 л', 'issued', 12, { source_location: 'Кладовка' }),
    rows: { 'Вода 0,5 л': { quantity: 12 } },
  },
  {
    said: 'Леонид вернул 5 медалей',
    answers: [
      moved('Медали', 'returned', 5, { source_location: 'Леонид' }),
      moved('Медали', 'received', 5, { source_location: 'Леонид Фадеев', target_location: 'Кладовка' }),
    ],
    rows: { '+received Медали': { amount: 5 }, Медали: { quantity: 29 } },
  },
  {
    said: 'кубки пусть закажет леонид а не полина',
    answers: [
      edited('Заказать кубки', ({ ref }: Seen) => ({ assignee_name: ref('Леонид Фадеев') })),
      edited('Заказать кубки', { assignee_name: 'Леонид Фадеев' }),
    ],
    rows: { 'Заказать кубки': { people: 'Леонид Фадеев', status: 'todo' } },
  },
  {
    said: 'сколько у нас досок?',
    answers: say('У клуба 20 виниловых досок и 2 демонстрационные.'),
    reads: /20 виниловых досок/,
  },
  {
    said: 'купили 20 батареек, 1400 из кассы',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 20, asset_name: 'батарейки' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'issued', quantity_change: '1400 ₽', asset_name: 'касса' }],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Батарейки АА', 'received', 20)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса клуба', 'issued', 1400, 'Батарейки')],
      ),
    ],
    rows: {
      '+received Батарейки АА': { amount: 20 },
      'Батарейки АА': { quantity: 50 },
      '+issued Касса клуба': { amount: 1400 },
      'Касса клуба': { quantity: 7800 },
    },
  },
  {
    said: 'Спиши один комплект дорожных шахмат, ферзя потеряли',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Шахматы дорожные'), proposed_status: 'written_off' }),
      ]),
      moved('Шахматы дорожные', 'written_off', 1, { note: 'Потеряли ферзя' }),
    ],
    rows: { '+written_off Шахматы дорожные': { amount: 1 }, 'Шахматы дорожные': { quantity: 5 } },
  },
  {
    said: 'удали задачу починить часы',
    answers: call(['DELETE_TASK', task('Починить часы')]),
    rows: { 'Починить часы': null },
  },
  {
    said: 'леониду на субботу встретить судью',
    answers: [
      create('Встретить судью', {
        ...EMPTY_TASK,
        title: 'Встретить судью',
        assignee_name: 'Леонид',
        due_date: dayIn(daysTo(SATURDAY)),
        repeat_rule: { frequency: '', interval: 0, until: '' },
        asset_name: '',
        quantity: 0,
        event_type: '',
      }),
      create('Встретить судью', { assignee_name: 'Леонид Фадеев', due_date: dayIn(daysTo(SATURDAY)) }),
    ],
    rows: { '+task Встретить судью': { people: 'Леонид Фадеев', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'в группу новичков добавь Лизу',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Группа новичков', { content: 'Лиза' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Группа новичков', { content: '<p>Миша, Даша, Артём, Лиза.</p>' })]),
    ],
    rows: { 'Группа новичков': { text: '<p>Миша, Даша, Артём.</p><p>Лиза</p>' } },
  },
  {
    said: ['привезли 10 медалей', 'спасибо'],
    answers: moved('Медали', 'received', 10, { target_location: 'Кладовка' }),
    rows: { '+received Медали': { amount: 10 }, Медали: { quantity: 34 } },
  },
  {
    said: 'Сколько мы потратили на призы?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', search: 'призы' }]),
      heard(
        /5\s?600/,
        'На призы ушло 5600 ₽.',
        call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'призы' }]),
      ),
    ],
    reads: /5\s?600/,
  },
  {
    said: 'переведи 3000 со счёта в кассу',
    answers: [
      call([
        'TRANSFER_MONEY',
        { from_asset_id: 'Счёт в банке', to_asset_id: 'Касса', quantity_change: '3 000 руб', unit: 'руб' },
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Счёт в банке'), to_asset_id: ref('Касса клуба'), quantity_change: 3000 }),
      ]),
    ],
    rows: {
      '+consumed Счёт в банке': { amount: 3000 },
      '+received Касса клуба': { amount: 3000 },
      'Счёт в банке': { quantity: 70_000 },
      'Касса клуба': { quantity: 12_200 },
    },
  },
  {
    said: 'у заказа кубков срок убери',
    answers: edited('Заказать кубки', { due_date: null }),
    rows: { 'Заказать кубки': { due: null } },
  },
  {
    said: 'Запиши в задачу про часы, что кнопки пришли',
    answers: [
      edited('Починить часы', { description: 'Кнопки пришли' }),
      call(['ADD_TASK_COMMENT', task('Починить часы', { content: 'Кнопки пришли' })]),
    ],
    rows: { 'Починить часы': { text: 'У двух не работает кнопка\nКнопки пришли' } },
  },
  {
    said: 'чем сейчас занят леонид?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'tasks',
          operation: 'list',
          assignee_id: 'Леонид',
          status: '',
          exclude_statuses: [],
          from: '',
          to: '',
        },
      ]),
      say('Леонид готовит турнир выходного дня и списки в федерацию.'),
    ],
    reads: /турнир выходного дня/i,
  },
  {
    said: 'Заведи полку Архив',
    answers: call(['CREATE_ASSET_SECTION_DRAFT', { section_name: 'Архив', sort_order: 0 }]),
    rows: { '+shelf Архив': {} },
  },
  {
    said: 'участникам раздали 35 бланков',
    answers: [
      written(
        ({ ref }) =>
          `CREATE_INVENTORY_EVENT_DRAFT(event_type="issued", quantity_change=35, asset_id="${ref('Бланки партий')}", target_location="участники")`,
      ),
      moved('Бланки партий', 'issued', 35, { target_location: 'участники' }),
    ],
    rows: { '+issued Бланки партий': { amount: 35 }, 'Бланки партий': { quantity: 365 } },
  },
  {
    said: 'Запиши новый долг, типографии 3200 за грамоты',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Долг типографии', quantity: 3200, unit: 'руб', category: 'Долг', description: 'за грамоты' },
      ]),
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Долг типографии', quantity: 3200, unit: '₽', category: 'Обязательство', asset_kind: 'debt' },
      ]),
    ],
    rows: { '+account Долг типографии': { quantity: 3200 } },
  },
];

/**
 * The lists share the RequestCase type, so a story put in the wrong one still compiles; requests
 * is for answers that are right as played, slips for those that are not. Stories don't build on
 * each other: medals go from 24 to 29 in one and from 24 to 34 in another, so order within a list
 * carries no meaning. Changing an opening quantity means recalculating the stories that touch it.
 * With 30 medals at the start, those two results would become 35 and 40.
 */
export const CHESS_CLUB: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
