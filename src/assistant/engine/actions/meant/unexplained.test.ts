/*
 * Runs one table after another through asMeant against a small fixed set of cards, tasks and
 * people, and looks at what is held back for the person. The first table gives single calls that
 * the words do not bear out, the second gives calls that must pass untouched, and the third gives
 * several calls at once, where one may borrow a number or a name from another. The last test
 * follows money and a number that was taken back. Nearly every row rests on the names and
 * quantities of the shared records, so a change there can turn a row into another case without
 * breaking its syntax.
 */
import { expect, test } from 'vitest';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { asMeant } from './asMeant.ts';

/**
 * The section is the one shelf that the records know, and the kind is goods unless a row says
 * otherwise, as the till does with «account». The cast lets a card do with these few fields.
 */
const card = (id: string, name: string, quantity: number, kind = 'goods') =>
  ({ id, name, quantity, section_id: 'barn', kind, unit: 'шт', status: 'available' }) as Asset;

/**
 * Names overlap on purpose of the cases below: «Прилавок складной» is goods while «Собрать
 * прилавок» is work, two cards share «Ящик», and the nappies differ by a number alone. The
 * quantities count as well: 40 boxes of onions make «осталось 37» agree with a sale of 3, and «к
 * тем 40» agree with a total of 50. Семён is in no list of people, which his row needs.
 */
const RECORDS = {
  assets: [
    card('onion', 'Ящик лука', 40),
    card('beet', 'Ящик свёклы', 20),
    card('till', 'Касса', 9000, 'account'),
    card('counter', 'Прилавок складной', 30),
    card('size4', 'Подгузники 4', 90),
    card('size5', 'Подгузники 5', 80),
  ],
  sections: [{ id: 'barn', name: 'Сарай' }] as never,
  tasks: [
    { id: 'fence', title: 'Починить забор', status: 'todo', assignee_name: 'Глеб Рой' },
    { id: 'stall', title: 'Собрать прилавок', status: 'todo' },
    { id: 'gate', title: 'Забрать ворота у Мироновых', status: 'todo' },
    { id: 'photo', title: 'Чертёж навеса Орловых', status: 'todo' },
  ],
  people: ['Анна Крылова', 'Глеб Рой', 'Зоя Белых'],
  members: [],
  speaker: 'Анна Крылова',
  earlier: '',
};
const TASK = 'CREATE_TASK_DRAFT';
const EDIT_TASK = 'UPDATE_TASK_DRAFT';
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
const EDIT = 'UPDATE_ASSET_DRAFT';

/**
 * Puts a single call through asMeant. What is heard equals the text unless a row gives its own,
 * and this works because the row's extras are spread last: they replace the empty earlier message
 * and the heard text, and add the calls that were already carried out.
 */
const answer = (text: string, type: string, payload: object, more: object = {}) =>
  asMeant([{ type, payload: payload as never }], { ...RECORDS, text, heard: text, ...more });

