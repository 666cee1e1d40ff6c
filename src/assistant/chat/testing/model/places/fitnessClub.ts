/*
 * Describes a fitness club's workspace and the conversations tried on it, some with
 * straightforward answers and others with answers that need tolerance or a second attempt.
 * Prepared calls refer to goods, accounts, tasks and documents by their names in the space, and
 * the expected rows use the same names as keys. Dates are expressed relative to the current day
 * through dayIn, daysTo and due, so an answer and its expectation move together. The array
 * literals are evaluated once, on import, which fixes the dates written directly in them, while
 * dates inside a callback are computed when that callback runs.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Wraps a text as a one-property options object, ready to be spread beside other options. For the
 * cleaning contract the spread gives { dueIn: 6, description: 'Ставка 900 в час' }. The text is
 * passed on unchanged, and because the property comes after dueIn in the spread, it would override
 * a description placed before it.
 */
const described = (description: string) => ({ description });

/**
 * The listed moves are history that the quantities already reflect: three towels were written off
 * and 60 remain, so two more must leave 58. That same write-off is the 3 expected when the user
 * asks how many towels were discarded. The two protein flavours share a first word, which lets a
 * slip name the wrong one beside the right id. The cleaning contract has undefined in the assignee
 * position, since the options must stay third in the tuple. Only Позвонить должникам is overdue,
 * at -2; the laundry task at 0 is due today. Checklist order matters, because an expectation
 * repeats it with a step appended.
 */
const SPACE: Space = {
  staff: ['Денис Воронцов', 'Карина Асланян'],
  shelves: ['Ресепшн', 'Тренажёрный зал', 'Кладовая'],
  goods: [
    ['Полотенца', 60, 'шт', 'Ресепшн', { min_quantity: 20 }],
    ['Коврики для йоги', 25, 'шт', 'Тренажёрный зал', { category: 'tool' }],
    ['Гантели 5 кг', 12, 'шт', 'Тренажёрный зал', { category: 'tool' }],
    ['Протеин ванильный', 14, 'банка', 'Ресепшн'],
    ['Протеин шоколадный', 9, 'банка', 'Ресепшн'],
    ['Средство для уборки', 6, 'л', 'Кладовая'],
    ['Вода 0,5 л', 96, 'шт', 'Ресепшн'],
    ['Замки для шкафчиков', 30, 'шт', 'Кладовая'],
  ],
  accounts: { 'Касса клуба': 27_500, 'Банковский счёт': 310_000, 'Карта Анны': 8400 },
  debts: { 'Долг за аренду зала': 90_000, 'Кредит на тренажёры': 400_000 },
  moves: [
    ['Полотенца', 'written_off', 3, { note: 'порвались' }],
    ['Касса клуба', 'issued', 2600, { note: 'Ремонт душа' }],
  ],
  tasks: [
    ['Заменить трос на тренажёре', 'Денис Воронцов', { dueIn: 1, priority: 'high' }],
    ['Составить расписание на январь', 'Карина Асланян', { dueIn: 3, steps: ['Йога', 'Силовые'] }],
    ['Постирать полотенца', 'Денис Воронцов', { dueIn: 0 }],
    ['Продлить договор с уборщицей', undefined, { dueIn: 6, ...described('Ставка 900 в час') }],
    ['Позвонить должникам', 'Анна Крылова', { dueIn: -2 }],
  ],
  documents: {
    'Правила клуба': '<p>Вход в сменной обуви.</p>',
    Прайс: '<p>Месяц — 3500. Год — 28000.</p>',
  },
};

