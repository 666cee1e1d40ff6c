/*
 * Plays whole conversations against a scripted model and checks what they leave in the stock, the
 * tills and the tasks. A test queues the model's answers in `scene.model.replies`, sends what a
 * person says, confirms or counts the waiting cards, then reads the tables or the transcript. The
 * stories run along three ways that have to end in the same books; many of the later tests settle
 * which waiting card a new sentence replaces. Answers are queued before the sentence that uses
 * them, in the order of use.
 */
import { randomUUID } from 'node:crypto';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { calls, words } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import { chatScene, ids, type OpenChat } from '../testing/chatScene.ts';

const scene = await chatScene();
/**
 * Made once for the module, while the rows under these ids are inserted again before each test, so
 * the scene has to be without them by then.
 */
const [garage, oars, sameOars] = Array.from({ length: 3 }, () => randomUUID() as string);

beforeEach(async () => {
  await scene.insert('asset_sections', [{ id: garage, name: 'Гараж' }]);
  // The same goods in two places under two spellings. A transfer to the garage has to add to the
  // row there (1 + 2 = 3) and not open a third one, and the different names keep both rows apart
  // in `balances`.
  await scene.insert('assets', [
    { id: oars, name: 'Весло', quantity: 6, unit: 'шт', section_id: ids.shelf },
    { id: sameOars, name: 'Вёсла', quantity: 1, unit: 'шт', section_id: garage },
  ]);
});

/**
 * One action the model asks for. An answer may hold several that point to each other, by name or
 * by a `client_ref` that another call repeats as `asset_ref`.
 */
type Call = [type: string, payload: Record<string, unknown>];
/**
 * `more` says which item is meant: by `asset_id`, by `asset_name`, or by an `asset_ref` to an item
 * created in the same answer.
 */
const received = (quantity_change: number, more: object): Call => [
  'CREATE_INVENTORY_EVENT_DRAFT',
  { event_type: 'received', quantity_change, ...more },
];
const issued = (quantity_change: number, more: object): Call => [
  'CREATE_INVENTORY_EVENT_DRAFT',
  { event_type: 'issued', quantity_change, ...more },
];

interface Story {
  said: string;
  answer: Call[];
  /** What the stock and the tills hold afterwards, where that differs. */
  changed: Record<string, number | string>;
  /**
   * Rows added to `inventory_events`, not calls in the answer: a transfer is one call and two
   * rows, while a debt or an item created with its quantity adds none.
   */
  movements: number;
}

/**
 * Each story has its own trap. «Каски» has to find the «Каска» created beside it: 11 - 2 = 9. The
 * skis name a shelf that is created only by the next call. Two payments of 1000 into one till are
 * equal but for the payer, and both count: 10 000 + 2000 = 12 000. The painted fence writes off
 * its cement and is then done, which may take the 2 bags only once: 10 - 2 = 8.
 */
