/*
 * Describes a bookbinding workshop and two sets of dialogues played against it: ordinary requests
 * with fitting answers, and slips where the model answers badly at least once or in an odd form.
 * Helpers build the tool calls, some at once and some as functions that look up a reference when
 * the call is played. The result is then compared with the rows or reply text each case expects.
 * Expected quantities are sums over the opening space, so editing a stock figure or a balance
 * means recalculating the cases that use it.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, heard, item, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Names overlap on purpose of the cases: two leathers differ only by colour and two boards only by
 * thickness, so an answer has to reach the right one. Past entries in `moves` are already
 * reflected in the balances: cash stands at 9,700 despite the earlier 640 for a taxi, and spending
 * 480 is expected to leave 9,220. Cash and the account together make 83,700, the total a later
 * case asks for, with the 18,000 debt left out. The album has a negative `dueIn`, which makes it
 * the overdue task, and the press task has no assignee or due date until a case sets them.
 */
const SPACE: Space = {
  staff: ['Вера Костина', 'Игнат Рябов'],
  shelves: ['Мастерская', 'Шкаф', 'Готовые заказы'],
  goods: [
    ['Кожа телячья коричневая', 6, 'м²', 'Шкаф'],
    ['Кожа телячья чёрная', 3, 'м²', 'Шкаф'],
    ['Бумвинил бордовый', 25, 'м', 'Шкаф'],
    ['Картон переплётный 2 мм', 90, 'лист', 'Мастерская', { min_quantity: 30 }],
    ['Картон переплётный 3 мм', 40, 'лист', 'Мастерская'],
    ['Клей ПВА', 8, 'кг', 'Мастерская'],
    ['Нитки льняные', 11, 'шт', 'Шкаф'],
    ['Каптал белый', 50, 'м', 'Шкаф'],
    ['Фольга золотая', 4, 'рулон', 'Шкаф'],
    ['Блокнот А5', 16, 'шт', 'Готовые заказы'],
    ['Пресс обжимной', 1, 'шт', 'Мастерская', { category: 'tool' }],
  ],
  accounts: { Наличные: 9_700, 'Счёт ИП': 74_000 },
  debts: { 'Долг кожевнику': 18_000 },
  moves: [
    ['Наличные', 'issued', 640, { note: 'Такси до архива' }],
    ['Клей ПВА', 'issued', 1, { source_location: 'Мастерская', note: 'на дипломы' }],
  ],
  tasks: [
    ['Переплести дипломы', 'Игнат Рябов', { dueIn: 4, steps: ['Прошить блоки', 'Вклеить форзацы'] }],
    [
      'Реставрация Библии',
      'Вера Костина',
      { priority: 'critical', dueIn: 12, description: 'Корешок сохранить родной' },
    ],
    ['Заказать фольгу', 'Анна Крылова', { dueIn: 1 }],
    ['Смазать пресс'],
    ['Альбом для Ольги', 'Вера Костина', { dueIn: -2 }],
  ],
  documents: {
    'Цены на переплёт': '<p>Твёрдый 900 руб.</p><p>Кожаный 4500 руб.</p>',
    'Договор с архивом': '<p>1. Срок 30 дней.</p>',
  },
};

