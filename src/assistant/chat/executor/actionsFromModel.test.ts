/*
 * Takes the assistant's actions from a user's sentence to the rows they leave in the database. The
 * model's answer is scripted, the chat carries the action out or asks first, and an SQL query then
 * shows what was stored. CASES holds the stories by action type and is flattened into rows for one
 * parameterised test; the two tests after it cover documents built from records and edits in two
 * payload forms. The scene is shared, and the expected amounts reckon from the same starting stock
 * in each case: 10 bags of cement and 10,000 roubles in the till.
 */
import { JSDOM } from 'jsdom';
import { expect, test, vi } from 'vitest';
import { answerJson, calls } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import type { ActionType } from '../../../core/records/actionTypes.ts';
import { chatScene, ids } from '../testing/chatScene.ts';

// The rest of the module stays real. Vitest hoists this call above the imports, so the modules
// that the scene loads get the replaced functions too.
vi.mock('../../../core/files/downloadBlob.ts', async (original) => ({
  ...(await original()),
  downloadBlob: vi.fn(),
  // The answer is the same whatever blob is passed, so no case depends on the bytes of a file.
  blobToDataUrl: async () => 'data:,',
}));

/**
 * Awaited at the top level because CASES below reads people and ids from the scene while it is
 * being built.
 */
const scene = await chatScene();
// Node itself has no DOMParser, so jsdom's is made global before the tests run.
vi.stubGlobal('DOMParser', new JSDOM().window.DOMParser);
/**
 * Read from the profile rather than written down here. The invite case sends it in lower case, so
 * a code stored with capitals has to be found as well.
 */
const [{ invite_code }] = await scene.rows('select invite_code from profiles where id = $1', scene.gleb.id);

/**
 * One story: what the user says, the payload the model is made to answer with, and what must be in
 * the database afterwards. The payload does not result from the sentence, so a case tests how the
 * action is carried out, not how the model understands.
 */
interface Case {
  said: string;
  payload: object;
  /** It waits for the user, and nothing is stored until it is confirmed. */
  asks?: true;
  /** A query, and the values of the rows that it gives afterwards. */
  stored: [sql: string, ...rows: unknown[][]];
  /**
   * A fragment that the transcript must contain. When left out it becomes an empty string, which
   * any transcript contains.
   */
  reply?: string;
  /**
   * The currency of the books, roubles when left out. Storage stays in roubles either way:
   * counting 20 in the till with dollar books is expected to leave 1830, at 91.5 roubles to the
   * dollar.
   */
  books?: string;
}

/**
 * Rows come back ordered by name, not in the order of the arguments, so the wanted values must
 * follow that order: the debt before the till, the till before the bank account.
 */
const balances = (...names: string[]) =>
  `select quantity::float from assets where name in ('${names.join("','")}') order by name`;
/**
 * The columns are raw SQL, so a case can pass expressions and check several things in one row. The
 * resources case joins a test on the description with a subquery on the stock and expects true and
 * 10: the need for 2 bags is noted, and no cement leaves the store.
 */
const task = (columns: string) => `select ${columns} from tasks where id = '${ids.fence}'`;
/**
 * The name is inflected and shorter than the stored «Цемент М500», so both cases that use it also
 * depend on the item being found by such a name. From 10 bags, issuing 3 leaves 7 and writing off
 * 4 leaves 6.
 */
const cementOut = { asset_name: 'цемента', source_location: 'Склад' };
/**
 * Shared by both transfers. Moving 2500 out of 10,000 gives 7500 and 2500. In dollar books 109.29
 * comes to 10,000.035 roubles, more than the till holds, and the expected 0 and 10,000 mean that
 * exactly the balance is moved.
 */
const transfer = {
  from_asset_id: ids.till,
  to_asset_id: ids.bank,
  source_location: 'Касса',
  target_location: 'Расчётный счёт',
};

/**
 * The Record type makes the compiler demand an entry for each action type, so a new type cannot be
 * added without a place for its cases. Amounts in the movement cases follow from the seeded issue
 * of 2 bags: correcting it to 5 gives 10 + 2 − 5 = 7, and deleting it gives 12. Ten dollars
 * received add 915 roubles to the till, which makes 10,915.
 */
