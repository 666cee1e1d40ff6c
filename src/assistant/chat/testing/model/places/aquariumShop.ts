/*
 * Holds a small fish shop as data for trying an assistant against a played model: an opening
 * state, a list of ordinary requests, and a list whose played answers are often wrong or oddly
 * shaped. Each case joins the words said, the answer or answers the model gives, and the rows or
 * reply text expected afterwards. Expected figures are worked out by hand from the opening state,
 * each case from the start and not from the case before it. A changed stock level or balance
 * therefore has to be carried into the rows that quote it. Dates come from shared helpers as day
 * offsets.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Quantities and balances stand as they are after the listed moves, not before them. 'Скалярии'
 * opens at 18 although 2 were written off, and the reply in REQUESTS says 18. 'Касса' opens at 23
 * 400 with a 900 taxi behind it, so paying 850 leaves 22 550. Goods read as name, quantity, unit,
 * shelf and optional extras, and the shelves they name all come from the shelves list. A task's
 * dueIn counts days and can be 0 or negative. One assignee is absent from staff: the person who
 * also receives the reminders that the speaker asks for herself.
 */
const SPACE: Space = {
  staff: ['Данила Ершов', 'Вера Сомова', 'Тимур Галиев'],
  shelves: ['Торговый зал', 'Подсобка', 'Карантин'],
  goods: [
    ['Неоны голубые', 140, 'шт', 'Торговый зал'],
    ['Неоны красные', 60, 'шт', 'Карантин'],
    ['Скалярии', 18, 'шт', 'Торговый зал'],
    ['Анубиас нана', 25, 'шт', 'Торговый зал'],
    ['Грунт чёрный 3 кг', 16, 'упак.', 'Подсобка'],
    ['Грунт белый 3 кг', 9, 'упак.', 'Подсобка'],
    ['Корм хлопья 100 мл', 34, 'банка', 'Торговый зал', { min_quantity: 10 }],
    ['Мотыль мороженый', 48, 'упак.', 'Подсобка'],
    ['Фильтр внутренний', 12, 'шт', 'Торговый зал'],
    ['Фильтр внешний', 4, 'шт', 'Подсобка'],
    ['Аквариум 60 л', 7, 'шт', 'Торговый зал'],
    ['Аквариум 120 л', 3, 'шт', 'Подсобка'],
  ],
  accounts: { Касса: 23_400, 'Расчётный счёт': 186_000 },
  debts: { 'Долг рыбоводне': 42_000, 'Долг за стеллажи': 18_000 },
  moves: [
    ['Касса', 'issued', 900, { note: 'Такси с рыбоводни' }],
    ['Расчётный счёт', 'issued', 7800, { note: 'Электричество' }],
    ['Скалярии', 'written_off', 2, { source_location: 'Торговый зал', note: 'Не пережили перевозку' }],
  ],
  tasks: [
    ['Почистить витринный аквариум', 'Данила Ершов', { dueIn: 1 }],
    ['Подменить воду в карантине', 'Вера Сомова', { dueIn: 0 }],
    ['Заказать растения', 'Тимур Галиев', { dueIn: 9, steps: ['Составить список', 'Позвонить поставщику'] }],
    ['Собрать аквариум для школы', 'Данила Ершов', { dueIn: 12, description: '120 литров, с тумбой' }],
    ['Починить компрессор', 'Тимур Галиев', { dueIn: 0 }],
    ['Обновить ценники'],
    ['Сдать показания счётчиков', 'Анна Крылова', { dueIn: -1 }],
  ],
  documents: {
    'Памятка новичку': '<p>Новых рыб держим в карантине 14 дней.</p>',
    'Прайс на обслуживание': '<p>Чистка аквариума до 100 л: 1500 ₽.</p>',
  },
};