const STORIES: Story[] = [
  {
    said: 'Привезли 5 домкратов, в гараж',
    answer: [
      ['CREATE_ASSET_DRAFT', { name: 'Домкрат', section_name: 'Гараж', client_ref: 'jack' }],
      received(5, { asset_ref: 'jack' }),
    ],
    changed: { Домкрат: 5 },
    movements: 1,
  },
  {
    said: 'Привезли 11 касок на склад, 2 сразу взял Пётр',
    answer: [
      ['CREATE_ASSET_DRAFT', { name: 'Каска', section_name: 'Склад' }],
      received(11, { asset_name: 'Каска' }),
      issued(2, { asset_name: 'Каски', target_location: 'Пётр Соколов' }),
    ],
    changed: { Каска: 9 },
    movements: 2,
  },
  {
    said: 'Мы должны Петровичу 5000',
    answer: [['CREATE_ASSET_DRAFT', { name: 'Петрович', asset_kind: 'debt', quantity: 5000 }]],
    changed: { Петрович: '5000 debt' },
    movements: 0,
  },
  {
    said: 'Выделили полку «Чердак», там 4 лыжи и 3 санок',
    answer: [
      ['CREATE_ASSET_DRAFT', { name: 'Лыжи', quantity: 4, section_name: 'Чердак' }],
      ['CREATE_ASSET_SECTION_DRAFT', { name: 'Чердак' }],
      ['CREATE_ASSET_DRAFT', { name: 'Санки', quantity: 3, section_name: 'Чердак' }],
    ],
    changed: { Лыжи: 4, Санки: 3 },
    movements: 0,
  },
  {
    said: 'Белов заплатил 1000 в кассу, Громов тоже 1000, и 1000 ушло со счёта на такси',
    answer: [
      received(1000, { asset_id: ids.till, source_location: 'Белов' }),
      received(1000, { asset_id: ids.till, source_location: 'Громов' }),
      issued(1000, { asset_id: ids.bank, target_location: 'Такси' }),
    ],
    changed: { Касса: 12_000, 'Расчётный счёт': 4000 },
    movements: 3,
  },
  {
    said: 'Перенесли 2 весла в гараж',
    answer: [
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'transferred', quantity_change: 2, asset_id: oars, target_location: 'Гараж' },
      ],
    ],
    changed: { Весло: 4, Вёсла: 3 },
    movements: 2,
  },
  {
    said: 'Забор покрашен, ушло 2 мешка цемента',
    answer: [
      ['UPDATE_TASK_RESOURCES', { id: ids.fence, items: [{ asset_id: ids.cement, quantity: 2, op: 'written_off' }] }],
      ['UPDATE_TASK_DRAFT', { id: ids.fence, status: 'done' }],
    ],
    changed: { 'Цемент М500': 8 },
    movements: 1,
  },
];

/**
 * Keyed by name, so of two rows with one name only the later would show; a test with such rows
 * reads the table itself. Quantities arrive as strings, hence `Number`. A debt carries its kind in
 * the value, so 5000 owed cannot pass for 5000 in stock.
 */
const balances = async () =>
  Object.fromEntries(
    (await scene.rows<{ name: string; quantity: string; kind: string }>('select name, quantity, kind from assets')).map(
      ({ name, quantity, kind }) => [name, kind === 'debt' ? `${Number(quantity)} debt` : Number(quantity)],
    ),
  );
/**
 * PostgreSQL allows a `select` without columns; it gives one empty row for each record, which is
 * enough for counting.
 */
const movements = async () => (await scene.rows('select from inventory_events')).length;

/** What becomes of an answer on its way into the books. */
const WAYS: Record<string, (chat: OpenChat, story: Story) => Promise<OpenChat>> = {
  'at once': async (chat, { said }) => {
    await chat.send(said);
    return chat;
  },
  'shown first, as one card': async (chat, { said }) => {
    // Nobody has said the numbers, so the service doubts them.
    scene.model.replies.push(scene.model.replies[0]);
    // «Привезли 5 домкратов» becomes «Привезли сколько-то домкратов», while the model still
    // answers with 5. The doubt costs a second reply, so the same one is queued twice.
    await chat.send(said.replace(/\d+/g, 'сколько-то'));
    return chat;
  },
  'by a page that was opened after the answer': async (chat, { said }) => {
    const { callOrchestrator } = await import('./orchestratorClient.ts');
    const { newMessage, storeMessage } = await import('../thread/storeMessage.ts');
    const { CLIENT_CAPABILITIES } = await import('../../engine/actions/actionTypes.ts');
    // The request below goes past the chat and refers to this message by its id, so the message is
    // put into the thread and stored first.
    const message = newMessage(chat.session.thread, { role: 'user', content: said });
    chat.session.thread.append(message);
    await storeMessage(chat.session.thread, message.id);
    await callOrchestrator({
      ...{ request_id: randomUUID(), user_message_id: message.id, original_message: said, message: said, history: [] },
      ...{ workspace_id: scene.teamId, action_mode: 'create', context_type: 'main' },
      client_capabilities: CLIENT_CAPABILITIES,
    });
    // The answer to the direct call is dropped here. The second chat has to find it, cards
    // included, in what was stored.
    const next = await scene.openChat();
    await next.open();
    return next;
  },
};