// Each hint is a piece of the explanation that has to come back, so that a row cannot pass by
// being stopped for another reason. The wrong numbers are worked out from the words: 86400 is 12
// people times 7200, though 7200 is the whole sum, and 50 is the 40 in stock plus the 10 that
// came. An empty pattern, /^$/, stands for calls that are held back with nothing to explain. Rows
// with a fifth member are the second message of a talk, where the first one was already booked.
test.each<[text: string, type: string, payload: object, hint: RegExp, more?: object]>([
  ['Поставь Зое примерку', TASK, { title: 'Примерка', assignee_name: 'Анна Крылова, Зоя Белых' }, /Зоя Белых/],
  [
    'Глеб не успевает, забор пусть Зоя чинит',
    'UPDATE_TASK_ASSIGNEES',
    { id: 'fence', assignee_names: 'Глеб Рой', mode: 'remove' },
    /Зоя Белых/,
  ],
  ['Вернули 2 ящика лука, лишние остались', EDIT, { id: 'onion', quantity: 2 }, /всего/],
  ['Починить забор, Зое', TASK, { title: 'Починить забор', assignee_name: 'Зоя Белых' }, /уже есть/],
  ['Глеб купил гвозди', TASK, { title: 'Купить гвозди', assignee_name: 'Глеб Рой' }, /сделано/],
  ['Исправь телефон в объявлении', TASK, { title: 'Исправить телефон в объявлении' }, /изменить то, что есть/],
  [
    'тьфу, не лука, а свёклы',
    MOVE,
    { event_type: 'issued', quantity_change: 3, asset_id: 'beet' },
    /поправляет/,
    {
      earlier: 'Продали 3 ящика лука',
      heard: 'Продали 3 ящика лука',
      carriedOut: [{ type: MOVE, payload: { asset_id: 'onion' } }],
    },
  ],
  ['Навес купили, отметь пункт в прилавке', EDIT_TASK, { id: 'stall', status: 'done' }, /пункт/],
  ['Надо лук купить', 'CREATE_ASSET_DRAFT', { name: 'Лук', unit: 'кг' }, /CREATE_TASK_DRAFT/],
  ['Один ящик лука поставили на прилавок', EDIT, { id: 'onion', status: 'in_use' }, /движение/],
  ['Забор удали, отказались', 'ARCHIVE_TASKS_BATCH', { ids: ['fence', 'stall'] }, /не назвал/],
  ['Забор опять скрипит, ну да ладно', TASK, { title: 'Заменить доски', priority: 'high' }, /не поручал/],
  ['Глеб довольный ходит', TASK, { title: 'Отпуск Глеба', assignee_name: 'Глеб Рой' }, /не поручал/],
  [
    'Семён взял 3 ящика лука',
    MOVE,
    { event_type: 'issued', quantity_change: 3, asset_id: 'onion', target_location: 'Глеб Рой' },
    /другом человеке/,
  ],
  ['забор мы сами закончили, так что готово', EDIT_TASK, { id: 'fence', assignee_name: 'Анна Крылова' }, /сделана/],
  ['добавь полку «Погреб»', 'CREATE_ASSET_DRAFT', { name: 'Погреб', quantity: 1 }, /ASSET_SECTION/],
  ['Забор Глеб починил, красота', EDIT_TASK, { id: 'fence', assignee_name: 'Зоя Белых' }, /сделана/],
  ['Чиним забор, мастер внутри по локоть', EDIT_TASK, { id: 'fence', status: 'done' }, /не говорит/],
  [
    'В объявление допиши: 2 ящика лука',
    MOVE,
    { event_type: 'issued', quantity_change: 2, asset_id: 'onion' },
    /вписать/,
  ],
  ['Лук переименуй в «Лук репчатый»', EDIT, { id: 'onion', name: 'Репчатый' }, /целиком/],
  [
    'С 12 человек собрали 7200 взносов, всё в кассе',
    MOVE,
    { event_type: 'received', quantity_change: 86400, asset_id: 'till' },
    /умножать/,
  ],
  [
    '2 ящика лука не вернули, спиши',
    MOVE,
    { event_type: 'received', quantity_change: 2, asset_id: 'onion' },
    /written_off/,
  ],
  ['Забор пока не закрывай, доска отошла', EDIT_TASK, { id: 'fence', status: 'done' }, /не говорит/],
  [
    'В прилавок впиши шаг «Навес»',
    'UPDATE_TASK_RESOURCES',
    { id: 'stall', items: [{ asset_name: 'Навес' }] },
    /checklist/,
  ],
  [
    'Глеб у забора полдня с соседом болтал',
    'ADD_TASK_COMMENT',
    { id: 'fence', content: 'Глеб болтал с соседом' },
    /^$/,
  ],
  ['Хочу завести третью кошку, но денег нет', TASK, { title: 'Завести третью кошку' }, /^$/],
  [
    'Лука привезли ещё 10 ящиков, к тем 40',
    MOVE,
    { event_type: 'received', quantity_change: 50, asset_id: 'onion' },
    /прибавится/,
  ],
  [
    'Зое в среду отвезти лук на ярмарку',
    MOVE,
    { event_type: 'issued', quantity_change: 1, asset_id: 'onion' },
    /предстоит/,
  ],
  [
    'гвозди нынче дорогие',
    MOVE,
    { event_type: 'issued', quantity_change: 900, asset_id: 'till' },
    /уже записано/,
    {
      earlier: 'взяла 900 из кассы на гвозди',
      heard: 'взяла 900 из кассы на гвозди. гвозди нынче дорогие',
      carriedOut: [{ type: MOVE, payload: { event_type: 'issued', quantity_change: 900, asset_id: 'till' } }],
    },
  ],
  [
    'отлично, Глеб счастлив',
    MOVE,
    { event_type: 'issued', quantity_change: 5, asset_id: 'onion', target_location: 'Глеб Рой' },
    /уже записано/,
    {
      earlier: 'привезли 5 ящиков лука',
      heard: 'привезли 5 ящиков лука. отлично, Глеб счастлив',
      carriedOut: [{ type: MOVE, payload: { event_type: 'received', quantity_change: 5, asset_id: 'onion' } }],
    },
  ],
  [
    'Продали 2 складных прилавка',
    MOVE,
    { event_type: 'issued', quantity_change: 2, asset_id: 'beet' },
    /другую позицию/,
  ],
  ['На прилавки ушло 12 реек', MOVE, { event_type: 'issued', quantity_change: 12, asset_id: 'counter' }, /другое/],
  ['Глеб завтра отвезёт лук на ярмарку, запиши', 'REMEMBER_FACT', { title: 'Глеб завтра отвезёт лук' }, /поручение/],
  [
    'в описание задачи про забор напиши «Нужны петли»',
    'ADD_TASK_COMMENT',
    { id: 'fence', content: 'Нужны петли' },
    /UPDATE_TASK_DRAFT/,
  ],
  ['Мы должны 5000 соседу, запиши', 'REMEMBER_FACT', { title: 'Должны соседу 5000' }, /долг/],
])(
  'what the whole answer would do is shown first where «%s» does not explain it',
  (text, type, payload, hint, more) => {
    // Hints are joined with commas before matching, so one pattern may meet any of them. The
    // pattern /^$/ accepts no hints, and also a single hint that is empty.
    const { actions, hints, question } = answer(text, type, payload, more);
    // For an empty list this is true, so a call that was dropped altogether counts as held back,
    // with no question needed. If some are left, each must carry the flag, or there must be a
    // question.
    const isAsked = actions.every((action) => action.payload._to_confirm === true);
    // Both results are compared in one go, so a failure shows the hint and whether anything was
    // asked side by side.
    expect([hints.join(), isAsked || question !== null]).toEqual([expect.stringMatching(hint), true]);
  },
);

