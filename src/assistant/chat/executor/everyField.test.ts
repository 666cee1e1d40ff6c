/*
 * Checks that every field in the action schemas reaches the database or the answer when the model
 * uses it. Test names come from `ACTIONS`, while `WALKS` holds for each action type a base
 * payload, the SQL that finds the outcome, and a value with its expectation per field. A test
 * furnishes the records, queues the tool call as the model's reply, sends a chat message, confirms
 * the waiting cards and compares the first row found. The scene and the generated ids are shared
 * by the whole file, so they must exist before the tables that quote them are built.
 */
import { randomUUID } from 'node:crypto';
import { JSDOM } from 'jsdom';
import { describe, expect, test, vi } from 'vitest';
import { answerJson, calls } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import type { ActionType } from '../../../core/records/actionTypes.ts';
import { addMoscowDays, toMoscowDate } from '../../../core/time/moscowDays.ts';
import { ACTION_TYPES, ACTIONS } from '../../engine/actions/table/actions.ts';
import type { FieldSchema } from '../../engine/orchestrator/fieldSchema.ts';
import { chatScene, ids } from '../testing/chatScene.ts';

// Vitest hoists this above the imports, so the code under test gets the replaced functions too.
// The module's other exports stay real.
vi.mock('../../../core/files/downloadBlob.ts', async (original) => ({
  ...(await original()),
  downloadBlob: vi.fn(),
  // A fixed, empty data URL spares the tests the reading of a real blob.
  blobToDataUrl: async () => 'data:,',
}));

/**
 * Awaited at the top level because the tables below read `scene.petr.id`, `scene.userId` and
 * others while the module loads.
 */
const scene = await chatScene();
// Node has no `DOMParser` of its own, so the one from jsdom is made global.
vi.stubGlobal('DOMParser', new JSDOM().window.DOMParser);
/**
 * `HANGAR` becomes a section in `furnish`. `FIRST_TASK` gets no row here: it only stands in the
 * fence's `depends_on`, to show that a new dependency is added to the old one.
 */
const [HANGAR, FIRST_TASK] = [randomUUID(), randomUUID()] as string[];
/**
 * Read before `WALKS` is built, since `CREATE_TEAM_INVITE` sends this code and expects a pending
 * member with Gleb's id.
 */
const [{ invite_code }] = await scene.rows('select invite_code from profiles where id = $1', scene.gleb.id);

/** A value for one field, and what of it stands in the stored row afterwards: the same under the same name, unless told. */
interface Given {
  /**
   * Sent in the payload under the field's own name, over whatever `base` or `beside` hold there.
   */
  value: unknown;
  row?: object;
  /** Other fields without which this one means nothing. */
  beside?: object;
  /** What the answer says instead of storing it. */
  says?: string;
}
/**
 * Leave `row` out, or pass undefined to get at `beside`, when the column has the field's name:
 * `given('high')` under `priority` expects `{ priority: 'high' }`.
 */
const given = (value: unknown, row?: object, beside?: object): Given => ({ value, row, beside });
/** A field that only says which record is meant, beside a change. */
const meant = (value: unknown, row: object, beside: object = {}): Given => ({ value, row, beside });

/**
 * `payloadOf` lays `base`, `beside` and the tested field over one another in that order. An
 * undefined in `beside` therefore knocks out a base value, as `id: undefined` does where
 * `title_match` alone must find the record.
 */
interface Walk {
  /** What the calls of the tool have in common. */
  base: Record<string, unknown>;
  /** The stored row. */
  row: string;
  /**
   * Keys are schema names; a field inside the entries of `items` is written as `items.name`.
   */
  fields: Record<string, Given>;
}

/** The tests may go on over midnight. */
const TOMORROW = addMoscowDays(toMoscowDate(), 1);
/**
 * Columns keep their own names, which is what lets the default expectation look a field up by its
 * name.
 */