describe.each(Object.keys(WAYS))('%s', (way) => {
  test.each(STORIES)('«$said»', async (story) => {
    // Gives the account a known balance, so that the taxi story ends at 5000 - 1000 = 4000. It
    // comes before `before` is read, or the comparison would count this change too.
    await scene.rows(`update assets set quantity = 5000 where id = '${ids.bank}'`);
    const [before, known] = [await balances(), await movements()];
    // Replaces the whole queue, so a reply that an earlier test left unused cannot answer this
    // story.
    scene.model.replies.splice(0, Infinity, calls(...story.answer));
    const chat = await WAYS[way](await scene.openChat(), story);
    const cards = chat.waiting();
    // Nothing may be booked until a card is confirmed. The first way is left out because it may
    // have booked by now.
    if (way !== 'at once') expect(await movements()).toBe(known);
    // The lower card first, as whoever reads from below does.
    for (const card of cards.toReversed()) await chat.answer(true, [card]);
    expect(chat.session.getState().error, chat.transcript()).toBeNull();
    // Compares all balances: an item the story does not list must keep its amount, and an
    // unexpected new one fails the test. The transcript is the assertion's message, so a failure
    // shows the conversation.
    expect(await balances(), chat.transcript()).toEqual({ ...before, ...story.changed });
    expect(await movements()).toBe(known + story.movements);
    // An action left in another status fails the story even where the balances add up.
    expect(await scene.rows(`select type, status from pending_actions where status <> 'done'`)).toEqual([]);
  });
});

// The order to move oars lacks an amount and the bare «2» completes it, which makes one card: 6 -
// 2 = 4 on the shelf and 1 + 2 = 3 in the garage.
test('without a network, and corrected as one', async () => {
  vi.stubEnv('ASSISTANT_API_URL', '');
  const chat = await scene.openChat();
  await chat.send('сколько у нас вёсел?');
  await chat.send('перемести вёсла со склада в гараж');
  await chat.send('2');
  expect(chat.waiting()).toHaveLength(1);
  await chat.answer(true);
  expect(await balances()).toMatchObject({ Весло: 4, Вёсла: 3 });
  // This order names its amount and takes effect without a card once the device is back: 4 - 3 = 1
  // and 3 + 3 = 6.
  scene.device.isOnline = false;
  await chat.send('перемести 3 весла со склада в гараж');
  scene.device.isOnline = true;
  await chat.flush(scene.teamId);
  expect(await balances()).toMatchObject({ Весло: 1, Вёсла: 6 });
  // A relocation is written as two halves, so two of them make four rows. More would mean that the
  // offline order was carried out twice.
  expect(await scene.rows(`select from inventory_events where half_of = 'relocation'`)).toHaveLength(4);
});

/**
 * Item and note are fixed, so two of these differ in the amount at most. Whether the second is a
 * repeat or a new order can then be told only from what was said.
 */
const writeOff = (quantity_change: number) =>
  calls([
    'CREATE_INVENTORY_EVENT_DRAFT',
    { event_type: 'written_off', asset_id: ids.cement, quantity_change, note: 'отсырел' },
  ]);

