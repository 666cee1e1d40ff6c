/*
 * Checks that an action which can't be done is refused in words a person can use and leaves the
 * data as it was. Most tests run an executor directly through `chat.execute`; some go through a
 * sent message with a prepared model reply. A snapshot of the tables before and after shows that
 * nothing was written. Others cover lost rights, work offline, materials of a task, records in the
 * trash and how a failure is shown in the chat.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { calls } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import { chatScene, ids } from '../testing/chatScene.ts';
import { markFailure } from './carrierMessage.ts';

const scene = await chatScene();

const TABLES = [
  'tasks',
  'assets',
  'asset_sections',
  'inventory_events',
  'documents',
  'comments',
  'memory_events',
  'team_members',
];
/**
 * Ordered by id, so that two snapshots differ when the data does and not by the order of rows.
 */
const everything = () => Promise.all(TABLES.map((table) => scene.rows(`select * from ${table} order by id`)));

/**
 * Shared payloads that are valid in themselves. A case below spreads one and changes what it is
 * about, so the refusal comes from that change.
 */
const issue = { event_type: 'issued', source_location: 'Склад', target_location: 'Иванов', quantity_change: 1 };
const transfer = { from_asset_id: ids.till, to_asset_id: ids.bank, quantity_change: 100 };
const payment = { debt_asset_id: ids.debt, cash_asset_id: ids.till, quantity_change: 100 };

const deleted = randomUUID();
/**
 * No section with this id is ever inserted, so it stands for a shelf deleted while the card
 * waited.
 */
const deletedShelf = { section_id: randomUUID(), section_name: 'Чулан' };