const rowOf = (table: string, where: string) => `select * from ${table} where ${where}`;
/**
 * Such matchers work inside `toMatchObject`, so one column can be compared loosely and its
 * neighbours exactly.
 */
const holding = (text: string) => expect.stringContaining(text);
/**
 * Order does not matter and further entries are allowed.
 */
const listing = (...entries: unknown[]) => expect.arrayContaining(entries);

/**
 * Fields shared by creating and editing a task; an action overrides an entry by repeating it after
 * the spread. `assignee` is not a task column but the alias that the row queries give to the
 * joined user id. The two contexts are looked for in the description, and `repeat_rule` is sent
 * with a due date beside it.
 */
const PLAN = {
  title: given('Шпаклёвка'),
  priority: given('high'),
  due_date: given('2030-05-06', { due_date: holding('2030-05-06') }),
  assignee_name: given('Пётр Соколов', { assignee: scene.petr.id }),
  estimated_hours: given(3),
  checklist: given([{ text: 'Купить', done: true }], {
    checklist: listing(expect.objectContaining({ text: 'Купить', done: true })),
  }),
  repeat_rule: given({ frequency: 'weekly', interval: 2, until: '2031-01-01' }, undefined, { due_date: '2030-05-06' }),
  depends_on: given([ids.urgent]),
  object_context: given('Zoe 5', { description: holding('Zoe') }),
  client_context: given('Zoe', { description: holding('Zoe') }),
};
/**
 * A full material line, so that a test of one part does not fail for want of the others.
 */
const MATERIAL = {
  asset_name: 'цемент',
  quantity: 2,
  event_type: 'issued',
  source_location: 'Склад',
  target_location: 'Лесная',
};
/**
 * The tested value replaces its counterpart in `MATERIAL`: for `quantity` the payload carries 3
 * instead of 2, and the description must hold `"qty":3`. Extra `beside` keys override `MATERIAL`
 * as well.
 */
const material = (value: unknown, written: string, beside = {}) =>
  given(value, { description: holding(written) }, { ...MATERIAL, ...beside });

/**
 * Asset fields as expected on a new card. A single serial number must show up in both the single
 * column and the list; on an edit the list differs, so `CARD_EDIT` overrides it.
 */
const CARD = {
  name: given('Клей'),
  category: given('tool'),
  quantity: given(7),
  unit: given('кг'),
  status: given('maintenance'),
  serial_number: given('Ф-102', { serial_number: 'Ф-102', serial_numbers: ['Ф-102'] }),
  serial_numbers: given(['Ф-103', 'Ф-104'], { serial_numbers: listing('Ф-103', 'Ф-104') }),
  section_id: given(ids.shelf),
  section_name: given('склад', { section_id: ids.shelf }),
};
/**
 * A visible change for the tests of `id` and `name_match`, which by themselves only point at a
 * record and would leave nothing to compare.
 */
const IN_USE = { status: 'in_use' };
/**
 * Expectations build on what `furnish` stores. The description 'Серый' gains a second line, and
 * the serial number 'Ф-101' stays in front of the added ones. `clear` names only `serial_number`
 * but must empty the list too. For `create_if_missing` the id is dropped, so that the unknown name
 * alone decides.
 */
const CARD_EDIT = {
  ...CARD,
  id: meant(ids.cement, IN_USE, IN_USE),
  name_match: meant('цемент', IN_USE, { ...IN_USE, id: undefined }),
  description: given('Сухой', { description: 'Серый\nСухой' }),
  serial_number: given('Ф-102', { serial_numbers: ['Ф-101', 'Ф-102'] }),
  serial_numbers: given(['Ф-103', 'Ф-104'], { serial_numbers: ['Ф-101', 'Ф-103', 'Ф-104'] }),
  replace: given([{ old: 'Серый', new: 'Белый' }], { description: 'Белый' }),
  clear: given(['serial_number'], { serial_numbers: [], serial_number: null }),
  create_if_missing: given(true, { name: 'Лопата' }, { id: undefined, name_match: 'Лопата' }),
};
/**
 * Used for both new and edited movements. `asset_name` drops `asset_id`, so the asset has to be
 * found by its name; the note is matched in part, as other text may stand around it.
 */