// `waiting` lists the amounts on the cards left at the end. A plain «да» keeps one card, whether
// the model answers in words or repeats the call. «Ещё 3 таких же» and the bags torn at another
// place are new orders with equal payloads, so 3 and 3 both wait. «Нет, отсырело 4» replaces 3 by
// 4.
test.each<[said: string, talkBefore: boolean, answer: string | number, waiting: number[]]>([
  ['да', false, 'Хорошо.', [3]],
  ['да', false, 3, [3]],
  ['спиши уже этот цемент', true, 3, [3]],
  ['ой, нашла ещё 3 таких же', false, 3, [3, 3]],
  ['три мешка цемента порвали на Лесной, спиши', true, 3, [3, 3]],
  ['нет, отсырело 4', true, 4, [4]],
])(
  '«%s» to an order whose card waits: nothing of it is lost or offered twice',
  async (said, talkBefore, answer, left) => {
    const chat = await scene.openChat();
    scene.model.replies.push(writeOff(3));
    await chat.send('Три мешка цемента отсырели, спиши');
    // Puts another exchange in between, so the waiting card no longer belongs to the latest
    // answer.
    if (talkBefore) {
      scene.model.replies.push(words('Забор красит Анна.'));
      await chat.send('А кто красит забор?');
    }
    scene.model.replies.push(typeof answer === 'string' ? words(answer) : writeOff(answer));
    await chat.send(said);
    expect(chat.waiting().map(({ payload }) => payload.quantity_change)).toEqual(left);
    // A «да» has to be pointed to the card above. Otherwise the notice that the former card was
    // withdrawn must appear exactly when one card is left, and be absent when both stay.
    if (said === 'да') expect(chat.transcript()).toMatch(/подтвердите или отклоните карточку выше\.$/);
    else expect(chat.transcript().endsWith('Прежняя карточка снята.')).toBe(left.length === 1);
  },
);

// Item, amount and recipient stay equal, so a comparison without the note would take the
// correction for a mere repeat and keep «за понедельник».
test('«не за понедельник, а за вторник» corrects a card in which only the note says that', async () => {
  const spent = (note: string) => calls(issued(500, { asset_id: ids.till, target_location: 'Пётр Соколов', note }));
  const chat = await scene.openChat();
  // Nobody has named Пётр.
  scene.model.replies.push(spent('за понедельник'), spent('за понедельник'));
  await chat.send('500 из кассы на обед за понедельник');
  scene.model.replies.push(spent('за вторник'), spent('за вторник'));
  await chat.send('не за понедельник, а за вторник');
  expect(chat.waiting().map(({ payload }) => payload.note)).toEqual(['за вторник']);
});

const spend = (amount: number): Call => issued(amount, { asset_id: ids.till, target_location: 'Пётр Соколов' });

// The amount alone decides nothing: 500 for 1 March and 500 for 2 March both wait, but the same
// day said again leaves one. In «7 по заказу 7» the order number must not be mistaken for the
// amount. «На хлеб» picks the older card, giving 2000 and 1500, while «нет, 2500» without a
// purpose replaces the latest, giving 1000 and 2500. The replacement stands last.
test.each<[orders: [said: string, amount: number][], waiting: number[]]>([
  [
    [
      ['500 из кассы за 1 марта', 500],
      ['500 из кассы за 2 марта', 500],
    ],
    [500, 500],
  ],
  [
    [
      ['7 из кассы по заказу 8', 7],
      ['7 из кассы по заказу 7', 7],
    ],
    [7, 7],
  ],
  [
    [
      ['800 из кассы на такси в 9:00', 800],
      ['800 из кассы на такси в 18:30', 800],
    ],
    [800, 800],
  ],
  [
    [
      ['300 из кассы, чай просыпали', 300],
      ['300 из кассы, чай намок', 300],
    ],
    [300, 300],
  ],
  [
    [
      ['500 из кассы за 1 марта', 500],
      ['500 из кассы уже выдай за 1 марта', 500],
    ],
    [500],
  ],
  [
    [
      ['1000 из кассы на хлеб', 1000],
      ['2000 из кассы на чай', 2000],
      ['нет, на хлеб 1500', 1500],
    ],
    [2000, 1500],
  ],
  [
    [
      ['1000 из кассы на хлеб', 1000],
      ['2000 из кассы на чай', 2000],
      ['на хлеб не 1000, а 2000', 2000],
    ],
    [2000, 2000],
  ],
  [
    [
      ['1000 из кассы на хлеб', 1000],
      ['2000 из кассы на чай', 2000],
      ['нет, 2500', 2500],
    ],
    [1000, 2500],
  ],
  ...['исправь на 2100', 'исправь 2000 по заказу 7 на 2100', 'вместо 2000 поставь 2100'].map(
    (said): [[string, number][], number[]] => [
      [
        ['2000 из кассы по заказу 7', 2000],
        [said, 2100],
      ],
      [2100],
    ],
  ),
])(
  'an order takes the place of the card that it repeats or puts right, and of no other: %j',
  async (orders, waiting) => {
    const chat = await scene.openChat();
    for (const [said, amount] of orders) {
      // Nobody has named Пётр.
      scene.model.replies.push(calls(spend(amount)), calls(spend(amount)));
      await chat.send(said);
    }
    expect(chat.waiting().map(({ payload }) => payload.quantity_change)).toEqual(waiting);
  },
);

