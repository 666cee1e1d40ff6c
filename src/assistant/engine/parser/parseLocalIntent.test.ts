/*
 * Checks what parseLocalIntent makes of whole Russian messages, read against the SHOP records or a
 * context that a case overrides. Most cases go through outcome, which reduces a result to null, a
 * list of flattened actions or the reply as the user gets it, and small builders such as movement
 * state the expected actions. The tables go from single orders about goods, cards, money and tasks
 * to orders joined in one message, and end with texts that must book nothing.
 */
import { describe, expect, test } from 'vitest';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { sanitizeAssistantReply } from '../actions/sanitizeReply.ts';
import { card, SHOP, section } from '../testing/shop.ts';
import type { IntentContext } from './intentTypes.ts';
import { parseLocalIntent } from './parseLocalIntent.ts';

/** What a request comes to: the reply alone, or the types of its actions with the payload of the first one asked for. */
function outcome(text: string, context: Partial<IntentContext> = {}) {
  // A key in context replaces the whole value in SHOP: a case that passes one card has only that
  // card in stock. The result has three forms: null when the parser has no reading, a list when
  // there are actions, and the reply when there are none. A row that expects a string therefore
  // also proves that nothing is booked, while a row that expects actions says nothing about the
  // reply.
  const result = parseLocalIntent(text, { ...SHOP, ...context });
  if (!result) return null;
  if (result.actions.length > 0)
    return result.actions.map(({ type, payload, shown_first }) => ({
      ...{ type, ...payload },
      ...(shown_first && { shown_first }),
    }));
  // As the user gets it: a question that sounds like finished work never reaches them.
  return sanitizeAssistantReply(result.say, []);
}

/**
 * The expected value is an array of one, so a match also proves that no second action came along.
 * Fields that are not listed here go unchecked. The note is compared only when a row passes it;
 * without it any note is accepted. An empty place means that the message named none, as the source
 * in «пришли 10 дрелей на склад».
 */
const movement = (
  event_type: string,
  quantity_change: number,
  asset_id: string,
  from: string,
  to: string,
  note?: string,
) => [
  expect.objectContaining({
    type: 'CREATE_INVENTORY_EVENT_DRAFT',
    event_type,
    quantity_change,
    asset_id,
    source_location: from,
    target_location: to,
    ...(note !== undefined && { note }),
  }),
];

/**
 * Only the opening of the reply is compared, so its ending may change freely. As the outcome is a
 * string here, such a row also proves that no part of the message was booked.
 */
const ONE_BY_ONE = expect.stringMatching(/^Поняла не всё\. Пришлите поручения по одному/);

