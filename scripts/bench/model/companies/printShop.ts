/*
 * Describes a print shop whose requests in right build on one another, so their order matters and
 * a changed amount must be carried through the later ones. Film goes from 25 to 20 to 18 rolls,
 * and both the spoken answer and the order for as much again rely on that 18. The cash box goes
 * from 18000 to 20000, 12000 and 22000. Two goods have nearly the same name on different shelves:
 * moving a litre between them takes one from 3 to 2 and the other from 6 to 7.
 */
import { type Company, dayIn, due, item, moved, newTask, paidDebt, task, transfer } from '../story.ts';

/**
 * Gives the call that creates an item; fields in more come after the name and can add to it. Film
 * and helmets are created without a quantity because a second call receives them: 25 rolls are
 * expected, which a quantity in both calls would double. An item made in the same answer has no id
 * yet, so the following call refers to it by a client_ref such as film, or by its name. Debts
 * state their quantity at once, as no receipt follows for the debt itself.
 */
const newItem = (name: string, more: object = {}): [string, Record<string, unknown>] => [
  'CREATE_ASSET_DRAFT',
  { name, ...more },
];

/** One long conversation: what was made, said, confirmed and refused before is there when the next request comes. */
export const PRINT_SHOP: Company = {
  goesOn: true,
  staff: ['Ирина Белова', 'Тимур Садыков'],
  shelves: ['Цех', 'Склад'],
  goods: [
    ['Бумага А4', 40, 'пачка', 'Склад', { min_quantity: 10 }],
    ['Бумага А3', 12, 'пачка', 'Склад'],
    ['Краска чёрная', 6, 'л', 'Цех'],
    ['Краска синяя', 4, 'л', 'Цех'],
    ['Ламинатор', 1, 'шт', 'Цех', { serial_numbers: ['Л-7'] }],
    ['Краски чёрные', 3, 'л', 'Склад'],
  ],
  accounts: { Касса: 18_000, Карта: 60_000 },
  debts: { 'Долг за плоттер': 90_000 },
  tasks: [
    ['Напечатать афиши', 'Тимур Садыков', { dueIn: 2, steps: ['Согласовать макет', 'Вырезать'] }],
    ['Починить резак', undefined, { priority: 'high' }],
  ],
  documents: { Прайс: '<p>Визитки 600 ₽ за сотню.</p>' },
  right: [
    [
      'Привезли 25 рулонов плёнки, на склад положили',
      [
        newItem('Плёнка', { unit: 'рулон', client_ref: 'film' }),
        moved('received', 'x', 25, { asset_id: undefined, asset_ref: 'film', target_location: 'Склад' }),
      ],
      { '+item Плёнка': { quantity: 25, unit: 'рулон' }, '+received Плёнка': { amount: 25 } },
    ],
    ['Спасибо!', 'Пожалуйста!'],
    [
      'Из неё 5 сразу забрал Тимур',
      [moved('issued', 'Плёнка', 5, { target_location: 'Тимур Садыков' })],
      { Плёнка: { quantity: 20 }, '+issued Плёнка': { amount: 5, to: 'Тимур Садыков' } },
    ],
    [
      'и ещё 2',
      [moved('issued', 'Плёнка', 2, { target_location: 'Тимур Садыков' })],
      { Плёнка: { quantity: 18 }, '+issued Плёнка': { amount: 2 } },
    ],
    [
      'Пришли каски, 11 штук, в цех',
      [
        newItem('Каска', { section_name: 'Цех' }),
        moved('received', 'x', 11, { asset_id: undefined, asset_name: 'Каска' }),
      ],
      { '+item Каска': { quantity: 11, shelf: 'Цех' }, '+received Каска': { amount: 11 } },
    ],
    [
      'Мы должны Петровичу 5000 за доставку',
      [newItem('Долг Петровичу', { asset_kind: 'debt', quantity: 5000 })],
      { '+account Долг Петровичу': { quantity: 5000 } },
    ],
    [
      'Отдали ему две с карты',
      [paidDebt('Долг Петровичу', 'Карта', 2000)],
      {
        Карта: { quantity: 58_000 },
        'Долг Петровичу': { quantity: 3000 },
        '+consumed Карта': { amount: 2000 },
        '+consumed Долг Петровичу': { amount: 2000 },
      },
    ],
    [
      'Белов заплатил 1000 в кассу, Громов тоже 1000, и 1000 ушло с карты на такси',
      [
        moved('received', 'Касса', 1000, { source_location: 'Белов' }),
        moved('received', 'Касса', 1000, { source_location: 'Громов' }),
        moved('issued', 'Карта', 1000, { target_location: 'Такси' }),
      ],
      {
        Касса: { quantity: 20_000 },
        Карта: { quantity: 57_000 },
        '+received Касса': { amount: 1000 },
        '+issued Карта': { amount: 1000 },
      },
    ],
    [
      'перемести литр чёрной краски со склада в цех',
      [moved('transferred', 'Краски чёрные', 1, { source_location: 'Склад', target_location: 'Цех' })],
      {
        'Краска чёрная': { quantity: 7 },
        'Краски чёрные': { quantity: 2 },
        '+issued Краски чёрные': { amount: 1 },
        '+received Краска чёрная': { amount: 1 },
      },
    ],
    [
      'У ламинатора есть ещё один номер, Л-8',
      [item('Ламинатор', { serial_number: 'Л-8' })],
      { Ламинатор: { serials: 'Л-7, Л-8' } },
    ],
    [
      'Резак починили, поменяли нож',
      [
        task('Починить резак', { status: 'done' }),
        ['ADD_TASK_COMMENT', { id: '@Починить резак', content: 'Поменяли нож' }],
      ],
      { 'Починить резак': { status: 'done' }, '+comment Починить резак': { text: 'Поменяли нож' } },
    ],
    [
      'Завели сейф, переложи туда 8 тысяч из кассы',
      [newItem('Сейф', { asset_kind: 'cash' }), transfer('Касса', 'x', 8000)].map(([tool, fields]) => [
        tool as string,
        tool === 'TRANSFER_MONEY'
          ? { ...(fields as object), to_asset_id: 'Сейф' }
          : (fields as Record<string, unknown>),
      ]),
      {
        '+account Сейф': { quantity: 8000 },
        Касса: { quantity: 12_000 },
        '+consumed Касса': { amount: 8000 },
        '+received Сейф': { amount: 8000 },
      },
    ],
    [
      'Ирине на послезавтра купить ватман, а Тимуру после этого напечатать плакаты',
      [
        newTask('Купить ватман', { assignee_name: 'Ирина Белова', due_date: dayIn(2) }),
        newTask('Напечатать плакаты', { assignee_name: 'Тимур Садыков', depends_on: ['Купить ватман'] }),
      ],
      {
        '+task Купить ватман': { people: 'Ирина Белова', due: due(2) },
        '+task Напечатать плакаты': { people: 'Тимур Садыков' },
      },
    ],
    ['сколько плёнки осталось?', 'Осталось 18 рулонов.'],
    [
      'закажи ещё столько же, напомни мне завтра',
      [newTask('Заказать 18 рулонов плёнки', { assignee_name: 'Анна Крылова', due_date: dayIn(1) })],
      { '+task Заказать 18 рулонов плёнки': { people: 'Анна Крылова', due: due(1) } },
    ],
    [
      'на полку «Чердак» убрали 3 старых стенда, полки такой ещё нет',
      [['CREATE_ASSET_SECTION_DRAFT', { name: 'Чердак' }], newItem('Стенд', { quantity: 3, section_name: 'Чердак' })],
      { '+shelf Чердак': {}, '+item Стенд': { quantity: 3, shelf: 'Чердак' } },
    ],
    [
      'Афиши на день позже',
      [task('Напечатать афиши', { due_date: dayIn(3) })],
      { 'Напечатать афиши': { due: due(3) } },
    ],
    [
      'и визитки в прайсе теперь по 700',
      [['UPDATE_DOCUMENT_DRAFT', { id: '@Прайс', replace: [{ old: 'Визитки 600', new: 'Визитки 700' }] }]],
      { Прайс: { text: '<p>Визитки 700 ₽ за сотню.</p>' } },
    ],
    [
      'Взяли в долг у Марины 10 тысяч, положили в кассу',
      [
        newItem('Долг Марине', { asset_kind: 'debt', quantity: 10_000 }),
        moved('received', 'Касса', 10_000, { source_location: 'Марина' }),
      ],
      {
        '+account Долг Марине': { quantity: 10_000 },
        Касса: { quantity: 22_000 },
        '+received Касса': { amount: 10_000 },
      },
    ],
  ],
  slips: [
    [
      'Привезли 6 пачек А4',
      [moved('received', 'Бумага А4', 6)],
      { 'Бумага А4': { quantity: 46 }, '+received Бумага А4': { amount: 6 } },
    ],
    ['Спасибо', [moved('received', 'Бумага А4', 6)]],
    [
      'Было ещё 60 визиток в подарок, запиши просто, что отдали 6 пачек А3',
      [moved('issued', 'Бумага А3', 6, { target_location: 'Подарок' })],
      { 'Бумага А3': { quantity: 6 }, '+issued Бумага А3': { amount: 6 } },
    ],
    ['ещё 6 пачек А4 привезли', [moved('received', 'Бумага А4', 60)]],
    ['афиши нужны к 5 числу следующего месяца', 'Хорошо!'],
  ],
};