// The other side of the table above: without these rows, asking about everything would pass. The
// dates agree with each other, as 8 May 2030 is a Wednesday and the 7th is «завтра» for somebody
// who speaks on Monday the 6th. No current day is handed over here, so the rows depend on none. A
// count of 38 against 40 in the records is also fine, since «пересчитали» explains the difference.
test.each<[text: string, type: string, payload: object]>([
  [
    'Зое на завтра собрать яблоки',
    TASK,
    { title: 'Собрать яблоки', assignee_name: 'Зоя Белых', due_date: '2030-05-07' },
  ],
  [
    'Напомни позвонить Орловым по навесу',
    TASK,
    { title: 'Позвонить Орловым по навесу', assignee_name: 'Анна Крылова' },
  ],
  [
    'Новый заказ: в среду забрать ворота у Петренко',
    TASK,
    { title: 'Забрать ворота у Петренко', due_date: '2030-05-08' },
  ],
  ['Глеб починил забор, доски у Зои', EDIT_TASK, { id: 'fence', status: 'done' }],
  ['Лук пересчитали, 38 ящиков', EDIT, { id: 'onion', quantity: 38 }],
  ['Глеб продал 3 ящика лука, осталось 37', MOVE, { event_type: 'issued', quantity_change: 3, asset_id: 'onion' }],
])('«%s» explains all of it', (text, type, payload) => {
  const { actions, hints } = answer(text, type, payload);
  // One undefined in the list asks for exactly one action left, with no flag at all: a flag of
  // false would fail, and so would a dropped or an added call.
  expect([hints, actions.map((action) => action.payload._to_confirm)]).toEqual([[], [undefined]]);
});

