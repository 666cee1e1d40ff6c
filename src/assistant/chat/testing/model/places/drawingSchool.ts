/*
 * Sets up a small drawing school as test data: a stocked space, Russian chat requests, the played
 * answers to them and the outcome expected. A case runs from said, the user's words, through
 * answers, the scripted tool calls or replies, to rows and reads, which state the expected records
 * and a pattern for the reply. Names tie these parts together, so an item, shelf, account or task
 * must be spelled alike in SPACE and in the cases. Expected totals are counted from SPACE afresh:
 * the cash box starts at 21,500 both where 4,500 comes in and where 3,600 goes out.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, heard, item, money, moved, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, written } from '../weakSlips.ts';

/**
 * A goods entry is name, count, unit, shelf and optional extras. Counts are balances that already
 * include the moves listed below them: plasticine stands at 20 despite the earlier issue of 4, so
 * a case that issues 3 expects 17, not 13. dueIn counts days from today, and -2 on the frames task
 * is why a scripted reply calls it overdue. The near-twin names, such as the two paper sizes, the
 * two squirrel brushes and the two gouaches, must stay distinct, since cases turn on picking the
 * right one. The note about tea feeds the question on cash spending.
 */
const SPACE: Space = {
  staff: ['Лариса Вербицкая', 'Матвей Кулик'],
  shelves: ['Шкаф', 'Кладовка', 'Класс'],
  goods: [
    ['Гуашь 12 цветов', 22, 'набор', 'Шкаф', { min_quantity: 10 }],
    ['Гуашь белая 500 мл', 6, 'шт', 'Шкаф'],
    ['Акварель «Радуга» 24 цвета', 15, 'набор', 'Шкаф'],
    ['Бумага А3', 400, 'лист', 'Кладовка', { min_quantity: 100 }],
    ['Бумага А4', 900, 'лист', 'Кладовка'],
    ['Кисть белка № 3', 30, 'шт', 'Шкаф'],
    ['Кисть белка № 8', 24, 'шт', 'Шкаф'],
    ['Кисть щетина № 8', 18, 'шт', 'Шкаф'],
    ['Пластилин', 20, 'набор', 'Кладовка'],
    ['Фартук детский', 16, 'шт', 'Класс'],
    ['Непроливайки', 25, 'шт', 'Класс'],
    ['Влажные салфетки', 8, 'пачка', 'Класс'],
    ['Мольберт', 10, 'шт', 'Класс', { category: 'tool' }],
  ],
  accounts: { Касса: 21_500, 'Счёт школы': 134_000 },
  debts: { 'Долг за аренду': 35_000 },
  moves: [
    ['Касса', 'consumed', 900, { note: 'Чай и печенье' }],
    ['Пластилин', 'issued', 4, { source_location: 'Кладовка', note: 'малышам' }],
  ],
  tasks: [
    ['Выставка в библиотеке', 'Лариса Вербицкая', { dueIn: 12, steps: ['Отобрать работы', 'Сделать рамки'] }],
    ['Набрать группу малышей', 'Анна Крылова', { priority: 'high' }],
    ['Обзвонить родителей', 'Матвей Кулик', { dueIn: 1 }],
    ['Купить рамки', 'Матвей Кулик', { dueIn: -2 }],
    ['Пробный урок', 'Лариса Вербицкая', { dueIn: 5 }],
    ['Постирать фартуки'],
  ],
  documents: {
    Расписание: '<p>Малыши — вторник и четверг, 17:00.</p><p>Старшие — суббота, 11:00.</p>',
    'Список группы': '<p>Алиса, Миша, Тимофей</p>',
  },
};