// The replies fix which missing part is asked for first. An unclear item or a foreign unit comes
// before the place: «спиши 3 мешка гвоздей на объект» is asked about kilograms though it names no
// source. The place comes before the reason: «спиши 2,5 упаковки цемента» is asked where from.
describe('goods', () => {
  // A place that matches a section takes the section's name, so «со склада» gives «Склад»; any
  // other stays as it was said, so «из цеха» gives «цеха». Words that fit no part of the order are
  // not dropped: «с зарядкой» or «по акту 15» turn the whole message down. Numbers are read
  // strictly: «1 000» is a thousand, «1.500» is asked about, and «1 0000», «2-3» and «3 или 4» are
  // not taken at all.
  test.each([
    ['спиши 2 дрели со склада, сгорели', movement('written_off', 2, 'a4', 'Склад', '', 'сгорели')],
    ['Списать со склада: 2 дрели, не включаются', movement('written_off', 2, 'a4', 'Склад', '', 'не включаются')],
    ['Списать со склада: 2,5 кг гвоздей, причина: брак', movement('written_off', 2.5, 'a6', 'Склад', '', 'брак')],
    ['Списать со склада: дрель 2 шт', 'Укажи причину списания «Дрель».'],
    ['Списать со склада: 2 дрели, 5 саморезов', ONE_BY_ONE],
    ['Списать со склада: 2 дрели и 5 саморезов, брак', ONE_BY_ONE],
    ['спиши 2 дрели со склада, сгорели, и 3 кг гвоздей', ONE_BY_ONE],
    ['Списать со склада: 2 фанеры', expect.stringContaining('Позиции «фанеры» пока нет на складе')],
    ['Списать со склада:', expect.stringContaining('количество, позицию и причину')],
    ['Списать со склада: цемент М500, брак', expect.stringContaining('количество, позицию и причину')],
    ['спиши 2 дрели из цеха, не включаются', movement('written_off', 2, 'a4', 'цеха', '', 'не включаются')],
    [
      'Спиши 3 мешка цемента со склада на объект, причина: стяжка',
      movement('written_off', 3, 'a1', 'Склад', 'объект', 'стяжка'),
    ],
    ['Duroz, выдай 2 дрели со склада на объект', movement('issued', 2, 'a4', 'Склад', 'объект')],
    ['выдай 2 дрели из цеха на объект)) 👍🏻', movement('issued', 2, 'a4', 'цеха', 'объект')],
    ['ВЫДАЙ 2 ДРЕЛИ ИЗ ЦЕХА ДЛЯ ИВАНОВА', movement('issued', 2, 'a4', 'ЦЕХА', 'ИВАНОВА')],
    ['выдай дрель 2 шт из цеха на Лесную 5', movement('issued', 2, 'a4', 'цеха', 'Лесную 5')],
    ['выдай 1 000 шт саморезов со склада на объект', movement('issued', 1000, 'a5', 'Склад', 'объект')],
    ['пришло 10 дрелей от Петрова на склад', movement('received', 10, 'a4', 'Петрова', 'Склад')],
    ['перекинь 3 дрели с Основного на Объект 5', movement('transferred', 3, 'a4', 'Основного', 'Объект 5')],
    ['выдай 5 м кабеля на объект', 'Какая позиция: Кабель ВВГ, Кабель UTP?'],
    ['спиши 3 мешка гвоздей на объект', '«Гвозди» ведём в кг. Сколько это в кг?'],
    ['выдай 2 коробки саморезов со склада на объект', '«Саморезы» ведём в шт. Сколько это в шт?'],
    ['спиши 2,5 упаковки цемента', 'Откуда списать «Цемент М500»?'],
    ['спиши 2 дрели со склада на объект', 'Укажи причину списания «Дрель».'],
    ['пришло 10 «Кабель ВВГ»', 'Куда принять «Кабель ВВГ»?'],
    ['выдай 2 дрели на объект', 'Откуда выдаём «Дрель»?'],
    ['выдай 2 дрели Иванову', 'Откуда выдаём «Дрель»?'],
    ['выдай дрель со склада на объект', 'Уточни количество для «Дрель».'],
    ['выдай 2 дрели белые со склада на объект', expect.stringMatching(/^Позиции «дрели белые» пока нет/)],
    ['выдай 2 дрели и 1 000 саморезов со склада на объект', ONE_BY_ONE],
    ['выдай 2 дрели со склада на Лесную и 10 саморезов', ONE_BY_ONE],
    ['выдай 2 дрели со склада на Лесную 10 саморезов', ONE_BY_ONE],
    ['пришло 10 дрелей на 5000 рублей', ONE_BY_ONE],
    ['выдай 1 дрель с зарядкой со склада в офис', ONE_BY_ONE],
    ['выдай 2 дрели со склада Петру на объект', ONE_BY_ONE],
    ['пришло 10 дрелей на склад от Ромашки', movement('received', 10, 'a4', 'Ромашки', 'Склад')],
    ['пришло 10 дрелей от Ромашки на склад за 8000', movement('received', 10, 'a4', 'Ромашки', 'Склад', 'за 8000')],
    ['выдай 2 дрели со склада на Лесной в цех', ONE_BY_ONE],
    ['выдай 2 дрели с гарантией на объект', ONE_BY_ONE],
    ['пришло 10 дрелей на склад по акту 15', ONE_BY_ONE],
    ['спиши 2 цемента со склада брак, 3 дрели', ONE_BY_ONE],
    ['пришли 10 дрелей на объект', 'Куда принять «Дрель»?'],
    ['пришли 10 дрелей на склад', movement('received', 10, 'a4', '', 'Склад')],
    ['выдай 50 гвоздей со склада на объект', '«Гвозди» ведём в кг. Сколько это в кг?'],
    ['выдай 1.500 саморезов со склада на объект', 'Уточни количество для «Саморезы».'],
    ['выдай 3 или 4 дрели Иванову', null],
    ['выдай 2-3 дрели Иванову', null],
    ['можно выдать 2 дрели Иванову?', null],
    ['выдай 2 дрели Иванову завтра', null],
    ['выдай 5 саморезов', 'Откуда выдаём «Саморезы» и куда/кому передаём?'],
    ['выдай 5 дрелей со склада', 'Куда или кому выдать «Дрель»?'],
    ['выдай 5 роз на объект', expect.stringMatching(/^Позиции «роз» пока нет на складе\. В какой раздел/)],
    ['выдай 1 0000 саморезов на объект', null],
    ['отправь отчёт по 5 объектам', null],
    ['сколько дрелей на складе', null],
    ['покажи остатки по складу', null],
  ])('%s', (text, expected) => expect(outcome(text)).toEqual(expected));

  // The card's name ends in 80, so in «болт М10 80 со склада» that number belongs to the name and
  // no quantity is left. With «5 шт» behind it the order counts 5. The row with «упаковок» checks
  // only that «№» does not appear; it does not pin down the reply.
  test.each([
    ['выдай болт М10 80 со склада на объект', 'Уточни количество для «Болт М10 80».'],
    ['перемести болты М10 80 со склада на объект', 'Уточни количество для «Болт М10 80».'],
    ['Списать со склада: болт М10 80, брак', expect.stringContaining('количество, позицию и причину')],
    ['выдай 5 болтов М10 80 со склада на объект', movement('issued', 5, 'b80', 'Склад', 'объект')],
    ['выдай 5 упаковок болтов М10 80 со склада на объект', expect.not.stringContaining('№')],
    ['выдай болт М10 80 5 шт со склада на объект', movement('issued', 5, 'b80', 'Склад', 'объект')],
  ])('a number that ends a name counts nothing: %s', (text, expected) =>
    expect(outcome(text, { assets: [card('b80', 'Болт М10 80')] })).toEqual(expected),
  );

  // Two cards share a name, so the name alone cannot choose and the question adds the section to
  // each. A section named in the order settles it: the source for an issue, the target for a
  // receipt. Both rows that name «инструмент» come to b2.
  test.each([
    ['выдай 5 болтов М8 со склада на объект', 'Какая позиция: Болт М8 (Инструмент), Болт М8 (Полка Б)?'],
    ['остаток болт М8: 7', 'Какая позиция: Болт М8 (Инструмент), Болт М8 (Полка Б)?'],
    ['выдай 5 болтов М8 из инструмента на объект', movement('issued', 5, 'b2', 'Инструмент', 'объект')],
    ['пришло 5 болтов М8 в инструмент', movement('received', 5, 'b2', '', 'Инструмент')],
  ])('one article on two shelves: %s', (text, expected) => {
    // The cards differ only in section_id; the sections themselves still come from SHOP, since
    // only assets are replaced.
    const assets = [
      card('b2', 'Болт М8', 'шт', { section_id: 's2' }),
      card('b3', 'Болт М8', 'шт', { section_id: 's3' }),
    ];
    expect(outcome(text, { assets })).toEqual(expected);
  });

  // With no section «Склад» in the context, the place keeps the case and the small letter it was
  // said with: «склада» instead of «Склад». An unknown place does not stop the movement.
  test('a place that is no section stays as it was said', () => {
    const sections = [section('s2', 'Инструмент')];
    expect(outcome('выдай 2 дрели со склада на объект', { sections })).toEqual(
      movement('issued', 2, 'a4', 'склада', 'объект'),
    );
  });
});

/**
 * Shared by the rows that list the same two items in different ways: with commas, «и», dashes,
 * semicolons or numbered lines. The number that opens a line is no quantity: «1. мыло 20» must
 * give 20. Units are not compared, because one of the lists names none.
 */
const SOAP_AND_SPONGES = [
  expect.objectContaining({ name: 'мыло', quantity: 20 }),
  expect.objectContaining({ name: 'губки', quantity: 10 }),
];