const MOVED = {
  event_type: given('received'),
  quantity_change: given(3),
  asset_id: given(ids.cable),
  asset_name: given('Кабель ВВГ', { asset_id: ids.cable }, { asset_id: undefined }),
  source_location: given('Ангар'),
  target_location: given('Дача'),
  note: given('по накладной', { note: holding('по накладной') }),
};
/**
 * Relies on the text 'Первый лист' and the title 'Скан 1' from `furnish`. New `content` is
 * expected below the old text, not in place of it, while `replace` changes just the quoted word.
 * The folder must come out the same whether given by id or by its name in lower case.
 */
const PAGE = {
  id: meant(ids.contract, { title: 'Аренда' }, { title: 'Аренда' }),
  title_match: meant('Скан 1', { title: 'Аренда' }, { title: 'Аренда', id: undefined }),
  title: given('Аренда'),
  subtitle: given('На год'),
  content: given('Второй лист', { content: 'Первый лист\nВторой лист' }),
  replace: given([{ old: 'Первый', new: 'Титульный' }], { content: 'Титульный лист' }),
  format: given('txt'),
  parent_id: given(ids.folder),
  parent_title: given('договоры', { parent_id: ids.folder }),
  clear: given(['content'], { content: '' }),
};
/**
 * Turns `quantity` into `items.quantity`, the form in which `fieldsOf` lists it; `payloadOf` takes
 * the prefix off again.
 */
const inItems = (fields: Record<string, Given>) =>
  Object.fromEntries(Object.entries(fields).map(([name, field]) => [`items.${name}`, field]));

/**
 * One query serves edits, creation and the move of empty stock. Searching by id still finds the
 * cement after it is renamed. A created 'Лопата' sorts before 'Цемент', so the limit picks it. The
 * furnished 'Якорь' also lies in the hangar, but its quantity is 3 and the last condition passes
 * it by.
 */
const cement = `select * from assets where id = '${ids.cement}' or name = 'Лопата' or (section_id = '${HANGAR}' and quantity = 0) order by name limit 1`;
/**
 * Found by id, because several tests change the title.
 */
const contract = rowOf('documents', `id = '${ids.contract}'`);
/**
 * The left join keeps the task when nobody is assigned; `assignee` is then null.
 */
const fence = `select t.*, a.user_id as assignee from tasks t left join entity_assignees a on a.entity_id = t.id
  where t.id = '${ids.fence}'`;
/**
 * A question changes no record to look at, so its stored summary is compared instead.
 */
const answer = `select result->>'summary' as told from pending_actions where type = 'QUERY_WORKSPACE'`;
/**
 * The lookahead rejects the text if `other` occurs anywhere, and the `s` flag lets the dot cross
 * line breaks. Requiring `name` alone would also pass when the filter was ignored and everything
 * was listed.
 */
const only = (name: string, other: string) => ({
  told: expect.stringMatching(new RegExp(`^(?!.*${other}).*${name}`, 's')),
});
const onlyFence = only('забор', 'щиток');
/**
 * Joining on the file's address proves two things at once: the document was stored, and a message
 * carries that same file as its first attachment.
 */
const file = `select d.*, m.content as told, m.attachments->0->>'name' as file from documents d
  join chat_messages m on m.attachments->0->>'url' = d.file_url`;
/**
 * A transfer is stored in halves. The sort and limit settle which one is read; the expectations
 * describe the half on the paying side, with the till as asset and the bank account as target.
 */
const transferred = `select * from inventory_events where half_of = 'transfer' order by event_type limit 1`;
/**
 * The expectations describe the cash side of the payment: the till as asset, the creditor in
 * `target_location`.
 */
const paid = `select * from inventory_events where half_of = 'payment'`;
const petr = rowOf('team_members', `member_id = '${scene.petr.id}'`);