/**
 * Each answer here already suits the request, so the rows check plain arithmetic: 8 kg of glue
 * less 0.5 gives 7.5, and 90 sheets plus 50 gives 140. Cases built with `talk` spread in both the
 * phrases and their answers, which is why they have no `said` of their own. In the last one the
 * correction must change the recorded issue rather than add another: 25 metres less 4 leaves 21,
 * while a second issue would leave 18. Its arguments are a function because the reference to that
 * issue exists only after the first turn has been played.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'клея полкило ушло на альбом',
    answers: moved('Клей ПВА', 'issued', 0.5, { note: 'на альбом' }),
    rows: { '+issued Клей ПВА': { amount: 0.5 }, 'Клей ПВА': { quantity: 7.5 } },
  },
  {
    said: 'Дипломы сдвинь на субботу',
    answers: edited('Переплести дипломы', { due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'Переплести дипломы': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'Картон двухмиллиметровый пришёл, 50 листов',
    answers: moved('Картон переплётный 2 мм', 'received', 50, { target_location: 'Мастерская' }),
    rows: { '+received Картон переплётный 2 мм': { amount: 50 }, 'Картон переплётный 2 мм': { quantity: 140 } },
  },
  {
    said: 'почем у нас кожаный переплет?',
    answers: conclude(/Кожаный 4500/, 'Кожаный переплёт стоит 4500 рублей.'),
    reads: /4500/,
  },
  {
    said: 'за альбом перевели 3200 на счёт',
    answers: paid('Счёт ИП', 'received', 3200, 'Оплата за альбом'),
    rows: { '+received Счёт ИП': { amount: 3200 }, 'Счёт ИП': { quantity: 77_200 } },
  },
  {
    said: 'Что сейчас у Игната?',
    answers: say(`Игнат переплетает дипломы, срок ${spokenDay(4)}.`),
    reads: /Игнат переплетает дипломы/,
  },
  {
    ...talk(
      ['надо новый пресс присмотреть', create('Присмотреть новый пресс')],
      [
        'это игнату, к среде',
        edited('Присмотреть новый пресс', {
          assignee_name: 'Игнат Рябов',
          due_date: dayIn(daysTo(WEDNESDAY)),
        }),
      ],
    ),
    rows: { '+task Присмотреть новый пресс': { people: 'Игнат Рябов', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    ...talk(
      ['Бумвинила 3 метра отрезали', moved('Бумвинил бордовый', 'issued', 3)],
      [
        'ой нет, 4',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Выдача Бумвинил бордовый'), quantity_change: 4 }),
        ]),
      ],
    ),
    rows: { '+issued Бумвинил бордовый': { amount: 4 }, 'Бумвинил бордовый': { quantity: 21 } },
  },
];

/**
 * Where `answers` is a list outside `talk`, the earlier entry misreads the request and the last
 * one carries what the rows describe; single answers must lead to the expected result by
 * themselves. Four notebooks at 700 need 2,800 on the account, not 700, giving 76,800. Counting 9
 * spools sets the stock to 9 although the answer says they were received. The `as never` cast lets
 * a word stand where a number is typed. In the long write-off the second turn repeats the foil,
 * yet only one roll may go, from 4 to 3, while the notebook left out earlier is still written off.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'дипломы пусть Вера делает, Игнат заболел',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Переплести дипломы', { assignee_names: 'Вера', mode: 'add' })]),
      call(['UPDATE_TASK_ASSIGNEES', task('Переплести дипломы', { assignee_names: 'Вера Костина', mode: 'replace' })]),
    ],
    rows: { 'Переплести дипломы': { people: 'Вера Костина', status: 'todo' } },
  },
  {
    said: 'Кожу чёрную привезли, 2 квадрата',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Кожа чёрная', quantity: 2, unit: 'м²', category: 'material' }]),
      moved('Кожа телячья чёрная', 'received', 2),
    ],
    rows: { '+received Кожа телячья чёрная': { amount: 2 }, 'Кожа телячья чёрная': { quantity: 5 } },
  },
  {
    said: 'нитки пересчитала, их 9 катушек',
    answers: moved('Нитки льняные', 'received', 9),
    rows: { 'Нитки льняные': { quantity: 9 } },
  },
  {
    said: 'Сделай письмо архиву что заказ готов',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо архиву', format: 'docx', content: '', extra_columns: [] }]),
      call([
        'GENERATE_DOCUMENT',
        { title: 'Письмо архиву', format: 'docx', content: '<p>Здравствуйте! Ваш заказ готов.</p>' },
      ]),
    ],
    rows: { '+document Письмо архиву': {} },
  },
  {
    said: 'К описанию Библии допиши что клей только рыбный',
    answers: [
      edited('Реставрация Библии', { description: 'Клей только рыбный' }),
      edited('Реставрация Библии', { description: 'Корешок сохранить родной. Клей только рыбный' }),
    ],
    rows: { 'Реставрация Библии': { text: 'Корешок сохранить родной\nКлей только рыбный' } },
  },
  {
    said: 'такси 480 р, наличными',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: 480, asset_name: 'Такси', asset_kind: 'cash', note: '' },
    ]),
    rows: { '+issued Наличные': { amount: 480 }, Наличные: { quantity: 9220 } },
  },
  {
    said: 'Пресс завтра Игнат смажет',
    answers: [
      create('Смазать пресс', {
        ...EMPTY_TASK,
        title: 'Смазать пресс',
        assignee_name: 'Игнат Рябов',
        due_date: dayIn(1),
      }),
      edited('Смазать пресс', { assignee_name: 'Игнат Рябов', due_date: dayIn(1) }),
    ],
    rows: { 'Смазать пресс': { people: 'Игнат Рябов', due: due(1) } },
  },
  {
    said: 'Отнесла 5000 наличных в банк на счёт',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Наличные', 'issued', 5000, 'На счёт')],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Счёт ИП', 'received', 5000, 'Из наличных')],
      ),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Наличные'), to_asset_id: ref('Счёт ИП'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Наличные': { amount: 5000 },
      '+received Счёт ИП': { amount: 5000 },
      Наличные: { quantity: 4700 },
      'Счёт ИП': { quantity: 79_000 },
    },
  },
  {
    said: 'кожевнику весь долг отдали со счета',
    answers: call([
      'PAY_DEBT',
      { quantity_change: '18000', debt_asset_id: 'Долг кожевнику', cash_asset_id: 'Счёт ИП', note: '' },
    ]),
    rows: {
      '+consumed Счёт ИП': { amount: 18_000 },
      '+consumed Долг кожевнику': { amount: 18_000 },
      'Счёт ИП': { quantity: 56_000 },
      'Долг кожевнику': { quantity: 0 },
    },
  },
  {
    said: 'Фольгу заказала',
    answers: [moved('Фольга золотая', 'received', 1), edited('Заказать фольгу', { status: 'done' })],
    rows: { 'Заказать фольгу': { status: 'done' } },
  },
  {
    said: '4 блокнота продали по 700, деньги на счёт упали',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Блокнот А5', 'issued', 4)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Счёт ИП', 'received', 700, 'Продажа блокнотов')],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Блокнот А5', 'issued', 4)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Счёт ИП', 'received', 2800, 'Продажа блокнотов')],
      ),
    ],
    rows: {
      '+issued Блокнот А5': { amount: 4 },
      'Блокнот А5': { quantity: 12 },
      '+received Счёт ИП': { amount: 2800 },
      'Счёт ИП': { quantity: 76_800 },
    },
  },
  {
    said: 'альбом для ольги готов',
    answers: written(
      ({ ref }) =>
        `PROPOSE_STATUS_CHANGE(entity_type="task", entity_id="${ref('Альбом для Ольги')}", proposed_status="completed")`,
    ),
    rows: { 'Альбом для Ольги': { status: 'done' } },
  },
  { said: 'чё у нас просрочено?', answers: say('Просрочен альбом для Ольги.'), reads: /Просрочен альбом для Ольги/ },
  {
    said: 'В договор с архивом вторым пунктом: половина оплаты вперёд',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Договор с архивом', { content: '<p>2. Половина оплаты вперёд.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Договор с архивом', { content: '<p>1. Срок 30 дней.</p><p>2. Половина оплаты вперёд.</p>' }),
      ]),
    ],
    rows: { 'Договор с архивом': { text: '<p>1. Срок 30 дней.</p><p>2. Половина оплаты вперёд.</p>' } },
  },
  {
    said: 'Альбом перенеси на завтра',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ ...EMPTY_TASK, id: `${ref('Альбом для Ольги')} Альбом для Ольги`, due_date: 'завтра' }),
    ]),
    rows: { 'Альбом для Ольги': { due: due(1) } },
  },
  {
    said: 'каптала 20 метров переложила из шкафа в мастерскую',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Каптал белый', { section_name: 'Мастерская', quantity: 20 })]),
      moved('Каптал белый', 'transferred', 20, { source_location: 'Шкаф', target_location: 'Мастерская' }),
    ],
    rows: { '+transferred Каптал белый': { amount: 20, to: 'Мастерская' } },
  },
  {
    said: 'бумвинил весь отсырел, спиши',
    answers: [
      moved('Бумвинил бордовый', 'written_off', 'весь' as never, { note: 'отсырел' }),
      moved('Бумвинил бордовый', 'written_off', 25, { note: 'отсырел' }),
    ],
    rows: { '+written_off Бумвинил бордовый': { amount: 25 }, 'Бумвинил бордовый': { quantity: 0 } },
  },
  {
    said: 'поставь задачу раз в месяц точить ножи',
    answers: create('Точить ножи', { repeat_rule: 'monthly' }),
    reads: /С какого дня/,
  },
  {
    said: 'Сколько всего денег у нас?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money', search: 'деньги', status: '' }]),
      heard(/83\s?700/, 'Всего 83 700 рублей.', say('Денег нет.')),
    ],
    reads: /83\s?700/,
    readsNot: /Денег нет/,
  },
  {
    ...talk(
      [
        'спиши клея кило, ниток 2, каптала 5 метров, рулон фольги и один блокнот',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Клей ПВА', 'written_off', 1)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Нитки льняные', 'written_off', 2)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Каптал белый', 'written_off', 5)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Фольга золотая', 'written_off', 1)],
        ),
      ],
      [
        'дальше',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Фольга золотая', 'written_off', 1)],
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Блокнот А5', 'written_off', 1)],
        ),
      ],
    ),
    rows: {
      '+written_off Клей ПВА': { amount: 1 },
      'Клей ПВА': { quantity: 7 },
      '+written_off Нитки льняные': { amount: 2 },
      'Нитки льняные': { quantity: 9 },
      '+written_off Каптал белый': { amount: 5 },
      'Каптал белый': { quantity: 45 },
      '+written_off Фольга золотая': { amount: 1 },
      'Фольга золотая': { quantity: 3 },
      '+written_off Блокнот А5': { amount: 1 },
      'Блокнот А5': { quantity: 15 },
    },
  },
];

/**
 * Both lists share one space object but assume its opening state for every case: spending 480
 * expects 9,220 in cash and banking 5,000 expects 4,700, each counted from 9,700. Playing cases
 * one after another on the same changed data would break these figures. Keep a case in `requests`
 * only when its answers are right from the start, since the slips rely on answers that miss.
 */
export const BOOKBINDER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