/**
 * `jack` exists only within one answer, so this call works only beside the `CREATE_ASSET_DRAFT`
 * that carries the same reference.
 */
const broken: Call = [
  'CREATE_INVENTORY_EVENT_DRAFT',
  { event_type: 'written_off', quantity_change: 1, asset_ref: 'jack', note: 'сломан' },
];

// Both ways end at 3: 4 came and 1 was broken, or 5 came, 1 was broken and Пётр took 1.
test.each<[said: string, came: number, taken: Call[], left: number]>([
  ['их 4', 4, [], 3],
  ['и один забрал Пётр', 5, [issued(1, { asset_ref: 'jack', target_location: 'Пётр Соколов' })], 3],
])(
  '«%s» takes the place of a card with a new item, and nothing of that card is lost',
  async (said, came, taken, left) => {
    const answer = (count: number): Call[] => [
      ['CREATE_ASSET_DRAFT', { name: 'Домкрат', section_name: 'Гараж', client_ref: 'jack' }],
      received(count, { asset_ref: 'jack' }),
    ];
    const chat = await scene.openChat();
    scene.model.replies.push(calls(...answer(5), broken));
    await chat.send('Привезли 5 домкратов, в гараж, один сломан, спиши');
    const corrected = calls(...answer(came), broken, ...taken);
    scene.model.replies.push(corrected, corrected);
    await chat.send(said);
    for (const card of chat.waiting()) await chat.answer(true, [card]);
    // One row is expected. A second would mean that the replaced card had created its item as
    // well.
    const jacks = await scene.rows(`select quantity::int from assets where name = 'Домкрат'`);
    expect(jacks, chat.transcript()).toEqual([{ quantity: left }]);
  },
);

// Two rows are named «Весло», 6 on the shelf and 2 in the garage, and only `source_location` tells
// them apart.
test('«не 2, а 3» corrects what is done as well, and goods of one name by their shelf', async () => {
  await scene.insert('assets', [{ id: randomUUID(), name: 'Весло', quantity: 2, unit: 'шт', section_id: garage }]);
  const [chat, taken] = [await scene.openChat(), { asset_name: 'Весло', source_location: 'Гараж' }];
  scene.model.replies.push(calls(issued(2, { ...taken, target_location: 'Пётр Соколов' })));
  await chat.send('Пётр взял в гараже 2 весла');
  // The issue is booked already, without a card, so the correction has to name the movement by its
  // id.
  const [{ id }] = await scene.rows<{ id: string }>(`select id from inventory_events where asset_name = 'Весло'`);
  scene.model.replies.push(calls(['UPDATE_INVENTORY_EVENT_DRAFT', { id, quantity_change: 1 }]));
  await chat.send('не 2, а 1');
  await chat.answer(true);
  // With 1 taken instead of 2 the garage keeps 2 - 1 = 1, and the shelf still has its 6. Sorting
  // makes the order of the rows certain.
  const left = await scene.rows(`select quantity::int from assets where name = 'Весло' order by quantity`);
  expect(left, chat.transcript()).toEqual([{ quantity: 1 }, { quantity: 6 }]);
});

