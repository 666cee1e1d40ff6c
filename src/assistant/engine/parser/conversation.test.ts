/*
 * Plays whole dialogues against the records of a café: an order that lacks something, the question
 * it raises, the answer, and at times a correction or a change of subject. `converse` gives a
 * `say` that remembers what was said before, so the order of calls matters and a new `converse`
 * starts afresh. Most tests look at the last reply only: its actions when the order is complete,
 * or its text when another question should follow. Later groups cover when a question ends, how a
 * proposal is replaced, and what changes without a network.
 */
import { expect, test } from 'vitest';
import type { Asset, AssetSection, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { needsConfirmation } from '../actions/confirmation.ts';
import { sanitizeAssistantReply } from '../actions/sanitizeReply.ts';
import { converse } from '../testing/converse.ts';
import type { IntentContext } from './intentTypes.ts';

/**
 * A card in ₽ becomes an account and the rest goods, so the unit alone decides whether money or
 * stock orders can find it.
 */
const card = (id: string, name: string, unit = 'шт', section_id: string | null = null) =>
  ({ id, name, unit, kind: unit === '₽' ? 'account' : 'goods', status: 'available', section_id }) as Asset;

/**
 * The records are ambiguous on purpose: two glasses that differ by a number, trays of one name on
 * two shelves, two tasks that begin with «Заказать», two accounts and two Annas. The fixed clock
 * shows 10:00 on Sunday, 27 December in Moscow. That makes «пятница» 1 January of the next year,
 * and a due date of 15:00Z is 18:00 local time.
 */
const CAFE: IntentContext = {
  workspaceId: 'ws',
  now: new Date('2026-12-27T07:00:00Z'),
  timeZone: 'Europe/Moscow',
  sections: [{ id: 's1', name: 'Кухня' } as AssetSection, { id: 's2', name: 'Витрина' } as AssetSection],
  assets: [
    card('c1', 'Стакан 250', 'шт', 's1'),
    card('c2', 'Стакан 350', 'шт', 's1'),
    card('c3', 'Мука', 'кг', 's1'),
    card('c4', 'Скатерть', 'шт', 's1'),
    card('c5', 'Поднос', 'шт', 's1'),
    card('c6', 'Поднос', 'шт', 's2'),
    card('c7', 'Молоко', 'л', 's1'),
    card('m1', 'Сейф', '₽'),
    card('m2', 'Терминал', '₽'),
  ],
  events: [{ id: 'e1', event_type: 'issued', quantity_change: 2, asset_name: 'Скатерть' } as InventoryEvent],
  tasks: [
    { id: 't1', title: 'Заказать муку' },
    { id: 't2', title: 'Заказать сахар' },
  ],
  people: ['Глеб Ким', 'Рустам Алиев', 'Анна Белова', 'Анна Чернова'],
  assignees: ['Глеб Ким', 'Рустам Алиев', 'Анна Белова', 'Анна Чернова'].map((name) => ({
    id: name,
    label: name,
    name,
  })),
};

/**
 * Stands for a list of exactly one action whose payload has at least these fields. It returns an
 * array so that two can be spread into one list where a card and its movement are expected.
 */
const payload = (fields: object) => [expect.objectContaining({ payload: expect.objectContaining(fields) })];

// A string in the third column is the next question, an object the payload of the finished order.
// Amounts are taken in the unit of the card: milk is kept in litres, so «500 мл» is asked about
// and «0,5» books 0.5. «Со склада» ends up as «Кухня», the shelf where the tablecloth's card lies.
// For «олегу и глебу» the answer «рустам» replaces only the unknown Олег, and Глеб stays.
test.each([
  ['спиши 2 скатерти', 'с кухни', 'Укажи причину списания «Скатерть».'],
  ['спиши 2 скатерти с кухни', 'прожгли утюгом', { note: 'прожгли утюгом', quantity_change: 2 }],
  ['спиши 1 поднос с витрины', 'сломался', { asset_id: 'c6', note: 'сломался' }],
  ['выдай 3 стакана с кухни на выезд', 'Стакан 350', { asset_id: 'c2', quantity_change: 3 }],
  ['выдай 3 стакана с кухни на выезд', 'второй', { asset_id: 'c2' }],
  ['выдай 3 стакана с кухни на выезд', '250', { asset_id: 'c1' }],
  ['выдай 3 подноса на выезд', 'который на витрине', 'Откуда выдаём «Поднос»?'],
  ['выдай 2 скатерти на выезд', 'с кухни', { source_location: 'Кухня', target_location: 'выезд' }],
  ['выдай 2 скатерти на выезд', 'со склада', { source_location: 'Кухня', target_location: 'выезд' }],
  ['выдай 2 скатерти с кухни смирновой', 'смирновой', { source_location: 'Кухня', target_location: 'смирновой' }],
  ['выдай 2 скатерти с кухни', 'Рустаму', { source_location: 'Кухня', target_location: 'Рустаму' }],
  ['выдай 2 скатерти', 'с кухни Рустаму', { source_location: 'Кухня', target_location: 'Рустаму' }],
  ['выдай 2 скатерти', 'с кухни на выезд', { source_location: 'Кухня', target_location: 'выезд' }],
  ['выдай скатерть с кухни на выезд', 'четыре', { quantity_change: 4 }],
  ['выдай 500 мл молока с кухни на выезд', '0,5', { asset_id: 'c7', quantity_change: 0.5 }],
  ['выдай 2 мешка муки с кухни на выезд', '50 кг', { quantity_change: 50 }],
  ['выдай 3 подноса рустаму', 'с витрины', 'Откуда выдаём «Поднос»?'],
  ['пришло 10 скатертей', 'на кухню', { event_type: 'received', target_location: 'Кухня' }],
  ['пришло 10 скатертей', 'на склад', { event_type: 'received', target_location: 'Кухня' }],
  ['срок задачи заказать муку', '29 декабря', { id: 't1', due_date: '2026-12-29T15:00:00.000Z' }],
  ['срок задачи заказать муку', 'пятница', { id: 't1', due_date: '2027-01-01T15:00:00.000Z' }],
  ['закрой задачу заказать', 'сахар', { id: 't2', status: 'done' }],
  ['поставь Олегу задачу помыть окна', 'Глеб', { assignee_name: 'Глеб Ким', title: 'Помыть окна' }],
  ['поставь Анне задачу помыть окна', 'Чернова', { assignee_name: 'Анна Чернова' }],
  ['поставь оле задачу помыть окна', 'Глеб', { assignee_name: 'Глеб Ким', title: 'Помыть окна' }],
  ['поставь Анне задачу помыть окна', 'второй', { assignee_name: 'Анна Чернова' }],
  ['поставь олегу и глебу задачу помыть окна', 'рустам', { assignee_name: 'Глеб Ким, Рустам Алиев' }],
  ['приход 500 руб', 'в сейф', { asset_id: 'm1', quantity_change: 500, event_type: 'received' }],
  ['расход 700 такси', 'да', 'С какого счёта: Сейф, Терминал?'],
  ['исправь последнюю выдачу', 'количество 5', { id: 'e1', quantity_change: 5 }],
  ['исправь последний приход на 8', 'пришло 3 скатерти', 'Куда принять «Скатерть»?'],
  ['исправь выдачу скатертей', '5', { id: 'e1', quantity_change: 5 }],
  ['у нас проблема: течёт кран', 'да', { title: 'Течёт кран' }],
  ['сломалась печь', 'да', { title: 'Сломалась печь' }],
  ['Списать со склада:', '2 скатерти, порвались', { event_type: 'written_off', quantity_change: 2, note: 'порвались' }],
])('«%s», answered «%s»', (order, answer, expected) => {
  const say = converse(CAFE);
  const question = say(order);
  // The first message may not propose anything yet, or the user could confirm an order with a gap
  // in it.
  expect(question?.actions).toEqual([]);
  // As the user and the history get it.
  expect(sanitizeAssistantReply(question?.say, [], 'auto', order)).toBe(question?.say);
  const result = say(answer);
  // Ends the run here, since a reply that asks again has no actions to compare.
  if (typeof expected === 'string') return expect(result?.say).toBe(expected);
  expect(result?.actions).toEqual(payload(expected));
  // With a network each action waits for the user's consent, even after the dialogue has settled
  // all the details.
  expect(result?.actions.every(needsConfirmation)).toBe(true);
});

// Flour is kept in kg, so «700 грамм» and «3 мешка» lead to a question rather than a conversion,
// while «полтора килограмма» is already in the right unit and gives 1.5. Of «с 10 кг на 12,5 кг»
// the second number counts. «Забрал один из поставщиков» contains a number word, too, but is a
// note.
test.each([
  ['исправь последний приход на 700 грамм', '«Мука» ведём в кг. Сколько это в кг?'],
  ['исправь последний приход на 3 мешка', '«Мука» ведём в кг. Сколько это в кг?'],
  ['исправь последний приход: количество 3 мешка', '«Мука» ведём в кг. Сколько это в кг?'],
  ['исправь последний приход с 10 кг на 12,5 кг', { quantity_change: 12.5 }],
  ['исправь последний приход с мукой на 8 кг', { quantity_change: 8 }],
  ['исправь последний приход на полтора килограмма', { quantity_change: 1.5 }],
  ['исправь последнюю операцию с мукой: 1 кг', { quantity_change: 1 }],
  ['исправь последний приход: забрал один из поставщиков', { note: 'забрал один из поставщиков' }],
])('«%s»: a correction counts as an order does', (text, expected) => {
  const flour = { event_type: 'received', quantity_change: 10, asset_id: 'c3', asset_name: 'Мука' };
  const say = converse({ ...CAFE, events: [{ id: 'e2', ...flour } as InventoryEvent] });
  const result = say(text);
  if (typeof expected === 'string') {
    expect(result?.say).toBe(expected);
    // The answer is taken as kilograms and belongs to the event being corrected, hence the `id` of
    // that event and no new movement.
    return expect(say('0,7')?.actions).toEqual(payload({ id: 'e2', quantity_change: 0.7 }));
  }
  // Compares the whole payload, so a correction that also carried over an unchanged quantity, note
  // or place would fail.
  expect(result?.actions.map(({ payload }) => payload)).toEqual([{ id: 'e2', ...expected }]);
});

// A question about a reason takes almost any words. These are commands about earlier records, and
// must not be stored as the note of the tablecloths.
test.each(['удали последнюю операцию', 'отмени последнюю операцию', 'исправь количество на 3'])(
  '«%s» is no reason for a write-off',
  (text) => {
    const say = converse(CAFE);
    expect(say('спиши 2 скатерти с кухни')?.say).toMatch(/^Укажи причину/);
    // The fallback to an empty list lets both a null reply and a reply without actions pass; what
    // matters is that nothing is proposed.
    expect(say(text)?.actions ?? []).toEqual([]);
  },
);

// With no section to look up, the place is written as «Склад», where the same answer in the full
// café gives «Кухня».
test('Where there are no shelves, «со склада» is an answer too', () => {
  const say = converse({ ...CAFE, sections: [] });
  say('выдай 2 скатерти на выезд');
  expect(say('со склада')?.actions).toEqual(payload({ source_location: 'Склад', target_location: 'выезд' }));
});

// «10 тыс» has to come out as 10000, and «за банкет» as the note without its preposition. «Сейф»
// and «Терминал» are found by name, though neither order says «счёт» or «касса».
test.each([
  ['внеси 10 тыс на терминал за банкет', { asset_id: 'm2', quantity_change: 10_000, note: 'банкет' }],
  ['сними 1200 с терминала', { asset_id: 'm2', quantity_change: 1200, event_type: 'issued' }],
  ['выплати 5000 руб из сейфа Рустаму', { asset_id: 'm1', target_location: 'Рустаму' }],
])('«%s»: the account is known by its name, and the member by theirs', (order, expected) => {
  expect(converse(CAFE)(order)?.actions).toEqual(payload(expected));
});

// There is no card for these goods, so the order is held until its section and name are known. A
// name that can be put in its dictionary form needs no second question: «белых салфеток» becomes
// «Белые салфетки». For «соли» the name is asked as well. The last row answers with a complete
// order to add a card, which settles both at once.
test.each([
  ['выдай 10 кренделей с кухни Рустаму', ['на кухню'], 'Крендели', 10],
  ['выдай 10 кренделей Рустаму с кухни', ['на кухню'], 'Крендели', 10],
  ['выдай 8 белых салфеток с кухни Рустаму', ['кухня'], 'Белые салфетки', 8],
  ['выдай 2 кг соли с кухни Рустаму', ['кухня', 'соль'], 'Соль', 2],
  ['выдай 3 кг ржаной муки с кухни Рустаму', ['Добавь позицию Мука ржаная в раздел Кухня'], 'Мука ржаная', 3],
])('%s: the card is made with its movement once section and name are known', (order, answers, name, quantity) => {
  const say = converse(CAFE);
  expect(say(order)?.say).toMatch(/пока нет на складе/);
  // The card must come first, as the movement refers to it by the same name. The quantity and
  // receiver are those of the first message, not of the answers.
  expect(answers.map(say).at(-1)?.actions).toEqual([
    ...payload({ name, section_id: 's1' }),
    ...payload({ asset_name: name, quantity_change: quantity, target_location: 'Рустаму' }),
  ]);
});

// One name is unclear, yet both items wait: the answer «ведро» releases two cards, with the 10 and
// the 5 still attached to the right goods.
test('goods that are added by number are called as their cards would be', () => {
  const say = converse(CAFE);
  expect(say('добавь товар 10 кренделей и 5 вёдер в раздел Кухня')?.say).toBe(
    'Как назвать позицию «вёдер» в карточке?',
  );
  expect(say('ведро')?.actions).toEqual([
    ...payload({ name: 'Крендели', quantity: 10 }),
    ...payload({ name: 'Ведро', quantity: 5 }),
  ]);
});

// An open question for a name would accept nearly any text. The café has no debts, so this order
// can't be carried out, but it must get its own reply about the debt and not become the name of
// the buckets.
test('an order that can only be refused is not taken for the name that was asked for', () => {
  const say = converse(CAFE);
  expect(say('добавь товар 5 вёдер в раздел Кухня')?.say).toMatch(/^Как назвать/);
  expect(say('погаси долг Сомову 400')).toMatchObject({ say: expect.stringMatching(/долг/i), actions: [] });
});

// Both shelves have a card called «Поднос». The goods leave c5 in the kitchen, and `_arrives_on`
// names c6 on the other shelf, so no third card is needed. The copies get a quantity of 5, enough
// for the 2 that move.
test('goods with a card on both shelves leave one and come to the other', () => {
  const cafe = { ...CAFE, assets: CAFE.assets.map((item) => ({ ...item, quantity: 5 })) };
  expect(converse(cafe)('перемести 2 подноса с кухни на витрину')?.actions).toEqual(
    payload({ event_type: 'transferred', asset_id: 'c5', quantity_change: 2, _arrives_on: 'c6' }),
  );
});

// The card starts at 0 and the receipt follows as its own event; with an opening quantity the same
// goods would be counted twice.
test('new goods that come in lie where their card is made', () => {
  const say = converse(CAFE);
  say('пришло 10 салфеток');
  expect(say('кухня')?.actions).toEqual([
    ...payload({ section_id: 's1', quantity: 0 }),
    ...payload({ event_type: 'received', target_location: 'Кухня' }),
  ]);
});

// «Стакан» fits both cards, so the same question comes again and stays open. After that the place
// in the list and the number in the name must lead to the same card, and the dialogue goes on to
// the shelf and the reason.
test.each(['первый', '250'])('several questions are answered one after the other, the first with «%s»', (choice) => {
  const say = converse(CAFE);
  expect(say('спиши 3 стакана')?.say).toBe('Какая позиция: Стакан 250, Стакан 350?');
  expect(say('стакан')?.say).toBe('Какая позиция: Стакан 250, Стакан 350?');
  expect(say(choice)?.say).toBe('Откуда списать «Стакан 250»?');
  expect(say('кухня')?.say).toBe('Укажи причину списания «Стакан 250».');
  expect(say('бой')?.actions).toEqual(payload({ asset_id: 'c1', source_location: 'Кухня', note: 'бой' }));
});

// «Второй» counts in the sorted list that `inOrder` makes, not in the order of the records:
// «Терминал» comes after «Сейф» whichever is stored first.
test('an answer means what the question has named, in whatever order the records come next time', () => {
  // A shallow copy, because its lists are swapped during the dialogue and the shared `CAFE` must
  // stay as it is for the other tests.
  const cafe = { ...CAFE };
  const say = converse(cafe);
  for (const [order, answer, expected] of [
    ['выдай 3 стакана с кухни рустаму', 'второй', { asset_id: 'c2' }],
    ['приход 500 руб', 'второй', { asset_id: 'm2' }],
    ['закрой задачу заказать', 'вторая', { id: 't2' }],
    ['поставь Анне задачу помыть окна', 'второй', { assignee_name: 'Анна Чернова' }],
  ] as const) {
    say(order);
    // `toReversed` returns a new list and leaves the old one alone. The reversal lasts into the
    // next round, so the first question is asked in the original order and answered in the
    // reversed one, the second the other way round.
    cafe.assets = cafe.assets.toReversed();
    cafe.tasks = cafe.tasks?.toReversed();
    cafe.assignees = cafe.assignees?.toReversed();
    expect(say(answer)?.actions).toEqual(payload(expected));
  }
});

// Bare refusals and longer ones have to work alike. «Не списывай ничего» holds the verb of a
// write-off and must not be read as one, nor as the reason that was asked for.
test.each([
  ...['нет', 'я передумал', 'стой', 'Не надо', 'отмена!'],
  ...['нет, не записывай', 'ладно, отмена', 'не списывай ничего', 'лучше не надо'],
])('«%s» ends the question', (word) => {
  const say = converse(CAFE);
  say('спиши 2 скатерти с кухни');
  expect(say(word)).toMatchObject({ actions: [], say: 'Хорошо, ничего не записываю.' });
  // Would have been a valid reason a moment ago; after the refusal there is no order left for it
  // to complete.
  expect(say('порвались')?.actions ?? []).toEqual([]);
});

// `_replaces` marks a proposal that takes the place of an earlier one. A correction that comes
// while a question is still open, such as «ой, то есть 3», changes the order before anything was
// proposed. As fields are matched as a subset, a row that doesn't list the mark doesn't rule it
// out. «Нет, 9» after «7 тысяч» means 9000, whereas «9000» is taken as written; «нет, в 14» keeps
// the 29th and gives 11:00Z, which is 14:00 in Moscow.
test.each([
  ['выдай 2 скатерти с кухни', ['да', 'рустаму'], { target_location: 'рустаму' }],
  ['выдай 2 скатерти с кухни', ['рустаму', 'нет, глебу'], { target_location: 'глебу', _replaces: true }],
  ['выдай 2 скатерти с кухни', ['рустаму', 'Глебу, а не Рустаму'], { target_location: 'Глебу' }],
  ['спиши 2 стакана с кухни', ['250', 'ой, 350', 'нет крышки'], { asset_id: 'c2', note: 'нет крышки' }],
  ['срок задачи заказать муку', ['29 декабря', 'точнее, 30 декабря'], { due_date: '2026-12-30T15:00:00.000Z' }],
  ['исправь последнюю выдачу', ['с кухни на витрину'], { source_location: 'Кухня', target_location: 'Витрина' }],
  ['выдай 2 скатерти', ['рустаму', 'с кухни', 'нет, глебу'], { source_location: 'Кухня', target_location: 'глебу' }],
  ['срок задачи заказать муку', ['29 декабря в 12', 'нет, в 14'], { due_date: '2026-12-29T11:00:00.000Z' }],
  ['выдай 2 скатерти с кухни', ['рустаму', 'глебу'], { target_location: 'глебу', _replaces: true }],
  ['поставь Олегу задачу помыть окна', ['Глеб', 'не Глеб, а Рустам'], { assignee_name: 'Рустам Алиев' }],
  ['спиши 2 скатерти с кухни', ['ой, то есть 3', 'порвались'], { quantity_change: 3, note: 'порвались' }],
  ['спиши 2 скатерти с кухни', ['не 2, а 3', 'порвались'], { quantity_change: 3, note: 'порвались' }],
  ['выдай скатерти с кухни', ['сорок', 'рустаму', 'не сорок, а пятьдесят'], { quantity_change: 50, _replaces: true }],
  ['выдай 2 стакана 250 с кухни', ['не стаканы 250, а скатерти', 'глебу'], { asset_id: 'c4', quantity_change: 2 }],
  ['расход 700 такси', ['да', 'сейф', 'нет, 900'], { quantity_change: 900, asset_id: 'm1', _replaces: true }],
  ['расход 7 тысяч такси', ['да', 'сейф', 'на самом деле 9000'], { quantity_change: 9000, _replaces: true }],
  ['расход 7 тысяч такси', ['да', 'сейф', 'нет, 11 тысяч'], { quantity_change: 11_000, _replaces: true }],
  ['расход 7 тысяч такси', ['да', 'сейф', 'нет, 9'], { quantity_change: 9000, _replaces: true }],
  // The first proposal waits while the question is asked again.
  ['выдай 2 скатерти', ['с кухни глебу', 'нет, рустаму', 'с кухни'], { target_location: 'рустаму', _replaces: true }],
  ['спиши 2 скатерти с кухни, порвались', ['нет, 3'], { quantity_change: 3, _replaces: true }],
  // A whole order takes the place of the last one, and is no reason of it.
  ['спиши 2 скатерти с кухни, порвались', ['нет, выдай 3 кг муки глебу с кухни'], { asset_id: 'c3', _replaces: true }],
  ['спиши 2 скатерти с кухни', ['порвались', 'нет, выдай 3 кг муки глебу с кухни'], { target_location: 'глебу' }],
])('«%s» goes on through %j', (order, messages, expected) => {
  const say = converse(CAFE);
  say(order);
  // Replies before the last are not checked here, so a row that fails may have gone wrong at an
  // earlier message.
  expect(messages.map(say).at(-1)?.actions).toEqual(payload(expected));
});

// Each second message is about something else and closes the question. The third would have
// answered it, and must now be left unread rather than complete an order the user has moved on
// from.
test.each([
  ['выдай скатерть с кухни рустаму', 'сокол улетел', '4'],
  ['выдай 2 скатерти с кухни', 'сколько у нас муки?', 'рустаму'],
  ['выдай 2 скатерти с кухни', 'спасибо', 'рустаму'],
  ['выдай 2 скатерти с кухни', 'создай задачу: купить скатерти', 'рустаму'],
  ['срок задачи заказать муку', 'создай задачу: купить ёлку 30 декабря', '29 декабря'],
  ['выдай 3 стакана с кухни рустаму', 'как дела?', 'второй'],
  ['закрой задачу заказать', 'закрой все задачи', 'сахар'],
  ['выдай 2 скатерти рустаму', 'покажи остатки', 'с кухни'],
])('the question about «%s» is over with «%s», and «%s» answers it no more', (order, other, late) => {
  const say = converse(CAFE);
  const question = say(order)?.say;
  // Makes sure that a question was really asked; otherwise the checks below could pass with
  // nothing to forget.
  expect(question).toMatch(/\?$|^Уточни/);
  expect(say(other)?.say).not.toBe(question);
  // Null, not just a reply without actions: the late word means nothing by itself, and the parser
  // leaves it to others.
  expect(say(late)).toBeNull();
  // The same order can be given anew and starts from its first question, so closing it has left no
  // trace.
  expect(say(order)?.say).toBe(question);
});

// A proposal stays open to correction, and these texts come right after one. «Отмени всё это» and
// a remark about tomorrow could pass for a new value, but must not produce a changed proposal.
test.each([
  ['исправь последнюю выдачу', 'количество 5', 'что уходило на этой неделе?'],
  ['исправь последнюю выдачу', 'количество 5', 'отмени всё это'],
  ['срок задачи заказать муку', '29 декабря', 'завтра приедет мастер'],
  ['спиши 2 скатерти с кухни', 'порвались', 'расскажи анекдот'],
])('after «%s» and «%s», «%s» corrects nothing', (order, answer, text) => {
  const say = converse(CAFE);
  say(order);
  // Without exactly one proposal at this point there would be nothing for the next message to
  // correct.
  expect(say(answer)?.actions).toHaveLength(1);
  expect(say(text)?.actions ?? []).toEqual([]);
});

// A typed «да» does not carry out a proposal; the reply asks to confirm or reject it. A refusal
// gives no actions either, and says so.
test.each([
  ['да', 'подтвердите или отклоните'],
  ['нет', 'ничего не записываю'],
  ['не надо', 'ничего не записываю'],
])('«%s» to a proposal', (word, answer) => {
  const say = converse(CAFE);
  ['выдай 2 скатерти с кухни', 'Рустаму'].forEach(say);
  expect(say(word)).toMatchObject({ actions: [], say: expect.stringContaining(answer) });
});

// Without a network the order is carried out as soon as «Рустаму» completes it. A corrected copy
// would book the tablecloths a second time, so the later messages get an explanation instead of a
// replacement. Two corrections in a row are sent, as the second must not slip through after the
// first.
test('what is written already is not written again with another answer', () => {
  const say = converse({ ...CAFE, offline: true });
  say('выдай 2 скатерти с кухни');
  say('Рустаму');
  say('нет, 3');
  const reply = say('нет, Глебу');
  expect(reply).toMatchObject({ actions: [], say: expect.stringMatching(/^Прежнее поручение уже в учёте/) });
  // The reply speaks of something already recorded but has no actions of its own, and still has to
  // reach the user unchanged.
  expect(sanitizeAssistantReply(reply?.say, [])).toBe(reply?.say);
});

// Just the type of the first action is compared, and undefined stands for no action at all. «Ой,
// не 2 а 3» does alter the order, but gives no reason, so there is still nothing to propose. A
// receiver is not «две штуки» or «подносы», although a name could be any word.
test.each([
  ['спиши 2 скатерти с кухни', 'создай задачу: купить скатерти', 'CREATE_TASK_DRAFT'],
  ['спиши 2 скатерти с кухни', 'сколько осталось скатертей?', undefined],
  ['спиши 2 скатерти с кухни', 'спасибо', undefined],
  ['спиши 2 скатерти с кухни', 'ой, не 2 а 3', undefined],
  ['выдай 2 скатерти с кухни', 'уже сам', undefined],
  ['выдай 2 скатерти с кухни', 'две штуки', undefined],
  ['выдай 2 скатерти с кухни', 'подносы', undefined],
  ['выдай 2 скатерти с кухни', 'два подноса', undefined],
  ['выдай 2 скатерти с кухни', 'как дела', undefined],
])('after «%s», «%s» is no answer', (order, text, type) => {
  const say = converse(CAFE);
  say(order);
  expect(say(text)?.actions[0]?.type).toBe(type);
});

// No consent is asked for offline, so a vague «кому-нибудь» may not count as a receiver: it would
// be written at once.
test('without a network only an exact answer counts, and is carried out', () => {
  const offline = { ...CAFE, offline: true };
  const say = converse(offline);
  say('выдай 2 скатерти с кухни');
  expect(say('кому-нибудь')?.actions ?? []).toEqual([]);
  // A second dialogue, so that the exact answer is tried on a fresh question and not on what the
  // vague one has left behind.
  const again = converse(offline);
  again('выдай 2 скатерти с кухни');
  const result = again('Рустаму');
  expect(result?.actions).toEqual(payload({ target_location: 'Рустаму' }));
  expect(result?.actions.some(needsConfirmation)).toBe(false);
});

// Section and name are asked one after the other as with a network, and the last answer gives the
// card and then its movement, with the 10 from the first message.
test('without a network new goods are named, too', () => {
  const say = converse({ ...CAFE, offline: true });
  ['пришло 10 кг соли', 'кухня'].forEach(say);
  expect(say('соль')?.actions).toMatchObject([{ payload: { name: 'Соль' } }, { payload: { quantity_change: 10 } }]);
});

// A pattern that tries each way to split a run of blanks would take far too long on 80,000 of
// them. Both the order and the answer are padded, since they are read by different patterns, and
// the place and receiver still have to be found.
test('thousands of blanks hold nobody up', () => {
  const say = converse(CAFE);
  expect(say(`выдай 2 скатерти${' '.repeat(80_000)}с кухни`)?.awaitsAnswer).toBe(true);
  expect(say(`${'\n'.repeat(80_000)}на выезд`)?.actions).toEqual(payload({ source_location: 'Кухня' }));
});