const CASES: Record<ActionType, Case[]> = {
  CREATE_TASK_DRAFT: [
    {
      said: 'Срочно поручи Петру к 6 мая 2030 заказать и привезти песок, объект Ленина 5',
      payload: {
        title: 'Привезти песок',
        priority: 'high',
        due_date: '2030-05-06',
        assignee_name: 'Петру',
        checklist: [{ text: 'Заказать' }],
      },
      stored: [
        `select priority, due_date::date::text, checklist->0->>'text', description like '%ztc%', assignee_name, a.user_id
         from tasks t join entity_assignees a on a.entity_id = t.id where title = 'Привезти песок'`,
        ['high', '2030-05-06', 'Заказать', true, 'Соколов П.', scene.petr.id],
      ],
      reply: '[[open:task:',
    },
  ],
  UPDATE_TASK_DRAFT: [
    {
      said: 'Забор пусть красит Пётр, в зелёный',
      payload: { title_match: 'забор', description: 'В зелёный', assignee_name: 'Пётр Соколов' },
      stored: [task('description, assignee_id'), ['В зелёный', scene.petr.id]],
    },
    {
      said: 'Клиент перенёс забор на 6 мая 2030, спрашивать Zoe',
      payload: { title_match: 'забор', due_date: '2030-05-06', client_context: 'Zoe' },
      stored: [task(`substring(description from '<!--.*')`), ['<!--ztc:1:%7B%22c%22%3A%22Zoe%22%7D-->']],
    },
  ],
  PROPOSE_STATUS_CHANGE: [
    {
      said: 'Забор покрашен',
      payload: { entity_type: 'task', entity_id: ids.fence, proposed_status: 'done' },
      stored: [task('status'), ['done']],
      reply: 'Статус «Покрасить забор»: ',
    },
    {
      said: 'Цемент занят',
      payload: { entity_type: 'asset', entity_id: ids.cement, proposed_status: 'in_use' },
      stored: [`select status from assets where id = '${ids.cement}'`, ['in_use']],
    },
  ],
  ARCHIVE_TASKS_BATCH: [
    {
      said: 'Забор не нужен',
      payload: { ids: [ids.fence] },
      asks: true,
      stored: ['select id from tasks where is_archived', [ids.fence]],
    },
  ],
  ADD_TASK_COMMENT: [
    {
      said: 'Напиши под забором про краску',
      payload: { title_match: 'забор', content: 'Краска в гараже' },
      stored: ['select entity_id, author_name, content from comments', [ids.fence, 'Анна Крылова', 'Краска в гараже']],
      reply: 'Комментарий к «Покрасить забор» сохранён',
    },
  ],
  UPDATE_TASK_ASSIGNEES: [
    {
      said: 'Петра на забор',
      payload: { id: ids.fence, assignee_names: 'Пётр' },
      stored: ['select user_id from entity_assignees', [scene.petr.id]],
    },
  ],
  UPDATE_TASK_RESOURCES: [
    {
      said: 'Для забора понадобится 2 мешка цемента',
      payload: { id: ids.fence, items: [{ asset_name: 'цемент', quantity: 2 }] },
      stored: [task(`description like '%"qty":2,"n":"Цемент М500"%', (${balances('Цемент М500')})`), [true, 10]],
    },
  ],
  CREATE_ASSET_DRAFT: [
    {
      said: 'У нас появились гвозди, 5 кило, а меньше 2 держать нельзя',
      payload: { name: 'Гвозди', quantity: 5, unit: 'кг', min_quantity: 2, section_name: 'склад' },
      stored: [
        `select quantity::float, unit, min_quantity::float, section_id from assets where name = 'Гвозди'`,
        [5, 'кг', 2, ids.shelf],
      ],
    },
    {
      said: 'Заведи счёт «Сейф», в нём сто долларов',
      payload: { name: 'Сейф', category: 'Касса', quantity: 100, unit: '$' },
      stored: [balances('Сейф'), [9150]],
    },
  ],
  UPDATE_ASSET_DRAFT: [
    {
      said: 'Цемент теперь называется «Портландцемент»',
      payload: { name_match: 'цемент', name: 'Портландцемент', serial_numbers: ['А1', 'А2'] },
      stored: [`select name, serial_number from assets where id = '${ids.cement}'`, ['Портландцемент', 'А1']],
    },
    {
      said: 'Пересчитала кассу, там 20',
      books: 'USD',
      payload: { id: ids.till, quantity: 20 },
      stored: [balances('Касса'), [1830]],
    },
  ],
  UPDATE_ASSETS_BATCH: [
    {
      said: 'Наведи порядок',
      payload: {
        items: [
          { id: ids.cement, description: 'Серый' },
          { name_match: 'Лопата', create_if_missing: true, quantity: 3 },
        ],
      },
      asks: true,
      stored: [
        `select name from assets where description = 'Серый' or quantity = 3 order by 1`,
        ['Лопата'],
        ['Цемент М500'],
      ],
    },
    {
      said: 'Запиши новые ножницы и копилку',
      payload: {
        create_if_missing: true,
        items: [
          { name_match: 'Ножницы', description: 'Портновские', category: 'Инструмент', serial_numbers: ['N7'] },
          { name_match: 'Копилка', category: 'Касса' },
        ],
      },
      asks: true,
      stored: [
        `select name, quantity::float, description, category, serial_number from assets
         where name in ('Ножницы', 'Копилка') order by name`,
        ['Копилка', 0, '', 'Касса', null],
        ['Ножницы', 1, 'Портновские', 'Инструмент', 'N7'],
      ],
    },
  ],
  CREATE_ASSET_SECTION_DRAFT: [
    {
      said: 'Есть ещё гараж',
      payload: { name: 'Гараж' },
      stored: ['select name from asset_sections order by sort_order', ['Склад'], ['Гараж']],
    },
  ],
  UPDATE_ASSET_SECTION_DRAFT: [
    {
      said: 'Склад теперь называется «Ангар»',
      payload: { name_match: 'Склад', name: 'Ангар' },
      stored: ['select name from asset_sections', ['Ангар']],
    },
  ],
  CREATE_INVENTORY_EVENT_DRAFT: [
    {
      said: 'Иванов взял 3 цемента',
      payload: { ...cementOut, event_type: 'issued', quantity_change: 3, target_location: 'Иванов' },
      stored: [balances('Цемент М500'), [7]],
      reply: '[[open:event:',
    },
    {
      said: 'Промокло 4 цемента',
      payload: { ...cementOut, event_type: 'written_off', quantity_change: 4, note: 'промок' },
      asks: true,
      stored: [balances('Цемент М500'), [6]],
    },
    {
      said: 'Клиент заплатил в кассу 10 долларов',
      payload: { event_type: 'received', asset_id: ids.till, asset_kind: 'cash', quantity_change: 10, unit: 'USD' },
      stored: [balances('Касса'), [10_915]],
    },
    {
      said: 'Сотня из кассы ушла на обед',
      payload: { event_type: 'issued', asset_id: ids.till, quantity_change: 100 },
      stored: [balances('Касса'), [9900]],
    },
  ],
  UPDATE_INVENTORY_EVENT_DRAFT: [
    {
      said: 'На Лесную ушло пять',
      payload: { id: ids.issue, quantity_change: 5 },
      asks: true,
      stored: [balances('Цемент М500'), [7]],
    },
  ],
  DELETE_INVENTORY_EVENT_DRAFT: [
    {
      said: 'На Лесную ничего не ушло',
      payload: { id: ids.issue },
      asks: true,
      stored: [balances('Цемент М500'), [12]],
    },
  ],
  TRANSFER_MONEY: [
    {
      said: 'Положи из кассы в банк 2500',
      payload: { ...transfer, quantity_change: 2500 },
      asks: true,
      stored: [balances('Касса', 'Расчётный счёт'), [7500], [2500]],
    },
    {
      // 10,000 roubles are shown as $109.29, which is a little more.
      said: 'Положи в банк всё',
      books: 'USD',
      payload: { ...transfer, quantity_change: 109.29 },
      asks: true,
      stored: [balances('Касса', 'Расчётный счёт'), [0], [10_000]],
    },
  ],
  PAY_DEBT: [
    {
      said: 'Отдай Лесторгу тысячу из кассы',
      payload: { quantity_change: 1000, debt_name: 'Лесторгу', cash_name: 'касса' },
      asks: true,
      stored: [balances('Долг Лесторгу', 'Касса'), [2000], [9000]],
      reply: 'Выплачено 1000 руб. из «Касса»',
    },
  ],
  QUERY_WORKSPACE: [
    {
      said: 'Много ли у нас дел?',
      payload: { entity: 'tasks' },
      stored: ['select type from pending_actions', ['QUERY_WORKSPACE']],
      reply: 'Задачи · за всё время: 2.',
    },
  ],
  REMEMBER_FACT: [
    {
      said: 'Я работаю до шести',
      payload: { title: 'Работает до шести' },
      stored: [`select event_type from memory_events where title like 'Раб%'`, ['doroz_fact']],
    },
  ],
  FORGET_FACT: [
    {
      said: 'Чай я разлюбила',
      payload: { id: ids.fact },
      asks: true,
      stored: ['select id from memory_events where is_archived', [ids.fact]],
    },
  ],
  UPDATE_DOCUMENT_DRAFT: [
    {
      said: 'Скан переименуй в «Аренда» и убери в договоры',
      payload: { title_match: 'Скан 1', title: 'Аренда', parent_title: 'договоры' },
      stored: [`select title, parent_id from documents where id = '${ids.contract}'`, ['Аренда', ids.folder]],
    },
  ],
  UPDATE_DOCUMENTS_BATCH: [
    {
      said: 'Скан не нужен',
      payload: { items: [{ id: ids.contract, archive: true }] },
      asks: true,
      stored: ['select id from documents where is_archived', [ids.contract]],
      reply: 'Перемещено в корзину: 1',
    },
  ],
  GENERATE_DOCUMENT: [
    {
      said: 'Составь документ: письмо поставщику',
      payload: { title: 'Письмо', format: 'txt', content: 'Просим привезти песок.' },
      stored: [
        `select d.title, d.workspace_id from documents d join chat_messages m on m.attachments->0->>'url' = d.file_url
         join storage.objects o on o.name = d.file_url`,
        ['Письмо', scene.personalId],
      ],
      reply: 'Готово: Письмо',
    },
    {
      said: 'Сделай документ «Открытие ларька»: включить свет, пересчитать кассу',
      payload: { title: 'Открытие ларька', format: 'txt', content: 'Включить свет, пересчитать кассу.' },
      stored: [`select title from documents where title = 'Открытие ларька'`, ['Открытие ларька']],
      reply: 'Готово: Открытие ларька',
    },
  ],
  GENERATE_IMAGE: [
    {
      said: 'Нарисуй кота',
      payload: { query: 'кот' },
      stored: [
        `select m.role from chat_messages m join storage.objects o on o.name = m.attachments->0->>'url'`,
        ['assistant'],
      ],
    },
  ],
  OPEN_APP_VIEW: [
    {
      said: 'Хочу к деньгам',
      payload: { view: 'finance' },
      stored: [`select result->>'id' from pending_actions`, ['finance']],
    },
  ],
  UPDATE_PROFILE_DRAFT: [
    {
      said: 'Для своих я Аня',
      payload: { nickname: 'Аня', use_nickname: true },
      stored: ['select nickname from profiles where use_nickname', ['Аня']],
    },
  ],
  CREATE_TEAM_INVITE: [
    {
      said: 'Позови Глеба',
      payload: { invite_code: String(invite_code).toLowerCase() },
      stored: [`select member_id from team_members where status = 'pending'`, [scene.gleb.id]],
    },
  ],
  UPDATE_TEAM_ACCESS: [
    {
      said: 'Петру хватит и меньшего',
      payload: { member_name: 'Пётр Соколов', visible_tabs: ['analytics', 'resources'], mode: 'remove' },
      asks: true,
      stored: [
        `select to_json(visible_tabs) from team_members where member_id = '${scene.petr.id}'`,
        [['tasks', 'documents']],
      ],
    },
  ],
};