/** Names that hold prepositions, units and numbers, and people in lower case: what the records know is not guessed. */
test.each([
  ['спиши 3 рулета с маком с витрины, зачерствели', movement('written_off', 3, 'n1', 'Витрина', '', 'зачерствели')],
  ['пришло 20 рулетов с маком на витрину', movement('received', 20, 'n1', '', 'Витрина')],
  ['выдай 2 банки для мёда со склада на объект', movement('issued', 2, 'n2', 'Склад', 'объект')],
  ['выдай 2 шнура 5 м со склада рустаму', movement('issued', 2, 'n3', 'Склад', 'рустаму')],
  ['выдай софье ким 2 шнура 5 м со склада', movement('issued', 2, 'n3', 'Склад', 'софье ким')],
  ['выдай рустаму 2 шнура 5 м со склада', movement('issued', 2, 'n3', 'Склад', 'рустаму')],
  ['Выдай 2 мешка гипса со склада Рустаму', movement('issued', 2, 'n4', 'Склад', 'Рустаму')],
  ['выдай 2 шнура 5 м рустаму со склада', movement('issued', 2, 'n3', 'Склад', 'рустаму')],
  ['спиши ремень 2 шт со склада, порвались', movement('written_off', 2, 'n5', 'Склад', '', 'порвались')],
  ['спиши рулет с маком 3 шт с витрины, зачерствел', movement('written_off', 3, 'n1', 'Витрина', '', 'зачерствел')],
  ['спиши 2 ремня со склада порвались', movement('written_off', 2, 'n5', 'Склад', '', 'порвались')],
  ['спиши 2 ремня с витрины брак', movement('written_off', 2, 'n5', 'Витрина', '', 'брак')],
  ['спиши два ремня порвались', 'Откуда списать «Ремень»?'],
  ['добавь товар ремни', expect.stringMatching(/^Позиция «Ремень» уже есть/)],
  [
    'добавь товар тесто, дрожжи, сахар 5 кг',
    [{}, {}, { name: 'сахар', quantity: 5, unit: 'кг' }].map((card) => expect.objectContaining(card)),
  ],
  ['добавь товар мыло, 20 шт, и губки, 10 шт', SOAP_AND_SPONGES],
  ['добавь товар мыло 20 шт и губки 10 шт', SOAP_AND_SPONGES],
  ['добавь товары: мыло 20 шт и губки 10 шт', SOAP_AND_SPONGES],
  ['добавь товары:\n- мыло 20 шт\n- губки 10 шт', SOAP_AND_SPONGES],
  ['добавь товары:\n1. мыло 20\n2. губки 10', SOAP_AND_SPONGES],
  ['добавь товары: мыло - 20 шт; губки - 10 шт', SOAP_AND_SPONGES],
  ['пришло 2 ремня на витрину новые', ONE_BY_ONE],
  [
    'пришло 2 ремня на витрину по старой цене',
    [expect.objectContaining({ target_location: 'Витрина', note: 'по старой цене', shown_first: true })],
  ],
  ['пришло 2 ремня на витрину клиента', [expect.objectContaining({ target_location: 'витрину клиента' })]],
  ['создай раздел Ткани, пожалуйста 😀', [expect.objectContaining({ name: 'Ткани' })]],
  ['создай задачу: купить хлеб плиз))', [expect.objectContaining({ title: 'Купить хлеб' })]],
  ['перемести 2 ремня со склада на витрину рустаму', ONE_BY_ONE],
  ['добавь товар мыло 20 шт\nдобавь товар губки 10 шт', ONE_BY_ONE],
  ['добавь товары мыло и губки', [{}, {}].map((card) => expect.objectContaining(card))],
  ...[
    ['создай задачу на завтра Рустаму помыть пол', 'Помыть пол', 'Рустаму'],
    ['поставь задачу на пятницу софье ким помыть пол', 'Помыть пол', 'софье ким'],
    ['создай задачу «Помыть пол» на Рустама на завтра', 'Помыть пол', 'Рустама'],
    ['создай задачу «Ромашка» на углу: помыть пол', '«Ромашка» на углу: помыть пол', null],
  ].map(([text, title, assignee_name]): [string, unknown[]] => [
    text ?? '',
    [expect.objectContaining({ title, assignee_name })],
  ]),
  ['добавь товар Соль, крупная', [expect.objectContaining({ name: 'Соль, крупная' })]],
  [
    'поставь рустаму, СОФЬЕ КИМ и анне срочную задачу помыть окна и двери',
    [expect.objectContaining({ title: 'Помыть окна и двери', assignee_name: 'рустаму, СОФЬЕ КИМ, анне' })],
  ],
  [
    'поставь рустаму софье срочную задачу помыть окна',
    [expect.objectContaining({ title: 'Помыть окна', assignee_name: 'рустаму, софье' })],
  ],
  [
    'добавь задачу для софьи и анны: помыть окна',
    [expect.objectContaining({ title: 'Помыть окна', assignee_name: 'софьи, анны' })],
  ],
  [
    'поставь рустаму задачу высокий приоритет помыть окна',
    [expect.objectContaining({ title: 'Помыть окна', assignee_name: 'рустаму', priority: 'high' })],
  ],
])('%s', (text, expected) => {
  // These names contain what the grammar would otherwise read as part of the order. «Рулет с
  // маком» and «Банка для мёда» hold prepositions, and «Шнур 5 м» holds a number with a unit. So
  // «выдай 2 шнура 5 м со склада» must give 2, and the «с» in «рулета с маком» must not open a
  // source.
  const assets = [
    card('n1', 'Рулет с маком'),
    card('n2', 'Банка для мёда'),
    card('n3', 'Шнур 5 м'),
    card('n4', 'Гипс'),
    card('n5', 'Ремень'),
  ];
  // «на витрину» becomes the section «Витрина», but «на витрину клиента» is another place and
  // stays as said.
  const sections = [section('s1', 'Склад'), section('s2', 'Витрина')];
  // The people are given by full name, while the messages decline the names and often write them
  // in small letters. The expected assignees keep the spoken form. Two words may be one person or
  // two, and a list of several is joined with commas.
  expect(outcome(text, { assets, sections, people: ['Рустам Алиев', 'Анна Белова', 'Софья Ким'] })).toEqual(expected);
});