/**
 * The type demands an entry for each action, but missing fields show only when the tests run.
 * Amounts in '$' are expected at a rate of 91.5, so 1 is stored as 91.5 and a transfer of 100 as
 * 9150. An empty expected row, as for `language`, asks only that the row exists. Arrays must match
 * in full: removing two of the tabs has to leave exactly 'tasks' and 'documents'.
 */
const WALKS: Record<ActionType, Walk> = {
  CREATE_TASK_DRAFT: {
    base: { title: 'Ремонт' },
    row: `select t.*, a.user_id as assignee from tasks t left join entity_assignees a on a.entity_id = t.id
          where t.id not in ('${ids.fence}', '${ids.urgent}')`,
    fields: {
      ...PLAN,
      description: given('Стены и потолок'),
      asset_name: material('кабель ВВГ', '"n":"Кабель ВВГ'),
      asset_id: material(ids.cable, '"n":"Кабель ВВГ', { asset_name: undefined }),
      quantity: material(3, '"qty":3'),
      event_type: material('written_off', 'written_off', { reason: 'брак' }),
      source_location: material('Гараж', 'Гараж'),
      target_location: material('Дача', 'Дача'),
      reason: material('на фундамент', 'на фундамент'),
    },
  },
  UPDATE_TASK_DRAFT: {
    base: { id: ids.fence },
    row: fence,
    fields: {
      ...PLAN,
      depends_on: given([ids.urgent], { depends_on: [FIRST_TASK, ids.urgent] }),
      id: meant(ids.fence, { priority: 'low' }, { priority: 'low' }),
      title_match: meant('забор', { priority: 'low' }, { priority: 'low', id: undefined }),
      description: given('Два слоя', { description: 'Краска в гараже\nДва слоя' }),
      replace: given([{ old: 'гараже', new: 'сарае' }], { description: 'Краска в сарае' }),
      status: given('in_progress'),
      clear: given(['description'], { description: '' }),
    },
  },
  PROPOSE_STATUS_CHANGE: {
    base: { entity_type: 'task', entity_id: ids.fence, proposed_status: 'in_progress' },
    row: fence,
    fields: {
      entity_type: meant('task', { status: 'in_progress' }),
      entity_id: meant(ids.fence, { status: 'in_progress' }),
      proposed_status: given('blocked', { status: 'blocked' }),
    },
  },
  UPDATE_TASK_ASSIGNEES: {
    base: { id: ids.fence, assignee_names: 'Пётр' },
    row: fence,
    fields: {
      id: meant(ids.fence, { assignee: scene.petr.id }),
      title_match: meant('забор', { assignee: scene.petr.id }, { id: undefined }),
      assignee_ids: given([scene.petr.id], { assignee: scene.petr.id }, { assignee_names: undefined }),
      assignee_names: given('Пётр Соколов', { assignee: scene.petr.id }),
      mode: given('replace', { assignee: scene.petr.id }),
    },
  },
  UPDATE_TASK_RESOURCES: {
    base: { id: ids.fence, items: [{ asset_id: ids.cement, quantity: 2 }] },
    row: fence,
    fields: {
      id: meant(ids.fence, { description: holding('"qty":2') }),
      title_match: meant('забор', { description: holding('"qty":2') }, { id: undefined }),
      items: given([{ asset_id: ids.cable, quantity: 4 }], { description: holding('"qty":4') }),
      mode: given('replace', { description: holding('"qty":2') }),
      ...inItems({
        asset_id: given(ids.cable, { description: holding('Кабель ВВГ') }),
        asset_name: given('Кабель ВВГ', { description: holding('Кабель ВВГ') }, { asset_id: undefined }),
        quantity: given(5, { description: holding('"qty":5') }),
        op: given('written_off', { description: holding('written_off') }),
        source: given('Гараж', { description: holding('Гараж') }),
        target: given('Дача', { description: holding('Дача') }),
      }),
    },
  },
  ADD_TASK_COMMENT: {
    base: { id: ids.fence, content: 'Готово' },
    row: 'select * from comments',
    fields: {
      id: meant(ids.fence, { entity_id: ids.fence }),
      title_match: meant('забор', { entity_id: ids.fence }, { id: undefined }),
      content: given('Краска в гараже'),
    },
  },
  ARCHIVE_TASKS_BATCH: {
    base: {},
    row: `select array_agg(id) as ids from tasks where is_archived`,
    fields: { ids: given([ids.fence]), all: given(true, { ids: listing(ids.fence, ids.urgent) }) },
  },
  CREATE_ASSET_DRAFT: {
    base: { name: 'Клей' },
    row: rowOf('assets', `name = 'Клей'`),
    fields: {
      ...CARD,
      description: given('Момент'),
      asset_kind: given('debt', { kind: 'debt', category: 'Обязательство', unit: '₽' }),
      min_quantity: given(2),
      client_ref: meant('new', { name: 'Клей' }),
    },
  },
  UPDATE_ASSET_DRAFT: { base: { id: ids.cement }, row: cement, fields: CARD_EDIT },
  UPDATE_ASSETS_BATCH: {
    base: { items: [{ id: ids.cement }] },
    row: cement,
    fields: {
      ...inItems(CARD_EDIT),
      items: given([{ id: ids.cement, name: 'Бетон' }], { name: 'Бетон' }),
      section_name: given('Ангар', { section_id: HANGAR }, { items: [{ id: ids.cement, name: 'Бетон' }] }),
      create_if_missing: given(true, { name: 'Лопата' }, { items: [{ name_match: 'Лопата' }] }),
      move_zero_stock: given(true, { section_id: HANGAR, quantity: 0 }, { items: undefined, section_name: 'Ангар' }),
    },
  },
  CREATE_ASSET_SECTION_DRAFT: {
    base: {},
    row: rowOf('asset_sections', `name = 'Гараж'`),
    fields: { name: given('Гараж') },
  },
  UPDATE_ASSET_SECTION_DRAFT: {
    base: { id: ids.shelf, name: 'Сарай' },
    row: rowOf('asset_sections', `id = '${ids.shelf}'`),
    fields: {
      id: meant(ids.shelf, { name: 'Сарай' }),
      name_match: meant('склад', { name: 'Сарай' }, { id: undefined }),
      name: given('Подвал'),
      sort_order: given(4),
    },
  },
  CREATE_INVENTORY_EVENT_DRAFT: {
    base: { event_type: 'issued', quantity_change: 1, asset_id: ids.cement, target_location: 'Лесная' },
    row: rowOf('inventory_events', `id <> '${ids.issue}'`),
    fields: {
      ...MOVED,
      asset_ref: meant(ids.cable, { asset_id: ids.cable }, { asset_id: undefined }),
      asset_kind: meant('cash', { asset_id: ids.till }, { asset_id: undefined, asset_name: 'Касса' }),
      unit: given('$', { quantity_change: 91.5 }, { asset_id: ids.till }),
    },
  },
  UPDATE_INVENTORY_EVENT_DRAFT: {
    base: { id: ids.issue },
    row: rowOf('inventory_events', `id = '${ids.issue}'`),
    fields: {
      ...MOVED,
      id: meant(ids.issue, { quantity_change: 3 }, { quantity_change: 3 }),
      unit: given('$', { quantity_change: 91.5 }, { asset_id: ids.till, quantity_change: 1 }),
    },
  },
  DELETE_INVENTORY_EVENT_DRAFT: {
    base: {},
    row: 'select count(*) as left from inventory_events',
    fields: { id: given(ids.issue, { left: 0 }) },
  },
  TRANSFER_MONEY: {
    base: { from_asset_id: ids.till, to_asset_id: ids.bank, quantity_change: 100 },
    row: transferred,
    fields: {
      from_asset_id: given(ids.till, { asset_id: ids.till }),
      to_asset_id: given(ids.bank, { target_location: 'Расчётный счёт' }),
      quantity_change: given(200),
      unit: given('$', { quantity_change: 9150 }),
      source_location: meant('Касса', { asset_id: ids.till }, { from_asset_id: undefined }),
      target_location: meant('Расчётный счёт', { target_location: 'Расчётный счёт' }, { to_asset_id: undefined }),
      note: given('на аренду', { note: holding('на аренду') }),
    },
  },
  PAY_DEBT: {
    base: { debt_asset_id: ids.debt, cash_asset_id: ids.till, quantity_change: 100 },
    row: paid,
    fields: {
      quantity_change: given(200),
      debt_asset_id: given(ids.debt, { target_location: holding('Лесторг') }),
      debt_name: meant('Лесторгу', { target_location: holding('Лесторг') }, { debt_asset_id: undefined }),
      cash_asset_id: given(ids.till, { asset_id: ids.till }),
      cash_name: meant('касса', { asset_id: ids.till }, { cash_asset_id: undefined }),
      note: given('за доски', { note: holding('за доски') }),
    },
  },
  UPDATE_DOCUMENT_DRAFT: { base: { id: ids.contract }, row: contract, fields: PAGE },
  UPDATE_DOCUMENTS_BATCH: {
    base: { items: [{ id: ids.contract }] },
    row: contract,
    fields: {
      ...inItems({ ...PAGE, archive: given(true, { is_archived: true }) }),
      items: given([{ id: ids.contract, title: 'Аренда' }], { title: 'Аренда' }),
    },
  },
  GENERATE_DOCUMENT: {
    base: { title: 'Письмо', content: 'Просим привезти песок.', format: 'txt' },
    row: file,
    fields: {
      title: given('Просьба'),
      format: given('html'),
      content: given('Просим забрать песок.', { content: holding('забрать') }),
      deliver_say: given('Вот письмо.', { told: 'Вот письмо.' }),
      extra_columns: given(
        ['комментарий'],
        { content: holding('омментарий') },
        { title: 'Остатки склада', content: '' },
      ),
      report: given('stock', { content: holding('Цемент М500') }, { title: 'Сводка', content: '' }),
      from: given('2020-01-01', { content: holding('2020') }, { title: 'Сводка', report: 'movements', content: '' }),
      to: given(TOMORROW, { content: holding('Цемент М500') }, { title: 'Сводка', report: 'movements', content: '' }),
      only: given('Ангар', { content: expect.not.stringContaining('Цемент') }, { report: 'stock', content: '' }),
      handover: given(true, { title: holding('ересменк') }, { title: 'Пересменка', content: '' }),
    },
  },
  GENERATE_IMAGE: {
    base: { query: 'кот' },
    row: `select payload, m.content as told from pending_actions a join chat_messages m on m.id = a.message_id`,
    fields: {
      query: given('пёс', { payload: expect.objectContaining({ query: 'пёс' }) }),
      subject: given('other', { payload: expect.objectContaining({ subject: 'other' }) }),
      mood: given('весело', { payload: expect.objectContaining({ mood: 'весело' }) }),
      deliver_say: given('Вот кот.', { told: 'Вот кот.' }),
    },
  },
  QUERY_WORKSPACE: {
    base: { entity: 'tasks', operation: 'list' },
    row: answer,
    fields: {
      entity: given('documents', { told: holding('Скан 1') }),
      operation: given('count', { told: holding('2') }),
      date_field: given('due_date', onlyFence, { from: '2030-05-01' }),
      from: given('2030-05-01', onlyFence, { date_field: 'due_date' }),
      to: given('2030-06-01', onlyFence, { date_field: 'due_date' }),
      status: given('review', onlyFence),
      exclude_statuses: given(['todo'], onlyFence),
      assignee_id: given(scene.petr.id, onlyFence),
      assignee_name: given('Пётр', onlyFence),
      event_type: given('issued', only('Цемент', 'Касса'), { entity: 'inventory_events' }),
      event_types: given(['issued'], only('Цемент', 'Касса'), { entity: 'inventory_events' }),
      asset_id: given(ids.cement, only('Цемент', 'Касса'), { entity: 'inventory_events' }),
      asset_name: given('цемент', only('Цемент', 'Касса'), { entity: 'inventory_events' }),
      domain: given('stock', only('Цемент', 'Касса'), { entity: 'inventory_events' }),
      id: given(ids.fence, only('Зелёный', 'Щиток'), { entity: 'comments' }),
      search: given('забор', onlyFence),
    },
  },
  REMEMBER_FACT: {
    base: {},
    row: rowOf('memory_events', `title = 'Работает до шести'`),
    fields: { title: given('Работает до шести') },
  },
  FORGET_FACT: {
    base: {},
    row: rowOf('memory_events', 'is_archived'),
    fields: { id: given(ids.fact) },
  },
  OPEN_APP_VIEW: {
    base: {},
    row: `select result->>'id' as view from pending_actions`,
    fields: { view: given('finance') },
  },
  UPDATE_PROFILE_DRAFT: {
    base: {},
    row: rowOf('profiles', `id = '${scene.userId}'`),
    fields: {
      full_name: given('Анна Крылова-Бел'),
      nickname: given('Аня'),
      use_nickname: given(true),
      language: given('ru', {}),
    },
  },
  CREATE_TEAM_INVITE: {
    base: {},
    row: rowOf('team_members', `status = 'pending'`),
    fields: { invite_code: given(invite_code, { member_id: scene.gleb.id }) },
  },
  UPDATE_TEAM_ACCESS: {
    base: { member_id: scene.petr.id },
    row: petr,
    fields: {
      member_id: meant(scene.petr.id, { can_edit: false }, { can_edit: false }),
      member_name: meant('Пётр Соколов', { can_edit: false }, { can_edit: false, member_id: undefined }),
      can_edit: given(false),
      visible_tabs: given(['tasks'], undefined, { mode: 'replace' }),
      mode: given('remove', { visible_tabs: ['tasks', 'documents'] }, { visible_tabs: ['resources', 'analytics'] }),
    },
  },
};