/**
 * Turns each row into a plain array of its values in column order, so a case can list values
 * without naming columns. It uses json and not jsonb on purpose of order and duplicates: jsonb
 * reorders keys and keeps one of two equal ones, and unnamed expressions, such as the two in the
 * first task case, share one column name. Numbers, booleans and nulls arrive as themselves,
 * despite the declared string type.
 */
const read = async (sql: string) =>
  (
    await scene.rows<{ row: string[] }>(
      `select (select json_agg(value) from json_each(to_json(found))) as row from (${sql}) found`,
    )
  ).map(({ row }) => row);

/**
 * One row per story, with its action type beside it; the type serves the test title, the scripted
 * model call and the check of what waits.
 */
const rows = Object.entries(CASES).flatMap(([type, cases]) => cases.map((story) => ({ type, ...story })));

test.each(rows)('$type: «$said»', async ({ type, said, payload, asks, stored: [sql, ...wanted], reply, books }) => {
  const chat = await scene.openChat();
  // Set before the message is sent, because amounts in the payload are counted in this currency.
  // The default is set explicitly too, so dollars from one case are not carried into the next.
  chat.keepBooksIn(books ?? 'RUB');
  // A picture is asked for without the language model.
  scene.model.replies.push(
    type === 'GENERATE_IMAGE' ? answerJson({ data: [{ b64_json: 'iVBORw0KGgoAAAAA' }] }) : calls([type, payload]),
  );
  // Taken before the message goes out, to have something to compare with while the proposal waits.
  const before = await read(sql);

  await chat.send(said);
  // A case without asks must leave nothing waiting, and one with it exactly one proposal of its
  // own type. The transcript is passed as the failure message, so a broken case shows what the
  // chat said.
  expect(
    chat.waiting().map((proposal) => proposal.type),
    chat.transcript(),
  ).toEqual(asks ? [type] : []);
  if (asks) {
    // Proposing must change nothing that the query can see; the wanted rows may appear only after
    // the answer below.
    expect(await read(sql)).toEqual(before);
    await chat.answer(true);
  }

  expect(chat.session.getState().error).toBeNull();
  // Compares whole rows and their order, so a missing, extra or misplaced row fails as well as a
  // wrong value.
  expect(await read(sql), chat.transcript()).toEqual(wanted);
  // Catches an action that wrote its rows but was left waiting or failed. Type and status are
  // selected so that the difference names it.
  expect(await scene.rows(`select type, status from pending_actions where status <> 'done'`)).toEqual([]);
  expect(chat.transcript()).toContain(reply ?? '');
});

