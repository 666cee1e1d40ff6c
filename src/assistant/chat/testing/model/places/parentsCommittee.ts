/*
 * Models a parents' committee that keeps class money, supplies, debts and tasks, and scripts how a
 * played model handles what its treasurer says. Requests show direct handling, while slips show a
 * wrong or loosely formed answer that must still end in the stated rows or reply. Dates are
 * computed from today through dayIn, daysTo and spokenDay, so a phrase, its answer and its
 * expected deadline move together whatever day the cases run. Most of the state is in SPACE, and
 * one answer, paidForTwo, also depends on whether the previous attempt was refused.
 */
import { dayIn } from '../company.ts';
import { call, type Played, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Balances are current, with moves already taken off: paper stands at 7 after an earlier issue of
 * 2, and giving out 2 more must leave 5. The 2600 in the history is what the question about cups
 * and water has to find, and its note is the text being searched. Squared and lined notebooks
 * differ by one word, which a slip relies on. Debts count what is still owed, so a payment lowers
 * them just as it lowers the paying account. A task may stop after its title, leaving it without
 * owner or deadline, as the cupboard lock does until a case assigns it.
 */
const SPACE: Space = {
  staff: ['Оксана Дробышева', 'Игорь Латыпов', 'Жанна Корнеева'],
  shelves: ['Шкаф в классе', 'У Оксаны дома'],
  goods: [
    ['Тетради в клетку', 60, 'шт', 'Шкаф в классе'],
    ['Тетради в линейку', 45, 'шт', 'Шкаф в классе'],
    ['Бумага А4', 7, 'пачка', 'Шкаф в классе', { min_quantity: 3 }],
    ['Салфетки влажные', 12, 'пачка', 'Шкаф в классе'],
    ['Стаканы бумажные', 100, 'шт', 'Шкаф в классе'],
    ['Вода 5 л', 6, 'бутыль', 'Шкаф в классе'],
    ['Маркеры для доски', 10, 'шт', 'Шкаф в классе'],
    ['Подарки новогодние', 28, 'шт', 'У Оксаны дома'],
    ['Гирлянда', 3, 'шт', 'У Оксаны дома'],
    ['Костюм Деда Мороза', 1, 'шт', 'У Оксаны дома', { category: 'tool' }],
  ],
  accounts: { 'Фонд класса': 34_500, 'Деньги на экскурсию': 21_000, Наличные: 4700 },
  debts: { 'Долг за автобус': 12_000, 'Долг Жанне за шторы': 5400 },
  moves: [
    ['Фонд класса', 'issued', 2600, { note: 'вода и стаканчики' }],
    ['Бумага А4', 'issued', 2, { source_location: 'Шкаф в классе', target_location: 'Учительская' }],
  ],
  tasks: [
    ['Экскурсия в планетарий', 'Игорь Латыпов', { dueIn: 12, steps: ['Заказать автобус', 'Собрать согласия'] }],
    ['Собрать деньги на охрану', 'Жанна Корнеева', { dueIn: 9, description: 'По 350 ₽ с ребёнка' }],
    ['Подарок учительнице', 'Оксана Дробышева', { dueIn: 10, priority: 'high' }],
    ['Повесить шторы', 'Игорь Латыпов'],
    ['Родительское собрание', 'Анна Крылова', { dueIn: 8, estimated_hours: 2 }],
    ['Поменять замок в шкафу'],
  ],
  documents: {
    'Список класса': '<p>Абрамов Лёва, Белкина Соня, Гусев Тимофей.</p>',
    'Отчёт за первую четверть': '<p>Собрали 56 000 ₽, потратили 48 300 ₽.</p>',
  },
};

/**
 * Debt payments lower both sides by the same amount: 3000 leaves 34 500 - 3000 = 31 500 in the
 * fund and 5400 - 3000 = 2400 still owed. In the talks, the second phrase points back at the
 * first: "from there" means the fund just asked about, and "add there" means the task created a
 * turn earlier, so its expected row combines the owner and deadline from the first turn with the
 * text from the second. A reminder for "me" is assigned to the treasurer by full name. The balance
 * pattern uses \s between 34 and 500, so a non-breaking space also matches.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Белкины сдали 350 на охрану, наличкой',
    answers: paid('Наличные', 'received', 350, 'Белкины, охрана'),
    rows: { '+received Наличные': { amount: 350 }, Наличные: { quantity: 5050 } },
  },
  {
    said: 'вернула Жанне 3000 за шторы из фонда',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 3000,
        debt_asset_id: ref('Долг Жанне за шторы'),
        cash_asset_id: ref('Фонд класса'),
      }),
    ]),
    rows: {
      '+consumed Фонд класса': { amount: 3000 },
      '+consumed Долг Жанне за шторы': { amount: 3000 },
      'Фонд класса': { quantity: 31_500 },
      'Долг Жанне за шторы': { quantity: 2400 },
    },
  },
  {
    said: 'у нас новенькая, Дёмина Маша, добавь в список класса',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Список класса', { content: '<p>Абрамов Лёва, Белкина Соня, Гусев Тимофей, Дёмина Маша.</p>' }),
    ]),
    rows: { 'Список класса': { text: '<p>Абрамов Лёва, Белкина Соня, Гусев Тимофей, Дёмина Маша.</p>' } },
  },
  {
    said: 'напоминай мне каждый четверг сдавать деньги на питание',
    answers: create('Сдать деньги на питание', {
      assignee_name: 'Анна Крылова',
      due_date: dayIn(daysTo(THURSDAY)),
      repeat_rule: { frequency: 'weekly', interval: 1 },
    }),
    rows: {
      '+task Сдать деньги на питание': { people: 'Анна Крылова', due: due(daysTo(THURSDAY)), repeat: 'weekly' },
    },
  },
  {
    ...talk(
      ['в фонде сколько осталось?', say('34 500 ₽.')],
      [
        'перекинь оттуда 10 тысяч на экскурсию',
        call([
          'TRANSFER_MONEY',
          ({ ref }) => ({
            from_asset_id: ref('Фонд класса'),
            to_asset_id: ref('Деньги на экскурсию'),
            quantity_change: 10_000,
          }),
        ]),
      ],
    ),
    rows: {
      '+consumed Фонд класса': { amount: 10_000 },
      '+received Деньги на экскурсию': { amount: 10_000 },
      'Фонд класса': { quantity: 24_500 },
      'Деньги на экскурсию': { quantity: 31_000 },
    },
    reads: /34\s500/,
  },
  {
    said: 'завуч забрала 2 пачки бумаги',
    answers: moved('Бумага А4', 'issued', 2, { source_location: 'Шкаф в классе', target_location: 'Завуч' }),
    rows: { '+issued Бумага А4': { amount: 2 }, 'Бумага А4': { quantity: 5 } },
  },
  { said: 'а кто у нас шторы вешает?', answers: say('Игорь Латыпов.'), reads: /Игорь Латыпов/ },
  {
    ...talk(
      [
        'Оксане к среде купить торт на чаепитие',
        create('Купить торт на чаепитие', {
          assignee_name: 'Оксана Дробышева',
          due_date: dayIn(daysTo(WEDNESDAY)),
        }),
      ],
      [
        'допиши там что без орехов, у Гусева аллергия',
        edited('Купить торт на чаепитие', { description: 'Без орехов, у Гусева аллергия' }),
      ],
    ),
    rows: {
      '+task Купить торт на чаепитие': {
        people: 'Оксана Дробышева',
        due: due(daysTo(WEDNESDAY)),
        text: 'Без орехов, у Гусева аллергия',
      },
    },
  },
];

/**
 * Shortens the four calls in the garland purchase, where both attempts record movements. The value
 * is the tool's name as the played model sends it, so it has to stay identical to the name spelled
 * out in the other places.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * Plays the turn where 350 already recorded turns out to be 700. A talk takes one answer per
 * phrase, so the retry is chosen inside that answer: with no refusal it tries a fresh receipt of
 * 700, and once refused it changes the existing receipt instead. The expected cash is 4700 + 700 =
 * 5400; keeping both receipts would give 5750. The movement's id is looked up from now as the call
 * is played, since the receipt is made during the same talk. Both branches yield a Played, which
 * is then run with the same seen.
 */
const paidForTwo: Played = (seen) =>
  (seen.isRefused
    ? call(['UPDATE_INVENTORY_EVENT_DRAFT', (now) => ({ id: moveRef(now, 'Приход Наличные'), quantity_change: 700 })])
    : paid('Наличные', 'received', 700, 'Гусевы, за двоих'))(seen);

/**
 * Several cases check what is inferred from a thin answer. Setting New Year gifts to 3 must appear
 * as an issue of 28 - 3 = 25, and naming one helper for the planetarium must add them beside the
 * present owner, whereas the teacher's gift changes hands completely. The planetarium date arrives
 * with 2024 pasted over its year, yet due(16) is expected. Seven in the evening is first sent as
 * T07:00, then as T19:00, and is checked as 16:00. A checklist is sent whole, so adding a step
 * repeats the two old ones. Cases with empty rows are judged by their reply.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'на экскурсию сдали четверо по 800',
    answers: [
      paid('Деньги на экскурсию', 'received', 800, 'сдали четверо'),
      paid('Деньги на экскурсию', 'received', 3200, 'сдали четверо по 800'),
    ],
    rows: { '+received Деньги на экскурсию': { amount: 3200 }, 'Деньги на экскурсию': { quantity: 24_200 } },
  },
  {
    said: 'раздали детям 20 тетрадок в линейку',
    answers: [
      moved('Тетради в клетку', 'issued', 20, { target_location: 'дети' }),
      moved('Тетради в линейку', 'issued', 20, { target_location: 'дети' }),
    ],
    rows: { '+issued Тетради в линейку': { amount: 20 }, 'Тетради в линейку': { quantity: 25 } },
  },
  {
    said: 'Игорь шторы повесил',
    answers: edited('Повесить шторы', { ...EMPTY_TASK, title: 'Игорь шторы повесил', status: 'completed' }),
    rows: { 'Повесить шторы': { status: 'done' } },
  },
  {
    said: 'подарок учительнице скинь на Жанну, Оксана заболела',
    answers: [
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Подарок учительнице', { assignee_ids: [], assignee_names: 'Жанна', mode: 'add' }),
      ]),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Подарок учительнице', { assignee_names: 'Жанна Корнеева', mode: 'replace' }),
      ]),
    ],
    rows: { 'Подарок учительнице': { people: 'Жанна Корнеева', status: 'todo' } },
  },
  {
    said: 'потратила 1500 из фонда на цветы',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Фонд класса'),
          to_asset_id: ref('Наличные'),
          quantity_change: 1500,
          target_location: 'цветы',
        }),
      ]),
      paid('Фонд класса', 'issued', 1500, 'цветы'),
    ],
    rows: { '+issued Фонд класса': { amount: 1500 }, 'Фонд класса': { quantity: 33_000 } },
  },
  {
    said: 'отдали 5 тысяч долга за автобус из экскурсионных',
    answers: moved('Долг за автобус', 'issued', 5000, {
      source_location: 'Деньги на экскурсию',
      target_location: 'автобус',
      asset_kind: 'debt',
    }),
    rows: {
      '+consumed Деньги на экскурсию': { amount: 5000 },
      '+consumed Долг за автобус': { amount: 5000 },
      'Деньги на экскурсию': { quantity: 16_000 },
      'Долг за автобус': { quantity: 7000 },
    },
  },
  {
    said: 'в экскурсию добавь пункт собрать сухпайки',
    answers: [
      say('Добавила пункт «Собрать сухпайки» в задачу «Экскурсия в планетарий».'),
      edited('Экскурсия в планетарий', {
        checklist: [{ text: 'Заказать автобус' }, { text: 'Собрать согласия' }, { text: 'Собрать сухпайки' }],
      }),
    ],
    rows: { 'Экскурсия в планетарий': { steps: ['Заказать автобус', 'Собрать согласия', 'Собрать сухпайки'] } },
  },
  {
    said: 'собрание будет в среду в семь вечера',
    answers: [
      edited('Родительское собрание', { due_date: `${dayIn(daysTo(WEDNESDAY))}T07:00` }),
      edited('Родительское собрание', { due_date: `${dayIn(daysTo(WEDNESDAY))}T19:00` }),
    ],
    rows: { 'Родительское собрание': { due: `${dayIn(daysTo(WEDNESDAY))} 16:00` } },
  },
  {
    said: 'раздали 25 новогодних подарков',
    answers: call(['UPDATE_ASSET_DRAFT', item('Подарки новогодние', { quantity: 3, status: 'available' })]),
    rows: { '+issued Подарки новогодние': { amount: 25 }, 'Подарки новогодние': { quantity: 3 } },
  },
  {
    said: 'в отчёт за четверть допиши: осталось 7700',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Отчёт за первую четверть', { content: '<p>Осталось 7700 ₽.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Отчёт за первую четверть', {
          content: '<p>Собрали 56 000 ₽, потратили 48 300 ₽.</p><p>Осталось 7700 ₽.</p>',
        }),
      ]),
    ],
    rows: {
      'Отчёт за первую четверть': {
        text: '<p>Собрали 56 000 ₽, потратили 48 300 ₽.</p><p>Осталось 7700 ₽.</p>',
      },
    },
  },
  {
    said: 'сколько денег ушло на стаканчики с водой',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'money',
          event_type: 'consumed',
          event_types: [],
          search: 'стаканчики',
          from: '',
          to: '',
        },
      ]),
      heard(/2\s?600/, 'На воду и стаканчики ушло 2600 ₽.', say('Таких расходов нет.')),
    ],
    reads: /2\s?600/,
    readsNot: /расходов нет/,
  },
  {
    said: 'Игорю и Жанне на субботу: украсить класс',
    answers: create('Украсить класс', {
      assignee_name: ['Игорь', 'Жанна'],
      due_date: 'суббота',
      checklist: [],
      repeat_rule: {},
      depends_on: '',
    }),
    rows: { '+task Украсить класс': { people: 'Жанна Корнеева, Игорь Латыпов', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'поставь минимум по влажным салфеткам 5 пачек',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Салфетки влажные', { quantity: 5, unit: 'пачка' })]),
      say('Минимум можете сменить только вы сами, в карточке позиции.'),
    ],
    rows: {},
    reads: /сам|вручную|карточк/i,
  },
  {
    said: 'маркеры не списывай, они ещё пишут',
    answers: [moved('Маркеры для доски', 'written_off', 10, { note: 'ещё пишут' }), say('Хорошо, не списываю.')],
    rows: {},
    reads: /не списываю|ничего не/i,
  },
  {
    said: `планетарий переносят на ${spokenDay(16)}`,
    answers: edited('Экскурсия в планетарий', { due_date: `2024${dayIn(16).slice(4)}` }),
    rows: { 'Экскурсия в планетарий': { due: due(16) } },
  },
  {
    said: 'купили ещё одну гирлянду за 900 из фонда',
    answers: [
      call([MOVE, movement('Гирлянда', 'received', 900, { source_location: 'Фонд класса' })]),
      call(
        [MOVE, movement('Гирлянда', 'received', 1)],
        [MOVE, movement('Фонд класса', 'issued', 900, { note: 'гирлянда', asset_kind: 'cash' })],
      ),
    ],
    rows: {
      '+received Гирлянда': { amount: 1 },
      Гирлянда: { quantity: 4 },
      '+issued Фонд класса': { amount: 900 },
      'Фонд класса': { quantity: 33_600 },
    },
  },
  {
    said: 'второй б вернул нам 3 пачки влажных салфеток',
    answers: [
      moved('Салфетки влажные', 'issued', 3, { source_location: '2Б' }),
      moved('Салфетки влажные', 'received', 3, { source_location: '2Б' }),
    ],
    rows: { '+received Салфетки влажные': { amount: 3 }, 'Салфетки влажные': { quantity: 15 } },
  },
  {
    said: 'к планетарию добавь Жанну, Игорь один не справится',
    answers: edited('Экскурсия в планетарий', { assignee_name: 'Жанна Корнеева' }),
    rows: { 'Экскурсия в планетарий': { people: 'Жанна Корнеева, Игорь Латыпов' } },
  },
  {
    ...talk(
      ['Гусевы сдали 350 наличкой', paid('Наличные', 'received', 350, 'Гусевы')],
      ['ой там 700, за двоих сразу', paidForTwo],
    ),
    rows: { '+received Наличные': { amount: 700 }, Наличные: { quantity: 5400 } },
  },
  {
    said: 'замок в шкафу срочно, поставь Игоря',
    answers: [
      written(
        ({ ref }) =>
          `<tool_call>\n{"name": "UPDATE_TASK", "arguments": {"id": "${ref('Поменять замок в шкафу')}", "priority": "urgent", "assignee": "Игорь"}}\n</tool_call>`,
      ),
      edited('Поменять замок в шкафу', { priority: 'high', assignee_name: 'Игорь Латыпов' }),
    ],
    rows: { 'Поменять замок в шкафу': { priority: 'high', people: 'Игорь Латыпов' } },
  },
];

/**
 * Joins the committee's workspace with its two lists of cases. Class fund figures run through
 * both: the starting 34 500 gives 31 500 and 24 500 in the requests, and 33 000 and 33 600 in the
 * slips, besides being quoted in a reply. Those results don't build on one another, so cases can
 * be added, removed or reordered without recalculating their neighbours, provided SPACE itself
 * stays as it is.
 */
export const PARENTS_COMMITTEE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
