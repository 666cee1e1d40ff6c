/*
 * Describes a haberdashery shop as data for a played chat model: opening stock, money, debts and
 * tasks, followed by conversations held over them. A case pairs what the user says with scripted
 * answers and states the outcome as rows of stored data or as a pattern for the reply. The first
 * list scripts answers that fit the request; the second scripts replies that often stray in
 * wording, target or amount, yet names the outcome the user asked for. Expected figures are
 * literals derived from the opening stock, so the constants have to change together. Ids are
 * looked up by name through ref, and due dates are counted from the current day.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, MONDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Goods are listed as name, amount, unit, shelf and options. Opening amounts already stand after
 * the past moves: selling 3 m of linen from 22.5 is expected to leave 19.5, with the earlier 3 m
 * for samples not subtracted again. White paint sits on two shelves, so its name alone does not
 * pick one row. Black thread, 25 against a minimum of 30, is the one good below its minimum, and
 * the restocking request relies on that. The stocktaking task belongs to the person speaking, who
 * is not in staff; a second task for them would break the answer about what is on their plate.
 */
const SPACE: Space = {
  staff: ['Вера Чижова', 'Оксана Лисина'],
  shelves: ['Зал', 'Подсобка'],
  goods: [
    ['Молния 20 см чёрная', 60, 'шт', 'Зал'],
    ['Молния 20 см белая', 45, 'шт', 'Зал'],
    ['Молния 50 см чёрная', 18, 'шт', 'Зал'],
    ['Нитки «Ласточка» белые', 80, 'шт', 'Зал', { min_quantity: 30 }],
    ['Нитки «Ласточка» чёрные', 25, 'шт', 'Зал', { min_quantity: 30 }],
    ['Резинка 10 мм', 120, 'м', 'Зал'],
    ['Резинка 25 мм', 70, 'м', 'Зал'],
    ['Ситец в цветочек', 38, 'м', 'Зал'],
    ['Краска белая', 12, 'шт', 'Зал'],
    ['Краска белая', 30, 'шт', 'Подсобка'],
    ['Лён серый', 22.5, 'м', 'Зал'],
    ['Пуговицы деревянные', 300, 'шт', 'Подсобка'],
    ['Ножницы портновские', 9, 'шт', 'Зал', { category: 'tool' }],
  ],
  accounts: { Касса: 27_300, 'Расчётный счёт': 140_000 },
  debts: { 'Долг фабрике «Нить»': 36_000 },
  moves: [
    ['Касса', 'issued', 850, { note: 'Пакеты для покупок' }],
    ['Расчётный счёт', 'issued', 25_000, { note: 'Аренда зала' }],
    ['Лён серый', 'issued', 3, { source_location: 'Зал', note: 'на образцы' }],
  ],
  tasks: [
    ['Оформить витрину к весне', 'Оксана Лисина', { dueIn: 9, steps: ['Снять гирлянды', 'Развесить ткани'] }],
    ['Заказать молнии', 'Вера Чижова', { dueIn: 2 }],
    ['Заказать пряжу', 'Вера Чижова', { dueIn: 8 }],
    ['Провести инвентаризацию', 'Анна Крылова', { priority: 'high', dueIn: 4 }],
    ['Починить кассовый аппарат', 'Пётр Соколов', { dueIn: -2 }],
    ['Наклеить ценники на лён', undefined],
  ],
  documents: { 'Памятка продавцу': '<p>Ткань отрезаем с запасом 2 см.</p>' },
};