describe('cards and sections', () => {
  // «Касса Основная» among the SHOP accounts contains the name of this section, so the bare name
  // could mean either. The reply must offer the order with the word «раздел» in it, and as it is a
  // string, nothing has been renamed yet.
  test('a section is not renamed as the account whose name holds its own', () => {
    const sections = [section('s9', 'Основная')];
    expect(outcome('переименуй Основная в Летняя', { sections })).toContain('переименуй раздел Основная в Летняя');
  });

  // An order without a number expects quantity 0, one without a unit expects «шт», and one without
  // a section expects null. Sheets and packs are counted as «шт» too.
  const newCard = (name: string, quantity: number, unit: string, section_id: string | null) => [
    expect.objectContaining({ type: 'CREATE_ASSET_DRAFT', name, quantity, unit, section_id }),
  ];
  // Compares the id and the fields a row names; a change to some other field would pass unnoticed,
  // so list each one that matters.
  const change = (id: string, fields: object) => [
    expect.objectContaining({ type: 'UPDATE_ASSET_DRAFT', id, ...fields }),
  ];
  // A bare number behind a new name stays in the name: «Труба 20» has quantity 0. With a unit it
  // is the quantity, as in «Гипсокартон 40 листов», but «Труба 40 100 м» leaves two readings and
  // is asked about. A name that is taken is refused, for a new card as for a renamed one; «Дрель»
  // may still be added on a different shelf when the order names it. A second order that cannot be
  // carried out with the first turns down both.
  test.each([
    ['добавь позицию «Молоток» 5 шт в раздел «Инструмент»', newCard('Молоток', 5, 'шт', 's2')],
    ['добавь позицию Молоток 5 шт', newCard('Молоток', 5, 'шт', null)],
    ['создай позицию Молоток в раздел Инструмент', newCard('Молоток', 0, 'шт', 's2')],
    [
      'добавь позицию Молоток 5 шт в раздел Инструмент по 300 рублей',
      [expect.objectContaining({ quantity: 5, section_id: 's2', description: 'по 300 рублей' })],
    ],
    ['добавь товар Труба 20', newCard('Труба 20', 0, 'шт', null)],
    ['добавь товар Труба 40 100 м', 'Уточни количество для «Труба».'],
    ['добавь товар Гипсокартон 40 листов', newCard('Гипсокартон', 40, 'шт', null)],
    ['добавь товар «Лампа 60 ватт»', newCard('Лампа 60 ватт', 0, 'шт', null)],
    ['добавь товар Шурупы 10 000 шт', newCard('Шурупы', 10_000, 'шт', null)],
    ['добавь товар лобзик, 3 штуки, на полку Б', newCard('лобзик', 3, 'шт', 's3')],
    ['добавь товар лобзик за 500 рублей', [expect.objectContaining({ name: 'лобзик', description: 'за 500 рублей' })]],
    ['добавь товар лобзик за 500', [expect.objectContaining({ name: 'лобзик', description: 'за 500' })]],
    ['в задачу помыть пол добавь товар швабра 2 шт', null],
    ['добавь материалы к задаче купить клей: 3 кг гвоздей', null],
    ['добавь в задачу купить клей 3 кг гвоздей', null],
    ['в Инструмент добавь товар Лобзик', null],
    ['добавь товар Ключ на 17 в Инструмент', newCard('Ключ на 17', 0, 'шт', 's2')],
    ['добавь товар Чай 10 пачек на склад', newCard('Чай', 10, 'шт', 's1')],
    ['создай раздел Крепёж и перенеси туда саморезы', expect.stringMatching(/: «добавь раздел Крепёж»\.$/)],
    ['создай раздел Крепёж и добавь туда саморезы 10', ONE_BY_ONE],
    ['создай раздел Крепёж: саморезы 10', ONE_BY_ONE],
    ['создай раздел Крепёж. Там будут болты', ONE_BY_ONE],
    ['перенеси покраску на завтра и сделай срочной', ONE_BY_ONE],
    ['создай раздел Крепёж и добавь 3 тюбика клея, 5 шт болтов', 'Как назвать позицию «тюбика клея» в карточке?'],
    ['создай раздел Крепёж и добавь 5 шт болтов на полку Б', ONE_BY_ONE],
    ['создай раздел Инструмент и добавь 3 шт дрелей', expect.stringContaining('уже есть')],
    ['переименуй дрель в перфоратор и спиши 2 дрели', ONE_BY_ONE],
    ['переименуй дрель в перфоратор и добавь описание', ONE_BY_ONE],
    ['добавь товар Дрель 3 шт', expect.stringContaining('уже есть')],
    ['добавь товар Дрель 3 шт на полку Б', newCard('Дрель', 3, 'шт', 's3')],
    ['создай позицию «Дрель» и выдай 1 со склада на объект', expect.stringContaining('уже есть')],
    ['заведи материал Краска белая 12,5 кг на полку Б', newCard('Краска белая', 12.5, 'кг', 's3')],
    [
      'серийник дрели AB-1234, AB-1235',
      change('a4', { serial_numbers: ['AB-1234', 'AB-1235'], serial_number: 'AB-1234' }),
    ],
    ['у дрели серийник AB1', change('a4', { serial_numbers: ['AB1'] })],
    ['описание для дрели: синяя, 18 вольт', change('a4', { description: 'синяя, 18 вольт' })],
    ['описание для пилы: новая', 'Не вижу «пилы» на складе.'],
    ['переименуй позицию Дрель в Дрель ударная', change('a4', { name: 'Дрель ударная' })],
    ['переименуй позицию Саморезы в Гвозди', expect.stringContaining('уже есть')],
    ['переименуй раздел Инструмент в Полка Б', expect.stringContaining('уже есть')],
    ['переименуй счет Сбер в Касса Основная', expect.stringContaining('уже есть')],
    ['переименуй кабель в провод', 'Какая позиция: Кабель ВВГ, Кабель UTP?'],
    ['поставь остаток саморезы 1 500', change('a5', { quantity: 1500, unit: 'шт' })],
    ['«Гвозди» теперь 15', change('a6', { quantity: 15 })],
    ['баланс кассы Основная: 5000', change('m1', { quantity: 5000, asset_kind: 'cash' })],
    [
      'положи дрель на полку Б',
      [expect.objectContaining({ items: [expect.objectContaining({ id: 'a4', section_id: 's3' })] })],
    ],
    ['создай раздел Инструмент', 'Раздел «Инструмент» уже есть.'],
    ['создай раздел Списание', [{ type: 'CREATE_ASSET_SECTION_DRAFT', name: 'Списание' }]],
    [
      'переименуй раздел Инструмент в Ручной инструмент',
      [expect.objectContaining({ id: 's2', name: 'Ручной инструмент' })],
    ],
  ])('%s', (text, expected) => expect(outcome(text)).toEqual(expected));

  // The section comes first in the list of actions, ahead of the cards that go into it, and the
  // comparison of types fixes this order. The parser is called directly because outcome would drop
  // the reply once there are actions.
  test('a section with its items', () => {
    const result = parseLocalIntent('создай раздел Крепёж и добавь 5 шт молотков, 3 мешка цемента', SHOP);
    // The names are turned from the spoken case into one fit for a card: «молотков» gives
    // «Молотки» and «цемента» gives «Цемент», although SHOP already has a «Цемент М500».
    expect(result?.say).toBe('Создаю раздел «Крепёж»: «Молотки» × 5, «Цемент» × 3.');
    expect(result?.actions.map(({ type }) => type)).toEqual([
      'CREATE_ASSET_SECTION_DRAFT',
      'CREATE_ASSET_DRAFT',
      'CREATE_ASSET_DRAFT',
    ]);
  });

  // The card is created with the full number and the movement is a separate action: 24 stays 24
  // next to an issue of 3, so the subtraction must not be made twice. The item has no name in the
  // second half of the message; it is the one just created.
  test('a new item begins with the number that was named', () => {
    expect(outcome('добавь товар Кола 24 штуки в раздел «Инструмент» и выдай 3 из зала для гостей')).toEqual([
      expect.objectContaining({ name: 'Кола', quantity: 24, section_id: 's2' }),
      expect.objectContaining({ quantity_change: 3, source_location: 'зала', target_location: 'гостей' }),
    ]);
    // Here toMatchObject ignores extra fields but still demands exactly two actions in this order.
    expect(outcome('добавь товар Открытки 50 шт и спиши 3 со склада, помялись')).toMatchObject([
      { name: 'Открытки', quantity: 50 },
      { event_type: 'written_off', quantity_change: 3, source_location: 'Склад', note: 'помялись' },
    ]);
  });

  // Only the reply is compared. The first row has all it needs; each of the others gets one
  // question. In the last one the unknown section is reported first, although the issue lacks a
  // source as well.
  test.each([
    ['создай позицию «Фитинг 20» и выдай 4 со склада на объект', 'Выполняю создание позиции и операцию по порядку.'],
    ['создай позицию «Фитинг» и выдай', 'Сколько единиц «Фитинг» провести?'],
    ['создай позицию «Фитинг» и спиши 2 со склада', 'Укажи причину списания «Фитинг».'],
    [
      'создай позицию «Фитинг» в раздел «Нет такого» и выдай 1',
      'Не вижу раздел «Нет такого». Уточни название как в списке.',
    ],
  ])('%s', (text, say) => expect(parseLocalIntent(text, SHOP)?.say).toBe(say));
});