/**
 * Without an `items` field the default applies; it describes no entries, so the list is empty.
 */
const nestedFields = ({ items }: FieldSchema = { type: 'array' }): string[] =>
  Object.keys(items?.properties ?? {}).map((name) => `items.${name}`);

/**
 * `items` is listed itself and then once per inner field. Other structured fields, such as
 * `checklist` or `replace`, are tested only as whole values.
 */
const fieldsOf = (type: ActionType): string[] => {
  const { fields } = ACTIONS[type].schema;
  return [...Object.keys(fields), ...nestedFields(fields.items)];
};

/** What the records need, so that each field has something to narrow, to add to or to replace. */
async function furnish(): Promise<void> {
  // The section comes first because the asset after it carries its id.
  await scene.insert('asset_sections', [{ id: HANGAR, name: 'Ангар' }]);
  // Gives the report narrowed to 'Ангар' something to list other than cement.
  await scene.insert('assets', [{ id: randomUUID(), name: 'Якорь', quantity: 3, section_id: HANGAR }]);
  // These are the old values that additions must keep and `replace` and `clear` must change.
  await scene.rows(
    `update assets set description = 'Серый', serial_number = 'Ф-101', serial_numbers = '{Ф-101}' where id = $1`,
    ids.cement,
  );
  // The values differ from those the tests send, so a field that gets lost cannot pass by chance.
  // The row must be out of the trash, since `applyDocumentEdit` matches only such rows for an
  // edit.
  await scene.rows(
    `update documents set content = 'Первый лист', title = 'Скан 1', subtitle = '', format = 'doc', is_archived = false where id = $1`,
    ids.contract,
  );
  // The earlier dependency makes an overwritten list distinguishable from an extended one.
  await scene.rows(`update tasks set description = 'Краска в гараже', depends_on = $2 where id = $1`, ids.fence, [
    FIRST_TASK,
  ]);
}