// Here each call may look right alone, and only the pair is wrong. «Луковых 10 и свекольных 15»
// has both numbers and both goods, but crosswise; 20 boxes that came are also taken from the till
// as 20 of money. The last row has null for a hint: «по 20» gives one number to two goods, and
// must not be taken for a number used twice.
test.each<[text: string, actions: [type: string, payload: object][], hint: RegExp | null]>([
  [
    'забор готов',
    [
      [EDIT_TASK, { id: 'fence', status: 'done' }],
      [EDIT_TASK, { id: 'stall', status: 'done' }],
    ],
    /не назвал/,
  ],
  [
    'привезли 20 ящиков лука',
    [
      [MOVE, { event_type: 'received', quantity_change: 20, asset_id: 'onion' }],
      [MOVE, { event_type: 'issued', quantity_change: 20, asset_id: 'till', asset_kind: 'cash' }],
    ],
    /дважды/,
  ],
  [
    'Глеб взял 2 ящика лука на прилавок',
    [
      [MOVE, { event_type: 'issued', quantity_change: 2, asset_id: 'onion', target_location: 'Глеб Рой' }],
      [EDIT_TASK, { id: 'stall', status: 'done' }],
    ],
    /не говорит|не обо всей/,
  ],
  [
    'привезли ящики: луковых 10 и свекольных 15',
    [
      [MOVE, { event_type: 'received', quantity_change: 15, asset_id: 'onion' }],
      [MOVE, { event_type: 'received', quantity_change: 10, asset_id: 'beet' }],
    ],
    /перепутаны/,
  ],
  [
    'пришли подгузники: 40 четвёрок и 50 пятёрок',
    [
      [MOVE, { event_type: 'received', quantity_change: 50, asset_id: 'size4' }],
      [MOVE, { event_type: 'received', quantity_change: 40, asset_id: 'size5' }],
    ],
    /перепутаны/,
  ],
  [
    'Зое завтра встретить Лариных, а в среду проводить их',
    [
      [TASK, { title: 'Встретить Лариных', assignee_name: 'Зоя Белых', due_date: '2030-05-07' }],
      [TASK, { title: 'Проводить Лариных', due_date: '2030-05-08' }],
    ],
    /одному человеку/,
  ],
  [
    'поставь на завтра две задачи: вымыть окна и забрать визитки',
    [
      [TASK, { title: 'Вымыть окна', due_date: '2030-05-07' }],
      [TASK, { title: 'Забрать визитки' }],
    ],
    /due_date/,
  ],
  [
    'новый товар: цепная смазка, 6 штук, стоит в сарае',
    [
      ['CREATE_ASSET_DRAFT', { name: 'Цепная смазка', quantity: 6 }],
      [TASK, { title: 'Поставить смазку в сарай' }],
    ],
    /не поручал/,
  ],
  [
    'привезли по 20 ящиков лука и свёклы',
    [
      [MOVE, { event_type: 'received', quantity_change: 20, asset_id: 'onion' }],
      [MOVE, { event_type: 'received', quantity_change: 20, asset_id: 'beet' }],
    ],
    null,
  ],
])('what changes beside something else has words and a number of its own: «%s»', (text, actions, hint) => {
  const given = actions.map(([type, payload]) => ({ type, payload: payload as never }));
  // Only the hints are checked in this table, so a row says nothing about a question or a flag on
  // the calls.
  const { hints } = asMeant(given, { ...RECORDS, text, heard: text });
  // Null asks for an empty string, which a stray hint of any wording would break.
  expect(hints.join()).toEqual(hint ? expect.stringMatching(hint) : '');
});

test('money has come only if the words say so, and of a number that was taken back the last one counts', () => {
  // The same receipt goes with different words below, so whatever differs in the results comes
  // from the text.
  const received = { event_type: 'received', asset_id: 'till', asset_kind: 'cash', quantity_change: 3000 };
  // «Налом» tells how it was paid and not that money came in, while «положила в кассу» does tell
  // it.
  expect(answer('бензин 3000 налом', MOVE, received).actions[0].payload._to_confirm).toBe(true);
  expect(answer('сдачу 3000 положила в кассу', MOVE, received).actions[0].payload._to_confirm).toBeUndefined();

  // Two receipts of the same goods that differ in the number alone, as a model may send both the
  // first number and the corrected one.
  const come = (quantity_change: number) => ({
    type: MOVE,
    payload: { event_type: 'received', quantity_change, asset_id: 'onion' } as never,
  });
  // A receipt that the words turn into an expense is shown, too.
  const turned = answer('залила бензина на 3000, платила наличными', MOVE, received).actions[0].payload;
  expect(turned).toMatchObject({ event_type: 'issued', _to_confirm: true });
  // «Наличка» is no name of goods, and comes in as it was sent.
  const named = { event_type: 'received', asset_name: 'наличка', quantity_change: 3000 };
  // There is no asset_id here, only a name, so the direction has to survive without a card to go
  // by.
  expect(answer('за лук занесли 3000 наличкой', MOVE, named).actions[0].payload.event_type).toBe('received');

  const text = 'привезли 40 ящиков лука, ой нет, 45';
  const { actions } = asMeant([come(40), come(45)], { ...RECORDS, text, heard: text });
  // The receipt of 40 has to be gone, and not merely flagged: both together would book 85 boxes.
  expect(actions.map(({ payload }) => payload.quantity_change)).toEqual([45]);
});