test('«ой, и кабель» is one more order, and corrects no card', async () => {
  const chat = await scene.openChat();
  const cable = { event_type: 'written_off', asset_id: ids.cable, quantity_change: 7, note: 'порвался' };
  scene.model.replies.push(writeOff(3), calls(['CREATE_INVENTORY_EVENT_DRAFT', cable]));
  for (const said of ['Три мешка цемента отсырели, спиши', 'ой, и кабель порвался, 7 метров']) await chat.send(said);
  expect(chat.waiting().map(({ payload }) => payload.quantity_change)).toEqual([3, 7]);
});

// There are 10 bags, so confirming 30 fails and books nothing. The refused card must not stay
// beside the new one.
test('a card that there was not enough for gives way to the next order', async () => {
  const chat = await scene.openChat();
  scene.model.replies.push(writeOff(30), writeOff(10));
  await chat.send('Тридцать мешков цемента отсырели');
  await chat.answer(true);
  expect(chat.session.getState().error).toContain('Нельзя уйти в минус');
  await chat.send('тогда спиши 10');
  expect(chat.waiting().map(({ payload }) => payload.quantity_change)).toEqual([10]);
});

test('what somebody may not do is named beside what is done', async () => {
  scene.model.replies.push(
    calls(
      ['CREATE_TASK_DRAFT', { title: 'Купить гвозди' }],
      issued(2, { asset_id: ids.cement, target_location: 'Дача' }),
    ),
  );
  // This person is no owner and sees only the tasks, so one answer is carried out in part: the
  // task is created, the issue of cement is refused.
  const [chat, before] = [await scene.openChat({ isOwner: false, visibleTabs: ['tasks'] }), await balances()];
  await chat.send('Надо купить гвозди, 2 цемента увезли на дачу');
  expect(chat.transcript()).toContain('Не сделано: выдача 2 шт «Цемент М500» → «Дача». У вас нет права');
  expect(chat.transcript()).toContain('задача «Купить гвозди» создана');
  expect(await balances()).toEqual(before);
});

// Three forms of one wish. Each has to tie 2 bags to the task, and the second sentence, which only
// sets the status, has to take them: 10 - 2 = 8.
test.each<[string, Call[]]>([
  [
    'as a list of its own',
    [
      ['CREATE_TASK_DRAFT', { title: 'Залить порог' }],
      ['UPDATE_TASK_RESOURCES', { title_match: 'Залить порог', items: [{ asset_id: ids.cement, quantity: 2 }] }],
    ],
  ],
  ['beside it', [['CREATE_TASK_DRAFT', { title: 'Залить порог', asset_name: 'цемент', quantity: 2 }]]],
  [
    'to be written off',
    [['CREATE_TASK_DRAFT', { title: 'Залить порог', asset_id: ids.cement, quantity: 2, event_type: 'written_off' }]],
  ],
])('the materials of a new task leave once that is done: named %s', async (_, answer) => {
  scene.model.replies.push(
    calls(...answer),
    calls(['UPDATE_TASK_DRAFT', { title_match: 'Залить порог', status: 'done' }]),
  );
  const chat = await scene.openChat();
  for (const said of ['Поставь задачу залить порог, на неё 2 мешка цемента', 'Порог залили']) await chat.send(said);
  expect(await balances(), chat.transcript()).toMatchObject({ 'Цемент М500': 8 });
});

test('a task that gets another day and another assignee is told to have both', async () => {
  scene.model.replies.push(
    calls(['UPDATE_TASK_DRAFT', { id: ids.fence, due_date: '2031-03-09', assignee_name: 'Пётр Соколов' }]),
  );
  const chat = await scene.openChat();
  await chat.send('Забор красит Пётр, 9 марта 2031 года');
  // One «Готово» has to name the task and its new date; the wording of day and month is left open.
  expect(chat.transcript()).toMatch(/Готово: задача «Покрасить забор» обновлена, срок: .*2031/);
});