/**
 * Paying a debt lowers two balances, so it expects two consumed events of 45 000: the bank account
 * goes from 310 000 to 265 000 and the rent debt from 90 000 to 45 000. Adding a checklist step
 * sends the entire list, with Йога and Силовые before the new Пилатес; sending the new step alone
 * would not describe the expected three. The price edit likewise resends the unchanged yearly
 * price along with the new monthly one. The Friday deadline uses daysTo(FRIDAY) in both the answer
 * and the expected row, so the case does not depend on the weekday it runs on.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Продали две банки ванильного протеина',
    answers: moved('Протеин ванильный', 'issued', 2, { source_location: 'Ресепшн', note: 'продажа' }),
    rows: { '+issued Протеин ванильный': { amount: 2 }, 'Протеин ванильный': { quantity: 12 } },
  },
  {
    said: 'Абонементов сегодня на 14 тысяч, всё наличкой в кассу',
    answers: paid('Касса клуба', 'received', 14_000, 'Абонементы'),
    rows: { '+received Касса клуба': { amount: 14_000 }, 'Касса клуба': { quantity: 41_500 } },
  },
  {
    said: 'За аренду зала заплатили 45 тысяч с банковского',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 45_000,
        debt_asset_id: ref('Долг за аренду зала'),
        cash_asset_id: ref('Банковский счёт'),
      }),
    ]),
    rows: {
      '+consumed Банковский счёт': { amount: 45_000 },
      '+consumed Долг за аренду зала': { amount: 45_000 },
      'Банковский счёт': { quantity: 265_000 },
      'Долг за аренду зала': { quantity: 45_000 },
    },
  },
  {
    said: 'Кто у нас занимается расписанием?',
    answers: say('Расписание на январь составляет Карина Асланян.'),
    reads: /Карина Асланян/,
  },
  {
    said: 'Поставь Карине до пятницы найти тренера по пилатесу',
    answers: create('Найти тренера по пилатесу', {
      assignee_name: 'Карина Асланян',
      due_date: dayIn(daysTo(FRIDAY)),
    }),
    rows: { '+task Найти тренера по пилатесу': { people: 'Карина Асланян', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'В задачу с расписанием добавь пункт «Пилатес»',
    answers: edited('Составить расписание на январь', {
      checklist: [{ text: 'Йога' }, { text: 'Силовые' }, { text: 'Пилатес' }],
    }),
    rows: { 'Составить расписание на январь': { steps: ['Йога', 'Силовые', 'Пилатес'] } },
  },
  {
    said: 'В прайсе месяц теперь 3900',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({ id: ref('Прайс'), content: '<p>Месяц — 3900. Год — 28000.</p>' }),
    ]),
    rows: { Прайс: { text: '<p>Месяц — 3900. Год — 28000.</p>' } },
  },
  {
    said: 'Два полотенца порвались, спиши',
    answers: moved('Полотенца', 'written_off', 2, { note: 'порвались' }),
    rows: { '+written_off Полотенца': { amount: 2 }, Полотенца: { quantity: 58 } },
  },
];

/**
 * A quantity in an item update can be a new total, and the expected event is then the difference.
 * Mats set to 24 from 25 mean a write-off of 1; the batch totals 70 and 120 mean receipts of 70 -
 * 60 = 10 and 120 - 96 = 24. An amount of -1200 with type issued must be recorded as 1200, leaving
 * 8400 - 1200 = 7200. Fitness balls created with 5 and also received as 5 must end at 5, not 10.
 * The lookarounds around 3 stop it from matching inside 13 or 30. A 09:00 deadline is expected as
 * 06:00, three hours earlier.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Воды привезли 48 бутылок',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', asset_name: 'Вода', quantity_change: '48 бутылок', target_location: '' },
      ]),
      moved('Вода 0,5 л', 'received', 48),
    ],
    rows: { '+received Вода 0,5 л': { amount: 48 }, 'Вода 0,5 л': { quantity: 144 } },
  },
  {
    said: 'Полотенца пусть стирает Карина, а не Денис',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Постирать полотенца', { assignee_names: ['Карина Асланян'], mode: 'add' })]),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Постирать полотенца', { assignee_names: 'Карина Асланян', mode: 'replace' }),
      ]),
    ],
    rows: { 'Постирать полотенца': { people: 'Карина Асланян', status: 'todo' } },
  },
  {
    said: 'Один коврик порвался, выкинули',
    answers: call(['UPDATE_ASSET_DRAFT', item('Коврики для йоги', { quantity: 24, status: 'written_off' })]),
    rows: { '+written_off Коврики для йоги': { amount: 1 }, 'Коврики для йоги': { quantity: 24 } },
  },
  {
    said: 'Переведи мне на карту 5 тысяч с банковского',
    answers: [
      call([
        'TRANSFER_MONEY',
        { from_asset_id: 'Банковский счёт', to_asset_id: 'Карта Анны', quantity_change: '5000', unit: 'руб' },
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Банковский счёт'),
          to_asset_id: ref('Карта Анны'),
          quantity_change: 5000,
        }),
      ]),
    ],
    rows: {
      '+consumed Банковский счёт': { amount: 5000 },
      '+received Карта Анны': { amount: 5000 },
      'Банковский счёт': { quantity: 305_000 },
      'Карта Анны': { quantity: 13_400 },
    },
  },
  {
    said: 'Какие задачи просрочены?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', status: 'overdue' }]),
      heard(
        /должникам/,
        'Просрочена одна: «Позвонить должникам».',
        call([
          'QUERY_WORKSPACE',
          { entity: 'tasks', operation: 'list', date_field: 'due_date', to: dayIn(0), exclude_statuses: ['done'] },
        ]),
      ),
      heard(/должникам/, 'Просрочена одна: «Позвонить должникам».', say('Просроченных задач нет.')),
    ],
    reads: /Позвонить должникам/,
  },
  {
    said: 'Удали задачи про должников и про договор с уборщицей',
    answers: call([
      'ARCHIVE_TASKS_BATCH',
      ({ ref }) => ({ ids: `${ref('Позвонить должникам')}, ${ref('Продлить договор с уборщицей')}` }),
    ]),
    rows: { 'Позвонить должникам': null, 'Продлить договор с уборщицей': null },
  },
  {
    said: 'Замки для шкафчиков теперь лежат на ресепшн',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Замки для шкафчиков', {
          name: '',
          category: '',
          quantity: 0,
          unit: '',
          description: '',
          section_name: 'Ресепшн',
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Замки для шкафчиков', { section_name: 'Ресепшн' })]),
    ],
    rows: { 'Замки для шкафчиков': { shelf: 'Ресепшн' } },
  },
  {
    said: 'Сколько полотенец списали в этом месяце?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          event_type: 'write_off',
          event_types: [],
          asset_name: 'полотенце',
          from: `${dayIn(0).slice(0, 7)}-01`,
        },
      ]),
      heard(
        /(?<!\d)3(?!\d)/,
        'Списали 3 полотенца.',
        call([
          'QUERY_WORKSPACE',
          { entity: 'inventory_events', operation: 'sum', event_type: 'written_off', asset_name: 'Полотенца' },
        ]),
      ),
      heard(/(?<!\d)3(?!\d)/, 'Списали 3 полотенца.', say('Полотенца не списывали.')),
    ],
    reads: /(?<!\d)3(?!\d)/,
  },
  {
    said: 'Расписание на январь готово',
    answers: edited('Составить расписание на январь', { status: 'Готово', checklist: [] }),
    rows: { 'Составить расписание на январь': { status: 'done' } },
  },
  {
    said: 'Запомни: по средам клуб закрывается в девять',
    answers: [say('Хорошо, запомнила!'), call(['REMEMBER_FACT', { title: 'По средам клуб закрывается в девять' }])],
    rows: { '+fact По средам клуб закрывается в девять': {} },
  },
  {
    said: 'Должников перенеси на завтра',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ id: ref('Постирать полотенца'), title_match: 'Позвонить должникам', due_date: dayIn(1) }),
      ]),
      edited('Позвонить должникам', { due_date: dayIn(1) }),
    ],
    rows: { 'Позвонить должникам': { due: due(1) } },
  },
  {
    said: 'Привезли 10 полотенец и 24 бутылки воды',
    answers: call([
      'UPDATE_ASSETS_BATCH',
      ({ ref }) => ({
        items: [
          { id: ref('Полотенца'), quantity: 70 },
          { id: ref('Вода 0,5 л'), quantity: 120 },
        ],
      }),
    ]),
    rows: {
      '+received Полотенца': { amount: 10 },
      Полотенца: { quantity: 70 },
      '+received Вода 0,5 л': { amount: 24 },
      'Вода 0,5 л': { quantity: 120 },
    },
  },
  {
    said: 'В правила клуба добавь, что гостей надо записывать',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({ id: ref('Правила клуба'), content: '<p>Гостей надо записывать.</p>' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({
          id: ref('Правила клуба'),
          content: '<p>Вход в сменной обуви.</p><p>Гостей надо записывать.</p>',
        }),
      ]),
    ],
    rows: { 'Правила клуба': { text: '<p>Вход в сменной обуви.</p><p>Гостей надо записывать.</p>' } },
  },
  {
    said: 'Привезли 5 фитболов в тренажёрный зал',
    answers: [
      call(
        [
          'CREATE_ASSET_DRAFT',
          { name: 'Фитболы', quantity: 5, unit: 'шт', section_name: 'Тренажёрный зал', client_ref: 'fitball' },
        ],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 5, asset_ref: 'fitball' }],
      ),
      call(['CREATE_ASSET_DRAFT', { name: 'Фитболы', quantity: 5, unit: 'шт', section_name: 'Тренажёрный зал' }]),
    ],
    rows: { '+item Фитболы': { quantity: 5, shelf: 'Тренажёрный зал' }, '+received Фитболы': { amount: 5 } },
  },
  {
    said: 'Не забыть бы купить лампочки в зал',
    answers: written(
      () =>
        '<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Купить лампочки в зал", "due_date": null, "assignee_name": null, "checklist": null}}\n</tool_call>',
    ),
    rows: { '+task Купить лампочки в зал': {} },
  },
  {
    said: 'Денису завтра в 9 утра принять новые шкафчики',
    answers: [
      create('Принять новые шкафчики', { assignee_name: 'Денис', due_date: `${dayIn(1)}T09:00:00Z` }),
      create('Принять новые шкафчики', { assignee_name: 'Денис Воронцов', due_date: `${dayIn(1)}T09:00` }),
    ],
    rows: { '+task Принять новые шкафчики': { people: 'Денис Воронцов', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: 'Убери срок у договора с уборщицей',
    answers: [
      edited('Продлить договор с уборщицей', { due_date: null }),
      edited('Продлить договор с уборщицей', { clear: ['due_date'] }),
    ],
    rows: { 'Продлить договор с уборщицей': { due: null } },
  },
  {
    said: 'Потратила с карты 1200 на кофе для клиентов',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: -1200, asset_name: 'Карта', note: 'Кофе для клиентов' },
    ]),
    rows: { '+issued Карта Анны': { amount: 1200 }, 'Карта Анны': { quantity: 7200 } },
  },
  {
    said: ['Спиши 2 литра средства для уборки и поставь Денису купить новое', 'дальше'],
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Средство для уборки', 'written_off', 2)],
      ['CREATE_TASK_DRAFT', { title: 'Купить средство для уборки', assignee_name: 'Денис Воронцов' }],
    ),
    rows: {
      '+written_off Средство для уборки': { amount: 2 },
      'Средство для уборки': { quantity: 4 },
      '+task Купить средство для уборки': { people: 'Денис Воронцов' },
    },
  },
  {
    said: 'Шоколадного протеина взяли 3 банки',
    answers: [
      moved('Протеин шоколадный', 'issued', 3, { asset_name: 'Протеин ванильный', unit: 'шт', asset_kind: '' }),
      moved('Протеин шоколадный', 'issued', 3),
    ],
    rows: { '+issued Протеин шоколадный': { amount: 3 }, 'Протеин шоколадный': { quantity: 6 } },
  },
];

/**
 * Requests and slips start from the same figures, so one edit to the space can touch several
 * expectations. Towels at 60 lead to 58 in a request and 70 in a slip; water at 96 leads to 144
 * after 48 bottles and 120 after 24. Карта Анны at 8400 likewise gives 13 400 after a transfer in
 * and 7200 after a purchase. Документ texts need the same care: the edits repeat the existing
 * paragraph or yearly price word for word, so changing Правила клуба or Прайс means changing both
 * the prepared content and the expected text.
 */
export const FITNESS_CLUB: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