/**
 * A key starting with a plus expects a newly added record, and a bare name expects the state of an
 * existing one. Where a name occurs on two shelves the key ends with the shelf: moving 10 white
 * paints takes the back room from 30 to 20 and the hall from 12 to 22, and is expected as an issue
 * plus a receipt. Paying 10,000 of the debt lowers both sides, the account to 130,000 and the debt
 * to 26,000. When said is a list, later lines depend on earlier ones: "black twenties, 40" means
 * something only after the question about which zips arrived.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'продали 3 метра льна',
    answers: moved('Лён серый', 'issued', 3),
    rows: { '+issued Лён серый': { amount: 3 }, 'Лён серый': { quantity: 19.5 } },
  },
  {
    said: 'Вынесли из подсобки в зал 10 белых красок',
    answers: moved(
      'Краска белая',
      'transferred',
      10,
      { source_location: 'Подсобка', target_location: 'Зал' },
      'Подсобка',
    ),
    rows: {
      '+issued Краска белая': { amount: 10 },
      '+received Краска белая': { amount: 10 },
      'Краска белая Подсобка': { quantity: 20 },
      'Краска белая Зал': { quantity: 22 },
    },
  },
  {
    said: 'что на мне висит?',
    answers: say('На вас одна задача: провести инвентаризацию.'),
    reads: /одна задача: провести инвентаризацию/,
  },
  {
    said: 'Оксане до среды выложить новую пряжу',
    answers: create('Выложить новую пряжу', {
      assignee_name: 'Оксана Лисина',
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { '+task Выложить новую пряжу': { people: 'Оксана Лисина', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: ['Молнии пришли', 'чёрные двадцатки, 40 штук'],
    answers: [say('Какие молнии пришли и сколько?'), moved('Молния 20 см чёрная', 'received', 40)],
    rows: { '+received Молния 20 см чёрная': { amount: 40 }, 'Молния 20 см чёрная': { quantity: 100 } },
  },
  {
    said: ['Чего надо докупить?', 'поставь Вере заказать их к пятнице'],
    answers: [
      say('Заканчиваются чёрные нитки «Ласточка»: осталось 25 штук при минимуме 30.'),
      create('Заказать чёрные нитки «Ласточка»', {
        assignee_name: 'Вера Чижова',
        due_date: dayIn(daysTo(FRIDAY)),
      }),
    ],
    rows: { '+task Заказать чёрные нитки «Ласточка»': { people: 'Вера Чижова', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'фабрике отдали десятку со счета',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 10_000,
        debt_asset_id: ref('Долг фабрике «Нить»'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг фабрике «Нить»': { amount: 10_000 },
      'Расчётный счёт': { quantity: 130_000 },
      'Долг фабрике «Нить»': { quantity: 26_000 },
    },
  },
  {
    said: 'В памятку продавцу добавь: чек отдаём всегда',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Памятка продавцу', { content: '<p>Ткань отрезаем с запасом 2 см.</p><p>Чек отдаём всегда.</p>' }),
    ]),
    rows: { 'Памятка продавцу': { text: '<p>Ткань отрезаем с запасом 2 см.</p><p>Чек отдаём всегда.</p>' } },
  },
];

/**
 * Answers are tried in order, and a case with a single answer expects the outcome from that one
 * call, as when "4.5 м" sold of "лён" must become an issue of 4.5, leaving 18 of 22.5. Answers
 * need not match the user's lines in number: two lines meet three answers in the zips and scissors
 * case, where the repeated calls must not book twice, so zips end at 35 and not 25. The money
 * total is 27,300 + 140,000 = 167,300, leaving the debt out. Eleven o'clock is expected as 08:00,
 * a three-hour shift. Empty templates are spread first so that the named fields override them.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'витрину перенеси на понедельник',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({
          ...EMPTY_TASK,
          id: ref('Оформить витрину к весне'),
          title: 'Оформить витрину к весне',
          due_date: 'понедельник',
        }),
      ]),
      edited('Оформить витрину к весне', { due_date: dayIn(daysTo(MONDAY)) }),
    ],
    rows: { 'Оформить витрину к весне': { due: due(daysTo(MONDAY)) } },
  },
  {
    said: 'пришло 50 белых ниток',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Нитки «Ласточка» белые'), quantity: 50 })]),
      moved('Нитки «Ласточка» белые', 'received', 50),
    ],
    rows: { '+received Нитки «Ласточка» белые': { amount: 50 }, 'Нитки «Ласточка» белые': { quantity: 130 } },
  },
  {
    said: 'отрезали покупателю 4 с половиной метра льна',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'sold', quantity_change: '4.5 м', asset_id: 'лён', target_location: 'покупатель' },
    ]),
    rows: { '+issued Лён серый': { amount: 4.5 }, 'Лён серый': { quantity: 18 } },
  },
  {
    said: 'широкой резинки продали 12 метров',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: 12, asset_name: 'Резинка широкая' },
      ]),
      moved('Резинка 25 мм', 'issued', 12),
    ],
    rows: { '+issued Резинка 25 мм': { amount: 12 }, 'Резинка 25 мм': { quantity: 58 } },
  },
  {
    said: 'пять белых молний брак, спиши',
    answers: [
      written(
        () =>
          '<tool_call>{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "списание", "quantity_change": "5", "asset_name": "Молния белая", "note": "брак"}}</tool_call>',
      ),
      moved('Молния 20 см белая', 'written_off', 5, { note: 'брак' }),
    ],
    rows: { '+written_off Молния 20 см белая': { amount: 5 }, 'Молния 20 см белая': { quantity: 40 } },
  },
  {
    said: 'перевели 15 тысяч из кассы на расчетный',
    answers: paid('Касса', 'issued', 15_000, 'На расчётный счёт'),
    rows: {
      '+consumed Касса': { amount: 15_000 },
      '+received Расчётный счёт': { amount: 15_000 },
      Касса: { quantity: 12_300 },
      'Расчётный счёт': { quantity: 155_000 },
    },
  },
  {
    said: 'новый товар пришел, тесьма кружевная 50 метров, в зал',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Тесьма кружевная', quantity: 0, unit: 'м', section_name: 'Зал' }],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'received', quantity_change: 50, asset_name: 'Тесьма кружевная', target_location: 'Зал' },
        ],
      ),
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Тесьма кружевная', unit: 'м', section_name: 'Зал', client_ref: 'тесьма' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 50, asset_ref: 'тесьма' }],
      ),
    ],
    rows: {
      '+item Тесьма кружевная': { quantity: 50, shelf: 'Зал' },
      '+received Тесьма кружевная': { amount: 50 },
    },
  },
  {
    said: 'сколько ножниц осталось',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'count', search: 'ножницы' }]),
      heard(/(?<!\d)9(?!\d)/, 'Осталось 9 ножниц.', say('Осталась 1 штука.')),
    ],
    reads: /(?<!\d)9(?!\d)/,
    readsNot: /Осталась 1/,
  },
  {
    said: 'аппарат кассовый починили',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({
        entity_type: 'asset',
        entity_id: ref('Починить кассовый аппарат'),
        proposed_status: 'done',
      }),
    ]),
    rows: { 'Починить кассовый аппарат': { status: 'done' } },
  },
  {
    said: 'Вере завтра в 11 встретить поставщика',
    answers: [
      written(
        () =>
          'Создаю задачу.\n```\n{"name": "CREATE_TASK_DRAFT", "parameters": {"title": "Встретить поставщика", "assignee_name": "Вера", "due_date": "завтра 11:00"}}\n```',
      ),
      create('Встретить поставщика', { assignee_name: 'Вера Чижова', due_date: `${dayIn(1)}T11:00` }),
    ],
    rows: { '+task Встретить поставщика': { people: 'Вера Чижова', due: `${dayIn(1)} 08:00` } },
  },
  {
    said: 'инвентаризацию закрывай, расхождений нет',
    answers: [
      edited('Провести инвентаризацию', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Провести инвентаризацию', { content: 'Расхождений нет' })],
        ['UPDATE_TASK_DRAFT', task('Провести инвентаризацию', { status: 'done' })],
      ),
    ],
    rows: { 'Провести инвентаризацию': { status: 'done' }, '+comment Провести инвентаризацию': {} },
  },
  {
    said: 'купили пакеты, 900 р из кассы',
    answers: paid('Касса', 'received', 900, 'Пакеты'),
    rows: { '+issued Касса': { amount: 900 }, Касса: { quantity: 26_400 } },
  },
  {
    said: 'сколько у нас всего денег?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'assets', operation: 'sum', domain: 'money', search: 'деньги', event_types: [], from: '', to: '' },
      ]),
      heard(/167\s?300/, 'Всего 167 300 рублей.', say('Денег нет.')),
    ],
    reads: /167\s?300/,
    readsNot: /Денег нет/,
  },
  {
    said: ['продали 10 белых молний и двое ножниц', 'дальше'],
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Молния 20 см белая', 'issued', 10)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Ножницы портновские', 'issued', 2)],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Молния 20 см белая', 'issued', 10)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Ножницы портновские', 'issued', 2)],
      ),
      say('Всё уже записано.'),
    ],
    rows: {
      '+issued Молния 20 см белая': { amount: 10 },
      '+issued Ножницы портновские': { amount: 2 },
      'Молния 20 см белая': { quantity: 35 },
      'Ножницы портновские': { quantity: 7 },
    },
  },
  {
    said: 'поставь задачу заказать атласные ленты, критично',
    answers: call([
      'CREATE_TASK_DRAFT',
      {
        title: 'Заказать атласные ленты',
        priority: 'критический',
        estimated_hours: '0',
        checklist: '',
        depends_on: '',
        repeat_rule: {},
      },
    ]),
    rows: { '+task Заказать атласные ленты': { priority: 'critical' } },
  },
  {
    said: 'молнии заказали',
    answers: [
      call(['CREATE_TASK_DRAFT', { title: 'Заказать молнии', status: 'done' }]),
      edited('Заказать молнии', { status: 'done' }),
    ],
    rows: { 'Заказать молнии': { status: 'done' } },
  },
  {
    said: 'минимум по белым ниткам поставь 50',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Нитки «Ласточка» белые', { quantity: 50 })]),
      say('Минимум можете сменить только вы сами, в карточке товара.'),
    ],
    reads: /сам/,
  },
  {
    said: 'Вера взяла на шторы ситца 6 м',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: 6,
        asset_name: 'Ситец',
        source_location: '',
        target_location: 'Вера',
        note: '',
        unit: '',
      },
    ]),
    rows: { '+issued Ситец в цветочек': { amount: 6 }, 'Ситец в цветочек': { quantity: 32 } },
  },
  {
    said: 'а лён на образцы уже брали?',
    answers: say('Да, 3 метра льна взяли на образцы, это записано.'),
    reads: /3 метра льна взяли на образцы/,
  },
  {
    said: 'одни ножницы сломались, спиши',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({
          entity_type: 'asset',
          entity_id: ref('Ножницы портновские'),
          proposed_status: 'written_off',
        }),
      ]),
      moved('Ножницы портновские', 'written_off', 1, { note: 'сломались' }),
    ],
    rows: { '+written_off Ножницы портновские': { amount: 1 }, 'Ножницы портновские': { quantity: 8 } },
  },
];

/**
 * Both lists share one space, and their figures hold only if a case starts from the opening stock
 * and not from what the previous case left. Linen shows it: one list expects 19.5 after selling 3
 * m and the other 18 after cutting 4.5 m, both counted from 22.5. Cash does too, with 12,300 after
 * moving 15,000 out and 26,400 after spending 900, both from 27,300. Changing an opening amount
 * therefore means recomputing expectations in both lists, along with amounts quoted inside reply
 * texts and patterns.
 */
export const SEWING_SUPPLIES: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