// Each row gives the request, the sheet expected from it and a name found in the records.
test.each([
  ['Сделай остатки в пдф', { kind: 'catalog', format: 'pdf' }, 'Цемент М500'],
  ['Финансовый отчёт за всё время', { kind: 'financial', format: 'pdf' }, 'Касса'],
  ['Собери пересменку', { kind: 'shift', handover: true }, 'Цемент М500'],
])('«%s» is built from the records, whatever the model has written into it', async (said, sheet, words) => {
  const { session } = await scene.openChat();
  // Loaded here rather than at the top, so this import cannot evaluate the module before the scene
  // and the global DOMParser are in place.
  const { composeDocument } = await import('./composeDocument.ts');
  // The payload gives neither kind nor format, so the sheet has to be chosen from the words of the
  // request.
  const composed = await composeDocument(session, { content: 'Выдуманные цифры' }, said);
  // Neither the request nor the payload contains the expected name, so its presence shows that the
  // records were read.
  expect(composed.sheet).toMatchObject({ ...sheet, html: expect.stringContaining(words) });
});

test('a card that has waited since cards held whole texts still puts them in the place of the old ones', async () => {
  const chat = await scene.openChat();
  // Description and step texts in one row, so both halves of an edit are checked together.
  const texts = async () =>
    (await read(task(`description, (select json_agg(step->>'text') from jsonb_array_elements(checklist) step)`)))[0];
  // Runs the action directly, with no scripted model answer. The edits build on each other's
  // results, so their order matters.
  const edit = (payload: object) => chat.execute('UPDATE_TASK_DRAFT', { id: ids.fence, ...payload });
  await edit({
    description: 'Ключ у Оли. Краска в гараже',
    checklist: [{ text: 'Купить кисть' }, { text: 'Загрунтовать' }],
  });
  // With neither replace nor _adds_steps, both fields are taken as whole texts: the sentence about
  // the key and the step «Купить кисть» disappear.
  await edit({ description: 'Краска в гараже', checklist: [{ text: 'Загрунтовать' }] });
  expect(await texts()).toEqual(['Краска в гараже', ['Загрунтовать']]);
  // What today's cards quote is looked up when they are agreed to.
  await edit({ replace: [{ old: 'в гараже', new: 'в сарае' }], checklist: [{ text: 'Покрасить' }], _adds_steps: true });
  // The quoted words alone were exchanged, and the new step was added after the one already there.
  expect(await texts()).toEqual(['Краска в сарае', ['Загрунтовать', 'Покрасить']]);
  // The previous edit has turned «в гараже» into «в сарае», so the quote no longer matches and the
  // edit is refused.
  await expect(edit({ replace: [{ old: 'в гараже' }], priority: 'low' })).rejects.toThrow('нет места «в гараже»');
  // The priority came in the same payload as the failed quote and must not have been stored: an
  // edit is refused as a whole.
  expect(await read(task('priority'))).toEqual([['normal']]);
});