/** A task that differs from the other in all that a question can ask for. */
async function furnishForQuestions(): Promise<void> {
  // Only the fence is changed, so filters by date, status or assignee can tell it from the other
  // task. Its date lies between the tested bounds of 2030-05-01 and 2030-06-01.
  await scene.rows(
    `update tasks set due_date = '2030-05-06', status = 'review', assignee_id = $2, assignee_name = 'Соколов П.' where id = $1`,
    ids.fence,
    scene.petr.id,
  );
  const author = { entity_type: 'task', author_id: scene.userId, author_name: 'Анна', attachments: [] };
  // One comment on each task, so a question about the fence's id must leave the second out.
  await scene.insert('comments', [
    { ...author, id: randomUUID(), entity_id: ids.fence, content: 'Зелёный' },
    { ...author, id: randomUUID(), entity_id: ids.urgent, content: 'Щиток' },
  ]);
  // A receipt on the till stands against the issue of cement: filters by event type, asset or
  // stock have to drop it.
  const sold = { asset_id: ids.till, asset_name: 'Касса', event_type: 'received', quantity_change: 5 };
  await scene.insert('inventory_events', [{ id: randomUUID(), target_location: 'Касса', ...sold }]);
}

function payloadOf({ base }: Walk, name: string, { value, beside = {} }: Given): object {
  // The field comes last so that it wins over a value of the same name in `base` or `beside`.
  if (!name.startsWith('items.')) return { ...base, ...beside, [name]: value };
  // Spreading an undefined item adds nothing, so a base without `items` still works.
  const [item] = (base.items ?? []) as object[];
  // Here `beside` goes inside the entry, not next to `items`. Testing `items.quantity` with 5 on
  // the task's resources gives `{ id, items: [{ asset_id, quantity: 5 }] }`, the asset being kept
  // from the base.
  return { ...base, items: [{ ...item, ...beside, [name.slice('items.'.length)]: value }] };
}