// The section that holds accounts must be neither a target for goods nor a suggestion. The rule
// concerns sections only: words about money inside an item's name, such as «счёта» or «касса», do
// not turn the item into an account.
test('goods keep any name; the section of the accounts is none of theirs', () => {
  const sections = [section('m', 'Счета и кассы'), section('s1', 'Склад')];
  // A card in roubles is placed in section m, next to the usual records, so «дрель» can still be
  // found as a4.
  const assets = [...SHOP.assets, card('m3', 'Карта', '₽', { section_id: 'm' })];
  const inShop = (order: string) => outcome(order, { sections, assets });
  expect(inShop('Добавь позицию Рис 5 кг в раздел Счета и кассы')).toContain('Не вижу раздел «Счета и кассы»');
  // The item is unknown here, so the reply asks about a section; the accounts' section must not be
  // among those it offers.
  expect(inShop('выдай 2 лопаты со склада на объект')).not.toContain('Счета и кассы');
  expect(inShop('Добавь позицию Бланк счёта 3 шт')).toMatchObject([{ name: 'Бланк счёта', quantity: 3 }]);
  expect(inShop('Переименуй дрель в Касса Эвотор')).toMatchObject([{ id: 'a4', name: 'Касса Эвотор' }]);
});

// A debt is an account too: «запиши в долги» is a receipt on it and raises it, «погаси» is an
// issue and lowers it. When the paying account is named as well, both sides go into one PAY_DEBT
// action. Money put into a debt that does not exist yet takes two actions, the new card first and
// the movement second.
describe('money', () => {
  // The note is left out of this comparison; rows that care about it state it themselves.
  const money = (event_type: string, quantity_change: number, asset_id: string) => [
    expect.objectContaining({ type: 'CREATE_INVENTORY_EVENT_DRAFT', event_type, quantity_change, asset_id }),
  ];
  // Groups of three digits are thousands and a last group of two is the fraction: «10.000» is
  // 10000, while «1,200.50» and «1.200,50» are both 1200.5. A bare «касса» is enough to find the
  // only till, but a bare «счёт» or no account at all leads to a question that lists the choices.
  // Money going from one account to another under the wrong verb is not booked; the reply leads to
  // «переведи». The preposition is not kept in the note: «на бензин» gives «бензин».
  test.each([
    ['внеси на кассу Основная 10 000 руб', money('received', 10_000, 'm1')],
    ['внеси 10.000 руб на кассу Основная от Петрова', money('received', 10_000, 'm1')],
    ['внеси 1.200.000 руб на кассу Основная', money('received', 1_200_000, 'm1')],
    ['расход 1,200.50 с кассы Основная на бензин', money('issued', 1200.5, 'm1')],
    [
      'погаси долг Семёнову 1.200,50',
      [expect.objectContaining({ asset_name: 'Долг Семёнов', quantity_change: 1200.5 })],
    ],
    ['расход 300 с кассы Основная на бензин', [expect.objectContaining({ asset_id: 'm1', note: 'бензин' })]],
    ['сними 300 с кассы Основная для Петра за доставку', [expect.objectContaining({ note: 'Петра, доставку' })]],
    ['закинь 500 на кассу Основная', money('received', 500, 'm1')],
    ['внеси 500 на счёт Сбер от Ромашки', [expect.objectContaining({ asset_id: 'm2', note: 'Ромашки' })]],
    ['расход 5000 рублей', 'С какого счёта: Касса Основная, Сбер?'],
    ['расход 300 руб на бензин', 'С какого счёта: Касса Основная, Сбер?'],
    ['сними 500 со Сбера на кассу Основная', expect.stringContaining('переведи')],
    ['внеси 500 на кассу Основная со Сбера', expect.stringContaining('переведи')],
    ['запиши в долги Семёнов ещё 500', money('received', 500, 'd1')],
    ['запиши в долги Орлову за бензин 500', null],
    ['создай счёт Ромашке 5000', null],
    ['создай счёт Альфа в долларах', null],
    ['создай кассу Основная', 'Счёт «Касса Основная» уже есть.'],
    ['внеси 500 на кассу Основная за вчера', null],
    ['расход 5000 с кассы Основная на погашение долга', null],
    ['расход 2300 продукты', 'Если это деньги, скажите: «расход 2300 руб за продукты».'],
    ['расход 350 руб кассовая лента', 'С какого счёта: Касса Основная, Сбер?'],
    [
      'расход гвозди 1 200 ₽ со Сбера',
      [expect.objectContaining({ asset_id: 'm2', quantity_change: 1200, note: 'гвозди' })],
    ],
    ['приход 5000 руб аренда', 'На какой счёт: Касса Основная, Сбер?'],
    ['расход 3 тыс руб соль для кухни', 'С какого счёта: Касса Основная, Сбер?'],
    ['расход 500 ₽ такси в аэропорт со Сбера', [expect.objectContaining({ asset_id: 'm2', note: 'такси в аэропорт' })]],
    ['приход 20 гвоздей', null],
    ['создай кассу Запас с остатком 5000 рублей', [expect.objectContaining({ name: 'Запас', quantity: 5000 })]],
    ['приход 12000 в кассу выручка', [expect.objectContaining({ asset_id: 'm1', note: 'выручка' })]],
    ['внеси 500 в кассу северная', 'Не вижу кассу «северная». Сначала: «добавь кассу северная».'],
    [
      'положи 500 рублей на зарплатную карту',
      'Не вижу кассу «зарплатная карта». Сначала: «добавь кассу зарплатная карта».',
    ],
    ['оплати счёт 125 на 5000 рублей со сбера', [expect.objectContaining({ type: 'CREATE_TASK_DRAFT' })]],
    ['поступил кирпич на 5000 рублей', null],
    ['погаси 15 тысяч по долгу Семёнова', money('issued', 15_000, 'd1')],
    [
      'погаси долг 300 по Семёнову со Сбера',
      [expect.objectContaining({ type: 'PAY_DEBT', quantity_change: 300, debt_asset_id: 'd1', cash_asset_id: 'm2' })],
    ],
    ['погаси долг 300 с кассы', [expect.objectContaining({ type: 'PAY_DEBT', cash_asset_id: 'm1' })]],
    ['приход 500 на Сбер предоплата', [expect.objectContaining({ asset_id: 'm2', note: 'предоплата' })]],
    ['расход 500 на карту памяти', 'С какого счёта: Касса Основная, Сбер?'],
    ['приход 500 в кассу', money('received', 500, 'm1')],
    ['приход 500 на счёт', 'На какой счёт: Касса Основная, Сбер?'],
    ['погаси долг 10 000 по Семёнову', money('issued', 10_000, 'd1')],
    [
      'переведи 500 с кассы Основная на счёт Сбер',
      [expect.objectContaining({ from_asset_id: 'm1', to_asset_id: 'm2', quantity_change: 500 })],
    ],
    ['переведи 500 с кассы Основная на кассу Основная', 'Это один и тот же счёт.'],
    [
      'создай счёт Тинькофф 10 000',
      [expect.objectContaining({ name: 'Тинькофф', quantity: 10_000, category: 'Касса' })],
    ],
    ['заведи долг Орлов', [expect.objectContaining({ name: 'Орлов', quantity: 0, category: 'Обязательство' })]],
    [
      'внеси 5000 в долги Орлов',
      [expect.objectContaining({ name: 'Орлов' }), expect.objectContaining({ quantity_change: 5000 })],
    ],
  ])('%s', (text, expected) => expect(outcome(text)).toEqual(expected));
});

