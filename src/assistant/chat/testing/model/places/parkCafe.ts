/*
 * Describes a park café as test data: an opening state of stock, money, debts, tasks and
 * documents, then the things its owner says, each paired with the scripted model answers and the
 * outcome expected. Control goes from the phrase to the scripted tool call or reply, and the
 * result is held against `rows` for stored records, `reads` for spoken text, or both. The expected
 * figures are worked out by hand from the opening state, so the two constants have to change
 * together. Each case counts from that opening state, not from the case before it: coffee goes
 * from 14 to 12 in one and from 14 to 24 in another.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, spokenDay, THURSDAY, TUESDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, item, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';

/**
 * Opening amounts already include the listed `moves`: milk stands at 36 with 8 issued, and a
 * delivery of 40 is expected to give 76, not 68. Treat `moves` as history when changing a number.
 * Names work as keys, because the cases look records up by exactly these strings, so a rename has
 * to reach `ref`, `task` and `rows` too. `dueIn` counts days from today, and a negative value
 * means overdue, which is what the question about late tasks relies on. The contract's 10 days
 * must match `spokenDay(10)` in the weekly answer, and a task without `dueIn` has no deadline to
 * report.
 */
const SPACE: Space = {
  staff: ['Дина Ахметова', 'Кирилл Носов'],
  shelves: ['Бар', 'Морозилка', 'Подсобка'],
  goods: [
    ['Кофе в зёрнах', 14, 'кг', 'Бар', { min_quantity: 5 }],
    ['Молоко', 36, 'л', 'Бар', { min_quantity: 20 }],
    ['Сироп карамельный', 7, 'шт', 'Бар'],
    ['Пломбир', 90, 'шт', 'Морозилка'],
    ['Лёд', 25, 'кг', 'Морозилка'],
    ['Рожки вафельные', 200, 'шт', 'Подсобка'],
    ['Стаканы 250 мл', 600, 'шт', 'Подсобка', { min_quantity: 200 }],
    ['Крышки для стаканов', 550, 'шт', 'Подсобка'],
    ['Вода 0,5', 120, 'шт', 'Подсобка'],
    ['Зонт уличный', 6, 'шт', 'Подсобка', { category: 'tool' }],
  ],
  accounts: { Касса: 18_400, 'Расчётный счёт': 96_000 },
  debts: { 'Долг парку за аренду': 35_000 },
  moves: [
    ['Касса', 'issued', 1800, { note: 'Лёд' }],
    ['Касса', 'issued', 650, { note: 'Салфетки' }],
    ['Молоко', 'issued', 8, { source_location: 'Бар', note: 'на коктейли' }],
  ],
  tasks: [
    ['Починить кофемашину', 'Кирилл Носов', { priority: 'high', dueIn: 1 }],
    ['Заказать стаканы', 'Дина Ахметова', { dueIn: 4 }],
    ['Покрасить лавочки', 'Пётр Соколов', { dueIn: daysTo(TUESDAY) }],
    ['Продлить договор с парком', 'Анна Крылова', { dueIn: 10 }],
    ['Проверить огнетушитель', undefined, { dueIn: -3 }],
    ['Летнее меню', 'Дина Ахметова', { steps: ['Выбрать лимонады', 'Посчитать цены'] }],
  ],
  documents: {
    'Рецепт лимонада': '<p>Лимон 3 шт, сахар 150 г, вода 2 л.</p>',
    'Правила смены': '<p>Открываемся в 9:00.</p><p>Кассу сдаём в 21:00.</p>',
  },
};