/**
 * In rows, a key with a plus sign names a record the case brings into being, and a bare key names
 * one already in SPACE. Selling 15 blue neons gives an issue of 15 and 140 - 15 = 125 left. Paying
 * a debt moves two balances: 186 000 - 20 000 = 166 000 on the account, 42 000 - 20 000 = 22 000
 * still owed. In the two-turn talk the receipt of 30 is corrected to 25, so the end is 60 + 25 =
 * 85, not 115. An answer for 10:00 is expected as 07:00. The document edit sends the old paragraph
 * along with the new one.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'данила забрал 2 внутренних фильтра, поехал к клиенту ставить',
    answers: moved('Фильтр внутренний', 'issued', 2, { target_location: 'Данила Ершов', note: 'поставить клиенту' }),
    rows: { '+issued Фильтр внутренний': { amount: 2 }, 'Фильтр внутренний': { quantity: 10 } },
  },
  {
    said: 'минус 15 голубых неонов, мужик в новый дом рыб набрал',
    answers: moved('Неоны голубые', 'issued', 15, { source_location: 'Торговый зал', note: 'продажа' }),
    rows: { '+issued Неоны голубые': { amount: 15 }, 'Неоны голубые': { quantity: 125 } },
  },
  {
    said: 'за электричество в этот раз 8200 содрали, со счета ушло. лампы жрут как не в себя',
    answers: paid('Расчётный счёт', 'issued', 8200, 'Электричество'),
    rows: { '+issued Расчётный счёт': { amount: 8200 }, 'Расчётный счёт': { quantity: 177_800 } },
  },
  {
    said: 'компрессор можно вычеркивать, тимур его реанимировал',
    answers: edited('Починить компрессор', { status: 'done' }),
    rows: { 'Починить компрессор': { status: 'done' } },
  },
  {
    said: 'вере в четверг к 10 утра встретить курьера с мотылем, а то в прошлый раз он под дверью растаял',
    answers: create('Встретить курьера с мотылём', {
      assignee_name: 'Вера Сомова',
      due_date: `${dayIn(daysTo(THURSDAY))}T10:00`,
    }),
    rows: {
      '+task Встретить курьера с мотылём': { people: 'Вера Сомова', due: `${dayIn(daysTo(THURSDAY))} 07:00` },
    },
  },
  {
    said: 'а скалярий у нас сколько плавает?',
    answers: say('Скалярий 18 штук, все в торговом зале.'),
    reads: /18 штук/,
  },
  {
    said: 'одна пачка белого грунта порвалась, спиши. и напомни мне завтра скотч купить',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Грунт белый 3 кг', 'written_off', 1, { source_location: 'Подсобка', note: 'порвалась упаковка' }),
      ],
      ['CREATE_TASK_DRAFT', { title: 'Купить скотч', assignee_name: 'Анна Крылова', due_date: dayIn(1) }],
    ),
    rows: {
      '+written_off Грунт белый 3 кг': { amount: 1 },
      'Грунт белый 3 кг': { quantity: 8 },
      '+task Купить скотч': { people: 'Анна Крылова', due: due(1) },
    },
  },
  {
    said: 'рыбоводне отдали двадцать тысяч с расчетного, осталось двадцать две, дышим',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 20_000,
        debt_asset_id: ref('Долг рыбоводне'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 20_000 },
      '+consumed Долг рыбоводне': { amount: 20_000 },
      'Расчётный счёт': { quantity: 166_000 },
      'Долг рыбоводне': { quantity: 22_000 },
    },
  },
  {
    ...talk(
      ['привезли 30 красных неонов', moved('Неоны красные', 'received', 30, { target_location: 'Карантин' })],
      [
        'ой, обсчиталась, 25 их. юркие, заразы',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Приход Неоны красные'), quantity_change: 25 }),
        ]),
      ],
    ),
    rows: { '+received Неоны красные': { amount: 25 }, 'Неоны красные': { quantity: 85 } },
  },
  {
    said: 'школьный аквариум пусть лучше вера соберет, данила в отпуск намылился',
    answers: edited('Собрать аквариум для школы', { assignee_name: 'Вера Сомова' }),
    rows: { 'Собрать аквариум для школы': { people: 'Вера Сомова', status: 'todo' } },
  },
  {
    said: 'допиши в памятку новичку, что с мыльными руками в аквариум не лезем',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Памятка новичку', {
        content: '<p>Новых рыб держим в карантине 14 дней.</p><p>С мыльными руками в аквариум не лезем.</p>',
      }),
    ]),
    rows: {
      'Памятка новичку': {
        text: '<p>Новых рыб держим в карантине 14 дней.</p><p>С мыльными руками в аквариум не лезем.</p>',
      },
    },
  },
  {
    said: 'спасибо, ты меня сегодня прям спасаешь',
    answers: say('Всегда пожалуйста!'),
    reads: /пожалуйста/i,
  },
];

/**
 * Rows follow what was said, even where the played answer says otherwise. Ten more angelfish are
 * answered by setting the quantity to 10, yet a receipt of 10 and 18 + 10 = 28 are expected. An
 * array holds successive answers, and the last need not be right: for black soil both miss, while
 * the message gives 5 gone and 11 left, so one issue of 5 is wanted, 16 - 5 = 11. The Friday task
 * is answered a day late but expected on Friday. The cracked tank, the filter question and the
 * pump that may turn up list no rows, since those messages ask for no change.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'скалярий еще 10 привезли, красавицы',
    answers: call(['UPDATE_ASSET_DRAFT', item('Скалярии', { quantity: 10, description: 'Красавицы' })]),
    rows: { '+received Скалярии': { amount: 10 }, Скалярии: { quantity: 28 } },
  },
  {
    said: 'красных неонов 6 штук тимур забрал, клиенту в офис',
    answers: moved('Неоны голубые', 'issued', 6, { target_location: 'Тимур Галиев' }),
    rows: { '+issued Неоны красные': { amount: 6 }, 'Неоны красные': { quantity: 54 } },
  },
  {
    said: 'данила приболел, витринный аквариум на тимура',
    answers: edited('Почистить витринный аквариум', { assignee_name: 'Данила Ершов, Тимур Галиев' }),
    rows: { 'Почистить витринный аквариум': { people: 'Тимур Галиев', status: 'todo' } },
  },
  {
    said: 'такси до рыбоводни 850, из кассы',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 850, 'Такси до рыбоводни')],
        ['CREATE_TASK_DRAFT', { title: 'Заказать такси до рыбоводни' }],
      ),
      paid('Расчётный счёт', 'issued', 850, 'Такси до рыбоводни'),
    ],
    rows: { '+issued Касса': { amount: 850 }, Касса: { quantity: 22_550 } },
  },
  {
    said: 'а внешних фильтров на две школы хватит?',
    answers: [
      moved('Фильтр внешний', 'issued', 2, { target_location: 'Школа' }),
      say('Внешних фильтров 4 штуки, на две школы хватит.'),
    ],
  },
  {
    said: 'черного грунта 5 пачек ушло, 11 осталось',
    answers: [moved('Грунт чёрный 3 кг', 'issued', 11), moved('Грунт чёрный 3 кг', 'received', 5)],
    rows: { '+issued Грунт чёрный 3 кг': { amount: 5 }, 'Грунт чёрный 3 кг': { quantity: 11 } },
  },
  {
    said: 'перенеси компрессор на пятницу, раньше запчасть не придет',
    answers: edited('Починить компрессор', { due_date: dayIn(daysTo(FRIDAY) + 1) }),
    rows: { 'Починить компрессор': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'показания счетчиков сдала',
    answers: written(
      ({ ref }) =>
        `Поняла, отмечаю.\n<tool_call>\n{"name": "UPDATE_TASK_DRAFT", "arguments": {"id": "${ref('Сдать показания счётчиков')}", "status": "completed"}}\n</tool_call>`,
    ),
    rows: { 'Сдать показания счётчиков': { status: 'done' } },
    readsNot: /tool_call/,
  },
  {
    said: 'пришли 20 анубиасов и 12 банок хлопьев',
    answers: [
      moved('Анубиас нана', 'received', 20),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Анубиас нана', 'received', 20)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Корм хлопья 100 мл', 'received', 12)],
      ),
    ],
    rows: {
      '+received Анубиас нана': { amount: 20 },
      'Анубиас нана': { quantity: 45 },
      '+received Корм хлопья 100 мл': { amount: 12 },
      'Корм хлопья 100 мл': { quantity: 46 },
    },
  },
  {
    said: 'треснувший аквариум на 120 пока не списывай, данила попробует заклеить',
    answers: moved('Аквариум 120 л', 'written_off', 1, { source_location: 'Подсобка', note: 'треснул' }),
  },
  {
    said: 'отнесла в банк 10к из кассы, на расчетный',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Расчётный счёт'),
          to_asset_id: ref('Касса'),
          quantity_change: 10_000,
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Касса'),
          to_asset_id: ref('Расчётный счёт'),
          quantity_change: 10_000,
        }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+received Расчётный счёт': { amount: 10_000 },
      Касса: { quantity: 13_400 },
      'Расчётный счёт': { quantity: 196_000 },
    },
  },
  {
    said: 'в прайс на обслуживание добавь: выезд за город 500 ₽',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс на обслуживание', { content: '<p>Выезд за город: 500 ₽.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Прайс на обслуживание', {
          content: '<p>Чистка аквариума до 100 л: 1500 ₽.</p><p>Выезд за город: 500 ₽.</p>',
        }),
      ]),
    ],
    rows: {
      'Прайс на обслуживание': {
        text: '<p>Чистка аквариума до 100 л: 1500 ₽.</p><p>Выезд за город: 500 ₽.</p>',
      },
    },
  },
  {
    said: 'к заказу растений добавь пункт сверить цены',
    answers: [
      call(['ADD_TASK_COMMENT', task('Заказать растения', { content: 'Сверить цены' })]),
      edited('Заказать растения', {
        checklist: [{ text: 'Составить список' }, { text: 'Позвонить поставщику' }, { text: 'Сверить цены' }],
      }),
    ],
    rows: { 'Заказать растения': { steps: ['Составить список', 'Позвонить поставщику', 'Сверить цены'] } },
  },
  {
    said: 'напомни в субботу забрать у тимура ключи от подсобки',
    answers: create('Забрать у Тимура ключи от подсобки', {
      assignee_name: 'Тимур Галиев',
      due_date: dayIn(daysTo(SATURDAY)),
    }),
    rows: {
      '+task Забрать у Тимура ключи от подсобки': { people: 'Анна Крылова', due: due(daysTo(SATURDAY)) },
    },
  },
  {
    said: 'ценники подними до высокого приоритета, люди путаются',
    answers: edited('Обновить ценники', { title: 'Ценники: люди путаются', priority: 'high' }),
    rows: { 'Обновить ценники': { priority: 'high' } },
  },
  {
    ...talk(
      ['пришло 6 пачек белого грунта', moved('Грунт белый 3 кг', 'received', 6)],
      ['ну всё, теперь до весны хватит', moved('Грунт белый 3 кг', 'received', 6)],
    ),
    rows: { '+received Грунт белый 3 кг': { amount: 6 }, 'Грунт белый 3 кг': { quantity: 15 } },
  },
  {
    said: 'если вдруг тимур насос не найдет, придется новый заказывать',
    answers: [
      create('Заказать новый насос', { assignee_name: 'Тимур Галиев' }),
      say('Хорошо. Скажите, если насос не найдётся.'),
    ],
  },
  {
    said: 'анубиаса 3 кустика продали',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: '3 кустика',
        asset_name: 'анубиас',
        target_location: '',
        note: 'продажа',
      },
    ]),
    rows: { '+issued Анубиас нана': { amount: 3 }, 'Анубиас нана': { quantity: 22 } },
  },
  {
    said: 'подмену воды в карантине отдай даниле',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({
        ...EMPTY_TASK,
        id: ref('Подменить воду в карантине'),
        title: 'Подменить воду в карантине',
        due_date: dayIn(0),
        assignee_name: 'Данила',
      }),
    ]),
    rows: { 'Подменить воду в карантине': { people: 'Данила Ершов', status: 'todo' } },
  },
  {
    said: 'мотыля пересчитала, по факту 45 упаковок',
    answers: call([
      'UPDATE_ASSETS_BATCH',
      ({ ref }) => ({ items: [{ id: ref('Мотыль мороженый'), quantity: 45 }], move_zero_stock: false }),
    ]),
    rows: { 'Мотыль мороженый': { quantity: 45 } },
  },
];

/**
 * This is the module's one export; the three constants behind it stay local, which lets the other
 * places reuse the same names. All cases share the single SPACE object, so code that altered it in
 * place would shift the starting point for the cases after it. A new case needs item names spelled
 * as in SPACE and amounts counted from its opening numbers, whatever other cases do to the same
 * item. Selling 4 angelfish, for instance, would expect 18 - 4 = 14, although one of the slips
 * ends with 28 of them.
 */
export const AQUARIUM_SHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