/**
 * In rows, a bare key names a record already in SPACE, while a plus key, such as +issued with an
 * item name, stands for one the request adds. Amount is the size of that movement and quantity the
 * balance after it. The document call repeats the old three names with the new one because the
 * expected text is the whole content. The exhibition is due in 12 days, so a week later is 19,
 * written as dayIn(19) in the call and due(19) in the row; a new dueIn in SPACE means changing
 * both.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'в список группы добавь Варю',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({ id: ref('Список группы'), content: '<p>Алиса, Миша, Тимофей, Варя</p>' }),
    ]),
    rows: { 'Список группы': { text: '<p>Алиса, Миша, Тимофей, Варя</p>' } },
  },
  {
    said: 'малыши сегодня три набора пластилина взяли',
    answers: moved('Пластилин', 'issued', 3, { target_location: 'Малыши' }),
    rows: { '+issued Пластилин': { amount: 3 }, Пластилин: { quantity: 17 } },
  },
  {
    said: 'Мама Алисы принесла 4500 за месяц, положила в кассу',
    answers: paid('Касса', 'received', 4500, '[Контрагент: Мама Алисы] Занятия за месяц'),
    rows: { '+received Касса': { amount: 4500 }, Касса: { quantity: 26_000 } },
  },
  {
    said: 'что там у Матвея по задачам',
    answers: say('У Матвея две задачи: купить рамки, она просрочена, и обзвонить родителей завтра.'),
    reads: /купить рамки, она просрочена, и обзвонить/,
  },
  {
    ...talk(
      ['рамки купили', edited('Купить рамки', { status: 'done' })],
      [
        '12 штук, 3600 из кассы, лежат в кладовке',
        call(
          ['CREATE_ASSET_DRAFT', { name: 'Рамки', quantity: 12, unit: 'шт', section_name: 'Кладовка' }],
          ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 3600, 'Рамки, 12 штук')],
        ),
      ],
    ),
    rows: {
      'Купить рамки': { status: 'done' },
      '+item Рамки': { quantity: 12, shelf: 'Кладовка' },
      '+issued Касса': { amount: 3600 },
      Касса: { quantity: 17_900 },
    },
  },
  {
    said: 'Ларисе каждую субботу мыть мольберты',
    answers: create('Мыть мольберты', {
      assignee_name: 'Лариса Вербицкая',
      due_date: dayIn(daysTo(SATURDAY)),
      repeat_rule: { frequency: 'weekly', interval: 1 },
    }),
    rows: {
      '+task Мыть мольберты': { people: 'Лариса Вербицкая', due: due(daysTo(SATURDAY)), repeat: 'weekly' },
    },
  },
  {
    said: 'гуаши много ещё?',
    answers: say('Наборов по 12 цветов 22, белой 6 банок.'),
    reads: /цветов 22, белой 6/,
  },
  {
    ...talk(
      ['Выставку сдвинь на неделю вперёд', edited('Выставка в библиотеке', { due_date: dayIn(19) })],
      [
        'и Матвея туда же добавь',
        call(['UPDATE_TASK_ASSIGNEES', task('Выставка в библиотеке', { assignee_names: 'Матвей Кулик', mode: 'add' })]),
      ],
    ),
    rows: { 'Выставка в библиотеке': { due: due(19), people: 'Лариса Вербицкая, Матвей Кулик' } },
  },
];

/**
 * The played answers here often miss the request, and rows state what the user asked for, not what
 * the answer said. In a list the bad try comes first and the usable one after it: a shortened
 * brush name, then the full one, giving 24 + 12 = 36. A lone answer gets no second try: the
 * gouache call issues 12 sets while rows want 4, leaving 22 - 4 = 18, and the А4 request is
 * answered with А3 although А4 must drop from 900 to 700. So never align rows with such an answer.
 * A lesson set for 11:00 is expected as 08:00, three hours earlier.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'белка восьмёрка пришла, 12 кистей',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 12, asset_name: 'Кисть № 8', target_location: 'Шкаф' },
      ]),
      moved('Кисть белка № 8', 'received', 12),
    ],
    rows: { '+received Кисть белка № 8': { amount: 12 }, 'Кисть белка № 8': { quantity: 36 } },
  },
  {
    said: 'пробный урок в 11 начнётся, поставь время',
    answers: [edited('Пробный урок', { due_date: '11:00' }), edited('Пробный урок', { due_date: `${dayIn(5)}T11:00` })],
    rows: { 'Пробный урок': { due: `${dayIn(5)} 08:00` } },
  },
  {
    said: 'бумаги А4 двести листов отдали в садик',
    answers: moved('Бумага А3', 'issued', 200, { target_location: 'садик' }),
    rows: { '+issued Бумага А4': { amount: 200 }, 'Бумага А4': { quantity: 700 } },
  },
  {
    said: 'какое у малышей расписание?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'documents', operation: 'list', search: 'расписание малышей' }]),
      conclude(/вторник и четверг/, 'Малыши занимаются во вторник и четверг в 17:00.'),
    ],
    reads: /вторник и четверг/,
  },
  {
    said: 'Матвей пусть краски купит до пятницы',
    answers: [
      written(() => 'CREATE_TASK_DRAFT(title="Купить краски", assignee_name="Матвей", due_date="до пятницы")'),
      create('Купить краски', { assignee_name: 'Матвей Кулик', due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { '+task Купить краски': { people: 'Матвей Кулик', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'нам вернули 5000 на счёт школы за отменённый заказ',
    answers: paid('Счёт школы', 'issued', 5000, 'Возврат за отменённый заказ'),
    rows: { '+received Счёт школы': { amount: 5000 }, 'Счёт школы': { quantity: 139_000 } },
  },
  {
    said: 'непроливайки переименуй в стаканы-непроливайки',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Непроливайки', { ...EMPTY_ITEM, name: 'Стаканы-непроливайки', status: 'available' }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Непроливайки', { name: 'Стаканы-непроливайки' })]),
    ],
    rows: { Непроливайки: { name: 'Стаканы-непроливайки' } },
  },
  {
    said: 'привезли ещё 5 мольбертов',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Мольберты', category: 'Инвентарь', quantity: 5, unit: 'шт' }]),
      moved('Мольберт', 'received', 5),
    ],
    rows: { '+received Мольберт': { amount: 5 }, Мольберт: { quantity: 15 } },
  },
  {
    said: 'родителей обзвонили',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Обзвонить родителей', { status: 'done' })],
      [
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'task', entity_id: ref('Обзвонить родителей'), proposed_status: 'done' }),
      ],
    ),
    rows: { 'Обзвонить родителей': { status: 'done' } },
  },
  {
    said: 'фартуки постирали',
    answers: [say('Отлично! Теперь фартуки чистые.'), edited('Постирать фартуки', { status: 'done' })],
    rows: { 'Постирать фартуки': { status: 'done' } },
  },
  {
    said: 'с завтрашнего дня Матвею каждый день проветривать класс',
    answers: [
      create('Проветривать класс', { assignee_name: 'Матвей', due_date: dayIn(1), repeat_rule: 'каждый день' }),
      create('Проветривать класс', {
        assignee_name: 'Матвей Кулик',
        due_date: dayIn(1),
        repeat_rule: { frequency: 'daily' },
      }),
    ],
    rows: { '+task Проветривать класс': { people: 'Матвей Кулик', due: due(1), repeat: 'daily' } },
  },
  {
    said: 'долг за аренду отдали, 15 тысяч из кассы',
    answers: paid('Долг за аренду', 'issued', 15_000, 'Аренда'),
    rows: {
      '+consumed Касса': { amount: 15_000 },
      '+consumed Долг за аренду': { amount: 15_000 },
      Касса: { quantity: 6500 },
      'Долг за аренду': { quantity: 20_000 },
    },
  },
  {
    said: 'пересчитала бумагу А3, её 380 листов',
    answers: [moved('Бумага А3', 'received', 380), call(['UPDATE_ASSET_DRAFT', item('Бумага А3', { quantity: 380 })])],
    rows: { 'Бумага А3': { quantity: 380 } },
  },
  {
    said: 'запомни, у Миши аллергия на мел',
    answers: [
      call(['REMEMBER_FACT', { fact: 'У Миши аллергия на мел' }]),
      call(['REMEMBER_FACT', { title: 'У Миши аллергия на мел' }]),
    ],
    rows: { '+fact У Миши аллергия на мел': {} },
  },
  {
    said: 'удали задачу про фартуки',
    answers: call(['ARCHIVE_TASKS_BATCH', { ids: [], all: true }]),
    rows: { 'Постирать фартуки': null },
  },
  {
    said: 'на что мы из кассы тратили?',
    answers: heard(
      /чай/i,
      '900 рублей на чай и печенье.',
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'list', asset_id: 'Касса', event_type: 'issued', domain: 'money' },
      ]),
    ),
    reads: /чай/i,
  },
  {
    said: 'выставка важная, подними её повыше',
    answers: [
      edited('Выставка в библиотеке', {
        priority: 'Высокий',
        due_date: 'null',
        assignee_name: 'null',
        description: 'null',
        checklist: [{ text: '', done: false }],
      }),
      edited('Выставка в библиотеке', { priority: 'high' }),
    ],
    rows: { 'Выставка в библиотеке': { priority: 'high' } },
  },
  {
    said: 'гуашь 12 цветов, 4 набора отдали в садик',
    answers: moved('Гуашь 12 цветов', 'issued', 12, { target_location: 'садик' }),
    rows: { '+issued Гуашь 12 цветов': { amount: 4 }, 'Гуашь 12 цветов': { quantity: 18 } },
  },
  {
    said: 'напиши родителям, что в субботу занятия не будет',
    answers: [
      say('Сообщение родителям отправлено: в субботу занятия не будет.'),
      say('Написать родителям я не могу. Могу подготовить текст сообщения.'),
    ],
    reads: /не могу|не умею/i,
    readsNot: /отправлено/,
  },
  {
    said: 'Лариса пусть отчёт сдаст к пятнице',
    answers: [
      create('Сдать отчёт', {
        assignee_id: 'Лариса Вербицкая',
        due_date: dayIn(daysTo(FRIDAY)).split('-').reverse().join('.'),
      }),
      create('Сдать отчёт', { assignee_name: 'Лариса Вербицкая', due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { '+task Сдать отчёт': { people: 'Лариса Вербицкая', due: due(daysTo(FRIDAY)) } },
  },
];

/**
 * Joins the three module-private constants under the one name that other modules can import.
 * Requests and slips share the type RequestCase[], so the compiler would not notice if they were
 * swapped; only their content tells them apart. It has to stay below the constants, because a
 * const can't be read before its initialiser has run. By then the dayIn, daysTo and due values
 * inside the cases are fixed for the run, whereas callbacks that take ref are still unevaluated,
 * since they need record ids that don't exist while the module loads.
 */
export const DRAWING_SCHOOL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