describe('tasks', () => {
  // The title is compared exactly, including its capital letter. Pass due_date or assignee_name as
  // null to prove that none was found; a field left out is not checked.
  const task = (title: string, fields: object = {}) => [
    expect.objectContaining({ type: 'CREATE_TASK_DRAFT', title, ...fields }),
  ];
  // Words that give the time leave the title: «оплатить аренду до 5 числа» becomes «Оплатить
  // аренду» with a due date, while «до 5-го этажа» is no date and stays. Times are stored in UTC,
  // three hours behind the spoken ones: 12:00 becomes 09:00. A story before «создай задачу» goes
  // into the description. Orders to delete, copy, pause or reassign a task give null, and so does
  // a question narrowed to one person, rather than an answer that ignores the person.
  test.each([
    [
      'создай задачу: купить цемент на завтра, приоритет высокий',
      task('Купить цемент', { due_date: '2026-03-10T15:00:00.000Z', priority: 'high', assignee_name: null }),
    ],
    ['создай задачу купить молоко', task('Купить молоко', { assignee_name: null })],
    [
      'создай задачу: доставка, адрес Лесная 5, к 12:00 субботы',
      task('Доставка, адрес Лесная 5', { object_context: 'Лесная 5', due_date: '2026-03-14T09:00:00.000Z' }),
    ],
    ['создай задачу с названием «Пересчёт склада»', task('Пересчёт склада')],
    ['создай задачу', task('Новая задача')],
    ['создай задачу: составить акт', task('Составить акт')],
    ['создай задачу: поменять срок у поставщика', task('Поменять срок у поставщика')],
    ['позвони Семёну завтра', task('Позвони Семёну', { assignee_name: 'Семёну' })],
    ['Не забудь купить воду', task('Купить воду')],
    ['купи бумагу для принтера', task('Купи бумагу для принтера')],
    ['Сделай задачу: помыть пол', task('Помыть пол', { assignee_name: null })],
    ['создай задачу, пожалуйста, помыть пол', task('Помыть пол', { assignee_name: null })],
    ['Семёну задачу: помыть пол', task('Помыть пол', { assignee_name: 'Семёну' })],
    [
      'создай задачу Семёнову и Орловой проверить склад',
      task('Проверить склад', { assignee_name: 'Семёнову, Орловой' }),
    ],
    ['создай задачу поднять коробки до 5-го этажа', task('Поднять коробки до 5-го этажа', { due_date: null })],
    ...[
      ['оплатить аренду до 5 числа', 'Оплатить аренду'],
      ['свести кассу 5-го в 10', 'Свести кассу'],
      ['отправить акт 5 апр. в 10', 'Отправить акт'],
      ['достать пирог через час и 20 минут', 'Достать пирог'],
      ['сверить склад до конца месяца', 'Сверить склад'],
      ['закрыть смену сегодня в полночь', 'Закрыть смену'],
      ['заказать торт за 3 дня до 10 апреля', 'Заказать торт'],
      ['сдать отчёт до 12 апреля включительно', 'Сдать отчёт'],
      ['сдать отчёт до 12.04.2026 г.', 'Сдать отчёт'],
    ].map(([order, title]): [string, unknown] => [
      `создай задачу ${order}`,
      task(title!, { due_date: expect.any(String) }),
    ]),
    ['закрой задачу «Отчёт» и создай задачу купить краску', ONE_BY_ONE],
    ['создай задачу помыть пол, создай задачу купить краску', ONE_BY_ONE],
    ['создай задачу: узнать, если не придут', task('Узнать, если не придут')],
    ['создай задачу подготовить 3 договора', task('Подготовить 3 договора', { description: '', asset_name: null })],
    ['Новая задача: помыть пол', task('Помыть пол', { assignee_name: null })],
    ['Анне задача ясна', null],
    ['Удали задачу помыть пол', null],
    ['сделай задачу помыть пол срочной', null],
    ['поставь задачу помыть пол на паузу', null],
    ['создай копию задачи помыть пол', null],
    ['сделай Анну исполнителем задачи помыть пол', null],
    [
      'сломалась дрель на лесной создай задачу починить',
      task('Починить', { description: 'сломалась дрель на лесной' }),
    ],
    ['закрой задачу «Отчёт»', [expect.objectContaining({ title_match: 'Отчёт', status: 'done' })]],
    [
      'у нас проблема: не работает сканер',
      'Могу оформить это задачей «сканер». Скажи «создай задачу …» — пока не пишу.',
    ],
    ['поменяй срок задачи', null],
    ['Не надо ничего менять', null],
    ['Где ключи от склада', null],
    ['что сегодня просрочено?', [expect.objectContaining({ type: 'QUERY_WORKSPACE' })]],
    ['сколько дел просрочено', [expect.objectContaining({ operation: 'count' })]],
    ['что просрочено у Анны', null],
    ['покажи просроченные задачи по аренде', null],
    ['Ок!', null],
    ['', null],
  ])('%s', (text, expected) => expect(outcome(text)).toEqual(expected));
});