test('What is unclear, too much or not allowed is refused in its own words and writes nothing', async () => {
  // Each row gives the action, its payload and a part of the expected message. Some sit right past
  // a limit: 11 of the 10 in stock, or 201 letters in a search. The 200 $ case depends on
  // conversion, as the same figure in roubles would be covered by a till that is refused only at
  // 10 001.
  const refused: [type: string, payload: Record<string, unknown>, words: string][] = [
    ['CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_name: 'кабель' }, 'Какая позиция: Кабель'],
    ['CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_id: ids.cement, quantity_change: 11 }, 'на складе 10'],
    [
      'CREATE_INVENTORY_EVENT_DRAFT',
      { ...issue, asset_id: ids.till, quantity_change: 200, unit: '$' },
      'На счёте «Касса» только',
    ],
    ['CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_id: ids.till, unit: 'песо' }, 'Уточните валюту'],
    [
      'CREATE_INVENTORY_EVENT_DRAFT',
      { ...issue, asset_id: ids.cement, _dependency_error: 'Нет позиции.' },
      'Нет позиции.',
    ],
    ['TRANSFER_MONEY', { ...transfer, quantity_change: 10_001 }, 'На счёте «Касса» только'],
    ['CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_name: 'Рубероид' }, '«Рубероид» пока нет на складе'],
    [
      'CREATE_INVENTORY_EVENT_DRAFT',
      { ...issue, asset_id: deleted, asset_name: 'Олифа' },
      '«Олифа» пока нет на складе',
    ],
    ['UPDATE_INVENTORY_EVENT_DRAFT', { id: ids.issue, quantity_change: 500 }, 'Нельзя уйти в минус'],
    ['TRANSFER_MONEY', { ...transfer, to_asset_id: ids.cement }, 'только между денежными счетами'],
    ['TRANSFER_MONEY', { ...transfer, to_asset_id: ids.debt }, 'только между денежными счетами'],
    ['PAY_DEBT', { ...payment, quantity_change: 3001 }, 'Сумма превышает'],
    ['PAY_DEBT', { ...payment, unit: 'USD' }, 'курс не угадываю'],
    ['PAY_DEBT', { ...payment, cash_asset_id: ids.debt }, 'а не счёт долга'],
    ['PAY_DEBT', { ...payment, payment_id: ids.issue }, 'неоднозначен'],
    ['CREATE_TASK_DRAFT', { title: 'Песок', assignee_name: 'Сидорову' }, 'Не нашла «Сидорову»'],
    ['CREATE_TASK_DRAFT', { title: 'Песок', asset_name: 'Цемент', quantity: 2, event_type: 'issued' }, 'Откуда выдаём'],
    ['UPDATE_TASK_DRAFT', { id: ids.urgent, status: 'готово' }, 'сначала добавьте решение'],
    [
      'PROPOSE_STATUS_CHANGE',
      { entity_type: 'task', entity_id: ids.urgent, proposed_status: 'Выполнено' },
      'сначала добавьте решение',
    ],
    ['PROPOSE_STATUS_CHANGE', { entity_type: 'task', entity_id: ids.fence, proposed_status: 'почти' }, 'Уточни статус'],
    [
      'PROPOSE_STATUS_CHANGE',
      { entity_type: 'asset', entity_id: ids.cement, proposed_status: 'done' },
      'Уточни статус',
    ],
    ['UPDATE_TASK_RESOURCES', { id: ids.fence, items: [{ asset_id: ids.till, quantity: 1 }] }, 'Денежный счёт нельзя'],
    [
      'UPDATE_TASK_RESOURCES',
      { id: ids.fence, items: [{ asset_name: 'кабель', quantity: 1 }] },
      'Какая позиция: Кабель',
    ],
    [
      'UPDATE_TASK_RESOURCES',
      { id: ids.fence, items: [{ asset_id: ids.cement, quantity: 1 }], expected_description: 'было' },
      'уже изменилась',
    ],
    ['UPDATE_TASK_ASSIGNEES', { id: ids.fence, assignee_ids: [scene.gleb.id] }, 'не состоит'],
    ['UPDATE_ASSETS_BATCH', { move_zero_stock: true }, 'Не нашла раздел «Нет в наличии»'],
    ['CREATE_ASSET_DRAFT', { name: 'Гвозди', ...deletedShelf }, 'Не вижу раздел «Чулан»'],
    ['UPDATE_ASSET_DRAFT', { id: ids.cement, ...deletedShelf }, 'Не нашла раздел «Чулан»'],
    ['UPDATE_ASSET_DRAFT', { id: ids.cement, name: 'кабель UTP' }, '«Кабель UTP» уже есть'],
    ['UPDATE_ASSETS_BATCH', { items: [{ id: ids.bank, name: 'Касса' }] }, '«Касса» уже есть'],
    ['UPDATE_ASSET_SECTION_DRAFT', { name_match: 'Двор', name: 'Склад' }, '«Склад» уже есть'],
    ['UPDATE_DOCUMENT_DRAFT', { id: ids.folder, parent_title: 'Договоры' }, 'в самого себя'],
    ['UPDATE_TEAM_ACCESS', { member_name: 'Анна Крылова', can_edit: false }, 'права владельца'],
    ['UPDATE_TEAM_ACCESS', { member_id: scene.petr.id, can_edit: false, visible_tabs: [] }, 'двумя действиями'],
    ['REMEMBER_FACT', { title: 'Пароль от банка 1234' }, 'без паролей'],
    ['QUERY_WORKSPACE', { entity: 'tasks', search: 'я'.repeat(201) }, 'слишком длинный'],
    ['GENERATE_DOCUMENT', { content: '<p> </p>' }, 'Собирать не из чего'],
    ['CREATE_MEMORY_DRAFT', { title: 'Заметка' }, 'Раздел памяти убран.'],
    ['CREATE_ASSET_DRAFT', { name: 'Гвозди', workspace_id: scene.personalId }, 'нет доступа'],
  ];
  // Inserted before the snapshot, so they belong to the state that must not change. «Двор» is
  // there to be renamed to the taken name «Склад».
  await scene.insert('asset_sections', [{ id: randomUUID(), name: 'Двор' }]);
  // Has 9 in stock, so an issue of 1 would be covered. What refuses it is that the card is
  // archived.
  await scene.insert('assets', [{ id: deleted, name: 'Олифа', quantity: 9, unit: 'л', is_archived: true }]);
  const chat = await scene.openChat();
  const before = await everything();
  // Soft, so a row that fails is reported by its type and the rest still run.
  for (const [type, payload, words] of refused)
    await expect.soft(chat.execute(type, payload), type).rejects.toThrow(words);
  expect(await everything()).toEqual(before);
});

test('Who has left the chat meanwhile is told elsewhere of what did not reach the team', async () => {
  const chat = await scene.openChat();
  const issueTooMuch = () =>
    chat.execute('CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_id: ids.cement, quantity_change: 11 });
  await expect(issueTooMuch()).rejects.toThrow('на складе 10');
  // While the chat is shown the refusal is seen there, and no toast is raised.
  expect(chat.toasts).toEqual([]);

  chat.session.isShown = false;
  const line = { type: 'CREATE_ASSET_DRAFT', payload: { name: 'Гвозди', _dependency_error: 'Нет полки.' } };
  const list = { workspaceId: scene.teamId, userId: chat.session.userId, messageId: null, originText: '' };
  // The queued line carries the failure of something it depended on. It fails with that text,
  // which waits in the transcript until the chat is opened.
  chat.jobs.queueBatchJob({ ...list, chunks: [line] });
  await chat.open();
  expect(chat.transcript()).toContain('«Гвозди»: Нет полки.');
  expect(chat.toasts).toEqual([]);

  // The same refusal as at the start, now with the chat out of sight: this time a toast has to
  // tell that the action did not reach the team.
  await expect(issueTooMuch()).rejects.toThrow('на складе 10');
  expect(chat.toasts).toEqual(['Не ушло в команду: Инвентарное событие']);
});

test('What the server refuses of a task is said, and waits nowhere as a draft', async () => {
  const chat = await scene.openChat();
  // The model's reply must be queued before the message is sent, since sending uses it up. The
  // proposal is then confirmed, the queue flushed, and the stored task read back.
  const order = async () => {
    scene.model.replies.push(calls(['CREATE_TASK_DRAFT', { title: 'Сдать ключи', assignee_name: 'Пётр Соколов' }]));
    await chat.send('Пусть Пётр сдаст ключи');
    await chat.answer(true);
    expect(chat.transcript()).not.toMatch(/локально/);
    await chat.flush(scene.teamId);
    return scene.rows(`select assignee_id from tasks where title = 'Сдать ключи'`);
  };
  // The whole row is kept, because it is put back as it was once the test is over, even when an
  // expectation fails.
  const [member] = await scene.rows('select * from team_members where member_id = $1', scene.petr.id);
  await scene.rows('delete from team_members where member_id = $1', scene.petr.id);
  try {
    // The task itself survives: it is stored without the assignee, and the reason is told in the
    // chat.
    expect(await order()).toEqual([{ assignee_id: null }]);
    expect(chat.transcript()).toContain('создана без исполнителя: Выберите участников этого пространства');
  } finally {
    await scene.insert('team_members', [member]);
  }
});

test('The plan of a task is checked as in its form before it is stored', async () => {
  const chat = await scene.openChat();
  // A rule for repeating with no deadline to count from, refused both for a new task and for one
  // that exists.
  const repeat_rule = { frequency: 'weekly', interval: 1 };
  await expect(chat.execute('CREATE_TASK_DRAFT', { title: 'Полив', repeat_rule })).rejects.toThrow('первый срок');
  await expect(chat.execute('UPDATE_TASK_DRAFT', { id: ids.fence, repeat_rule })).rejects.toThrow('первый срок');
  await expect(chat.execute('UPDATE_TASK_DRAFT', { id: ids.fence, depends_on: [ids.fence] })).rejects.toThrow(
    'от самой себя',
  );
});

test('A member is held by the gate, and by the backend when the screen still shows rights that are lost', async () => {
  const { teamId, userId, petr } = scene;
  // Makes one person the owner and the other a member who sees tasks and can't edit. In PostgreSQL
  // the `replica` role keeps ordinary triggers and foreign key checks from firing, so the two
  // updates can pass through a state that they would reject. The setting is reset afterwards.
  const swapRoles = async (owner: string, member: string) => {
    await scene.rows('set session_replication_role = replica');
    await scene.rows('update workspaces set owner_id = $1 where id = $2', owner, teamId);
    await scene.rows(
      `update team_members set member_id = $1, team_owner_id = $2, can_edit = false, visible_tabs = '{tasks}'`,
      member,
      owner,
    );
    await scene.rows('reset session_replication_role');
  };
  // Both chats belong to the same person. The first knows of its narrow rights; the second is told
  // just that it isn't the owner, so its screen still offers more than the backend will grant.
  const [aware, outdated] = [
    await scene.openChat({ isOwner: false, canEdit: false, visibleTabs: ['tasks'] }),
    await scene.openChat({ isOwner: false }),
  ];
  await swapRoles(petr.id, userId);
  // Taken after the swap, which itself changes `team_members`.
  const before = await everything();
  try {
    const attempts: [string, Record<string, unknown>][] = [
      ['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money' }],
      ['PAY_DEBT', payment],
      ['TRANSFER_MONEY', transfer],
      ['CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_id: ids.cement }],
      ['UPDATE_ASSET_DRAFT', { id: ids.cement, name: 'Мой' }],
      ['CREATE_TASK_DRAFT', { title: 'Песок' }],
      ['ADD_TASK_COMMENT', { id: ids.fence, content: 'Готово' }],
      ['UPDATE_DOCUMENT_DRAFT', { id: ids.contract, title: 'Мой' }],
      ['UPDATE_TEAM_ACCESS', { member_id: userId, can_edit: true }],
    ];
    for (const [type, payload] of attempts) {
      // The payload is copied for each run because executors write into it, and what the first
      // chat leaves there must not reach the second. Here the gate answers, so its wording is
      // checked.
      await expect.soft(aware.execute(type, { ...payload }), type).rejects.toThrow(/нет права|только владелец/);
      // This refusal comes from further on and differs by action, so any error will do.
      await expect.soft(outdated.execute(type, { ...payload }), type).rejects.toThrow();
    }
    expect(await everything()).toEqual(before);
    // What the narrow rights do allow still works.
    expect(await aware.execute('QUERY_WORKSPACE', { entity: 'tasks' })).toMatchObject({ count: 2 });
  } finally {
    await swapRoles(userId, petr.id);
  }
});

test('Offline a team keeps its stock on the device and refuses the rest; each write arrives once', async () => {
  const chat = await scene.openChat();
  // Loaded while still online, so the device has the stock to answer from once the connection is
  // gone.
  await chat.warehouse.loadDorozWarehouse(scene.teamId);
  scene.device.isOnline = false;

  await expect(chat.execute('CREATE_TASK_DRAFT', { title: 'Песок' })).rejects.toThrow('только онлайн');
  await expect(chat.execute('CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_name: 'кабель' })).rejects.toThrow(
    'Какая позиция: Кабель',
  );
  expect(
    await chat.execute('CREATE_ASSET_DRAFT', { name: 'Гвозди', quantity: 5, section_name: 'склад' }),
  ).toMatchObject({ offline: true });
  // 5 nails less 4 leave 1 on the device, so the next issue of 2 is refused by the stock as it
  // stands offline, before anything has been sent.
  await chat.execute('CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_name: 'гвозди', quantity_change: 4 });
  await expect(
    chat.execute('CREATE_INVENTORY_EVENT_DRAFT', { ...issue, asset_name: 'гвозди', quantity_change: 2 }),
  ).rejects.toThrow('на складе 1');

  scene.device.isOnline = true;
  await chat.flush(scene.teamId);
  // One row with 5 - 4 = 1: the card was created once and its issue counted once. An issue sent
  // twice would not leave 1.
  expect(await scene.rows(`select quantity::float, section_id from assets where name = 'Гвозди'`)).toEqual([
    { quantity: 1, section_id: ids.shelf },
  ]);
});

// A number in the title, or a quantity without an event type, is not enough to book materials.
test.each([{ title: 'Подготовить 3 договора' }, { title: 'Испечь 40 маффинов', asset_name: 'Маффины', quantity: 40 }])(
  'What only sounds like materials makes a plain task: $title',
  async (payload) => {
    const chat = await scene.openChat();
    await chat.execute('CREATE_TASK_DRAFT', payload);
    // An empty description shows that no line of materials was written into the task.
    expect(await scene.rows(`select description from tasks where title = '${payload.title}'`)).toEqual([
      { description: '' },
    ]);
  },
);

test('A task closed by the assistant takes its materials, or stays open and says what it lacks', async () => {
  const chat = await scene.openChat();
  // The first eight characters of the id are enough to name the task.
  const close = () => chat.execute('UPDATE_TASK_DRAFT', { id: ids.fence.slice(0, 8), status: 'done' });
  // Puts one line of materials into the task's description as JSON in an HTML comment, the form in
  // which closing the task finds it.
  const keep = (t: string) => {
    const line = { op: 'issued', qty: 1, n: 'Цемент', id: ids.cement, s: 'Склад', t };
    return scene.rows(
      `update tasks set description = $1 where id = '${ids.fence}'`,
      `<!--zv:${JSON.stringify(line)}-->`,
    );
  };
  // With an empty text the route is incomplete, so closing is refused. With «Лесная» filled in,
  // the same call goes through.
  await keep('');
  await expect(close()).rejects.toThrow('Уточните, откуда и куда идёт «Цемент».');
  await keep('Лесная');
  await close();
  // One movement of 1 linked to the task: the refused attempt booked nothing, and the second
  // booked the line once.
  expect(await scene.rows(`select quantity_change::int from inventory_events where task_id = '${ids.fence}'`)).toEqual([
    { quantity_change: 1 },
  ]);
});

test.each([
  ['tasks', 'UPDATE_TASK_DRAFT', { id: ids.fence, due_date: '2031-05-05' }, 'Задача уже недоступна'],
  [
    'tasks',
    'PROPOSE_STATUS_CHANGE',
    { entity_type: 'task', entity_id: ids.fence, proposed_status: 'review' },
    'Запись',
  ],
  ['documents', 'UPDATE_DOCUMENT_DRAFT', { id: ids.contract, title: 'Аренда' }, 'Не обновился'],
])(
  'What has gone to the trash while its card waited is not changed there: %s, %s',
  async (table, type, payload, words) => {
    // One statement serves both tables: the id that belongs to the other table matches no row.
    await scene.rows(`update ${table} set is_archived = true where id in ('${ids.fence}', '${ids.contract}')`);
    // The snapshot follows the archiving, so it shows the record in the trash and any change made
    // to it there.
    const [chat, before] = [await scene.openChat(), await everything()];
    await expect(chat.execute(type, payload)).rejects.toThrow(words);
    expect(await everything()).toEqual(before);
  },
);

test('Whoever closes a task in words hears that somebody else has failed it', async () => {
  const person = { entity_type: 'task', entity_id: ids.fence, status: 'accepted' };
  // Пётр has failed with a reason, while the speaker has no outcome yet. Closing the task must not
  // hide the first.
  await scene.insert('entity_assignees', [
    { ...person, user_id: scene.petr.id, outcome: 'failed', outcome_note: 'Нет краски' },
    { ...person, user_id: scene.userId, outcome_note: '' },
  ]);
  const chat = await scene.openChat();
  scene.model.replies.push(calls(['UPDATE_TASK_DRAFT', { id: ids.fence, status: 'done' }]));
  await chat.send('Заверши задачу «Покрасить забор»');
  expect(chat.transcript()).toContain('«Покрасить забор» завершена, но справились не все. Причина: «Нет краски»');
});

test('A failure marks its own card and leaves the saved ones their links', () => {
  const saved = 'Задача · Песок\n[[open:task:1]]';
  // The card is found by the temporary id in its link, and the link gives way to the reason. The
  // saved card keeps its own.
  expect(markFailure(`Пишу.\n\n${saved}\n\nЗадача · Щебень\n[[open:task:tmp-2]]`, 'tmp-2', 'нет сети')).toBe(
    `Пишу.\n\n${saved}\n\nЗадача · Щебень\nне вышло · нет сети`,
  );
  // With no card for that id, the failure is put after the opening words, ahead of the saved card,
  // so it can't be read as that card's own.
  expect(markFailure(`Пишу.\n\n${saved}`, 'tmp-2', 'нет сети')).toBe(`Пишу.\nне вышло · нет сети\n\n${saved}`);
});