/**
 * In `rows`, a key with a plus sign expects a new record of that kind, a bare name expects an
 * existing record's final state, and null expects it gone. One key holds one record, so two cash
 * issues of 1200 and 800 list just the 800, while the balance covers both: 18,400 − 2,000 =
 * 16,400. Paying a debt expects two movements, one from the account and one from the debt.
 * Correcting spoiled milk from 3 to 5 gives 36 − 5 = 31, not 28, as only the second amount counts.
 * Document edits resend the old paragraphs, since the expected text is the whole body.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Кирилл взял 2 кило кофе на выездную точку',
    answers: moved('Кофе в зёрнах', 'issued', 2, { target_location: 'Выездная точка' }),
    rows: { '+issued Кофе в зёрнах': { amount: 2 }, 'Кофе в зёрнах': { quantity: 12 } },
  },
  {
    said: 'Привезли молоко 40 литров и 10 кило льда',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Молоко', 'received', 40)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Лёд', 'received', 10)],
    ),
    rows: {
      '+received Молоко': { amount: 40 },
      Молоко: { quantity: 76 },
      '+received Лёд': { amount: 10 },
      Лёд: { quantity: 35 },
    },
  },
  {
    said: 'наторговали 23 тысячи, из них 9 наличкой, остальное по терминалу на счёт',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 9000, '[Статья: Выручка] Наличные')],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Расчётный счёт', 'received', 14_000, '[Статья: Выручка] Терминал')],
    ),
    rows: {
      '+received Касса': { amount: 9000 },
      Касса: { quantity: 27_400 },
      '+received Расчётный счёт': { amount: 14_000 },
      'Расчётный счёт': { quantity: 110_000 },
    },
  },
  {
    said: 'Кофемашину починили, поменяли насос',
    answers: call(
      ['ADD_TASK_COMMENT', task('Починить кофемашину', { content: 'Поменяли насос' })],
      ['UPDATE_TASK_DRAFT', task('Починить кофемашину', { status: 'done' })],
    ),
    rows: { '+comment Починить кофемашину': { text: 'Поменяли насос' }, 'Починить кофемашину': { status: 'done' } },
  },
  {
    said: 'Добавь в правила смены: телефон в зале не достаём',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила смены', {
        content: '<p>Открываемся в 9:00.</p><p>Кассу сдаём в 21:00.</p><p>Телефон в зале не достаём.</p>',
      }),
    ]),
    rows: {
      'Правила смены': {
        text: '<p>Открываемся в 9:00.</p><p>Кассу сдаём в 21:00.</p><p>Телефон в зале не достаём.</p>',
      },
    },
  },
  { said: 'сколько стаканов осталось', answers: say('Осталось 600 стаканов по 250 мл.'), reads: /600/ },
  {
    said: 'Заплатили парку за аренду двадцать пять тысяч со счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 25_000,
        debt_asset_id: ref('Долг парку за аренду'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 25_000 },
      '+consumed Долг парку за аренду': { amount: 25_000 },
      'Расчётный счёт': { quantity: 71_000 },
      'Долг парку за аренду': { quantity: 10_000 },
    },
  },
  {
    said: 'что у меня на этой неделе',
    answers: say(
      `На этой неделе у вас ничего со сроком нет. Следующая задача — продлить договор с парком, до ${spokenDay(10)}.`,
    ),
    reads: /продлить договор с парком/,
  },
  {
    said: 'Кирилл уронил коробку, 30 рожков в труху',
    answers: moved('Рожки вафельные', 'written_off', 30, { note: 'Уронили коробку' }),
    rows: { '+written_off Рожки вафельные': { amount: 30 }, 'Рожки вафельные': { quantity: 170 } },
  },
  {
    said: 'Лавочки пусть вместо Пети красит Кирилл',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Покрасить лавочки', ({ ref }) => ({ assignee_ids: [ref('Кирилл Носов')], mode: 'replace' })),
    ]),
    rows: { 'Покрасить лавочки': { people: 'Кирилл Носов', status: 'todo' } },
  },
  {
    said: 'Стаканы заказывать не надо, удали эту задачу',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Заказать стаканы')] })]),
    rows: { 'Заказать стаканы': null },
  },
  {
    said: 'Дине на четверг обзвонить поставщиков мороженого',
    answers: create('Обзвонить поставщиков мороженого', {
      assignee_name: 'Дина Ахметова',
      due_date: dayIn(daysTo(THURSDAY)),
    }),
    rows: { '+task Обзвонить поставщиков мороженого': { people: 'Дина Ахметова', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'на выходных наплыв будет, до пятницы надо докупить пломбира штук 200',
    answers: create('Докупить пломбир, 200 шт', { due_date: dayIn(daysTo(FRIDAY)) }),
    rows: { '+task Докупить пломбир, 200 шт': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Напиши смску гостям, что завтра работаем до шести вечера',
    answers: say('Дорогие гости! Завтра наше кафе в парке работает до 18:00. Ждём вас!'),
    reads: /работает до 18:00/,
  },
  {
    said: 'Что у нас в правилах смены про кассу?',
    answers: conclude(/Кассу сдаём в 21:00/, 'Кассу сдаём в 21:00.'),
    reads: /сдаём в 21:00/,
  },
  {
    said: 'Взяли из кассы 1200 на салфетки и 800 на мыло',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 1200, 'Салфетки')],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 800, 'Мыло')],
    ),
    rows: { '+issued Касса': { amount: 800 }, Касса: { quantity: 16_400 } },
  },
  {
    said: 'Запомни, что Дина по средам учится',
    answers: call(['REMEMBER_FACT', { title: 'Дина по средам учится' }]),
    rows: { '+fact Дина по средам учится': {} },
  },
  {
    said: 'Дина заболела, отдай пока её задачи Кириллу',
    answers: call(
      [
        'UPDATE_TASK_ASSIGNEES',
        task('Заказать стаканы', ({ ref }) => ({ assignee_ids: [ref('Кирилл Носов')], mode: 'replace' })),
      ],
      [
        'UPDATE_TASK_ASSIGNEES',
        task('Летнее меню', ({ ref }) => ({ assignee_ids: [ref('Кирилл Носов')], mode: 'replace' })),
      ],
    ),
    rows: {
      'Заказать стаканы': { people: 'Кирилл Носов', status: 'todo' },
      'Летнее меню': { people: 'Кирилл Носов', status: 'todo' },
    },
  },
  {
    said: 'Пересчитала сироп, на самом деле его пять бутылок',
    answers: call(['UPDATE_ASSET_DRAFT', item('Сироп карамельный', { quantity: 5 })]),
    rows: { 'Сироп карамельный': { quantity: 5 } },
  },
  {
    said: 'Лавочки Петя докрасит только в среду',
    answers: edited('Покрасить лавочки', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    rows: { 'Покрасить лавочки': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Так, слушай: стаканы сегодня пришли, пятьсот штук, Дина приняла, ту задачу закрывай, а на четверг поставь ей проверить крышки',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Стаканы 250 мл', 'received', 500)],
      ['UPDATE_TASK_DRAFT', task('Заказать стаканы', { status: 'done' })],
      [
        'CREATE_TASK_DRAFT',
        { title: 'Проверить крышки', assignee_name: 'Дина Ахметова', due_date: dayIn(daysTo(THURSDAY)) },
      ],
    ),
    rows: {
      '+received Стаканы 250 мл': { amount: 500 },
      'Стаканы 250 мл': { quantity: 1100 },
      'Заказать стаканы': { status: 'done' },
      '+task Проверить крышки': { people: 'Дина Ахметова', due: due(daysTo(THURSDAY)) },
    },
  },
  {
    said: 'Уф, ну и денёк сегодня был',
    answers: say('Понимаю, вы молодец. Отдохните, завтра будет легче.'),
    reads: /Отдохните/,
  },
  {
    ...talk(
      [
        'Поставь Кириллу на завтра помыть витрину',
        create('Помыть витрину', { assignee_name: 'Кирилл Носов', due_date: dayIn(1) }),
      ],
      [
        'нет, не Кириллу, Пете',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Помыть витрину', ({ ref }) => ({ assignee_ids: [ref('Пётр Соколов')], mode: 'replace' })),
        ]),
      ],
    ),
    rows: { '+task Помыть витрину': { people: 'Пётр Соколов', due: due(1) } },
  },
  { ...talk(['Молока сколько?', say('Молока 36 л.')], ['а льда?', say('Льда 25 кг.')]), reads: /36 л[\s\S]*25 кг/ },
  {
    ...talk(
      ['Прокисло 3 литра молока', moved('Молоко', 'written_off', 3, { note: 'Прокисло' })],
      [
        'ой, не 3, а 5',
        // The first is still waiting for consent.
        moved('Молоко', 'written_off', 5, { note: 'Прокисло' }),
      ],
    ),
    rows: { '+written_off Молоко': { amount: 5 }, Молоко: { quantity: 31 } },
  },
  {
    ...talk(['Воду привезли', say('Сколько бутылок привезли?')], ['60', moved('Вода 0,5', 'received', 60)]),
    rows: { '+received Вода 0,5': { amount: 60 }, 'Вода 0,5': { quantity: 180 } },
  },
  {
    ...talk(
      ['Взяла из кассы 500 на такси', paid('Касса', 'issued', 500, 'Такси')],
      ['отмени', call(['DELETE_INVENTORY_EVENT_DRAFT', (seen) => ({ id: moveRef(seen, 'Выдача Касса: 500') })])],
    ),
    rows: {},
  },
  {
    ...talk(
      [
        'Дине к среде заказать салфетки',
        create('Заказать салфетки', { assignee_name: 'Дина Ахметова', due_date: dayIn(daysTo(WEDNESDAY)) }),
      ],
      [
        'и ещё ей же трубочки, к пятнице',
        create('Заказать трубочки', { assignee_name: 'Дина Ахметова', due_date: dayIn(daysTo(FRIDAY)) }),
      ],
    ),
    rows: {
      '+task Заказать салфетки': { people: 'Дина Ахметова', due: due(daysTo(WEDNESDAY)) },
      '+task Заказать трубочки': { people: 'Дина Ахметова', due: due(daysTo(FRIDAY)) },
    },
  },
  {
    ...talk(
      [
        'Напиши объявление: ищем бариста на лето',
        say(
          'Ищем бариста на лето в кафе в парке! Дружная команда, свежий воздух и вкусный кофе каждый день. Приходите знакомиться.',
        ),
      ],
      ['покороче и с телефоном 8 900 100-20-30', say('Ищем бариста на лето. Звоните: 8 900 100-20-30.')],
    ),
    reads: /Звоните: 8 900 100-20-30/,
  },
  {
    ...talk(
      ['Хватит денег на счёте закрыть аренду?', say('Да: на счёте 96 000 рублей, а долг парку 35 000.')],
      [
        'тогда плати всё',
        call([
          'PAY_DEBT',
          ({ ref }) => ({
            quantity_change: 35_000,
            debt_asset_id: ref('Долг парку за аренду'),
            cash_asset_id: ref('Расчётный счёт'),
          }),
        ]),
      ],
    ),
    rows: {
      '+consumed Расчётный счёт': { amount: 35_000 },
      '+consumed Долг парку за аренду': { amount: 35_000 },
      'Расчётный счёт': { quantity: 61_000 },
      'Долг парку за аренду': { quantity: 0 },
    },
  },
  {
    ...talk(
      ['Что у нас просрочено?', say('Просрочена одна задача: проверить огнетушитель.')],
      ['перенеси на завтра', edited('Проверить огнетушитель', { due_date: dayIn(1) })],
    ),
    rows: { 'Проверить огнетушитель': { due: due(1) } },
  },
  {
    ...talk(
      ['Привет, как дела?', say('Привет! Всё хорошо, готова помогать.')],
      [
        'а что можно в лимонад добавить, чтоб поинтереснее?',
        say('Попробуйте мяту, имбирь или базилик: они хорошо освежают.'),
      ],
    ),
    reads: /базилик/,
  },
  {
    ...talk(
      [
        'Пришла поставка: кофе 10 кг, вода 60 бутылок, сироп 5, пломбир 100 и лёд 20 кг',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кофе в зёрнах', 'received', 10)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Вода 0,5', 'received', 60)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Сироп карамельный', 'received', 5)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пломбир', 'received', 100)],
        ),
      ],
      ['дальше', moved('Лёд', 'received', 20)],
    ),
    rows: {
      '+received Кофе в зёрнах': { amount: 10 },
      'Кофе в зёрнах': { quantity: 24 },
      '+received Вода 0,5': { amount: 60 },
      'Вода 0,5': { quantity: 180 },
      '+received Сироп карамельный': { amount: 5 },
      'Сироп карамельный': { quantity: 12 },
      '+received Пломбир': { amount: 100 },
      Пломбир: { quantity: 190 },
      '+received Лёд': { amount: 20 },
      Лёд: { quantity: 45 },
    },
  },
  {
    ...talk(
      ['Огнетушитель проверили?', say('Пока нет: задача просрочена и никому не назначена.')],
      [
        'Поручи Кириллу, до завтра',
        edited('Проверить огнетушитель', { assignee_name: 'Кирилл Носов', due_date: dayIn(1) }),
      ],
      ['а что там у Дины?', say('Дина заказывает стаканы и готовит летнее меню.')],
    ),
    rows: { 'Проверить огнетушитель': { people: 'Кирилл Носов', due: due(1) } },
    reads: /летнее меню/,
  },
];

/**
 * `slips` is empty because every case here is scripted with usable answers, while the field itself
 * still belongs to the object. Dialogues made with `talk` are spread first and then given `rows`
 * or `reads`, so a key of the same name written after the spread would win. The object holds the
 * same `SPACE` and `REQUESTS` references, not copies: a consumer that changed the stock in place
 * would shift the base for later cases. When adding a case, work out its totals from the opening
 * state alone, and use the same day offset in `dayIn` for the call and `due` for the expectation.
 */
export const PARK_CAFE: Place = { space: SPACE, requests: REQUESTS, slips: [] };