describe('other commands', () => {
  // Rows without objectContaining compare the whole payload, so an added field breaks them.
  // Invitation codes come out in capitals and without inner spaces. A command word inside the text
  // of a task, as in «открой кассу в 9 утра», opens no screen.
  test.each([
    [
      'Duroz, запомни что поставщик приезжает по вторникам',
      [{ type: 'REMEMBER_FACT', title: 'поставщик приезжает по вторникам' }],
    ],
    ['запомни пароль от почты и логин', null],
    ['Duroz, переключи язык на английский', [{ type: 'UPDATE_PROFILE_DRAFT', language: 'en' }]],
    ['переключи на английский и создай задачу', [expect.objectContaining({ type: 'CREATE_TASK_DRAFT' })]],
    ['добавь меня в команду по коду ab12cd', [{ type: 'CREATE_TEAM_INVITE', invite_code: 'AB12CD' }]],
    ['пригласи в команду ID · E29B541C', [{ type: 'CREATE_TEAM_INVITE', invite_code: 'E29B541C' }]],
    ['добавь по коду e29b 541c', [{ type: 'CREATE_TEAM_INVITE', invite_code: 'E29B541C' }]],
    ['код приглашения: XK42PL', [{ type: 'CREATE_TEAM_INVITE', invite_code: 'XK42PL' }]],
    ['открой команду', [{ type: 'OPEN_APP_VIEW', view: 'profile' }]],
    ['зайди в аналитику', [{ type: 'OPEN_APP_VIEW', view: 'analytics' }]],
    ['создай задачу: открой кассу в 9 утра', [expect.objectContaining({ type: 'CREATE_TASK_DRAFT' })]],
    [
      'исправь последнюю выдачу, количество 5',
      [{ type: 'UPDATE_INVENTORY_EVENT_DRAFT', id: 'e1', quantity_change: 5 }],
    ],
  ])('%s', (text, expected) => expect(outcome(text)).toEqual(expected));

  test.each([
    ['исправь последнюю оплату: не с кассы, а со Сбера', { asset_id: 'm2', asset_name: 'Сбер' }],
    ['исправь последнюю оплату: с кассы на Сбер', { asset_id: 'm2', asset_name: 'Сбер' }],
    ['исправь последнюю оплату: с кассы на аренду', { source_location: 'Касса Основная', target_location: 'аренду' }],
  ])('%s', (text, changes) => {
    // Holds only the fields that the correction is expected to need, hence the cast below. The
    // payment was made from m1.
    const paid = { id: 'e2', event_type: 'issued', quantity_change: 900, asset_id: 'm1', asset_name: 'Касса Основная' };
    const corrected = outcome(text, { events: [paid as InventoryEvent] });
    // The comparison is exact: the update carries the id and what was corrected, and the old 900
    // is not repeated. If the new target is an account, the account changes; «аренду» is none, so
    // only the two places are set.
    expect(corrected).toEqual([{ type: 'UPDATE_INVENTORY_EVENT_DRAFT', id: 'e2', ...changes }]);
  });

  // The transfer is the same message that works in the money table, so the refusal comes from the
  // offline flag alone. A stock movement still goes through without a network.
  test('without a network, what only the server can do is said at once', () => {
    const offline = { offline: true };
    const limit = 'Без сети вижу только кэш: склад, выдачу, накладную. Это — в онлайне.';
    expect(outcome('запомни, что склад закрыт в субботу', offline)).toBe(limit);
    expect(outcome('переведи 500 с кассы Основная на счёт Сбер', offline)).toBe(limit);
    expect(outcome('выдай 2 дрели из цеха на объект', offline)).toEqual(movement('issued', 2, 'a4', 'цеха', 'объект'));
  });
});