// Each field is a test of its own, so one lost field does not hide the next.
describe.each(ACTION_TYPES)('%s', (type) => {
  test.each(fieldsOf(type))('%s arrives', async (name) => {
    const walk = WALKS[type];
    const field = walk.fields[name];
    // Stops a schema field without an entry before any record is touched.
    expect(field, 'A new field needs its line in WALKS.').toBeDefined();
    await furnish();
    // Kept to questions because the added event would spoil other rows: the deletion test, for
    // one, expects no events to be left.
    if (type === 'QUERY_WORKSPACE') await furnishForQuestions();
    const call = calls([type, payloadOf(walk, name, field)]);
    // Drawing needs an image reply after the call, where other actions get the call repeated. The
    // queue is emptied first, so a reply left by an earlier test cannot answer this one.
    const picture = answerJson({ data: [{ b64_json: 'iVBORw0KGgoAAAAA' }] });
    // Nobody has said these values: what is doubted is confirmed as it stands.
    scene.model.replies.splice(0, Infinity, call, ...(type === 'GENERATE_IMAGE' ? [picture] : [call, call]));
    const chat = await scene.openChat();
    await chat.send('Сделай, как договорились');
    // Does nothing for actions that were carried out without asking.
    for (const card of chat.waiting()) await chat.answer(true, [card]);
    // As JSON, dates arrive as strings and arrays as plain arrays, which is how the expectations
    // are written.
    const [found] = await scene.rows(`select row_to_json(found) as row from (${walk.row}) found`);
    // Shown when the comparison fails, to tell a refusal in the chat from a value that went
    // missing.
    const told = `${chat.session.getState().error}\n${chat.transcript()}`;
    // For `items.title` the default expectation is `{ title: value }`. Columns that are not named
    // are ignored, and a missing row fails as undefined.
    expect(found?.row, told).toMatchObject(field.row ?? { [name.replace('items.', '')]: field.value });
  });
});