// One incomplete order cancels its neighbours: in «выдай 2 дрели со склада на объект и спиши
// дрель» the issue is complete, but the write-off lacks a quantity, so the list is empty. Not
// every «и» joins two orders: «купи молоко и положи в холодильник» is one task, and what follows
// «создай задачу:» belongs to its title even when it sounds like an issue.
test.each([
  [
    'выдай 2 дрели со склада на объект и создай задачу проверить кабель и пол',
    ['CREATE_INVENTORY_EVENT_DRAFT', 'CREATE_TASK_DRAFT'],
  ],
  [
    'Выдай 2 дрели со склада на объект. Спиши 3 дрели со склада, сгорели',
    ['CREATE_INVENTORY_EVENT_DRAFT', 'CREATE_INVENTORY_EVENT_DRAFT'],
  ],
  ['выдай 2 дрели со склада на объект, внеси 500 на счёт', []],
  ['выдай 2 дрели со склада на объект и спиши дрель', []],
  ['купи молоко и спиши 2 дрели со склада, сгорели', ['CREATE_TASK_DRAFT', 'CREATE_INVENTORY_EVENT_DRAFT']],
  ['купи молоко и положи в холодильник', ['CREATE_TASK_DRAFT']],
  ['прими 2 дрели на склад и оплати 9000 со сбера', ['CREATE_INVENTORY_EVENT_DRAFT', 'CREATE_INVENTORY_EVENT_DRAFT']],
  ['оплати свет и интернет', ['CREATE_TASK_DRAFT']],
  ['сними со сбера 2000 и положи на кассу', []],
  ['создай задачу: выдай 2 дрели и позвони Иванову', ['CREATE_TASK_DRAFT']],
])('«%s» is done as a whole or not at all', (text, types) => {
  // A null result would give undefined here and fail, so the rows with an empty list also demand
  // that the parser answers something.
  expect(parseLocalIntent(text, SHOP)?.actions.map(({ type }) => type)).toEqual(types);
});

test('the issue list of the last answer is recorded as a whole', () => {
  // The list supplies the recipients, items and numbers; the user's earlier message supplies the
  // source, which the list does not have.
  const context = {
    lastAssistant: 'Выдаю:\nСемёнов — дрель: 5 шт\nОрлова — саморезы: 3 шт',
    recentUser: 'с Основного ушло',
  };
  expect(outcome('всё', context)).toEqual([
    ...movement('issued', 5, 'a4', 'Основного', 'Семёнов'),
    ...movement('issued', 3, 'a5', 'Основного', 'Орлова'),
  ]);
  // Without the earlier message the source is unknown, and the question is asked for the first
  // item while nothing is recorded, not even in part.
  expect(outcome('всё', { ...context, recentUser: '' })).toBe('Откуда выдаём «Дрель»?');
  // A list being open does not make every message a consent: this one begins with «внеси» but is
  // about something else.
  expect(outcome('внеси правки в договор', context)).toBeNull();
  expect(outcome('всё', { lastAssistant: 'Привет' })).toBe('Не вижу список выдач выше. Напиши позиции ещё раз.');
});

// Each message looks close to a valid order, and half of it would be booked if the rest were
// ignored. «внеси 500 на кассу Основная, нет, 5000» is stopped by «нет», and «150 то есть 15» by
// «то есть». In «на доске «создай раздел Крепёж»» the order stands only between quotes. «за месяц»
// asks for a total and not an entry. Both null and a reply without actions satisfy the check, so
// it does not say which one the user gets.
test.each([
  // Negations, conditions, questions, quotations, changes of mind.
  'Нам до сих пор не пришло 10 дрелей на склад',
  'задача Отчёт не выполнена',
  'выдай 2 дрели со склада на объект, если приедет Иванов',
  'выдай 2 дрели со склада на объект и спиши 1 дрель со склада, если сгорела',
  'я бы выдал 2 дрели со склада на объект',
  'кто выдал 2 дрели со склада на объект',
  'пришло ли 10 дрелей на склад',
  'Прораб сказал: выдай 2 дрели со склада на объект',
  'на доске «создай раздел Крепёж»',
  'внеси 500 на кассу Основная, нет, 5000',
  'поставь остаток гвозди 150 то есть 15',
  // Plans and stories.
  'выдадим 2 дрели со склада на объект',
  'забыл выдать 2 дрели со склада на объект',
  'выдай 2 дрели со склада на объект в пятницу',
  'Заказчик оплатил 40000 руб на кассу Основная',
  'Поставщик «Ромашка» выдал 5 со склада на объект',
  'Гвозди теперь 450',
  'Опять завтра дождь',
  'сегодня купили цемент',
  'отмени последнюю операцию',
  'расход 30000 руб со счёта Сбер за месяц',
  'у дрели описание устарело',
  'спиши 2 дрели со склада, но сначала проверь',
  'выдать 2 дрели со склада на объект забыли',
  'выдай 2 дрели со склада на объект 15 марта',
  'уточни у Петрова про выдачу дрели',
  'нам выдали 2 дрели со склада поставщика на объект',
  'в последней выдаче не то количество',
  'исправь выдачу дрели: на 3 и цену на 90',
  'Вышел новый закон про раздел имущества',
  // Amounts that can't be booked as they were said.
  'внеси 500 долларов на счёт Сбер',
  'внеси 500 на счёт Сбер в долларах',
  'внеси 500 на счёт Сбер и 300 на кассу Основная',
  'запиши расход на счёт Сбер 500',
])('«%s» writes nothing', (text) => expect(parseLocalIntent(text, SHOP)?.actions ?? []).toEqual([]));

/** What people also write. It may become a task, and touches neither stock nor money. */
test.each([
  'Поступил новый заказ от клиента на 5 кухонь',
  'внеси 3 правки в договор',
  'внеси правки в договор',
  'сделай счёт на оплату',
  'сделай счёт на 5000',
  'сделай счёт Ромашке на 5000',
  'расход топлива 10 литров на 100 км',
  'на складе теперь 5 кладовщиков',
  'создай раздел на сайте Контакты',
  'переименуй файл отчёт в итог',
  'закрой 3 вопроса',
  'получил 5 по математике',
  'гвозди теперь 95 рублей',
  'отправь 3 фотографии маме',
  'приняли на работу 2 человек',
  'списание на 5000 рублей за гвозди',
  'собрание в пятницу отменяется',
  'код товара 4607001234567',
  'назови 5 городов на букву А',
  `Добрый день! ${'Мы давно работаем вместе. '.repeat(20)} Просим выдать 5 дрелей Петрову со склада на объект.`,
])('«%s» books nothing', (text) => {
  // Tasks are filtered out before the comparison, which makes this weaker than the table above: a
  // task may be proposed, but any other action fails the case. The long letter at the end of the
  // table hides a real request behind repeated sentences and must not be booked either.
  const booked = parseLocalIntent(text, SHOP)?.actions.filter(({ type }) => type !== 'CREATE_TASK_DRAFT');
  expect(booked ?? []).toEqual([]);
});
